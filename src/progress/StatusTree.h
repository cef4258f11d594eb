#pragma once

#include "zylui/lists/UI_MultiColumnTree.h"

#include <boost/make_shared.hpp>

// What the trees of jobs and of categories have in common
namespace zylui::utility {

constexpr ULong32 kTitleColumn = 0;
constexpr ULong32 kStatusColumn = 1;

// Whoever owns the functions has to reset the tree's callbacks in the end.
template <class DrawCell, class GetCellText, class RowVisibilityChanged>
void SetUpStatusTree(controls::UI_MultiColumnTree& tree, float titleWidth, DrawCell drawCell,
    GetCellText getCellText, RowVisibilityChanged rowVisibilityChanged)
{
    tree.SetSupportUserSelectableRows(false);
    tree.SetIndicateFocus(false);
    tree.SetDrawGridLines(/*rows=*/true, /*columns=*/true);
    tree.Init(Flags<ULong32>());
    tree.SetColumnWidth(kTitleColumn, titleWidth);
    tree.SetAutoResizableColumns({kStatusColumn}); // takes the rest
    tree.SetDrawCellOfRowCallback(Callback(drawCell));
    tree.SetAccessibleCellDataFunction(Callback(getCellText));
    tree.SetRowVisibilityChangedCallback(Callback(rowVisibilityChanged));
}

} // namespace zylui::utility
