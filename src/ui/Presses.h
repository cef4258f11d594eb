#pragma once

#include "zylui/ui/KeyState.h"
#include "zylui/ui/MouseEvent.h"

#include <cmath>

namespace zylui::ui {

// Whoever hears of a press may wait until the button is let go. A release that still waits for its
// turn does not count: it ends what the press begins.
inline bool IsLeftButtonHeld()
{
    return (utility::GetRecentEventMouseButtonState() & kLeftButton) != 0;
}

// A way on the screen that is too long for a click
inline bool IsDrag(PointT<float> const& way)
{
    constexpr float kDragDistance = 3;
    return std::abs(way.x) > kDragDistance || std::abs(way.y) > kDragDistance;
}

} // namespace zylui::ui
