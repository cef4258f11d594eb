#pragma once

#include "zylui/themes/Theme.h"

namespace zylui::drawbot {
class Drawbot;
}

namespace zylui::controls {

// The line on which the tabs stand, at the foot of the rect
void DrawTabWellBaseline(RectT<float> const& rect, bool focused, drawbot::Drawbot* drawbot,
    boost::intrusive_ptr<ui::Theme> theme);

} // namespace zylui::controls
