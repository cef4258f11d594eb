#include "entry/InPlaceEditor.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/numbers/Numbers.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/numbers/UI_NumberEdit.h"
#include "zylui/popups/UI_Popup.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

namespace {

UTF8String const kEditID = "UI_PopupTextEdit";

// Numbers are read with the punctuation that the field writes.
Flags<unsigned short> GetPunctuation(UI_NumberData const* data)
{
    using zylcore::utility::kFormatNoLocalization;
    bool const isPlain = data && data->GetFormatFlags().IsSet(kFormatNoLocalization);
    return isPlain ? Flags<unsigned short>(kFormatNoLocalization) : Flags<unsigned short>();
}

} // namespace

// The field

UI_TextEdit* UI_Popup::GetTextControl(bool allowNull) const
{
    return mEditor->Get(allowNull);
}

bool UI_Popup::IsEditingInPlace() const
{
    return mEditor->IsOpen();
}

void UI_Popup::BeginInPlaceEdit(ui::FocusChangeReason reason)
{
    if (!IsEditable())
        return;
    auto const keepAlive = HoldIfCounted(this);
    if (IsEditingInPlace()) {
        GetTextControl(false)->UI_GainKeyboardFocus(reason);
        return;
    }
    RemovePreviousInPlaceEdit(false);
    boost::intrusive_ptr<UI_TextEdit> edit(
        mCreateEdit && *mCreateEdit ? (*mCreateEdit)(this) : nullptr);
    if (!edit) {
        edit = MakeEdit();
        edit->SetLoseFocusOnPreMouse(mLoseFocusOnPreMouse);
        ChildPushBack(edit);
    }
    edit->UI_SetNodeID(kEditID);
    edit->SetMargins(1, 0);
    edit->SetFont(GetThemeFontName(0).c_str(), GetFontSize());
    edit->UI_SetLocalRectF(GetEditRect());
    ShowValueIn(*edit);
    edit->SetDisplayBorder(false);
    edit->SetMaximumCharacters(mMaximumCharacters);
    mEditor->Open(
        edit, [this](UI_InteractiveControlChangedMessage* message) { TextEditChanged(message); },
        reason);
    UI_InvalidateAll();
}

boost::intrusive_ptr<UI_TextEdit> UI_Popup::MakeEdit() const
{
    if (!mNumberData)
        return new UI_TextEdit(mEditTextFlags, static_cast<EditTextAlignment>(GetTextAlignment()));
    boost::intrusive_ptr<UI_NumberEdit> const edit(new UI_NumberEdit(*mNumberData, mEditTextFlags));
    edit->SetModifiedScrubbing(mModifiedScrubbing);
    edit->SetUseErrorState(mModifiedScrubbing);
    edit->SetDecimalPlaces(static_cast<Long32>(mDecimalPlaces));
    return edit;
}

RectT<float> UI_Popup::GetEditRect() const
{
    constexpr float kLineMargins = 6;

    RectT<float> rect = GetPopupRectPair(UI_GetLocalRectF(false), mArrowWidth).first;
    float const inset = std::floor((rect.Height() - kLineMargins - GetFontSize()) / 2);
    rect.Inset(0, std::max(inset, 0.f));
    float const indent = mHasIcons ? static_cast<float>(mIconMenu.iconColumnWidth + 3) : 0;
    rect.SetLeft(std::min(rect.Left() + indent + 1, rect.Right()));
    return rect;
}

void UI_Popup::RemovePreviousInPlaceEdit(bool removeTimer)
{
    if (!removeTimer && !GetTextControl(true))
        return;
    auto const keepAlive = HoldIfCounted(this);
    bool const wasOpen = IsEditingInPlace();
    mEditor->Remove([this](boost::intrusive_ptr<UI_TextEdit> const& edit) {
        if (mRemoveEdit && *mRemoveEdit)
            (*mRemoveEdit)(this, edit.get());
        else
            ChildRemove(edit);
    });
    if (wasOpen && IsChangePending()) // the field is at its end, which it would tell next
        FinishWithNewValue();
}

bool UI_Popup::UI_GainKeyboardFocus(ui::FocusChangeReason reason)
{
    auto const keepAlive = HoldIfCounted(this);
    if (reason == ui::kFocusFromChild || reason == ui::kFocusLost) {
        if (UI_Node* const parent = UI_GetParentNode())
            parent->UI_GainKeyboardFocus(reason);
        return false;
    }
    // An edit begins when the change of a menu is over.
    bool const isInMenu = IsChangePending() && !IsEditingInPlace();
    if (!IsEditable() || !UI_WantsKeyboardFocus() || isInMenu)
        return UI_Button::UI_GainKeyboardFocus(reason);
    if (!UI_HasKeyboardFocus(false) || !IsEditingInPlace()) // Enter and Escape leave it here
        BeginInPlaceEdit(reason);
    if (reason == ui::kFocusAdvance || reason == ui::kFocusMnemonic)
        EditSelectAll();
    return true;
}

// What the field reports

