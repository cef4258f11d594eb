#include "zylui/numbers/UI_NumberEdit.h"

#include "ui/AnsweringPeople.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/numbers/Numbers.h"
#include "zylcore/objects/ScIncDec.h"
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
    NotifyWhenChangedInteractively(Callback([this](UI_InteractiveControlChangedMessage* message) {
        if (message->GetChangeMessage() != message->kContinueChange) // see AcceptStep_()
            TextEditChanged(message);
    }));
    Show_(/*sendTextChange=*/false, /*force=*/true);
}

// Value and limits

void UI_NumberEdit::SetValue(double value)
{
    bool const isByPeople = IsSetByPeople_();
    if (!isByPeople && IsSetInVain_({{}, false, ToKept_(value)}))
        return;
    FieldValue const old = GetState_();
    if (!isByPeople && !old.isUnknown && value == mNumber.GetValue() && old.special == -1) {
        bool const isNews = IsEditing() && HasBegun_() && GetSetter_() == SetBy::kOwner
            && ui::IsAnsweringPeople(); // such as the next record, which has what they typed
        if (isNews && !(Read_(UI_TextEdit::GetValue()) == value)) // or half a sum, or nothing
            ShowChoice_();
        if (isNews)
            GoOnFromHere();
        return;
    }

    ChangeByOwner_([&] {
        SetValueKnown();
        bool const isOutside = mNumber.SetValue(value);
        SendSpecialStateChange_(-1);
        if (!GetDraft_().IsTyped())
            MarkWrong_(isOutside);
        if (!IsStill_(old))
            ShowValue_();
    });
}

void UI_NumberEdit::SetValueUnknown()
{
    if (mShowing > 0)
        ShowText_(GetUnknownStateText());
    else
        UI_TextEdit::SetValueUnknown();
}

// For owners who keep all fields as texts. What answers a step stands as people might have typed
// it.
void UI_NumberEdit::SetLabelText(UTF16String const& text)
{
    if (mShowing > 0) { // a subclass says how the number looks
        ShowText_(text);
        return;
    }
    SetBy const by = IsEditing() || IsChanging_() ? GetSetter_() : SetBy::kOwner;
    if (by != SetBy::kOwner) {
        if (ShowText_(text))
            GetDraft_().Type();
        return;
    }
    if (IsSetInVain_({text}))
        return;
    FieldValue const old = GetState_();
    ChangeByOwner_([&] {
        AcceptTypedText(text, /*atEnd=*/false);
        ShowValue_();
    });
    bool const isNone = IsStill_(old) && !zylcore::utility::HasNumericChars(text);
    if (isNone && !GetDraft_().IsTyped())
        ShowText_(text);
}

// An unknown value keeps its number within the limits, too.
template <class Change> void UI_NumberEdit::ChangeLimits_(Change change)
{
    FieldValue const old = GetState_();
    change();
    if (!IsStill_(old))
        Show_(/*sendTextChange=*/true, /*force=*/false);
}

void UI_NumberEdit::SetMinValue(double minimum)
{
    ChangeLimits_([&] { mNumber.SetMinValue(minimum); });
}

void UI_NumberEdit::SetMaxValue(double maximum)
{
    ChangeLimits_([&] { mNumber.SetMaxValue(maximum); });
}

void UI_NumberEdit::SetMinMaxValue(double minimum, double maximum, double value)
{
    ChangeLimits_([&] { mNumber.SetMinMaxValue(minimum, maximum, value); });
}

// The text

UTF16String UI_NumberEdit::GetShownText_() const
{
    UTF16String text = mNumber.GetText();
    if (text.empty())
        return text;
    bool const showsPositive =
        mNumber.GetValue() > 0 && text.find_first_of(L"123456789") != UTF16String::npos;
    if (mAlwaysShowSign && showsPositive && text[0] != L'+')
        text.insert(0, 1, L'+');
    if (mInlineUnit.empty())
        return text;
    return mInlineUnitFirst ? mInlineUnit + L" " + text : text + L" " + mInlineUnit;
}

void UI_NumberEdit::Show_(bool sendTextChange, bool force)
{
    zylcore::utility::ScIncDec<int> const showing(&mShowing);
    UpdateStringFromValue(sendTextChange, force);
}

void UI_NumberEdit::UpdateStringFromValue(bool sendTextChange, bool force)
{
    if (IsEditing() && GetDraft_().IsTyped() && !force)
        return;
    if (GetDraft_().IsTyped())
        GetDraft_().Choose();
    if (IsValueUnknown()) {
        zylcore::utility::ScIncDec<int> const showing(&mShowing);
        return SetValueUnknown();
    }
    bool const isNew = WriteText_();
    if (sendTextChange && (isNew || force))
        ContinueInteractiveChange(Flags<unsigned char>());
}

bool UI_NumberEdit::IsAsMade_() const
{
    return mIsNew && IsValueKnown() && UI_TextEdit::GetValue() == UI_NumberEdit::GetShownText_();
}

