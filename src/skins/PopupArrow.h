#pragma once

#include "zylui/controls/UI_ColorChangeSupport.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/themes/Theme.h"

namespace zylui::controls {

// The theme has a colour of popups four times in a row, the first one for their normal state.
drawbot::ColorRGBA GetColorForState(ui::Theme const& theme, ui::UI_Color normal,
    Flags<ULong32> state, ColorChangeMap const* map = nullptr);

struct PopupArrowLook {
    drawbot::ColorRGBA tip, back, shadow;
    float shadowOffset; // downwards
};
PopupArrowLook GetPopupArrowLook(
    ui::Theme const& theme, Flags<ULong32> state, ColorChangeMap const* map = nullptr);

// A small triangle, such as the one in the middle of an area
struct PopupArrow {
    PointT<float> first, second, tip;
};
constexpr float kPopupArrowWidth = 7; // across
PopupArrow GetPopupArrow(RectT<float> const& area, bool pointsRight = false);
void DrawPopupTriangle(
    drawbot::Drawbot* drawbot, PopupArrow const& arrow, PopupArrowLook const& look);

// An upright line between two others, the last of which may be left out. They begin at the rect's
// left edge.
void DrawPopupDivider(drawbot::Drawbot* drawbot, RectT<float> const& rect,
    drawbot::ColorRGBA const& color, drawbot::ColorRGBA const& edgeColor, bool hasLastEdge);

} // namespace zylui::controls
