#pragma once

#include "zylui/Types.h"

#include <algorithm>
#include <string>

namespace zylui::automateui {

// The keys of a script's lists, such as "Event-001", the same in every language
inline UTF8String GetNumberedKey(char const* name, int number, std::size_t digits)
{
    std::string const text = std::to_string(number);
    return name + std::string(digits - std::min(digits, text.size()), '0') + text;
}

} // namespace zylui::automateui
