#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/lists/UI_MultiColumnTree.h"

namespace zylui::controls {

void UI_MultiColumnTree::UI_Draw(drawbot::Drawbot* drawbot) const
{
    drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
    DrawBackground(drawbot);
    {
        drawbot::ScSaveSurfaceState const clipped(drawbot->GetSurface());
        UI_ClipToRect(InsetRect(UI_GetLocalRectF(false), 0.5f), drawbot);
        UI_Node::UI_Draw(drawbot);
    }
    if (mShowBorder)
        DrawFrame(drawbot);
}

void UI_MultiColumnTree::DrawBackground(drawbot::Drawbot* drawbot) const
{
    RectT<float> const bounds = UI_GetLocalRectF(false);
    if (!DoRequestDrawTreeBackground(drawbot, bounds))
        utils::DrawRect(drawbot, utils::FitToPixels(drawbot->GetSurface(), bounds).rect,
            GetMappedColor_(ui::kColorTree));
}

void UI_MultiColumnTree::DrawFrame(drawbot::Drawbot* drawbot) const
{
    auto const drawLine = [&](float inset, ui::UI_Color color) {
        utils::DrawOutline(drawbot, InsetRect(UI_GetLocalRectF(false), inset),
            GetMappedColor_(color), /*radius=*/0, utils::kAllEdges, /*width=*/1);
    };
    if (mShowDragFeedback) {
        drawLine(0, ui::kColorTreeDropFrame);
        drawLine(1, ui::kColorTreeInnerDropFrame);
        return;
    }
    bool const focused = mIndicateFocus && UI_HasKeyboardFocus(false);
    drawLine(0, focused ? ui::kColorTreeFocusRing : ui::kColorTreeFrame);
}

} // namespace zylui::controls
