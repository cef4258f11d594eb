#include "zylui/entry/UI_TextEdit.h"
#include "zylui/popups/UI_Popup.h"

#include <utility>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

// The item or text that shows, and the one that Escape brings back

bool UI_Popup::Choice::operator==(Choice const& other) const
{
    return isKnown == other.isKnown && (!isKnown || (index == other.index && text == other.text));
}

UTF16String UI_Popup::GetKnownValueString() const
{
    return IsValueKnown() ? GetValueString() : UTF16String();
}

void UI_Popup::ShowItem(long long index)
{
    mValueString.clear();
    SetKnownValue(index, mValue);
    Acc_GetAccessibilityHandler().NotifyAccessibleEvent(accessibility::kAccEventValueChange);
    ShowValueInList();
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

// The owner knows the present choice.
void UI_Popup::KeepChoice()
{
    Choice known = GetChoice();
    known.shown = GetKnownValueString();
    known.textInField = GetEditString();
    mDraft.Begin(std::move(known));
}

// A choice that was not typed, in an open field, too
void UI_Popup::TakeNewChoice(SetBy by)
{
    if (IsEditingInPlace()) {
        if (by != SetBy::kAnswer)
            GetTextControl(false)->GoOnFromHere(); // which gives way, also to the text before it
        UpdateEditFromValue();
    }
    if (by != SetBy::kAnswer)
        KeepChoice();
}

void UI_Popup::TakeOwnersChoice(Choice const& before)
{
    bool const isTyped = IsEditingInPlace() && IsChanging() && mEdit.HasTyped();
    if (isTyped && mEdit.IsSame(mValueString, mDraft.GetKnown().text))
        mValueString = mDraft.GetKnown().text; // though he writes the number otherwise
    if (!isTyped || mDraft.Set(GetChoice(), GetSetter()))
        return TakeNewChoice(GetSetter());
    mDraft.Amend([this](Choice& known) { // whose text may be another one
        if (known.shown != GetKnownValueString())
            known.shown = known.textInField = GetKnownValueString();
    });
    GoBackTo(before);
}

// By people, with keys, wheel or menu, and in place of what they have typed
void UI_Popup::TakeChoice(long long index)
{
    auto const keepAlive = HoldIfCounted(this);
    ShowItem(index);
    if (!GetClientManagedEdit())
        TakeNewChoice(SetBy::kPeople);
}

void UI_Popup::UpdateValueFromString(UTF16String const& text)
{
    auto const keepAlive = HoldIfCounted(this);
    if (GetClientManagedEdit()) {
        mValueString = text;
        return SetValueKnown();
    }
    long long const found = mEdit.FindItem(text);
    if (found >= 0 && !IsItemDisabled(found))
        return ShowItem(found);
    ShowItem(-1);
    mValueString = text;
    if (text.empty() && !GetEmptyStringsAllowed())
        UI_Button::SetValueUnknown();
}

// When the list changes

// The value has another text. A field shows it, unless people have typed over the old one.
void UI_Popup::ItemsChanged()
{
    auto const keepAlive = HoldIfCounted(this);
    if (IsEditingInPlace() && !GetClientManagedEdit() && !KeepTyping())
        TakeNewChoice(GetSetter());
    UI_InvalidateAll();
}

// Looks for what people have typed in a list that has changed, and takes nothing from them, unless
// it was an item that is gone.
bool UI_Popup::KeepTyping()
{
    bool const hasTyped = IsEditingInPlace() && !GetClientManagedEdit() && mEdit.HasTyped();
    bool const stays =
        hasTyped && (mType == kPopupType_AllowCustom || FindStringExact(GetEditString()) >= 0);
    if (stays)
        UpdateValueFromEdit();
    return stays;
}

} // namespace zylui::controls
