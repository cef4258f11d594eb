#include "KnownRow.h"
#include "zylcore/errors/ErrorManager.h"

#include <functional>

// Owners are asked what rows say while they know them: when people have pressed or chosen one, and
// when it is painted. When rows go, it may be too late.
namespace zylui::controls {

namespace {

constexpr std::size_t kNear = 50; // rows, among which one is looked for
constexpr std::size_t kMany = 10000; // to ask for all of them would hold a press up

} // namespace

// Of the row and of those around it; 0 when one says nothing, or the owner fails
std::size_t UI_MultiColumnTree::GetTextMark(TreeRowP const& row)
{
    UTF16String path;
    auto const ask = [&] {
        for (TreeRowP part = row; part; part = part->GetParentRow()) {
            UTF16String name = GetAccessibleCellData(part, mDrawSpinnerBeforeColumn);
            if (name.empty())
                name = GetCellSortData(part, 0);
            if (name.empty())
                return path.clear();
            path += name + L'\n';
        }
    };
    bool const isKnown = zylcore::config::ErrorManager::Get().Run(ask) && !path.empty();
    return isKnown ? std::hash<UTF16String>()(path) : 0;
}

UI_MultiColumnTree::KnownRow UI_MultiColumnTree::Know(TreeRowP const& row)
{
    if (!row)
        return {};
    return {row, GetTextMark(row), mOpenedRows.Find(row.get()), mOpenedRows.size()};
}

TreeRowP UI_MultiColumnTree::Find(KnownRow const& known)
{
    if (!known.row || IsInTree(known.row))
        return known.row;
    if (known.text == 0) {
        TreeRowP const row =
            mOpenedRows.size() == known.count ? mOpenedRows.GetRow(known.place) : nullptr;
        return row && GetTextMark(row) == 0 ? row : nullptr;
    }
    for (std::size_t distance = 0; distance < kNear; ++distance) {
        for (std::size_t const place : {known.place + distance, known.place - distance}) {
            TreeRowP const row = mOpenedRows.GetRow(place); // null past both ends
            if (row && GetTextMark(row) == known.text)
                return row;
        }
    }
    return nullptr;
}

std::vector<UI_MultiColumnTree::KnownRow> UI_MultiColumnTree::KnowSelection()
{
    TreeRowList const rows = mSelection.GetRows(); // whose owner may select others meanwhile
    std::vector<KnownRow> known;
    for (TreeRowP const& row : rows)
        known.push_back(rows.size() > kMany ? KnownRow{row} : Know(row));
    return known;
}

TreeRowList UI_MultiColumnTree::Find(std::vector<KnownRow> const& known)
{
    TreeRowList rows;
    for (KnownRow const& each : known) {
        if (TreeRowP const row = Find(each))
            rows.push_back(row);
    }
    return rows;
}

TreeRowP UI_MultiColumnTree::FindOnlyGroup(std::size_t text)
{
    if (text == 0 || mOpenedRows.size() > kMany)
        return nullptr;
    TreeRowP found;
    for (std::size_t place = 0; place < mOpenedRows.size(); ++place) {
        TreeRowP const row = mOpenedRows.GetRow(place);
        if (!row->HasChild() || GetTextMark(row) != text)
            continue;
        if (found)
            return nullptr;
        found = row;
    }
    return found;
}

// Without texts it is the one in its place.
TreeRowP UI_MultiColumnTree::FindGroup(KnownRow const& known)
{
    TreeRowP const row = known.text != 0 ? FindOnlyGroup(known.text) : Find(known);
    return row && row->HasChild() ? row : nullptr;
}

// In another order it may lie anywhere.
TreeRowP UI_MultiColumnTree::FindSelected(KnownRow const& known)
{
    TreeRowP const near = Find(known);
    if (!known.row || known.text == 0 || IsRowSelected(near))
        return near;
    TreeRowList const rows = mSelection.GetRows();
    auto const found = std::find_if(rows.begin(), rows.end(),
        [&](TreeRowP const& row) { return GetTextMark(row) == known.text; });
    return found == rows.end() ? near : *found;
}

bool UI_MultiColumnTree::IsSame(KnownRow const& known, TreeRowP const& row)
{
    return row ? Find(known) == row : !known.row;
}

// The selection. Owners hear of it, fill the tree anew and select the same rows, maybe in another
// order.

void UI_MultiColumnTree::KeepSelection()
{
    auto const keep = [this](KnownRow& known, TreeRowP const& row) {
        if (known.row != row)
            known = Know(row);
    };
    mPlaces->selected = mSelection.GetRows().size();
    keep(mPlaces->current, GetLastSelectedRow());
    keep(mPlaces->begin, IsAnyRowSelected() ? mSelection.GetRows().front() : nullptr);
    keep(mPlaces->anchor, mSelection.GetAnchor());
    mPlaces->cell = GetSelectedCellOfSelectedRow();
}

bool UI_MultiColumnTree::RecallSelection()
{
    std::size_t const count = mSelection.GetRows().size();
    TreeRowP const current = FindSelected(mPlaces->current);
    bool const isSame =
        count > 0 ? count <= mPlaces->selected && IsRowSelected(current) : mPlaces->selected == 0;
    if (!isSame)
        return false;
    mSelection.SetLast(current.get());
    mSelection.SetFirst(FindSelected(mPlaces->begin).get());
    if (!IsInTree(mSelection.GetAnchor()))
        mSelection.SetAnchor(FindSelected(mPlaces->anchor));
    if (count == 1 && GetSelectedCellOfSelectedRow() < 0)
        mColumns.Select(mPlaces->cell);
    KeepSelection();
    return true;
}

// Dragging

void UI_MultiColumnTree::KeepDropPlace()
{
    TreeRowP const& row = mDrop.row ? mDrop.row : mDrop.above;
    if (row != mPlaces->drop.row)
        mPlaces->drop = Know(row);
}

void UI_MultiColumnTree::RecallDropPlace()
{
    TreeRowP& row = mDrop.row ? mDrop.row : mDrop.above;
    if (!row || IsInTree(row))
        return;
    if (TreeRowP const found = Find(mPlaces->drop))
        row = found;
}

// Scrolling

// As the tree is painted
void UI_MultiColumnTree::KnowRows()
{
    if (mOpenedRows.empty() || !mScrolledPlace.Leave(*mScrollView))
        return;
    PointT<float> const scrolled = mScrollView->GetViewedContentRectF().GetOrigin();
    TreeRowP const first = scrolled == PointT<float>()
        ? nullptr
        : mOpenedRows[mOpenedRows.FindAt(scrolled.y, GetRowStep())];
    if (first != mPlaces->first.row)
        mPlaces->first = Know(first);
    if (!std::exchange(mPlaces->haveRowsGone, false))
        return;
    for (KnownRow* const known : mPlaces->GetRows()) {
        if (TreeRowP const row = Find(*known)) // before people move it, or open others above it
            known->row = row;
    }
}

void UI_MultiColumnTree::KeepPlaces()
{
    if (!mScrollView)
        return;
    mScrolledPlace.Keep(*mScrollView, [this] { return GetOrigin(mPlaces->first.row); });
    if (std::exchange(mPlaces->haveRowsGone, true))
        return;
    for (KnownRow* const known : mPlaces->GetRows()) {
        std::size_t const place = mOpenedRows.Find(known->row.get());
        if (place == OpenedRows::kNone)
            continue;
        known->place = place; // maybe another one than when people were there
        known->count = mOpenedRows.size();
    }
}

std::optional<PointT<float>> UI_MultiColumnTree::FindFirstRow()
{
    KnownRow& first = mPlaces->first;
    if (TreeRowP const row = Find(first))
        first.row = row;
    else if (mOpenedRows.size() > first.place + kNear)
        first = {}; // the owner shows something else
    return GetOrigin(first.row);
}

std::optional<PointT<float>> UI_MultiColumnTree::GetOrigin(TreeRowP const& row) const
{
    auto const top = row ? mOpenedRows.GetTop(*row, GetRowStep()) : std::nullopt;
    return top ? std::optional(PointT<float>(0, *top)) : std::nullopt;
}

} // namespace zylui::controls
