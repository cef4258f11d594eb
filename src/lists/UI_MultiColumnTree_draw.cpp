#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/lists/UI_MultiColumnTree.h"

namespace zylui::controls {

namespace {

void DrawFrameLine(
    drawbot::Drawbot* drawbot, RectT<float> const& rect, drawbot::ColorRGBA const& color)
{
    utils::DrawOutline(drawbot, rect, color, /*radius=*/0, utils::kAllEdges, /*width=*/1);
}

} // namespace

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
        utils::DrawRect(drawbot, bounds, GetMappedColor(ui::kColorTree));
}

void UI_MultiColumnTree::DrawFrame(drawbot::Drawbot* drawbot) const
{
    RectT<float> const bounds = UI_GetLocalRectF(false);
    if (mShowDragFeedback) {
        DrawFrameLine(drawbot, bounds, GetMappedColor(ui::kColorTreeDropFrame));
        DrawFrameLine(
            drawbot, InsetRect(bounds, 1.f), GetMappedColor(ui::kColorTreeInnerDropFrame));
        return;
    }
    bool const focused = mIndicateFocus && UI_HasKeyboardFocus(false);
    DrawFrameLine(
        drawbot, bounds, GetMappedColor(focused ? ui::kColorTreeFocusRing : ui::kColorTreeFrame));
}

} // namespace zylui::controls
