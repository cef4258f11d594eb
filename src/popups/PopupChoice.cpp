#include "PopupChoice.h"

#include "PopupParts.h"
#include "lists/KnownPlace.h"
#include "ui/AnsweringPeople.h"
#include "ui/GetNativeWindow.h"
#include "ui/TypingKeeper.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/threads/Threads.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/ui/WeakNode.h"

#include <algorithm>
#include <tuple>
#include <utility>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

PopupChoice& PopupChoice::Of(UI_Popup& popup)
{
    return popup.mParts->choice;
}

// The items

namespace {

// An open list says what it did as it opened, so another text is another item.
long long FindAgain(
    std::vector<UTF16String> const& texts, long long index, std::vector<UTF16String> const& others)
{
    auto const getMarkIn = [](std::vector<UTF16String> const& items) {
        return [&items](std::size_t place) {
            return place < items.size() ? KnownPlace::GetMark(items[place]) : 0;
        };
    };
    auto const place = static_cast<std::size_t>(index);
    KnownPlace const known{getMarkIn(texts)(place), place, texts.size()};
    std::size_t const found = known.Find(others.size(), others.size(), getMarkIn(others));
    return getMarkIn(others)(found) == known.text ? static_cast<long long>(found) : -1;
}

} // namespace

// A subclass may put rows of its own behind the items.
long long PopupChoice::FindRow(long long row) const
{
    bool const isItem = row < static_cast<long long>(mRows.size());
    return isItem ? FindAgain(mRows, row, mPopup.GetTextItems()) : row;
}

long long PopupChoice::FindRowOfValue() const
{
    return mInList ? -1 : FindAgain(mPopup.GetTextItems(), GetIndex(), mRows);
}

PopupChoice::Row PopupChoice::GetRow(long long index) const
{
    return HasOnlyRows() ? mList->GetItem(static_cast<unsigned long long>(index)).get() : nullptr;
}

long long PopupChoice::FindPlace(Row const& row) const
{
    if (!HasOnlyRows() || !row || !row->UI_GetParentNode())
        return -1;
    long long const place = row->UI_GetIndex();
    return GetRow(place).Get() == row.Get() ? place : -1;
}

UTF16String PopupChoice::GetItemText(long long index) const
{
    if (!HasOnlyRows())
        return mPopup.GetItemString(index);
    Row const row = GetRow(index);
    auto const label = row ? row->GetItemLabel() : nullptr;
    return label ? label->GetValue() : UTF16String();
}

PopupChoice::Value PopupChoice::FindNow(Value choice) const
{
    if (long long const there = FindPlace(choice.row); there >= 0) {
        choice.index = there;
        return choice;
    }
    auto const place = static_cast<std::size_t>(choice.index);
    std::size_t const count = HasOnlyRows() ? mList->CountItems() : mPopup.Size();
    std::size_t const found = KnownPlace{KnownPlace::GetMark(choice.shown), place, place + 1}.Find(
        count, count, [this](std::size_t each) {
            return KnownPlace::GetMark(GetItemText(static_cast<long long>(each)));
        });
    if (found != KnownPlace::kNone)
        choice.index = static_cast<long long>(found);
    return choice;
}

bool PopupChoice::IsCurrent(long long index) const
{
    return index == GetIndex() && mPopup.IsValueKnown() && mText.empty();
}

bool PopupChoice::IsMarked(long long index) const
{
    return mPopup.IsItemChecked(index) || IsCurrent(index);
}

// The present choice

bool PopupChoice::Value::operator==(Value const& other) const
{
    auto const getAll = [](Value const& value) {
        return std::tie(value.index, value.text, value.shown);
    };
    return isKnown == other.isKnown && (!isKnown || getAll(*this) == getAll(other));
}

long long PopupChoice::GetIndex() const
{
    long long const place = FindPlace(mRow);
    return place < 0 ? mIndex : place;
}

UTF16String PopupChoice::GetShownText() const
{
    if (!mPopup.IsValueKnown())
        return {};
    return mText.empty() ? GetItemText(GetIndex()) : mText;
}

// Show

void PopupChoice::ShowItem(long long index)
{
    if (!std::exchange(mText, {}).empty())
        mPopup.UI_InvalidateAll(); // the item may be the one beneath the text
    mIndex = GetIndex();
    mRow = GetRow(index);
    mPopup.SetKnownValue_(index, mIndex);
    mPopup.Acc_GetAccessibilityHandler().NotifyAccessibleEvent(accessibility::kAccEventValueChange);
    mPopup.ShowValueInList_();
}

void PopupChoice::ShowText(UTF16String const& text)
{
    auto const keepAlive = HoldIfCounted(&mPopup);
    if (mPopup.GetClientManagedEdit()) {
        mText = text;
        return mPopup.SetValueKnown();
    }
    long long const found = mPopup.mParts->edit.FindItem(text);
    if (found >= 0 && !mPopup.IsItemDisabled(found))
        return ShowItem(found);
    ShowItem(-1);
    mText = text;
    if (text.empty() && !mPopup.GetEmptyStringsAllowed())
        ShowUnknown();
}

