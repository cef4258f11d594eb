#include "IsInTextEdit.h"
#include "KnownItems.h"
#include "ui/AnsweringPeople.h"
#include "ui/FindTyped.h"
#include "ui/FocusKeeper.h"
#include "ui/TypedCharacter.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/OS_Input.h"

namespace zylui::controls {

using ui::PointerEvent;
using zylcore::utility::HoldIfCounted;

namespace {

void AnnounceCurrent(UI_ListBoxItem& item, bool isNews)
{
    auto& handler = item.Acc_GetAccessibilityHandler();
    handler.NotifyAccessibleEvent(accessibility::kAccEventFocus);
    if (isNews)
        handler.NotifyAccessibleEvent(accessibility::kAccEventSelection);
}

// A control there would change by the next keys, though people see that they are elsewhere.
bool AreKeysInLeftItem(UI_ListBox const& list)
{
    ui::UI_Node* const focused = ui::UI_Node::UI_GetKeyboardFocusLeafNode();
    auto const* const item =
        focused ? ui::FindParentNodeOfType<UI_ListBoxItem>(focused, /*allowNull=*/true) : nullptr;
    return item && !item->IsSelected() && item->UI_IsChildOf(list);
}

} // namespace

// What the program asks for

void UI_ListBox::SelectItem(unsigned long long index, bool replace, bool select)
{
    if (auto const item = GetItem(index))
        SelectItem(item, replace, select);
}

void UI_ListBox::SelectItem(ItemP item, bool replace, bool select)
{
    Place_ const place = Find_(item);
    if (place == kNoPlace_)
        return;
    auto const keepAlive = HoldIfCounted(this);
    std::optional<zylcore::utility::ScIncDec<int>> staying;
    if (select && IsSelectedSo_(item, replace) && !UI_GetRootNode()->UI_IsHidden()) {
        mKnown->SelectAgain(place);
        if (!mItemToShow) // else people have not seen that one yet
            staying.emplace(&mStaying);
    }
    ItemRequestsSelectionChange(
        item, Flags<unsigned char>().Set(ui::kModKeyControl, !replace), select);
}

bool UI_ListBox::IsSelectedSo_(ItemP const& item, bool replace) const
{
    bool const isOnlyOne = mSelectedItems.size() == 1 && !mHasOtherSelectedItems;
    return mSelectedItems.count(Find_(item)) > 0 && item->IsSelected()
        && (isOnlyOne || (mSupportMultipleSelections && !replace));
}

void UI_ListBox::DeselectItem(unsigned long long index, bool replace)
{
    SelectItem(index, replace, /*select=*/false);
}

void UI_ListBox::DeselectAllItems()
{
    if (!mSupportNoneSelected)
        return;
    auto const keepAlive = HoldIfCounted(this);
    ItemSet const items(mItems.begin(), mItems.end());
    std::vector<KnownItem_> selected;
    for (Place_ const place : mSelectedItems)
        selected.push_back(Know_(place));
    for (auto const& item : items)
        ItemRequestsSelectionChange(item, Flags<unsigned char>(), /*select=*/false);
    // Who fills the list again as he hears of the first one has selected the others, too.
    for (auto const& known : selected) {
        Place_ const place = Find_(known.item.Get()) == kNoPlace_ ? FindText_(known) : kNoPlace_;
        if (mSelectedItems.count(place) > 0)
            ItemRequestsSelectionChange(mItems[place], Flags<unsigned char>(), /*select=*/false);
    }
}

void UI_ListBox::HighlightItem(unsigned long long index)
{
    auto const keepAlive = HoldIfCounted(this);
    ItemRequestsHighlightChange(GetItem(index), /*highlight=*/true);
    mHighlight = kGiven_; // wherever the mouse is
}

// Requests

void UI_ListBox::ItemRequestsSelectionChange(
    ItemP item, Flags<unsigned char> modifiers, bool select)
{
    auto const keepAlive = HoldIfCounted(this);
    if (std::exchange(mIsChosenByKey, false)) {
        mItemToShow = item; // or all would be painted, scrolled and painted again
        CatchUp_();
    }
    Place_ const place = Find_(item);
    if (place == kNoPlace_)
        return;
    bool const staysSelected = mStaying > 0 && mSelectedItems.count(place) > 0;
    auto const before = mTelling > 0 ? mSelectedItems : std::set<unsigned long long>();
    ItemP shown = item;
    bool const extends = select && mSupportMultipleSelections;
    if (!select) {
        shown = Deselect_(place);
    } else if (extends && modifiers.IsSet(ui::kModKeyShift) && HasAnchor_()) {
        if (place == mAnchor)
            return;
        SelectRange_(place);
    } else {
        if (!extends || modifiers.IsClear(ui::kModKeyControl))
            DeselectOthers_(place);
        SelectOne_(item);
    }
    Place_ const current = Find_(shown); // subclasses of items may have changed the list
    if (current != kNoPlace_) {
        mItemToShow = mStaying > 0 ? nullptr : shown;
        RectT<float> const frame = GetFrame_(shown);
        if (mIsLayoutDue || mScrollView->GetViewedContentRectF().Intersection(frame) != frame)
            UI_InvalidateAll();
    }

    bool const isNews = current != kNoPlace_ && !mKnown->WasSelected(current);
    if (isNews)
        mKnown->SelectAnother();
    // Or the owner would answer himself for ever, as would two lists that he keeps alike. He also
    // knows what he has taken out and selects again.
    if (mTelling > 0 && (before == mSelectedItems || (select && !isNews)))
        return;
    KnownItem_ const known = Know_(current);
    TellOfSelection_(modifiers);
    auto const now = GetItem(Find_(known)); // the owner may have filled the list again
    if (now && !staysSelected)
        AnnounceCurrent(*now, isNews);
}

void UI_ListBox::TellOfSelection_(Flags<unsigned char> modifiers)
{
    auto const keepAlive = HoldIfCounted(this);
    zylcore::utility::ScIncDec<int> const telling(&mTelling);
    SelectionChanged(modifiers);
}

void UI_ListBox::DeselectOthers_(Place_ kept)
{
    ItemSet others;
    auto const add = [&](Place_ place) {
        if (place != kept)
            others.push_back(mItems[place]);
    };
    if (std::exchange(mHasOtherSelectedItems, false)) {
        for (Place_ i = 0; i < mItems.size(); ++i)
            add(i);
    } else {
        std::for_each(mSelectedItems.begin(), mSelectedItems.end(), add);
    }
    mSelectedItems.clear();
    for (auto const& item : others) {
        // A subclass may select one in answer.
        if (mSelectedItems.empty() || mSelectedItems.count(Find_(item)) == 0)
            item->LetGo_();
    }
}

void UI_ListBox::ItemWasSelected_(UI_ListBoxItem* item)
{
    if (mSelectedItems.count(Find_(item)) == 0)
        mHasOtherSelectedItems = true;
}

void UI_ListBox::SelectOne_(ItemP const& item)
{
    Place_ const place = Find_(item);
    if (place == kNoPlace_)
        return;
    mSelectedItems.insert(place);
    mAnchor = place;
    item->SetSelected(true);
}

// What people could click between the anchor and the place
void UI_ListBox::SelectRange_(Place_ place)
{
    ItemSet items;
    for (Place_ i = std::min(place, mAnchor); i <= std::max(place, mAnchor); ++i) {
        if (i == mAnchor || !IsSelectable(i))
            continue;
        mSelectedItems.insert(i);
        items.push_back(mItems[i]);
    }
    for (auto const& item : items)
        item->SetSelected(true);
}

// Where something must be selected, the first item that can be takes the place of the last one.
UI_ListBox::ItemP UI_ListBox::Deselect_(Place_ place)
{
    mSelectedItems.erase(place);
    if (mAnchor == place)
        mAnchor = kNoPlace_;
    ItemP const item = mItems[place];
    item->LetGo_();
    if (mSupportNoneSelected || !mSelectedItems.empty())
        return nullptr;
    ItemP const first = GetItem(FindSelectable_(0, 1));
    SelectOne_(first);
    return first;
}

void UI_ListBox::HighlightOnly_(ItemP const& item)
{
    mHighlight = kUnderMouse_;
    auto const previous = std::exchange(mHighlightedItem, item);
    if (std::exchange(mHasOtherHighlightedItems, false)) {
        ItemSet const items(mItems.begin(), mItems.end());
        for (auto const& other : items) {
            if (other != item)
                other->SetHighlighted(false);
        }
    } else if (previous && previous != item) {
        previous->SetHighlighted(false);
    }
    if (item)
        item->SetHighlighted(true);
}

UI_ListBox::ItemP UI_ListBox::FindAt_(PointT<float> point) const
{
    if (!mScrollView)
        return nullptr;
    ui::UI_SubView& content = *mScrollView->GetContentView();
    point = content.UI_GlobalToLocalF(point);
    bool const isInView = mScrollView->GetViewedContentRectF().Contains(point);
    auto const [isHit, child] =
        content.GetChildHit(/*recursive=*/false, /*skipNativeChildren=*/false, &point);
    return isHit && isInView ? dynamic_cast<UI_ListBoxItem*>(child->get()) : nullptr;
}

UI_ListBox::ItemP UI_ListBox::FindUnderMouse_() const
{
    return FindAt_(PointT<float>(ui::GetGlobalMousePosition()));
}

void UI_ListBox::HighlightUnderMouse_()
{
    if (!mHighlightedItem)
        return;
    if (ItemP const item = FindUnderMouse_())
        ItemRequestsHighlightChange(item, /*highlight=*/true);
    else
        HighlightOnly_(nullptr);
}

// An item that came under the resting mouse does not hear that this leaves.
void UI_ListBox::MouseLeftItem_()
{
    if (mTrackHighlight && mHighlightedItem)
        ItemRequestsHighlightChange(mHighlightedItem, /*highlight=*/false);
}

void UI_ListBox::ItemRequestsHighlightChange(ItemP item, bool highlight)
{
    if (Find_(item) == kNoPlace_ || (!highlight && item != mHighlightedItem))
        return; // after the wheel the mouse leaves it late
    auto const highlighted = highlight ? item : nullptr;
    bool const isNew = mHighlightedItem != highlighted;
    HighlightOnly_(highlighted);
    if (isNew && item->IsSelected() != highlight)
        HighlightChanged();
}

void UI_ListBox::SelectionChanged(Flags<unsigned char> modifiers)
{
    CallFunction(mItemSelectedCallback, modifiers);
}

void UI_ListBox::HighlightChanged()
{
    CallFunction(mItemHighlightedCallback);
}

void UI_ListBox::HandledMouseEventChanged(ui::MouseEvent const& event)
{
    CallFunction(mItemHandledMouseEventCallback, event);
}

// The mouse, where no item used it

bool UI_ListBox::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    if (IsInTextEdit(target))
        return false;
    if (event.IsLeftButtonSingleDown() && mSupportDeselectAllOnEmptyListClick)
        DeselectAllItems();
    if (target == this && event.IsAction(PointerEvent::kActionMouseOver))
        MouseLeftItem_();
    if (event.IsAction(PointerEvent::kActionMove))
        HighlightOnly_(nullptr);
    if (!event.IsAction(PointerEvent::kActionDown) || UI_HasKeyboardFocus(true))
        return false;
    UI_GainKeyboardFocus(ui::kFocusMouse);
    return !event.IsButton(ui::kRightButton); // which may open a menu of the page around
}

