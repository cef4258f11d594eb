#include "zylui/lists/UI_ListBox.h"

#include "KnownItems.h"
#include "Presses.h"
#include "containers/StackedRowsView.h"
#include "ui/RowInUse.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylui/controls/UI_Divider.h"
#include "zylui/drawbot/FontP.h"
#include "zylui/drawbot/PathP.h"
#include "zylui/drawbot/SurfaceP.h"
#include "zylui/lists/DrawListBox.h"
#include "zylui/sliders/UI_ScrollBar.h"

#include <cmath>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;
using zylcore::utility::ScIncDec;

namespace {

constexpr float kSmallestRoom = 10; // for items in a list that is too small
constexpr float kTextItemWidth = 200;
constexpr ULong32 kEnd = 0xFFFFFFFF;

} // namespace

UI_ListBox::UI_ListBox(bool horizontal, bool showCheckbox, bool trackHighlight, bool wrap)
    : mHorizontal(horizontal)
    , mShowCheckbox(showCheckbox)
    , mTrackHighlight(trackHighlight)
    , mWrap(wrap)
    , mKnown(std::make_unique<KnownItems>(*this))
{
    UI_SetNodeID("UI_ListBox");
    SetWantsKeyboardFocus(true);

    mRequestSelectionChange =
        mHeard.Add([this](ItemP item, Flags<unsigned char> modifiers, bool select) {
            ItemRequestsSelectionChange(item, modifiers, select);
        });
    mRequestHighlightChange = mHeard.Add(
        [this](ItemP item, bool highlight) { ItemRequestsHighlightChange(item, highlight); });
    mSizeChangeNotify =
        mHeard.Add([this](ItemP const& item, RectT<float> const&) { ItemSizeChanged(item); });
    mHandledMouseEventNotify =
        mHeard.Add([this](ui::MouseEvent const& event) { HandledMouseEventChanged(event); });
}

UI_ListBox::~UI_ListBox()
{
    for (auto const& item : mItems)
        item->mList = nullptr;
}

void UI_ListBox::Init()
{
    drawbot::FontP const font(GetMeasuringSupplier(), GetThemeFontName(0).c_str(),
        /*styleName=*/nullptr, GetThemeFontSize(DefaultTextSizeId()));
    mRowHeight = std::trunc(font->GetAscent() + font->GetDescent() + 1) + 1;

    if (mScrollView)
        ChildRequestRemove(mScrollView);
    // Only one direction scrolls. The items take all the room in the other one, or wrap in it.
    mScrollView =
        new UI_ScrollView(Flags<ULong32>(mHorizontal == mWrap ? kScrollViewNoHorizontalScrollBar
                                                              : kScrollViewNoVerticalScrollBar),
            IsStacked() ? new StackedRowsView : new ui::UI_SubView);
    mScrollView->NotifyWhenChangedInteractively(mHeard.Add([this] { HighlightUnderMouse(); }));
    for (auto const& item : mItems)
        mScrollView->GetContentView()->ChildPushBack(item);
    ForgetPlaces(0);
    UpdateSliderSnapRowsOnThumbScrollValue(mSnapRowsOnThumbScroll);
    UpdateSliderRowHeight(mRowHeight);
    mScrollView->UI_Show(true);
    ChildPushBack(mScrollView);
    UpdateSize(UI_GetLocalRectF(false));
}

// Items

boost::intrusive_ptr<UI_ListBoxItem> UI_ListBox::CreateDivider()
{
    constexpr float kWidth = 1000; // more than most lists have

    boost::intrusive_ptr<UI_Divider> const line(new UI_Divider);
    line->UI_SetLocalRectF({0, 4, kWidth, 2});
    line->UI_Show(true);
    ItemP const item(new UI_ListBoxItem(/*hasCheckbox=*/false));
    item->ChildPushBack(line);
    item->UI_SetLocalRectF({0, 0, kWidth, 10});
    item->UI_Show(true);
    item->SetSelectable(false);
    return item;
}

