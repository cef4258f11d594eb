#include "PopupEdit.h"

#include "PopupChoice.h"
#include "ui/ArrowKeys.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/numbers/Numbers.h"
#include "zylcore/objects/CheckedDynamicCast.h"
#include "zylcore/text/Text.h"
#include "zylui/numbers/UI_NumberEdit.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/MouseEvent.h"

#include <algorithm>
#include <cmath>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;
using zylcore::utility::JoinAccents;

namespace {

UTF8String const kFieldID = "UI_PopupTextEdit";

// An item may be no number, and still be a choice. Where people may choose only items, the arrow
// keys and the wheel go on to the next one, as in a field for texts.
class NumberOrItemEdit : public UI_NumberEdit {
public:
    using UI_NumberEdit::UI_NumberEdit;

    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override
    {
        return ui::GetArrowWay(event).y != 0 && HasOnlyItems()
            ? UI_TextEdit::UI_DoKeyboardEvent(target, event)
            : UI_NumberEdit::UI_DoKeyboardEvent(target, event);
    }
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override
    {
        return event.IsAction(ui::PointerEvent::kActionWheel) && HasOnlyItems()
            ? UI_TextEdit::UI_DoMouseEvent(target, event)
            : UI_NumberEdit::UI_DoMouseEvent(target, event);
    }

protected:
    bool AcceptStep_(UI_InteractiveControlChangedMessage& step) override
    {
        auto const* const popup = GetPopup();
        return UI_NumberEdit::AcceptStep_(step) || !popup || popup->IsValueKnown()
            || popup->FindStringExact(UI_TextEdit::GetValue()) >= 0;
    }

private:
    UI_Popup const* GetPopup() const { return dynamic_cast<UI_Popup const*>(UI_GetParentNode()); }
    bool HasOnlyItems() const
    {
        return GetPopup() && GetPopup()->GetPopupType() == kPopupType_ExclusiveAndSearchable;
    }
};

} // namespace

PopupEdit::PopupEdit(UI_Popup& popup, PopupChoice& choice, bool isNumeric)
    : mPopup(popup)
    , mChoice(choice)
    , mNumber(isNumeric ? new UI_NumberData : nullptr)
    , mEditor(
          popup, [this] { Open(ui::kFocusRestored); }, [this] { ShowChoice(); })
{
}

// Coming and going

UI_TextEdit* PopupEdit::Get(bool allowNull) const
{
    ui::UI_Node* const field = mPopup.UI_ChildGetFromID(kFieldID).get();
    return allowNull ? dynamic_cast<UI_TextEdit*>(field)
                     : zylcore::utility::CheckedDynamicCast<UI_TextEdit>(field);
}

bool PopupEdit::IsOpen() const
{
    UI_TextEdit const* const field = Get(true);
    return field && field->UI_IsShown();
}

bool PopupEdit::DoTimer(Long32 id)
{
    return mEditor.DoTimer(id, [this] { Remove(true); });
}

void PopupEdit::Open(ui::FocusChangeReason reason)
{
    auto const keepAlive = HoldIfCounted(&mPopup);
    if (IsOpen()) {
        Get(false)->UI_GainKeyboardFocus(reason);
        return;
    }
    Remove(false);
    boost::intrusive_ptr<UI_TextEdit> edit(CallFunction(mOptions.create, &mPopup));
    if (!edit) {
        edit = Make();
        edit->SetLoseFocusOnPreMouse(mOptions.losesFocusOnPreMouse);
        mPopup.ChildPushBack(edit);
    }
    edit->UI_SetNodeID(kFieldID);
    edit->SetMargins(1, 0);
    edit->SetFont(mPopup.GetThemeFontName(0).c_str(), mPopup.GetFontSize());
    edit->UI_SetLocalRectF(GetRect());
    ShowChoiceIn(*edit, SetBy::kOwner);
    edit->SetDisplayBorder(false);
    edit->SetMaximumCharacters(mOptions.maximumCharacters);
    mEditor.Open(
        edit, [this](UI_InteractiveControlChangedMessage* message) { HandleChange(message); },
        [this](UI_TextEdit& ended) { Close(ended); }, reason);
    mPopup.UI_InvalidateAll();
}

