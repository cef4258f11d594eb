#include "zylui/drawbot/PaintedArea.h"

#include "zylui/drawbot/DeviceGeometry.h"
#include "zylui/drawbot/DrawingErrors.h"
#include "zylui/drawbot/OSSurfaceInterface.h"

namespace zylui::drawbot {

PaintedArea::PaintedArea(SurfaceInterface& surface)
    : mBounds(surface.GetClipBounds())
{
    auto* const known = Downcast<OSSurfaceInterface>(&surface);
    if (!known) {
        mHosts = &surface;
    } else if (known->HasGaps()) {
        mInPieces = known;
        known->GetTransform(&mToDevice);
    } else {
        mIsWhole = true;
    }
}

bool PaintedArea::MeetsPart(RectT<float> const& rect) const
{
    return mHosts ? mHosts->IsWithinClipBounds(
               RectToWholePixels(rect, zylcore::geom::PixelRounding::kOutward))
                  : mInPieces->MeetsPiece(GetDeviceRect(mToDevice, rect));
}

void PaintedArea::KeepPiecesAt(RectT<float> const& rect) const
{
    if (mInPieces)
        mInPieces->KeepPiecesAt(GetDeviceRect(mToDevice, rect));
}

} // namespace zylui::drawbot
