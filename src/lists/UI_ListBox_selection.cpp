#include "CallHook.h"
#include "IsInTextEdit.h"
#include "KnownItems.h"
#include "ui/FindTyped.h"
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

} // namespace

// What the program asks for

void UI_ListBox::SelectItem(unsigned long long index, bool replace, bool select)
{
    if (auto const item = GetItem(index))
        SelectItem(item, replace, select);
}

void UI_ListBox::SelectItem(ItemP item, bool replace, bool select)
{
    auto const modifiers = Flags<unsigned char>().Set(ui::kModKeyControl, !replace);
    if (!select || !IsSelectedSo(item, replace) || UI_GetRootNode()->UI_IsHidden())
        return ItemRequestsSelectionChange(item, modifiers, select);
    if (mItemToShow) // another one, which people have not seen yet
        mItemToShow = item;
    if (mTelling == 0)
        TellOfSelection(modifiers);
}

bool UI_ListBox::IsSelectedSo(ItemP const& item, bool replace) const
{
    bool const isOnlyOne = mSelectedItems.size() == 1 && !mHasOtherSelectedItems;
    return mSelectedItems.count(Find(item)) > 0 && item->IsSelected()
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
    ItemSet const items(mItems.begin(), mItems.end()); // the owner may refill the list
    for (auto const& item : items)
        ItemRequestsSelectionChange(item, Flags<unsigned char>(), /*select=*/false);
}

void UI_ListBox::HighlightItem(unsigned long long index)
{
    auto const keepAlive = HoldIfCounted(this);
    ItemRequestsHighlightChange(GetItem(index), /*highlight=*/true);
    mHighlight = kGiven; // wherever the mouse is
}

// Requests

void UI_ListBox::ItemRequestsSelectionChange(
    ItemP item, Flags<unsigned char> modifiers, bool select)
{
    Place const place = Find(item);
    if (place == kNoPlace)
        return;
    auto const keepAlive = HoldIfCounted(this);
    auto const before = mTelling > 0 ? mSelectedItems : std::set<unsigned long long>();
    Place current = place;
    bool const extends = select && mSupportMultipleSelections;
    if (!select) {
        current = Deselect(place);
    } else if (extends && modifiers.IsSet(ui::kModKeyShift) && HasAnchor()) {
        if (place == mAnchor)
            return;
        SelectRange(place);
    } else {
        if (!extends || modifiers.IsClear(ui::kModKeyControl))
            DeselectOthers(place);
        SelectOne(place);
    }
    auto const shown = current == kNoPlace ? nullptr : mItems[current];
    if (shown) {
        mItemToShow = mPressingControl > 0 ? nullptr : shown;
        RectT<float> const frame = GetFrame(shown);
        if (mIsLayoutDue || mScrollView->GetViewedContentRectF().Intersection(frame) != frame)
            UI_InvalidateAll();
    }

    bool const isNews = shown && !mKnown->WasSelected(current);
    // Or the owner would answer himself for ever, as would two lists that he keeps alike. He also
    // knows what he has taken out and selects again.
    if (mTelling > 0 && (before == mSelectedItems || (select && mKnown->WasSelected(place))))
        return;
    KnownItem const known = Know(current);
    TellOfSelection(modifiers);
    if (auto const now = GetItem(Find(known))) // the owner may have filled the list again
        AnnounceCurrent(*now, isNews);
}

void UI_ListBox::TellOfSelection(Flags<unsigned char> modifiers)
{
    auto const keepAlive = HoldIfCounted(this);
    zylcore::utility::ScIncDec<int> const telling(&mTelling);
    SelectionChanged(modifiers);
}

void UI_ListBox::DeselectOthers(Place kept)
{
    auto const deselect = [=](Place place) {
        if (place != kept)
            mItems[place]->SetSelected(false);
    };
    if (std::exchange(mHasOtherSelectedItems, false)) {
        for (Place i = 0; i < mItems.size(); ++i)
            deselect(i);
    } else {
        std::for_each(mSelectedItems.begin(), mSelectedItems.end(), deselect);
    }
    mSelectedItems.clear();
}

