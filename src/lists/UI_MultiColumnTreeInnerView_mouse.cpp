#include "IsInTextEdit.h"
#include "KnownRow.h"
#include "ui/Presses.h"
#include "zylui/lists/CellView.h"
#include "zylui/lists/IterateOpenedRows.h"
#include "zylui/lists/UI_MultiColumnTreeInnerView.h"
#include "zylui/ui/InputCapture.h"

namespace zylui::controls {

using ui::PointerEvent;
using zylcore::utility::HoldIfCounted;

namespace {

bool ShowCursor(UI_MultiColumnTree const* tree, PointT<float> const& point,
    Flags<unsigned char> modifiers, UI_MultiColumnTree::CursorHint hint)
{
    return tree && CallFunction(tree->GetCursorOverrideFxn(), point, modifiers, hint);
}

// How far the view goes along one axis, after a mouse beyond its ends
float GetScrollDistance(float mouse, float first, float last)
{
    constexpr float kMargin = 2;
    return mouse < first ? std::max(0.f, mouse) - first : std::max(0.f, mouse - last - kMargin);
}

} // namespace

// Draws a frame from a press on empty space to the mouse, and scrolls after it, also while it rests
// beyond the edge. What the frame touches is selected. Cancelling gives the selection before the
// press back.
class UI_MultiColumnTreeInnerView::MarqueeSelectCapture : public ui::InputCapture {
public:
    MarqueeSelectCapture(UI_MultiColumnTreeInnerView* view, ui::MouseEvent const& press,
        std::vector<UI_MultiColumnTree::KnownRow_> selectedBefore)
        : InputCapture(view, press)
        , mView(view)
        , mSelectedBefore(std::move(selectedBefore))
    {
        UI_MultiColumnTree& tree = *view->GetColumnTree();
        PointT<float> const begin = press.GetPosition();
        std::size_t const place = tree.mOpenedRows.FindAt(begin.y, tree.GetRowStep_());
        mBeside = tree.Know_(tree.mOpenedRows.GetRow(place));
        mBegin = begin - tree.GetOrigin_(mBeside.row).value_or(PointT<float>());
        mMouse = begin - tree.GetScrollView()->GetViewedContentRectF().GetOrigin();
    }

    bool DoMouseEvent(ui::MouseEvent const& event) override
    {
        auto const tree = HoldIfCounted(mView->GetColumnTree());
        if (!event.IsAction(PointerEvent::kActionMove) || !tree)
            return false;
        mMouse = event.GetPosition() - tree->GetScrollView()->GetViewedContentRectF().GetOrigin();
        Follow(*tree);
        return false;
    }

    void Begin() override { mView->UI_InstallTimer(/*seconds=*/0.05f, mTimerID); }

    bool DoTimerNotify(Long32 id) override
    {
        auto const tree = HoldIfCounted(mView->GetColumnTree());
        if (id != mTimerID)
            return false;
        bool const isBeyond = tree && !tree->GetScrollView()->GetViewableRectF().Contains(mMouse);
        if (isBeyond && mFollowed != tree->GetScrollView()->GetViewedContentRectF())
            Follow(*tree);
        return true;
    }

    bool DoCursor(PointT<float> const& point, Flags<unsigned char> modifiers) override
    {
        UI_MultiColumnTree const* const tree = mView->GetColumnTree();
        auto const hook = tree ? tree->GetCursorOverrideFxn() : nullptr;
        return !hook || !*hook
            || CallFunction(hook, point, modifiers, UI_MultiColumnTree::MarqueeHint);
    }

    void End() override
    {
        mView->UI_RemoveTimer(mTimerID);
        mView->SetMarqueeRect(/*show=*/false, {});
        auto const tree = HoldIfCounted(mView->GetColumnTree());
        if (HasBeenCancelled() && tree)
            tree->ReplaceSelection_(tree->Find_(mSelectedBefore));
    }

private:
    void Follow(UI_MultiColumnTree& tree)
    {
        if (TreeRowP const row = tree.Find_(mBeside))
            mBeside.row = row;
        auto const beside = tree.GetOrigin_(mBeside.row);
        RectT<float> viewed = tree.GetScrollView()->GetViewedContentRectF();
        mFollowed = viewed; // a mouse that rests changes nothing where that doesn't scroll
        PointT<float> const mouse = viewed.GetOrigin() + mMouse;
        PointT<float> const corners[] = {
            beside ? *beside + mBegin : GetInitialMouseEvent().GetPosition(), mouse};
        PointT<float> const distance(GetScrollDistance(mouse.x, viewed.Left(), viewed.Right()),
            GetScrollDistance(mouse.y, viewed.Top(), viewed.Bottom()));
        if (distance != PointT<float>())
            tree.GetScrollView()->ScrollIntoView(viewed.Offset(distance), /*updateNow=*/true);
        mView->SetMarqueeRect(/*show=*/true, zylcore::geom::BoundingRect(corners, 2));
    }

