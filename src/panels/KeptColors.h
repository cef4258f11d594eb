#pragma once

#include "zylui/platform/platform.h"

#include <algorithm>

namespace zylui::sharedui {

// Colours that people keep. A free place holds black, which therefore can't be kept.
constexpr int kKeptColors = 16;
constexpr COLORREF kFreePlace = 0;

// Where the colour is or may go; null: all places are taken.
inline COLORREF* FindPlaceToKeep(COLORREF* kept, COLORREF color)
{
    COLORREF* const end = kept + kKeptColors;
    COLORREF* place = std::find(kept, end, color);
    if (place == end)
        place = std::find(kept, end, kFreePlace);
    return place == end ? nullptr : place;
}

} // namespace zylui::sharedui
