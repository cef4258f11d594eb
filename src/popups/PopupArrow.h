#pragma once

#include "zylui/controls/ControlTypes.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/themes/Theme.h"

namespace zylui::controls {

// The theme has a colour of popups four times in a row, the first one for their normal state.
inline ui::UI_Color GetColorForState(ui::UI_Color normal, Flags<ULong32> state)
{
    return state.IsSet(kControlStateDisabled) ? normal + 3
        : state.IsSet(kControlStateDown)      ? normal + 2
        : state.IsSet(kControlStateRollover)  ? normal + 1
                                              : normal;
}

constexpr float kPopupArrowWidth = 7; // across

struct PopupArrowColors {
    drawbot::ColorRGBA tip, back, shadow;
};

// A small triangle in the middle of the area. The offset is that of its shadow.
void DrawPopupTriangle(drawbot::Drawbot* drawbot, RectT<float> const& area, bool pointsRight,
    PopupArrowColors const& colors, float shadowOffset);

// How far the shadow of an arrow lies below it
float GetPopupArrowShadowOffset(ui::Theme const& theme);

// An upright line between two others, the last of which may be left out. They begin at the rect's
// left edge.
void DrawPopupDivider(drawbot::Drawbot* drawbot, RectT<float> const& rect,
    drawbot::ColorRGBA const& color, drawbot::ColorRGBA const& edgeColor, bool hasLastEdge);

} // namespace zylui::controls
