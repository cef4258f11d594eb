#include "CallHook.h"
#include "zylui/lists/UI_MultiColumnTree.h"

namespace zylui::controls {

void UI_MultiColumnTree::SetColumnMovedCallback(ColumnMovedCallback const& callback)
{
    mColumnMovedCallback = callback;
}

void UI_MultiColumnTree::SetColumnResizedCallback(ColumnResizedCallback const& callback)
{
    mColumnResizedCallback = callback;
}

void UI_MultiColumnTree::SetRowSortingFunction(RowSortingFunction const& isLess)
{
    mRowSortingFunction = isLess;
}

void UI_MultiColumnTree::SetCellSortDataFunction(CellDataFunction const& getText)
{
    mCellSortDataFunction = getText;
}

void UI_MultiColumnTree::SetAccessibleCellDataFunction(CellDataFunction const& getText)
{
    mAccessibleCellDataFunction = getText;
}

void UI_MultiColumnTree::SetRowContextMenuCallback(RowContextMenuCallback const& callback)
{
    mRowContextMenuCallback = callback;
}

void UI_MultiColumnTree::SetDrawCellOfRowCallback(DrawCellOfRowCallback const& callback)
{
    mDrawCellOfRowCallback = callback;
}

void UI_MultiColumnTree::SetRequestDataForCellOfRowCallback(CellDataFunction const& getText)
{
    mRequestDataForCellOfRowCallback = getText;
}

void UI_MultiColumnTree::SetRequestDataForCustomChildOfRowCallback(RowDataFunction const& getText)
{
    mRequestDataForCustomChildOfRowCallback = getText;
}

void UI_MultiColumnTree::SetDrawTreeBackgroundCallback(DrawTreeBackgroundCallback const& callback)
{
    mDrawTreeBackgroundCallback = callback;
}

void UI_MultiColumnTree::SetSelectedRowsBeingDraggedCallback(
    SelectedRowsBeingDraggedCallback const& callback)
{
    mSelectedRowsBeingDraggedCallback = callback;
    mAllowRowDragging = true;
}

void UI_MultiColumnTree::SetDropSupportCallback(DropSupportCallback const& callback)
{
    mDropSupportCallback = callback;
}

void UI_MultiColumnTree::SetConstrainHitDetectAreaOfCellCallback(
    ConstrainHitDetectAreaOfCellCallback const& callback)
{
    mConstrainHitDetectAreaOfCellCallback = callback;
}

void UI_MultiColumnTree::SetRowDisclosureChangedCallback(RowOpenCallback const& callback)
{
    mRowDisclosureChangedCallback = callback;
}

void UI_MultiColumnTree::SetRowOpenStateChangedCallback(RowOpenCallback const& callback)
{
    mRowOpenStateChangedCallback = callback;
}

void UI_MultiColumnTree::SetRowSelectionColorCallback(RowSelectionColorCallback const& callback)
{
    mRowSelectionColorCallback = callback;
}

void UI_MultiColumnTree::SetRowDragOverColorCallback(RowDragOverColorCallback const& callback)
{
    mRowDragOverColorCallback = callback;
}

void UI_MultiColumnTree::SetRowDragOverBetweenColorCallback(
    RowDragOverBetweenColorCallback const& callback)
{
    mRowDragOverBetweenColorCallback = callback;
}

void UI_MultiColumnTree::SetRowsSelectionChangedCallback(RowsSelectionChangedCallback callback)
{
    mRowsSelectionChangedCallbacks.Add(callback);
}

void UI_MultiColumnTree::SetCellSelectionChangedCallback(CellSelectionChangedCallback callback)
{
    mCellSelectionChangedCallbacks.Add(callback);
}

void UI_MultiColumnTree::SetRowSingleClickDownCallback(RowClickCallback callback)
{
    mRowSingleClickDownCallbacks.Add(callback);
}

void UI_MultiColumnTree::SetRowSingleClickDownCallback2(RowClickCallback callback)
{
    mRowSingleClickDown2Callbacks.Add(callback);
}

void UI_MultiColumnTree::SetRowSingleClickUpCallback(RowClickCallback callback)
{
    mRowSingleClickUpCallbacks.Add(callback);
}

void UI_MultiColumnTree::SetRowDoubleClickedCallback(RowClickCallback callback)
{
    mRowDoubleClickedCallbacks.Add(callback);
}

void UI_MultiColumnTree::SetRowVisibilityAboutToChangeCallback(RowCallback callback)
{
    mRowVisibilityAboutToChangeCallbacks.Add(callback);
}

void UI_MultiColumnTree::SetRowVisibilityChangedCallback(RowCallback callback)
{
    mRowVisibilityChangedCallbacks.Add(callback);
}

// Other trees may share the functions, so they are not emptied.
void UI_MultiColumnTree::ResetAllCallbacks()
{
    mColumnMovedCallback = nullptr;
    mColumnResizedCallback = nullptr;
    mRowSortingFunction = nullptr;
    mCellSortDataFunction = nullptr;
    mAccessibleCellDataFunction = nullptr;
    mRowContextMenuCallback = nullptr;
    mDrawCellOfRowCallback = nullptr;
    mRequestDataForCellOfRowCallback = nullptr;
    mRequestDataForCustomChildOfRowCallback = nullptr;
    mDrawTreeBackgroundCallback = nullptr;
    mSelectedRowsBeingDraggedCallback = nullptr;
    mDropSupportCallback = nullptr;
    mConstrainHitDetectAreaOfCellCallback = nullptr;
    mRowDisclosureChangedCallback = nullptr;
    mRowOpenStateChangedCallback = nullptr;
    mRowSelectionColorCallback = nullptr;
    mRowDragOverColorCallback = nullptr;
    mRowDragOverBetweenColorCallback = nullptr;
    mCursorOverrideFunction = nullptr;
    mRowsSelectionChangedCallbacks.Forget();
    mCellSelectionChangedCallbacks.Forget();
    mRowSingleClickDownCallbacks.Forget();
    mRowSingleClickDown2Callbacks.Forget();
    mRowSingleClickUpCallbacks.Forget();
    mRowDoubleClickedCallbacks.Forget();
    mRowVisibilityAboutToChangeCallbacks.Forget();
    mRowVisibilityChangedCallbacks.Forget();
}

// What they are told

void UI_MultiColumnTree::NotifyOfColumnMoved(ULong32 from, ULong32 to)
{
    CallHook(mColumnMovedCallback, from, to);
}

void UI_MultiColumnTree::NotifyOfColumnResized(ULong32 column, float oldWidth)
{
    CallHook(mColumnResizedCallback, column, oldWidth);
}

void UI_MultiColumnTree::NotifyOfRowVisibilityAboutToChange(TreeRowP row)
{
    mRowVisibilityAboutToChangeCallbacks.Call(row);
}

void UI_MultiColumnTree::NotifyOfRowVisibilityChanged(TreeRowP row)
{
    mRowVisibilityChangedCallbacks.Call(row);
}

void UI_MultiColumnTree::NotifyOfSelectionChanged(TreeRowList before)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    mRowsSelectionChangedCallbacks.Call(before);
    Acc_GetAccessibilityHandler().NotifyAccessibleEvent(accessibility::kAccEventSelectionWithin);
}

