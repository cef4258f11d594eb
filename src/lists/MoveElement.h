#pragma once

#include <algorithm>
#include <cstddef>
#include <vector>

namespace zylui::controls {

// Moves one element before that at `to`, or to the end when there is none. Nothing happens when
// there is nothing to move.
template <class T> void MoveElement(std::vector<T>& elements, std::size_t from, std::size_t to)
{
    if (from >= elements.size())
        return;
    auto const source = elements.begin() + static_cast<std::ptrdiff_t>(from);
    auto const target =
        elements.begin() + static_cast<std::ptrdiff_t>(std::min(to, elements.size()));
    if (source < target)
        std::rotate(source, source + 1, target);
    else
        std::rotate(target, source, source + 1);
}

// Where the element at `place` lies afterwards
inline std::size_t FindAfterMove(std::size_t place, std::size_t from, std::size_t to)
{
    if (place == from)
        return from < to ? to - 1 : to;
    if (from < place && place < to)
        return place - 1;
    return to <= place && place < from ? place + 1 : place;
}

} // namespace zylui::controls
