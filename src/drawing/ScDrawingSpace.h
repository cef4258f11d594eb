#pragma once

#include "zylui/drawbot/OSSurfaceInterface.h"

namespace zylui::drawbot {

// Leads drawing into the pixels of a surface while it lives: a layer's lie elsewhere than those of
// its source. GDI+ has pixel centres on whole coordinates; half a pixel brings the edges there.
class ScDrawingSpace {
public:
    ScDrawingSpace(OSSurfaceInterface const& surface, bool halfPixel)
        : mSurface(surface)
        , mHalfPixel(halfPixel)
    {
        mSurface.ApplyReferenceTransform(true);
        if (mHalfPixel)
            Move(-0.5f);
    }
    ~ScDrawingSpace()
    {
        if (mHalfPixel)
            Move(0.5f);
        mSurface.ApplyReferenceTransform(false);
    }
    ScDrawingSpace(ScDrawingSpace const&) = delete;
    ScDrawingSpace& operator=(ScDrawingSpace const&) = delete;

private:
    void Move(float distance)
    {
        mSurface.GetOutputGraphics()->TranslateTransform(
            distance, distance, Gdiplus::MatrixOrderAppend);
    }

    OSSurfaceInterface const& mSurface;
    bool const mHalfPixel;
};

} // namespace zylui::drawbot
