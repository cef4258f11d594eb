#include "PopupParts.h"

#include <utility>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

// For owners

void UI_Popup::BeginInPlaceEdit(ui::FocusChangeReason reason)
{
    if (IsEditable())
        mParts->edit.Open(reason);
}

bool UI_Popup::IsEditingInPlace() const
{
    return mParts->edit.IsOpen();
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
        mParts->choice.ShowText(GetEditString());
}

// How the field is

void UI_Popup::SetEmptyStringsAllowed(bool allowed)
{
    if (allowed == std::exchange(mAllowsEmptyStrings, allowed) || !GetValueString().empty())
        return;
    return allowed ? SetValueKnown() : SetValueUnknown();
}

ULong32 UI_Popup::GetMaximumCharacters() const
{
    return mParts->edit.GetOptions().maximumCharacters;
}

void UI_Popup::SetMaximumCharacters(ULong32 count)
{
    SetLook_(count, mParts->edit.GetOptions().maximumCharacters);
}

Flags<ULong32> UI_Popup::GetEditTextFlags() const
{
    return mParts->edit.GetOptions().flags;
}

void UI_Popup::SetEditTextFlags(Flags<ULong32> flags)
{
    mParts->edit.GetOptions().flags = flags;
}

bool UI_Popup::GetLoseFocusOnPreMouseForEditControl() const
{
    return mParts->edit.GetOptions().losesFocusOnPreMouse;
}

void UI_Popup::SetLoseFocusOnPreMouseForEditControl(bool loses)
{
    mParts->edit.GetOptions().losesFocusOnPreMouse = loses;
}

void UI_Popup::InstallCreateInPlaceEditFunction(CreateEditFunction function)
{
    mParts->edit.GetOptions().create = std::move(function);
}

void UI_Popup::InstallRemoveInPlaceEditFunction(RemoveEditFunction function)
{
    mParts->edit.GetOptions().remove = std::move(function);
}

// Numbers

bool UI_Popup::IsNumeric() const
{
    return mParts->edit.GetNumber() != nullptr;
}

boost::intrusive_ptr<UI_NumberData> UI_Popup::GetNumberData() const
{
    return mParts->edit.GetNumber();
}

std::size_t UI_Popup::GetDecimalPlaces() const
{
    return mParts->edit.GetOptions().decimalPlaces;
}

void UI_Popup::SetDecimalPlaces(std::size_t count)
{
    mParts->edit.GetOptions().decimalPlaces = count;
    if (IsNumeric())
        GetNumberData()->SetDecimalPlaces(static_cast<Long32>(count));
}

bool UI_Popup::GetModifiedScrubbing() const
{
    return mParts->edit.GetOptions().scrubs;
}

void UI_Popup::SetModifiedScrubbing(bool on)
{
    mParts->edit.GetOptions().scrubs = on && IsNumeric();
}

// For subclasses

UI_TextEdit* UI_Popup::GetTextControl(bool allowNull) const
{
    return mParts->edit.Get(allowNull);
}

void UI_Popup::RemovePreviousInPlaceEdit(bool removeTimer)
{
    mParts->edit.Remove(removeTimer);
}

void UI_Popup::TextEditChanged(UI_InteractiveControlChangedMessage* message)
{
    mParts->edit.HandleChange(message);
}

void UI_Popup::HandleRefused_()
{
    mParts->choice.HandleRefused();
}

void UI_Popup::UpdateValueFromEdit()
{
    mParts->edit.ShowTypedChoice();
}

void UI_Popup::SearchFromEdit(UTF16String const& text)
{
    mParts->edit.Search(text);
}

void UI_Popup::UpdateValueFromString(UTF16String const& text)
{
    mParts->choice.ShowText(text);
}

void UI_Popup::UpdateEditFromValue()
{
    mParts->edit.ShowChoice();
}

void UI_Popup::SelectText()
{
    mParts->edit.SelectText();
}

} // namespace zylui::controls
