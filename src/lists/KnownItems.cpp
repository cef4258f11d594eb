#include "KnownItems.h"

#include <algorithm>

namespace zylui::controls {

// Items

std::size_t UI_ListBox::GetTextMark_(Place_ place) const
{
    auto const label = place < mItems.size() ? mItems[place]->GetItemLabel() : nullptr;
    return label ? KnownPlace::GetMark(label->GetValue()) : 0;
}

UI_ListBox::KnownItem_ UI_ListBox::Know_(Place_ place) const
{
    KnownItem_ known;
    static_cast<KnownPlace&>(known) = {GetTextMark_(place), place, mItems.size()};
    if (place < mItems.size()) {
        known.item = mItems[place].get();
        known.origin = GetOrigin_(place) - mScrollView->GetViewedContentRectF().GetOrigin();
    }
    return known;
}

UI_ListBox::KnownItem_ UI_ListBox::KnowWithNeighbours_(Place_ place) const
{
    KnownItem_ known = Know_(place);
    known.KnowNeighbours([this](Place_ each) { return GetTextMark_(each); });
    return known;
}

UI_ListBox::Place_ UI_ListBox::FindText_(KnownPlace const& known) const
{
    auto const getText = [this](Place_ place) { return GetTextMark_(place); };
    return known.Find(mItems.size(), mItems.size(), getText);
}

UI_ListBox::Place_ UI_ListBox::Find_(KnownItem_ const& known) const
{
    Place_ const place = Find_(known.item.Get());
    return place == kNoPlace_ ? FindText_(known) : place;
}

// While their owner changes them

PointT<float> UI_ListBox::KnownItems_::See()
{
    mSeen.clear();
    mIsEmptied = false;
    auto const& items = mList->mItems;
    RectT<float> const view = mList->mScrollView->GetViewedContentRectF();
    auto item = items.begin() + static_cast<std::ptrdiff_t>(mList->FindFirstInView_());
    for (bool isInView = true; isInView && item != items.end(); ++item) {
        RectT<float> const frame = GetFrame_(*item);
        mSeen.push_back(mList->Know_(static_cast<Place_>(item - items.begin())));
        isInView = frame.Bottom() < view.Bottom() && frame.Left() < view.Right();
    }
    if (item != items.end()) { // When people delete all these, the next one takes their place.
        KnownPlace const next = mList->Know_(static_cast<Place_>(item - items.begin()));
        mSeen.push_back({next, nullptr, mSeen.front().origin});
    }
    for (KnownItem_& seen : mSeen)
        seen.ExpectAnswer(*mList);
    return view.GetOrigin();
}

void UI_ListBox::KnownItems_::TakeOut(Place_ place)
{
    Know();
    mIsEmptied = mIsEmptied || mList->mItems.size() == 1;
    bool const isToShow = mList->mItems[place] == mList->mItemToShow && IsToShow(place);
    bool const isSelected = mList->mSelectedItems.count(place) > 0;
    if (isSelected)
        KnowSelected(place);
    mGap = {};
    if (!isToShow) // else the next one is, too
        mGap = {place, isSelected};
}

void UI_ListBox::KnownItems_::TakeOutAll()
{
    Know();
    mIsEmptied = true;
    for (Place_ const place : mList->mSelectedItems)
        KnowSelected(place);
    mGap = {};
}

void UI_ListBox::KnownItems_::Know()
{
    auto const& highlighted = mList->mHighlightedItem;
    if (highlighted && !mIsPointedAt && !mList->mIsLayoutDue)
        mIsPointedAt = highlighted == mList->FindUnderMouse_();
    if (mAnchor.count > 0)
        return;
    mAnchor = mList->Know_(mList->mAnchor);
    mIsAnchorSelected = mList->HasAnchor_();
}

// The limit is for owners who show one text after the other in a list that nobody sees.
void UI_ListBox::KnownItems_::KnowSelected(Place_ place)
{
    KnownPlace const known = mList->Know_(place);
    if (mList->mTelling == 0 && mSelected.size() >= mAnchor.count)
        return;
    mSelected.insert({known.text, known});
    mSelectedPlaces.insert({{place, known.count}, known});
}

void UI_ListBox::KnownItems_::SelectAgain(Place_ place)
{
    if (mSelectedAgain.empty())
        mAnchorBefore = mList->mAnchor;
    mSelectedAgain.insert(place);
}

std::optional<PointT<float>> UI_ListBox::KnownItems_::FindFirst() const
{
    auto const getStart = [this](KnownItem_ const& seen, Place_ place) {
        return mList->GetOrigin_(place) - seen.origin;
    };
    for (KnownItem_ const& seen : mSeen) {
        Place_ const place = mList->Find_(seen.item.Get());
        if (place != kNoPlace_)
            return getStart(seen, place);
    }
    if (!mIsEmptied) // others may say the same
        return std::nullopt;
    std::vector<std::size_t> texts(mList->mItems.size()); // of a list that may be long
    for (Place_ i = 0; i < texts.size(); ++i)
        texts[i] = mList->GetTextMark_(i);
    auto const getText = [&](Place_ place) { return place < texts.size() ? texts[place] : 0; };
    for (KnownItem_ const& seen : mSeen) {
        Place_ const place = seen.Find(texts.size(), texts.size(), getText);
        if (place != kNoPlace_)
            return getStart(seen, place);
    }
    return std::nullopt;
}

UI_ListBox::Place_ UI_ListBox::KnownItems_::FindAnchor() const
{
    auto const& selected = mList->mSelectedItems;
    if (!mSelectedAgain.empty() && mSelectedAgain == selected)
        return mAnchorBefore;
    auto const isNews = [this](Place_ place) { return !WasSelected(place); };
    if (selected.empty() || std::any_of(selected.begin(), selected.end(), isNews))
        return mList->mAnchor;
    Place_ const place = mList->FindText_(mAnchor);
    return mIsAnchorSelected == (selected.count(place) > 0) ? place : mList->mAnchor;
}

bool UI_ListBox::KnownItems_::WasSelected(Place_ place) const
{
    return mSelected.count(mList->GetTextMark_(place)) > 0;
}

// Others may have come above it or below, or it has another name. Where it has been moved, or is
// another one of the same name, people are to see it.
bool UI_ListBox::KnownItems_::IsSelectedAgain(Place_ place) const
{
    std::size_t const count = mList->mItems.size();
    auto const isIt = [&](auto const& entry) {
        KnownPlace const& known = entry.second;
        bool const isMoved = known.place != place && known.count - known.place != count - place;
        return !isMoved && mList->FindText_(known) == place; // among all, so only then
    };
    auto const [text, endOfText] = mSelected.equal_range(mList->GetTextMark_(place));
    auto const [other, endOfOthers] = mSelectedPlaces.equal_range({place, count});
    return std::any_of(text, endOfText, isIt) || std::any_of(other, endOfOthers, isIt);
}

bool UI_ListBox::KnownItems_::IsToShow(Place_ place) const
{
    bool const isAtTheSame = !mSeen.empty() && (!mIsEmptied || mList->mScrolledPlace.IsBack());
    if (!isAtTheSame)
        return true;
    return mList->mItems[place]->IsSelected() ? !IsSelectedAgain(place) : !mIsEmptied;
}

} // namespace zylui::controls
