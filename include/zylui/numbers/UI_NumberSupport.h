#pragma once

#include "zylui/controls/UI_NumberData.h"

namespace zylui::controls {

// The number of a field or of hot text: how it steps, and what its text looks like
class ZYLUI_API UI_NumberSupport {
public:
    // The steps, as in UI_NumberData
    double GetIncrement() const { return mNumber.GetIncrement(); }
    void SetIncrement(double increment) { mNumber.SetIncrement(increment); }
    double GetShiftModifierIncrement() const { return mNumber.GetShiftModifierIncrement(); }
    void SetShiftModifierIncrement(double step) { mNumber.SetShiftModifierIncrement(step); }
    double GetCmdModifierIncrement() const { return mNumber.GetCmdModifierIncrement(); }
    void SetCmdModifierIncrement(double step) { mNumber.SetCmdModifierIncrement(step); }
    double GetOptionModifierIncrement() const { return mNumber.GetOptionModifierIncrement(); }
    void SetOptionModifierIncrement(double step) { mNumber.SetOptionModifierIncrement(step); }
    bool GetIsShiftModifierAFactor() const { return mNumber.GetIsShiftModifierAFactor(); }
    void SetIsShiftModifierAFactor(bool factor) { mNumber.SetIsShiftModifierAFactor(factor); }
    bool GetIsCmdModifierAFactor() const { return mNumber.GetIsCmdModifierAFactor(); }
    void SetIsCmdModifierAFactor(bool factor) { mNumber.SetIsCmdModifierAFactor(factor); }
    bool GetIsOptionModifierAFactor() const { return mNumber.GetIsOptionModifierAFactor(); }
    void SetIsOptionModifierAFactor(bool factor) { mNumber.SetIsOptionModifierAFactor(factor); }

    Long32 GetDecimalPlaces() const { return mNumber.GetDecimalPlaces(); }
    void SetDecimalPlaces(Long32 places)
    {
        if (places == GetDecimalPlaces())
            return;
        mNumber.SetDecimalPlaces(places);
        DecimalPlacesChanged_();
        ShowValue_();
    }
    Flags<unsigned short> GetFormatFlags() const { return mNumber.GetFormatFlags(); }
    void SetFormatFlags(Flags<unsigned short> flags) // as for NumberToString
    {
        if (flags == GetFormatFlags())
            return;
        mNumber.SetFormatFlags(flags);
        ShowValue_();
    }

    // A named value in place of the number, -1 for none
    virtual Long32 GetValueAsSpecial() const { return -1; }

protected:
    UI_NumberSupport() = default;
    explicit UI_NumberSupport(UI_NumberData const& data)
        : mNumber(data)
    {
    }
    ~UI_NumberSupport() = default;

    virtual void ShowValue_() = 0; // unless people type another

    // For subclasses with named values. Answers whether it is new.
    virtual bool SendSpecialStateChange_(long /*special*/) { return false; }

    // The value as it is kept here, which is in points where another unit shows. Hosts may override
    // GetValue() and SetValue() to speak of something else, such as a fraction for percent. So what
    // GetValue() answers is only for SetValue(), and this only for SetKept_().
    double GetKept_() const { return ToKept_(mNumber.GetValue()); }
    bool SetKept_(double value) { return mNumber.SetValue(KeepOwnersValue_(value)); }

    // For subclasses that show another unit: what a number there is as a value, and the number that
    // stands for a value, which comes back as its owner gave it.
    virtual double ToKept_(double number) const { return number; }
    virtual double KeepOwnersValue_(double value) { return value; }

    // One out of a named value begins at the end of the range, as if that lay beyond both ends.
    void StepNumber_(double count, Flags<unsigned char> modifiers, bool raiseDecimalPlaces);

    virtual void DecimalPlacesChanged_() { }

    UI_NumberData mNumber;
};

} // namespace zylui::controls
