#include "KnownItems.h"
#include "containers/StackedRowsView.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylui/lists/UI_ListBox.h"

#include <algorithm>
#include <utility>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;
using zylcore::utility::ScIncDec;

namespace {

constexpr float kSmallestRoom = 10; // for items in a list that is too small

void SetStacked(UI_ScrollView& view, bool isStacked)
{
    if (auto* const rows = dynamic_cast<StackedRowsView*>(view.GetContentView()))
        rows->SetStacked(isStacked);
}

} // namespace

// All items hear of each change of the content's size and place. So while items come, go or are
// selected one by one, and while the list is hidden, that waits until someone looks.
void UI_ListBox::CatchUp_() const
{
    if ((!mIsLayoutDue && !mItemToShow && mHighlight != kToFind_) || mUpdatingSize > 0
        || mPlacing > 0 || !mScrollView)
        return; // a layout would not begin again
    auto const keepAlive = HoldIfCounted(this);
    auto& self = const_cast<UI_ListBox&>(*this);
    if (mIsLayoutDue)
        self.LayOut_();
    auto const item = std::exchange(self.mItemToShow, nullptr);
    Place_ const place = Find_(item);
    if (place != kNoPlace_ && mKnown->IsToShow(place)) {
        mScrollView->ScrollIntoView(item->UI_GetLocalRectF(true), /*updateNow=*/false);
        if (mIsLayoutDue) // those that came into view have grown, and may have pushed it out of it
            self.mItemToShow = item;
        if (mHighlightedItem && mHighlight != kGiven_)
            self.mHighlight = kToFind_;
    }
    if (!mItems.empty() && mHighlight == kToFind_)
        self.HighlightOnly_(FindUnderMouse_());
}

// Once more where a subclass has given items another size, so that the others make room.
void UI_ListBox::LayOut_()
{
    constexpr int kPasses = 3; // the scroll bar may come or go

    int pass = 0;
    do {
        mIsLayoutDue = mHasOtherSizes = false;
        LetPlaceItems_([this] { LayoutItems(); });
    } while (mHasOtherSizes && ++pass < kPasses);
}

boost::intrusive_ptr<UI_ScrollView> UI_ListBox::GetScrollView() const
{
    CatchUp_();
    return mScrollView;
}

bool UI_ListBox::UI_HitTest(PointT<float> const& point) const
{
    CatchUp_();
    return UI_ControlView::UI_HitTest(point);
}

void UI_ListBox::SetRowHeight(float height)
{
    if (height == mRowHeight)
        return;
    auto const keepAlive = HoldIfCounted(this);
    KeepScrolledPlace_();
    mRowHeight = height;
    for (Place_ i = 0; i < mItems.size(); ++i) {
        auto const item = mItems[i];
        MoveItem_(item, GetPlacedFrame_(*item).SetHeight(height));
    }
    UpdateSliderRowHeight(height);
    ForgetPlaces_(0);
    LayOut_();
}

void UI_ListBox::ItemSizeChanged(ItemP const& item)
{
    if ((item && item == mMovingItem) || IsPlacedBySubclass_())
        return;
    if (mUpdatingSize == 0)
        KeepScrolledPlace_();
    LayOutLater_(item ? Find_(item) : 0);
}

// One that fails keeps no others from their places.
void UI_ListBox::MoveItem_(ItemP const& item, RectT<float> const& frame)
{
    ScIncDec<int> const updating(&mUpdatingSize);
    mMovingItem = item;
    zylcore::config::ErrorManager::Get().Run([&] { item->UI_SetLocalRectF(frame); });
    mMovingItem = nullptr;
}

void UI_ListBox::LayOutLater_(Place_ first)
{
    ForgetPlaces_(first);
    if (!std::exchange(mIsLayoutDue, true))
        UI_InvalidateAll();
}

void UI_ListBox::ForgetPlaces_(Place_ first)
{
    mPlacedItems = std::min(mPlacedItems, first);
    while (!mWays.empty() && mWays.back().item > first)
        mWays.pop_back();
}

void UI_ListBox::UI_SizeChanged(RectT<float> const& bounds)
{
    UI_ControlView::UI_SizeChanged(bounds);
    KeepScrolledPlace_();
    if (!UI_AreAllParentsVisible()) {
        mIsLayoutDue = true;
        return;
    }
    LetPlaceItems_([&] { UpdateSize(bounds); });
    if (!mItems.empty() && mUpdatingSize == 0 && mPlacing == 0)
        LayOut_(); // since the items have another size, too
}

