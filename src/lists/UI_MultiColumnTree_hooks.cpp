#include "TreeParts.h"
#include "zylui/lists/UI_MultiColumnTree.h"

namespace zylui::controls {

void UI_MultiColumnTree::SetColumnMovedCallback(ColumnMovedCallback const& callback)
{
    mParts->hooks->columnMoved = callback;
}

void UI_MultiColumnTree::SetColumnResizedCallback(ColumnResizedCallback const& callback)
{
    mParts->hooks->columnResized = callback;
}

void UI_MultiColumnTree::SetRowSortingFunction(RowSortingFunction const& isLess)
{
    mParts->hooks->isRowLess = isLess;
    mParts->order.isSorted = false;
}

void UI_MultiColumnTree::SetCellSortDataFunction(CellDataFunction const& getText)
{
    mParts->hooks->getSortText = getText;
}

void UI_MultiColumnTree::SetAccessibleCellDataFunction(CellDataFunction const& getText)
{
    mParts->hooks->getAccessibleText = getText;
}

void UI_MultiColumnTree::SetRowContextMenuCallback(RowContextMenuCallback const& callback)
{
    mParts->hooks->contextMenu = callback;
}

void UI_MultiColumnTree::SetDrawCellOfRowCallback(DrawCellOfRowCallback const& callback)
{
    mParts->hooks->drawCell = callback;
}

void UI_MultiColumnTree::SetRequestDataForCellOfRowCallback(CellDataFunction const& getText)
{
    mParts->hooks->getTextToDump = getText;
}

void UI_MultiColumnTree::SetRequestDataForCustomChildOfRowCallback(RowDataFunction const& getText)
{
    mParts->hooks->getCustomChildTextToDump = getText;
}

void UI_MultiColumnTree::SetDrawTreeBackgroundCallback(DrawTreeBackgroundCallback const& callback)
{
    mParts->hooks->drawBackground = callback;
}

void UI_MultiColumnTree::SetSelectedRowsBeingDraggedCallback(
    SelectedRowsBeingDraggedCallback const& callback)
{
    mParts->hooks->dragStarted = callback;
    mAllowRowDragging = true;
}

void UI_MultiColumnTree::SetDropSupportCallback(DropSupportCallback const& callback)
{
    mParts->hooks->dropped = callback;
}

void UI_MultiColumnTree::SetConstrainHitDetectAreaOfCellCallback(
    ConstrainHitDetectAreaOfCellCallback const& callback)
{
    mParts->hooks->constrainHitArea = callback;
}

void UI_MultiColumnTree::SetRowDisclosureChangedCallback(RowOpenCallback const& callback)
{
    mParts->hooks->triangleClicked = callback;
}

void UI_MultiColumnTree::SetRowOpenStateChangedCallback(RowOpenCallback const& callback)
{
    mParts->hooks->rowOpened = callback;
}

void UI_MultiColumnTree::SetRowSelectionColorCallback(RowSelectionColorCallback const& callback)
{
    mParts->hooks->getSelectionColor = callback;
}

void UI_MultiColumnTree::SetRowDragOverColorCallback(RowDragOverColorCallback const& callback)
{
    mParts->hooks->getDropRowColor = callback;
}

void UI_MultiColumnTree::SetRowDragOverBetweenColorCallback(
    RowDragOverBetweenColorCallback const& callback)
{
    mParts->hooks->getDropGapColor = callback;
}

UI_MultiColumnTree::CursorOverride UI_MultiColumnTree::GetCursorOverrideFxn() const
{
    return mParts->hooks->showCursor;
}

void UI_MultiColumnTree::SetCursorOverride(CursorOverride const& function)
{
    mParts->hooks->showCursor = function;
}

void UI_MultiColumnTree::SetRowsSelectionChangedCallback(RowsSelectionChangedCallback callback)
{
    mParts->hooks->selectionChanged.Add(callback);
}

void UI_MultiColumnTree::SetCellSelectionChangedCallback(CellSelectionChangedCallback callback)
{
    mParts->hooks->cellSelectionChanged.Add(callback);
}

void UI_MultiColumnTree::SetRowSingleClickDownCallback(RowClickCallback callback)
{
    mParts->hooks->pressed.Add(callback);
}

void UI_MultiColumnTree::SetRowSingleClickDownCallback2(RowClickCallback callback)
{
    mParts->hooks->pressedAndSelected.Add(callback);
}

void UI_MultiColumnTree::SetRowSingleClickUpCallback(RowClickCallback callback)
{
    mParts->hooks->released.Add(callback);
}

void UI_MultiColumnTree::SetRowDoubleClickedCallback(RowClickCallback callback)
{
    mParts->hooks->doubleClicked.Add(callback);
}

void UI_MultiColumnTree::SetRowVisibilityAboutToChangeCallback(RowCallback callback)
{
    mParts->hooks->visibilityAboutToChange.Add(callback);
}

void UI_MultiColumnTree::SetRowVisibilityChangedCallback(RowCallback callback)
{
    mParts->hooks->visibilityChanged.Add(callback);
}

// Other trees may share the functions, so they are not emptied.
void UI_MultiColumnTree::ResetAllCallbacks()
{
    mParts->hooks = std::make_unique<TreeHooks>();
    mParts->order.isSorted = false;
}

void UI_MultiColumnTree::NotifyOfColumnMoved(ULong32 from, ULong32 to)
{
    CallHook(mParts->hooks->columnMoved, from, to);
}

void UI_MultiColumnTree::NotifyOfColumnResized(ULong32 column, float oldWidth)
{
    CallHook(mParts->hooks->columnResized, column, oldWidth);
}

void UI_MultiColumnTree::NotifyOfRowVisibilityAboutToChange(TreeRowP row)
{
    mParts->hooks->visibilityAboutToChange.Tell(row);
}

void UI_MultiColumnTree::NotifyOfRowVisibilityChanged(TreeRowP row)
{
    mParts->hooks->visibilityChanged.Tell(row);
}

void UI_MultiColumnTree::NotifyOfSelectionChanged(TreeRowList before)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    mParts->hooks->selectionChanged.Call(before);
    mParts->selection.EndTelling(std::move(before));
    Acc_GetAccessibilityHandler().NotifyAccessibleEvent(accessibility::kAccEventSelectionWithin);
}

