#include "zylui/numbers/UI_HotTextUnitNumber.h"

#include "zylcore/localization/Localizer.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylcore/text/Convert.h"
#include "zylui/ui/KeyState.h"

#include <cmath>
#include <limits>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;
using zylcore::utility::ScIncDec;

namespace {

// Else it is hot text.
template <class Base> constexpr bool kIsField = std::is_base_of_v<UI_TextEdit, Base>;

bool IsOpenLimit(double limit)
{
    return std::abs(limit) == std::numeric_limits<double>::max();
}

// Its menu marks the value that shows.
class ValueList : public UI_PopupButton {
protected:
    void DoPopupMenu(Flags<unsigned char> modifiers) override { UI_Popup::DoPopupMenu(modifiers); }
};

} // namespace

template <class Base> void UI_UnitNumberBaseT<Base>::Init(Flags<ULong32> children)
{
    mCustomUnitNotifier = Callback([this](CustomNumberEditUnit unit) { UpdateCustomUnit(unit); });
    SetIncrementsForUnits();
    if (children.IsSet(kUnitNumberStepper)) {
        auto const makeStep = [this](double steps) {
            return Callback([this, steps] {
                this->StepBy_(
                    steps, utility::GetRecentEventModKeys(), /*raiseDecimalPlaces=*/false);
            });
        };
        mStepper = new UI_Stepper;
        mStepper->UI_Show(true);
        mStepper->mUpCallback = makeStep(1);
        mStepper->mDownCallback = makeStep(-1);
    }
    if (children.IsSet(kUnitNumberPopup)) {
        mPopup = new ValueList;
        mPopup->UI_Show(true);
        mPopup->SetChangeFocusOnClick(false); // each choice is a change of its own
        mPopup->SetWantsFocusOnFlyoutDismiss(false);
        mPopup->NotifyWhenChanged(
            mHeard.Add([this](UI_ControlMessage* message) { PopupListChanged(message); }));
    }
}

template <class Base> UI_UnitNumberBaseT<Base>::~UI_UnitNumberBaseT()
{
    RemoveCustomUnitNotifier();
    if (mStepper) { // which may be pressed, and live longer
        mStepper->mUpCallback.reset();
        mStepper->mDownCallback.reset();
    }
}

template <class Base> void UI_UnitNumberBaseT<Base>::UI_SetNodeID(UTF8String const& id)
{
    Base::UI_SetNodeID(id);
    if (mPopup)
        mPopup->UI_SetNodeID(id + "_PopupList");
    if (mStepper)
        mStepper->UI_SetNodeID(id + "_Stepper");
}

// Value and limits

template <class Base>
double UI_UnitNumberBaseT<Base>::Convert_(
    double value, NumberEditUnit from, NumberEditUnit to) const
{
    UnitHandlerRegistry const& registry = UnitHandlerRegistry::Get();
    auto const source = registry.GetUnitHandler(from);
    auto const target = registry.GetUnitHandler(to);
    return source && target && !IsOpenLimit(value) ? target->ConvertValueFromUnit(value, source)
                                                   : value;
}

template <class Base> double UI_UnitNumberBaseT<Base>::GetValueInDisplayUnits(double value) const
{
    return Convert_(value, NumberEditUnit_Point, mUnits);
}

// A value that a limit holds back is that limit.
template <class Base>
double UI_UnitNumberBaseT<Base>::ToPoints_(double value, Length_ const& length) const
{
    for (Length_ const* const given : {&length, &mMinimum, &mMaximum}) {
        if (value == given->shown)
            return given->points;
    }
    return Convert_(value, mUnits, NumberEditUnit_Point);
}

template <class Base> double UI_UnitNumberBaseT<Base>::Keep_(double points, Length_& length)
{
    length = {points, GetValueInDisplayUnits(points)};
    return length.shown;
}

template <class Base> void UI_UnitNumberBaseT<Base>::SetValueInDisplayUnits(double value)
{
    auto const keepAlive = HoldIfCounted(this);
    Base::SetValue(value);
    SelectPopupItem_();
}

template <class Base> void UI_UnitNumberBaseT<Base>::KnownValueStateChanged()
{
    Base::KnownValueStateChanged();
    if (this->IsValueUnknown())
        SetPopupValueUnknown();
}

// Units

