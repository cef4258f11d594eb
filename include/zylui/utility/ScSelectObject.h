#pragma once

#include "zylui/platform/platform.h"

namespace zylui::utility {

// Selects an object of GDI into a device context for the time of its life.
class ScSelectObject {
public:
    ScSelectObject(HDC dc, HGDIOBJ object)
        : mDC(dc)
        , mPrevious(SelectObject(dc, object))
    {
    }
    ~ScSelectObject()
    {
        if (HasSelected())
            SelectObject(mDC, mPrevious);
    }
    ScSelectObject(ScSelectObject const&) = delete;
    ScSelectObject& operator=(ScSelectObject const&) = delete;

    bool HasSelected() const { return mPrevious && mPrevious != HGDI_ERROR; }

private:
    HDC mDC;
    HGDIOBJ mPrevious;
};

} // namespace zylui::utility
