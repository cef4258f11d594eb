#include "zylui/numbers/UI_NumberEdit.h"

#include "zylcore/errors/ErrorManager.h"
#include "zylcore/numbers/Numbers.h"
#include "zylcore/text/Text.h"
#include "zylui/utility/Sounds.h"

#include <cmath>
#include <utility>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

namespace {

bool IsSameNumber(double a, double b)
{
    return a == b || (std::isnan(a) && std::isnan(b));
}

UTF16String Trim(UTF16String const& text)
{
    using zylcore::utility::kNumberBlanks;
    std::size_t const start = text.find_first_not_of(kNumberBlanks);
    return start == UTF16String::npos
        ? UTF16String()
        : text.substr(start, text.find_last_not_of(kNumberBlanks) + 1 - start);
}

// Typed text may have the unit at either end.
UTF16String WithoutUnit(UTF16String const& text, UTF16String const& unit)
{
    UTF16String const trimmed = Trim(text);
    if (unit.empty() || trimmed.size() < unit.size())
        return trimmed;
    std::size_t const rest = trimmed.size() - unit.size();
    if (zylcore::utility::EqualIgnoringCase(trimmed.substr(rest), unit))
        return Trim(trimmed.substr(0, rest));
    if (zylcore::utility::EqualIgnoringCase(trimmed.substr(0, unit.size()), unit))
        return Trim(trimmed.substr(unit.size()));
    return trimmed;
}

} // namespace

UI_NumberEdit::UI_NumberEdit(Flags<ULong32> editFlags, bool isCustomControl)
    : UI_NumberEdit(UI_NumberData(), editFlags, isCustomControl)
{
}

UI_NumberEdit::UI_NumberEdit(
    UI_NumberData const& data, Flags<ULong32> editFlags, bool isCustomControl)
    : UI_TextEdit(editFlags, kEditTextAlignment_Left, isCustomControl)
    , UI_NumberSupport(data)
{
    UI_SetNodeID("UI_NumberEdit");
    SetUnknownStateText(UTF16String());
    NotifyWhenChangedInteractively(Callback(
        [this](UI_InteractiveControlChangedMessage* message) { TextEditChanged(message); }));
    UpdateStringFromValue(false, true);
}

// Value and limits

void UI_NumberEdit::SetValue(double value)
{
    bool const wasUnknown = IsValueUnknown();
    double const old = mNumber.GetValue();
    if (!wasUnknown && value == old)
        return;

    ChangeByOwner([&] {
        SetValueKnown();
        bool const isOutside = mNumber.SetValue(value);
        if (mUseErrorState && !mIsTyped)
            SetErrorState(isOutside);
        if (wasUnknown || !IsSameNumber(mNumber.GetValue(), old))
            ShowValue();
    });
}

void UI_NumberEdit::SetValueAndText(double value)
{
    auto const keepAlive = HoldIfCounted(this);
    SetValueKnown();
    SendSpecialStateChange(-1);
    mNumber.SetValue(KeepOwnersValue(value));
    ShowChoice();
}

void UI_NumberEdit::SetValueUnknown()
{
    ChangeByOwner([this] {
        UI_TextEdit::SetValueUnknown();
        mIsTyped = mIsTyped && UI_TextEdit::GetValue() != GetUnknownStateText();
    });
}

// An unknown value keeps its number within the limits, too.
template <class Change> void UI_NumberEdit::ChangeLimits(Change change)
{
    double const old = mNumber.GetValue();
    change();
    if (IsValueKnown() && !IsSameNumber(mNumber.GetValue(), old))
        UpdateStringFromValue(true, false);
}

void UI_NumberEdit::SetMinValue(double minimum)
{
    ChangeLimits([&] { mNumber.SetMinValue(minimum); });
}

void UI_NumberEdit::SetMaxValue(double maximum)
{
    ChangeLimits([&] { mNumber.SetMaxValue(maximum); });
}

void UI_NumberEdit::SetMinMaxValue(double minimum, double maximum, double value)
{
    ChangeLimits([&] { mNumber.SetMinMaxValue(minimum, maximum, value); });
}

// The text

UTF16String UI_NumberEdit::GetShownText() const
{
    UTF16String text = mNumber.GetText();
    if (text.empty())
        return text;
    bool const showsPositive =
        GetValue() > 0 && text.find_first_of(L"123456789") != UTF16String::npos;
    if (mAlwaysShowSign && showsPositive && text[0] != L'+')
        text.insert(0, 1, L'+');
    if (mInlineUnit.empty())
        return text;
    return mInlineUnitFirst ? mInlineUnit + L" " + text : text + L" " + mInlineUnit;
}

