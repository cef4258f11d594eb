#pragma once

#include "zylui/ui/KeyboardEvent.h"

#include <utility>

namespace zylui::ui {

// The way that the press of an arrow key leads: one step to the right or down, or back. None for
// other keys.
inline PointT<float> GetArrowWay(KeyboardEvent const& event)
{
    constexpr std::pair<KeyboardCodeValue, PointT<float>> kWays[] = {
        {kKeyCodeLeftArrow, {-1, 0}},
        {kKeyCodeRightArrow, {1, 0}},
        {kKeyCodeUpArrow, {0, -1}},
        {kKeyCodeDownArrow, {0, 1}},
    };
    for (auto const& [key, way] : kWays)
        if (event.IsActionKeyDown() && event.CompareCode(key))
            return way;
    return {0, 0};
}

} // namespace zylui::ui
