#include "CallHook.h"
#include "IsInTextEdit.h"
#include "Presses.h"
#include "TreeCaptures.h"
#include "zylui/lists/IterateOpenedRows.h"
#include "zylui/lists/UI_MultiColumnTree.h"

namespace zylui::controls {

using ui::PointerEvent;
using zylcore::utility::HoldIfCounted;

namespace {

long long GetID(TreeRowP const& row)
{
    return row ? row->Acc_GetUniqueID() : 0;
}

} // namespace

bool UI_MultiColumnTreeInnerView::UI_DoCursor(
    UI_Node*, PointT<float> const& point, Flags<unsigned char> modifiers)
{
    UI_MultiColumnTree const* const tree = GetColumnTree();
    return tree
        && CallHook(tree->GetCursorOverrideFxn(), point, modifiers, UI_MultiColumnTree::HoverHint);
}

bool UI_MultiColumnTreeInnerView::UI_DoMouseEvent(UI_Node* target, ui::MouseEvent const& event)
{
    auto const tree = HoldIfCounted(GetColumnTree());
    bool const isPress = event.IsAction(PointerEvent::kActionDown);
    if (event.IsAction(PointerEvent::kActionMove) && !event.IsButton(ui::kLeftButton))
        mPressedRow.reset(); // it was let go elsewhere
    if (!tree || IsInTextEdit(target) || (!isPress && !event.IsAction(PointerEvent::kActionUp)))
        return false;
    if (isPress && !UI_HasKeyboardFocus(false))
        tree->UI_GainKeyboardFocus(ui::kFocusMouse);
    if (event.IsContextMenuClick())
        return OnContextMenu(event.GetPosition(), *this);

    IterateOpenedRows const hit(this, event.GetPosition());
    TreeRowP const row = hit.GetMouseHitRow();
    if (!event.IsButton(ui::kLeftButton) || !tree->mSupportUserSelectableRows
        || (row && !row->IsUserSelectable()))
        return isPress;
    if (event.IsLeftButtonDoubleClick() && GetID(row) == mClickedRow)
        tree->NotifyOfRowDoubleClicked(
            row, event.GetPosition(), event.GetModKey(), hit.GetMouseHitCellIdx());
    else if (isPress)
        Press(*tree, row, hit.GetMouseHitCellIdx(), event);
    else
        Release(*tree, row, hit.GetMouseHitCellIdx(), event);
    return isPress || row;
}

void UI_MultiColumnTreeInnerView::Press(
    UI_MultiColumnTree& tree, TreeRowP const& row, ULong32 column, ui::MouseEvent const& event)
{
    // Owners may scroll.
    PointT<float> const start = tree.GetPositionInView(event);
    mPressedRow = mClickedRow = GetID(row);
    bool const deselects = tree.mSupportNoneSelected && tree.mSupportDeselectAllOnEmptyTreeClick;
    TreeRowList selected;
    if (!row)
        tree.GetSelectedRows(selected);
    if (row || deselects) {
        if (!row)
            tree.DeselectAllRows(/*silent=*/false);
        tree.NotifyOfRowSingleClickDown(row, event.GetPosition(), event.GetModKey(), column);
        if (row)
            tree.SelectRowsLogicallyOnMouseDown(row, event.GetModKey());
        tree.NotifyOfRowSingleClickDown2(row, event.GetPosition(), event.GetModKey(), column);
    }
    if (!IsLeftButtonHeld())
        mPressedRow.reset();
    else if (!row && tree.mSupportMultipleSelections)
        ui::UI_NodeManager::Get()->BeginInputCapture(
            new MarqueeSelectCapture(this, event, selected));
    else if (auto const& drag = tree.mHooks->dragStarted; row && drag && *drag)
        ui::UI_NodeManager::Get()->BeginInputCapture(new RowDragCapture(this, event, start));
}

void UI_MultiColumnTreeInnerView::Release(
    UI_MultiColumnTree& tree, TreeRowP const& row, ULong32 column, ui::MouseEvent const& event)
{
    auto const pressedRow = std::exchange(mPressedRow, std::nullopt);
    if (!pressedRow)
        return; // of a double click, or of a press on what was above the tree
    tree.NotifyOfRowSingleClickUp(row, event.GetPosition(), event.GetModKey(), column);
    if (!row || GetID(row) != *pressedRow)
        return;
    tree.SelectRowsLogicallyOnMouseUp(row, event.GetModKey());
    auto const cell = row->GetCellView(column);
    if (!tree.mSupportUserSelectableCells || !cell)
        return;
    PointT<float> inCell = cell->UI_GlobalToLocalF(UI_LocalToGlobalF(event.GetPosition()));
    tree.SelectCell(column, /*silent=*/false, &inCell);
}

// The marquee

bool UI_MultiColumnTreeInnerView::GetMarqueeRect(RectT<float>& rect) const
{
    rect = mMarqueeRect;
    return mMarqueeShown;
}

void UI_MultiColumnTreeInnerView::SetMarqueeRect(bool show, RectT<float> rect)
{
    auto const keepAlive = HoldIfCounted(this);
    mMarqueeShown = show;
    mMarqueeRect = rect;
    UI_InvalidateAll();
    auto const tree = HoldIfCounted(GetColumnTree());
    if (!show || !tree)
        return;

    RectT<float> const touched(rect.GetOrigin(), rect.GetSize() + PointT<float>(1, 1)); // or a line
    TreeRowList rows = IterateOpenedRows(this, touched).GetDetectedRowsInRegion();
    rows.remove_if([](TreeRowP const& row) { return !row->IsUserSelectable(); });
    bool const mayBeEmpty = tree->mSupportNoneSelected && tree->mSupportDeselectAllOnEmptyTreeClick;
    if (rows.empty() && !mayBeEmpty)
        return;
    tree->mSelection.SetAnchor(nullptr); // Shift goes on from what the frame selects
    tree->ReplaceSelection(rows);
}

} // namespace zylui::controls
