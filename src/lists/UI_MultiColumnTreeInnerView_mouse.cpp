#include "IsInTextEdit.h"
#include "KnownRow.h"
#include "ui/Presses.h"
#include "zylui/lists/CellView.h"
#include "zylui/lists/IterateOpenedRows.h"
#include "zylui/lists/UI_MultiColumnTreeInnerView.h"

namespace zylui::controls {

using ui::PointerEvent;
using zylcore::utility::HoldIfCounted;

bool UI_MultiColumnTreeInnerView::UI_DoCursor(
    UI_Node*, PointT<float> const& point, Flags<unsigned char> modifiers)
{
    UI_MultiColumnTree const* const tree = GetColumnTree();
    return tree
        && CallFunction(
            tree->GetCursorOverrideFxn(), point, modifiers, UI_MultiColumnTree::HoverHint);
}

bool UI_MultiColumnTreeInnerView::UI_DoMouseEvent(UI_Node* target, ui::MouseEvent const& event)
{
    auto const tree = HoldIfCounted(GetColumnTree());
    bool const isPress = event.IsAction(PointerEvent::kActionDown);
    if (tree && event.IsAction(PointerEvent::kActionMove) && !event.IsButton(ui::kLeftButton))
        tree->mPlaces->isPressed = false; // it was let go elsewhere
    if (!tree || IsInTextEdit(target) || (!isPress && !event.IsAction(PointerEvent::kActionUp)))
        return false;
    IterateOpenedRows const hit(this, event.GetPosition());
    TreeRowP row = hit.GetMouseHitRow();
    bool const haveKeys =
        target && target != this && target->UI_HasKeyboardFocus(/*leafOnly=*/false);
    if (isPress && !haveKeys) {
        UI_MultiColumnTree::KnownRow_ const known = tree->KnowWithNeighbours_(row);
        tree->UI_GainKeyboardFocus(ui::kFocusMouse);
        row = tree->Find_(known); // whoever heard of that may have made all anew
        if (known.row && !row)
            return true;
    }
    if (event.IsContextMenuClick())
        return OnContextMenu(event.GetPosition(), *this);
    if (event.IsButton(ui::kMiddleButton))
        return false; // people pan the rows with it
    if (!event.IsButton(ui::kLeftButton) || !tree->mSupportUserSelectableRows
        || (row && !row->IsUserSelectable()))
        return isPress;
    if (event.IsLeftButtonDoubleClick() && tree->IsSame_(tree->mPlaces->clicked, row))
        tree->NotifyOfRowDoubleClicked(
            row, event.GetPosition(), event.GetModKey(), hit.GetMouseHitCellIdx());
    else if (isPress)
        Press_(*tree, row, hit.GetMouseHitCellIdx(), event);
    else
        Release_(*tree, row, hit.GetMouseHitCellIdx(), event);
    return isPress || row;
}

void UI_MultiColumnTreeInnerView::Press_(
    UI_MultiColumnTree& tree, TreeRowP const& row, ULong32 column, ui::MouseEvent const& event)
{
    tree.RecallSelection_();
    // What the press goes on as knows where it began, before owners scroll or select.
    boost::intrusive_ptr<ui::InputCapture> capture;
    if (row)
        capture = new RowDragCapture(this, event);
    else if (tree.mSupportMultipleSelections)
        capture = new MarqueeSelectCapture(this, event);
    tree.mPlaces->clicked = tree.KnowWithNeighbours_(row);
    tree.mPlaces->isPressed = true;
    bool const deselects = tree.mSupportNoneSelected && tree.mSupportDeselectAllOnEmptyTreeClick;
    if (row || deselects) {
        if (!row)
            tree.DeselectAllRows(/*silent=*/false);
        tree.NotifyOfRowSingleClickDown(row, event.GetPosition(), event.GetModKey(), column);
        TreeRowP const now = tree.Find_(tree.mPlaces->clicked); // the owner may have made all anew
        if (now != row)
            tree.RecallSelection_();
        if (now)
            tree.SelectRowsLogicallyOnMouseDown(now, event.GetModKey());
        tree.NotifyOfRowSingleClickDown2(
            now ? now : row, event.GetPosition(), event.GetModKey(), column);
    }
    auto const& drag = tree.mHooks->dragStarted;
    if (!ui::IsLeftButtonHeld())
        tree.mPlaces->isPressed = false;
    else if (capture && (!row || (drag && *drag)))
        ui::UI_NodeManager::Get()->BeginInputCapture(capture);
}

void UI_MultiColumnTreeInnerView::Release_(
    UI_MultiColumnTree& tree, TreeRowP const& row, ULong32 column, ui::MouseEvent const& event)
{
    if (!std::exchange(tree.mPlaces->isPressed, false))
        return; // of a double click, or of a press on what was above the tree
    bool const isClick = row && tree.IsSame_(tree.mPlaces->clicked, row);
    tree.NotifyOfRowSingleClickUp(row, event.GetPosition(), event.GetModKey(), column);
    TreeRowP const now = isClick ? tree.Find_(tree.mPlaces->clicked) : nullptr;
    if (!now)
        return;
    tree.RecallSelection_();
    tree.SelectRowsLogicallyOnMouseUp(now, event.GetModKey());
    auto const cell = now->GetCellView(column);
    if (!tree.mSupportUserSelectableCells || !cell)
        return;
    PointT<float> inCell = cell->UI_GlobalToLocalF(UI_LocalToGlobalF(event.GetPosition()));
    tree.SelectCell(column, /*silent=*/false, &inCell);
}

// The marquee

void UI_MultiColumnTreeInnerView::SetMarqueeRect(bool show, RectT<float> rect)
{
    auto const keepAlive = HoldIfCounted(this);
    mMarqueeRect = show ? std::optional(rect) : std::nullopt;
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
    tree->ReplaceSelection_(rows);
}

} // namespace zylui::controls