void UI_NumberEdit::UpdateStringFromValue(bool sendTextChange, bool force)
{
    if (mIsTyped && !force)
        return;
    mIsTyped = false;
    if (IsValueUnknown()) {
        ShowText(GetUnknownStateText());
        return;
    }
    bool const isNew = ShowText(GetShownText());
    mOwnText = UI_TextEdit::GetValue();
    if (isNew && sendTextChange)
        GetTextEdit()->SendChangeNotification();
}

// The text was made before there was a subclass to say what shows.
void UI_NumberEdit::UI_NodeChanged(NodeChange change)
{
    UI_TextEdit::UI_NodeChanged(change);
    if (change == kNodeChangeParent && std::exchange(mIsNew, false))
        ShowValue();
}

void UI_NumberEdit::SetAlwaysShowSign(bool show)
{
    mAlwaysShowSign = show;
    ShowValue();
}

void UI_NumberEdit::SetInlineUnit(UTF16String const& unit, bool unitFirst)
{
    mInlineUnit = unit;
    mInlineUnitFirst = unitFirst;
    ShowValue();
}

void UI_NumberEdit::SetAllowEmptyNumberField(bool allow)
{
    mAllowEmptyNumberField = allow;
    mNumber.ShowEmptyForNan(allow);
    ShowValue();
}

// Editing

UI_NumberEdit::State UI_NumberEdit::GetState() const
{
    return {GetValue(), IsValueUnknown(), GetValueAsSpecial(), UI_TextEdit::GetValue()};
}

bool UI_NumberEdit::IsStill(State const& state) const
{
    return IsValueUnknown() == state.isUnknown && GetValueAsSpecial() == state.special
        && (state.isUnknown || IsSameNumber(GetValue(), state.value));
}

bool UI_NumberEdit::IsNearly(State const& state) const
{
    return IsValueKnown() && !state.isUnknown && GetValueAsSpecial() == state.special
        && static_cast<float>(GetValue()) == static_cast<float>(state.value);
}

void UI_NumberEdit::Restore(State const& state)
{
    mNumber.SetValue(KeepOwnersValue(state.value));
    SendSpecialStateChange(state.special);
    if (!state.isUnknown)
        return SetValueKnown();
    if (IsValueUnknown())
        return;
    mIsTyped = false;
    State const start = std::exchange(mStart, GetState()); // it is not the owner who sets this
    SetValueUnknown();
    mStart = start;
    ShowText(state.text);
}

void UI_NumberEdit::RestoreStart()
{
    if (IsChangePending())
        Restore(State(mStart));
}

void UI_NumberEdit::GoOnFromHere()
{
    mStart = GetState();
    if (!mIsTyped)
        return UI_TextEdit::GoOnFromHere();
    mStart.text = GetShownText();
    SetOwnersText(mStart.text);
}

void UI_NumberEdit::RewriteTexts()
{
    if (IsChangePending() && !mStart.isUnknown) {
        State const present = GetState();
        State start = mStart;
        Restore(start);
        UpdateStringFromValue(false, /*force=*/true);
        UI_TextEdit::GoOnFromHere();
        start.text = UI_TextEdit::GetValue();
        Restore(present);
        mStart = start;
    }
    UpdateStringFromValue(false, /*force=*/true);
}

// A step or a choice in place of typing: the next key replaces it.
void UI_NumberEdit::ShowChoice(bool sendTextChange)
{
    SetErrorState(false);
    UpdateStringFromValue(sendTextChange, /*force=*/true);
    SelectAll();
}

// The field's own text stands for the value with all its digits. The one for unknown values may
// look like a number, too, which people may type.
bool UI_NumberEdit::ShowsValue(UTF16String const& text) const
{
    if (IsValueUnknown() && text.empty())
        return true;
    return !mIsTyped && text == (IsValueUnknown() ? GetUnknownStateText() : mOwnText);
}

