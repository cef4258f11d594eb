#include "zylui/controls/ControlMessages.h"
#include "zylui/entry/UI_SearchBox.h"
#include "zylui/ui/KeyState.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/utility/StringUtils.h"

#include <algorithm>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

namespace {

// The same term is known in any spelling.
template <class Terms> auto FindTerm(Terms& terms, UTF16String const& term)
{
    return std::find_if(terms.begin(), terms.end(),
        [&](UTF16String const& other) { return utility::EqualsIgnoreCase(other, term); });
}

void MoveToFront(std::list<UTF16String>& terms, UTF16String const& term)
{
    auto const known = FindTerm(terms, term);
    if (known != terms.end())
        terms.erase(known);
    terms.push_front(term);
}

bool HasPart(UTF16String const& text, UTF16String const& part)
{
    return std::search(text.begin(), text.end(), part.begin(), part.end(),
               utility::AsciiCaseInsensitiveEqual())
        != text.end()
        || part.empty();
}

std::size_t ToCount(Long32 limit)
{
    return static_cast<std::size_t>(std::max<Long32>(limit, 0));
}

} // namespace

// The terms

void UI_SearchBox::ManageHistoryList()
{
    if (mHistory && mHistory->size() > ToCount(mHistoryMaxSize))
        mHistory->resize(ToCount(mHistoryMaxSize));
    while (mSaved && mSaved->size() > ToCount(mSavedMaxSize))
        mSaved->erase(std::prev(mSaved->end()));
}

void UI_SearchBox::SetSearchHistoryMaxSize(Long32 size)
{
    mHistoryMaxSize = size;
    ManageHistoryList();
}

void UI_SearchBox::SetSavedSearchMaxSize(Long32 size)
{
    mSavedMaxSize = size;
    ManageHistoryList();
}

void UI_SearchBox::SetSearchHistoryDisplayMaxSize(Long32 size)
{
    mShownMaxSize = size;
    PopulateMRUPopup();
}

UTF16String UI_SearchBox::GetTypedText_() const
{
    UTF16String text = GetValue();
    utility::TrimSpacesAndTabs(text);
    return text;
}

void UI_SearchBox::EditTextChangedInteractively(UI_InteractiveControlChangedMessage* message)
{
    auto const change = message->GetChangeMessage();
    if (change == message->kBeginChange || change == message->kContinueChange) {
        PopulateMRUPopup();
        if (HasNothingToList_())
            mPopup->HidePopup();
        return;
    }
    if (change == message->kCancelChange)
        mPopup->SetValue(-1); // people give up what they have chosen in the list, too
    UTF16String const text = GetTypedText_();
    if (change == message->kFinishChange && mHasHistory && mHistory && !text.empty()) {
        MoveToFront(*mHistory, text);
        ManageHistoryList();
    }
}

// The list: recent terms, a divider, saved terms, and hints among them

bool UI_SearchBox::HasNothingToList_() const
{
    bool const hasTerms = (mHistory && !mHistory->empty()) || (mSaved && !mSaved->empty());
    return mHasHistory && (mHistory || mSaved) && !hasTerms;
}

void UI_SearchBox::PopulateMRUPopup()
{
    if (!mHasHistory || !mHistory)
        return;
    auto const keepAlive = HoldIfCounted(this);
    ManageHistoryList();
    UI_ListBox& list = *mPopup->GetPopupList();
    UI_ListBox::ItemSet rows;
    auto const add = [&](UTF16String const& text) { rows.push_back(list.CreateItem(text)); };
    auto const addHint = [&](char const* key) { add(utility::LocalizeString(key)); };

    UTF16String const typed = GetTypedText_();
    for (auto const& term : *mHistory) {
        if (rows.size() >= ToCount(mShownMaxSize))
            break;
        if (HasPart(term, typed))
            add(term);
    }
    if (rows.empty() && !mHistory->empty())
        addHint("$$$/zylui/controls/UI_SearchBox/SearchHistory/"
                "NoRecentMatch=[No Recent Terms Matched]");
    else if (rows.empty() && mSaved)
        addHint("$$$/zylui/controls/UI_SearchBox/SearchHistory/NoRecent=[No Recent Terms]");
    if (mSaved) {
        add(UTF16String());
        for (auto const& term : *mSaved)
            add(term);
        if (mSaved->empty() || mShowInfoAlways)
            addHint("$$$/zylui/controls/UI_SearchBox/SearchHistory/"
                    "NoSaved=[Shift-Click to Save a Term]");
        if (mAllowDelete && (!mSaved->empty() || mShowInfoAlways))
            addHint("$$$/zylui/controls/UI_SearchBox/SearchHistory/"
                    "RemovedSavedWin=[Alt-Click to Remove a Term]");
    }
    list.ClearItems();
    list.AppendItemSet(rows);
    if (mPopup->IsPopupUp())
        mPopup->ShowPopup(/*autoHide=*/false, /*forceUpdate=*/true);
}

