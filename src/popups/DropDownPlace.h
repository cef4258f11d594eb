#pragma once

#include "zylui/ui/UI_Node.h"

namespace zylui::controls {

// How large a drop-down window opens, in node units, and where
struct DropDownPlace {
    PointT<float> size;
    bool isAbove = false; // rather than below
    bool isAtRight = false; // its right edge lies below that of the control, not the left one
};

// Beside the control and on its screen, in pixels of that
RectT<Long32> FindDropDownPlace(ui::UI_Node const& control, DropDownPlace const& place);

} // namespace zylui::controls
