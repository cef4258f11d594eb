#include "KnownRow.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/lists/UI_MultiColumnTreeInnerView.h"

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;
using zylcore::utility::ScIncDec;

TreeRowP UI_MultiColumnTree::GetLastSelectedRow()
{
    return IsAnyRowSelected() ? mSelection.GetRows().back() : nullptr;
}

void UI_MultiColumnTree::GetSelectedRowsSortByRowIndex(TreeRowList& rows) const
{
    std::vector<std::pair<Long32, TreeRowP>> sorted; // hidden rows come first
    for (auto const& row : mSelection.GetRows())
        sorted.emplace_back(GetOpenedRowIndex(row), row);
    std::stable_sort(sorted.begin(), sorted.end(),
        [](auto const& a, auto const& b) { return a.first < b.first; });
    rows.clear();
    for (auto const& [place, row] : sorted)
        rows.push_back(row);
}

void UI_MultiColumnTree::SelectRow(
    TreeRowP row, bool exclusive, bool silent, bool clearCellSelection)
{
    if (!IsInTree_(row) || (IsRowSelected(row) && (!exclusive || IsSingleRowSelected())))
        return;
    auto const keepAlive = HoldIfCounted(this);
    SelectRows({row}, exclusive, silent, clearCellSelection);
    LeadReadersTo_(row);
}

void UI_MultiColumnTree::LeadReadersTo_(TreeRowP const& row)
{
    if (row)
        row->Acc_GetAccessibilityHandler().NotifyAccessibleEvent(accessibility::kAccEventFocus);
}

void UI_MultiColumnTree::SelectRows(
    TreeRowList rows, bool exclusive, bool silent, bool clearCellSelection)
{
    rows.remove_if([this](auto const& row) { return !IsInTree_(row); });
    if (rows.empty())
        return;
    auto const keepAlive = HoldIfCounted(this);
    if (exclusive && rows.size() == mSelection.GetRows().size()
        && std::all_of(
            rows.begin(), rows.end(), [this](auto const& row) { return IsRowSelected(row); })) {
        if (clearCellSelection)
            ClearCellSelection();
        return; // people go on as before, in whatever order their owner has these
    }
    if (IsAnyRowSelected()) // else the same may come again, since all were filled anew
        ForgetSelection_();
    if (!silent)
        mSelection.RememberPrevious();
    if (exclusive)
        mSelection.Clear();
    for (auto const& row : rows)
        mSelection.Add(row);
    mInnerView->UI_InvalidateAll();
    if (clearCellSelection)
        mColumns.Select(TreeColumns::kNone);
    FinishSelecting_(silent);
}

void UI_MultiColumnTree::DeselectRow(TreeRowP row, bool all, bool silent)
{
    if (!row || !IsAnyRowSelected() || (!all && !IsRowSelected(row)))
        return;
    auto const keepAlive = HoldIfCounted(this);
    ForgetSelection_();
    if (all) {
        ClearCellSelection();
        mSelection.Clear();
    } else {
        mSelection.Remove(row.get());
        mInnerView->UI_InvalidateAll();
    }
    FinishSelecting_(silent);
}

void UI_MultiColumnTree::SelectAllRows(bool silent)
{
    if (!mInnerView)
        return;
    auto const keepAlive = HoldIfCounted(this);
    ForgetSelection_();
    ClearCellSelection();
    mSelection.Clear();
    for (auto const& row : mOpenedRows) {
        if (row->IsUserSelectable())
            mSelection.Add(row);
    }
    FinishSelecting_(silent);
}

void UI_MultiColumnTree::DeselectAllRows(bool silent)
{
    auto const keepAlive = HoldIfCounted(this);
    mSelection.SetAnchor(nullptr);
    ForgetSelection_();
    if (IsAnyRowSelected())
        DeselectRow(mSelection.GetRows().back(), /*all=*/true, silent);
    mSelection.ForgetPrevious();
}

// What is in the rows goes with them.
void UI_MultiColumnTree::DeselectBranches_(TreeRows const& rows, bool silent)
{
    std::size_t const before = mSelection.GetRows().size();
    for (auto const& row : rows)
        mSelection.RemoveBranch(*row);
    if (mSelection.GetRows().size() == before)
        return;
    if (silent)
        mSelection.KeepSilent();
    else
        mSelection.TellLater();
    if (IsAnyRowSelected())
        return;
    std::size_t first = OpenedRows::kNone; // keys go on from the row above
    for (auto row = rows.begin(); row != rows.end() && first > 0; ++row)
        first = std::min(first, mOpenedRows.Find(row->get()));
    mSelection.SetAnchor(mOpenedRows.GetRow(first - 1));
}

void UI_MultiColumnTree::FinishSelecting_(bool silent)
{
    if (silent)
        return mSelection.KeepSilent();
    if (!RecallSelection_())
        KeepSelection_();
    TellOfSelection_();
}

void UI_MultiColumnTree::TellOfSelection_()
{
    auto const keepAlive = HoldIfCounted(this);
    ScIncDec<int> const telling(&mTellingOfSelection);
    NotifyOfSelectionChanged(mSelection.BeginTelling());
}

