#include "KnownItems.h"
#include "FindNearest.h"

namespace zylui::controls {

PointT<float> UI_ListBox::KnownItems::See()
{
    mSeen.clear();
    mIsEmptied = false;
    ItemSet const& items = mList->mItems;
    RectT<float> const view = mList->mScrollView->GetViewedContentRectF();
    auto item = std::partition_point(items.begin(), items.end(), [&](ItemP const& each) {
        PointT<float> const origin = GetFrame(each).GetOrigin(); // one may have grown
        return mList->mHorizontal == mList->mWrap ? origin.y <= view.Top()
                                                  : origin.x <= view.Left();
    });
    item -= item != items.begin();
    for (bool isInView = true; isInView && item != items.end(); ++item) {
        RectT<float> const frame = GetFrame(*item);
        auto const place = static_cast<Place>(item - items.begin());
        mSeen.push_back(
            {{place, mList->GetText(place)}, item->get(), frame.GetOrigin() - view.GetOrigin()});
        isInView = frame.Bottom() < view.Bottom() && frame.Left() < view.Right();
        mIsEndSeen = place + 1 == items.size() && view.Intersection(frame) == frame;
    }
    return view.GetOrigin();
}

void UI_ListBox::KnownItems::TakeOut(Place place)
{
    Know();
    mIsEmptied = mIsEmptied || mList->mItems.size() == 1;
    bool const isToShow = mList->mItems[place] == mList->mItemToShow && IsToShow(place);
    bool const isSelected = mList->mSelectedItems.count(place) > 0;
    if (isSelected)
        KnowSelected(place);
    mGap = {};
    if (!isToShow) // else the next one is, too
        mGap = {place, isSelected, mIsEndSeen && place + 1 == mList->mItems.size()};
}

void UI_ListBox::KnownItems::TakeOutAll()
{
    Know();
    mIsEmptied = true;
    for (Place const place : mList->mSelectedItems)
        KnowSelected(place);
    mGap = {};
}

void UI_ListBox::KnownItems::Know()
{
    auto const& highlighted = mList->mHighlightedItem;
    mIsPointedAt = mIsPointedAt || (highlighted && highlighted == mList->FindUnderMouse());
    if (mCount > 0)
        return;
    Place const place = mList->mAnchor;
    mCount = mList->mItems.size();
    mAnchor = {place, mList->GetText(place)};
    mIsAnchorSelected = mList->HasAnchor();
}

// The limit is for owners who show one text after the other in a list that nobody sees.
void UI_ListBox::KnownItems::KnowSelected(Place place)
{
    if (mList->mTelling > 0 || mSelected.size() < mCount)
        mSelected.insert({mList->GetText(place), {place, mList->mItems.size() - place}});
}

UI_ListBox::Place UI_ListBox::KnownItems::Find(Known const& known, std::size_t reach) const
{
    return FindNearest(known.place, reach, [&](Place place) {
        return place < mList->mItems.size() && mList->GetText(place) == known.text;
    });
}

std::optional<PointT<float>> UI_ListBox::KnownItems::FindFirst() const
{
    auto const getStart = [this](Seen const& seen, Place place) {
        return mList->GetOrigin(place) - seen.origin;
    };
    for (Seen const& seen : mSeen) {
        Place const place = mList->Find(seen.item.Get());
        if (place != kNoPlace)
            return getStart(seen, place);
    }
    if (!mIsEmptied) // others may say the same
        return std::nullopt;
    for (Seen const& seen : mSeen) {
        Place const place = &seen == &mSeen.front() ? Find(seen) : Find(seen, kNear);
        if (place != kNoPlace)
            return getStart(seen, place);
    }
    return std::nullopt;
}

UI_ListBox::Place UI_ListBox::KnownItems::FindAnchor() const
{
    auto const& selected = mList->mSelectedItems;
    auto const isNews = [this](Place place) { return !WasSelected(place); };
    if (selected.empty() || std::any_of(selected.begin(), selected.end(), isNews))
        return mList->mAnchor;
    Place const place = mAnchor.place == kNoPlace ? kNoPlace : Find(mAnchor);
    return mIsAnchorSelected == (selected.count(place) > 0) ? place : mList->mAnchor;
}

bool UI_ListBox::KnownItems::WasSelected(Place place) const
{
    return mSelected.count(mList->GetText(place)) > 0;
}

// It may have another name in its old place, or the old one while others have come above it or
// below. Where it has been moved, or is another one of the same name, people are to see it.
bool UI_ListBox::KnownItems::IsSelectedAgain(Place place) const
{
    return std::any_of(mSelected.begin(), mSelected.end(), [&](auto const& known) {
        bool const isAsFarFromStart = known.second.first == place;
        bool const isAsFarFromEnd = known.second.second == mList->mItems.size() - place;
        return known.first == mList->GetText(place) ? isAsFarFromStart || isAsFarFromEnd
                                                    : isAsFarFromStart && isAsFarFromEnd;
    });
}

bool UI_ListBox::KnownItems::IsToShow(Place place) const
{
    bool const isAtTheSame = !mSeen.empty() && (!mIsEmptied || mList->mScrolledPlace.IsBack());
    if (!isAtTheSame)
        return true;
    return mList->mItems[place]->IsSelected() ? !IsSelectedAgain(place) : !mIsEmptied;
}

} // namespace zylui::controls