boost::intrusive_ptr<UI_TextEdit> PopupEdit::Make() const
{
    if (!mNumber)
        return new UI_TextEdit(
            mOptions.flags, static_cast<EditTextAlignment>(mPopup.GetTextAlignment()));
    boost::intrusive_ptr<UI_NumberEdit> const edit(new NumberOrItemEdit(*mNumber, mOptions.flags));
    edit->SetModifiedScrubbing(mOptions.scrubs);
    edit->SetUseErrorState(mOptions.scrubs);
    edit->SetDecimalPlaces(static_cast<Long32>(mOptions.decimalPlaces));
    return edit;
}

RectT<float> PopupEdit::GetRect() const
{
    constexpr float kLineMargins = 6;

    RectT<float> rect =
        UI_Popup::GetPopupRectPair(mPopup.UI_GetLocalRectF(false), mPopup.GetArrowWidth()).first;
    float const inset = std::floor((rect.Height() - kLineMargins - mPopup.GetFontSize()) / 2);
    rect.Inset(0, std::max(inset, 0.f));
    float const indent =
        mChoice.HaveIcons() ? static_cast<float>(mPopup.GetIconColumnWidth() + 3) : 0;
    rect.SetLeft(std::min(rect.Left() + indent + 1, rect.Right()));
    return rect;
}

// One that a subclass has put in itself closes like ours.
void PopupEdit::Know(UI_TextEdit& edit)
{
    if (!mEditor.IsFollowing(edit))
        mEditor.Follow(&edit, [this](UI_TextEdit& ended) { Close(ended); });
}

void PopupEdit::Remove(bool removeTimer)
{
    UI_TextEdit* const field = Get(true);
    if (!removeTimer && !field)
        return;
    if (field)
        Know(*field);
    auto const keepAlive = HoldIfCounted(&mPopup);
    bool const wasOpen = IsOpen();
    mEditor.Remove([this](boost::intrusive_ptr<UI_TextEdit> const& edit) {
        if (mOptions.remove && *mOptions.remove)
            CallFunction(mOptions.remove, &mPopup, edit.get());
        else
            mPopup.ChildRemove(edit);
    });
    if (wasOpen && mChoice.IsChanging()) { // the field is at its end, which it would tell next
        bool const isNew = mChoice.IsNew();
        mChoice.FinishChange();
        if (isNew)
            mChoice.TellResult();
    }
}

void PopupEdit::Close(UI_TextEdit& edit)
{
    if (edit.UI_HasKeyboardFocus(false)) {
        if (mPopup.UI_WantsKeyboardFocus()) // the next Tab goes on from here
            mPopup.UI_Button::UI_GainKeyboardFocus(ui::kFocusRestored);
        else
            edit.UI_LoseKeyboardFocus(); // a field that hides hands it on to the next control
    }
    mEditor.Close(edit);
    if (!IsOpen())
        mLeft = mShown = {}; // InPlaceEditor knows it for those who come back
}

// From the field to the choice

bool PopupEdit::HasTyped() const
{
    UI_TextEdit const* const edit = IsOpen() ? Get(false) : nullptr;
    return edit && (edit->HasTyped_() || edit->HasNewValue_() || edit->CanTakeBack_());
}

// Not when people have typed what was there before
bool PopupEdit::HasNewText() const
{
    return mPopup.GetEditString() != mChoice.GetKnown().textInField;
}