void UI_NumberEdit::UI_NodeChanged(NodeChange change)
{
    UI_TextEdit::UI_NodeChanged(change);
    if (change != kNodeChangeParent)
        return;
    if (IsAsMade_())
        ShowValue_();
    mIsNew = false;
}

void UI_NumberEdit::SetAlwaysShowSign(bool show)
{
    mAlwaysShowSign = show;
    ShowValue_();
}

void UI_NumberEdit::SetInlineUnit(UTF16String const& unit, bool unitFirst)
{
    mInlineUnit = unit;
    mInlineUnitFirst = unitFirst;
    ShowValue_();
}

void UI_NumberEdit::SetAllowEmptyNumberField(bool allow)
{
    mAllowEmptyNumberField = allow;
    mNumber.ShowEmptyForNan(allow);
    ShowValue_();
}

// Editing

FieldValue UI_NumberEdit::GetFieldValue_() const
{
    FieldValue value = GetState_();
    value.text = UI_TextEdit::GetValue();
    return value;
}

bool UI_NumberEdit::IsNearly_(FieldValue const& value) const
{
    return IsValueKnown() && !value.isUnknown && GetValueAsSpecial() == value.special
        && static_cast<float>(GetKept_()) == static_cast<float>(value.number.value_or(0));
}

bool UI_NumberEdit::HasBegun_() const
{
    return GetDraft_().IsTyped() || !IsStill_(GetDraft_().GetKnown());
}

void UI_NumberEdit::SetState_(FieldValue const& value)
{
    if (value.number)
        SetKept_(*value.number);
    SendSpecialStateChange_(value.special);
    if (value.isUnknown)
        UI_InteractiveControlView::SetValueUnknown(); // and leaves typed text alone
    else
        SetValueKnown();
}

void UI_NumberEdit::RestoreStart_()
{
    if (IsChangePending())
        SetState_(FieldValue(GetDraft_().GetKnown()));
}

void UI_NumberEdit::GoOnFromHere()
{
    if (!GetDraft_().IsTyped())
        return KeepValue_();
    FieldValue known = GetFieldValue_();
    known.text = GetShownText_();
    GetDraft_().SetKnown(std::move(known));
}

// What owners set counts with the limits of the field, so that is tried first. Those who keep
// floats give back what they heard.
void UI_NumberEdit::ChangeByOwner_(std::function<void()> const& change)
{
    if (IsSetByPeople_()) {
        change();
        return ShowChoice_();
    }
    if (!IsEditing() || (IsChangePending() && !IsChanging_())) // or he hears of an end
        return change();
    FieldValue const before = GetFieldValue_();
    bool const hadBegun = HasBegun_();
    bool const wasWrong = GetErrorState();
    auto const selection = GetSelection();
    change();
    SetBy by = GetSetter_();
    if (by != SetBy::kPeople)
        by = !hadBegun ? SetBy::kOwner : IsNearly_(before) ? SetBy::kAnswer : by;
    FieldValue set = GetState_();
    set.text = GetShownText_();
    if (!GetDraft_().Set(set, by, ui::IsAnsweringPeople())) {
        SetState_(before);
        ShowValue_(); // of a step
        SetSelection(selection);
        if (hadBegun)
            MarkWrong_(wasWrong);
    } else if (by == SetBy::kOwner) {
        if (hadBegun || before.text.empty()) // the caret stood where the number is now
            ShowChoice_();
    } else if (!IsStill_(before)) {
        GetDraft_().Choose(); // at the end the corrected number counts, unless people type on
    }
}

void UI_NumberEdit::RewriteTexts_()
{
    if (IsChangePending() && !GetDraft_().GetKnown().isUnknown) {
        FieldValue const present = GetState_();
        RestoreStart_();
        Show_(/*sendTextChange=*/false, /*force=*/true);
        GetDraft_().SetKnown(GetFieldValue_());
        SetState_(present);
    }
    Show_(/*sendTextChange=*/false, /*force=*/true);
}

// A step or a choice in place of typing: the next key replaces it.
void UI_NumberEdit::ShowChoice_(bool sendTextChange)
{
    MarkWrong_(false);
    Show_(sendTextChange, /*force=*/true);
    SelectAll();
    if (IsStill_(GetDraft_().GetKnown()))
        GetDraft_().Withdraw();
    else
        GetDraft_().Choose();
}

// The value of a number or sum, with the punctuation that the field shows. Not-a-number for others.
// People also type the unit from the label beside it.
double UI_NumberEdit::Read_(UTF16String const& text, bool* isEmpty) const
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
bool UI_NumberEdit::AcceptText_(bool atEnd)
{
    UTF16String const text = UI_TextEdit::GetValue();
    bool isWrong = false;
    if (GetDraft_().IsTyped() && !(IsValueUnknown() && Trim(text).empty())) {
        // The mark of an unknown value may look like a number, too, which people may type.
        FieldValue const& known = GetDraft_().GetKnown();
        if (IsChangePending()
            && (GetTextEdit()->IsTakingBack_()
                || text == (known.isUnknown ? UTF16String() : known.text))) {
            RestoreStart_();
            if (IsValueUnknown())
                GetDraft_().Withdraw();
        } else {
            isWrong = !AcceptTypedText(text, atEnd);
        }
    }
    if (isWrong && mUseErrorState && atEnd)
        utility::Beep();
    MarkWrong_(isWrong && !atEnd);
    return !isWrong;
}

