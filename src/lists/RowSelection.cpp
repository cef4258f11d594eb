#include "zylui/lists/RowSelection.h"

namespace zylui::controls {

// Changes

void RowSelection::Add(TreeRowP const& row)
{
    PrepareChange();
    mNew.push_back(
        mPlaces.emplace(row.get(), Place{mRows.insert(mRows.end(), row), {}, mNextNumber++}));
}

bool RowSelection::Remove(UI_MultiColumnTreeRow const* row)
{
    auto const found = mPlaces.lower_bound(row); // where it was first selected
    if (found == mPlaces.end() || found->first != row)
        return false;
    PrepareChange();
    Forget(found->second);
    TreeRowList gone; // dies when all is in order again
    gone.splice(gone.end(), mRows, found->second.now);
    mPlaces.erase(found);
    return true;
}

void RowSelection::Forget(Place const& place)
{
    if (place.number < mPreviousEnd)
        mGoneSincePrevious.emplace_back(place.number, *place.now);
    if (place.number < mToldEnd)
        mGone.push_back(place.told);
    else
        mNew[place.number - mToldEnd] = mPlaces.end();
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
    PrepareChange();
    for (auto const& [row, place] : mPlaces)
        Forget(place);
    mPlaces.clear();
    TreeRowList const gone = std::exchange(mRows, {});
}

void RowSelection::SetLast(UI_MultiColumnTreeRow const* row)
{
    if (mRows.empty() || mRows.back() == row)
        return;
    auto const found = mPlaces.find(row);
    if (found == mPlaces.end())
        return;
    TreeRowP const last = *found->second.now;
    Remove(row);
    Add(last); // so that owners know it as the last one, too
}

bool RowSelection::ShrinkTo(UI_MultiColumnTreeRow const* clicked, OpenedRows const& opened)
{
    Long32 const end = opened.GetNumber(clicked);
    if (end < 0 || mRows.empty())
        return false;
    std::size_t const before = mRows.size();
    Long32 const first = opened.GetNumber(mRows.front().get());
    bool const isDownwards = first <= opened.GetNumber(mRows.back().get());
    RemoveIf([&](TreeRowP const& row) {
        Long32 const place = opened.GetNumber(row.get());
        return isDownwards ? place > std::max(end, first)
                           : place >= 0 && place < std::min(end, first);
    });
    if (mRows.size() == before)
        return false;
    SetLast(clicked); // owners may have selected the rows in another order
    return true;
}

void RowSelection::RemoveBranch(UI_MultiColumnTreeRow const& row)
{
    if (mRows.empty() && !mAnchor)
        return;
    auto const forget = [this](UI_MultiColumnTreeRow const* gone) {
        if (mAnchor == gone)
            mAnchor = nullptr;
        while (Remove(gone)) { }
    };
    forget(&row);
    for (auto const& child : row.GetChildRows().GetBranches())
        forget(child.get());
}

// What owners know

// Someone who hears of a change makes another one, or has not given the list back.
void RowSelection::PrepareChange()
{
    if (!std::exchange(mIsTelling, false))
        return;
    mTold.clear();
    mGone.clear();
    mNew.clear();
    for (auto place = mPlaces.begin(); place != mPlaces.end(); ++place)
        mNew.push_back(place);
    std::sort(mNew.begin(), mNew.end(),
        [](auto const& a, auto const& b) { return a->second.number < b->second.number; });
    CatchUp();
}

void RowSelection::CatchUp()
{
    TreeRowList gone; // die when all is in order again
    for (auto const& row : mGone)
        gone.splice(gone.end(), mTold, row);
    for (auto const& place : mNew) {
        if (place != mPlaces.end())
            place->second.told = mTold.insert(mTold.end(), *place->second.now);
    }
    mToldEnd = mNextNumber;
    mGone.clear();
    mNew.clear();
}

TreeRowList RowSelection::BeginTelling()
{
    PrepareChange();
    mIsTelling = true;
    mHasUntold = false;
    mFirstTold = mTold.begin();
    mToldCount = mTold.size();
    return std::exchange(mTold, {});
}

void RowSelection::EndTelling(TreeRowList&& told)
{
    bool const isSame = told.size() == mToldCount && (told.empty() || told.begin() == mFirstTold);
    if (!mIsTelling || !isSame) // a subclass may hand over a copy
        return;
    mIsTelling = false;
    mTold = std::move(told);
    CatchUp();
}

void RowSelection::KeepSilent()
{
    if (!mIsTelling && !mHasUntold)
        CatchUp();
}

// The selection before

TreeRowList RowSelection::GetPrevious() const
{
    std::map<Number, TreeRowP> rows(mGoneSincePrevious.begin(), mGoneSincePrevious.end());
    for (auto const& [row, place] : mPlaces) {
        if (place.number < mPreviousEnd)
            rows.emplace(place.number, *place.now);
    }
    TreeRowList previous;
    for (auto const& [number, row] : rows)
        previous.push_back(row);
    return previous;
}

void RowSelection::RememberPrevious()
{
    mPreviousEnd = mNextNumber;
    mGoneSincePrevious.clear();
}

} // namespace zylui::controls
