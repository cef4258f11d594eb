#pragma once

#include "zylui/lists/UI_MultiColumnTreeRow.h"

namespace zylui::controls {

// Where rows that people drag over a tree would go: onto a row, or between two
struct ZYLUI_API RowDrop {
    struct Goal {
        TreeRowP parent, after; // as in UI_MultiColumnTree::InsertRow()
    };

    TreeRowP row; // that they go onto
    RowGap gap;
    TreeRowP above = nullptr; // the gap, which goes along when other rows come in
    TreeRowP passed = nullptr; // under the mouse, though they go beside it: it takes none
    bool isInside = false; // there is a drag over the tree, which follows it
    bool isAccepted = false;
    bool hasScrolled = false; // so the next step of the drag does not

    void SetGap(RowGap const& found, OpenedRows const& opened);
    RowGap GetGap(OpenedRows const& opened) const; // where it is now
    Goal GetGoal(OpenedRows const& opened) const;

    // Whether the row is one of the dragged ones, or lies in one
    static bool IsDragged(TreeRowP const& row, std::vector<UI_MultiColumnTreeRow*> const& dragged);

    // The dragged rows from top to bottom, without those that others take along
    static TreeRows GetBranches(
        std::vector<UI_MultiColumnTreeRow*> const& dragged, OpenedRows const& opened);
};

} // namespace zylui::controls