// Value and limits stay what they are, as do an unknown and a special value.
template <class Base> void UI_UnitNumberBaseT<Base>::ChangeUnit_(NumberEditUnit unit)
{
    if (unit == mUnits)
        return;
    double const value = this->GetKept_();
    double const minimum = UI_UnitNumberBaseT::GetMinValue();
    double const maximum = UI_UnitNumberBaseT::GetMaxValue();

    mUnits = unit;
    UI_NumberData& number = this->mNumber;
    number.SetDisplayedParts(unit == NumberEditUnit_Pica ? PicaUnitHandler::kPoints : 1);
    number.SetMinMaxValue(
        Keep_(minimum, mMinimum), Keep_(maximum, mMaximum), KeepOwnersValue_(value));
    SetIncrementsForUnits();
    DisplayUnitsChanged();
}

template <class Base> void UI_UnitNumberBaseT<Base>::SetUnits(NumberEditUnit unit)
{
    RemoveCustomUnitNotifier();
    ChangeUnit_(unit);
}

template <class Base> void UI_UnitNumberBaseT<Base>::SetCustomUnit(CustomNumberEditUnit unit)
{
    constexpr CustomNumberEditUnit kNone{0};

    if (unit == kNone && mCustomUnit == kNone)
        return;
    UpdateCustomUnit(unit);
    if (unit != kNone)
        UnitHandlerRegistry::Get().RegisterNotifyUnitsChange(mCustomUnitNotifier, unit);
    else
        RemoveCustomUnitNotifier();
}

template <class Base> void UI_UnitNumberBaseT<Base>::UpdateCustomUnit(CustomNumberEditUnit unit)
{
    mCustomUnit = unit;
    ChangeUnit_(UnitHandlerRegistry::Get().GetNativeUnit(unit));
}

template <class Base> void UI_UnitNumberBaseT<Base>::RemoveCustomUnitNotifier()
{
    UnitHandlerRegistry::Get().DeregisterNotifyUnitsChange(mCustomUnitNotifier);
}

template <class Base> void UI_UnitNumberBaseT<Base>::SetShowUnits(bool show)
{
    mShowUnits = show;
    this->ShowValue_();
}

// Steps

template <class Base> void UI_UnitNumberBaseT<Base>::SetIncrementsForUnits()
{
    auto const handler = UnitHandlerRegistry::Get().GetUnitHandler(mUnits);
    UnitIncrements const steps =
        handler ? handler->GetIncrements(this->GetDecimalPlaces()) : mOwnIncrements;
    this->SetShiftModifierIncrement(steps.shiftModifierIncrement);
    this->SetCmdModifierIncrement(steps.cmdModifierIncrement);
    this->SetOptionModifierIncrement(steps.optionModifierIncrement);
    SetIncrement(steps.increment);
}

template <class Base> void UI_UnitNumberBaseT<Base>::SetIncrement(double increment)
{
    if (mUnits == NumberEditUnit_NoUnit)
        mOwnIncrements.increment = increment;
    Base::SetIncrement(increment);
}

// The focus

template <class Base> void UI_UnitNumberBaseT<Base>::SetPrefersToNotRetainFocus(bool prefers)
{
    mPrefersToNotRetainFocus = prefers;
    if constexpr (kIsField<Base>) {
        this->SetLoseFocusOnPreMouse(prefers);
        if (mPopup)
            mPopup->SetWantsFocusOnFlyoutDismiss(!prefers);
    }
}

template <class Base>
bool UI_UnitNumberBaseT<Base>::UI_GainKeyboardFocus(ui::FocusChangeReason reason)
{
    bool const isForTyping = reason == ui::kFocusAdvance || reason == ui::kFocusRestored;
    if (!mPrefersToNotRetainFocus || isForTyping)
        return Base::UI_GainKeyboardFocus(reason);
    if (ui::UI_Node* const parent = this->UI_GetParentNode())
        parent->UI_GainKeyboardFocus(ui::kFocusFromChild);
    return false;
}

// The text

template <class Base> void UI_UnitNumberBaseT<Base>::RunInputTextFormatter(UTF16String& text) const
{
    if (mFormatter)
        mFormatter->FormatInputText(text);
}

template <class Base> void UI_UnitNumberBaseT<Base>::RunOutputTextFormatter(UTF16String& text) const
{
    if (mFormatter)
        mFormatter->FormatOutputText(text);
}

template <class Base>
bool UI_UnitNumberBaseT<Base>::UpdateFromValue(double value, UTF16String& shown) const
{
    shown = UnitHandlerRegistry::Get().GetText(
        value, mUnits, this->GetDecimalPlaces(), this->GetFormatFlags(), mShowUnits);
    return true;
}

template <class Base> bool UI_UnitNumberBaseT<Base>::GetStringFromValue(UTF16String& shown) const
{
    double const value = this->mNumber.GetValue();
    if (UnitHandlerRegistry::Get().GetUnitHandler(mUnits) && !std::isnan(value))
        return UpdateFromValue(value, shown);
    shown = Base::GetShownText_();
    return true;
}