// Keys

bool UI_ListBox::UI_GainKeyboardFocus(ui::FocusChangeReason reason)
{
    if (reason == ui::kFocusLost)
        return false;
    auto const keepAlive = HoldIfCounted(this);
    auto const item = HasAnchor_() ? mItems[mAnchor] : nullptr;
    return (item && item->UI_WantsKeyboardFocus() && item->UI_GainKeyboardFocus(reason))
        || UI_ControlView::UI_GainKeyboardFocus(reason);
}

// After the list itself, or the item at which people began, or readers would stay at that, also
// when people come back from a dialog. A handler may have led people on.
void UI_ListBox::UI_FocusChanged(ui::FocusChangeReason reason)
{
    auto const keepAlive = HoldIfCounted(this);
    UI_ControlView::UI_FocusChanged(reason);
    auto const item = HasAnchor_() ? mItems[mAnchor] : nullptr;
    UI_Node const* const focused = ui::FocusKeeper::Get().GetPlace().leaf;
    bool const isInControl = focused != this && !dynamic_cast<UI_ListBoxItem const*>(focused);
    if (item && item != focused && !isInControl && UI_HasKeyboardFocus(/*leafOnly=*/false))
        AnnounceCurrent(*item, /*isNews=*/true);
}

bool UI_ListBox::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    if (IsDisabled() || mItems.empty() || IsInTextEdit(target))
        return false;
    GoOn_();
    if (!event.IsActionKeyDown())
        return SelectByLetter_(event);

    auto const isKey = [&event](ui::KeyboardCodeValue key) {
        return event.CompareShortcut(ui::KeyboardCode(key), Flags<unsigned char>());
    };
    Place_ const last = mItems.size() - 1;
    if (isKey(ui::kKeyCodeSpace)) {
        if (!mShowCheckbox || !HasAnchor_() || mItems[mAnchor]->UI_IsDisabled())
            return false;
        {
            ui::ScAnswering const nobody(ui::ScAnswering::Cause{}); // a box leads to no other page
            KeepScrolledPlace_();
        }
        mItems[mAnchor]->ToggleCheckboxState();
        return true;
    }
    if (isKey(ui::kKeyCodeHome))
        return SelectByKey_(FindSelectable_(0, 1));
    if (isKey(ui::kKeyCodeEnd))
        return SelectByKey_(FindSelectable_(last, -1));

    bool const back = isKey(ui::kKeyCodeUpArrow) || isKey(ui::kKeyCodeLeftArrow);
    if (!back && !isKey(ui::kKeyCodeDownArrow) && !isKey(ui::kKeyCodeRightArrow))
        return SelectByLetter_(event);
    int const step = back ? -1 : 1;
    Place_ const end = back ? 0 : last;
    Place_ next = mAnchor <= last ? mAnchor : last - end;
    if (HasAnchor_() && mAnchor != end) // or else the same one again, or what took its place
        next += static_cast<Place_>(step);
    SelectByKey_(FindSelectable_(next, step));
    return true;
}

