#include "RowSelection.h"

namespace zylui::controls {

void RowSelection::Add(TreeRowP const& row)
{
    mPlaces.emplace(row.get(), mRows.insert(mRows.end(), row));
}

bool RowSelection::Remove(UI_MultiColumnTreeRow const* row)
{
    auto const found = mPlaces.lower_bound(row); // where it was first selected
    if (found == mPlaces.end() || found->first != row)
        return false;
    TreeRowP const keepAlive = *found->second;
    mRows.erase(found->second);
    mPlaces.erase(found);
    return true;
}

void RowSelection::RemoveIf(std::function<bool(TreeRowP const&)> const& goes)
{
    TreeRowList const rows = mRows;
    for (auto const& row : rows) {
        if (goes(row))
            Remove(row.get());
    }
}

void RowSelection::Clear()
{
    mPlaces.clear();
    TreeRowList const rows = std::exchange(mRows, {}); // die when all is in order again
}

void RowSelection::ShrinkTo(UI_MultiColumnTreeRow const* clicked, OpenedRows const& opened)
{
    auto const find = [&opened](UI_MultiColumnTreeRow const* row) {
        std::size_t const place = opened.Find(row);
        return place == OpenedRows::kNone ? -1 : static_cast<Long32>(place);
    };
    Long32 const end = find(clicked);
    if (end < 0 || mRows.empty())
        return;
    Long32 const first = find(mRows.front().get());
    bool const isDownwards = first <= find(mRows.back().get());
    RemoveIf([&](TreeRowP const& row) {
        Long32 const place = find(row.get());
        return isDownwards ? place > std::max(end, first)
                           : place >= 0 && place < std::min(end, first);
    });
}

void RowSelection::RemoveBranch(UI_MultiColumnTreeRow const& row, Telling telling)
{
    if (mRows.empty() && !mAnchor)
        return;
    if (mAnchor == &row)
        mAnchor = nullptr;
    if (Contains(&row)) {
        if (telling == Telling::kLater && !mUntold)
            mUntold = mRows;
        while (Remove(&row)) { }
    }
    for (auto const& child : row.GetChildRows())
        RemoveBranch(*child, telling);
}

} // namespace zylui::controls
