#pragma once

#include "zylui/drawbot/ColorRGBA.h"
#include "zylui/themes/ThemeColors.h"

#include <vector>

namespace zylui::ui {

// What the default table defines: the usual colours, and those of custom controls.
constexpr std::size_t kNamedColorCount =
    kThemeColorCount + kColorCustomArrowShadow - kColorCustomLabel + 1;

// The place of a colour in the table, or kNamedColorCount for any other number.
constexpr std::size_t GetColorPlace(UI_Color id)
{
    if (id < kThemeColorCount)
        return static_cast<std::size_t>(id);
    return id >= kColorCustomLabel && id <= kColorCustomArrowShadow
        ? static_cast<std::size_t>(id - kColorCustomLabel + kThemeColorCount)
        : kNamedColorCount;
}

using ColorTable = std::vector<drawbot::ColorRGBA>;
ColorTable const& GetDefaultColors(); // kNamedColorCount of them

} // namespace zylui::ui
