#pragma once

#include "zylui/layout/ArrangementSet.h"

#include <cstddef>
#include <vector>

namespace zylui::arrange::impl {

// A choice of one candidate for each item, and how many items go on each line
struct Breaking {
    std::vector<std::size_t> choices;
    std::vector<std::size_t> lines;
};

struct LineRules {
    bool rows; // lines run from left to right and are stacked, or the other way round
    bool wrap; // else there is one line
    PointT<float> spacing;
};

// Of all ways to choose and to break, only those count that no other beats both in width and in
// height. There are about as many as lines, and they are found without trying the others. Of equal
// ones, the one with the latest choices is taken, then the one with the most lines, then the one
// with the shortest first lines. They are in the order of their choices, then of the number of
// lines, then with longer first lines first.
std::vector<Breaking> FindBestBreakings(
    std::vector<ArrangementSet const*> const& items, LineRules const& rules);

} // namespace zylui::arrange::impl
