#pragma once

#include "zylui/themes/Theme.h"

#include <boost/function.hpp>

namespace zylui::drawbot {
class Drawbot;
}

namespace zylui::controls {

// All that decides how a small mark looks, besides its size
struct MarkLook {
    char const* name;
    ULong32 state;
    ui::Theme const& theme;
    ui::UI_Color firstColor, lastColor; // all that it may take from the theme
};

// Many controls show the same mark. So each look is painted once, into a picture that is kept with
// the node manager's images. The painter draws from (0, 0) on, within the size of the rect.
void DrawPaintedMark(drawbot::Drawbot* drawbot, RectT<float> const& rect, MarkLook const& look,
    boost::function<void(drawbot::Drawbot*)> const& paint);

} // namespace zylui::controls