boost::intrusive_ptr<UI_ListBoxItem> UI_ListBox::CreateItem(UTF16String const& text) const
{
    if (text.empty()) {
        auto const divider = CreateDivider();
        if (mWrap) // where a column is as wide as its widest item
            divider->UI_SetLocalRectF({0, 0, kTextItemWidth, 10});
        return divider;
    }
    ItemP const item(new UI_ListBoxItem(mShowCheckbox));
    item->UI_SetLocalRectF({0, 0, kTextItemWidth, mRowHeight});
    item->Init(text);
    return item;
}

std::pair<bool, unsigned long long> UI_ListBox::InsertItem(
    unsigned long long index, UTF16String const& text)
{
    return InsertItem(index, CreateItem(text));
}

std::pair<bool, unsigned long long> UI_ListBox::InsertItem(unsigned long long index, ItemP item)
{
    if (!mScrollView)
        return {false, index};
    auto const keepAlive = HoldIfCounted(this);
    auto const gap = mKnown->TakeGap();
    ItemP const shown = mItemToShow;
    Place const place =
        AddItems(index, {item}, [this](ItemP const& added) { InitializeItem(added); });
    if (place == gap.place) { // it stands for the last one there
        mItemToShow = shown;
        if (gap.wasSelected)
            mKnown->KnowSelected(place);
        PointAgain();
    }
    return {true, place};
}

std::pair<bool, unsigned long long> UI_ListBox::AppendItem(UTF16String const& text)
{
    return InsertItem(kEnd, text);
}

std::pair<bool, unsigned long long> UI_ListBox::AppendItem(ItemP item)
{
    return InsertItem(kEnd, item);
}

void UI_ListBox::InsertItemSet(ULong32 index, ItemSet const& items)
{
    if (!mScrollView || items.empty())
        return;
    auto const keepAlive = HoldIfCounted(this);
    ItemP const first = items.front();
    AddItems(index, items, [this](ItemP const& item) { InitializeItemNoInvalidate(item); });
    mItemToShow = first;
}

void UI_ListBox::AppendItemSet(ItemSet const& items)
{
    InsertItemSet(kEnd, items);
}

// Answers the place that they take.
UI_ListBox::Place UI_ListBox::AddItems(
    Place index, ItemSet items, std::function<void(ItemP const&)> const& initialize)
{
    for (auto const& item : items) { // which is in one list at a time
        if (UI_ListBox* const list = item->mList)
            list->RemoveItem(list->Find(item));
    }
    KeepScrolledPlace();
    Place const place = std::min(index, mItems.size());
    Renumber(place, items.size());
    for (std::size_t i = 0; i < items.size(); ++i)
        mItems.Insert(place + i, items[i]);
    LayOutLater(place);
    for (auto const& item : items)
        initialize(item);

    // New items come in as the last ones of the content, where one that just goes may still be.
    ui::UI_SubView& content = *mScrollView->GetContentView();
    if (ItemP const next = GetItem(place + items.size())) {
        std::size_t const first = content.ChildSize() - items.size();
        auto const before = static_cast<std::size_t>(next->UI_GetIndex());
        for (std::size_t i = 0; i < items.size(); ++i)
            content.ChildMove(first + i, before + i);
    }
    return place;
}

void UI_ListBox::RemoveItem(unsigned long long index)
{
    if (index >= mItems.size())
        return;
    auto const keepAlive = HoldIfCounted(this);
    if (mTelling > 0 && !mIsLayoutDue)
        CatchUp(); // people have just chosen what is to come into view
    KeepScrolledPlace();
    mKnown->TakeOut(index);
    // The selection comes first, since the focus of the item goes to the anchor.
    mSelectedItems.erase(index);
    Renumber(index + 1, Place(-1));
    ItemP const item = mItems.Take(index);
    LayOutLater(index); // before anybody hears of it
    item->mList = nullptr;
    if (mAnchor == mItems.size())
        --mAnchor; // keys go on at the new end
    item->SetSelected(false);
    if (mHighlightedItem == item)
        HighlightOnly(nullptr);
    if (mItemToShow == item)
        mItemToShow = nullptr;
    if (mItems.empty())
        PointAgain();
    mScrollView->GetContentView()->ChildRemove(item);
}