void UI_MultiColumnTree::ForgetSelection_()
{
    mPlaces->selected = 0;
    mPlaces->current = mPlaces->anchor = {};
}

// Where something must be selected
void UI_MultiColumnTree::SelectRowIfNeeded_(TreeRowP const& preferred)
{
    if (mSupportNoneSelected || IsAnyRowSelected())
        return;
    bool const suits = preferred && preferred->IsUserSelectable();
    TreeRowP const row = suits ? preferred : FindRowToBegin_(1);
    if (!row)
        return;
    // Nobody is asked what it says, as with other rows: its owner may just be making it.
    auto const keepAlive = HoldIfCounted(this);
    mSelection.RememberPrevious();
    mSelection.Add(row);
    mColumns.Select(TreeColumns::kNone);
    mInnerView->UI_InvalidateAll();
    TellOfSelection_();
    LeadReadersTo_(row);
}

// Clicks. The anchor is the row that was last chosen by itself.

void UI_MultiColumnTree::SelectRowsLogicallyOnMouseDown(
    TreeRowP row, Flags<unsigned char> modifiers)
{
    auto const keepAlive = HoldIfCounted(this);
    bool const wasSelected = IsRowSelected(row);
    bool const extends =
        mSupportMultipleSelections && modifiers.IsSet(ui::kModKeyShift) && IsAnyRowSelected();
    bool const picks =
        mSupportMultipleSelections && modifiers.IsSet(ui::kModKeyControl) && !extends;
    mSelection.SetPicked(picks);
    if (extends) {
        KeepAnchor_();
        if (!wasSelected) {
            ExtendSelection_(row);
        } else if (mSelection.ShrinkTo(row.get(), mOpenedRows)) {
            ForgetSelection_();
            mInnerView->UI_InvalidateAll();
            FinishSelecting_(/*silent=*/false);
        }
        LeadReadersTo_(row);
        return;
    }
    mSelection.SetAnchor(row);
    KeepSelection_();
    if (!wasSelected) // or else several rows may be dragged
        SelectRow(row, /*exclusive=*/!picks, /*silent=*/false, /*clearCellSelection=*/true);
    else if (picks && (mSupportNoneSelected || !IsSingleRowSelected()))
        DeselectRow(row, /*all=*/false, /*silent=*/false);
}

void UI_MultiColumnTree::SelectRowsLogicallyOnMouseUp(TreeRowP row, Flags<unsigned char> modifiers)
{
    bool const changesSeveral = mSupportMultipleSelections
        && (modifiers.IsSet(ui::kModKeyControl)
            || (modifiers.IsSet(ui::kModKeyShift) && IsAnyRowSelected()));
    if (!changesSeveral && IsRowSelected(row))
        SelectRow(row, /*exclusive=*/true, /*silent=*/false, /*clearCellSelection=*/true);
}

// From the last selected row, or that which hides it, to this one
void UI_MultiColumnTree::ExtendSelection_(TreeRowP const& row)
{
    std::size_t const from = mOpenedRows.Find(GetRowForKeys_().get());
    std::size_t const to = mOpenedRows.Find(row.get());
    if (from == OpenedRows::kNone || to == OpenedRows::kNone)
        return;
    TreeRowList rows = mOpenedRows.GetSelectable(from, to);
    rows.remove_if([this](TreeRowP const& between) { return IsRowSelected(between); });
    SelectRows(rows, /*exclusive=*/false, /*silent=*/false, /*clearCellSelection=*/true);
}

void UI_MultiColumnTree::ReplaceSelection_(TreeRowList const& rows)
{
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
    auto const cell = static_cast<Long32>(column);
    Long32 const before = mColumns.Select(cell);
    mPlaces->cell = cell; // also if the owner fills the tree anew as he hears of it
    if (mTellingOfCell > 0 && before == cell)
        return; // or two trees that owners keep alike would answer each other for ever
    if (!click)
        ScrollCellIntoView(column, /*alignTop=*/false);
    mInnerView->UI_InvalidateAll();
    TreeRowList const& rows = mSelection.GetRows(); // none if an owner heard of the way there
    if (auto const view = rows.empty() ? nullptr : rows.front()->FindCellView_(column))
        view->Acc_GetAccessibilityHandler().NotifyAccessibleEvent(accessibility::kAccEventFocus);
    if (silent)
        return;
    ScIncDec<int> const telling(&mTellingOfCell);
    NotifyOfCellSelectionChanged(static_cast<ULong32>(before), click);
}

void UI_MultiColumnTree::ClearCellSelection()
{
    mPlaces->cell = TreeColumns::kNone;
    mColumns.Select(TreeColumns::kNone);
    if (mInnerView)
        mInnerView->UI_InvalidateAll();
}

// From row to row

TreeRowP UI_MultiColumnTree::GetNextOpenedRow(TreeRowP row)
{
    std::size_t const place = mOpenedRows.Find(row.get());
    return place == OpenedRows::kNone ? nullptr : mOpenedRows.FindSelectable(place + 1, 1);
}

TreeRowP UI_MultiColumnTree::GetPreviousOpenedRow(TreeRowP row)
{
    return mOpenedRows.FindSelectable(mOpenedRows.Find(row.get()) - 1, -1);
}

} // namespace zylui::controls
