#pragma once

#include "zylcore/values/Math.h"
#include "zylui/Types.h"

#include <algorithm>
#include <cwchar>
#include <iterator>

namespace zylui::controls {

// A colour as people type it, such as E57333
inline UTF16String GetColorDigits(double red, double green, double blue)
{
    auto const getByte = [](double channel) {
        return zylcore::geom::RoundToInt(std::clamp(channel, 0., 1.) * 255);
    };
    wchar_t text[7];
    std::swprintf(
        text, std::size(text), L"%02X%02X%02X", getByte(red), getByte(green), getByte(blue));
    return text;
}

} // namespace zylui::controls
