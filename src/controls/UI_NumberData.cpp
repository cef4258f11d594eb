#include "zylui/controls/UI_NumberData.h"

#include "zylcore/numbers/Numbers.h"
#include "zylcore/text/Text.h"
#include "zylcore/values/Math.h"
#include "zylui/ui/KeyboardCode.h"

#include <algorithm>
#include <cmath>

namespace zylui::controls {

using zylcore::utility::kInfinityStrings;

namespace {

double RoundToWhole(double value)
{
    return std::floor(value + 0.5);
}

// What was put in is not searched again.
void ReplaceAll(UTF16String& text, UTF16String const& found, UTF16String const& replacement)
{
    if (found.empty())
        return;
    for (std::size_t at = text.find(found); at != UTF16String::npos;
         at = text.find(found, at + replacement.size()))
        text.replace(at, found.size(), replacement);
}

bool IsBlank(UTF16String const& text)
{
    return text.find_first_not_of(zylcore::utility::kNumberBlanks) == UTF16String::npos;
}

} // namespace

// Value and limits

bool UI_NumberData::SetValue(double value)
{
    mValue = value > mMaximum ? mMaximum : value < mMinimum ? mMinimum : value;
    return mValue < value || mValue > value;
}

void UI_NumberData::ClipValue()
{
    mValue = std::max(std::min(mValue, mMaximum), mMinimum);
}

void UI_NumberData::SetMinValue(double minimum)
{
    mMinimum = minimum;
    ClipValue();
}

void UI_NumberData::SetMaxValue(double maximum)
{
    mMaximum = maximum;
    ClipValue();
}

void UI_NumberData::SetMinMaxValue(double minimum, double maximum, double value)
{
    mMinimum = minimum;
    mMaximum = maximum;
    mValue = value;
    ClipValue();
}

// Steps

double UI_NumberData::GetPrecision() const
{
    return std::pow(10.0, -static_cast<double>(mDecimalPlaces)) / mDisplayedParts;
}

// The number that people see. Of the multiples of the step that look like it, the exact one, so
// that a step of 0.125 gets past 0.13. Steps that are finer than the text go on from the value
// itself.
double UI_NumberData::GetShownValue_(double step) const
{
    if (std::abs(step) < GetPrecision())
        return mValue;
    UTF16String const shown = Format_(mValue, mDecimalPlaces);
    double const multiple = RoundToWhole(mValue / step) * step;
    bool const looksLikeIt = mDropPrecision && Format_(multiple, mDecimalPlaces) == shown;
    return looksLikeIt ? multiple : Read_(shown) / mDisplayedParts;
}

double UI_NumberData::GetStep_(Flags<unsigned char> modifiers) const
{
    double step = mIncrement;
    if (modifiers.IsSet(ui::kModKeyShift))
        step = mShift.Apply(step);
    if (modifiers.IsSet(ui::kModKeyControl))
        step = mCommand.Apply(step);
    if (modifiers.IsSet(ui::kModKeyAlt))
        step = mOption.Apply(step);
    return step;
}

void UI_NumberData::IncrementValue(
    double count, Flags<unsigned char> modifiers, bool raiseDecimalPlaces)
{
    double const step = GetStep_(modifiers);
    if (!std::isfinite(step) || step == 0 || count == 0)
        return;

    double const places = RoundToWhole(-std::log10(std::abs(step)));
    if (raiseDecimalPlaces && places > mDecimalPlaces)
        mDecimalPlaces = static_cast<Long32>(places);

    double const delta = step * count;
    double value = GetShownValue_(step) + delta;
    if (mDropPrecision) {
        double const nearest = RoundToWhole(value / step) * step;
        if (std::abs(nearest - value) < GetPrecision() / 2)
            value = nearest;
        double steps = RoundToWhole(value / step);
        if (!zylcore::geom::NearlyEqual(value, steps * step, 1e-12))
            steps = (delta < 0) == (step > 0) ? std::ceil(value / step) : std::floor(value / step);
        value = steps * step;
    }
    SetValue(value);
}

// Text

UTF16String UI_NumberData::Format_(double value, Long32 decimalPlaces) const
{
    return zylcore::utility::NumberToString(
        value * mDisplayedParts, 0, static_cast<unsigned long long>(decimalPlaces), mFormat);
}

// Text is read with the punctuation that it was written with.
double UI_NumberData::Read_(UTF16String const& text) const
{
    Flags<unsigned short> plain;
    plain.Set(zylcore::utility::kFormatNoLocalization,
        mFormat.IsSet(zylcore::utility::kFormatNoLocalization));
    return zylcore::utility::StringToNumber(text, plain);
}

UTF16String UI_NumberData::GetText(Long32 decimalPlaces) const
{
    if (mEmptyForNan && std::isnan(mValue))
        return {};
    if (mNegativeInfinity && std::abs(mValue - mMinimum) < GetPrecision())
        return kInfinityStrings.negative;
    UTF16String text = zylcore::utility::NumberToString(mValue, 0,
        static_cast<unsigned long long>(decimalPlaces == -1 ? mDecimalPlaces : decimalPlaces),
        mFormat);
    if (!mPositiveSign.empty())
        ReplaceAll(text, L"+", mPositiveSign);
    if (!mNegativeSign.empty())
        ReplaceAll(text, L"-", mNegativeSign);
    return text;
}

bool UI_NumberData::SetText(UTF16String const& text)
{
    UTF16String current = GetText();
    UTF16String typed = text;
    for (UTF16String* const each : {&current, &typed}) {
        ReplaceCustomSignStrings(*each);
        ReplaceOtherCustomStrings(*each);
    }
    double const number = Read_(typed);
    if (std::isnan(number)) {
        // Half a sum is no reason to lose the last number.
        if (mEmptyForNan && IsBlank(typed))
            mValue = number;
        return false;
    }
    bool const isAsShown = !current.empty() && Read_(current) == number;
    return !isAsShown && SetValue(number);
}

void UI_NumberData::SetCustomSignStrings(UTF16String const& positive, UTF16String const& negative)
{
    mPositiveSign = positive;
    mNegativeSign = negative;
}

void UI_NumberData::ReplaceCustomSignStrings(UTF16String& text) const
{
    ReplaceAll(text, zylcore::utility::LowerCase(mPositiveSign), L"+");
    ReplaceAll(text, mPositiveSign, L"+");
    ReplaceAll(text, zylcore::utility::LowerCase(mNegativeSign), L"-");
    ReplaceAll(text, mNegativeSign, L"-");
}

void UI_NumberData::ReplaceOtherCustomStrings(UTF16String& text) const
{
    if (mNegativeInfinity && text == kInfinityStrings.negative)
        text = zylcore::utility::NumberToString(
            mMinimum, 0, static_cast<unsigned long long>(mDecimalPlaces), mFormat);
}

} // namespace zylui::controls