void UI_ListBox::ClearItems()
{
    auto const keepAlive = HoldIfCounted(this);
    if (mScrollView)
        CatchUp(); // people have just chosen what is to come into view
    KeepScrolledPlace();
    mKnown->TakeOutAll();
    do {
        for (Place const place : mSelectedItems)
            mItems[place]->SetSelected(false); // owners may put the items back
        mSelectedItems.clear();
        mAnchor = kNoPlace;
        HighlightOnly(nullptr);
        mItemToShow = nullptr;
        for (auto const& item : mItems)
            item->mList = nullptr;
        mItems.clear();
        LayOutLater(0); // people may be at the scroll bar, which the next items need, too
        if (mScrollView)
            mScrollView->GetContentView()->DeleteChildren();
    } while (!mItems.empty()); // filled by an owner who heard that an edit in one ended
    PointAgain();
}

void UI_ListBox::PointAgain()
{
    if (mKnown->WasPointedAt() && mHighlight == kUnderMouse && !UI_GetRootNode()->UI_IsHidden())
        mHighlight = kToFind;
}

// An item that people press, or where they have the keys

class UI_ListBox::PeoplesItem : public ui::RowsView::Row {
public:
    PeoplesItem(UI_ListBox& list, Place place)
        : mList(list)
        , mKnown(list.KnowWithNeighbours(place))
    {
    }

    bool IsThere() const override { return mList.Find(mKnown.item.Get()) != kNoPlace; }

    void FindAgain() override
    {
        Place const place = mList.Find(mKnown);
        if (place == kNoPlace)
            mKnown.ForgetNeighbours();
        else
            mKnown = mList.KnowWithNeighbours(place);
    }

    bool Has(ui::UI_Node const& part) const override
    {
        return mKnown.item && part.UI_IsChildOf(*mKnown.item.Get());
    }

    void HearTyped(UTF16String const& text) override { mKnown.typed = KnownPlace::GetMark(text); }

    PointT<float> GetOrigin() const override
    {
        mList.CatchUp(); // whoever hears of that may take it out
        auto const* const item = mKnown.item.Get();
        return item ? item->UI_LocalToGlobalF(PointT<float>()) : PointT<float>();
    }

    void BringIntoView() override
    {
        mList.mScrollView->ScrollIntoView(GetFrame(mKnown.item.Get()), /*updateNow=*/false);
    }

private:
    UI_ListBox& mList;
    KnownItem mKnown;
};

std::unique_ptr<ui::RowsView::Row> UI_ListBox::KnowRow(PointT<float> const& point)
{
    Place const place = Find(FindAt(UI_LocalToGlobalF(point)));
    return place == kNoPlace ? nullptr : std::make_unique<PeoplesItem>(*this, place);
}

void UI_ListBox::KeepScrolledPlace()
{
    if (!mScrollView || mItems.empty())
        return;
    if (UI_GetRootNode()->UI_IsHidden()) // that of a popup begins at its choice when it opens again
        return mScrolledPlace.Forget();
    mScrolledPlace.Keep(*mScrollView, [this] { return mKnown->See(); });
}

void UI_ListBox::GoOn()
{
    CatchUp();
    ui::RowInUse::FindAllAgain(*this);
    if (mItems.empty() || !mScrolledPlace.Leave(*mScrollView))
        return;
    mAnchor = mKnown->FindAnchor();
    *mKnown = KnownItems(*this);
}

void UI_ListBox::Renumber(Place first, Place distance)
{
    auto const behind = mSelectedItems.lower_bound(first);
    std::vector<unsigned long long> const places(behind, mSelectedItems.end());
    mSelectedItems.erase(behind, mSelectedItems.end());
    for (unsigned long long const place : places)
        mSelectedItems.insert(mSelectedItems.end(), place + distance);
    if (mAnchor != kNoPlace && mAnchor >= first)
        mAnchor += distance;
}

