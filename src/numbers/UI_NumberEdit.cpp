#include "zylui/numbers/UI_NumberEdit.h"

#include "ui/AnsweringPeople.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/numbers/Numbers.h"
#include "zylcore/text/Text.h"
#include "zylui/utility/Sounds.h"

#include <cmath>
#include <utility>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

namespace {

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
    if (IsSetInVain({{}, false, value}))
        return;
    FieldValue const old = GetNumber();
    if (!old.isUnknown && value == mNumber.GetValue() && old.special == -1) {
        bool const isNews = IsEditing() && HasBegun() && GetSetter() == SetBy::kOwner
            && ui::IsAnsweringPeople(); // such as the next record, which has what they typed
        if (isNews && !(Read(UI_TextEdit::GetValue()) == value)) // or half a sum, or nothing
            ShowChoice();
        if (isNews)
            GoOnFromHere();
        return;
    }

    ChangeByOwner([&] {
        SetValueKnown();
        bool const isOutside = mNumber.SetValue(value);
        SendSpecialStateChange(-1);
        if (!GetDraft().IsTyped())
            MarkWrong(isOutside);
        if (!IsStill(old))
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

// For owners who keep all fields as texts. What answers a step stands as people might have typed
// it.
void UI_NumberEdit::SetLabelText(UTF16String const& text)
{
    SetBy const by = IsEditing() || IsChanging() ? GetSetter() : SetBy::kOwner;
    if (by != SetBy::kOwner) {
        if (ShowText(text))
            GetDraft().Type();
        return;
    }
    if (IsSetInVain({text}))
        return;
    FieldValue const old = GetNumber();
    ChangeByOwner([&] {
        AcceptTypedText(text, /*atEnd=*/false);
        ShowValue();
    });
    bool const isNone = IsStill(old) && !zylcore::utility::HasNumericChars(text);
    if (isNone && !GetDraft().IsTyped())
        ShowText(text);
}

// An unknown value keeps its number within the limits, too.
template <class Change> void UI_NumberEdit::ChangeLimits(Change change)
{
    FieldValue const old = GetNumber();
    change();
    if (!IsStill(old))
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
    if (GetDraft().IsTyped() && !force)
        return;
    if (GetDraft().IsTyped())
        GetDraft().Choose();
    if (IsValueUnknown()) {
        ShowText(GetUnknownStateText());
        return;
    }
    if (ShowText(GetShownText()) && sendTextChange)
        ContinueInteractiveChange(Flags<unsigned char>());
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

FieldValue UI_NumberEdit::GetFieldValue() const
{
    FieldValue value = GetNumber();
    value.text = UI_TextEdit::GetValue();
    return value;
}

bool UI_NumberEdit::IsNearly(FieldValue const& value) const
{
    return IsValueKnown() && !value.isUnknown && GetValueAsSpecial() == value.special
        && static_cast<float>(GetValue()) == static_cast<float>(value.number.value_or(0));
}

bool UI_NumberEdit::HasBegun() const
{
    return GetDraft().IsTyped() || !IsStill(GetDraft().GetKnown());
}

void UI_NumberEdit::Restore(FieldValue const& value)
{
    if (value.number)
        mNumber.SetValue(KeepOwnersValue(*value.number));
    SendSpecialStateChange(value.special);
    if (value.isUnknown)
        UI_InteractiveControlView::SetValueUnknown(); // and leaves typed text alone
    else
        SetValueKnown();
}

void UI_NumberEdit::RestoreStart()
{
    if (IsChangePending())
        Restore(FieldValue(GetDraft().GetKnown()));
}

void UI_NumberEdit::GoOnFromHere()
{
    if (!GetDraft().IsTyped())
        return KeepValue();
    FieldValue known = GetFieldValue();
    known.text = GetShownText();
    GetDraft().SetKnown(std::move(known));
}

// What owners set counts with the limits of the field, so that is tried first. Those who keep
// floats give back what they heard.
void UI_NumberEdit::ChangeByOwner(std::function<void()> const& change)
{
    if (!IsEditing() || (IsChangePending() && !IsChanging())) // or he hears of an end
        return change();
    FieldValue const before = GetFieldValue();
    bool const hadBegun = HasBegun();
    bool const wasWrong = GetErrorState();
    auto const selection = GetSelection();
    change();
    SetBy const by = !hadBegun ? SetBy::kOwner : IsNearly(before) ? SetBy::kAnswer : GetSetter();
    FieldValue set = GetNumber();
    set.text = GetShownText();
    if (!GetDraft().Set(set, by, ui::IsAnsweringPeople())) {
        Restore(before);
        ShowValue(); // of a step
        SetSelection(selection);
        if (hadBegun)
            MarkWrong(wasWrong);
    } else if (by == SetBy::kOwner) {
        if (hadBegun || before.text.empty()) // the caret stood where the number is now
            ShowChoice();
    } else if (!IsStill(before)) {
        GetDraft().Choose(); // at the end the corrected number counts, unless people type on
    }
}

void UI_NumberEdit::RewriteTexts()
{
    if (IsChangePending() && !GetDraft().GetKnown().isUnknown) {
        FieldValue const present = GetNumber();
        RestoreStart();
        UpdateStringFromValue(false, /*force=*/true);
        GetDraft().SetKnown(GetFieldValue());
        Restore(present);
    }
    UpdateStringFromValue(false, /*force=*/true);
}

// A step or a choice in place of typing: the next key replaces it.
void UI_NumberEdit::ShowChoice(bool sendTextChange)
{
    MarkWrong(false);
    UpdateStringFromValue(sendTextChange, /*force=*/true);
    SelectAll();
    if (IsStill(GetDraft().GetKnown()))
        GetDraft().Withdraw();
    else
        GetDraft().Choose();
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
bool UI_NumberEdit::AcceptText(bool atEnd)
{
    UTF16String const text = UI_TextEdit::GetValue();
    bool isWrong = false;
    if (GetDraft().IsTyped() && !(IsValueUnknown() && Trim(text).empty())) {
        // The mark of an unknown value may look like a number, too, which people may type.
        FieldValue const& known = GetDraft().GetKnown();
        if (IsChangePending()
            && (GetTextEdit()->IsTakingBack()
                || text == (known.isUnknown ? UTF16String() : known.text))) {
            RestoreStart();
            if (IsValueUnknown())
                GetDraft().Withdraw();
        } else {
            isWrong = !AcceptTypedText(text, atEnd);
        }
    }
    if (isWrong && mUseErrorState && atEnd)
        utility::Beep();
    MarkWrong(isWrong && !atEnd);
    return !isWrong;
}

bool UI_NumberEdit::AcceptTypedText(UTF16String const& text, bool atEnd)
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

bool UI_NumberEdit::AcceptStep()
{
    bool const wasKnown = IsValueKnown();
    if (mWantsInPlaceLiveUpdate)
        AcceptText(/*atEnd=*/false);
    if (!IsChangePending()) // the program has typed for people who are elsewhere
        GetDraft().Choose();
    return wasKnown || IsValueKnown() || !IsChanging(); // the end tells only what is new
}

void UI_NumberEdit::TextEditChanged(UI_InteractiveControlChangedMessage* message)
{
    switch (message->GetChangeMessage()) {
    case UI_InteractiveControlChangedMessage::kBeginChange:
        if (!IsEditing()) // else it is known, and there may be a first letter
            KeepValue();
        break;
    case UI_InteractiveControlChangedMessage::kContinueChange:
        break; // AcceptStep() has seen to it
    case UI_InteractiveControlChangedMessage::kFinishChange:
        FinishEdit();
        break;
    case UI_InteractiveControlChangedMessage::kCancelChange:
        RestoreStart();
        MarkWrong(false);
        UpdateStringFromValue(false, /*force=*/true);
        break;
    }
}

void UI_NumberEdit::FinishEdit()
{
    FieldValue const told = GetNumber();
    RewriteAtEnd([&] {
        bool const wasEmpty = UI_TextEdit::GetValue().empty();
        AcceptText(/*atEnd=*/true);
        if (mWantsInPlaceLiveUpdate && IsNearly(told)) // the owner keeps what he heard as a float
            Restore(told);
        UpdateStringFromValue(false, /*force=*/true);
        if (wasEmpty)
            SelectAll(); // gives way to what people type, if they go on here
    });
    // For those who only follow the steps. One that fails must not leave the change open.
    if (mWantsInPlaceLiveUpdate && !IsStill(told))
        zylcore::config::ErrorManager::Get().Run(
            [this] { ContinueInteractiveChange(Flags<unsigned char>()); });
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
    bool isAccepted = false;
    TypeAtOnce([&] {
        bool const isNew = AcceptWholeText(value, isAccepted);
        if (isNew)
            ContinueInteractiveChange(Flags<unsigned char>());
        return isNew;
    });
    return isAccepted;
}

bool UI_NumberEdit::AcceptWholeText(UTF16String const& text, bool& isAccepted)
{
    FieldValue const old = GetNumber();
    ShowText(text);
    GetDraft().Type();
    isAccepted = AcceptText(/*atEnd=*/true);
    ShowChoice();
    bool const isNew = !IsStill(old);
    isAccepted = isAccepted || isNew; // as far as the limits allow
    return isNew;
}

} // namespace zylui::controls
