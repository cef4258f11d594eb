#include "zylui/popups/PopupEdit.h"

#include "entry/InPlaceEditor.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/numbers/Numbers.h"
#include "zylui/numbers/UI_NumberEdit.h"
#include "zylui/popups/UI_Popup.h"

#include <algorithm>
#include <cmath>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;
using zylcore::utility::SharedFunctions;

PopupEdit::PopupEdit(UI_Popup& popup, bool isNumeric)
    : number(isNumeric ? new UI_NumberData : nullptr)
    , mPopup(popup)
    , mEditor(new InPlaceEditor(
          popup, [this] { Open(ui::kFocusRestored); }, [this] { ShowValue(); }))
{
}

PopupEdit::~PopupEdit() = default;

// Coming and going

UI_TextEdit* PopupEdit::Get(bool allowNull) const
{
    return mEditor->Get(allowNull);
}

bool PopupEdit::IsOpen() const
{
    return mEditor->IsOpen();
}

bool PopupEdit::DoTimer(Long32 id)
{
    return mEditor->DoTimer(id, [this] { Remove(true); });
}

void PopupEdit::Open(ui::FocusChangeReason reason)
{
    auto const keepAlive = HoldIfCounted(&mPopup);
    if (IsOpen()) {
        Get(false)->UI_GainKeyboardFocus(reason);
        return;
    }
    Remove(false);
    boost::intrusive_ptr<UI_TextEdit> edit(
        SharedFunctions<CreateFunction>::CallOne(create, &mPopup));
    if (!edit) {
        edit = Make();
        edit->SetLoseFocusOnPreMouse(losesFocusOnPreMouse);
        mPopup.ChildPushBack(edit);
    }
    edit->UI_SetNodeID("UI_PopupTextEdit");
    edit->SetMargins(1, 0);
    edit->SetFont(mPopup.GetThemeFontName(0).c_str(), mPopup.GetFontSize());
    edit->UI_SetLocalRectF(GetRect());
    ShowValueIn(*edit);
    edit->SetDisplayBorder(false);
    edit->SetMaximumCharacters(maximumCharacters);
    mEditor->Open(
        edit, [this](UI_InteractiveControlChangedMessage* message) { Follow(message); }, reason);
    mPopup.UI_InvalidateAll();
}

boost::intrusive_ptr<UI_TextEdit> PopupEdit::Make() const
{
    if (!number)
        return new UI_TextEdit(flags, static_cast<EditTextAlignment>(mPopup.GetTextAlignment()));
    boost::intrusive_ptr<UI_NumberEdit> const edit(new UI_NumberEdit(*number, flags));
    edit->SetModifiedScrubbing(scrubs);
    edit->SetUseErrorState(scrubs);
    edit->SetDecimalPlaces(static_cast<Long32>(decimalPlaces));
    return edit;
}

RectT<float> PopupEdit::GetRect() const
{
    constexpr float kLineMargins = 6;

    RectT<float> rect =
        UI_Popup::GetPopupRectPair(mPopup.UI_GetLocalRectF(false), mPopup.GetArrowWidth()).first;
    float const inset = std::floor((rect.Height() - kLineMargins - mPopup.GetFontSize()) / 2);
    rect.Inset(0, std::max(inset, 0.f));
    float const indent = mPopup.mHasIcons ? static_cast<float>(mPopup.GetIconColumnWidth() + 3) : 0;
    rect.SetLeft(std::min(rect.Left() + indent + 1, rect.Right()));
    return rect;
}

void PopupEdit::Remove(bool removeTimer)
{
    if (!removeTimer && !Get(true))
        return;
    auto const keepAlive = HoldIfCounted(&mPopup);
    bool const wasOpen = IsOpen();
    mEditor->Remove([this](boost::intrusive_ptr<UI_TextEdit> const& edit) {
        if (remove && *remove)
            SharedFunctions<RemoveFunction>::CallOne(remove, &mPopup, edit.get());
        else
            mPopup.ChildRemove(edit);
    });
    if (wasOpen && mPopup.IsChanging()) // the field is at its end, which it would tell next
        mPopup.FinishWithNewValue();
}

void PopupEdit::Close(UI_TextEdit& edit)
{
    if (edit.UI_HasKeyboardFocus(false)) {
        if (mPopup.UI_WantsKeyboardFocus()) // the next Tab goes on from here
            mPopup.UI_Button::UI_GainKeyboardFocus(ui::kFocusRestored);
        else
            edit.UI_LoseKeyboardFocus(); // a field that hides hands it on to the next control
    }
    mEditor->Close(edit);
}

// From the field to the value

bool PopupEdit::HasTyped() const
{
    return mPopup.GetEditString() != mPopup.mDraft.GetKnown().textInField;
}