boost::intrusive_ptr<UI_ListBoxItem> UI_ListBox::GetItem(unsigned long long index) const
{
    return index < mItems.size() ? mItems[index] : nullptr;
}

UI_ListBox::Place UI_ListBox::Find(ItemP const& item) const
{
    if (!item || !item->UI_GetParentNode()) // owners may keep those that went
        return kNoPlace;
    // Most items lie in the content view as they do here.
    auto const place = static_cast<Place>(item->UI_GetIndex());
    if (place < mItems.size() && mItems[place] == item)
        return place;
    auto const found = std::find(mItems.begin(), mItems.end(), item);
    return found == mItems.end() ? kNoPlace : static_cast<Place>(found - mItems.begin());
}

void UI_ListBox::InitializeItemNoInvalidate(ItemP const& item)
{
    item->mList = this;
    item->SetRequestSelectionChangeNotify(mRequestSelectionChange);
    if (mTrackHighlight)
        item->SetRequestHighlightChangeNotify(mRequestHighlightChange);
    item->SetSizeChangeNotify(mSizeChangeNotify);
    item->SetHandledMouseEventNotify(mHandledMouseEventNotify);
    item->SetSelectionColor(mSelectionColor);
    item->SetHighlightColor(mHighlightColor);
    item->UI_Show(true);
    mScrollView->GetContentView()->ChildPushBack(item);
    if (item->IsSelected())
        ItemWasSelected(item.get());
}

void UI_ListBox::InitializeItem(ItemP item)
{
    InitializeItemNoInvalidate(item);
    mItemToShow = item;
}

// Options

void UI_ListBox::SetSelectionColor(ui::UI_Color id)
{
    mSelectionColor = id;
    for (auto const& item : mItems)
        item->SetSelectionColor(id);
    if (mScrollView)
        mScrollView->UI_InvalidateAll();
}

void UI_ListBox::SetHighlightColor(ui::UI_Color id)
{
    mHighlightColor = id;
    for (auto const& item : mItems)
        item->SetHighlightColor(id);
    if (mScrollView)
        mScrollView->UI_InvalidateAll();
}

void UI_ListBox::SetSnapRowsOnThumbScroll(bool snap)
{
    mSnapRowsOnThumbScroll = snap;
    UpdateSliderSnapRowsOnThumbScrollValue(snap);
}

void UI_ListBox::GetScrollBar(boost::intrusive_ptr<UI_ScrollBar>& bar) const
{
    if (mScrollView)
        bar = mHorizontal == mWrap ? mScrollView->GetScrollBarY() : mScrollView->GetScrollBarX();
}

void UI_ListBox::UpdateSliderRowHeight(float height)
{
    boost::intrusive_ptr<UI_ScrollBar> bar;
    GetScrollBar(bar);
    if (bar)
        bar->SetLineSize(height);
}

void UI_ListBox::UpdateSliderSnapRowsOnThumbScrollValue(bool snap)
{
    boost::intrusive_ptr<UI_ScrollBar> bar;
    GetScrollBar(bar);
    if (bar)
        bar->SetSnapLinesOnThumbScroll(snap);
}

// Layout

// All items hear of each change of the content's size and place. So while items come, go or are
// selected one by one, and while the list is hidden, that waits until someone looks.
void UI_ListBox::CatchUp() const
{
    if ((!mIsLayoutDue && !mItemToShow && mHighlight != kToFind) || mUpdatingSize > 0)
        return; // a layout would not begin again
    auto const keepAlive = HoldIfCounted(this);
    auto& self = const_cast<UI_ListBox&>(*this);
    if (std::exchange(self.mIsLayoutDue, false))
        self.LayoutItems();
    auto const item = std::exchange(self.mItemToShow, nullptr);
    Place const place = Find(item);
    if (place != kNoPlace && mKnown->IsToShow(place)) {
        mScrollView->ScrollIntoView(item->UI_GetLocalRectF(true), /*updateNow=*/false);
        if (mIsLayoutDue) // those that came into view have grown, and may have pushed it out of it
            self.mItemToShow = item;
        if (mHighlightedItem && mHighlight != kGiven)
            self.mHighlight = kToFind;
    }
    if (!mItems.empty() && mHighlight == kToFind)
        self.HighlightOnly(FindUnderMouse());
}

