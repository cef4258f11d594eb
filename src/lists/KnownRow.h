#pragma once

#include "zylui/lists/UI_MultiColumnTree.h"

namespace zylui::controls {

// A row at which people are. When the owner has filled the tree anew, it is known again by what it
// and those around it say, and the nearest one counts where several say the same. Rows without
// texts are known by their place, among as many as before.
struct UI_MultiColumnTree::KnownRow {
    TreeRowP row; // null for none
    std::size_t text = 0; // 0 for none
    std::size_t place = 0; // among the opened rows
    std::size_t count = 0; // of these
};

struct UI_MultiColumnTree::Places {
    KnownRow first; // in view, when it was last painted
    std::optional<KnownRow> pressed; // until the button is let go; without a row: the empty space
    KnownRow clicked;

    KnownRow drop; // at which people hold the rows that they drag

    KnownRow withTriangle; // that people pressed last
    boost::intrusive_ptr<UI_DisclosureTriangleButton>
        triangle; // on its way to the row that has come

    // The selection, as its owner last heard of it
    std::size_t selected = 0;
    KnownRow current; // from which keys go on
    KnownRow begin; // selected before the others
    KnownRow anchor;
    Long32 cell = TreeColumns::kNone;
    bool isDragged = false;
};

} // namespace zylui::controls
