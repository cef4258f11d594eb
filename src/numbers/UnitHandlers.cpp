/*
 * Reads, converts and formats values in their units, with points as the base. CommonUnitHandler
 * works from its UnitHandlerData: the factor leads to points, its reciprocal leads back, and the
 * placement format joins number and unit name. The other handlers replace single steps, such as
 * the split of picas into picas and points or the capitals of the Asian units.
 */
#include "zylui/numbers/UnitHandlers.h"

#include "zylcore/localization/Localizer.h"
#include "zylcore/numbers/Numbers.h"
#include "zylcore/text/Convert.h"
#include "zylcore/text/Text.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace zylui::controls {

using zylcore::utility::Calculate;
using zylcore::utility::NumberToString;

namespace {

constexpr Flags<unsigned short> kSkipUnits(zylcore::utility::kCalculateSkipUnits);

// Multiplying before dividing keeps whole results whole: 254 mm is 254 * 720 / 254 = 720 points.
double Multiply(double value, unsigned long long numerator, unsigned long long denominator)
{
    return value * static_cast<double>(numerator) / static_cast<double>(denominator);
}

// Without the placeholder the text stays as it is. The percent format needs this, as it holds its
// sign itself.
void ReplaceFirst(UTF16String& text, wchar_t placeholder, UTF16String const& replacement)
{
    std::size_t const at = text.find(placeholder);
    if (at != UTF16String::npos)
        text.replace(at, 1, replacement);
}

// Looks at the text and not at the value, because the minus of -0p6 stands before a zero.
bool IsNegative(UTF16String const& number)
{
    std::size_t const first = number.find_first_not_of(L' ');
    return first != UTF16String::npos && number[first] == L'-';
}

} // namespace

CommonUnitHandler::CommonUnitHandler(UnitHandlerData data)
    : mData(std::move(data))
{
    // StringHasUnit puts the text in lower case before it searches, so the names have to match
    // that.
    for (UTF16String& mnemonic : mData.mnemonics)
        zylcore::utility::ToLowerCase(mnemonic);
}

bool CommonUnitHandler::StringHasUnit(UTF16String const& text) const
{
    UTF16String const lower = zylcore::utility::LowerCase(text);
    return std::any_of(
        mData.mnemonics.begin(), mData.mnemonics.end(), [&lower](UTF16String const& mnemonic) {
            return lower.find(mnemonic) != UTF16String::npos;
        });
}

double CommonUnitHandler::ToBaseUnitFromString(UTF16String const& text) const
{
    return ToBaseUnit(Calculate(text, kSkipUnits));
}

double CommonUnitHandler::ToBaseUnit(double value) const
{
    return Multiply(value, mData.factorToPoint.first, mData.factorToPoint.second);
}

double CommonUnitHandler::FromBaseUnit(double value) const
{
    return Multiply(value, mData.factorToPoint.second, mData.factorToPoint.first);
}

// Reduced to lowest terms, so that an inch is 25.4 mm to the last digit.
double CommonUnitHandler::ConvertValueFromUnit(
    double value, boost::shared_ptr<UnitHandlerBase> from) const
{
    if (from->GetUnit() == GetUnit())
        return value;
    auto const [numerator, denominator] = from->GetConversionFactorToPoint();
    // Common factors go before the products are formed, which keeps those small. From inches to
    // mm, 72 / 1 and 720 / 254 give 254 over 10, and the last step makes it 127 / 5 = 25.4.
    unsigned long long const first = std::gcd(numerator, mData.factorToPoint.first);
    unsigned long long const second = std::gcd(denominator, mData.factorToPoint.second);
    unsigned long long const over = numerator / first * (mData.factorToPoint.second / second);
    unsigned long long const under = denominator / second * (mData.factorToPoint.first / first);
    unsigned long long const both = std::gcd(over, under);
    return Multiply(value, over / both, under / both);
}

