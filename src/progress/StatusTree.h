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
    using Tree = controls::UI_MultiColumnTree;
    tree.SetSupportUserSelectableRows(false);
    tree.SetIndicateFocus(false);
    tree.SetDrawGridLines(/*rows=*/true, /*columns=*/true);
    tree.Init(Flags<ULong32>());
    tree.SetColumnWidth(kTitleColumn, titleWidth);
    tree.SetAutoResizableColumns({kStatusColumn}); // takes the rest
    tree.SetDrawCellOfRowCallback(
        boost::make_shared<Tree::DrawCellOfRowCallback::element_type>(drawCell));
    tree.SetAccessibleCellDataFunction(
        boost::make_shared<Tree::CellDataFunction::element_type>(getCellText));
    tree.SetRowVisibilityChangedCallback(
        boost::make_shared<Tree::RowCallback::element_type>(rowVisibilityChanged));
}

} // namespace zylui::utility
