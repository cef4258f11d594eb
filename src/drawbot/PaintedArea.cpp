#include "zylui/drawbot/PaintedArea.h"

#include "zylui/drawbot/DeviceGeometry.h"
#include "zylui/drawbot/DrawingErrors.h"
#include "zylui/drawbot/OSSurfaceInterface.h"

namespace zylui::drawbot {

PaintedArea::PaintedArea(SurfaceInterface& surface)
    : mBounds(surface.GetClipBounds())
{
    auto* const known = Downcast<OSSurfaceInterface>(&surface);
    if (!known || !known->HasGaps())
        return;
    mInPieces = known;
    known->GetTransform(&mToDevice);
}

bool PaintedArea::MeetsPiece(RectT<float> const& rect) const
{
    return mInPieces->MeetsPiece(GetDeviceRect(mToDevice, rect));
}

void PaintedArea::KeepPiecesAt(RectT<float> const& rect) const
{
    if (mInPieces)
        mInPieces->KeepPiecesAt(GetDeviceRect(mToDevice, rect));
}

} // namespace zylui::drawbot
