#pragma once

#include "platform/platform.h"

namespace zylui::drawbot {

// Owns a memory device context.
class ScOwnedHDC {
public:
    explicit ScOwnedHDC(HDC dc = nullptr)
        : mDC(dc)
    {
    }
    ~ScOwnedHDC() { Reset(nullptr); }
    ScOwnedHDC(ScOwnedHDC const&) = delete;
    ScOwnedHDC& operator=(ScOwnedHDC const&) = delete;

    HDC Get() const { return mDC; }
    void Reset(HDC dc)
    {
        if (mDC)
            DeleteDC(mDC);
        mDC = dc;
    }

private:
    HDC mDC;
};

// Owns a bitmap, font, region or other object of GDI.
template <class Handle> class ScOwnedGdiObject {
public:
    explicit ScOwnedGdiObject(Handle object = nullptr)
        : mObject(object)
    {
    }
    ~ScOwnedGdiObject() { Reset(nullptr); }
    ScOwnedGdiObject(ScOwnedGdiObject const&) = delete;
    ScOwnedGdiObject& operator=(ScOwnedGdiObject const&) = delete;

    Handle Get() const { return mObject; }
    void Reset(Handle object)
    {
        if (mObject)
            DeleteObject(mObject);
        mObject = object;
    }

private:
    Handle mObject;
};

} // namespace zylui::drawbot

namespace zylui::utility {

using ScDeleteGDIObject = drawbot::ScOwnedGdiObject<HGDIOBJ>;

} // namespace zylui::utility