boost::intrusive_ptr<UI_ScrollView> UI_ListBox::GetScrollView() const
{
    CatchUp();
    return mScrollView;
}

bool UI_ListBox::UI_HitTest(PointT<float> const& point) const
{
    CatchUp();
    return UI_ControlView::UI_HitTest(point);
}

void UI_ListBox::SetRowHeight(float height)
{
    if (height == mRowHeight)
        return;
    auto const keepAlive = HoldIfCounted(this);
    KeepScrolledPlace();
    mRowHeight = height;
    for (Place i = 0; i < mItems.size(); ++i) {
        auto const item = mItems[i];
        MoveItem(item, GetPlacedFrame(*item).SetHeight(height));
    }
    UpdateSliderRowHeight(height);
    ForgetPlaces(0);
    LayoutItems();
}

void UI_ListBox::ItemSizeChanged(ItemP const& item)
{
    if (item && item == mMovingItem)
        return;
    if (mUpdatingSize == 0)
        KeepScrolledPlace();
    LayOutLater(item ? Find(item) : 0);
}

// One that fails keeps no others from their places.
void UI_ListBox::MoveItem(ItemP const& item, RectT<float> const& frame)
{
    ScIncDec<int> const updating(&mUpdatingSize);
    mMovingItem = item;
    zylcore::config::ErrorManager::Get().Run([&] { item->UI_SetLocalRectF(frame); });
    mMovingItem = nullptr;
}

void UI_ListBox::LayOutLater(Place first)
{
    ForgetPlaces(first);
    if (!std::exchange(mIsLayoutDue, true))
        UI_InvalidateAll();
}

void UI_ListBox::ForgetPlaces(Place first)
{
    mPlacedItems = std::min(mPlacedItems, first);
    while (!mWays.empty() && mWays.back().item > first)
        mWays.pop_back();
}

void UI_ListBox::UI_SizeChanged(RectT<float> const& bounds)
{
    UI_ControlView::UI_SizeChanged(bounds);
    KeepScrolledPlace();
    if (UI_AreAllParentsVisible())
        UpdateSize(bounds);
    else
        mIsLayoutDue = true;
}

void UI_ListBox::UpdateSize(RectT<float> const& bounds)
{
    constexpr float kFrame = 2;

    if (!mScrollView)
        return;
    if (mUpdatingSize > 0) // someone answers what he hears of this layout
        return LayOutLater(mItems.size());
    auto const keepAlive = HoldIfCounted(this);
    ScIncDec<int> const updating(&mUpdatingSize);
    UI_ScrollView& view = *mScrollView;
    view.UI_SetLocalRectF({bounds.Left() + kFrame, bounds.Top() + kFrame,
        std::max(bounds.Width() - 2 * kFrame, 0.f), std::max(bounds.Height() - 2 * kFrame, 0.f)});

    // Where the items bring or remove a scroll bar, they get a second chance to fit.
    mScrolledPlace.LayOut(
        view, [this] { return mKnown->FindFirst(); },
        [&] {
            if (mWrap && HasNeedlessScrollBar()) {
                view.SetContentRectF({});
                view.Update();
            }
            PointT<float> room;
            int passes = 0;
            do {
                room = view.GetViewableRectF().GetSize();
                view.SetContentRectF({{0, 0}, PlaceItems()});
                view.Update();
            } while (++passes < 2 && room != view.GetViewableRectF().GetSize());
        });
    float const bottom = view.GetViewedContentRectF().Bottom();
    for (Place i = FindFirstInView(); i < mItems.size() && GetOrigin(i).y < bottom; ++i)
        FitInWidth(mItems[i]);
}