// The value of a number or sum, with the punctuation that the field shows. Not-a-number for others.
// People also type the unit from the label beside it.
double UI_NumberEdit::Read(UTF16String const& text, bool* isEmpty) const
{
    using namespace zylcore::utility;

    UTF16String number = WithoutUnit(text, mInlineUnit);
    if (isEmpty)
        *isEmpty = number.empty();
    mNumber.ReplaceCustomSignStrings(number);
    mNumber.ReplaceOtherCustomStrings(number);
    Flags<unsigned short> options(kCalculateSkipUnits);
    options.Set(kFormatNoLocalization, GetFormatFlags().IsSet(kFormatNoLocalization));
    return HasNumericChars(number) ? Calculate(number, options) : std::nan("");
}

// Answers whether the text stands for a value within the limits, or may become one.
bool UI_NumberEdit::TakeText(bool atEnd)
{
    UTF16String const text = UI_TextEdit::GetValue();
    bool isWrong = false;
    if (!ShowsValue(text)) {
        if (IsChangePending() && text == mStart.text)
            RestoreStart();
        else
            isWrong = !TakeTypedText(text, atEnd);
    }
    if (isWrong && mUseErrorState && atEnd)
        utility::Beep();
    SetErrorState(isWrong && mUseErrorState && !atEnd);
    return !isWrong;
}

bool UI_NumberEdit::TakeTypedText(UTF16String const& text, bool atEnd)
{
    bool isEmpty = false;
    double number = Read(text, &isEmpty);
    if (std::isnan(number) && !(isEmpty && mAllowEmptyNumberField)) {
        if (!atEnd)
            return true; // half a sum: the last number stays
        if (!isEmpty || mModifiedScrubbing) {
            RestoreStart();
            if (isEmpty && !mUseErrorState)
                utility::Beep();
            return false;
        }
        number = 0;
    }
    SetValueKnown();
    bool const isOutside = mNumber.SetValue(number);
    if (!atEnd && text.find(L'=') != UTF16String::npos) { // asks for the result
        UpdateStringFromValue(false, /*force=*/true);
        std::size_t const end = UI_TextEdit::GetValue().size();
        SetSelection({end, end});
    }
    return !isOutside;
}

void UI_NumberEdit::TextEditChanged(UI_InteractiveControlChangedMessage* message)
{
    switch (message->GetChangeMessage()) {
    case UI_InteractiveControlChangedMessage::kBeginChange:
        mIsTyped = false;
        GoOnFromHere();
        break;
    case UI_InteractiveControlChangedMessage::kContinueChange:
        if (IsChanging()) // else it is the last number that came back at the end
            mIsTyped = mIsTyped || IsValueUnknown() || UI_TextEdit::GetValue() != mOwnText;
        if (mWantsInPlaceLiveUpdate)
            TakeText(/*atEnd=*/false);
        break;
    case UI_InteractiveControlChangedMessage::kFinishChange:
        FinishEdit();
        break;
    case UI_InteractiveControlChangedMessage::kCancelChange:
        RestoreStart();
        SetErrorState(false);
        UpdateStringFromValue(false, /*force=*/true);
        break;
    }
}

void UI_NumberEdit::FinishEdit()
{
    State const told = GetState();
    TakeText(/*atEnd=*/true);
    if (mWantsInPlaceLiveUpdate && IsNearly(told)) // the owner keeps what he heard as a float
        Restore(told);
    UpdateStringFromValue(false, /*force=*/true);
    // For those who only follow the steps. One that fails must not leave the change open.
    if (mWantsInPlaceLiveUpdate && !IsStill(told))
        zylcore::config::ErrorManager::Get().Run(
            [this] { ContinueInteractiveChange(Flags<unsigned char>()); });
    SetHasNewValue(!IsStill(mStart));
}

void UI_NumberEdit::BeginInteractiveChangeWithText(UTF16String const& text)
{
    auto const keepAlive = HoldIfCounted(this);
    if (!IsChangePending()) // with the focus it has begun
        BeginInteractiveChange();
    ShowText(text);
    GetTextEdit()->SendChangeNotification();
}

bool UI_NumberEdit::Acc_PutValue(UTF16String const& value)
{
    if (IsReadOnly() || IsDisabled())
        return false;
    bool isTaken = false;
    ChangeInOneStep([&] {
        State const old = GetState();
        ShowText(value);
        isTaken = TakeText(/*atEnd=*/true);
        ShowChoice();
        if (IsStill(old))
            return false;
        isTaken = true; // as far as the limits allow
        GetTextEdit()->SendChangeNotification();
        return true;
    });
    return isTaken;
}

} // namespace zylui::controls