void PopupEdit::Follow(UI_InteractiveControlChangedMessage* message)
{
    using Message = UI_InteractiveControlChangedMessage;

    auto const keepAlive = HoldIfCounted(&mPopup);
    auto const run = [](auto const& tell) { zylcore::config::ErrorManager::Get().Run(tell); };
    auto const tellStep = [&] { mPopup.ContinueInteractiveChange(message->GetModKeys()); };
    boost::intrusive_ptr<UI_TextEdit> const edit(message->GetControlAs<UI_TextEdit>());
    auto const change = message->GetChangeMessage();
    if (change == Message::kBeginChange) {
        mPopup.KeepChoice();
        return mPopup.BeginInteractiveChange();
    }
    if (change == Message::kContinueChange) {
        mPopup.BeginInteractiveChange(); // where the field has opened within another one
        UTF16String const before = mPopup.GetValueString();
        TakeText();
        if (before != mPopup.GetEditString())
            run(tellStep);
        return;
    }
    if (change == Message::kFinishChange) {
        UTF16String const before = mPopup.GetValueString();
        if (number && before != edit->GetValue())
            TakeText(); // a sum becomes its result
        if (before != mPopup.GetValueString())
            run(tellStep);
        bool const hasNewValue = mPopup.IsChanging() // else the field was taken out
            && (mPopup.HasNewChoice() || HasTyped() || mPopup.GetAlwaysNotify());
        mPopup.FinishInteractiveChange();
        if (hasNewValue)
            run([&] { mPopup.FinishedUserChange(); });
    } else {
        mPopup.GoBackTo(mPopup.mDraft.GetKnown());
        mPopup.CancelInteractiveChange();
    }
    if (!edit->BeginsAgain()) // else an owner has sent people back
        Close(*edit);
}

void PopupEdit::TakeText()
{
    UI_TextEdit* const edit = Get(true);
    if (!edit || isManagedByClient) // a field that is removed tells its end, too
        return;
    auto const* const numberEdit = dynamic_cast<UI_NumberEdit const*>(edit);
    if (number && numberEdit && numberEdit->IsValueKnown())
        number->SetValue(numberEdit->GetValue());
    UTF16String text = edit->GetValue();
    bool const searches = mPopup.GetPopupType() == kPopupType_ExclusiveAndSearchable;
    if (!HasTyped() && !(searches && text.empty()))
        return mPopup.GoBackTo(mPopup.mDraft.GetKnown()); // several items may have the same text
    if (numberEdit && numberEdit->IsValueUnknown() && !edit->HasTyped())
        return; // the owner has chosen an item that is no number
    if (!searches)
        return mPopup.UpdateValueFromString(text);
    // What lies behind the caret is the rest of the item that was found last.
    auto const selection = edit->GetSelection();
    if (selection != std::make_pair(std::size_t{0}, text.size()))
        text.resize(std::min(selection.first, text.size()));
    Search(text);
}

void PopupEdit::Search(UTF16String const& text)
{
    if (isManagedByClient)
        return;
    std::size_t length = 0;
    long long found = mPopup.FindStringCaseInsensitive(text, length);
    if (text.empty()) {
        found = 0;
        while (mPopup.FindItem(found) && mPopup.IsItemDisabled(found))
            ++found;
    }
    if (mPopup.FindItem(found))
        mPopup.ShowItem(found);
    ShowValue();
    Get(false)->SetSelection({length, length});
}

// Numbers are read with the punctuation that the field writes.
Flags<unsigned short> PopupEdit::GetPunctuation() const
{
    using zylcore::utility::kFormatNoLocalization;
    Flags<unsigned short> punctuation;
    return punctuation.Set(
        kFormatNoLocalization, number && number->GetFormatFlags().IsSet(kFormatNoLocalization));
}

double PopupEdit::ReadNumber(UTF16String const& text) const
{
    return zylcore::utility::Calculate(text, GetPunctuation());
}

// "10" and "10.0" are the same number.
bool PopupEdit::IsSame(UTF16String const& a, UTF16String const& b) const
{
    return a == b || (number && ReadNumber(a) == ReadNumber(b));
}

long long PopupEdit::FindItem(UTF16String const& text) const
{
    long long const exact = mPopup.FindStringExact(text);
    if (exact >= 0 || !number)
        return exact;
    double const wanted = ReadNumber(text);
    auto const& items = mPopup.GetItems();
    auto const found = std::find_if(items.begin(), items.end(),
        [&](auto const& item) { return ReadNumber(item.text) == wanted; });
    return found == items.end() ? -1 : found - items.begin();
}

// From the value to the field

void PopupEdit::ShowValueIn(UI_TextEdit& edit) const
{
    auto* const numberEdit = dynamic_cast<UI_NumberEdit*>(&edit);
    UTF16String const text = mPopup.GetKnownValueString();
    double const value = zylcore::utility::StringToNumber(text, GetPunctuation());
    if (number)
        number->SetText(text); // which keeps the digits that it does not show
    if (!numberEdit)
        edit.SetValue(text);
    else if (std::isnan(value))
        edit.SetValueUnknown();
    else
        numberEdit->SetValue(number ? number->GetValue() : value);
}

void PopupEdit::SelectText()
{
    if (mPopup.GetPopupType() == kPopupType_AllowCustom)
        Get(false)->SelectAll();
    else
        Get(false)->SetSelection({0, 0});
}

} // namespace zylui::controls
