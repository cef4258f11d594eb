#pragma once

#include "KnownPlace.h"
#include "zylui/lists/UI_MultiColumnTree.h"

#include <array>

namespace zylui::controls {

// A row at which people are. Its place is that among the opened rows, and its text includes those
// of the groups around it, since each may have such a row.
struct UI_MultiColumnTree::KnownRow_ : KnownPlace {
    TreeRowP row; // null for none
};

struct UI_MultiColumnTree::Places_ {
    struct Seen {
        TreeRowP row;
        float top; // in the view
    };
    struct KnownSeen {
        KnownRow_ known;
        float top = 0;
    };

    // The first row in view and the next one below the view, when the tree was last painted. When
    // people delete what they see, one of them is left.
    std::array<KnownSeen, 2> edges;
    // Before rows come, go, open or close
    std::vector<Seen> seen; // what people see, from top to bottom
    bool isAtEnd = false; // of the rows

    KnownRow_ clicked; // null for the empty space
    bool isPressed = false; // until the button is let go

    KnownRow_ drop; // at which people hold the rows that they drag
    TreeRowList dragged; // from this tree

    // The cell whose field or check box a key leaves just now, wherever that is by then
    KnownRow_ edited; // null for none
    Long32 editedCell = TreeColumns::kNone;

    ui::WeakNode<ui::UI_Node> leaving; // where Control and Tab went down

    // The selection, as its owner last heard of it
    std::size_t selected = 0;
    KnownRow_ current; // from which keys go on
    KnownRow_ anchor;
    Long32 cell = TreeColumns::kNone;

    // Whoever lays out after each row that he puts back does not ask for these, but for those that
    // come in addition.
    std::size_t laidOut = 0; // of the opened rows
    bool isOneByOne = false;
    void LayOut(std::size_t opened)
    {
        isOneByOne = opened == 0 || (isOneByOne && opened <= laidOut + 1);
        laidOut = opened;
    }
    bool IsPutBack(std::size_t opened) const { return isOneByOne && opened == laidOut + 1; }
};

} // namespace zylui::controls