UTF16String UI_SearchBox::GetRowText_(unsigned long long row) const
{
    auto const item = mPopup->GetPopupList()->GetItem(row);
    auto const label = item ? item->GetItemLabel() : nullptr;
    return label ? label->GetValue() : UTF16String();
}

bool UI_SearchBox::ItemInMRU(unsigned long long row) const
{
    UI_ListBox const& list = *mPopup->GetPopupList();
    for (unsigned long long i = 0; i <= row && i < list.CountItems(); ++i) {
        if (!list.GetItem(i)->GetItemLabel())
            return false;
    }
    return true;
}

bool UI_SearchBox::IsTerm_(unsigned long long row) const
{
    UTF16String const text = GetRowText_(row);
    if (text.empty())
        return false;
    if (ItemInMRU(row))
        return mHistory && FindTerm(*mHistory, text) != mHistory->end();
    return mSaved && FindTerm(*mSaved, text) != mSaved->end();
}

// What people do there

void UI_SearchBox::CB_SearchPopupClicked(Flags<unsigned char> modifiers)
{
    // The press only shows what the release will pick.
    bool const isPressed = (utility::GetRecentEventMouseButtonState() & ui::kLeftButton) != 0;
    UI_ListBox& list = *mPopup->GetPopupList();
    if (mPickBy == PickBy_::kNone || isPressed || !mIsDropDown || !mHasHistory
        || list.GetSelectedItems().empty())
        return;
    auto const keepAlive = HoldIfCounted(this);
    unsigned long long const row = *list.GetSelectedItems().begin();
    if (GetRowText_(row).empty())
        return;

    bool const byMouse = std::exchange(mPickBy, PickBy_::kNone) == PickBy_::kMouse;
    bool const isRecent = ItemInMRU(row);
    bool const isTerm = IsTerm_(row); // else a hint
    bool const hasSaved = mSaved && !mSaved->empty();
    bool const saves = isTerm && isRecent && mSaved && modifiers.IsSet(ui::kModKeyShift);
    bool const forgets = isTerm && hasSaved && mAllowDelete && modifiers.IsSet(ui::kModKeyAlt);
    if (isTerm && !saves && !forgets)
        return PickTerm_(GetRowText_(row), isRecent, byMouse);

    bool const stays = isTerm ? SaveOrForget_(GetRowText_(row), saves)
                              : !isRecent && hasSaved; // people go on there
    list.DeselectAllItems();
    if (byMouse && !stays)
        mPopup->HidePopup();
}

void UI_SearchBox::PickTerm_(UTF16String const& term, bool isRecent, bool hides)
{
    if (isRecent)
        MoveToFront(*mHistory, term);
    if (hides)
        mPopup->HidePopup();
    SetValueByUser_(term);
    std::size_t const end = GetValue().size(); // the owner may have changed it
    SetSelection({end, end}); // people may go on typing
}

// False when there is no room for another one.
bool UI_SearchBox::SaveOrForget_(UTF16String const& term, bool saves)
{
    if (saves && mSaved->size() >= ToCount(mSavedMaxSize))
        return false;
    if (saves)
        mSaved->insert(term);
    else
        mSaved->erase(term);
    return mRepopulatePending = true;
}

void UI_SearchBox::CB_SearchPopupMouseEvent(ui::MouseEvent const& event)
{
    auto const keepAlive = HoldIfCounted(this);
    if (event.IsButton(ui::kLeftButton) && event.IsAction(ui::PointerEvent::kActionDown))
        mPickBy = PickBy_::kMouse;
    if (event.IsButton(ui::kLeftButton) && event.IsAction(ui::PointerEvent::kActionUp))
        mPickBy = PickBy_::kNone;
    if (mPickBy == PickBy_::kNone && std::exchange(mRepopulatePending, false)) {
        PopulateMRUPopup();
        if (!UI_HasKeyboardFocus(false))
            UI_GainKeyboardFocus(ui::kFocusMouse);
    }
    if (mPopup->IsPopupUp() && mPopup->IsTimerInstalled())
        mPopup->ShowPopup(/*autoHide=*/false, /*forceUpdate=*/false); // people are at work there
}

void UI_SearchBox::ForgetHighlightedTerm_()
{
    UI_ListBox const& list = *mPopup->GetPopupList();
    unsigned long long row = 0;
    while (row < list.CountItems() && !list.GetItem(row)->IsHighlighted())
        ++row;
    if (!mPopup->IsPopupUp() || !IsTerm_(row))
        return;
    if (ItemInMRU(row))
        mHistory->erase(FindTerm(*mHistory, GetRowText_(row)));
    else
        mSaved->erase(GetRowText_(row));
    PopulateMRUPopup();
}

} // namespace zylui::controls