void UI_ListBox::ItemWasSelected(UI_ListBoxItem* item)
{
    if (mSelectedItems.count(Find(item)) == 0)
        mHasOtherSelectedItems = true;
}

void UI_ListBox::SelectOne(Place place)
{
    mSelectedItems.insert(place);
    mItems[place]->SetSelected(true);
    mAnchor = place;
}

// What people could click between the anchor and the place
void UI_ListBox::SelectRange(Place place)
{
    for (Place i = std::min(place, mAnchor); i <= std::max(place, mAnchor); ++i) {
        if (i == mAnchor || !IsSelectable(i))
            continue;
        mSelectedItems.insert(i);
        mItems[i]->SetSelected(true);
    }
}

// Where something must be selected, the first item that can be takes the place of the last one.
UI_ListBox::Place UI_ListBox::Deselect(Place place)
{
    mItems[place]->SetSelected(false);
    mSelectedItems.erase(place);
    if (mAnchor == place)
        mAnchor = kNoPlace;
    if (mSupportNoneSelected || !mSelectedItems.empty())
        return kNoPlace;
    Place const first = FindSelectable(0, 1);
    if (first != kNoPlace)
        SelectOne(first);
    return first;
}

void UI_ListBox::HighlightOnly(ItemP const& item)
{
    mHighlight = kUnderMouse;
    auto const previous = std::exchange(mHighlightedItem, item);
    if (previous && previous != item)
        previous->SetHighlighted(false);
    if (item)
        item->SetHighlighted(true);
}

UI_ListBox::ItemP UI_ListBox::FindAt(PointT<float> point) const
{
    ui::UI_SubView& content = *mScrollView->GetContentView();
    point = content.UI_GlobalToLocalF(point);
    bool const isInView = mScrollView->GetViewedContentRectF().Contains(point);
    auto const [isHit, child] =
        content.GetChildHit(/*recursive=*/false, /*skipNativeChildren=*/false, &point);
    return isHit && isInView ? dynamic_cast<UI_ListBoxItem*>(child->get()) : nullptr;
}

UI_ListBox::ItemP UI_ListBox::FindUnderMouse() const
{
    return FindAt(PointT<float>(ui::GetGlobalMousePosition()));
}

void UI_ListBox::HighlightUnderMouse()
{
    if (!mHighlightedItem)
        return;
    if (ItemP const item = FindUnderMouse())
        ItemRequestsHighlightChange(item, /*highlight=*/true);
    else
        HighlightOnly(nullptr);
}

// An item that came under the resting mouse does not hear that this leaves.
void UI_ListBox::MouseLeftItem()
{
    if (mTrackHighlight)
        HighlightOnly(nullptr);
}

void UI_ListBox::ItemRequestsHighlightChange(ItemP item, bool highlight)
{
    if (Find(item) == kNoPlace || (!highlight && item != mHighlightedItem))
        return; // after the wheel the mouse leaves it late
    auto const highlighted = highlight ? item : nullptr;
    bool const isNew = mHighlightedItem != highlighted;
    HighlightOnly(highlighted);
    if (isNew && item->IsSelected() != highlight)
        HighlightChanged();
}

void UI_ListBox::SelectionChanged(Flags<unsigned char> modifiers)
{
    CallHook(mItemSelectedCallback, modifiers);
}

void UI_ListBox::HighlightChanged()
{
    CallHook(mItemHighlightedCallback);
}

void UI_ListBox::HandledMouseEventChanged(ui::MouseEvent const& event)
{
    CallHook(mItemHandledMouseEventCallback, event);
}

// The mouse, where no item used it

bool UI_ListBox::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    if (IsInTextEdit(target))
        return false;
    if (event.IsLeftButtonSingleDown() && mSupportDeselectAllOnEmptyListClick)
        DeselectAllItems();
    if (target == this && event.IsAction(PointerEvent::kActionMouseOver))
        MouseLeftItem();
    if (event.IsAction(PointerEvent::kActionMove))
        HighlightOnly(nullptr);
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
    auto const item = HasAnchor() ? mItems[mAnchor] : nullptr;
    bool const gained =
        (item && item->UI_WantsKeyboardFocus() && item->UI_GainKeyboardFocus(reason))
        || UI_ControlView::UI_GainKeyboardFocus(reason);
    // After the list itself, or readers would stay at that. A handler may have led people on.
    if (item && UI_HasKeyboardFocus(/*leafOnly=*/false))
        AnnounceCurrent(*item, /*isNews=*/true);
    return gained;
}

