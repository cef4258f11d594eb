#include "TreeParts.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/lists/UI_MultiColumnTreeInnerView.h"

namespace zylui::controls {

using zylcore::config::ErrorManager;
using zylcore::utility::HoldIfCounted;

namespace {

constexpr Flags<ULong32> kNow(ui::UI_Node::kUpdateWindowNow);

Long32 ToNumber(std::size_t place)
{
    return place == OpenedRows::kNone ? -1 : static_cast<Long32>(place);
}

// The row with all that is open in it
void CollectOpenedRows(TreeRowP const& row, TreeRows& rows)
{
    rows.push_back(row);
    if (!row->ShowsChildRows())
        return;
    for (auto const& child : row->GetChildRows())
        CollectOpenedRows(child, rows);
}

} // namespace

// Adding

TreeRowP UI_MultiColumnTree::CreateAndInsertRow(
    TreeRowP parent, TreeRowP after, bool noLayout, bool noSort, bool isOpen)
{
    TreeRowP const row(new UI_MultiColumnTreeRow(isOpen, this));
    return InsertRow(row, parent, after, noLayout, noSort) < 0 ? nullptr : row;
}

TreeRowP UI_MultiColumnTree::CreateAndAppendRow(TreeRowP parent, bool noLayout, bool isOpen)
{
    TreeRowP const row(new UI_MultiColumnTreeRow(isOpen, this));
    return AppendRow(row, parent, noLayout) < 0 ? nullptr : row;
}

bool UI_MultiColumnTree::CanPlaceRow(TreeRowP const& row, TreeRowP const& parent) const
{
    if (row->GetTree() != this || row->mSiblingBlock)
        return false;
    return !parent || (parent->GetTree() == this && parent != row && !row->IsADescendent(parent));
}

Long32 UI_MultiColumnTree::PlaceRow(
    TreeRowP const& row, TreeRowP const& parent, TreeRowP const& after)
{
    Long32 place = -1;
    if (parent) {
        place = parent->InsertChildRow(row, after);
    } else if (Long32 const before = after ? GetRowIndex(after) : -1; !after || before >= 0) {
        place = before + 1;
        mRows.Insert(static_cast<std::size_t>(place), {row});
    }
    if (place >= 0)
        AddToOpenedRows(row, after);
    return place;
}

Long32 UI_MultiColumnTree::InsertRow(
    TreeRowP row, TreeRowP parent, TreeRowP after, bool noLayout, bool noSort)
{
    if (!row || !mScrollView)
        return -1;
    auto const keepAlive = HoldIfCounted(this);
    Long32 const place = CanPlaceRow(row, parent) ? PlaceRow(row, parent, after) : -1;
    if (place >= 0)
        mParts->order.Add(*row);
    if (!noLayout)
        LayoutAfterInsertRow(place < 0 ? nullptr : row, noSort);
    return place;
}

Long32 UI_MultiColumnTree::AppendRow(TreeRowP row, TreeRowP parent, bool noLayout)
{
    auto const keepAlive = HoldIfCounted(this);
    RowSequence const& rows = GetRowsIn(parent);
    Long32 const place = InsertRow(row, parent, rows.empty() ? nullptr : rows.back(),
        /*noLayout=*/true, /*noSort=*/true);
    if (!noLayout && row && mScrollView)
        LayoutAfterAppendRow(place < 0 ? nullptr : row);
    return place;
}

void UI_MultiColumnTree::LayoutAfterInsertRow(TreeRowP row, bool noSort)
{
    auto const keepAlive = HoldIfCounted(this);
    if (!noSort)
        SortAfterInsertRow(row);
    LayoutAndTell();
    UI_UpdateNow(kNow);
    if (!row)
        return;
    ScrollRowIntoView(row, /*alignTop=*/false, 0);
    SelectRowIfNeeded(row);
}

void UI_MultiColumnTree::LayoutAfterAppendRow(TreeRowP row)
{
    auto const keepAlive = HoldIfCounted(this);
    LayoutAndTell();
    if (row && row->GetParentRow()) {
        UI_UpdateNow(kNow);
        ScrollRowIntoView(row, /*alignTop=*/false, 0);
    } else {
        ScrollToBottom();
    }
    SelectRowIfNeeded(row);
}

// Removing

void UI_MultiColumnTree::TakeRowOut(TreeRowP const& row)
{
    std::size_t const place = mOpenedRows.Find(row.get());
    if (place != OpenedRows::kNone)
        mOpenedRows.Erase(place, GetBranchEnd(row.get()) - place);
    if (TreeRowP const parent = row->GetParentRow())
        parent->RemoveChildRow(row);
    else if (mRows.Contains(row.get())) // or it is there twice
        mRows.Erase(mRows.Find(row.get()), 1);
    mParts->order.Remove(*row);
}

bool UI_MultiColumnTree::IsInTree(TreeRowP const& row) const
{
    UI_MultiColumnTreeRow const* top = row.get();
    while (top && top->mParentRow)
        top = top->mParentRow;
    return mRows.Contains(top);
}

void UI_MultiColumnTree::RemoveRows(TreeRowList rows, bool topLevelOnly)
{
    RemoveRows(TreeRows(rows.begin(), rows.end()), topLevelOnly, /*noLayout=*/false);
}

bool UI_MultiColumnTree::RemoveRows(TreeRows rows, bool topLevelOnly, bool noLayout)
{
    auto const isElsewhere = [&](TreeRowP const& row) {
        return !row || row->GetTree() != this || !row->mSiblingBlock
            || (topLevelOnly && row->GetParentRow());
    };
    rows.erase(std::remove_if(rows.begin(), rows.end(), isElsewhere), rows.end());
    if (rows.empty())
        return false;
    auto const keepAlive = HoldIfCounted(this);
    DeselectBranches(rows, /*silent=*/false);
    std::for_each(rows.rbegin(), rows.rend(), // so the others need not move up each time
        [this](auto const& row) { TakeRowOut(row); });
    if (!noLayout)
        LayoutAfterRemoveRow();
    return true;
}

void UI_MultiColumnTree::RemoveChildRows(TreeRowP row, bool silent)
{
    if (!row || row->GetTree() != this || row->GetChildRows().empty())
        return;
    auto const keepAlive = HoldIfCounted(this);
    DeselectBranches(row->GetChildRows(), silent);
    HideChildRows(*row);
    row->RemoveAllChildRows();
    LayoutAfterRemoveRow();
}

void UI_MultiColumnTree::RemoveAllRows(bool silent)
{
    auto const keepAlive = HoldIfCounted(this);
    DeselectBranches(mRows, silent);
    mParts->selection.ForgetPrevious();
    mOpenedRows.clear();
    mRows.clear();
    LayoutAfterRemoveRow();
}

void UI_MultiColumnTree::LayoutAfterRemoveRow()
{
    auto const keepAlive = HoldIfCounted(this);
    LayoutAndTell();
    SelectRowIfNeeded(nullptr);
}

// Owners hear of the selection when the rows have gone, since they may select and remove others.
void UI_MultiColumnTree::LayoutAndTell()
{
    LayoutRows();
    if (mParts->selection.HasUntold())
        FinishSelecting(/*silent=*/false);
}

void UI_MultiColumnTree::SetRowHasCustomChild(TreeRowP row, bool hasCustomChild, float height)
{
    if (!row || row->GetTree() != this || (!hasCustomChild && !row->HasCustomChild()))
        return;
    auto const keepAlive = HoldIfCounted(this);
    HideChildRows(*row);
    row->SetHasCustomChild(hasCustomChild);
    if (hasCustomChild)
        row->SetCustomChildHeight(std::max(0.f, height));
    ShowChildRows(*row);
    mOpenedRows.CustomChildChanged(row.get());
    if (mInnerView && row->HasCellViews()) {
        if (hasCustomChild)
            mInnerView->AddCustomChild(*row);
        else
            mInnerView->RemoveCustomChild(*row);
    }
    LayoutRows();
}

// Finding

ULong32 UI_MultiColumnTree::CountRows(bool withChildren) const
{
    auto count = static_cast<ULong32>(mRows.size());
    if (withChildren) {
        for (auto const& row : mRows)
            count += row->CountChildRows();
    }
    return count;
}

TreeRowP UI_MultiColumnTree::GetRow(ULong32 index) const
{
    return index < mRows.size() ? mRows[index] : nullptr;
}

Long32 UI_MultiColumnTree::GetRowIndex(TreeRowP row) const
{
    return ToNumber(mRows.Find(row.get()));
}

RowSequence& UI_MultiColumnTree::GetRowsIn(TreeRowP const& parent)
{
    return parent ? parent->mChildRows : mRows;
}

TreeRowP UI_MultiColumnTree::GetOpenedRow(ULong32 index) const
{
    return index < mOpenedRows.size() ? mOpenedRows[index] : nullptr;
}

Long32 UI_MultiColumnTree::GetOpenedRowIndex(TreeRowP row) const
{
    return ToNumber(mOpenedRows.Find(row.get()));
}

// The list of visible rows may end with one out of view in which people type.
Long32 UI_MultiColumnTree::GetFirstVisibleOpenedRowIndex() const
{
    return mVisibleRows.empty() ? -1 : GetOpenedRowIndex(mVisibleRows.front());
}

Long32 UI_MultiColumnTree::GetLastVisibleOpenedRowIndex() const
{
    if (mVisibleRows.empty())
        return -1;
    float const bottom = mScrollView->GetViewedContentRectF().Bottom();
    return ToNumber(mOpenedRows.FindAt(bottom, GetRowStep()));
}

bool UI_MultiColumnTree::IsRowVisible(TreeRowP row) const
{
    return row && std::find(mVisibleRows.begin(), mVisibleRows.end(), row) != mVisibleRows.end();
}

Long32 UI_MultiColumnTree::GetRowDepth(TreeRowP row) const
{
    return row ? static_cast<Long32>(row->GetLevel() + 1) : 0;
}

// Opened rows. These stay right without a look at the other rows; only while a guard defers the
// layout, what opens and comes has to wait for its end.

void UI_MultiColumnTree::ComputeOpenedRowsList()
{
    TreeRows rows;
    for (auto const& row : mRows)
        CollectOpenedRows(row, rows);
    mOpenedRows.clear();
    mOpenedRows.Insert(0, rows);
}

// The place behind the row with all that is open in it, which is mostly little
std::size_t UI_MultiColumnTree::GetBranchEnd(UI_MultiColumnTreeRow const* row) const
{
    std::size_t first = mOpenedRows.Find(row) + 1; // 0 for a row that is hidden
    std::size_t end = first == 0 ? 0 : mOpenedRows.size();
    for (std::size_t step = 1; first < end; step *= 2) {
        std::size_t const next = std::min(first + step, end) - 1;
        if (!row->IsADescendent(mOpenedRows[next])) {
            end = next;
            break;
        }
        first = next + 1;
    }
    while (first < end) {
        std::size_t const middle = first + (end - first) / 2;
        if (row->IsADescendent(mOpenedRows[middle]))
            first = middle + 1;
        else
            end = middle;
    }
    return first;
}

void UI_MultiColumnTree::AddToOpenedRows(TreeRowP const& row, TreeRowP const& previous)
{
    TreeRowP const parent = row->GetParentRow();
    bool const isShown = !parent || (parent->mOpenedBlock && parent->ShowsChildRows());
    if (!isShown || !mLayoutOnOpenClose)
        return;
    std::size_t const place =
        previous ? GetBranchEnd(previous.get()) : mOpenedRows.Find(parent.get()) + 1;
    TreeRows rows;
    CollectOpenedRows(row, rows);
    mOpenedRows.Insert(place, rows);
}

void UI_MultiColumnTree::ShowChildRows(UI_MultiColumnTreeRow const& row)
{
    if (!row.mOpenedBlock || !row.ShowsChildRows())
        return;
    TreeRows rows;
    for (auto const& child : row.GetChildRows())
        CollectOpenedRows(child, rows);
    mOpenedRows.Insert(mOpenedRows.Find(&row) + 1, rows);
}

void UI_MultiColumnTree::HideChildRows(UI_MultiColumnTreeRow const& row)
{
    if (!row.mOpenedBlock)
        return;
    std::size_t const first = mOpenedRows.Find(&row) + 1;
    mOpenedRows.Erase(first, GetBranchEnd(&row) - first);
}

// Opening and closing

void UI_MultiColumnTree::SetRowOpen(TreeRowP const& row, bool open)
{
    if (!row || row->GetTree() != this || row->IsOpen() == open)
        return;
    auto const keepAlive = HoldIfCounted(this);
    if (open && mLayoutOnOpenClose)
        SortAsFarAsPossible([&] { SortRows(row->mChildRows); }); // whose owner may add others
    if (row->IsOpen() == open)
        return; // by the owner
    open ? row->Open() : row->Close();
    if (mLayoutOnOpenClose) {
        if (open)
            ShowChildRows(*row);
        else
            HideChildRows(*row);
        if (!open && mInnerView) // a quick hand would still press them
            mInnerView->RemoveRowChildrensSpinners(row);
        if (row->HasCustomChild())
            mOpenedRows.CustomChildChanged(row.get());
        LayoutRows();
    }
    Acc_GetAccessibilityHandler().NotifyAccessibleEvent(accessibility::kAccEventReorder);
    if (auto const customChild = row->GetCustomChild())
        customChild->UI_Show(open);
    CallHook(mParts->hooks->rowOpened, row, open);
}

void UI_MultiColumnTree::SetAllTopLevelRowsOpen(bool open, bool byUser)
{
    ScDeferLayoutForOpenAndCloseRow const defer(*this);
    TreeRows const rows = mRows; // owners hear of each
    for (auto const& row : rows) {
        if (row->mSiblingBlock && !(byUser && row->mSpinnerDisabled))
            SetRowOpen(row, open);
    }
}

UI_MultiColumnTree::ScDeferLayoutForOpenAndCloseRow::ScDeferLayoutForOpenAndCloseRow(
    boost::intrusive_ptr<UI_MultiColumnTree> tree)
    : ScDeferLayoutForOpenAndCloseRow(*tree)
{
}

UI_MultiColumnTree::ScDeferLayoutForOpenAndCloseRow::ScDeferLayoutForOpenAndCloseRow(
    UI_MultiColumnTree& tree)
    : mKeepAlive(HoldIfCounted(&tree))
    , mTree(&tree)
    , mLayoutOnOpenClose(std::exchange(tree.mLayoutOnOpenClose, false))
{
}

UI_MultiColumnTree::ScDeferLayoutForOpenAndCloseRow::~ScDeferLayoutForOpenAndCloseRow()
{
    mTree->mLayoutOnOpenClose = mLayoutOnOpenClose;
    if (mLayoutOnOpenClose)
        ErrorManager::Get().Run([this] { mTree->SortTree(); });
}

} // namespace zylui::controls
