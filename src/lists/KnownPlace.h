#pragma once

#include <algorithm>
#include <cstddef>
#include <initializer_list>

namespace zylui::controls {

// Where people are in a list or tree. When its owner has made all anew, the row or item is known
// again by what it says, and the nearest one counts where several say the same. Without a text it
// is known by its place, among as many as before.
struct KnownPlace {
    static constexpr auto kNone = std::size_t(-1);

    std::size_t text = 0; // a mark of it, and 0 for none
    std::size_t place = kNone;
    std::size_t count = 0; // of all

    // Answers the place now. GetText(place) answers the mark there, and 0 past both ends, since
    // owners who are asked may take rows out.
    template <class GetText>
    std::size_t Find(std::size_t countNow, std::size_t reach, GetText const& getText) const
    {
        if (text == 0)
            return place < count && countNow == count && getText(place) == 0 ? place : kNone;
        std::size_t const start = std::min(place, countNow); // there may be fewer
        for (std::size_t distance = 0; distance <= reach; ++distance) {
            for (std::size_t const each : {start + distance, start - distance}) { // wraps below 0
                if (getText(each) == text)
                    return each;
            }
        }
        return kNone;
    }
};

} // namespace zylui::controls