template <class Base> UTF16String UI_UnitNumberBaseT<Base>::GetValueText_() const
{
    UTF16String text;
    if (IsSpecialValueSelected())
        text = GetSpecialValueString(static_cast<std::size_t>(mSpecialValue), true);
    else
        GetStringFromValue(text);
    return text;
}

template <class Base> UTF16String UI_UnitNumberBaseT<Base>::GetShownText_() const
{
    UTF16String text = GetValueText_();
    RunOutputTextFormatter(text);
    return text;
}

template <class Base> bool UI_UnitNumberBaseT<Base>::GetStringFromText(UTF16String& shown)
{
    UTF16String const text = GetText();
    long const special = SpecialValueStringToState(text, true);
    SendSpecialStateChange(special);
    if (special == -1)
        return UpdateFromString(text, shown);
    shown = text;
    return true;
}

// Numbers of others are plain.
template <class Base> NumberEditUnit UI_UnitNumberBaseT<Base>::GetKnownUnit_() const
{
    return UnitHandlerRegistry::Get().GetUnitHandler(mUnits) ? mUnits : NumberEditUnit_NoUnit;
}

template <class Base>
bool UI_UnitNumberBaseT<Base>::UpdateFromString(UTF16String const& text, UTF16String& shown)
{
    UI_NumberData& number = this->mNumber;
    double value = std::numeric_limits<double>::quiet_NaN();
    bool isCorrected = false;
    if (text.empty() && this->GetAllowEmptyNumberField())
        shown = this->GetUnknownStateText();
    else
        EvaluateUnitExpression(text, GetKnownUnit_(), this->GetFormatFlags(),
            this->GetDecimalPlaces(), this->GetValueAtStart_(), number.GetMaxValue(),
            number.GetMinValue(), mShowUnits,
            /*convertFallback=*/true, shown, value, isCorrected);
    bool const isOutside = number.SetValue(value);
    SetErrorFlag(isOutside || isCorrected);
    return true;
}

// Special values

template <class Base> long UI_UnitNumberBaseT<Base>::PushSpecialValueString(char const* key)
{
    mSpecialValueStrings.push_back(key);
    return static_cast<long>(mSpecialValueStrings.size()) - 1;
}

template <class Base>
UTF16String UI_UnitNumberBaseT<Base>::GetSpecialValueString(
    unsigned long long index, bool localized) const
{
    UTF8String const& key = mSpecialValueStrings.at(index);
    if (localized)
        return zylcore::config::Localizer::Get().Localize(key);
    std::size_t const text = key.find('=');
    return zylcore::utility::UTF8to16(text == UTF8String::npos ? key : key.substr(text));
}

template <class Base>
long UI_UnitNumberBaseT<Base>::SpecialValueStringToState(
    UTF16String const& text, bool localized) const
{
    for (std::size_t i = 0; i < mSpecialValueStrings.size(); ++i) {
        if (GetSpecialValueString(i, localized) == text)
            return static_cast<long>(i);
    }
    return -1;
}

template <class Base> bool UI_UnitNumberBaseT<Base>::SendSpecialStateChange_(long special)
{
    if (special == mSpecialValue)
        return false;
    mSpecialValue = static_cast<Long32>(special);
    this->UI_InvalidateAll(); // a subclass may mark it in its own way
    mSpecialFunctions.Call(special);
    return true;
}

template <class Base> bool UI_UnitNumberBaseT<Base>::SendSpecialStateChange(long special)
{
    bool const wasKnown = this->IsValueKnown();
    this->SetValueKnown();
    if (SendSpecialStateChange_(special))
        return true;
    if (!wasKnown)
        mSpecialFunctions.Call(special);
    return !wasKnown;
}

template <class Base> void UI_UnitNumberBaseT<Base>::SetSpecialValue(long special)
{
    if (special == -1 && !IsSpecialValueSelected()) // an unknown value stays so
        return;
    auto const keepAlive = HoldIfCounted(this);
    if (special != -1)
        GetSpecialValueString(static_cast<std::size_t>(special), false); // or raises an error
    auto const change = [&] {
        this->SetValueKnown();
        SendSpecialStateChange_(special);
        this->ShowValue_();
    };
    if constexpr (kIsField<Base>)
        this->ChangeByOwner_(change);
    else
        change();
}

// The popup

