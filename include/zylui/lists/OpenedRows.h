#pragma once

#include "zylui/lists/UI_MultiColumnTreeRow.h"

namespace zylui::controls {

// Between two opened rows, where dragged ones may go
struct RowGap {
    static constexpr ULong32 kAnyLevel = 0xFFFFFFFF;

    Long32 behind = -2; // which opened row; -1: before the first one; -2: no gap
    ULong32 level = kAnyLevel; // or further up in the tree: 0 is the top level
};

// The rows of a tree that are not hidden in closed ones, from top to bottom. They are also found by
// their height: a row takes its step, and what its open custom child needs.
class ZYLUI_API OpenedRows : public RowSequence {
public:
    explicit OpenedRows(SiblingRows const& topLevel)
        : RowSequence(topLevel, Kind::kOpened)
    {
    }

    RowGap GetGapBeside(std::size_t place, bool above) const;

    // Those that users may select
    TreeRowP FindSelectable(std::size_t place, int step) const; // from there on; null for none
    TreeRowList GetSelectable(std::size_t from, std::size_t to) const; // in that order

    float GetTop(std::size_t place, float step) const; // that of size(): the end of the last row
    std::optional<float> GetTop(
        UI_MultiColumnTreeRow const& row, float step) const; // if it is here
    std::size_t FindAt(float y, float step) const; // the row there; past the ends the nearest one
    float GetCustomChildHeights() const { return GetSum().customChildren; } // all together
};

} // namespace zylui::controls
