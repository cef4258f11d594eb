#pragma once

#include "zylui/drawbot/SurfaceInterface.h"

namespace zylui::drawbot {

// What is painted of a surface, in the coordinates that it has just now. Where places far apart
// have changed it lies in pieces, and what is between them stays as it was.
class ZYLUI_API PaintedArea {
public:
    explicit PaintedArea(SurfaceInterface const& surface);

    bool Meets(RectT<float> const& rect) const
    {
        return !mBounds.Intersection(rect).IsEmpty()
            && (!mMayHaveGaps
                || mSurface.IsWithinClipBounds(
                    RectToWholePixels(rect, zylcore::geom::PixelRounding::kOutward)));
    }
    RectT<float> const& GetBounds() const { return mBounds; }

private:
    SurfaceInterface const& mSurface;
    RectT<float> const mBounds;
    bool const mMayHaveGaps; // else there is no need to ask for each rect
};

} // namespace zylui::drawbot