template <class Base> void UI_UnitNumberBaseT<Base>::SelectPopupItem_()
{
    if (mPopup && this->IsValueKnown())
        mPopup->SetValue(mPopup->FindStringExact(GetValueText_()));
}

template <class Base> void UI_UnitNumberBaseT<Base>::PopupListChanged(UI_ControlMessage*)
{
    auto const keepAlive = HoldIfCounted(this);
    long long const index = mPopup->GetValue();
    if (index < 0 || CallFunction(mPopupFunction, static_cast<unsigned long>(index)))
        return;
    if constexpr (!kIsField<Base>)
        this->RemoveInPlaceEditControl(false);
    else if (this->GetFlags().IsSet(kEditTextFlag_ReadOnly))
        return;
    if (this->IsDisabled())
        return;
    auto const choose = [&] {
        auto const before = this->GetState_();
        if constexpr (kIsField<Base>) {
            ScIncDec<int> const showing(&this->mShowing); // a subclass may write it with SetValue()
            SetText(mPopup->GetItemString(index));
        } else {
            SetText(mPopup->GetItemString(index));
        }
        if (PopupListChanged())
            return true;
        this->SetState_(before);
        if constexpr (kIsField<Base>)
            this->ShowChoice_();
        else
            this->UpdateStringFromValue();
        return false;
    };
    using Message = UI_InteractiveControlChangedMessage;
    Message step(Message::kContinueChange, Flags<unsigned char>(), *this);
    this->ChangeInOneStep_(choose, step);
}

template <class Base> bool UI_UnitNumberBaseT<Base>::PopupListChanged()
{
    UTF16String const text = PopupListItemAt(static_cast<int>(mPopup->GetValue()));
    bool const wasUnknown = this->IsValueUnknown();
    bool isAccepted = false;
    if constexpr (kIsField<Base>) {
        this->AcceptWholeText_(text, isAccepted);
    } else {
        boost::intrusive_ptr<UI_UnitNumberEdit> const reader(new UI_UnitNumberEdit(this->mNumber));
        PrepareEditor_(*reader);
        reader->SetIOTextFormatter(nullptr); // GetText() has asked it, or a subclass reads it
        this->UI_HotText::SetText(text.c_str(), /*makeValueKnown=*/false);
        isAccepted = reader->Acc_PutValue(GetText());
        if (isAccepted) {
            this->SetState_({reader->GetValue(), reader->GetValueAsSpecial(), true});
            this->UpdateStringFromValue(); // the item may write the same number in another way
        }
    }
    if (isAccepted && wasUnknown && !IsSpecialValueSelected())
        mSpecialFunctions.Call(-1);
    return isAccepted;
}

template <class Base> void UI_UnitNumberBaseT<Base>::PopupListAppend(UTF16String const& text)
{
    if (!mPopup)
        return;
    long const special = SpecialValueStringToState(text, false);
    mPopup->AddItem(
        special == -1 ? text : GetSpecialValueString(static_cast<std::size_t>(special), true));
    SelectPopupItem_();
}

template <class Base>
bool UI_UnitNumberBaseT<Base>::SetPopupListItemText(int index, UTF16String const& text)
{
    bool const isSet = mPopup && mPopup->SetItemString(index, text);
    SelectPopupItem_();
    return isSet;
}

// An editor over hot text

template <class Base> void UI_UnitNumberBaseT<Base>::PrepareEditor_(UI_UnitNumberEdit& editor) const
{
    for (UTF8String const& key : mSpecialValueStrings)
        editor.PushSpecialValueString(key.c_str());
    editor.SetIOTextFormatter(mFormatter);
    editor.SetShowUnits(mShowUnits);
    editor.SetUnits(mUnits);
    if (mUnits == UnitHandlerRegistry::Get().GetNativeUnit(mCustomUnit))
        editor.SetCustomUnit(mCustomUnit);
    editor.SetMinValue(UI_UnitNumberBaseT::GetMinValue());
    editor.SetMaxValue(UI_UnitNumberBaseT::GetMaxValue());
    editor.SetValue(this->GetKept_());
    if (IsSpecialValueSelected())
        editor.SetSpecialValue(mSpecialValue);
    editor.SetShiftModifierIncrement(this->GetShiftModifierIncrement());
    editor.SetCmdModifierIncrement(this->GetCmdModifierIncrement());
    editor.SetOptionModifierIncrement(this->GetOptionModifierIncrement());
    editor.SetIncrement(this->GetIncrement());
}

template class UI_UnitNumberBaseT<UI_NumberEdit>;
template class UI_UnitNumberBaseT<UI_HotTextNumberT<UI_UnitNumberEdit>>;

} // namespace zylui::controls
