/*
 * Works out what is typed into a number field, such as 1in + 50%, then limits and formats the
 * result. EvaluateUnitExpression hands the text to CalculateToBaseUnit, where UnitExpressionReader
 * splits it into one or two operands and an arithmetic method combines two of them. Lengths are
 * points in between and go back to the field's unit at the end. ConvertToBaseString is a path of
 * its own that does without the reader.
 */
#include "zylcore/numbers/Numbers.h"
#include "zylcore/text/Text.h"
#include "zylui/numbers/UnitHandlerRegistry.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace zylui::controls {
namespace {

struct Operand {
    double value = 0;
    NumberEditUnit unit = NumberEditUnit_NoUnit;
};

// Reads "12 mm", "3p6" or "1in + 50%". Blanks may stand between numbers, units and the operator.
class UnitExpressionReader {
public:
    UnitExpressionReader(
        UTF16String const& text, UnitHandlerRegistry const& registry, NumberEditUnit fieldUnit)
        : mText(zylcore::utility::LowerCase(zylcore::utility::WithPlainDigits(text)))
    {
        // A length field accepts the names of other units too, so 1in can be typed into a field in
        // mm. Text and names are both in lower case, which lets a plain comparison find them.
        bool const takesAllUnits = registry.IsLength(fieldUnit);
        for (auto const& handler : registry.GetUnitHandlers()) {
            NumberEditUnit const unit = handler->GetUnit();
            if (unit == NumberEditUnit_NoUnit || !(takesAllUnits || unit == fieldUnit))
                continue;
            for (UTF16String const& mnemonic : handler->GetUnitMnemonics())
                mUnits.push_back({mnemonic, unit});
        }
        // Longer names come before those that they begin with, and picas behind all others.
        std::stable_sort(mUnits.begin(), mUnits.end(), [](Unit const& a, Unit const& b) {
            bool const isPica = a.unit == NumberEditUnit_Pica;
            if (isPica != (b.unit == NumberEditUnit_Pica))
                return !isPica;
            // Descending order puts inches before inch and in. With in first, 3inches would leave
            // ches behind, and Read would reject the c as an operator.
            return a.mnemonic > b.mnemonic;
        });
    }

    // The second operand is only there with an operator.
    bool Read(Operand& first, wchar_t& operation, Operand& second)
    {
        if (!ReadOperand(first))
            return false;
        SkipBlanks();
        if (mAt == mText.size())
            return true;
        // Whatever follows the first operand is taken as the operator and rejected if it is none.
        // A unit that the field does not accept ends here too, such as the m of 5mm in a degree
        // field.
        operation = mText[mAt++];
        if (UTF16String(L"+-*/").find(operation) == UTF16String::npos || !ReadOperand(second))
            return false;
        SkipBlanks();
        // Text left after the second operand is a failure, so 1+2+3 is not read.
        return mAt == mText.size();
    }

private:
    struct Unit {
        UTF16String mnemonic;
        NumberEditUnit unit;
    };

    void SkipBlanks()
    {
        // With nothing but blanks left the search gives npos. The limit keeps mAt within the text,
        // which the test for the end and the comparison with unit names rely on.
        mAt = std::min(mText.find_first_not_of(zylcore::utility::kNumberBlanks, mAt), mText.size());
    }

    bool ReadOperand(Operand& operand)
    {
        SkipBlanks();
        bool const isNegative = mText[mAt] == L'-';
        if (isNegative || mText[mAt] == L'+')
            ++mAt;
        double const number = zylcore::utility::ReadTypedNumber(mText, mAt);
        if (std::isnan(number))
            return false;
        operand.value = isNegative ? -number : number;
        SkipBlanks();
        auto const unit = std::find_if(mUnits.begin(), mUnits.end(), [this](Unit const& each) {
            return mText.compare(mAt, each.mnemonic.size(), each.mnemonic) == 0;
        });
        if (unit == mUnits.end())
            return true;
        operand.unit = unit->unit;
        mAt += unit->mnemonic.size();
        if (operand.unit == NumberEditUnit_Pica) {
            // The sign of the picas is that of the points too.
            SkipBlanks();
            double const points = zylcore::utility::ReadTypedNumber(mText, mAt);
            // 3p6 is 3 + 6 / 12 = 3.5 picas, and 3p alone stays 3. copysign also sees the sign of
            // a negative zero, so -0p6 is -0.5, where a comparison with 0 would give 0.5.
            if (!std::isnan(points))
                operand.value += std::copysign(points / PicaUnitHandler::kPoints, operand.value);
        }
        return true;
    }

