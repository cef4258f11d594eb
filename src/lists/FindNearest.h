#pragma once

#include <cstddef>
#include <initializer_list>

namespace zylui::controls {

constexpr std::size_t kNear = 50; // items or rows, where a look at all would take long

// Of the places that pass the test, the nearest to the given one, no further than `reach` from it.
// Else -1. Places past both ends are tried, too, since owners who are asked may take rows out.
template <class Test>
std::size_t FindNearest(std::size_t place, std::size_t reach, Test const& test)
{
    for (std::size_t distance = 0; distance <= reach; ++distance) {
        for (std::size_t const each : {place + distance, place - distance}) { // wraps below 0
            if (test(each))
                return each;
        }
    }
    return std::size_t(-1);
}

} // namespace zylui::controls
