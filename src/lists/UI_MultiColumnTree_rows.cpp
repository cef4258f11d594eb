#include "KnownRow.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/lists/IterateOpenedRows.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/lists/UI_MultiColumnTreeInnerView.h"

namespace zylui::controls {

using zylcore::config::ErrorManager;
using zylcore::utility::HoldIfCounted;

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

bool UI_MultiColumnTree::PlaceRow_(
    TreeRowP const& row, TreeRowP const& parent, TreeRowP const& after)
{
    if (!mScrollView || !row || row->mNode.siblings)
        return false;
    if (row->GetTree_() != this)
        TakeOver_(row);
    if (parent && (parent->GetTree_() != this || parent == row || row->IsADescendent(parent)))
        return false;
    KeepScrolledPlace_();
    if (!GetRowsIn_(parent).Insert(row, after))
        return false;
    auto& seen = mPlaces->seen; // it may have been moved
    auto const isMoved = [&row, hasRows = !row->mChildRows.empty()](Places_::Seen const& each) {
        return each.row == row || (hasRows && row->IsADescendent(each.row));
    };
    seen.erase(std::remove_if(seen.begin(), seen.end(), isMoved), seen.end());
    mOrder.Add(row);
    return true;
}

// Where the row was in view until now, its cells are still there. The owner of that tree hears that
// they go.
void UI_MultiColumnTree::TakeOver_(TreeRowP const& row)
{
    TreeRows rows = row->mChildRows.GetBranches();
    rows.push_back(row);
    for (TreeRowP const& each : rows) {
        if (auto const other = HoldIfCounted(each->GetTree_()); other && other->ShowsRow_(each)) {
            TreeRowList rowsInView = other->mVisibleRows;
            rowsInView.remove(each);
            IterateOpenedRows(other->mInnerView, std::move(rowsInView));
        }
        each->mTree = this;
    }
}

Long32 UI_MultiColumnTree::InsertRow(
    TreeRowP row, TreeRowP parent, TreeRowP after, bool noLayout, bool noSort)
{
    auto const keepAlive = HoldIfCounted(this);
    bool const isPlaced = PlaceRow_(row, parent, after);
    Long32 const place = isPlaced ? GetRowsIn_(parent).GetNumber(row.get()) : -1;
    if (!noLayout && row)
        LayoutAfterInsertRow(isPlaced ? row : nullptr, noSort);
    return place;
}

Long32 UI_MultiColumnTree::AppendRow(TreeRowP row, TreeRowP parent, bool noLayout)
{
    auto const keepAlive = HoldIfCounted(this);
    RowSequence const& rows = GetRowsIn_(parent);
    bool const isPlaced = PlaceRow_(row, parent, rows.empty() ? nullptr : rows.back());
    Long32 const place = isPlaced ? static_cast<Long32>(rows.size()) - 1 : -1;
    if (!noLayout && row)
        LayoutAfterAppendRow(isPlaced ? row : nullptr);
    return place;
}

void UI_MultiColumnTree::LayoutAfterInsertRow(TreeRowP row, bool noSort)
{
    if (!mScrollView)
        return;
    auto const keepAlive = HoldIfCounted(this);
    if (!noSort)
        SortAfterInsertRow_(row);
    bool const isPutBack = IsRefilled_() && mPlaces->IsPutBack(mOpenedRows.size());
    LayoutAndTell_();
    mHasNewRows = true;
    if (!row)
        return;
    if (!isPutBack)
        ScrollToNewRow_(row);
    SelectRowIfNeeded_(row);
}

void UI_MultiColumnTree::LayoutAfterAppendRow(TreeRowP row)
{
    if (!mScrollView)
        return;
    auto const keepAlive = HoldIfCounted(this);
    bool const isAskedFor = row && !(IsRefilled_() && mPlaces->IsPutBack(mOpenedRows.size()));
    LayoutAndTell_();
    mHasNewRows = true;
    bool const isInOther = row && row->GetParentRow();
    if (isAskedFor || (!isInOther && (!IsRefilled_() || mPlaces->isAtEnd)))
        ScrollToNewRow_(isInOther ? row : nullptr);
    SelectRowIfNeeded_(row);
}

// Removing

void UI_MultiColumnTree::DetachRow_(UI_MultiColumnTreeRow& row)
{
    SiblingRows::Erase(row);
    if (mOrder.newRow == &row)
        mOrder.newRow = nullptr;
}

bool UI_MultiColumnTree::IsInTree_(TreeRowP const& row) const
{
    UI_MultiColumnTreeRow const* top = row.get();
    while (top && top->GetParent_())
        top = top->GetParent_();
    return top && top->mNode.siblings == &mRows;
}

void UI_MultiColumnTree::RemoveRows(TreeRowList rows, bool topLevelOnly)
{
    RemoveRows(TreeRows(rows.begin(), rows.end()), topLevelOnly, /*noLayout=*/false);
}

bool UI_MultiColumnTree::RemoveRows(TreeRows rows, bool topLevelOnly, bool noLayout)
{
    auto const keepAlive = HoldIfCounted(this);
    KeepScrolledPlace_();
    auto const isElsewhere = [&](TreeRowP const& row) {
        return !row || row->GetTree_() != this || !row->mNode.siblings
            || (topLevelOnly && row->GetParentRow());
    };
    rows.erase(std::remove_if(rows.begin(), rows.end(), isElsewhere), rows.end());
    if (rows.empty())
        return false;
    DeselectBranches_(rows, /*silent=*/false);
    for (auto const& row : rows)
        DetachRow_(*row);
    if (!noLayout)
        LayoutAfterRemoveRow();
    return true;
}

void UI_MultiColumnTree::RemoveChildRows(TreeRowP row, bool silent)
{
    auto const keepAlive = HoldIfCounted(this);
    KeepScrolledPlace_();
    if (!row || row->GetTree_() != this || row->GetChildRows().empty())
        return;
    DeselectBranches_(row->GetChildRows(), silent);
    row->RemoveAllChildRows();
    LayoutAfterRemoveRow();
}

void UI_MultiColumnTree::RemoveAllRows(bool silent)
{
    auto const keepAlive = HoldIfCounted(this);
    KeepScrolledPlace_();
    DeselectBranches_(mRows, silent);
    mSelection.ForgetPrevious();
    mRows.clear();
    LayoutAfterRemoveRow();
}

void UI_MultiColumnTree::LayoutAfterRemoveRow()
{
    auto const keepAlive = HoldIfCounted(this);
    if (!IsInTree_(mOrder.newRow))
        mOrder.newRow = nullptr; // it went with those around it
    LayoutAndTell_();
    SelectRowIfNeeded_(nullptr);
}

// Owners hear of the selection when the rows have gone, since they may select and remove others.
void UI_MultiColumnTree::LayoutAndTell_()
{
    LayoutRows();
    if (mSelection.HasUntold())
        TellOfSelection_();
}

void UI_MultiColumnTree::SetRowHasCustomChild(TreeRowP row, bool hasCustomChild, float height)
{
    if (!row || row->GetTree_() != this || (!hasCustomChild && !row->HasCustomChild()))
        return;
    auto const keepAlive = HoldIfCounted(this);
    KeepScrolledPlace_();
    row->SetHasCustomChild(hasCustomChild);
    if (hasCustomChild)
        row->SetCustomChildHeight(std::max(0.f, height));
    if (mInnerView)
        mInnerView->UpdateCustomChild_(*row);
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

SiblingRows& UI_MultiColumnTree::GetRowsIn_(TreeRowP const& parent)
{
    return parent ? parent->mChildRows : mRows;
}

// Its owner hears that they come into view.
void UI_MultiColumnTree::ShowNewRows_()
{
    if (!mHasNewRows || !UI_AreAllParentsVisible())
        return;
    auto const keepAlive = HoldIfCounted(this);
    mHasNewRows = false;
    RectT<float> const view = mScrollView->GetViewedContentRectF();
    std::size_t const last = mOpenedRows.FindAt(view.Bottom(), GetRowStep_());
    TreeRowList rows;
    for (std::size_t i = mOpenedRows.FindAt(view.Top(), GetRowStep_());
         i <= last && i < mOpenedRows.size(); ++i)
        rows.push_back(mOpenedRows[i]);
    ErrorManager::Get().Run([&] { IterateOpenedRows(mInnerView, std::move(rows)); });
}

TreeRowList const& UI_MultiColumnTree::GetVisibleRows() const
{
    const_cast<UI_MultiColumnTree*>(this)->ShowNewRows_();
    return mVisibleRows;
}

// The list of visible rows may end with one out of view in which people type.
Long32 UI_MultiColumnTree::GetFirstVisibleOpenedRowIndex() const
{
    TreeRowList const& rows = GetVisibleRows();
    return rows.empty() ? -1 : GetOpenedRowIndex(rows.front());
}

Long32 UI_MultiColumnTree::GetLastVisibleOpenedRowIndex() const
{
    if (GetVisibleRows().empty())
        return -1;
    float const bottom = mScrollView->GetViewedContentRectF().Bottom();
    return static_cast<Long32>(mOpenedRows.FindAt(bottom, GetRowStep_()));
}

bool UI_MultiColumnTree::IsRowVisible(TreeRowP row) const
{
    GetVisibleRows();
    return ShowsRow_(row);
}

bool UI_MultiColumnTree::ShowsRow_(TreeRowP const& row) const
{
    return row && std::find(mVisibleRows.begin(), mVisibleRows.end(), row) != mVisibleRows.end();
}

Long32 UI_MultiColumnTree::GetRowDepth(TreeRowP row) const
{
    return row ? static_cast<Long32>(row->GetLevel() + 1) : 0;
}

// Opening and closing

void UI_MultiColumnTree::SetRowOpen_(TreeRowP const& row, bool open)
{
    if (!row || row->GetTree_() != this || row->IsOpen() == open)
        return;
    auto const keepAlive = HoldIfCounted(this);
    if (open && mLayoutOnOpenClose)
        SortAsFarAsPossible_([&] { SortRows_(row); }); // whose owner may add others
    if (row->IsOpen() == open)
        return; // by the owner
    KeepScrolledPlace_();
    open ? row->Open() : row->Close();
    if (mLayoutOnOpenClose) {
        if (!open && mInnerView) // a quick hand would still press them
            mInnerView->RemoveRowChildrensSpinners(row);
        LayoutRows();
    }
    Acc_GetAccessibilityHandler().NotifyAccessibleEvent(accessibility::kAccEventReorder);
    if (auto const customChild = row->mCustomChild)
        customChild->UI_Show(open);
    CallFunction(mHooks->rowOpened, row, open);
}

void UI_MultiColumnTree::SetAllTopLevelRowsOpen_(bool open, bool byUser)
{
    ScDeferLayoutForOpenAndCloseRow const defer(*this);
    TreeRows const rows = mRows; // owners hear of each, and may fill the tree again
    for (std::size_t i = 0; i < rows.size(); ++i) {
        bool const isReplaced = !rows[i]->mNode.siblings && mRows.size() == rows.size();
        TreeRowP const row = isReplaced ? mRows[i] : rows[i];
        if (row->mNode.siblings && !(byUser && row->mSpinnerDisabled))
            SetRowOpen_(row, open);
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