    UTF16String const mText;
    std::size_t mAt = 0;
    std::vector<Unit> mUnits;
};

bool IsMeasure(NumberEditUnit unit)
{
    return unit != NumberEditUnit_NoUnit && unit != NumberEditUnit_Percent;
}

} // namespace

// Fields for other things take no unit but their own.
bool UnitHandlerRegistry::IsLength(NumberEditUnit unit) const
{
    auto const handler = GetUnitHandler(unit);
    return handler && handler->CanConvertFromBase();
}

UTF16String UnitHandlerRegistry::GetText(double value, NumberEditUnit unit, int decimalPlaces,
    Flags<unsigned short> format, bool showUnit) const
{
    auto const handler = GetUnitHandler(unit);
    return handler ? handler->GetFormattedString(value, decimalPlaces, format, showUnit)
                   : zylcore::utility::NumberToString(
                       value, 0, static_cast<unsigned long long>(decimalPlaces), format);
}

// True for degrees and for units without a handler. The arithmetic methods then take the bare
// numbers and give the result the field's unit.
bool UnitHandlerRegistry::IsPlainField_(NumberEditUnit unit) const
{
    return unit != NumberEditUnit_Percent && !IsLength(unit);
}

double UnitHandlerRegistry::ToBase_(double value, NumberEditUnit unit) const
{
    auto const handler = GetUnitHandler(unit);
    return handler ? handler->ToBaseUnit(value) : value;
}

// The result is in points for a length field and otherwise in the field's own unit. A failure
// leaves result untouched.
bool UnitHandlerRegistry::CalculateToBaseUnit(
    UTF16String const& text, NumberEditUnit fieldUnit, double referenceValue, double& result) const
{
    bool const needsHandler =
        fieldUnit == NumberEditUnit_Percent || fieldUnit == NumberEditUnit_Degree;
    if (needsHandler && !GetUnitHandler(fieldUnit))
        return false;

    Operand first;
    Operand second;
    wchar_t operation = 0;
    if (!UnitExpressionReader(text, *this, fieldUnit).Read(first, operation, second))
        return false;

    // Terms have the unit that the host gives to numbers, if any. Factors stay without one.
    NumberEditUnit const hostsUnit = IsLength(fieldUnit) ? mUnitForNumbers : NumberEditUnit_NoUnit;
    // The host's unit wins: if it is points, 5 typed into a field in mm means 5 points.
    NumberEditUnit const numberUnit = hostsUnit ? hostsUnit : fieldUnit;
    if (operation == L'+' || operation == L'-') {
        // With no unit from the host, 3p + 6 becomes 36 points and a bare 6, which AddNumbers then
        // takes as points as well: 42 points, or 3p6. Taken as picas, the 6 would add 72.
        for (Operand* const operand : {&first, &second}) {
            if (operand->unit == NumberEditUnit_NoUnit)
                operand->unit = hostsUnit;
            // What is added to picas without a unit of its own are points, as in 3p6.
            if (operand->unit == NumberEditUnit_Pica)
                *operand = {ToBase_(operand->value, operand->unit), NumberEditUnit_Point};
        }
    }

    double value = first.value;
    NumberEditUnit unit = first.unit;
    auto const calculate = [&](auto function) {
        return (this->*function)(
            first.value, second.value, first.unit, second.unit, numberUnit, value, unit);
    };
    bool const succeeded = operation == L'+' ? calculate(&UnitHandlerRegistry::AddNumbers)
        : operation == L'-'                  ? calculate(&UnitHandlerRegistry::SubtractNumbers)
        : operation == L'*'                  ? calculate(&UnitHandlerRegistry::MultiplyNumbers)
        : operation == L'/'                  ? calculate(&UnitHandlerRegistry::DivideNumbers)
                                             : true;
    if (!succeeded)
        return false;

    // In a field in mm, 10 + 50% arrives as 15 without a unit and becomes 15 mm here, if the host
    // sets no other unit.
    if (unit == NumberEditUnit_NoUnit)
        unit = numberUnit;
    auto const handler = GetUnitHandler(unit);
    // A percentage that is left over is a share of referenceValue: 50% of 72 points is 36. No
    // conversion follows, so the reference has to be in points already.
    if (unit == NumberEditUnit_Percent && fieldUnit != NumberEditUnit_Percent)
        result = referenceValue * value / 100;
    else
        result = handler && handler->CanConvertFromBase() ? handler->ToBaseUnit(value) : value;
    return true;
}

