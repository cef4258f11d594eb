#include "zylui/specials/UI_Pin.h"

#include "zylui/drawbot/DrawingUtils.h"

namespace zylui::controls {

void UI_Pin::DrawPin(DrawPinParameters const& params, drawbot::Drawbot* drawbot) const
{
    auto const [frame, unit] = utils::FitToPixels(drawbot->GetSurface(), mRect);
    utils::DrawOutline(drawbot, mRect, params.mFrameColor);
    utils::DrawRect(
        drawbot, InsetRect(frame, unit), mSelected ? params.mSelectedFillColor : params.mFillColor);
}

} // namespace zylui::controls
