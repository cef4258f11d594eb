#pragma once

#include "zylui/drawbot/OSSurfaceInterface.h"

namespace zylui::drawbot {

// Leads drawing into the pixels of a surface while it lives: a layer's lie elsewhere than those of
// its source. GDI+ has the centres of pixels on whole coordinates. Half a pixel brings their edges
// there, so that shapes, clips and texts cover the pixels whose centres lie in them. Pictures do
// that by themselves.
class ScDrawingSpace {
public:
    enum Shift { kHalfPixel, kNoShift };

    explicit ScDrawingSpace(OSSurfaceInterface const& surface, Shift shift = kHalfPixel)
        : mSurface(surface)
        , mShift(shift)
    {
        mSurface.ApplyReferenceTransform(true);
        if (mShift == kHalfPixel)
            Move(-0.5f);
    }
    ~ScDrawingSpace()
    {
        if (mShift == kHalfPixel)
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
    Shift const mShift;
};

} // namespace zylui::drawbot
