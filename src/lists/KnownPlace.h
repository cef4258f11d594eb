#pragma once

#include "zylcore/Types.h"

#include <algorithm>
#include <cstddef>
#include <functional>
#include <initializer_list>
#include <optional>
#include <string>
#include <vector>

namespace zylui::controls {

// Where people are in a list, tree, grid or menu, whose owner may make all anew.
//
// What they look at, such as the selection, is what says the same, the nearest one first.
//
// Where they act, with a press or with the keys, it has to be the same one, and neighbours count,
// too: it is the only one that says the same, or else the one between the same neighbours, as far
// from them as before. Both ends are neighbours. Where those above and below disagree, it has gone,
// unless people have just given it the name that one has now.
struct KnownPlace {
    static constexpr auto kNone = std::size_t(-1);

    std::size_t text = 0; // a mark of it, and 0 for none
    std::size_t place = kNone;
    std::size_t count = 0; // of all
    std::vector<std::size_t> around = {}; // the texts there and near it, if neighbours count
    std::size_t typed = 0; // by people since then, who may have given it this name

    static std::size_t GetMark(UTF16String const& text)
    {
        return text.empty() ? 0 : std::hash<UTF16String>()(text);
    }

    // GetText(place) answers the mark there, and 0 past both ends, since owners who are asked may
    // take rows out.
    template <class GetText> void KnowNeighbours(GetText const& getText)
    {
        around = LookAround(getText);
    }

    // People see that it has gone. What comes next is another one, unless it says the same.
    void ForgetNeighbours()
    {
        bool const isOnly = FindOnly(around, text).has_value();
        count = kNone;
        around.assign(around.size(), 0);
        around[kNear] = isOnly ? text : 0;
    }

    // Answers the place now.
    template <class GetText>
    std::size_t Find(std::size_t countNow, std::size_t reach, GetText const& getText) const
    {
        if (place >= count)
            return kNone;
        if (!around.empty())
            return FindAmongNeighbours(countNow, reach, getText);
        std::size_t const start = std::min(place, countNow); // there may be fewer
        for (std::size_t distance = 0; text != 0 && distance <= reach; ++distance) {
            for (std::size_t const each : {start + distance, start - distance}) { // wraps below 0
                if (getText(each) == text)
                    return each;
            }
        }
        return countNow == count ? place : kNone;
    }

private:
    using Texts = std::vector<std::size_t>;

    static constexpr std::size_t kNear = 50;

    template <class GetText> Texts LookAround(GetText const& getText) const
    {
        Texts texts;
        for (std::size_t i = 0; i <= 2 * kNear; ++i)
            texts.push_back(getText(place + i - kNear)); // wraps below 0
        return texts;
    }

    // What several say tells nothing.
    static std::optional<std::size_t> FindOnly(Texts const& texts, std::size_t text)
    {
        auto const found = std::find(texts.begin(), texts.end(), text);
        bool const isOnly = text != 0 && found != texts.end()
            && std::find(found + 1, texts.end(), text) == texts.end();
        return isOnly ? std::optional<std::size_t>(found - texts.begin()) : std::nullopt;
    }

    template <class GetText>
    std::size_t FindAmongNeighbours(
        std::size_t countNow, std::size_t reach, GetText const& getText) const
    {
        Texts const now = LookAround(getText);
        auto const getWay = [&](std::size_t i) -> std::optional<std::size_t> { // wraps upwards
            auto const found =
                FindOnly(around, around[i]) ? FindOnly(now, around[i]) : std::nullopt;
            return found ? std::optional(*found - i) : std::nullopt;
        };
        if (auto const way = getWay(kNear))
            return place + *way;
        Texts all(std::min(countNow, reach)); // it may have been sorted, or others filtered out
        for (std::size_t i = 0; i < all.size(); ++i)
            all[i] = getText(i);
        if (auto const found = FindOnly(around, text) ? FindOnly(all, text) : std::nullopt)
            return *found;
        std::optional<std::size_t> above, below;
        for (std::size_t i = 1; i <= kNear; ++i) {
            above = above ? above : getWay(kNear - i);
            below = below ? below : getWay(kNear + i);
        }
        std::size_t const found = place + above.value_or(0);
        if (found < countNow && found == place + below.value_or(countNow - count))
            return found;
        return FindOnly(all, typed).value_or(kNone);
    }
};

} // namespace zylui::controls