// Those that UpdateSize() has not placed lie where a subclass wants them.
void UI_ListBox::LetPlaceItems_(std::function<void()> const& place)
{
    {
        ScIncDec<int> const placing(&mPlacing);
        place();
    }
    if (!mIsLayoutDue && mUpdatingSize == 0 && mPlacedItems < mItems.size())
        TakePlaces_();
}

void UI_ListBox::PlaceBySubclass_(UI_ListBoxItem& item, RectT<float> const& frame)
{
    auto const keepAlive = HoldIfCounted(this);
    auto const getSize = [&] { return Turn_(GetPlacedFrame_(item).GetSize()); };
    TakePlaces_();
    PointT<float> const before = getSize();
    item.UI_SubView::UI_SetLocalRectF(frame);
    PointT<float> const now = getSize();
    if (now.y != before.y || (mWrap && now.x != before.x))
        mHasOtherSizes = true;
}

void UI_ListBox::TakePlaces_()
{
    if (IsStacked_() && mPlacedItems == mItems.size()) {
        for (Place_ i = 0; i < mItems.size(); ++i) // also those that nobody has seen yet
            FitInWidth_(mItems[i]);
    }
    if (!std::exchange(mHasOtherPlaces, true))
        SetStacked(*mScrollView, false);
    mPlacedItems = mItems.size();
    mWays.clear();
}

void UI_ListBox::UpdateSize(RectT<float> const& bounds)
{
    constexpr float kFrame = 2;

    if (!mScrollView)
        return;
    if (mUpdatingSize > 0) // someone answers what he hears of this layout
        return LayOutLater_(mItems.size());
    auto const keepAlive = HoldIfCounted(this);
    ScIncDec<int> const updating(&mUpdatingSize);
    if (std::exchange(mHasOtherPlaces, false)) {
        SetStacked(*mScrollView, true);
        ForgetPlaces_(0);
    }
    UI_ScrollView& view = *mScrollView;
    view.UI_SetLocalRectF({bounds.Left() + kFrame, bounds.Top() + kFrame,
        std::max(bounds.Width() - 2 * kFrame, 0.f), std::max(bounds.Height() - 2 * kFrame, 0.f)});

    // Where the items bring or remove a scroll bar, they get a second chance to fit.
    mScrolledPlace.LayOut(
        view, [this] { return mKnown->FindFirst(); },
        [&] {
            if (mWrap && HasNeedlessScrollBar_()) {
                view.SetContentRectF({});
                view.Update();
            }
            PointT<float> room;
            int passes = 0;
            do {
                room = view.GetViewableRectF().GetSize();
                view.SetContentRectF({{0, 0}, PlaceItems_()});
                view.Update();
            } while (++passes < 2 && room != view.GetViewableRectF().GetSize());
        });
    float const bottom = view.GetViewedContentRectF().Bottom();
    for (Place_ i = FindFirstInView_(); i < mItems.size() && GetOrigin_(i).y < bottom; ++i)
        FitInWidth_(mItems[i]);
}

// The bar takes some of the room in which lines are broken, so it would stay for its own sake.
bool UI_ListBox::HasNeedlessScrollBar_()
{
    PointT<float> const whole = Turn_(mScrollView->UI_GetLocalRectF(false).GetSize());
    if (whole == Turn_(mScrollView->GetViewableRectF().GetSize()))
        return false;
    PointT<float> const room = std::exchange(mRoom, whole);
    Way_ way;
    while (way.item < mItems.size() && way.lineEnd <= whole.x)
        way.GoBehind(GetNextFrame_(way, *mItems[way.item]));
    mRoom = room;
    return way.lineEnd <= whole.x;
}

PointT<float> UI_ListBox::PlaceItems_()
{
    PointT<float> const viewed = Turn_(mScrollView->GetViewableRectF().GetSize());
    PointT<float> const room(std::max(viewed.x, kSmallestRoom), std::max(viewed.y, kSmallestRoom));
    if (std::exchange(mRoom, room) != room && !IsStacked_())
        mPlacedItems = 0;

    // Who hears of the new place may take items out, or give this one another height.
    Way_ way = GetWayBehind_(std::exchange(mPlacedItems, mItems.size()));
    mWays.clear();
    while (way.item < mItems.size()) {
        auto const item = mItems[way.item];
        RectT<float> frame = GetNextFrame_(way, *item);
        MoveItem_(item, Turn_(frame));
        way.GoBehind(frame.SetHeight(Turn_(GetPlacedFrame_(*item)).Height()));
    }
    if (!mWrap)
        return Turn_(PointT(kSmallestRoom, way.next.y));
    return Turn_(PointT(way.lineEnd, way.next.x > 0 ? room.y : way.next.y));
}