    UI_MultiColumnTreeInnerView* mView; // the capture's node
    std::vector<UI_MultiColumnTree::KnownRow_> mSelectedBefore;
    UI_MultiColumnTree::KnownRow_ mBeside; // where it begins, whatever comes or goes above
    PointT<float> mBegin; // from there
    PointT<float> mMouse; // in the visible part
    RectT<float> mFollowed; // what was in view as the frame went after it
    Long32 const mTimerID = ui::UI_NodeManager::Get()->GetUniqueTimerID();
};

// A press on a row until it ends as a click, or goes on as a drag of the selected rows.
class UI_MultiColumnTreeInnerView::RowDragCapture : public ui::InputCapture {
public:
    RowDragCapture(UI_MultiColumnTreeInnerView* view, ui::MouseEvent const& press,
        PointT<float> const& start) // in the view, whatever has scrolled since
        : InputCapture(view, press)
        , mView(view)
        , mStart(start)
    {
    }

    bool DoMouseEvent(ui::MouseEvent const& event) override
    {
        UI_MultiColumnTree const* const tree = mView->GetColumnTree();
        if (!tree)
            return false;
        bool const isFar = ui::IsDrag(tree->GetPositionInView_(event) - mStart);
        if (event.IsAction(PointerEvent::kActionMove) && isFar && !mDragStarted) {
            mDragStarted = true;
            ui::UI_NodeManager::Get()->EndInputCapture(/*cancel=*/false);
        } else if (event.IsAction(PointerEvent::kActionUp)) {
            mView->UI_DoMouseEvent(mView, event);
        }
        return false;
    }

    bool DoCursor(PointT<float> const& point, Flags<unsigned char> modifiers) override
    {
        return ShowCursor(
            mView->GetColumnTree(), point, modifiers, UI_MultiColumnTree::RowDragHint);
    }

    void End() override
    {
        auto const tree = HoldIfCounted(mView->GetColumnTree());
        if (!mDragStarted || !tree)
            return;
        tree->mPlaces->isPressed = false; // the drop lets it go
        tree->OnSelectedRowsBeingDragged(GetPreviousMouseEvent());
    }

private:
    UI_MultiColumnTreeInnerView* mView; // the capture's node
    PointT<float> mStart;
    bool mDragStarted = false;
};

bool UI_MultiColumnTreeInnerView::UI_DoCursor(
    UI_Node*, PointT<float> const& point, Flags<unsigned char> modifiers)
{
    return ShowCursor(GetColumnTree(), point, modifiers, UI_MultiColumnTree::HoverHint);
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
    // Owners may scroll.
    PointT<float> const start = tree.GetPositionInView_(event);
    tree.RecallSelection_();
    tree.mPlaces->clicked = tree.KnowWithNeighbours_(row);
    tree.mPlaces->isPressed = true;
    bool const deselects = tree.mSupportNoneSelected && tree.mSupportDeselectAllOnEmptyTreeClick;
    std::vector<UI_MultiColumnTree::KnownRow_> selected;
    if (!row && tree.mSupportMultipleSelections)
        selected = tree.KnowSelection_();
    if (row || deselects) {
        if (!row)
            tree.DeselectAllRows(/*silent=*/false);
        tree.NotifyOfRowSingleClickDown(row, event.GetPosition(), event.GetModKey(), column);
        if (row)
            tree.SelectRowsLogicallyOnMouseDown(row, event.GetModKey());
        tree.NotifyOfRowSingleClickDown2(row, event.GetPosition(), event.GetModKey(), column);
    }
    if (!ui::IsLeftButtonHeld())
        tree.mPlaces->isPressed = false;
    else if (!row && tree.mSupportMultipleSelections)
        ui::UI_NodeManager::Get()->BeginInputCapture(
            new MarqueeSelectCapture(this, event, selected));
    else if (auto const& drag = tree.mHooks->dragStarted; row && drag && *drag)
        ui::UI_NodeManager::Get()->BeginInputCapture(new RowDragCapture(this, event, start));
}

void UI_MultiColumnTreeInnerView::Release_(
    UI_MultiColumnTree& tree, TreeRowP const& row, ULong32 column, ui::MouseEvent const& event)
{
    if (!std::exchange(tree.mPlaces->isPressed, false))
        return; // of a double click, or of a press on what was above the tree
    bool const isClick = row && tree.IsSame_(tree.mPlaces->clicked, row);
    tree.NotifyOfRowSingleClickUp(row, event.GetPosition(), event.GetModKey(), column);
    if (!isClick)
        return;
    tree.RecallSelection_();
    tree.SelectRowsLogicallyOnMouseUp(row, event.GetModKey());
    auto const cell = row->FindCellView_(column);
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
