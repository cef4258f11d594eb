#include "zylui/numbers/UI_UnitNumberBaseT.h"

#include "zylcore/localization/Localizer.h"
#include "zylcore/numbers/Numbers.h"
#include "zylcore/text/Convert.h"
#include "zylui/utility/KeyState.h"

#include <cmath>
#include <limits>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

namespace {

bool IsOpenLimit(double limit)
{
    return std::abs(limit) == std::numeric_limits<double>::max();
}

} // namespace

template <class Base> UI_UnitNumberBaseT<Base>::UI_UnitNumberBaseT(Flags<ULong32> children)
{
    Init(children);
}

template <class Base>
UI_UnitNumberBaseT<Base>::UI_UnitNumberBaseT(UI_NumberData const& data, Flags<ULong32> children)
    : Base(data)
{
    Init(children);
}

template <class Base> void UI_UnitNumberBaseT<Base>::Init(Flags<ULong32> children)
{
    mCustomUnitNotifier =
        boost::make_shared<UnitHandlerRegistry::UnitsChangeFunction::element_type>(
            [this](CustomNumberEditUnit unit) { UpdateCustomUnit(unit); });
    SetIncrementsForUnits();
    if (children.IsSet(kUnitNumberStepper)) {
        auto const makeStep = [this](double steps) {
            return boost::make_shared<boost::function<void()>>(
                [this, steps] { StepByButton(steps); });
        };
        mStepper = new UI_Stepper;
        mStepper->UI_Show(true);
        mStepper->mUpCallback = makeStep(1);
        mStepper->mDownCallback = makeStep(-1);
    }
    if (children.IsSet(kUnitNumberPopup)) {
        mPopup = new UI_PopupButton;
        mPopup->UI_Show(true);
        mPopup->SetChangeFocusOnClick(false); // each choice is a change of its own
        mPopup->SetWantsFocusOnFlyoutDismiss(false);
        mPopup->NotifyWhenChanged(mPopupFunctions.Add(
            MakeMessageHandler<UI_ControlMessage>([this](auto*) { PopupListChanged(); })));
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
double UI_UnitNumberBaseT<Base>::Convert(double value, NumberEditUnit from, NumberEditUnit to) const
{
    UnitHandlerRegistry const& registry = UnitHandlerRegistry::Get();
    auto const source = registry.GetUnitHandler(from);
    auto const target = registry.GetUnitHandler(to);
    return source && target && !IsOpenLimit(value) ? target->ConvertValueFromUnit(value, source)
                                                   : value;
}

template <class Base> double UI_UnitNumberBaseT<Base>::FromPoints(double value) const
{
    return Convert(value, NumberEditUnit_Point, mUnits);
}

template <class Base> double UI_UnitNumberBaseT<Base>::ToPoints(double value) const
{
    return value == mPointsInDisplayUnits ? mPoints : Convert(value, mUnits, NumberEditUnit_Point);
}

template <class Base> double UI_UnitNumberBaseT<Base>::GetValue() const
{
    return ToPoints(Base::GetValue());
}

template <class Base> void UI_UnitNumberBaseT<Base>::SetValue(double value)
{
    mPoints = value;
    mPointsInDisplayUnits = FromPoints(value);
    SetValueInDisplayUnits(mPointsInDisplayUnits);
}

template <class Base> void UI_UnitNumberBaseT<Base>::SetValueInDisplayUnits(double value)
{
    auto const keepAlive = HoldIfCounted(this);
    Base::SetValue(value);
    TakeSpecialValue(-1);
    this->UpdateStringFromValue(false, false);
    SelectPopupItem();
}

template <class Base> void UI_UnitNumberBaseT<Base>::SetValueUnknown()
{
    Base::SetValueUnknown();
    if (mPopup)
        mPopup->SetValueUnknown();
}

template <class Base> void UI_UnitNumberBaseT<Base>::SetMinValue(double minimum)
{
    Base::SetMinValue(FromPoints(minimum));
}

template <class Base> double UI_UnitNumberBaseT<Base>::GetMinValue() const
{
    return ToPoints(Base::GetMinValue());
}

template <class Base> void UI_UnitNumberBaseT<Base>::SetMaxValue(double maximum)
{
    Base::SetMaxValue(FromPoints(maximum));
}

template <class Base> double UI_UnitNumberBaseT<Base>::GetMaxValue() const
{
    return ToPoints(Base::GetMaxValue());
}

// Units

// Value and limits stay what they are, as do an unknown and a special value.
template <class Base> void UI_UnitNumberBaseT<Base>::ChangeUnit(NumberEditUnit unit)
{
    if (unit == mUnits)
        return;
    double const value = GetValue();
    double const minimum = GetMinValue();
    double const maximum = GetMaxValue();
    mUnits = unit;
    mPoints = value;
    mPointsInDisplayUnits = FromPoints(value);

    UI_NumberData& number = this->GetNumberData();
    number.SetDisplayedParts(unit == NumberEditUnit_Pica ? PicaUnitHandler::kPoints : 1);
    number.SetMinMaxValue(FromPoints(minimum), FromPoints(maximum), mPointsInDisplayUnits);
    SetIncrementsForUnits();
    this->UpdateStringFromValue(false, false);
    if (this->IsChangePending())
        this->StartFromHere();
}

template <class Base> void UI_UnitNumberBaseT<Base>::SetUnits(NumberEditUnit unit)
{
    RemoveCustomUnitNotifier();
    ChangeUnit(unit);
}

template <class Base> void UI_UnitNumberBaseT<Base>::SetCustomUnit(CustomNumberEditUnit unit)
{
    if (unit == mCustomUnit)
        return;
    UpdateCustomUnit(unit);
    if (unit != CustomNumberEditUnit{0})
        UnitHandlerRegistry::Get().RegisterNotifyUnitsChange(mCustomUnitNotifier, unit);
    else
        RemoveCustomUnitNotifier();
}

template <class Base> void UI_UnitNumberBaseT<Base>::UpdateCustomUnit(CustomNumberEditUnit unit)
{
    mCustomUnit = unit;
    ChangeUnit(UnitHandlerRegistry::Get().GetNativeUnit(unit));
}

template <class Base> void UI_UnitNumberBaseT<Base>::RemoveCustomUnitNotifier()
{
    UnitHandlerRegistry::Get().DeregisterNotifyUnitsChange(mCustomUnitNotifier);
}

template <class Base> void UI_UnitNumberBaseT<Base>::SetShowUnits(bool show)
{
    mShowUnits = show;
    this->UpdateStringFromValue(false, false);
}

// Steps

template <class Base> void UI_UnitNumberBaseT<Base>::SetIncrementsForUnits()
{
    auto const handler = UnitHandlerRegistry::Get().GetUnitHandler(mUnits);
    UnitIncrements const steps =
        handler ? handler->GetIncrements(this->GetDecimalPlaces()) : UnitIncrements();
    SetIncrement(steps.increment);
    this->SetShiftModifierIncrement(steps.shiftModifierIncrement);
    this->SetCmdModifierIncrement(steps.cmdModifierIncrement);
    this->SetOptionModifierIncrement(steps.optionModifierIncrement);
}

template <class Base> void UI_UnitNumberBaseT<Base>::SetIncrement(double increment)
{
    Base::SetIncrement(increment);
}

template <class Base> void UI_UnitNumberBaseT<Base>::SetDecimalPlaces(Long32 places)
{
    if (places == this->GetDecimalPlaces())
        return;
    Base::SetDecimalPlaces(places);
    SetIncrementsForUnits();
}

// Each click is a change of its own, unless people edit the text.
template <class Base> void UI_UnitNumberBaseT<Base>::StepByButton(double steps)
{
    using Message = UI_InteractiveNumberEditControlChangedMessage;

    auto const keepAlive = HoldIfCounted(this);
    Flags<unsigned char> const modifiers = utility::GetCurrentModKeys();
    auto const step = [&] {
        this->IncrementValue(steps, modifiers, false, false, Message::kChangeStepped);
    };
    if (this->IsChangePending()) {
        step();
        return;
    }
    typename UI_UnitNumberBaseT::ScBeginAndEndInteractiveChange change(this);
    UTF16String const old = this->GetLabelText();
    step();
    if (this->GetLabelText() != old)
        this->SendValueChangedMessage();
    change.Finish();
}

// The text

template <class Base>
void UI_UnitNumberBaseT<Base>::SetIOTextFormatter(
    boost::intrusive_ptr<UnitNumberIOTextFormatter> formatter)
{
    mFormatter = formatter;
}

template <class Base> UTF16String UI_UnitNumberBaseT<Base>::GetShownText() const
{
    UTF16String text;
    double const value = Base::GetValue();
    auto const handler = UnitHandlerRegistry::Get().GetUnitHandler(mUnits);
    if (IsSpecialValueSelected())
        text = GetSpecialValueString(static_cast<std::size_t>(mSpecialValue), true);
    else if (handler && !std::isnan(value))
        text = handler->GetFormattedString(
            value, this->GetDecimalPlaces(), this->GetFormatFlags(), mShowUnits);
    else
        text = this->GetNumberData().GetText();
    if (mFormatter)
        mFormatter->FormatOutputText(text);
    return text;
}

template <class Base>
bool UI_UnitNumberBaseT<Base>::TakeTypedText(UTF16String const& text, bool atEnd)
{
    UTF16String typed = text;
    if (mFormatter)
        mFormatter->FormatInputText(typed);
    UI_NumberData& number = this->GetNumberData();
    auto const take = [&](double value, long special) {
        this->SetValueKnown();
        TakeSpecialValue(static_cast<Long32>(special));
        return !number.SetValue(value);
    };
    long const special = SpecialValueStringToState(typed, true);
    if (special != -1)
        return take(number.GetValue(), special);
    if (typed.empty() && this->GetAllowEmptyNumberField())
        return take(std::numeric_limits<double>::quiet_NaN(), -1);

    double const start = ToPoints(this->GetValueAtStart());
    double value = 0;
    if (!UnitHandlerRegistry::Get().CalculateToBaseUnit(typed, mUnits, start, value)) {
        if (!atEnd)
            return true; // half a sum: the last number stays
        this->RestoreStart();
        return false;
    }
    UTF16String shown;
    bool isCorrected = false;
    EvaluateUnitExpression(typed, mUnits, this->GetFormatFlags(), this->GetDecimalPlaces(), start,
        number.GetMaxValue(), number.GetMinValue(), mShowUnits, /*convertFallback=*/true, shown,
        value, isCorrected);
    if (shown == this->GetTextAtStart()) { // keeps the digits that are hidden
        this->RestoreStart();
        return !isCorrected;
    }
    return take(value, -1) && !isCorrected;
}

// Special values

template <class Base> long UI_UnitNumberBaseT<Base>::PushSpecialValueString(char const* key)
{
    mSpecialValueStrings.push_back(key);
    return static_cast<long>(mSpecialValueStrings.size()) - 1;
}

template <class Base>
UTF16String UI_UnitNumberBaseT<Base>::GetSpecialValueString(std::size_t index, bool localized) const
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

template <class Base> void UI_UnitNumberBaseT<Base>::TakeSpecialValue(Long32 special)
{
    if (special == mSpecialValue)
        return;
    mSpecialValue = special;
    mSpecialFunctions.Call(special);
}

template <class Base> void UI_UnitNumberBaseT<Base>::SetSpecialValue(long special)
{
    auto const keepAlive = HoldIfCounted(this);
    if (special != -1)
        GetSpecialValueString(static_cast<std::size_t>(special), false); // or raises an error
    this->SetValueKnown();
    TakeSpecialValue(static_cast<Long32>(special));
    this->UpdateStringFromValue(false, false);
    SelectPopupItem();
}

template <class Base>
void UI_UnitNumberBaseT<Base>::NotifySpecialStateChange(SpecialStateFunction function)
{
    mSpecialFunctions.Add(function);
}

// The popup

template <class Base> void UI_UnitNumberBaseT<Base>::SelectPopupItem()
{
    if (mPopup)
        mPopup->SetValue(mPopup->FindStringExact(this->GetLabelText()));
}

template <class Base> void UI_UnitNumberBaseT<Base>::PopupListChanged()
{
    auto const keepAlive = HoldIfCounted(this);
    long long const index = mPopup->GetValue();
    auto const function = mPopupFunction;
    if (index < 0 || (function && *function && (*function)(static_cast<unsigned long>(index))))
        return;
    this->Acc_PutValue(mPopup->GetItemString(index)); // as if people had typed it
}

template <class Base> void UI_UnitNumberBaseT<Base>::PopupListAppend(UTF16String const& text)
{
    if (!mPopup)
        return;
    long const special = SpecialValueStringToState(text, false);
    mPopup->AddItem(
        special == -1 ? text : GetSpecialValueString(static_cast<std::size_t>(special), true));
}

template <class Base> UTF16String UI_UnitNumberBaseT<Base>::PopupListItemAt(int index) const
{
    return mPopup ? mPopup->GetItemString(index) : UTF16String();
}

template <class Base> bool UI_UnitNumberBaseT<Base>::PopupListHasItem(UTF16String const& text) const
{
    return mPopup && mPopup->FindStringExact(text) >= 0;
}

template <class Base>
bool UI_UnitNumberBaseT<Base>::SetPopupListItemText(int index, UTF16String const& text)
{
    return mPopup && mPopup->SetItemString(index, text);
}

template <class Base> void UI_UnitNumberBaseT<Base>::ClearPopupList()
{
    if (mPopup)
        mPopup->DeleteAllItems();
}

template <class Base> void UI_UnitNumberBaseT<Base>::DisableItem(int index, bool disable)
{
    if (mPopup)
        mPopup->DisableItem(index, disable);
}

template <class Base> void UI_UnitNumberBaseT<Base>::SetAlwaysNotifyOnPopupChange(bool always)
{
    if (mPopup)
        mPopup->SetAlwaysNotify(always);
}

template <class Base> void UI_UnitNumberBaseT<Base>::SetPopupMaxHeight(short height)
{
    if (mPopup)
        mPopup->SetMaxFlyoutMenuHeight(height);
}

template class UI_UnitNumberBaseT<UI_NumberEdit>;

} // namespace zylui::controls
