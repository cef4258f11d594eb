#pragma once

#include "zylui/numbers/UI_NumberEdit.h"
#include "zylui/numbers/UI_Stepper.h"
#include "zylui/numbers/UnitHandlerRegistry.h"
#include "zylui/popups/UI_PopupButton.h"

namespace zylui::controls {

class UI_UnitNumberEdit;

enum UnitNumberChild : ULong32 {
    kUnitNumberStepper = 1,
    kUnitNumberSlider = 2, // a button that drops down a slider; of fields only
    kUnitNumberPopup = 4, // a list of values to choose from
};

// The host's way to rewrite what is typed into fields and shown in them
class ZYLUI_API UnitNumberIOTextFormatter : public zylcore::utility::RefCountedObject {
public:
    virtual void FormatInputText(UTF16String& text) = 0;
    virtual void FormatOutputText(UTF16String& text) = 0;
};

// The text of a control with a unit, which a subclass keeps where it likes. What is read goes
// through the host's formatter, and so does what is written.
class UnitNumberText_ {
protected:
    virtual ~UnitNumberText_() = default;

private:
    template <class Base> friend class UI_UnitNumberBaseT;

    virtual UTF16String GetText() = 0;
    virtual bool SetText(UTF16String const& text) = 0; // whether it is another one
};

// Makes a number control one with a unit of measure. Owners speak of points, whatever unit shows; a
// value that nobody changed stays the same to the last digit when the unit changes.
//
// In place of a number there may be a special value with a name, such as "Auto". The number is
// kept meanwhile.
template <class Base> class ZYLUI_API UI_UnitNumberBaseT : public Base, protected UnitNumberText_ {
public:
    using SpecialStateFunction = boost::shared_ptr<boost::function<void(long special)>>;

    // Is asked first when people choose an item, and answers whether it has done what there is to.
    using PopupChangeFunction = boost::shared_ptr<boost::function<bool(unsigned long index)>>;

    explicit UI_UnitNumberBaseT(Flags<ULong32> children) // UnitNumberChild
        : UI_UnitNumberBaseT(UI_NumberData(), children)
    {
    }
    ~UI_UnitNumberBaseT() override;

    static Long32 StepperWidth() { return 18; }
    static Long32 ListButtonWidth() { return 18; }
    void UI_SetNodeID(UTF8String const& id); // also names the children

    // In the unit that shows
    double GetValueInDisplayUnits() const { return Base::GetValue(); }
    void SetValueInDisplayUnits(double value);
    double GetMinValueInDisplayUnits() const { return Base::GetMinValue(); }
    void SetMinValueInDisplayUnits(double minimum) { Base::SetMinValue(minimum); }
    double GetMaxValueInDisplayUnits() const { return Base::GetMaxValue(); }
    void SetMaxValueInDisplayUnits(double maximum) { Base::SetMaxValue(maximum); }

    // A fixed unit, or one that follows the host's choice for all controls of its kind
    NumberEditUnit GetUnits() const { return mUnits; }
    void SetUnits(NumberEditUnit unit);
    CustomNumberEditUnit GetCustomUnit() const { return mCustomUnit; }
    void SetCustomUnit(CustomNumberEditUnit unit);
    void UpdateCustomUnit(CustomNumberEditUnit unit);
    void RemoveCustomUnitNotifier();
    bool GetShowUnits() const { return mShowUnits; }
    void SetShowUnits(bool show);

    // The owner's unit is the point, whatever is asked for.
    NumberEditUnit GetBaseUnits() const { return NumberEditUnit_Point; }
    void SetBaseUnits(NumberEditUnit) { }
    void SetCustomBaseUnits(CustomNumberEditUnit) { }

    // Units bring steps of their own, so with one, a step of the owner's lasts until the unit or
    // the decimal places change.
    virtual void SetIncrement(double increment);

    void SetIOTextFormatter(boost::intrusive_ptr<UnitNumberIOTextFormatter> formatter)
    {
        mFormatter = formatter;
    }
    void RunInputTextFormatter(UTF16String& text) const;
    void RunOutputTextFormatter(UTF16String& text) const;

    // Whether the focus is for typing only: what else would bring it here leaves it to the parent.
    bool GetPrefersToNotRetainFocus() const { return mPrefersToNotRetainFocus; }
    void SetPrefersToNotRetainFocus(bool prefers);

    // Special values by their index. A key is that of a text, such as "$$$/host/Auto=Auto".
    long PushSpecialValueString(char const* key);
    void SetSpecialValue(long special); // -1 for none
    Long32 GetValueAsSpecial() const override { return mSpecialValue; }
    bool IsSpecialValueSelected() const { return mSpecialValue != -1; }
    long SpecialValueStringToState(UTF16String const& text, bool localized) const;
    void NotifySpecialStateChange(SpecialStateFunction function)
    {
        mSpecialFunctions.Add(function);
    }

    // The popup's items are texts as people would type them. That of a special value is "=Auto".
    void PopupListAppend(UTF16String const& text);
    UTF16String PopupListItemAt(int index) const
    {
        return mPopup ? mPopup->GetItemString(index) : UTF16String();
    }
    bool PopupListHasItem(UTF16String const& text) const
    {
        return mPopup && mPopup->FindStringExact(text) >= 0;
    }
    unsigned long long PopupListItemCount() const { return mPopup ? mPopup->Size() : 0; }
    bool SetPopupListItemText(int index, UTF16String const& text);
    void ClearPopupList() { ChangePopup_(&UI_Popup::DeleteAllItems); }
    void DisableItem(int index, bool disable)
    {
        ChangePopup_(&UI_Popup::DisableItem, index, disable);
    }
    void EnableItem(int index, bool enable) { DisableItem(index, !enable); }
    bool IsItemDisabled(int index) const { return mPopup && mPopup->IsItemDisabled(index); }
    void SetAlwaysNotifyOnPopupChange(bool always)
    {
        ChangePopup_(&UI_Popup::SetAlwaysNotify, always);
    }
    void SetPopupMaxHeight(short height)
    {
        ChangePopup_(&UI_Popup::SetMaxFlyoutMenuHeight, height);
    }
    void NotifyPopupChange(PopupChangeFunction const& function) { mPopupFunction = function; }

    // UI_Node
    bool UI_GainKeyboardFocus(ui::FocusChangeReason reason) override;

    // Base, in points
    void SetValue(double value) override { SetValueInDisplayUnits(KeepOwnersValue_(value)); }
    double GetValue() const override { return this->GetKept_(); }
    void SetMinValue(double minimum) override { Base::SetMinValue(Keep_(minimum, mMinimum)); }
    double GetMinValue() const override { return ToPoints_(Base::GetMinValue(), mMinimum); }
    void SetMaxValue(double maximum) override { Base::SetMaxValue(Keep_(maximum, mMaximum)); }
    double GetMaxValue() const override { return ToPoints_(Base::GetMaxValue(), mMaximum); }

    virtual void SetPopupValueUnknown() { ChangePopup_(&UI_Popup::SetValueUnknown); }
    virtual void SetSnapToInteger(bool snap) = 0; // of a slider that belongs to the control

protected:
    template <class... More> // what else the base is made of
    UI_UnitNumberBaseT(
        UI_NumberData const& data, Flags<ULong32> children, More... more) // UnitNumberChild
        : Base(data, more...)
    {
        Init(children);
    }

    boost::intrusive_ptr<UI_Stepper> const& GetStepper_() const { return mStepper; }
    boost::intrusive_ptr<UI_PopupButton> const& GetPopup_() const { return mPopup; }
    void SelectPopupItem_(); // the one that shows in the text

    double GetValueInDisplayUnits(double points) const;

    void SetIncrementsForUnits();
    UTF16String GetSpecialValueString(unsigned long long index, bool localized) const;

    // The text of the value, or of any number in the unit that shows
    bool GetStringFromValue(UTF16String& shown) const;
    bool UpdateFromValue(double value, UTF16String& shown) const;

    // Take what the control's text, or any other, says, and answer how that will show. The error
    // flag tells of a number that had to be corrected. Only the first knows special values.
    bool GetStringFromText(UTF16String& shown);
    bool UpdateFromString(UTF16String const& text, UTF16String& shown);
    bool GetErrorFlag_() const { return mErrorFlag; }
    void SetErrorFlag(bool error) { mErrorFlag = error; }
    NumberEditUnit GetKnownUnit_() const; // none where the host has left it out

    virtual void DisplayUnitsChanged() { } // for the texts, which say it in the new unit

    void PrepareEditor_(UI_UnitNumberEdit& editor) const; // gives it the unit and the value

    // People have chosen from the popup, and the text shows. Takes it over as if it was typed, and
    // answers whether the choice counts.
    virtual bool PopupListChanged();

    // As a choice makes a value of an unknown one, all hear of that which is no special one, too.
    bool SendSpecialStateChange(long special);

    // UI_ControlView
    void KnownValueStateChanged() override;

    // Base
    double ToKept_(double number) const override { return ToPoints_(number, mValue); }
    double KeepOwnersValue_(double points) override { return Keep_(points, mValue); }
    void DecimalPlacesChanged_() override { SetIncrementsForUnits(); }
    UTF16String GetShownText_() const override;
    bool WriteText_() override { return SetText(GetValueText_()); }
    bool SendSpecialStateChange_(long special) override;

private:
    // What owners gave comes back to them to the last digit.
    struct Length_ {
        double points = 0;
        double shown = 0; // the same in the unit that shows
    };

    double Keep_(double points, Length_& length); // answers what it shows
    double ToPoints_(double value, Length_ const& length) const;
    void Init(Flags<ULong32> children);
    double Convert_(double value, NumberEditUnit from, NumberEditUnit to) const;
    void ChangeUnit_(NumberEditUnit unit);
    void PopupListChanged(UI_ControlMessage* message);
    UTF16String GetValueText_() const; // before the formatter rewrites it
    template <class Function, class... Values>
    void ChangePopup_(Function function, Values... values)
    {
        if (mPopup)
            (mPopup.get()->*function)(values...);
    }

    boost::intrusive_ptr<UI_Stepper> mStepper;
    boost::intrusive_ptr<UI_PopupButton> mPopup;
    Connections mHeard;
    NumberEditUnit mUnits = NumberEditUnit_NoUnit;
    CustomNumberEditUnit mCustomUnit{0};
    UnitHandlerRegistry::UnitsChangeFunction mCustomUnitNotifier;
    bool mShowUnits = true;
    bool mPrefersToNotRetainFocus = false;
    UnitIncrements mOwnIncrements; // without a unit
    Length_ mValue;
    Length_ mMinimum;
    Length_ mMaximum;
    Long32 mSpecialValue = -1;
    bool mErrorFlag = false;
    std::vector<UTF8String> mSpecialValueStrings;
    zylcore::utility::SharedFunctions<SpecialStateFunction> mSpecialFunctions;
    PopupChangeFunction mPopupFunction;
    boost::intrusive_ptr<UnitNumberIOTextFormatter> mFormatter;
};

extern template class UI_UnitNumberBaseT<UI_NumberEdit>;

} // namespace zylui::controls