// Clicks pass an item that is disabled by itself, or that a subclass hides, as a filter does.
bool UI_ListBox::IsSelectable(Place_ place) const
{
    UI_ListBoxItem const& item = *mItems[place];
    return item.IsSelectable() && item.UI_IsViewVisible()
        && (item.UI_IsEnabled() || UI_IsDisabled());
}

std::size_t UI_ListBox::FindSelectable_(std::size_t first, int step) const
{
    while (first < mItems.size() && !IsSelectable(first))
        first += static_cast<Place_>(step);
    return first < mItems.size() ? first : kNoPlace_;
}

bool UI_ListBox::SelectByKey_(Place_ place)
{
    if (place == kNoPlace_)
        return false;
    HighlightOnly_(nullptr); // the mouse only rests there
    mIsChosenByKey = true;
    ItemRequestsSelectionChange(GetItem(place), Flags<unsigned char>(), /*select=*/true);
    mIsChosenByKey = false; // a subclass may have refused it
    CatchUp_();
    if (UI_WantsKeyboardFocus() && AreKeysInLeftItem(*this))
        UI_GainKeyboardFocus(ui::kFocusRestored);
    return true;
}

// The list does not hear that the mouse leaves when this has not moved since the owner showed the
// list again.
void UI_ListBox::SelectPointedItem_()
{
    GoOn_();
    if (mHighlight != kGiven_ && mHighlightedItem != FindUnderMouse_())
        HighlightOnly_(nullptr);
    if (mHighlightedItem && mHighlightedItem->IsSelectable())
        SelectByKey_(Find_(mHighlightedItem));
}

// Each press goes on to the next item that begins with the letter.
bool UI_ListBox::SelectByLetter_(ui::KeyboardEvent const& event)
{
    wchar_t const letter = ui::GetCharacterOfPress(event);
    if (letter <= L' ' || !mSelectWithKeyboard)
        return false;
    auto const getText = [this](Place_ place) {
        auto const label = mItems[place]->GetItemLabel();
        bool const isOther = (place != mAnchor || !HasAnchor_()) && IsSelectable(place);
        return label && isOther ? label->GetValue() : UTF16String();
    };
    Place_ const first = HasAnchor_() ? mAnchor + 1 : mAnchor < mItems.size() ? mAnchor : 0;
    return SelectByKey_(ui::FindTyped({letter}, first, mItems.size(), getText).value_or(kNoPlace_));
}

} // namespace zylui::controls