void UI_Popup::TextEditChanged(UI_InteractiveControlChangedMessage* message)
{
    using Message = UI_InteractiveControlChangedMessage;

    auto const keepAlive = HoldIfCounted(this);
    boost::intrusive_ptr<UI_TextEdit> const edit(message->GetControlAs<UI_TextEdit>());
    auto const change = message->GetChangeMessage();
    bool const isFinish = change == Message::kFinishChange;
    bool hasNewValue = false;
    UTF16String const before = GetValueString();
    // The field may be at its end, which it tells whatever the owner throws.
    auto const run = [](auto const& step) { zylcore::config::ErrorManager::Get().Run(step); };
    run([&] {
        if (change == Message::kBeginChange) {
            mEditor->StayOpen();
            KeepChoice();
        } else if (change == Message::kCancelChange) {
            GoBackTo(mDraft.GetKnown());
        } else if (change == Message::kContinueChange || mIsNumeric) { // a sum becomes its result
            UpdateValueFromEdit();
        }
        hasNewValue =
            isFinish && (!(GetChoice() == mDraft.GetKnown()) || HasTyped() || mAlwaysNotify);
    });
    if (isFinish || change == Message::kCancelChange) // now, as owners may send people back
        CloseEdit(*edit);
    run([&] {
        if (change != Message::kContinueChange)
            PassOn(*message);
        else if (before != GetEditString())
            ContinueInteractiveChange(message->GetModKeys());
        if (hasNewValue)
            FinishedUserChange();
    });
}

void UI_Popup::CloseEdit(UI_TextEdit& edit)
{
    if (edit.UI_HasKeyboardFocus(false)) {
        if (UI_WantsKeyboardFocus())
            UI_Button::UI_GainKeyboardFocus(ui::kFocusRestored); // the next Tab goes on from here
        else
            edit.UI_LoseKeyboardFocus(); // a field that hides hands it on to the next control
    }
    mEditor->Close(edit);
}

bool UI_Popup::Choice::operator==(Choice const& other) const
{
    return index == other.index && text == other.text && isKnown == other.isKnown;
}

// The item may lie elsewhere by now, as the list has changed.
void UI_Popup::GoBackTo(Choice const& choice)
{
    auto const [index, text, isKnown, shown, textInField] = choice;
    ShowItem(index);
    mValueString = text;
    if (!isKnown)
        UI_Button::SetValueUnknown();
    bool const isOther = !shown.empty() && GetValueString() != shown;
    if (isOther && (mType == kPopupType_AllowCustom || FindStringExact(shown) >= 0))
        UpdateValueFromString(shown);
}

// What Escape brings back: the owner knows the present choice.
void UI_Popup::KeepChoice()
{
    Choice known = GetChoice();
    known.shown = GetKnownValueString();
    known.textInField = GetEditString();
    mDraft.Begin(std::move(known));
}

// From the field to the value

void UI_Popup::UpdateValueFromEdit()
{
    UI_TextEdit* const edit = GetTextControl(true);
    if (!edit || mClientManagedEdit) // a field that is removed tells its end, too
        return;
    auto const* const numberEdit = dynamic_cast<UI_NumberEdit const*>(edit);
    if (mNumberData && numberEdit && numberEdit->IsValueKnown())
        mNumberData->SetValue(numberEdit->GetValue());
    UTF16String text = edit->GetValue();
    bool const searches = mType == kPopupType_ExclusiveAndSearchable;
    if (!HasTyped() && !(searches && text.empty()))
        return GoBackTo(mDraft.GetKnown()); // several items may have the same text
    if (numberEdit && numberEdit->IsValueUnknown() && !edit->HasTyped())
        return; // the owner has chosen an item that is no number
    if (!searches)
        return UpdateValueFromString(text);
    // What lies behind the caret is the rest of the item that was found last.
    auto const selection = edit->GetSelection();
    if (selection != std::make_pair(std::size_t{0}, text.size()))
        text.resize(std::min(selection.first, text.size()));
    SearchFromEdit(text);
}

void UI_Popup::SearchFromEdit(UTF16String const& text)
{
    if (mClientManagedEdit)
        return;
    std::size_t length = 0;
    long long found = FindStringCaseInsensitive(text, length);
    if (text.empty()) {
        found = 0;
        while (FindItem(found) && IsItemDisabled(found))
            ++found;
    }
    if (FindItem(found))
        ShowItem(found);
    UpdateEditFromValue();
    GetTextControl(false)->SetSelection({length, length});
}

// "10" and "10.0" are the same number.
long long UI_Popup::FindItemOfText(UTF16String const& text) const
{
    long long const exact = FindStringExact(text);
    if (exact >= 0 || !mNumberData)
        return exact;
    auto const read = [this](UTF16String const& number) {
        return zylcore::utility::Calculate(number, GetPunctuation(mNumberData.get()));
    };
    double const wanted = read(text); // equals nothing when it is none
    auto const found = std::find_if(
        mItems.begin(), mItems.end(), [&](auto const& item) { return read(item.text) == wanted; });
    return found == mItems.end() ? -1 : found - mItems.begin();
}

