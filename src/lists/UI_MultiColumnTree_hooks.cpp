#include "zylui/lists/UI_MultiColumnTree.h"

namespace zylui::controls {

void UI_MultiColumnTree::NotifyOfColumnMoved(ULong32 from, ULong32 to)
{
    CallFunction(mHooks->columnMoved, from, to);
}

void UI_MultiColumnTree::NotifyOfColumnResized(ULong32 column, float oldWidth)
{
    CallFunction(mHooks->columnResized, column, oldWidth);
}

void UI_MultiColumnTree::NotifyOfRowVisibilityAboutToChange(TreeRowP row)
{
    mHooks->visibilityAboutToChange.Tell(row);
}

void UI_MultiColumnTree::NotifyOfRowVisibilityChanged(TreeRowP row)
{
    mHooks->visibilityChanged.Tell(row);
}

void UI_MultiColumnTree::NotifyOfSelectionChanged(TreeRowList before)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    mHooks->selectionChanged.Call(before);
    mSelection.EndTelling(std::move(before));
    Acc_GetAccessibilityHandler().NotifyAccessibleEvent(accessibility::kAccEventSelectionWithin);
}

void UI_MultiColumnTree::NotifyOfCellSelectionChanged(ULong32 before, PointT<float>* click)
{
    mHooks->cellSelectionChanged.Call(static_cast<Long32>(before), click);
}

void UI_MultiColumnTree::NotifyOfRowSingleClickDown(
    TreeRowP row, PointT<float> const& point, Flags<unsigned char> modifiers, ULong32 column)
{
    mHooks->pressed.Call(row, point, modifiers, column);
}

void UI_MultiColumnTree::NotifyOfRowSingleClickDown2(
    TreeRowP row, PointT<float> const& point, Flags<unsigned char> modifiers, ULong32 column)
{
    mHooks->pressedAndSelected.Call(row, point, modifiers, column);
}

void UI_MultiColumnTree::NotifyOfRowSingleClickUp(
    TreeRowP row, PointT<float> const& point, Flags<unsigned char> modifiers, ULong32 column)
{
    mHooks->released.Call(row, point, modifiers, column);
}

void UI_MultiColumnTree::NotifyOfRowDoubleClicked(
    TreeRowP row, PointT<float> const& point, Flags<unsigned char> modifiers, ULong32 column)
{
    mHooks->doubleClicked.Call(row, point, modifiers, column);
}

bool UI_MultiColumnTree::NotifyOfRowContextMenu(
    TreeRowP row, PointT<float> const& point, ui::UI_Node& tree, ULong32 column)
{
    return CallFunction(mHooks->contextMenu, row, point, tree, column);
}

bool UI_MultiColumnTree::NotifySelectedRowsBeingDragged(ui::MouseEvent const& event)
{
    return CallFunction(mHooks->dragStarted, event);
}

bool UI_MultiColumnTree::NotifyDropSupport(DropAction action, DropSupportData* data)
{
    return CallFunction(mHooks->dropped, action, data);
}

void UI_MultiColumnTree::RequestConstrainedHitDetectAreaOfCell(
    TreeRowP row, ULong32 column, RectT<float>& area)
{
    CallFunction(mHooks->constrainHitArea, row, column, area);
}

void UI_MultiColumnTree::DoRequestDrawCellOfRow(drawbot::Drawbot* drawbot,
    UI_MultiColumnTreeRow* row, ULong32 column, RectT<float> cellRect) const
{
    CallFunction(mHooks->drawCell, drawbot, TreeRowP(row), column, cellRect);
}

bool UI_MultiColumnTree::DoRequestDrawTreeBackground(
    drawbot::Drawbot* drawbot, RectT<float> rect) const
{
    auto const& draw = mHooks->drawBackground;
    if (!draw || !*draw)
        return false;
    CallFunction(draw, drawbot, rect);
    return true;
}

} // namespace zylui::controls
