#pragma once

#include "zylui/drawbot/ColorRGBA.h"
#include "zylui/themes/UI_Color.h"

#include <vector>

namespace zylui::ui {

// The numbers that the default table defines: 0 to 384, and 10001 to 10045 for custom controls.
constexpr std::size_t kNamedColorCount = 385 + 45;

// The place of a colour in the table, or kNamedColorCount for any other number.
constexpr std::size_t GetColorPlace(UI_Color id)
{
    if (id < 385)
        return static_cast<std::size_t>(id);
    return id > 10000 && id <= 10045 ? static_cast<std::size_t>(id - 10001 + 385)
                                     : kNamedColorCount;
}

using ColorTable = std::vector<drawbot::ColorRGBA>;
ColorTable const& GetDefaultColors(); // kNamedColorCount of them

} // namespace zylui::ui