// The bar takes some of the room in which lines are broken, so it would stay for its own sake.
bool UI_ListBox::HasNeedlessScrollBar()
{
    PointT<float> const whole = Turn(mScrollView->UI_GetLocalRectF(false).GetSize());
    if (whole == Turn(mScrollView->GetViewableRectF().GetSize()))
        return false;
    PointT<float> const room = std::exchange(mRoom, whole);
    Way way;
    while (way.item < mItems.size() && way.lineEnd <= whole.x)
        way.GoBehind(GetNextFrame(way, *mItems[way.item]));
    mRoom = room;
    return way.lineEnd <= whole.x;
}

PointT<float> UI_ListBox::PlaceItems()
{
    PointT<float> const viewed = Turn(mScrollView->GetViewableRectF().GetSize());
    PointT<float> const room(std::max(viewed.x, kSmallestRoom), std::max(viewed.y, kSmallestRoom));
    if (std::exchange(mRoom, room) != room && !IsStacked())
        mPlacedItems = 0;

    // Who hears of the new place may take items out, or give this one another height.
    Way way = GetWayBehind(std::exchange(mPlacedItems, mItems.size()));
    mWays.clear();
    while (way.item < mItems.size()) {
        auto const item = mItems[way.item];
        RectT<float> frame = GetNextFrame(way, *item);
        MoveItem(item, Turn(frame));
        way.GoBehind(frame.SetHeight(Turn(GetPlacedFrame(*item)).Height()));
    }
    if (!mWrap)
        return Turn(PointT(kSmallestRoom, way.next.y));
    return Turn(PointT(way.lineEnd, way.next.x > 0 ? room.y : way.next.y));
}

void UI_ListBox::Way::GoBehind(RectT<float> const& frame)
{
    ++item;
    next = {frame.Left(), frame.Bottom()};
    lineEnd = std::max(lineEnd, frame.Right());
}

UI_ListBox::Way UI_ListBox::GetWayBehind(Place count) const
{
    Way way;
    if (count == 0)
        return way;
    auto const getFrame = [this](Place i) { return Turn(GetPlacedFrame(*mItems[i])); };
    float const left = getFrame(count - 1).Left();
    for (Place i = count; mWrap && i > 0 && getFrame(i - 1).Left() == left; --i)
        way.lineEnd = std::max(way.lineEnd, getFrame(i - 1).Right());
    way.GoBehind(getFrame(count - 1));
    way.item = count;
    return way;
}

RectT<float> UI_ListBox::GetNextFrame(Way const& way, UI_ListBoxItem const& item) const
{
    RectT<float> const frame = Turn(GetPlacedFrame(item));
    if (!mWrap)
        return {frame.Left(), way.next.y, mRoom.x, frame.Height()};
    bool const beginsLine = way.next.y + frame.Height() > mRoom.y;
    return {beginsLine ? PointT<float>(way.lineEnd, 0) : way.next, frame.GetSize()};
}

// For who asks before the layout. Nobody hears of it, and owners go on from item to item.
RectT<float> UI_ListBox::GetFrameToBe(UI_ListBoxItem const& item) const
{
    RectT<float> frame = GetPlacedFrame(item);
    if (mUpdatingSize > 0)
        return frame;
    Place const place =
        mPlacedItems < mItems.size() ? Find(const_cast<UI_ListBoxItem*>(&item)) : kNoPlace;
    if (place == kNoPlace || place < mPlacedItems)
        return IsStacked() ? frame.SetWidth(mRoom.x) : frame;
    if (mWays.empty())
        mWays.push_back(GetWayBehind(mPlacedItems));
    while (mWays.back().item < place) {
        Way way = mWays.back();
        way.GoBehind(GetNextFrame(way, *mItems[way.item]));
        mWays.push_back(way);
    }
    return Turn(GetNextFrame(mWays[place - mPlacedItems], item));
}

