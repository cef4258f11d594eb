#pragma once

#include "zylui/Types.h"

#include <cstddef>
#include <functional>
#include <vector>

namespace zylui::ui {

class UI_Node;

} // namespace zylui::ui

namespace zylui::controls {

// Where people are in a list, tree, grid or menu, whose owner may make all anew.
//
// What they look at, such as the selection, is what says the same, the nearest one first.
//
// Where they act, with a press or with the keys, it has to be the same one, so neighbours count: it
// is the only one that says the same, or else the one between the same neighbours, as far from them
// as before. Both ends are neighbours. Where those above and below disagree, it has gone, unless
// people have just typed the name that one has now.
struct KnownPlace {
    static constexpr auto kNone = std::size_t(-1);

    // Answers the mark of what is said at a place, and 0 for nothing and past both ends, since
    // owners who are asked may take rows out.
    using GetText = std::function<std::size_t(std::size_t place)>;
    static std::size_t GetMark(UTF16String const& text);

    std::size_t text = 0;
    std::size_t place = kNone;
    std::size_t count = 0; // of all
    std::vector<std::size_t> around = {}; // the texts there and near it, if neighbours count
    std::size_t typed = 0; // by people since then

    void KnowNeighbours(GetText const& getText);
    bool IsUnchanged(std::size_t placeNow, std::size_t countNow, GetText const& getText) const;
    // What comes by itself, such as each second, may have other names. Who answers people shows
    // them another page, which may be as long: only the same text is that one again. But a control
    // in a row, such as a check box, leads to no other page.
    void ExpectAnswer(ui::UI_Node const& rows);
    void ForgetNeighbours(); // People see that it has gone. Only the same text is that one again.

    // Answers the place now. It looks no further away than the reach.
    std::size_t Find(std::size_t countNow, std::size_t reach, GetText const& getText) const;

private:
    std::vector<std::size_t> LookAround(GetText const& getText) const;
    std::size_t FindNearest(std::size_t countNow, std::size_t reach, GetText const& getText) const;
    std::size_t FindSame(std::size_t countNow, std::size_t reach, GetText const& getText) const;
};

} // namespace zylui::controls