bool UnitHandlerRegistry::AddNumbers(double a, double b, NumberEditUnit unitA, NumberEditUnit unitB,
    NumberEditUnit fieldUnit, double& result, NumberEditUnit& resultUnit) const
{
    bool const arePercent = unitA == NumberEditUnit_Percent && unitB == NumberEditUnit_Percent;
    if (IsPlainField_(fieldUnit)) {
        result = a + b;
        resultUnit = fieldUnit;
    } else if (fieldUnit == NumberEditUnit_Percent || arePercent) {
        result = a + b;
        resultUnit = NumberEditUnit_Percent;
    } else if (unitA == NumberEditUnit_Percent) {
        result = b * (1 + a / 100);
        resultUnit = unitB;
    } else if (unitB == NumberEditUnit_Percent) {
        result = a * (1 + b / 100);
        resultUnit = unitA;
    } else {
        // An operand without a unit takes that of the other one. 1in + 2 is 72 + 144 = 216 points.
        NumberEditUnit const common = unitA ? unitA : unitB ? unitB : fieldUnit;
        result = ToBase_(a, unitA ? unitA : common) + ToBase_(b, unitB ? unitB : common);
        resultUnit = NumberEditUnit_Point;
    }
    return true;
}

bool UnitHandlerRegistry::SubtractNumbers(double a, double b, NumberEditUnit unitA,
    NumberEditUnit unitB, NumberEditUnit fieldUnit, double& result,
    NumberEditUnit& resultUnit) const
{
    // A percentage on the left needs its own formula. 50% - 10mm is 5 - 10 = -5 mm, while
    // AddNumbers with -10 would give -10 * 1.5 = -15.
    bool const takesPercentOfB = unitA == NumberEditUnit_Percent && unitB != NumberEditUnit_Percent
        && fieldUnit != NumberEditUnit_Percent && !IsPlainField_(fieldUnit);
    if (!takesPercentOfB)
        return AddNumbers(a, -b, unitA, unitB, fieldUnit, result, resultUnit);
    result = b * (-1 + a / 100);
    resultUnit = unitB;
    return true;
}

bool UnitHandlerRegistry::MultiplyNumbers(double a, double b, NumberEditUnit unitA,
    NumberEditUnit unitB, NumberEditUnit fieldUnit, double& result,
    NumberEditUnit& resultUnit) const
{
    bool const arePercent = unitA == NumberEditUnit_Percent && unitB == NumberEditUnit_Percent;
    if (IsPlainField_(fieldUnit) || (fieldUnit == NumberEditUnit_Percent && !arePercent)) {
        result = a * b;
        resultUnit = fieldUnit;
        return true;
    }
    // One factor has to carry a unit. 2 * 3 in a field in mm is 2 mm times 3; without the unit the
    // 6 would count as points. In 2 * 3mm the 2 stays a bare factor.
    if (!unitA && !IsMeasure(unitB))
        unitA = fieldUnit;
    else if (!unitB && unitA == NumberEditUnit_Percent)
        unitB = fieldUnit;
    if (arePercent || (IsMeasure(unitA) && IsMeasure(unitB)))
        return false; // an area

    if (unitA == NumberEditUnit_Percent || unitB == NumberEditUnit_Percent) {
        result = a * b / 100;
        resultUnit = unitA == NumberEditUnit_Percent ? unitB : unitA;
    } else {
        // One of the two has no unit here and passes through ToBase_ unchanged, so the conversion
        // to points is applied once.
        result = ToBase_(a, unitA) * ToBase_(b, unitB);
        resultUnit = NumberEditUnit_Point;
    }
    return true;
}

bool UnitHandlerRegistry::DivideNumbers(double a, double b, NumberEditUnit unitA,
    NumberEditUnit unitB, NumberEditUnit fieldUnit, double& result,
    NumberEditUnit& resultUnit) const
{
    if (b == 0)
        return false;
    bool const arePercent = unitA == NumberEditUnit_Percent && unitB == NumberEditUnit_Percent;
    if (IsPlainField_(fieldUnit) || (fieldUnit == NumberEditUnit_Percent && !arePercent)) {
        result = a / b;
        resultUnit = fieldUnit;
        return true;
    }
    // In a length field neither 50% / 2 nor 10mm / 5mm gives a length. A percent field has already
    // returned 50% / 2 as 25.
    if (unitA == NumberEditUnit_Percent || (unitA && IsMeasure(unitB)))
        return false;
    if (!unitA) {
        // 10 / 5mm is taken as 10mm / 5.
        unitA = IsMeasure(unitB) ? std::exchange(unitB, NumberEditUnit_NoUnit) : fieldUnit;
    }
    if (unitB == NumberEditUnit_Percent) {
        result = a / (b / 100);
        resultUnit = unitA;
    } else {
        result = ToBase_(a, unitA) / ToBase_(b, unitB);
        resultUnit = NumberEditUnit_Point;
    }
    return true;
}

