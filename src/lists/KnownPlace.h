#pragma once

#include <algorithm>
#include <array>
#include <cstddef>
#include <initializer_list>

namespace zylui::controls {

// Where people are in a list, tree, grid or menu. When its owner has made all anew, they are at
// what says the same, the nearest one first. What says something new is the one between the same
// neighbours, as far from them as before, and both ends count as neighbours. Where those above and
// below disagree, it has gone.
struct KnownPlace {
    static constexpr auto kNone = std::size_t(-1);

    std::size_t text = 0; // a mark of it, and 0 for none
    std::size_t place = kNone;
    std::size_t count = 0; // of all
    std::array<std::size_t, 4> above{}, below{}; // the texts of neighbours, the nearest one first

    // GetText(place) answers the mark there, and 0 past both ends, since owners who are asked may
    // take rows out.
    template <class GetText> void KnowNeighbours(GetText const& getText)
    {
        for (std::size_t i = 0; i < above.size(); ++i) {
            above[i] = getText(place - i - 1);
            below[i] = getText(place + i + 1);
        }
    }

    // People see that nothing is left. What comes next is another one, unless it says the same.
    void ForgetEnds() { count = kNone; }

    // Answers the place now.
    template <class GetText>
    std::size_t Find(std::size_t countNow, std::size_t reach, GetText const& getText) const
    {
        if (place >= count)
            return kNone;
        auto const findText = [&](std::size_t wanted, std::size_t around, std::size_t distance) {
            return FindText(wanted, std::min(around, countNow), distance, getText);
        };
        std::size_t const same = findText(text, place, reach);
        if (same != kNone)
            return same;
        // Where it lies beside the nearest neighbour that is left, else beside the end
        auto const findBeside = [&](auto const& neighbours, std::size_t step, std::size_t atEnd) {
            std::size_t way = 0;
            for (std::size_t const neighbour : neighbours) {
                way += step; // wraps above the place
                std::size_t const found = findText(neighbour, place + way, std::min(reach, kNear));
                if (found != kNone)
                    return found - way;
            }
            return atEnd;
        };
        std::size_t const now = findBeside(above, std::size_t(-1), place);
        return now < countNow && now == findBeside(below, 1, place + countNow - count) ? now
                                                                                       : kNone;
    }

private:
    static constexpr std::size_t kNear = 50; // to find neighbours

    template <class GetText>
    static std::size_t FindText(
        std::size_t text, std::size_t start, std::size_t reach, GetText const& getText)
    {
        for (std::size_t distance = 0; text != 0 && distance <= reach; ++distance) {
            for (std::size_t const each : {start + distance, start - distance}) { // wraps below 0
                if (getText(each) == text)
                    return each;
            }
        }
        return kNone;
    }
};

} // namespace zylui::controls