void UI_MultiColumnTree::NotifyOfCellSelectionChanged(ULong32 before, PointT<float>* click)
{
    mCellSelectionChangedCallbacks.Call(static_cast<Long32>(before), click);
}

void UI_MultiColumnTree::NotifyOfRowSingleClickDown(
    TreeRowP row, PointT<float> const& point, Flags<unsigned char> modifiers, ULong32 column)
{
    mRowSingleClickDownCallbacks.Call(row, point, modifiers, column);
}

void UI_MultiColumnTree::NotifyOfRowSingleClickDown2(
    TreeRowP row, PointT<float> const& point, Flags<unsigned char> modifiers, ULong32 column)
{
    mRowSingleClickDown2Callbacks.Call(row, point, modifiers, column);
}

void UI_MultiColumnTree::NotifyOfRowSingleClickUp(
    TreeRowP row, PointT<float> const& point, Flags<unsigned char> modifiers, ULong32 column)
{
    mRowSingleClickUpCallbacks.Call(row, point, modifiers, column);
}

void UI_MultiColumnTree::NotifyOfRowDoubleClicked(
    TreeRowP row, PointT<float> const& point, Flags<unsigned char> modifiers, ULong32 column)
{
    mRowDoubleClickedCallbacks.Call(row, point, modifiers, column);
}

bool UI_MultiColumnTree::NotifyOfRowContextMenu(
    TreeRowP row, PointT<float> const& point, ui::UI_Node& tree, ULong32 column)
{
    return CallHook(mRowContextMenuCallback, row, point, tree, column);
}

bool UI_MultiColumnTree::NotifySelectedRowsBeingDragged(ui::MouseEvent const& event)
{
    return CallHook(mSelectedRowsBeingDraggedCallback, event);
}

bool UI_MultiColumnTree::NotifyDropSupport(DropAction action, DropSupportData* data)
{
    return CallHook(mDropSupportCallback, action, data);
}

void UI_MultiColumnTree::RequestConstrainedHitDetectAreaOfCell(
    TreeRowP row, ULong32 column, RectT<float>& area)
{
    CallHook(mConstrainHitDetectAreaOfCellCallback, row, column, area);
}

void UI_MultiColumnTree::DoRequestDrawCellOfRow(drawbot::Drawbot* drawbot,
    UI_MultiColumnTreeRow* row, ULong32 column, RectT<float> cellRect) const
{
    CallHook(mDrawCellOfRowCallback, drawbot, TreeRowP(row), column, cellRect);
}

bool UI_MultiColumnTree::DoRequestDrawTreeBackground(
    drawbot::Drawbot* drawbot, RectT<float> rect) const
{
    if (!mDrawTreeBackgroundCallback || !*mDrawTreeBackgroundCallback)
        return false;
    CallHook(mDrawTreeBackgroundCallback, drawbot, rect);
    return true;
}

} // namespace zylui::controls
