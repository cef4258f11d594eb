#include "zylcore/objects/ScIncDec.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/lists/UI_MultiColumnTreeInnerView.h"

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
    if (!IsInTree(row))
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
    if (clearCellSelection)
        ClearCellSelection();
    if (!silent)
        NotifyOfSelectionChanged(mPreviouslySelectedRows);
    row->Acc_GetAccessibilityHandler().NotifyAccessibleEvent(accessibility::kAccEventFocus);
}

void UI_MultiColumnTree::SelectRows(
    TreeRowList rows, bool exclusive, bool silent, bool clearCellSelection)
{
    rows.remove_if([this](auto const& row) { return !IsInTree(row); });
    if (rows.empty() || (exclusive && rows == mSelectedRows))
        return;
    auto const keepAlive = HoldIfCounted(this);
    if (!silent)
        mPreviouslySelectedRows = mSelectedRows;
    if (exclusive)
        ClearSelection();
    for (auto const& row : rows)
        AddToSelection(row);
    mInnerView->UI_InvalidateAll();
    if (clearCellSelection)
        ClearCellSelection();
    if (!silent)
        NotifyOfSelectionChanged(mPreviouslySelectedRows);
}

void UI_MultiColumnTree::DeselectRow(TreeRowP row, bool all, bool silent)
{
    if (!row || mSelectedRows.empty() || (!all && !IsRowSelected(row)))
        return;
    auto const keepAlive = HoldIfCounted(this);
    TreeRowList const before = mSelectedRows;
    ClearCellSelection();
    if (all) {
        ClearSelection();
    } else {
        mSelectedRows.erase(std::find(mSelectedRows.begin(), mSelectedRows.end(), row));
        --row->mTimesSelected;
    }
    if (!silent)
        NotifyOfSelectionChanged(before);
}

void UI_MultiColumnTree::DeselectRowsIf(std::function<bool(TreeRowP const&)> const& goes)
{
    if (std::none_of(mSelectedRows.begin(), mSelectedRows.end(), goes))
        return;
    TreeRowList const before = mSelectedRows;
    ClearCellSelection();
    ClearSelection();
    for (auto const& row : before) {
        if (!goes(row))
            AddToSelection(row);
    }
}

// What is in the rows goes with them, and the anchor, too.
void UI_MultiColumnTree::DeselectBranches(TreeRows const& rows)
{
    RowSet branches;
    for (auto const& row : rows)
        branches.insert(row.get());
    if (IsInBranch(mAnchorRow.get(), branches))
        mAnchorRow = nullptr;
    DeselectRowsIf([&](TreeRowP const& row) { return IsInBranch(row.get(), branches); });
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

// Clicks. The anchor is the row that was last chosen by itself.

void UI_MultiColumnTree::SetAnchorRow(TreeRowP const& row)
{
    if (IsInTree(row)) // owners heard of the selection
        mAnchorRow = row;
}

void UI_MultiColumnTree::SelectRowsLogicallyOnMouseDown(
    TreeRowP row, Flags<unsigned char> modifiers)
{
    auto const keepAlive = HoldIfCounted(this);
    bool const wasSelected = IsRowSelected(row);
    mSelectionToggledByClick = false;
    if (mSupportMultipleSelections && modifiers.IsSet(ui::kModKeyShift) && IsAnyRowSelected()) {
        if (wasSelected)
            ShrinkSelection(row);
        else
            ExtendSelection(row);
        return;
    }
    if (mSupportMultipleSelections && modifiers.IsSet(ui::kModKeyControl)) {
        if (!wasSelected)
            SelectRow(row, /*exclusive=*/false, /*silent=*/false, /*clearCellSelection=*/true);
        else if (mSupportNoneSelected || !IsSingleRowSelected())
            DeselectRow(row, /*all=*/false, /*silent=*/false);
        mSelectionToggledByClick = true;
    } else if (!wasSelected) { // or else several rows may be dragged
        SelectRow(row, /*exclusive=*/true, /*silent=*/false, /*clearCellSelection=*/true);
    }
    SetAnchorRow(row);
}

void UI_MultiColumnTree::SelectRowsLogicallyOnMouseUp(TreeRowP row, Flags<unsigned char> modifiers)
{
    bool const changesSeveral = mSupportMultipleSelections
        && (modifiers.IsSet(ui::kModKeyControl)
            || (modifiers.IsSet(ui::kModKeyShift) && IsAnyRowSelected()));
    if (!changesSeveral && IsRowSelected(row))
        SelectRow(row, /*exclusive=*/true, /*silent=*/false, /*clearCellSelection=*/true);
}

// In the order from one place to the other, so that keys find the moving end last
TreeRowList UI_MultiColumnTree::GetSelectableRows(std::size_t from, std::size_t to) const
{
    TreeRowList rows;
    for (std::size_t place = from;; place < to ? ++place : --place) {
        if (mOpenedRows[place]->IsUserSelectable())
            rows.push_back(mOpenedRows[place]);
        if (place == to)
            return rows;
    }
}

// From the last selected row, or that which hides it, to this one
void UI_MultiColumnTree::ExtendSelection(TreeRowP const& row)
{
    std::size_t const from = mOpenedRows.Find(GetRowForKeys().get());
    std::size_t const to = mOpenedRows.Find(row.get());
    if (from == OpenedRows::kNone || to == OpenedRows::kNone)
        return;
    TreeRowList rows = GetSelectableRows(from, to);
    rows.remove_if([this](TreeRowP const& between) { return IsRowSelected(between); });
    SelectRows(rows, /*exclusive=*/false, /*silent=*/false, /*clearCellSelection=*/true);
}

// What lies behind the row, as seen from the first selected one
void UI_MultiColumnTree::ShrinkSelection(TreeRowP const& row)
{
    Long32 const first = GetOpenedRowIndex(mSelectedRows.front());
    Long32 const last = GetOpenedRowIndex(mSelectedRows.back());
    Long32 const clicked = GetOpenedRowIndex(row);
    if (clicked < 0)
        return;
    TreeRowList const before = mSelectedRows;
    DeselectRowsIf([&](TreeRowP const& selected) {
        Long32 const place = GetOpenedRowIndex(selected);
        return first <= last ? place > std::max(clicked, first)
                             : place >= 0 && place < std::min(clicked, first);
    });
    if (before != mSelectedRows)
        NotifyOfSelectionChanged(before);
}

void UI_MultiColumnTree::ReplaceSelection(TreeRowList const& rows)
{
    bool const isSame = rows.size() == mSelectedRows.size()
        && std::all_of(
            rows.begin(), rows.end(), [this](auto const& row) { return IsRowSelected(row); });
    if (isSame)
        return;
    if (rows.empty())
        DeselectAllRows(/*silent=*/false);
    else
        SelectRows(rows, /*exclusive=*/true, /*silent=*/false, /*clearCellSelection=*/true);
}

// Cells

void UI_MultiColumnTree::SelectCell(ULong32 column, bool silent, PointT<float>* click)
{
    if (!IsSingleRowSelected() || column >= GetNumberOfColumns())
        return;
    auto const keepAlive = HoldIfCounted(this);
    Long32 const before = std::exchange(mSelectedCell, static_cast<Long32>(column));
    if (mTellingOfCell > 0 && before == mSelectedCell)
        return; // or two trees that owners keep alike would answer each other for ever
    if (!click)
        ScrollCellIntoView(column, /*alignTop=*/false);
    mInnerView->UI_InvalidateAll();
    if (silent)
        return;
    zylcore::utility::ScIncDec<int> const telling(&mTellingOfCell);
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
