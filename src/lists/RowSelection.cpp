#include "RowSelection.h"

namespace zylui::controls {

// One list

void RowSelection::Rows::Add(TreeRowP const& row)
{
    places.emplace(row.get(), Place{rows.insert(rows.end(), row), nextNumber++});
}

void RowSelection::Rows::Remove(UI_MultiColumnTreeRow const* row)
{
    auto const found = places.lower_bound(row);
    TreeRowP const keepAlive = *found->second.row;
    rows.erase(found->second.row);
    places.erase(found);
}

void RowSelection::Rows::Clear()
{
    places.clear();
    TreeRowList const gone = std::exchange(rows, {}); // die when all is in order again
}

// Changes

void RowSelection::Add(TreeRowP const& row)
{
    PrepareChange();
    mNow.Add(row);
    mChanges.push_back({row, true});
}

bool RowSelection::Remove(UI_MultiColumnTreeRow const* row)
{
    auto const found = mNow.places.lower_bound(row);
    if (found == mNow.places.end() || found->first != row)
        return false;
    PrepareChange();
    auto const [place, number] = found->second;
    if (number < mPreviousEnd)
        mGoneSincePrevious.emplace_back(number, *place);
    mChanges.push_back({*place, false});
    mNow.Remove(row);
    return true;
}

void RowSelection::RemoveIf(std::function<bool(TreeRowP const&)> const& goes)
{
    TreeRowList const rows = mNow.rows;
    for (auto const& row : rows) {
        if (goes(row))
            Remove(row.get());
    }
}

void RowSelection::Clear()
{
    PrepareChange();
    for (auto const& [row, place] : mNow.places) {
        if (place.number < mPreviousEnd)
            mGoneSincePrevious.emplace_back(place.number, *place.row);
    }
    mChanges.push_back({nullptr, false});
    mNow.Clear();
}

void RowSelection::ShrinkTo(UI_MultiColumnTreeRow const* clicked, OpenedRows const& opened)
{
    auto const find = [&opened](UI_MultiColumnTreeRow const* row) {
        std::size_t const place = opened.Find(row);
        return place == OpenedRows::kNone ? -1 : static_cast<Long32>(place);
    };
    Long32 const end = find(clicked);
    if (end < 0 || mNow.rows.empty())
        return;
    Long32 const first = find(mNow.rows.front().get());
    bool const isDownwards = first <= find(mNow.rows.back().get());
    RemoveIf([&](TreeRowP const& row) {
        Long32 const place = find(row.get());
        return isDownwards ? place > std::max(end, first)
                           : place >= 0 && place < std::min(end, first);
    });
}

void RowSelection::RemoveBranch(UI_MultiColumnTreeRow const& row)
{
    if (mNow.rows.empty() && !mAnchor)
        return;
    if (mAnchor == &row)
        mAnchor = nullptr;
    while (Remove(&row)) { }
    for (auto const& child : row.GetChildRows())
        RemoveBranch(*child);
}

// What owners know

// Someone who hears of a change makes another one, or has not given the list back.
void RowSelection::PrepareChange()
{
    if (!std::exchange(mIsTelling, false))
        return;
    mChanges.clear();
    mTold = {};
    for (auto const& row : mNow.rows)
        mTold.Add(row);
}

TreeRowList RowSelection::BeginTelling()
{
    PrepareChange();
    mIsTelling = true;
    mHasUntold = false;
    return std::move(mTold.rows);
}

void RowSelection::EndTelling(TreeRowList&& told)
{
    auto const first = mTold.places.lower_bound(told.empty() ? nullptr : told.front().get());
    bool const isSame = told.size() == mTold.places.size()
        && (told.empty() || (first != mTold.places.end() && first->second.row == told.begin()));
    if (!mIsTelling || !isSame) // a subclass may hand over a copy
        return;
    mIsTelling = false;
    mTold.rows = std::move(told);
    KeepSilent();
}

void RowSelection::KeepSilent()
{
    if (mIsTelling || mHasUntold)
        return;
    auto const changes = std::exchange(mChanges, {});
    for (auto const& [row, isAdded] : changes) {
        if (!row)
            mTold.Clear();
        else if (isAdded)
            mTold.Add(row);
        else
            mTold.Remove(row.get());
    }
}

// The selection before

TreeRowList RowSelection::GetPrevious() const
{
    std::map<unsigned long long, TreeRowP> rows(
        mGoneSincePrevious.begin(), mGoneSincePrevious.end());
    for (auto const& [row, place] : mNow.places) {
        if (place.number < mPreviousEnd)
            rows.emplace(place.number, *place.row);
    }
    TreeRowList previous;
    for (auto const& [number, row] : rows)
        previous.push_back(row);
    return previous;
}

void RowSelection::RememberPrevious()
{
    mPreviousEnd = mNow.nextNumber;
    mGoneSincePrevious.clear();
}

void RowSelection::ForgetPrevious()
{
    mPreviousEnd = 0;
    mGoneSincePrevious.clear();
}

} // namespace zylui::controls
