#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylui/Export.h"
#include "zylui/Types.h"

#include <limits>

namespace zylui::controls {

// The number in a control: its value and limits, the steps by which keys, wheel and mouse change
// it, and its text. Typed text that only repeats what is shown keeps the digits that are not.
class ZYLUI_API UI_NumberData : public zylcore::utility::RefCountedObject {
public:
    double GetValue() const { return mValue; }
    bool SetValue(double value); // whether it had to be moved to a limit

    double GetMinValue() const { return mMinimum; }
    void SetMinValue(double minimum);
    double GetMaxValue() const { return mMaximum; }
    void SetMaxValue(double maximum);
    void SetMinMaxValue(double minimum, double maximum, double value);

    // The step, and what becomes of it while a key is held: it is multiplied, or replaced when the
    // modifier's increment is no factor.
    double GetIncrement() const { return mIncrement; }
    void SetIncrement(double increment) { mIncrement = increment; }
    double GetShiftModifierIncrement() const { return mShift.increment; }
    void SetShiftModifierIncrement(double increment) { mShift.increment = increment; }
    double GetCmdModifierIncrement() const { return mCommand.increment; }
    void SetCmdModifierIncrement(double increment) { mCommand.increment = increment; }
    double GetOptionModifierIncrement() const { return mOption.increment; }
    void SetOptionModifierIncrement(double increment) { mOption.increment = increment; }
    bool GetIsShiftModifierAFactor() const { return mShift.isFactor; }
    void SetIsShiftModifierAFactor(bool factor) { mShift.isFactor = factor; }
    bool GetIsCmdModifierAFactor() const { return mCommand.isFactor; }
    void SetIsCmdModifierAFactor(bool factor) { mCommand.isFactor = factor; }
    bool GetIsOptionModifierAFactor() const { return mOption.isFactor; }
    void SetIsOptionModifierAFactor(bool factor) { mOption.isFactor = factor; }

    // Whether steps end on whole multiples
    bool GetIsDropPercisionOnIncrement() const { return mDropPrecision; }
    void SetIsDropPercisionOnIncrement(bool drop) { mDropPrecision = drop; }

    double GetStep_(Flags<unsigned char> modifiers) const; // with these keys held

    // Steps begin at the number that is shown, unless they are finer than it. Such ones may add to
    // the decimal places.
    void IncrementValue(double count, Flags<unsigned char> modifiers, bool raiseDecimalPlaces);

    Long32 GetDecimalPlaces() const { return mDecimalPlaces; }
    void SetDecimalPlaces(Long32 places) { mDecimalPlaces = places; }
    Flags<unsigned short> GetFormatFlags() const { return mFormat; } // as for NumberToString
    void SetFormatFlags(Flags<unsigned short> flags) { mFormat = flags; }

    // Into how many parts a control divides the value to show it, such as 12 points to a pica. The
    // decimal places are those of the parts.
    void SetDisplayedParts(double parts) { mDisplayedParts = parts; }

    UTF16String GetText(Long32 decimalPlaces = -1) const; // -1: the number's own
    bool SetText(UTF16String const& text); // whether it had to be moved to a limit

    // Words in place of the plain signs
    void SetCustomSignStrings(UTF16String const& positive, UTF16String const& negative);
    void ReplaceCustomSignStrings(UTF16String& text) const; // back to the plain signs
    void ReplaceOtherCustomStrings(UTF16String& text) const; // negative infinity to the minimum

    void ShowEmptyForNan(bool show) { mEmptyForNan = show; }
    bool IsShowEmptyForNan() const { return mEmptyForNan; }
    void ShowNegativeInfinity(bool show) { mNegativeInfinity = show; } // for the minimum
    bool IsShowNegativeInfinity() const { return mNegativeInfinity; }

private:
    struct Modifier_ {
        double increment;
        bool isFactor = true;
        double Apply(double step) const { return isFactor ? step * increment : increment; }
    };

    void ClipValue();
    double GetPrecision() const;
    UTF16String Format_(double value, Long32 decimalPlaces) const;
    double Read_(UTF16String const& text) const;
    double GetShownValue_(double step) const;

    Flags<unsigned short> mFormat;
    Long32 mDecimalPlaces = 0;
    double mIncrement = 1;
    Modifier_ mShift{10};
    Modifier_ mCommand{0.1};
    Modifier_ mOption{1};
    bool mDropPrecision = true;
    double mValue = 0;
    double mMinimum = std::numeric_limits<double>::lowest();
    double mMaximum = std::numeric_limits<double>::max();
    UTF16String mPositiveSign;
    UTF16String mNegativeSign;
    bool mNegativeInfinity = false;
    bool mEmptyForNan = false;
    double mDisplayedParts = 1;
};

} // namespace zylui::controls
