#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/lists/UI_MultiColumnTreeInnerView.h"

#include <unordered_set>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

void UI_MultiColumnTree::AddToSelection(TreeRowP const& row)
{
    mSelectedRows.push_back(row);
    ++row->mTimesSelected;
}

void UI_MultiColumnTree::ClearSelection()
{
    for (auto const& row : mSelectedRows)
        row->mTimesSelected = 0;
    mSelectedRows.clear();
}

void UI_MultiColumnTree::SelectRow(
    TreeRowP row, bool exclusive, bool silent, bool clearCellSelection)
{
    if (!IsPlacedHere(row, /*topLevelOnly=*/false))
        return;
    if (IsRowSelected(row) && (!exclusive || IsSingleRowSelected()))
        return;
    auto const keepAlive = HoldIfCounted(this);
    if (!silent)
        mPreviouslySelectedRows = mSelectedRows;
    if (exclusive)
        ClearSelection();
    AddToSelection(row);
    mInnerView->UI_InvalidateAll();
    if (!silent)
        NotifyOfSelectionChanged(mPreviouslySelectedRows);
    row->Acc_GetAccessibilityHandler().NotifyAccessibleEvent(accessibility::kAccEventFocus);
    if (clearCellSelection)
        ClearCellSelection();
}

void UI_MultiColumnTree::SelectRows(
    TreeRowList rows, bool exclusive, bool silent, bool clearCellSelection)
{
    rows.remove_if([this](auto const& row) { return !IsPlacedHere(row, /*topLevelOnly=*/false); });
    if (rows.empty())
        return;
    auto const keepAlive = HoldIfCounted(this);
    if (!silent)
        mPreviouslySelectedRows = mSelectedRows;
    if (exclusive)
        ClearSelection();
    for (auto const& row : rows)
        AddToSelection(row);
    mInnerView->UI_InvalidateAll();
    if (!silent)
        NotifyOfSelectionChanged(mPreviouslySelectedRows);
    if (clearCellSelection)
        ClearCellSelection();
}

void UI_MultiColumnTree::DeselectRow(TreeRowP row, bool all, bool silent)
{
    if (!row || mSelectedRows.empty() || (!all && !IsRowSelected(row)))
        return;
    auto const keepAlive = HoldIfCounted(this);
    TreeRowList const before = mSelectedRows;
    if (all) {
        ClearCellSelection();
        ClearSelection();
    } else {
        mSelectedRows.erase(std::find(mSelectedRows.begin(), mSelectedRows.end(), row));
        --row->mTimesSelected;
    }
    mInnerView->UI_InvalidateAll();
    if (!silent)
        NotifyOfSelectionChanged(before);
}

// What is in the rows goes with them, and the anchor, too.
void UI_MultiColumnTree::DeselectBranches(TreeRows const& rows, bool silent)
{
    std::unordered_set<UI_MultiColumnTreeRow const*> branches;
    for (auto const& row : rows)
        branches.insert(row.get());
    auto const isInBranch = [&branches](TreeRowP const& row) {
        UI_MultiColumnTreeRow const* above = row.get();
        while (above && branches.count(above) == 0)
            above = above->mParentRow;
        return above != nullptr;
    };
    if (mAnchorRow && isInBranch(mAnchorRow))
        mAnchorRow = nullptr;
    if (std::none_of(mSelectedRows.begin(), mSelectedRows.end(), isInBranch))
        return;

    auto const keepAlive = HoldIfCounted(this);
    TreeRowList const before = mSelectedRows;
    mSelectedRows.remove_if([&](TreeRowP const& row) {
        bool const goes = isInBranch(row);
        if (goes)
            row->mTimesSelected = 0;
        return goes;
    });
    mInnerView->UI_InvalidateAll();
    if (!silent)
        NotifyOfSelectionChanged(before);
}

void UI_MultiColumnTree::SelectAllRows(bool silent)
{
    if (!mInnerView)
        return;
    auto const keepAlive = HoldIfCounted(this);
    TreeRowList const before = mSelectedRows;
    ClearCellSelection();
    ClearSelection();
    for (auto const& row : mOpenedRows) {
        if (row->IsUserSelectable())
            AddToSelection(row);
    }
    if (!silent)
        NotifyOfSelectionChanged(before);
}

void UI_MultiColumnTree::DeselectAllRows(bool silent)
{
    auto const keepAlive = HoldIfCounted(this);
    if (!mSelectedRows.empty())
        DeselectRow(mSelectedRows.front(), /*all=*/true, silent);
    mAnchorRow = nullptr;
    mPreviouslySelectedRows.clear();
}

// Where something must be selected
void UI_MultiColumnTree::SelectRowIfNeeded(TreeRowP const& preferred)
{
    if (mSupportNoneSelected || IsAnyRowSelected())
        return;
    bool const suits = preferred && preferred->IsUserSelectable();
    SelectRow(suits ? preferred : FindSelectableRow(0, 1), /*exclusive=*/true, /*silent=*/false,
        /*clearCellSelection=*/true);
}

bool UI_MultiColumnTree::IsRowSelected(TreeRowP row) const
{
    return row && row->mTimesSelected > 0 && row->GetTree() == this;
}

TreeRowP UI_MultiColumnTree::GetLastSelectedRow() const
{
    return mSelectedRows.empty() ? nullptr : mSelectedRows.back();
}

void UI_MultiColumnTree::GetSelectedRowsSortByRowIndex(TreeRowList& rows) const
{
    std::vector<std::pair<Long32, TreeRowP>> sorted; // hidden rows come first
    for (auto const& row : mSelectedRows)
        sorted.emplace_back(GetOpenedRowIndex(row), row);
    std::stable_sort(sorted.begin(), sorted.end(),
        [](auto const& a, auto const& b) { return a.first < b.first; });
    rows.clear();
    for (auto const& [place, row] : sorted)
        rows.push_back(row);
}

// Cells

void UI_MultiColumnTree::SelectCell(ULong32 column, bool silent, PointT<float>* click)
{
    if (!IsSingleRowSelected())
        return;
    auto const keepAlive = HoldIfCounted(this);
    Long32 const before = std::exchange(mSelectedCell, static_cast<Long32>(column));
    if (!click)
        ScrollCellIntoView(column, /*alignTop=*/false);
    mInnerView->UI_InvalidateAll();
    if (!silent)
        NotifyOfCellSelectionChanged(static_cast<ULong32>(before), click);
}

void UI_MultiColumnTree::ClearCellSelection()
{
    mSelectedCell = -1;
    if (mInnerView)
        mInnerView->UI_InvalidateAll();
}

// From row to row

TreeRowP UI_MultiColumnTree::FindSelectableRow(std::size_t place, int step) const
{
    while (place < mOpenedRows.size() && !mOpenedRows[place]->IsUserSelectable())
        place += static_cast<std::size_t>(step);
    return place < mOpenedRows.size() ? mOpenedRows[place] : nullptr;
}

TreeRowP UI_MultiColumnTree::GetNextOpenedRow(TreeRowP row)
{
    Long32 const place = GetOpenedRowIndex(row);
    return place < 0 ? nullptr : FindSelectableRow(static_cast<std::size_t>(place) + 1, 1);
}

TreeRowP UI_MultiColumnTree::GetPreviousOpenedRow(TreeRowP row)
{
    Long32 const place = GetOpenedRowIndex(row);
    return place < 0 ? nullptr : FindSelectableRow(static_cast<std::size_t>(place) - 1, -1);
}

} // namespace zylui::controls