bool UI_ListBox::HasPlaced(UI_ListBoxItem const& item) const
{
    return !mIsLayoutDue && IsAsWideAsList(item);
}

// In other lists each has a width of its own.
bool UI_ListBox::IsAsWideAsList(UI_ListBoxItem const& item) const
{
    return !IsStacked() || GetPlacedFrame(item).Width() == mRoom.x;
}

void UI_ListBox::FitInWidth(ItemP item)
{
    if (IsAsWideAsList(*item))
        return;
    auto const keepAlive = HoldIfCounted(this);
    float const height = GetFrame(item).Height();
    MoveItem(item, GetPlacedFrame(*item).SetWidth(mRoom.x));
    if (GetFrame(item).Height() != height)
        LayOutLater(Find(item));
}

UI_ListBox::Place UI_ListBox::FindFirstInView() const
{
    RectT<float> const view = mScrollView->GetViewedContentRectF();
    auto const behind = std::partition_point(mItems.begin(), mItems.end(), [&](ItemP const& item) {
        PointT<float> const origin = GetFrame(item).GetOrigin(); // one may have grown
        return mHorizontal == mWrap ? origin.y <= view.Top() : origin.x <= view.Left();
    });
    return static_cast<Place>(std::max<std::ptrdiff_t>(behind - mItems.begin() - 1, 0));
}

RectT<float> UI_ListBox::GetMaxSize() const
{
    PointT<float> size(4, 4);
    for (auto const& item : mItems) {
        PointT<float> const itemSize = Turn(item->UI_GetLocalRectF(true).GetSize());
        size = {std::max(size.x, itemSize.x), size.y + itemSize.y};
    }
    return {{0, 0}, Turn(size)};
}

PointT<float> UI_ListBox::UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const
{
    constexpr float kFrame = 8;

    PointT<float> size(0, std::max(mRowHeight * static_cast<float>(mItems.size()), kSmallestRoom));
    for (auto const& item : mItems)
        size.x = std::max(size.x, item->UI_GetRecommendedSize(drawbot).x);
    return size += kFrame;
}

// Drawing

void UI_ListBox::UI_Draw(drawbot::Drawbot* drawbot) const
{
    auto& self = const_cast<UI_ListBox&>(*this);
    if (mIsLayoutDue)
        LayOutWhilePainting([&] { self.GoOn(); });
    else
        self.GoOn();
    drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
    boost::intrusive_ptr<ui::Theme> const theme = UI_GetCurrentTheme();
    DrawBackground(drawbot, theme);
    {
        drawbot::ScSaveSurfaceState const clipped(drawbot->GetSurface());
        UI_ClipToSelf(drawbot);
        UI_Node::UI_Draw(drawbot);
    }
    DrawFrame(drawbot, theme);
}

void UI_ListBox::DrawBackground(
    drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme) const
{
    DrawListBoxBackground(drawbot, theme, UI_GetLocalRectF(false));
}

void UI_ListBox::DrawFrame(drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme) const
{
    DrawListBoxFrame(drawbot, theme, UI_GetLocalRectF(false),
        mIndicateFocus && UI_HasKeyboardFocus(false), mDisplayBorder);
}

// Accessibility

bool UI_ListBox::Acc_GetChildCount(ULong32& count) const
{
    count = static_cast<ULong32>(mItems.size());
    return true;
}

bool UI_ListBox::Acc_GetChildFromIndex(ULong32 index, accessibility::AccessibleObject** child)
{
    CatchUp(); // readers go on to ask where it shows
    *child = GetItem(index).get();
    return *child != nullptr;
}

bool UI_ListBox::Acc_GetRole(accessibility::Role& role) const
{
    role = accessibility::kRoleList;
    return true;
}

bool UI_ListBox::Acc_GetState(Flags<ULong32>& state) const
{
    state.Set(accessibility::kAccStateMultiSelectable, GetSupportMultipleSelections());
    return UI_ControlView::Acc_GetState(state);
}

} // namespace zylui::controls
