#pragma once

#include "CallHook.h"
#include "zylui/lists/UI_MultiColumnTree.h"

namespace zylui::controls {

// What the owner of a tree has installed there
struct TreeHooks {
    using Tree = UI_MultiColumnTree;
    template <class Hook> using Listeners = zylcore::utility::SharedFunctions<Hook>;

    // Asked
    Tree::RowSortingFunction isRowLess;
    Tree::CellDataFunction getSortText;
    Tree::CellDataFunction getAccessibleText;
    Tree::CellDataFunction getTextToDump;
    Tree::RowDataFunction getCustomChildTextToDump;
    Tree::ConstrainHitDetectAreaOfCellCallback constrainHitArea;
    Tree::CursorOverride showCursor;

    // To paint
    Tree::DrawTreeBackgroundCallback drawBackground;
    Tree::DrawCellOfRowCallback drawCell;
    Tree::RowSelectionColorCallback getSelectionColor;
    Tree::RowDragOverColorCallback getDropRowColor;
    Tree::RowDragOverBetweenColorCallback getDropGapColor;

    // Told, and some may take over
    Tree::ColumnMovedCallback columnMoved;
    Tree::ColumnResizedCallback columnResized;
    Tree::RowOpenCallback triangleClicked;
    Tree::RowOpenCallback rowOpened; // or closed
    Tree::RowContextMenuCallback contextMenu;
    Tree::SelectedRowsBeingDraggedCallback dragStarted;
    Tree::DropSupportCallback dropped; // or on the way there

    // Several may listen to these.
    Listeners<Tree::RowsSelectionChangedCallback> selectionChanged;
    Listeners<Tree::CellSelectionChangedCallback> cellSelectionChanged;
    Listeners<Tree::RowClickCallback> pressed; // before the row is selected
    Listeners<Tree::RowClickCallback> pressedAndSelected;
    Listeners<Tree::RowClickCallback> released;
    Listeners<Tree::RowClickCallback> doubleClicked;
    Listeners<Tree::RowCallback> visibilityAboutToChange;
    Listeners<Tree::RowCallback> visibilityChanged;
};

} // namespace zylui::controls