void CommonUnitHandler::GetUnitFormattedMnemonic(UTF16String& mnemonic) const
{
    // The first name is the one shown, so the order of the mnemonics matters.
    mnemonic = mData.mnemonics.empty() ? UTF16String() : mData.mnemonics.front();
}

UTF16String CommonUnitHandler::GetFormattedString(
    double value, int decimalPlaces, Flags<unsigned short> flags, bool showUnit) const
{
    UTF16String number =
        NumberToString(value, 0, static_cast<unsigned long long>(decimalPlaces), flags);
    UTF16String text = zylcore::config::Localizer::Get().Localize(
        zylcore::utility::UTF16to8(mData.placementFormat));
    if (!showUnit || text.empty() || mData.mnemonics.empty())
        return number;

    UTF16String mnemonic;
    GetUnitFormattedMnemonic(mnemonic);
    ReplaceFirst(text, kNumberPlaceholder, number);
    ReplaceFirst(text, kUnitPlaceholder, mnemonic);
    return text;
}

UnitIncrements CommonUnitHandler::GetIncrements(int decimalPlaces) const
{
    // A key is the first number of decimal places that its entry no longer covers. Inches with 2
    // places get the entry under 3, and with 4 places there is none left, which gives the default
    // increments.
    auto const increments = mData.increments.upper_bound(decimalPlaces);
    return increments == mData.increments.end() ? UnitIncrements() : increments->second;
}

double PercentUnitHandler::ConvertValue(double value, double reference) const
{
    return reference * value / 100;
}

double PicaUnitHandler::ToBaseUnitFromString(UTF16String const& text) const
{
    UTF16String const lower = zylcore::utility::LowerCase(text);
    for (UTF16String const& mnemonic : GetUnitMnemonics()) {
        std::size_t const at = lower.find(mnemonic);
        if (at == UTF16String::npos)
            continue;
        // 3p6 splits into 3 and p6, which is 3 + 6 / 12 = 3.5 picas or 42 points. For -3p6 the
        // points are subtracted, as the minus stands before the picas alone.
        UTF16String const picas = lower.substr(0, at);
        double const points = Calculate(lower.substr(at), kSkipUnits) / kPoints;
        return ToBaseUnit(Calculate(picas, kSkipUnits) + (IsNegative(picas) ? -points : points));
    }
    return CommonUnitHandler::ToBaseUnitFromString(text);
}

UTF16String PicaUnitHandler::GetFormattedString(
    double value, int decimalPlaces, Flags<unsigned short> flags, bool) const
{
    // Rounded before it is split: 2p12 is 3p0.
    double const scale = std::pow(10, std::clamp(decimalPlaces, 0, 15));
    // 2.9999 picas without decimals are 35.9988 points, rounded to 36, and so 3 picas and 0
    // points.
    double const points = std::round(std::abs(value) * kPoints * scale) / scale;
    double const picas = std::floor(points / kPoints);

    // One sign for both
    using namespace zylcore::utility;
    UTF16String sign;
    // The test is on the rounded points, so a small negative value that rounds to zero shows no
    // minus.
    if (points > 0 && value < 0)
        sign = L"-";
    else if (points > 0 && flags.IsSet(kFormatAlwaysSign))
        sign = L"+";
    else if (flags.IsSet(kFormatPadSign))
        sign = L" ";
    // Otherwise picas and points would each bring a sign or blank of their own.
    flags.Clear(kFormatAlwaysSign | kFormatPadSign);
    // The unit is shown even if the caller does not ask for it, since 3p6 would read as 36 without
    // it.
    return sign + CommonUnitHandler::GetFormattedString(picas, 0, flags, true)
        + NumberToString(
            points - picas * kPoints, 0, static_cast<unsigned long long>(decimalPlaces), flags);
}

void AsianTypesUnitHandler::GetUnitFormattedMnemonic(UTF16String& mnemonic) const
{
    CommonUnitHandler::GetUnitFormattedMnemonic(mnemonic);
    // The constructor stored the names in lower case, so q has to become Q again for display.
    zylcore::utility::ToTitleCase(mnemonic);
}

} // namespace zylui::controls
