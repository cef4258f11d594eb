/*
 * Draws two small parts of popup controls: a triangle with a shifted shadow, and a divider of two
 * or three upright lines. GetPopupArrowLook() and GetPopupArrow() work out colours and corners
 * without drawing, and DrawPopupTriangle() puts both to use.
 */
#include "skins/PopupArrow.h"

#include "zylui/controls/ControlTypes.h"
#include "zylui/drawbot/DrawingUtils.h"

namespace zylui::controls {

using namespace drawbot;

ColorRGBA GetColorForState(
    ui::Theme const& theme, ui::UI_Color normal, Flags<ULong32> state, ColorChangeMap const* map)
{
    // The first flag that is set here wins: a control that is both disabled and down gets place 3,
    // not 2.
    int const place = state.IsSet(kControlStateDisabled) ? 3
        : state.IsSet(kControlStateDown)                 ? 2
        : state.IsSet(kControlStateRollover)             ? 1
                                                         : 0;
    // The place is added before the lookup, so a map has to replace the colour of the state
    // itself, not the normal one.
    return theme.GetColor(UI_GetColorFromChangeMap(normal + place, map));
}

PopupArrowLook GetPopupArrowLook(
    ui::Theme const& theme, Flags<ULong32> state, ColorChangeMap const* map)
{
    return {GetColorForState(theme, ui::kColorArrowTip, state, map),
        GetColorForState(theme, ui::kColorArrowBase, state, map),
        GetColorForState(theme, ui::kColorArrowShadow, state, map),
        theme.GetIconType() == ui::kIconsForLightTheme ? 2.f : -1.f};
}

// In an area of 21 by 21 from (0, 0), the arrow that points down has its corners at (14, 8), (7,
// 8) and (10.5, 13).
PopupArrow GetPopupArrow(RectT<float> const& area, bool pointsRight)
{
    constexpr float kLength = 5;

    auto const getTop = [&](float height) {
        auto const top = zylcore::geom::RoundToInt(area.Top() + (area.Height() - height) / 2);
        return static_cast<float>(top);
    };
    float const right = area.Right() - (area.Width() - kPopupArrowWidth) / 2;
    if (pointsRight) {
        float const left = right - kLength;
        float const top = getTop(kPopupArrowWidth);
        return {{right, area.GetCenter().y}, {left, top}, {left, top + kPopupArrowWidth}};
    }
    float const top = getTop(kLength);
    return {{right, top}, {right - kPopupArrowWidth, top},
        {right - kPopupArrowWidth / 2, top + kLength}};
}

void DrawPopupTriangle(Drawbot* drawbot, PopupArrow const& arrow, PopupArrowLook const& look)
{
    auto const makePath = [&](float dy) {
        PathP path(drawbot->GetSupplier());
        path->MoveTo(OffsetPointY(arrow.first, dy));
        path->LineTo(OffsetPointY(arrow.second, dy));
        path->LineTo(OffsetPointY(arrow.tip, dy));
        path->ClosePath();
        return path;
    };
    // The shadow goes first, as the triangle has to cover all but the edge that sticks out.
    drawbot->GetSurface()->FillPath(
        BrushP(drawbot->GetSupplier(), look.shadow), makePath(look.shadowOffset), kFillWinding);
    utils::HandleGradient(
        drawbot, makePath(0), arrow.tip, {arrow.tip.x, arrow.first.y}, look.tip, look.back);
}

void DrawPopupDivider(Drawbot* drawbot, RectT<float> const& rect, ColorRGBA const& color,
    ColorRGBA const& edgeColor, bool hasLastEdge)
{
    auto const [place, unit] = utils::FitToPixels(drawbot->GetSurface(), rect);
    RectT<float> line = place;
    line.SetWidth(unit);
    // The break tells the middle line by its address, so two objects of equal colour work as well.
    for (ColorRGBA const* const each : {&edgeColor, &color, &edgeColor}) {
        drawbot->GetSurface()->PaintRect(*each, line);
        line.Offset(unit, 0);
        if (each == &color && !hasLastEdge)
            break;
    }
}

} // namespace zylui::controls