void PopupChoice::ShowUnknown()
{
    zylcore::utility::ScIncDec<int> const showing(&mShowing);
    mPopup.SetValueUnknown();
}

void PopupChoice::Show(Value const& choice)
{
    Value const now = FindNow(choice);
    ShowItem(now.index);
    mText = now.text;
    if (!now.isKnown)
        ShowUnknown();
    bool const isOther = !now.shown.empty() && mPopup.GetValueString() != now.shown;
    if (isOther && mPopup.GetPopupType() == kPopupType_AllowCustom)
        ShowText(now.shown);
}

// In an open field, too. What was not typed there gives way to the next letter.
void PopupChoice::ShowInField(SetBy by)
{
    if (mPopup.IsEditingInPlace()) {
        if (by == SetBy::kPeople || (by == SetBy::kOwner && ui::IsAnsweringPeople()))
            mPopup.GetTextControl(false)->GoOnFromHere(); // also to the text before it
        mPopup.mParts->edit.ShowChoice(by);
    }
    if (by != SetBy::kAnswer) {
        KeepAsKnown();
        mPopup.mParts->edit.HandleSetByOwner();
    }
}

// Choose

void PopupChoice::Choose(long long index)
{
    auto const keepAlive = HoldIfCounted(&mPopup);
    ShowItem(index);
    ShowInField(SetBy::kPeople);
}

void PopupChoice::ChooseInOpenList(long long index)
{
    ShowItem(index);
    mInList = Get();
}

bool PopupChoice::ChooseAndTell(long long index)
{
    if (IsCurrent(index) && !mPopup.GetAlwaysNotify())
        return false;
    Choose(index);
    TellResult();
    return true;
}

// What the owner does

void PopupChoice::KeepAsKnown()
{
    Value known = Get();
    known.shown = GetShownText();
    known.textInField = mPopup.GetEditString();
    mDraft.Begin(std::move(known));
    mInList.reset();
}

void PopupChoice::KeepBeforeResult()
{
    mDraft.Type();
    mDraft.Tell(Get());
}

void PopupChoice::KeepUnlessChosen()
{
    if (!mInList || IsNone(Get()))
        KeepAsKnown();
}

// A choice is known by what it says. The same item in the list counts only where nothing else says
// that any more, as after a change of the language.
bool PopupChoice::IsKnown(Value const& choice) const
{
    PopupEdit const& edit = mPopup.mParts->edit;
    Value const& known = GetKnown();
    if (!choice.isKnown || !known.isKnown)
        return choice.isKnown == known.isKnown;
    bool const isItem = choice.index >= 0 && choice.text.empty() && known.text.empty();
    bool const isRenamed = isItem && choice.index == known.index;
    return edit.IsSame(choice.shown, known.shown) || (isRenamed && edit.FindItem(known.shown) < 0);
}

namespace {

// The choice that the owner knows may lie elsewhere by now.
void MoveTo(PopupChoice::Value const& place, PopupChoice::Value& known)
{
    known.index = place.index;
    known.row = place.row;
    known.text = place.text;
}

} // namespace

void PopupChoice::HandleSetByOwner(Value const& replaced)
{
    if (mInList)
        return HandleSetBehindList(mPopup.GetSetter_());
    bool const isHearing = ui::TypingKeeper::Get().IsTellingEndIn(mPopup) && !IsChanging();
    if (isHearing && !ui::IsAnsweringPeople() && mDraft.IsBeforeResult(Get()))
        return Show(replaced); // a timer behind the owner's message takes nothing from people
    auto const typed = std::exchange(mTyped, {});
    if (typed && Get() == *typed)
        return; // there again
    Value const& before = typed && IsNone(replaced) ? *typed : replaced;
    PopupEdit const& edit = mPopup.mParts->edit;
    SetBy const by = mPopup.GetSetter_();
    bool const isTyped = IsChanging() && edit.HasTyped();
    Value const set = Get();
    if (isTyped && set.isKnown && set.shown.empty() && !IsKnown(set))
        return WaitForValue(before, by);
    if (!isTyped || mDraft.Set(IsKnown(set) ? GetKnown() : set, by, ui::IsAnsweringPeople()))
        return ShowInField(by);
    mDraft.Amend([&](Value& known) {
        MoveTo(set, known);
        if (!edit.IsSame(known.shown, set.shown))
            known.shown = known.textInField = set.shown;
    });
    Show(edit.HasNewText() ? before : GetKnown());
}

bool PopupChoice::IsNone(Value const& choice)
{
    return !choice.isKnown || (choice.index < 0 && choice.text.empty());
}

// An owner may set none before he finds the value that he knows. Until the program goes on, he
// reads none, and people have in the field what they typed.
void PopupChoice::WaitForValue(Value const& typed, SetBy by)
{
    mTyped = typed;
    zylcore::threads::AsyncCallFromMainThread([popup = ui::WeakNode<UI_Popup>(&mPopup), by] {
        auto const keepAlive = HoldIfCounted(popup.Get());
        if (!keepAlive)
            return;
        PopupChoice& choice = Of(*keepAlive);
        if (std::exchange(choice.mTyped, {}) && IsNone(choice.Get()))
            choice.ShowInField(by);
    });
}