void UI_MultiColumnTree::NotifyOfCellSelectionChanged(ULong32 before, PointT<float>* click)
{
    mParts->hooks->cellSelectionChanged.Call(static_cast<Long32>(before), click);
}

void UI_MultiColumnTree::NotifyOfRowSingleClickDown(
    TreeRowP row, PointT<float> const& point, Flags<unsigned char> modifiers, ULong32 column)
{
    mParts->hooks->pressed.Call(row, point, modifiers, column);
}

void UI_MultiColumnTree::NotifyOfRowSingleClickDown2(
    TreeRowP row, PointT<float> const& point, Flags<unsigned char> modifiers, ULong32 column)
{
    mParts->hooks->pressedAndSelected.Call(row, point, modifiers, column);
}

void UI_MultiColumnTree::NotifyOfRowSingleClickUp(
    TreeRowP row, PointT<float> const& point, Flags<unsigned char> modifiers, ULong32 column)
{
    mParts->hooks->released.Call(row, point, modifiers, column);
}

void UI_MultiColumnTree::NotifyOfRowDoubleClicked(
    TreeRowP row, PointT<float> const& point, Flags<unsigned char> modifiers, ULong32 column)
{
    mParts->hooks->doubleClicked.Call(row, point, modifiers, column);
}

bool UI_MultiColumnTree::NotifyOfRowContextMenu(
    TreeRowP row, PointT<float> const& point, ui::UI_Node& tree, ULong32 column)
{
    return CallHook(mParts->hooks->contextMenu, row, point, tree, column);
}

bool UI_MultiColumnTree::NotifySelectedRowsBeingDragged(ui::MouseEvent const& event)
{
    return CallHook(mParts->hooks->dragStarted, event);
}

bool UI_MultiColumnTree::NotifyDropSupport(DropAction action, DropSupportData* data)
{
    return CallHook(mParts->hooks->dropped, action, data);
}

void UI_MultiColumnTree::RequestConstrainedHitDetectAreaOfCell(
    TreeRowP row, ULong32 column, RectT<float>& area)
{
    CallHook(mParts->hooks->constrainHitArea, row, column, area);
}

void UI_MultiColumnTree::DoRequestDrawCellOfRow(drawbot::Drawbot* drawbot,
    UI_MultiColumnTreeRow* row, ULong32 column, RectT<float> cellRect) const
{
    CallHook(mParts->hooks->drawCell, drawbot, TreeRowP(row), column, cellRect);
}

bool UI_MultiColumnTree::DoRequestDrawTreeBackground(
    drawbot::Drawbot* drawbot, RectT<float> rect) const
{
    auto const& draw = mParts->hooks->drawBackground;
    if (!draw || !*draw)
        return false;
    CallHook(draw, drawbot, rect);
    return true;
}

} // namespace zylui::controls
