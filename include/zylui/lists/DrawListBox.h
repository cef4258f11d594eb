#pragma once

#include "zylui/drawbot/Drawbot.h"
#include "zylui/themes/Theme.h"

namespace zylui::controls {

class UI_StaticText;

// How list boxes look, for them and for whatever wants to look like one. All of these answer true.
ZYLUI_API bool DrawListBoxBackground(
    drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme, RectT<float> const& rect);
ZYLUI_API bool DrawListBoxFrame(drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
    RectT<float> const& rect, bool focused, bool framed);

// Also gives the label, if there is one, the colour of text on this background.
ZYLUI_API bool DrawListBoxItemBackground(drawbot::Drawbot* drawbot,
    boost::intrusive_ptr<ui::Theme> theme, RectT<float> const& rect, UI_StaticText* label,
    bool highlighted, bool selected, drawbot::ColorRGBA const& highlightColor,
    drawbot::ColorRGBA const& selectionColor, bool displaysDivider);

} // namespace zylui::controls