UTF16String UnitHandlerRegistry::ConvertToBaseString(
    UTF16String const& text, NumberEditUnit unit, double referenceValue) const
{
    auto const fieldHandler = GetUnitHandler(unit);
    auto handler = GetUnitHandler(text);
    if (!handler)
        handler = fieldHandler;
    double value = 0;
    if (handler && handler->CanConvertFromBase()) {
        value = handler->ToBaseUnitFromString(text);
    } else {
        value = zylcore::utility::StringToNumber(text, Flags<unsigned short>());
        // referenceValue is in the field's unit here, unlike in CalculateToBaseUnit, because the
        // conversion comes after it. With a reference of 10 in a field in inches, 50% is 5 and
        // then 360 points.
        if (handler)
            value = handler->ConvertValue(value, referenceValue);
        if (fieldHandler)
            value = fieldHandler->ToBaseUnit(value);
    }
    return zylcore::utility::NumberToString(value, 1, 4, Flags<unsigned short>());
}

namespace {

// A value at its limit must not show beyond it. Numbers too large for that have no fraction to
// lose.
double RoundTowardInside(double value, bool down, int decimalPlaces)
{
    // The tolerance takes up small binary errors: a maximum of 2.9999999 without decimals gives 3
    // and does not drop to 2. With two places, 12.345 becomes 12.34 as a maximum and 12.35 as a
    // minimum.
    constexpr double kNearlyOne = 0.9999;
    double const scale = std::pow(10.0, std::clamp(decimalPlaces, 0, 15));
    double const scaled = value * scale;
    // Written as a negation so that NaN and infinity return here as well.
    if (!(std::abs(scaled) < 9e15))
        return value;
    double const rounded =
        down ? std::floor(scaled + (1 - kNearlyOne)) : std::ceil(scaled - (1 - kNearlyOne));
    return rounded / scale;
}

} // namespace

// currentValue replaces a text that cannot be read and is the reference for percentages. For
// percentages of a length it has to be in points, while minValue and maxValue are in the field's
// unit, as they are compared after the conversion.
void EvaluateUnitExpression(UTF16String const& text, NumberEditUnit unit,
    Flags<unsigned short> formatFlags, int decimalPlaces, double currentValue, double maxValue,
    double minValue, bool showUnit, bool convertFallback, UTF16String& outText, double& outValue,
    bool& outCorrected)
{
    UnitHandlerRegistry const& registry = UnitHandlerRegistry::Get();
    auto const handler = registry.GetUnitHandler(unit);
    if (!handler)
        unit = NumberEditUnit_NoUnit;

    // The reader expects the user's punctuation, which a field may do without.
    UTF16String typed = text;
    if (formatFlags.IsSet(zylcore::utility::kFormatNoLocalization))
        zylcore::utility::InternationalizeNum(typed);
    bool const succeeded = registry.CalculateToBaseUnit(typed, unit, currentValue, outValue);
    if (!succeeded)
        outValue = currentValue;
    outCorrected = !succeeded;

    bool const converts = handler && handler->CanConvertFromBase();
    // After a failure outValue holds currentValue, which is converted only if convertFallback is
    // set.
    if (converts && (succeeded || convertFallback))
        outValue = handler->FromBaseUnit(outValue);
    // NaN compares false with both limits, so the test below would not mark it as corrected.
    if (std::isnan(outValue)) {
        if (converts)
            outValue = handler->FromBaseUnit(currentValue);
        outCorrected = true;
    }

    outCorrected |= outValue > maxValue || outValue < minValue;
    bool const isAtMost = outValue >= maxValue;
    if (isAtMost || outValue <= minValue) {
        outValue = isAtMost ? maxValue : minValue;
        // For picas, decimalPlaces applies to the points and not to the picas. A maximum of 3.5
        // picas without decimals shows as 3p6, and rounding it here would make it 3.
        if (unit != NumberEditUnit_Pica && unit != NumberEditUnit_Percent)
            outValue = RoundTowardInside(outValue, /*down=*/isAtMost, decimalPlaces);
    }
    outText = registry.GetText(outValue, unit, decimalPlaces, formatFlags, showUnit);
}

} // namespace zylui::controls