void UI_ListBox::Way_::GoBehind(RectT<float> const& frame)
{
    ++item;
    next = {frame.Left(), frame.Bottom()};
    lineEnd = std::max(lineEnd, frame.Right());
}

UI_ListBox::Way_ UI_ListBox::GetWayBehind_(Place_ count) const
{
    Way_ way;
    if (count == 0)
        return way;
    auto const getFrame = [this](Place_ i) { return Turn_(GetPlacedFrame_(*mItems[i])); };
    float const left = getFrame(count - 1).Left();
    for (Place_ i = count; mWrap && i > 0 && getFrame(i - 1).Left() == left; --i)
        way.lineEnd = std::max(way.lineEnd, getFrame(i - 1).Right());
    way.GoBehind(getFrame(count - 1));
    way.item = count;
    return way;
}

RectT<float> UI_ListBox::GetNextFrame_(Way_ const& way, UI_ListBoxItem const& item) const
{
    RectT<float> const frame = Turn_(GetPlacedFrame_(item));
    if (!mWrap)
        return {frame.Left(), way.next.y, mRoom.x, frame.Height()};
    bool const beginsLine = way.next.y + frame.Height() > mRoom.y;
    return {beginsLine ? PointT<float>(way.lineEnd, 0) : way.next, frame.GetSize()};
}

// For who asks before the layout. Nobody hears of it, and owners go on from item to item.
RectT<float> UI_ListBox::GetFrameToBe_(UI_ListBoxItem const& item) const
{
    RectT<float> frame = GetPlacedFrame_(item);
    if (mUpdatingSize > 0 || mHasOtherPlaces)
        return frame;
    Place_ const place =
        mPlacedItems < mItems.size() ? Find_(const_cast<UI_ListBoxItem*>(&item)) : kNoPlace_;
    if (place == kNoPlace_ || place < mPlacedItems)
        return IsStacked_() ? frame.SetWidth(mRoom.x) : frame;
    if (mWays.empty())
        mWays.push_back(GetWayBehind_(mPlacedItems));
    while (mWays.back().item < place) {
        Way_ way = mWays.back();
        way.GoBehind(GetNextFrame_(way, *mItems[way.item]));
        mWays.push_back(way);
    }
    return Turn_(GetNextFrame_(mWays[place - mPlacedItems], item));
}

bool UI_ListBox::HasPlaced_(UI_ListBoxItem const& item) const
{
    return !mIsLayoutDue && IsAsWideAsList_(item);
}

// In other lists each has a width of its own.
bool UI_ListBox::IsAsWideAsList_(UI_ListBoxItem const& item) const
{
    return !IsStacked_() || GetPlacedFrame_(item).Width() == mRoom.x;
}

void UI_ListBox::FitInWidth_(ItemP item)
{
    if (IsAsWideAsList_(*item))
        return;
    auto const keepAlive = HoldIfCounted(this);
    float const height = GetFrame_(item).Height();
    MoveItem_(item, GetPlacedFrame_(*item).SetWidth(mRoom.x));
    if (GetFrame_(item).Height() != height)
        LayOutLater_(Find_(item));
}

UI_ListBox::Place_ UI_ListBox::FindFirstInView_() const
{
    RectT<float> const view = mScrollView->GetViewedContentRectF();
    auto const behind = std::partition_point(mItems.begin(), mItems.end(), [&](ItemP const& item) {
        PointT<float> const origin = GetFrame_(item).GetOrigin(); // one may have grown
        return mHorizontal == mWrap ? origin.y <= view.Top() : origin.x <= view.Left();
    });
    return static_cast<Place_>(std::max<std::ptrdiff_t>(behind - mItems.begin() - 1, 0));
}

RectT<float> UI_ListBox::GetMaxSize() const
{
    PointT<float> size(4, 4);
    for (auto const& item : mItems) {
        PointT<float> const itemSize = Turn_(item->UI_GetLocalRectF(true).GetSize());
        size = {std::max(size.x, itemSize.x), size.y + itemSize.y};
    }
    return {{0, 0}, Turn_(size)};
}

PointT<float> UI_ListBox::UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const
{
    constexpr float kFrame = 8;

    PointT<float> size(0, std::max(mRowHeight * static_cast<float>(mItems.size()), kSmallestRoom));
    for (auto const& item : mItems)
        size.x = std::max(size.x, item->UI_GetRecommendedSize(drawbot).x);
    return size += kFrame;
}

} // namespace zylui::controls
