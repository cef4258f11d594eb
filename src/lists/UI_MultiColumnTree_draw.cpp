#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/lists/UI_MultiColumnTree.h"

namespace zylui::controls {

namespace {

constexpr ui::UI_Color kBackgroundColor = 322;
constexpr ui::UI_Color kFocusedFrameColor = 323;
constexpr ui::UI_Color kFrameColor = 324;
constexpr ui::UI_Color kDropFrameColor = 244;
constexpr ui::UI_Color kInnerDropFrameColor = 245;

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

drawbot::ColorRGBA const& UI_MultiColumnTree::GetMappedColor(ui::UI_Color id) const
{
    return GetThemeColor(UI_GetColorFromChangeMap(id, &GetColorChangeMap()));
}

void UI_MultiColumnTree::DrawBackground(drawbot::Drawbot* drawbot) const
{
    RectT<float> const bounds = UI_GetLocalRectF(false);
    if (!DoRequestDrawTreeBackground(drawbot, bounds))
        utils::DrawRect(drawbot, bounds, GetMappedColor(kBackgroundColor));
}

void UI_MultiColumnTree::DrawFrame(drawbot::Drawbot* drawbot) const
{
    RectT<float> const bounds = UI_GetLocalRectF(false);
    if (mShowDragFeedback) {
        DrawFrameLine(drawbot, bounds, GetMappedColor(kDropFrameColor));
        DrawFrameLine(drawbot, InsetRect(bounds, 1.f), GetMappedColor(kInnerDropFrameColor));
        return;
    }
    bool const focused = mIndicateFocus && UI_HasKeyboardFocus(false);
    DrawFrameLine(drawbot, bounds, GetMappedColor(focused ? kFocusedFrameColor : kFrameColor));
}

} // namespace zylui::controls