void UI_Popup::UpdateValueFromString(UTF16String const& text)
{
    auto const keepAlive = HoldIfCounted(this);
    long long const found = mClientManagedEdit ? -1 : FindItemOfText(text);
    if (found >= 0 && !IsItemDisabled(found)) {
        ShowItem(found);
        return;
    }
    if (!mClientManagedEdit)
        ShowItem(-1);
    mValueString = text;
    if (text.empty() && !mEmptyStringsAllowed && !mClientManagedEdit)
        UI_Button::SetValueUnknown();
    else
        SetValueKnown();
}

void UI_Popup::SetEmptyStringsAllowed(bool allowed)
{
    if (allowed == std::exchange(mEmptyStringsAllowed, allowed) || !GetValueString().empty())
        return;
    if (allowed)
        SetValueKnown();
    else
        SetValueUnknown();
}

// From the value to the field

void UI_Popup::UpdateEditFromValue()
{
    ShowValueIn(*GetTextControl(false));
}

void UI_Popup::ShowValueIn(UI_TextEdit& edit)
{
    auto* const numberEdit = dynamic_cast<UI_NumberEdit*>(&edit);
    UTF16String const text = GetKnownValueString();
    double const number = zylcore::utility::StringToNumber(text, GetPunctuation(mNumberData.get()));
    if (mNumberData)
        mNumberData->SetText(text); // which keeps the digits that it does not show
    if (!numberEdit)
        edit.SetValue(text);
    else if (std::isnan(number))
        edit.SetValueUnknown();
    else
        numberEdit->SetValue(mNumberData ? mNumberData->GetValue() : number);
}

// A choice that was not typed. An open field shows it, unless people have typed over it.
void UI_Popup::TakeNewChoice(SetBy by)
{
    if (IsEditingInPlace()) {
        UI_TextEdit& edit = *GetTextControl(false);
        bool const staysUnknown = IsValueUnknown() && !mDraft.GetKnown().isKnown;
        Choice const choice = staysUnknown ? mDraft.GetKnown() : GetChoice();
        if (IsChanging() && HasTyped() && !mDraft.Set(choice, by)) {
            mDraft.Amend([this](Choice& known) { // whose text may be another one
                known.shown = known.textInField = GetKnownValueString();
            });
            return UpdateValueFromEdit();
        }
        if (by != SetBy::kAnswer)
            edit.GoOnFromHere(); // which gives way, also to the text from before it
        ShowValueIn(edit);
    }
    if (by != SetBy::kAnswer)
        KeepChoice();
}

// The value has another text. A field shows it, unless people have typed over the old one.
void UI_Popup::ItemsChanged()
{
    auto const keepAlive = HoldIfCounted(this);
    if (IsEditingInPlace() && !mClientManagedEdit && !KeepTyping())
        TakeNewChoice(GetSetter());
    UI_InvalidateAll();
}

// Looks for what people have typed in a list that has changed, and takes nothing from them, unless
// it was an item that is gone.
bool UI_Popup::KeepTyping()
{
    bool const hasTyped = IsEditingInPlace() && !mClientManagedEdit && HasTyped();
    bool const stays =
        hasTyped && (mType == kPopupType_AllowCustom || FindStringExact(GetEditString()) >= 0);
    if (stays)
        UpdateValueFromEdit();
    return stays;
}

// By people, with keys, wheel or menu, and in place of what they have typed
void UI_Popup::TakeChoice(long long index)
{
    auto const keepAlive = HoldIfCounted(this);
    if (IsEditingInPlace()) {
        GetTextControl(false)->GoOnFromHere();
        KeepChoice();
    }
    ShowItem(index);
    if (!mClientManagedEdit)
        TakeNewChoice(SetBy::kPeople);
}

void UI_Popup::SelectText()
{
    if (mType == kPopupType_AllowCustom)
        GetTextControl(false)->SelectAll();
    else
        GetTextControl(false)->SetSelection({0, 0});
}

UTF16String UI_Popup::GetEditString() const
{
    return IsEditingInPlace() ? GetTextControl(false)->GetValue() : GetValueString();
}

void UI_Popup::EditSelectAll()
{
    if (IsEditingInPlace())
        GetTextControl(false)->SelectAll();
}

std::pair<std::size_t, std::size_t> UI_Popup::GetTextSelection()
{
    return IsEditingInPlace() ? GetTextControl(false)->GetSelection()
                              : std::pair<std::size_t, std::size_t>();
}

void UI_Popup::SetTextSelection(std::pair<std::size_t, std::size_t> selection)
{
    if (IsEditingInPlace())
        GetTextControl(false)->SetSelection(selection);
}

void UI_Popup::ReplaceTextSelection(wchar_t const* text)
{
    if (!IsEditingInPlace())
        return;
    auto const keepAlive = HoldIfCounted(this);
    GetTextControl(false)->ReplaceSelection(text);
    if (IsEditingInPlace())
        UpdateValueFromString(GetEditString());
}

} // namespace zylui::controls
