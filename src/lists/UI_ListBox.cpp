#include "zylui/lists/UI_ListBox.h"

#include "KnownItems.h"
#include "containers/StackedRowsView.h"
#include "ui/RowInUse.h"
#include "zylui/controls/UI_Divider.h"
#include "zylui/drawbot/FontP.h"
#include "zylui/drawbot/PathP.h"
#include "zylui/drawbot/SurfaceP.h"
#include "zylui/lists/DrawListBox.h"
#include "zylui/sliders/UI_ScrollBar.h"

#include <cmath>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

namespace {

constexpr float kTextItemWidth = 200;
constexpr ULong32 kEnd = 0xFFFFFFFF;

} // namespace

UI_ListBox::UI_ListBox(bool horizontal, bool showCheckbox, bool trackHighlight, bool wrap)
    : mHorizontal(horizontal)
    , mShowCheckbox(showCheckbox)
    , mTrackHighlight(trackHighlight)
    , mWrap(wrap)
    , mKnown(std::make_unique<KnownItems_>(*this))
{
    UI_SetNodeID("UI_ListBox");
    SetWantsKeyboardFocus(true);

    mRequestSelectionChange =
        mHeard.Add([this](ItemP item, Flags<unsigned char> modifiers, bool select) {
            if (item->IsSelectable()) // owners may ask to hear of a press on the others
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
    drawbot::FontP const font(GetMeasuringSupplier_(), GetThemeFontName(0).c_str(),
        /*styleName=*/nullptr, GetThemeFontSize(DefaultTextSizeId()));
    mRowHeight = std::trunc(font->GetAscent() + font->GetDescent() + 1) + 1;

    if (mScrollView)
        ChildRequestRemove(mScrollView);
    mHasOtherPlaces = false; // in the next view
    // Only one direction scrolls. The items take all the room in the other one, or wrap in it.
    mScrollView =
        new UI_ScrollView(Flags<ULong32>(mHorizontal == mWrap ? kScrollViewNoHorizontalScrollBar
                                                              : kScrollViewNoVerticalScrollBar),
            IsStacked_() ? new StackedRowsView : new ui::UI_SubView);
    mScrollView->NotifyWhenChangedInteractively(mHeard.Add([this] { HighlightUnderMouse_(); }));
    for (auto const& item : mItems)
        mScrollView->GetContentView()->ChildPushBack(item);
    ForgetPlaces_(0);
    UpdateSliderSnapRowsOnThumbScrollValue(mSnapRowsOnThumbScroll);
    UpdateSliderRowHeight(mRowHeight);
    mScrollView->UI_Show(true);
    ChildPushBack(mScrollView);
    LetPlaceItems_([this] { UpdateSize(UI_GetLocalRectF(false)); });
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
    Place_ const place =
        AddItems_(index, {item}, [this](ItemP const& added) { InitializeItem(added); });
    if (place == gap.place) { // it stands for the last one there
        mItemToShow = shown;
        if (gap.wasSelected)
            mKnown->KnowSelected(place);
        PointAgain_();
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
    AddItems_(index, items, [this](ItemP const& item) { InitializeItemNoInvalidate(item); });
    mItemToShow = first;
}

void UI_ListBox::AppendItemSet(ItemSet const& items)
{
    InsertItemSet(kEnd, items);
}

// Answers the place that they take.
UI_ListBox::Place_ UI_ListBox::AddItems_(
    Place_ index, ItemSet items, std::function<void(ItemP const&)> const& initialize)
{
    for (auto const& item : items) { // which is in one list at a time
        if (UI_ListBox* const list = item->mList)
            list->RemoveItem(list->Find_(item));
    }
    KeepScrolledPlace_();
    Place_ const place = std::min(index, mItems.size());
    Renumber_(place, items.size());
    for (std::size_t i = 0; i < items.size(); ++i) {
        items[i]->mList = this;
        mItems.Insert(place + i, items[i]);
    }
    LayOutLater_(place);
    for (auto const& item : items)
        initialize(item);

    // New items come in as the last ones of the content, where one that just goes may still be.
    // Subclasses may put them elsewhere.
    ui::UI_SubView& content = *mScrollView->GetContentView();
    ItemP const next = GetItem(place + items.size());
    std::size_t const first = content.ChildSize() - items.size();
    if (next && next->UI_GetParentNode() == &content && first < content.ChildSize()
        && content.ChildGet(first) == items.front()) {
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
        CatchUp_(); // people have just chosen what is to come into view
    KeepScrolledPlace_();
    mKnown->TakeOut(index);
    // The selection comes first, since the focus of the item goes to the anchor.
    mSelectedItems.erase(index);
    Renumber_(index + 1, Place_(-1));
    ItemP const item = mItems.Take(index);
    LayOutLater_(index); // before anybody hears of it
    item->mList = nullptr;
    if (mAnchor == mItems.size())
        --mAnchor; // keys go on at the new end
    item->LetGo_(); // owners may put it back
    if (mHighlightedItem == item)
        HighlightOnly_(nullptr);
    if (mItemToShow == item)
        mItemToShow = nullptr;
    PointAgain_();
    if (ui::UI_Container* const parent = item->UI_GetParentContainer())
        parent->ChildRemove(item);
}

void UI_ListBox::ClearItems()
{
    auto const keepAlive = HoldIfCounted(this);
    if (mScrollView)
        CatchUp_(); // people have just chosen what is to come into view
    KeepScrolledPlace_();
    mKnown->TakeOutAll();
    do {
        HighlightOnly_(nullptr);
        ItemSet selected;
        for (Place_ const place : std::exchange(mSelectedItems, {}))
            selected.push_back(mItems[place]);
        mAnchor = kNoPlace_;
        mItemToShow = nullptr;
        ui::UI_SubView* const content = mScrollView ? mScrollView->GetContentView() : nullptr;
        ItemSet elsewhere; // since a subclass has put them there
        for (auto const& item : mItems) {
            item->mList = nullptr;
            if (item->UI_GetParentNode() != content)
                elsewhere.push_back(item);
        }
        mItems.clear();
        LayOutLater_(0); // people may be at the scroll bar, which the next items need, too
        for (auto const& item : selected)
            item->LetGo_(); // owners may put the items back
        if (content)
            content->DeleteChildren();
        for (auto const& item : elsewhere) {
            if (ui::UI_Container* const parent = item->UI_GetParentContainer())
                parent->ChildRemove(item);
        }
    } while (!mItems.empty()); // filled by an owner who heard that an edit in one ended
    PointAgain_();
}

void UI_ListBox::PointAgain_()
{
    if (mKnown->WasPointedAt() && mHighlight == kUnderMouse_ && !UI_GetRootNode()->UI_IsHidden())
        mHighlight = kToFind_;
}

// An item that people press, or where they have the keys

class UI_ListBox::PeoplesItem_ : public ui::UI_RowsView::Row_ {
public:
    PeoplesItem_(UI_ListBox& list, Place_ place)
        : mList(list)
        , mKnown(list.KnowWithNeighbours_(place))
    {
    }

    bool IsThere() const override { return mList.Find_(mKnown.item.Get()) != kNoPlace_; }

    void FindAgain() override
    {
        Place_ const place = mList.Find_(mKnown);
        auto const getText = [this](Place_ each) { return mList.GetTextMark_(each); };
        if (place == kNoPlace_)
            mKnown.ForgetNeighbours();
        else if (!IsThere() || !mKnown.IsUnchanged(place, mList.mItems.size(), getText))
            mKnown = mList.KnowWithNeighbours_(place);
    }

    bool Has(ui::UI_Node const& part) const override
    {
        return mKnown.item && part.UI_IsChildOf(*mKnown.item.Get());
    }

    void HearTyped(UTF16String const& text) override { mKnown.typed = KnownPlace::GetMark(text); }

    PointT<float> GetOrigin() const override
    {
        mList.CatchUp_(); // whoever hears of that may take it out
        auto const* const item = mKnown.item.Get();
        return item ? item->UI_LocalToGlobalF(PointT<float>()) : PointT<float>();
    }

    void BringIntoView() override
    {
        if (ItemP const item = mKnown.item.Get())
            mList.mScrollView->ScrollIntoView(GetFrame_(item), /*updateNow=*/false);
    }

private:
    UI_ListBox& mList;
    KnownItem_ mKnown;
};

std::unique_ptr<ui::UI_RowsView::Row_> UI_ListBox::KnowRow_(PointT<float> const& point)
{
    Place_ const place = Find_(FindAt_(UI_LocalToGlobalF(point)));
    return place == kNoPlace_ ? nullptr : std::make_unique<PeoplesItem_>(*this, place);
}

void UI_ListBox::KeepScrolledPlace_()
{
    if (!mScrollView || mItems.empty())
        return;
    if (UI_GetRootNode()->UI_IsHidden()) // that of a popup begins at its choice when it opens again
        return mScrolledPlace.Forget();
    mScrolledPlace.Keep(*mScrollView, [this] { return mKnown->See(); });
}

void UI_ListBox::GoOn_()
{
    CatchUp_();
    ui::RowInUse::FindAllAgain(*this);
    if (mItems.empty() || !mScrolledPlace.Leave(*mScrollView))
        return;
    mAnchor = mKnown->FindAnchor();
    *mKnown = KnownItems_(*this);
}

void UI_ListBox::Renumber_(Place_ first, Place_ distance)
{
    mKnown->Renumber();
    auto const behind = mSelectedItems.lower_bound(first);
    std::vector<unsigned long long> const places(behind, mSelectedItems.end());
    mSelectedItems.erase(behind, mSelectedItems.end());
    for (unsigned long long const place : places)
        mSelectedItems.insert(mSelectedItems.end(), place + distance);
    if (mAnchor != kNoPlace_ && mAnchor >= first)
        mAnchor += distance;
}

boost::intrusive_ptr<UI_ListBoxItem> UI_ListBox::GetItem(unsigned long long index) const
{
    return index < mItems.size() ? mItems[index] : nullptr;
}

UI_ListBox::Place_ UI_ListBox::Find_(ItemP const& item) const
{
    if (!item || !item->UI_GetParentNode()) // owners may keep those that went
        return kNoPlace_;
    // Most items lie in the content view as they do here.
    auto const place = static_cast<Place_>(item->UI_GetIndex());
    if (place < mItems.size() && mItems[place] == item)
        return place;
    auto const found = std::find(mItems.begin(), mItems.end(), item);
    return found == mItems.end() ? kNoPlace_ : static_cast<Place_>(found - mItems.begin());
}

void UI_ListBox::InitializeItemNoInvalidate(ItemP const& item)
{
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
        ItemWasSelected_(item.get());
    mHasOtherHighlightedItems = mHasOtherHighlightedItems || item->IsHighlighted();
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

// Drawing

void UI_ListBox::PrepareToDraw_() const
{
    auto& self = const_cast<UI_ListBox&>(*this);
    if (mIsLayoutDue)
        LayOutWhilePainting_([&] { self.GoOn_(); });
    else
        self.GoOn_();
}

void UI_ListBox::UI_Draw(drawbot::Drawbot* drawbot) const
{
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
    CatchUp_(); // readers go on to ask where it shows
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