void PopupEdit::HandleChange(UI_InteractiveControlChangedMessage* message)
{
    using Message = UI_InteractiveControlChangedMessage;

    auto const keepAlive = HoldIfCounted(&mPopup);
    auto const run = [](auto const& tell) { zylcore::config::ErrorManager::Get().Run(tell); };
    auto const tellStep = [&] { mChoice.ContinueChange(message->GetModKeys()); };
    boost::intrusive_ptr<UI_TextEdit> const edit(message->GetControlAs<UI_TextEdit>());
    auto const change = message->GetChangeMessage();
    if (change == Message::kBeginChange) {
        Know(*edit);
        if (!edit->UI_IsShown())
            mEditor.ShowAgain(*edit);
        mChoice.KeepAsKnown();
        mChoice.BeginChange();
        return;
    }
    if (change == Message::kContinueChange) {
        if (edit->IsEditing()) // else the owner writes there as he hears of the end
            mChoice.BeginChange(); // where the field has opened within another one
        UTF16String const before = mPopup.GetValueString();
        ShowTypedChoice();
        if (before != mPopup.GetEditString() && mChoice.IsChanging())
            run(tellStep);
        return;
    }
    if (change == Message::kFinishChange) {
        UTF16String const before = mPopup.GetValueString();
        if (mNumber && before != edit->GetValue() && !HasNumberOfItem(*edit))
            ShowTypedChoice(); // a sum becomes its result
        LeaveGoneItem();
        if (before != mPopup.GetValueString())
            run(tellStep);
        bool const hasNewValue = mChoice.IsChanging() // else the field was taken out
            && (mChoice.IsNew() || edit->HasNewValue_() || mPopup.GetAlwaysNotify());
        mChoice.KeepBeforeResult();
        mChoice.FinishChange();
        if (hasNewValue)
            run([&] { mChoice.TellResult(); });
    } else {
        ShowTypedText(); // that from before
        mChoice.CancelChange();
    }
}

// Which the field may show with fewer digits
bool PopupEdit::HasNumberOfItem(UI_TextEdit const& edit) const
{
    auto const* const numberEdit = dynamic_cast<UI_NumberEdit const*>(&edit);
    return numberEdit && numberEdit->IsValueKnown() && mChoice.GetIndex() >= 0
        && ReadNumber(mPopup.GetItemString(mChoice.GetIndex())) == numberEdit->GetValue();
}

void PopupEdit::ShowTypedChoice()
{
    UI_TextEdit* const edit = Get(true);
    if (!edit || mPopup.GetClientManagedEdit()) // a field that is removed tells its end, too
        return;
    UTF16String text = edit->GetValue();
    if (mPopup.GetPopupType() != kPopupType_ExclusiveAndSearchable
        || !(HasNewText() || text.empty()))
        return ShowTypedText();
    // What lies behind the caret is the rest of the item that was found last.
    auto const selection = edit->GetSelection();
    if (selection != std::make_pair(std::size_t{0}, text.size()))
        text.resize(std::min(selection.first, text.size()));
    Search(text);
}

void PopupEdit::ShowTypedText()
{
    UI_TextEdit* const edit = Get(false);
    auto const* const numberEdit = dynamic_cast<UI_NumberEdit const*>(edit);
    if (mNumber && numberEdit && numberEdit->IsValueKnown())
        mNumber->SetValue(numberEdit->GetValue());
    if (!HasNewText())
        return mChoice.Show(mChoice.GetKnown()); // several items may have the same text
    if (numberEdit && numberEdit->IsValueUnknown() && !edit->HasTyped_())
        return; // the owner has chosen an item that is no number
    mChoice.ShowText(edit->GetValue());
}

void PopupEdit::Search(UTF16String const& text)
{
    if (mPopup.GetClientManagedEdit())
        return;
    auto const count = static_cast<long long>(mPopup.Size());
    unsigned long long length = 0;
    long long found = mPopup.FindStringCaseInsensitive(text, length);
    if (text.empty()) {
        found = 0;
        while (found < count && mPopup.IsItemDisabled(found))
            ++found;
    }
    if (found >= 0 && found < count)
        mChoice.ShowItem(found);
    else
        LeaveGoneItem();
    ShowChoice();
    UTF16String const shown = mPopup.GetEditString();
    std::size_t caret = length;
    while (caret < shown.size() && JoinAccents(shown.substr(0, caret + 1)).size() <= length)
        ++caret; // behind accents that are signs of their own
    Get(false)->SetSelection({caret, caret});
}