bool UI_ListBox::UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event)
{
    if (IsDisabled() || mItems.empty() || IsInTextEdit(target))
        return false;
    GoOn();
    if (!event.IsActionKeyDown())
        return SelectByLetter(event);

    auto const isKey = [&event](ui::KeyboardCodeValue key) {
        return event.CompareShortcut(ui::KeyboardCode(key), Flags<unsigned char>());
    };
    Place const last = mItems.size() - 1;
    if (isKey(ui::kKeyCodeSpace)) {
        if (!mShowCheckbox || !HasAnchor() || mItems[mAnchor]->UI_IsDisabled())
            return false;
        mItems[mAnchor]->ToggleCheckboxState();
        return true;
    }
    // People take what they point at. The list itself closes no window. It does not hear that the
    // mouse leaves when this has not moved since the owner showed the list again.
    bool const takes = isKey(ui::kKeyCodeEnter) || isKey(ui::kKeyCodeNumEnter);
    if (takes && mHighlight != kGiven && mHighlightedItem != FindUnderMouse())
        HighlightOnly(nullptr);
    if (takes && mHighlightedItem && mHighlightedItem->IsSelectable()) {
        SelectByKey(Find(mHighlightedItem));
        return false;
    }
    if (isKey(ui::kKeyCodeHome))
        return SelectByKey(FindSelectable(0, 1));
    if (isKey(ui::kKeyCodeEnd))
        return SelectByKey(FindSelectable(last, -1));

    bool const back = isKey(ui::kKeyCodeUpArrow) || isKey(ui::kKeyCodeLeftArrow);
    if (!back && !isKey(ui::kKeyCodeDownArrow) && !isKey(ui::kKeyCodeRightArrow))
        return SelectByLetter(event);
    int const step = back ? -1 : 1;
    Place const end = back ? 0 : last;
    Place next = mAnchor <= last ? mAnchor : last - end;
    if (HasAnchor() && mAnchor != end) // or else the same one again, or what took its place
        next += static_cast<Place>(step);
    SelectByKey(FindSelectable(next, step));
    return true;
}

// Clicks pass an item that is disabled by itself.
bool UI_ListBox::IsSelectable(Place place) const
{
    return mItems[place]->IsSelectable() && (mItems[place]->UI_IsEnabled() || UI_IsDisabled());
}

std::size_t UI_ListBox::FindSelectable(std::size_t first, int step) const
{
    while (first < mItems.size() && !IsSelectable(first))
        first += static_cast<Place>(step);
    return first < mItems.size() ? first : kNoPlace;
}

bool UI_ListBox::SelectByKey(Place place)
{
    if (place == kNoPlace)
        return false;
    HighlightOnly(nullptr); // the mouse only rests there
    mItemToShow = mItems[place];
    CatchUp(); // or all would be painted, scrolled and painted again
    ItemRequestsSelectionChange(GetItem(place), Flags<unsigned char>(), /*select=*/true);
    CatchUp();
    return true;
}

// Each press goes on to the next item that begins with the letter.
bool UI_ListBox::SelectByLetter(ui::KeyboardEvent const& event)
{
    wchar_t const letter = ui::GetCharacterOfPress(event);
    if (letter <= L' ' || !mSelectWithKeyboard)
        return false;
    auto const getText = [this](Place place) {
        auto const label = mItems[place]->GetItemLabel();
        bool const isOther = place != mAnchor && IsSelectable(place);
        return label && isOther ? label->GetValue() : UTF16String();
    };
    Place const first = HasAnchor() ? mAnchor + 1 : 0;
    return SelectByKey(ui::FindTyped({letter}, first, mItems.size(), getText).value_or(kNoPlace));
}

} // namespace zylui::controls