bool UI_NumberEdit::AcceptTypedText(UTF16String const& text, bool atEnd)
{
    bool isEmpty = false;
    double number = Read_(text, &isEmpty);
    if (std::isnan(number) && !(isEmpty && mAllowEmptyNumberField)) {
        if (!atEnd)
            return true; // half a sum: the last number stays
        if (!isEmpty || mModifiedScrubbing) {
            RestoreStart_();
            if (mModifiedScrubbing && !mUseErrorState && !zylcore::utility::HasNumericChars(text))
                utility::Beep();
            return false;
        }
        number = 0;
    }
    SetValueKnown();
    bool const isOutside = mNumber.SetValue(number);
    if (!atEnd && text.find(L'=') != UTF16String::npos) { // asks for the result
        Show_(/*sendTextChange=*/false, /*force=*/true);
        std::size_t const end = UI_TextEdit::GetValue().size();
        SetSelection({end, end});
    }
    return !isOutside;
}

void UI_NumberEdit::UpdateValueFromEdit()
{
    if (UI_TextEdit::GetValue() != GetShownText_())
        GetDraft_().Type();
    AcceptText_(/*atEnd=*/false);
}

bool UI_NumberEdit::AcceptStep_(UI_InteractiveControlChangedMessage& step)
{
    bool const wasKnown = IsValueKnown();
    TextEditChanged(&step);
    if (!IsChangePending()) // the program has typed for people who are elsewhere
        GetDraft_().Choose();
    bool const makesValue = IsValueKnown()
        || (!mWantsInPlaceLiveUpdate && zylcore::utility::HasNumericChars(UI_TextEdit::GetValue()));
    return wasKnown || makesValue || !IsChanging_(); // the end tells only what is new
}

void UI_NumberEdit::TextEditChanged(UI_InteractiveControlChangedMessage* message)
{
    switch (message->GetChangeMessage()) {
    case UI_InteractiveControlChangedMessage::kBeginChange:
        if (!IsEditing()) // else it is known, and there may be a first letter
            KeepValue_();
        break;
    case UI_InteractiveControlChangedMessage::kContinueChange:
        if (mWantsInPlaceLiveUpdate)
            AcceptText_(/*atEnd=*/false);
        break;
    case UI_InteractiveControlChangedMessage::kFinishChange:
        FinishEdit_();
        break;
    case UI_InteractiveControlChangedMessage::kCancelChange:
        RestoreStart_();
        MarkWrong_(false);
        Show_(/*sendTextChange=*/false, /*force=*/true);
        break;
    }
}

void UI_NumberEdit::FinishEdit_()
{
    FieldValue const told = GetState_();
    RewriteAtEnd_([&] {
        bool const wasEmpty = UI_TextEdit::GetValue().empty();
        AcceptText_(/*atEnd=*/true);
        if (mWantsInPlaceLiveUpdate && IsNearly_(told)) // the owner keeps what he heard as a float
            SetState_(told);
        Show_(/*sendTextChange=*/false, /*force=*/true);
        if (wasEmpty)
            SelectAll(); // gives way to what people type, if they go on here
    });
    // For those who only follow the steps. One that fails must not leave the change open.
    if (mWantsInPlaceLiveUpdate && !IsStill_(told))
        zylcore::config::ErrorManager::Get().Run(
            [this] { ContinueInteractiveChange(Flags<unsigned char>()); });
}

void UI_NumberEdit::BeginInteractiveChangeWithText(UTF16String const& text)
{
    auto const keepAlive = HoldIfCounted(this);
    if (!IsChangePending()) // with the focus it has begun
        BeginInteractiveChange();
    ShowText_(text);
    GetTextEdit()->SendChangeNotification();
}

bool UI_NumberEdit::Acc_PutValue(UTF16String const& value)
{
    if (IsReadOnly_() || IsDisabled())
        return false;
    bool isAccepted = false;
    TypeAtOnce_([&] {
        bool const isNew = AcceptWholeText_(value, isAccepted);
        if (isNew)
            ContinueInteractiveChange(Flags<unsigned char>());
        return isNew;
    });
    return isAccepted;
}

bool UI_NumberEdit::AcceptWholeText_(UTF16String const& text, bool& isAccepted)
{
    FieldValue const old = GetState_();
    ShowText_(text);
    GetDraft_().Type();
    isAccepted = AcceptText_(/*atEnd=*/true);
    ShowChoice_();
    bool const isNew = !IsStill_(old);
    isAccepted = isAccepted || isNew; // as far as the limits allow
    return isNew;
}

} // namespace zylui::controls