// Where people may choose only items, the one that they had found stands as a text while the owner
// fills the list again. If it did not come back, they have the choice from before.
void PopupEdit::LeaveGoneItem()
{
    bool const isGone = mPopup.GetPopupType() == kPopupType_ExclusiveAndSearchable && HasTyped()
        && mChoice.GetIndex() < 0 && !mChoice.GetText().empty();
    if (!isGone)
        return;
    mChoice.Show(mChoice.GetKnown());
    ShowChoice();
}

// Numbers are read with the punctuation that the field writes.
Flags<unsigned short> PopupEdit::GetPunctuation() const
{
    using zylcore::utility::kFormatNoLocalization;
    Flags<unsigned short> punctuation;
    return punctuation.Set(
        kFormatNoLocalization, mNumber && mNumber->GetFormatFlags().IsSet(kFormatNoLocalization));
}

double PopupEdit::ReadNumber(UTF16String const& text) const
{
    return zylcore::utility::Calculate(text, GetPunctuation());
}

// "10" and "10.0" are the same number.
bool PopupEdit::IsSame(UTF16String const& a, UTF16String const& b) const
{
    return a == b || (mNumber && ReadNumber(a) == ReadNumber(b));
}

long long PopupEdit::FindItem(UTF16String const& text) const
{
    long long const exact = mPopup.FindStringExact(text);
    if (exact >= 0 || !mNumber)
        return exact;
    double const wanted = ReadNumber(text);
    auto const& items = mPopup.GetItems();
    auto const found = std::find_if(items.begin(), items.end(),
        [&](auto const& item) { return ReadNumber(item.text) == wanted; });
    return found == items.end() ? -1 : found - items.begin();
}

// From the choice to the field

// An owner who fills the list again shows other texts on the way. The caret and the selection are
// back with the text in which people had left them. What comes where there was none gives way to
// the next key.
void PopupEdit::ShowChoice(SetBy by)
{
    UI_TextEdit& edit = *Get(false);
    auto const getPlace = [&] { return Place(edit.GetValue(), edit.GetSelection()); };
    Place const before = getPlace();
    if (before != mShown)
        mLeft = before;
    ShowChoiceIn(edit, by);
    if (by != SetBy::kPeople && edit.GetValue() == mLeft.first)
        edit.SetSelection(mLeft.second);
    else if (by != SetBy::kPeople && mLeft.first.empty())
        edit.SelectAll();
    mShown = by != SetBy::kPeople ? getPlace() : Place();
}

void PopupEdit::ShowChoiceIn(UI_TextEdit& edit, SetBy by) const
{
    auto* const numberEdit = dynamic_cast<UI_NumberEdit*>(&edit);
    UTF16String const text = mChoice.GetShownText();
    double const value = zylcore::utility::StringToNumber(text, GetPunctuation());
    if (mNumber)
        mNumber->SetText(text); // which keeps the digits that it does not show
    if (!numberEdit)
        return edit.SetValue(text);
    if (std::isnan(value))
        return edit.SetValueUnknown();
    double const number = mNumber ? mNumber->GetValue() : value;
    UTF16String const typed = edit.GetValue();
    numberEdit->SetValue(number);
    if (by == SetBy::kPeople && edit.GetValue() == typed) // which such a field leaves to people
        numberEdit->SetValueAndText_(number);
}

void PopupEdit::SelectText()
{
    if (mPopup.GetPopupType() == kPopupType_AllowCustom)
        Get(false)->SelectAll();
    else
        Get(false)->SetSelection({0, 0});
}

} // namespace zylui::controls
