#pragma once

#include "zylui/drawbot/SurfaceInterface.h"

namespace zylui::drawbot {

class OSSurfaceInterface;

// What is painted of a surface, in the coordinates that it has just now. Where places far apart
// have changed it lies in pieces, and what is between them stays as it was.
class ZYLUI_API PaintedArea {
public:
    explicit PaintedArea(SurfaceInterface& surface);

    bool Meets(RectT<float> const& rect) const
    {
        return !mBounds.Intersection(rect).IsEmpty() && (mIsWhole || MeetsPart(rect));
    }
    RectT<float> const& GetBounds() const { return mBounds; }

    // For what is drawn within the rect, until the state of the surface is popped: it need not go
    // through the pieces that lie elsewhere.
    void KeepPiecesAt(RectT<float> const& rect) const;

private:
    bool MeetsPart(RectT<float> const& rect) const;

    RectT<float> mBounds;
    SurfaceInterface* mHosts = nullptr; // which answers for each rect itself
    OSSurfaceInterface* mInPieces = nullptr;
    bool mIsWhole = false; // so that there is no need to ask for each rect
    MatrixT<float> mToDevice{false}; // for the pieces
};

} // namespace zylui::drawbot