// Who fills the list again sets none before the value that he knows.
void PopupChoice::HandleSetBehindList(SetBy by)
{
    Value const set = Get();
    bool const isKnown = IsKnown(set);
    if (!isKnown && IsNone(set))
        return;
    if (isKnown)
        mDraft.Amend([&](Value& known) { MoveTo(set, known); });
    if (!mDraft.Set(isKnown ? GetKnown() : set, by, ui::IsAnsweringPeople()))
        return GoOnInList();
    ShowInField(by);
    mInList.reset();
    mPopup.ShowValueInList_();
    if (by == SetBy::kAnswer)
        mInList = set; // as if they had chosen that
}

// With what people have chosen there, wherever it lies by now
void PopupChoice::GoOnInList()
{
    Value const now = FindNow(*mInList);
    if (GetItemText(now.index) == now.shown)
        ShowItem(now.index);
}

void PopupChoice::HandleNewItems()
{
    auto const keepAlive = HoldIfCounted(&mPopup);
    if (mInList)
        GoOnInList();
    else if (!KeepTyping() && mPopup.IsEditingInPlace() && !mPopup.GetClientManagedEdit())
        ShowInField(mPopup.GetSetter_());
    mPopup.UI_InvalidateAll();
}

bool PopupChoice::KeepTyping()
{
    PopupEdit& edit = mPopup.mParts->edit;
    if (mPopup.GetClientManagedEdit() || !edit.HasTyped())
        return false;
    edit.ShowTypedText(); // which may be an item now, or none until the owner has filled the list
    return true;
}

// What was open is at its end

// Whatever the owner does when it hears of it, the popup comes up and its change is over. It has
// the focus, unless people went to another window or the owner gave that to someone else.
void PopupChoice::ComeUp(bool takesFocus, std::function<void()> const& tell)
{
    mPopup.SetDownState(false);
    takesFocus = takesFocus && mPopup.CanOpen_()
        && GetActiveWindow() == ui::GetOutermostWindow(ui::GetRootWindow(mPopup))
        && mPopup.UI_WantsKeyboardFocus();
    if (takesFocus && !mPopup.IsEditable())
        FocusPopup();
    ui::UI_Node const* const focus = ui::UI_Node::UI_GetKeyboardFocusLeafNode();
    zylcore::config::ErrorManager::Get().Run(tell);
    // From now on: the owner may have taken its time or opened the next menu.
    mPopup.StayClosed_();
    // An edit begins with the focus, so the change of the menu comes to its end before.
    if (takesFocus && mPopup.IsEditable() && mPopup.CanOpen_()
        && focus == ui::UI_Node::UI_GetKeyboardFocusLeafNode())
        FocusPopup();
}

void PopupChoice::FocusPopup()
{
    mPopup.UI_GainKeyboardFocus(
        mPopup.GetWantsFocusOnFlyoutDismiss() ? ui::kFocusRestored : ui::kFocusFromChild);
}

void PopupChoice::HandleMenuEnd(long long row, Flags<unsigned char> modifiers, bool takesFocus)
{
    auto const keepAlive = HoldIfCounted(&mPopup);
    bool const wasEditing = mPopup.IsEditingInPlace();
    bool hasChosen = false;
    ComeUp(takesFocus, [&] { hasChosen = ChooseRow(row, modifiers); });
    if (hasChosen && !wasEditing && mPopup.IsEditingInPlace()) // since then
        mPopup.SelectText();
}

// The list may have changed under the menu, which also closes without a choice. While people edit,
// the choice is a part of that change.
bool PopupChoice::ChooseRow(long long row, Flags<unsigned char> modifiers)
{
    bool isNew = false;
    auto const choose = [&] {
        long long const chosen = FindRow(row);
        isNew = CanOpen() && !mPopup.IsItemDisabled(chosen) && ChooseAndTell(chosen);
        if (isNew && IsChanging()) // which the owner may have ended
            ContinueChange(modifiers);
        return isNew;
    };
    if (IsChanging() && mPopup.IsEditingInPlace()) {
        if (choose() && mPopup.IsEditingInPlace())
            mPopup.SelectText();
    } else if (row >= 0 || mPopup.IsChangePending()) { // else the editing has ended under the menu
        UI_Popup::ScBeginAndEndInteractiveChange change(&mPopup);
        if (choose())
            change.Finish();
    }
    return isNew;
}

void PopupChoice::HandleDropDownEnd(bool cancelled, bool takesFocus)
{
    mInList.reset();
    mPopup.ShowValueInList_(); // the owner may have set it meanwhile
    bool const hasChange = mPopup.IsChangePending(); // else it closed while it opened
    ComeUp(takesFocus && hasChange, [=] {
        if (!hasChange)
            return;
        if (cancelled)
            return CancelChange();
        zylcore::config::ErrorManager::Get().Run([this] { TellResult(); });
        FinishChange();
    });
}

} // namespace zylui::controls
