/*
 * Reads numbers from text, writes them as text and works out typed calculations. StringToNumber
 * and Calculator first map the digits and signs of other writing systems to ASCII. ReadNumber then
 * collects a spelling without group marks for std::from_chars and moves the caller's index past
 * what it used. Calculator parses by recursive descent on top of that, with one index shared by
 * its methods. The readers return NaN where they find no number or none that a double can hold.
 */
#include "zylcore/numbers/Numbers.h"

#include "../text/Characters.h"
#include "../text/Unicode.h"
#include "zylcore/text/Convert.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

namespace zylcore::utility {
namespace {

constexpr double kNoNumber = std::numeric_limits<double>::quiet_NaN();
constexpr NumberPunctuation kPlain;

NumberPunctuation const& Choose(Flags<unsigned short> format, NumberPunctuation const& user)
{
    return format.IsSet(kFormatNoLocalization) ? kPlain : user;
}

// Those of the writing systems that have them in one plane, each followed by its nine others
constexpr std::wstring_view kZeros =
    L"0\u0660\u06F0\u07C0\u0966\u09E6\u0A66\u0AE6\u0B66\u0BE6\u0C66"
    L"\u0CE6\u0D66\u0DE6\u0E50\u0ED0\u0F20\u1040\u1090\u17E0\u1810"
    L"\u1946\u19D0\u1A80\u1A90\u1B50\u1BB0\u1C40\u1C50\uA620\uA8D0"
    L"\uA900\uA9D0\uA9F0\uAA50\uABF0\uFF10";

wchar_t ToPlain(wchar_t unit)
{
    if (unit < 0x80)
        return unit;
    // Finds the last zero that is not above the unit, so kZeros must stay in ascending order.
    // U+0665 finds U+0660 and differs by 5, which gives '5'; U+00A0 finds '0', differs by 112 and
    // is no digit.
    auto const behind = std::upper_bound(kZeros.begin(), kZeros.end(), unit);
    if (auto const digit = unit - *std::prev(behind); digit < 10)
        return static_cast<wchar_t>(L'0' + digit);
    constexpr wchar_t kFirstWide = L'\uFF01';
    // Full-width forms follow the order of ASCII: U+FF0B is 10 behind U+FF01, and '!' + 10 is '+'.
    if (unit >= kFirstWide && unit <= L'\uFF5E')
        return static_cast<wchar_t>(unit - kFirstWide + L'!');
    return unit == L'\u2212' ? L'-' : unit;
}

// Zero gets neither minus nor plus. A plus that is asked for wins over the padding blank, which
// keeps positive numbers as wide as negative ones.
UTF16String GetSign(bool isNegative, bool isZero, Flags<unsigned short> format)
{
    if (!isZero && isNegative)
        return L"-";
    if (!isZero && format.IsSet(kFormatAlwaysSign))
        return L"+";
    return format.IsSet(kFormatPadSign) ? L" " : L"";
}

bool IsOneOf(wchar_t unit, std::wstring_view units)
{
    return units.find(unit) != std::wstring_view::npos;
}

// Keyboards have neither the blank nor the apostrophe that some languages put between groups.
bool IsGroupMark(wchar_t unit, NumberPunctuation const& punctuation)
{
    // Both marks must be in the same set: where U+00A0 is the group mark, a typed blank counts but
    // an apostrophe does not.
    auto const areBoth = [&](std::wstring_view marks) {
        return IsOneOf(unit, marks) && IsOneOf(punctuation.group, marks);
    };
    return unit == punctuation.group || unit == kArabicPunctuation.group
        || areBoth(L" \u00A0\u2009\u202F") || areBoth(L"'\u2019");
}

bool IsDecimalSign(wchar_t unit, NumberPunctuation const& punctuation)
{
    return unit == punctuation.decimal || unit == kArabicPunctuation.decimal;
}

} // namespace

UTF16String WithPlainDigits(UTF16String text)
{
    std::transform(text.begin(), text.end(), text.begin(), ToPlain);
    return text;
}

// The unit at the end of the text may be looked at; it is 0.
double ReadNumber(UTF16String const& text, std::size_t& index, NumberPunctuation const& punctuation)
{
    UTF8String plain;
    auto place = index;
    auto const readDigits = [&] {
        for (; IsDigit(text[place]); ++place)
            plain += static_cast<char>(text[place]);
    };

    readDigits();
    // True where exactly three digits follow: for the mark in "1,234", but not in "1,23" or
    // "1,2345", where the reading ends before the mark.
    auto const isGroup = [&](std::size_t start) {
        auto const end = std::find_if_not(text.begin() + start, text.end(), IsDigit);
        return end - text.begin() == static_cast<std::ptrdiff_t>(start) + 3;
    };
    while (!plain.empty() && IsGroupMark(text[place], punctuation) && isGroup(place + 1)) {
        ++place;
        readDigits();
    }
    // A digit is needed on at least one side, so ".5" and "5." are numbers and a lone "." is not.
    if (IsDecimalSign(text[place], punctuation) && (!plain.empty() || IsDigit(text[place + 1]))) {
        plain += '.';
        ++place;
        readDigits();
    }
    if (plain.empty())
        return kNoNumber;
    if (text[place] == L'e' || text[place] == L'E') {
        bool const isSigned = text[place + 1] == L'-' || text[place + 1] == L'+';
        // An e counts only with digits behind it. In "5em" it stays unread, and Calculator can
        // skip it as a unit.
        if (IsDigit(text[place + (isSigned ? 2 : 1)])) {
            plain += text[place + 1] == L'-' ? "e-" : "e";
            place += isSigned ? 2 : 1;
            readDigits();
        }
    }

    index = place;
    double number = kNoNumber; // stays when no double can hold it
    std::from_chars(plain.data(), plain.data() + plain.size(), number);
    return number;
}

double ReadTypedNumber(
    UTF16String const& text, std::size_t& index, NumberPunctuation const& punctuation)
{
    auto place = index;
    double const number = ReadNumber(text, place, punctuation);
    wchar_t const sign = text[place];
    // Where the decimal sign is a comma, "1.5" stops at the point after 1. As a digit follows, the
    // text is read again from the untouched index, with that point in a new pair of marks.
    bool const isOther = sign != punctuation.decimal && IsOneOf(sign, L".,");
    if (isOther && IsDigit(text[place + 1]))
        return ReadNumber(text, index, {sign, punctuation.decimal});
    index = place;
    return number;
}

namespace {

// Good for one Run, which uses up the index. Sum calls Product, Product calls Power and Power
// calls Operand, which goes back to Sum for a bracket.
class Calculator {
public:
    Calculator(UTF16String const& text, bool skipsUnits, NumberPunctuation const& punctuation)
        : mText(WithPlainDigits(text))
        , mSkipsUnits(skipsUnits)
        , mPunctuation(punctuation)
    {
    }

    double Run()
    {
        double const value = Sum();
        ReadSign(L'=');
        Skip();
        // The flag is needed beside the value because a NaN can vanish: std::pow(NaN, 0) is 1, so
        // "()^0" would otherwise count as 1.
        return mIndex == mText.size() && !mFailed && std::isfinite(value) ? value : kNoNumber;
    }

private:
    double Sum()
    {
        double value = Product();
        for (;;) {
            if (ReadSign(L'+'))
                value += Product();
            else if (ReadSign(L'-'))
                value -= Product();
            else
                return value;
        }
    }

    double Product()
    {
        double value = Power();
        for (;;) {
            if (ReadSign(L'*'))
                value *= Power();
            else if (ReadSign(L'/'))
                value /= Power();
            else
                return value;
        }
    }

    // Powers bind more than signs and group from the right: -2^3^2 is -(2^(3^2)).
    double Power()
    {
        constexpr int kDeepest = 101;
        // Brackets and exponents both come back here, so this bounds the recursion. A number in
        // 100 brackets reaches depth 101 and passes; one more bracket fails.
        if (mDepth == kDeepest)
            return Fail();
        ++mDepth;
        bool isNegative = false;
        // Each minus flips the sign, so --2 is 2. It is applied after the power, so -2^2 is -4.
        for (;;) {
            if (ReadSign(L'-'))
                isNegative = !isNegative;
            else if (!ReadSign(L'+'))
                break;
        }
        double value = Operand();
        if (ReadSign(L'^'))
            value = std::pow(value, Power());
        --mDepth;
        return isNegative ? -value : value;
    }

    // Blanks before the operand are gone already, since Power has just called ReadSign.
    double Operand()
    {
        if (ReadSign(L'(')) {
            double const value = Sum();
            return ReadSign(L')') ? value : Fail();
        }
        double const value = ReadTypedNumber(mText, mIndex, mPunctuation);
        return std::isnan(value) ? Fail() : value;
    }

    bool ReadSign(wchar_t unit)
    {
        Skip();
        bool const isHere = mIndex < mText.size() && mText[mIndex] == unit;
        mIndex += isHere;
        return isHere;
    }

    void Skip()
    {
        while (mIndex < mText.size()
            && (IsOneOf(mText[mIndex], kNumberBlanks) || (mSkipsUnits && IsOfUnit(mText[mIndex]))))
            ++mIndex;
    }

    static bool IsOfUnit(wchar_t unit) { return IsLetter(unit) || IsOneOf(unit, L"%\u00B0\"'"); }

    double Fail()
    {
        mFailed = true;
        return kNoNumber;
    }

    UTF16String const mText;
    bool const mSkipsUnits;
    NumberPunctuation const& mPunctuation;
    std::size_t mIndex = 0;
    int mDepth = 0;
    bool mFailed = false;
};

// Swaps marks in place, one unit for one, and leaves those without a digit beside them alone. The
// exact group mark needs one digit as neighbour, its look-alikes need two: with U+00A0 as the
// mark, the blank in "1 234" changes and the one in "5 mm" stays.
void ChangePunctuation(
    UTF16String& text, NumberPunctuation const& from, NumberPunctuation const& to)
{
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (!(i > 0 && IsDigit(text[i - 1])) && !IsDigit(text[i + 1]))
            continue;
        bool const isBetweenDigits = i > 0 && IsDigit(text[i - 1]) && IsDigit(text[i + 1]);
        if (text[i] == from.decimal)
            text[i] = to.decimal;
        else if (text[i] == from.group || (isBetweenDigits && IsGroupMark(text[i], from)))
            text[i] = to.group;
    }
}

} // namespace

NumberPunctuation const& GetUserPunctuation()
{
    // Read at the first call and kept until the program ends.
    static auto const punctuation = ReadUserPunctuation();
    return punctuation;
}

UTF16String NumberToString(double value, unsigned long long integerDigits,
    unsigned long long fractionDigits, Flags<unsigned short> format, Long32 longest,
    NumberPunctuation const& user)
{
    if (!std::isfinite(value))
        return std::isnan(value) ? L"nan" : value > 0 ? L"inf" : L"-inf";

    constexpr unsigned kMostDigits = 100; // a negative count arrives as a huge one
    auto const limit = [](auto count) { return static_cast<int>(count > kMostDigits ? 0 : count); };
    auto const& punctuation = Choose(format, user);
    // 308 + 2 + 100 = 410 units hold the 309 digits of the largest double, the point and 100
    // decimals.
    char buffer[std::numeric_limits<double>::max_exponent10 + 2 + kMostDigits];
    auto const write = [&](double number, auto... shape) {
        auto const end = std::to_chars(buffer, std::end(buffer), number, shape...).ptr;
        return AsciiToUTF16(buffer, static_cast<std::size_t>(end - buffer));
    };

    // A half goes up as people read it, also where the binary number lies a little below.
    double const size = std::fabs(value);
    auto const decimals = static_cast<std::size_t>(limit(fractionDigits));
    auto digits = write(size, std::chars_format::fixed);
    // The length with the wanted decimals. For 1.005 and two decimals it is 1 + 1 + 2 = 4. "1.005"
    // is one longer and ends in 5, so it is a half, and the next double above is written instead:
    // 1.01, where 1.005 itself would give 1.00.
    std::size_t const end = std::min(digits.find(L'.'), digits.size()) + 1 + decimals;
    if (digits.size() > end) {
        bool const isHalf = digits.size() == end + 1 && digits.back() == L'5';
        digits = write(isHalf ? std::nextafter(size, 2 * size) : size, std::chars_format::fixed,
            limit(fractionDigits));
    }
    auto const point = digits.find(L'.');
    auto whole = digits.substr(0, point);
    auto fraction = point == UTF16String::npos ? UTF16String() : digits.substr(point + 1);
    fraction.resize(decimals, L'0');
    // If there are only zeros, npos + 1 is 0 and the fraction becomes empty, which drops the
    // decimal sign too.
    if (format.IsSet(kFormatNoTrailingZeros))
        fraction.erase(fraction.find_last_not_of(L'0') + 1);

    auto const wanted = static_cast<std::size_t>(limit(integerDigits));
    auto const missing = wanted > whole.size() ? wanted - whole.size() : 0;
    bool const padsWithSpaces = format.IsSet(kFormatLeadingSpaces);
    // Zeros go in before the group marks and are grouped with the rest: 5 with four digits becomes
    // 0,005.
    if (!padsWithSpaces)
        whole.insert(0, missing, L'0');
    if (format.IsSet(kFormatUseSeparator)) {
        for (auto place = whole.size(); place > 3;)
            whole.insert(place -= 3, 1, punctuation.group);
    }

    // Judged by the digits shown, so -0.001 with two decimals is 0.00 without a minus.
    bool const showsZero = digits.find_first_not_of(L"0.") == UTF16String::npos;
    auto text = UTF16String(padsWithSpaces ? missing : 0, L' ')
        + GetSign(value < 0, showsZero, format) + whole;
    if (!fraction.empty())
        text += punctuation.decimal + fraction;
    // A negative limit becomes a huge one here and so sets none.
    if (text.size() <= static_cast<std::size_t>(longest))
        return text;

    auto exponentForm = write(size, std::chars_format::scientific);
    std::replace(exponentForm.begin(), exponentForm.end(), L'.', punctuation.decimal);
    return GetSign(value < 0, value == 0, format) + exponentForm;
}

// Text after the number is ignored, so "12 mm" gives 12. Without a number the result is NaN.
double StringToNumber(
    UTF16String const& typed, Flags<unsigned short> format, NumberPunctuation const& user)
{
    UTF16String const text = WithPlainDigits(typed);
    std::size_t index = 0;
    while (IsOneOf(text[index], kNumberBlanks))
        ++index;
    bool const isNegative = text[index] == L'-';
    if (isNegative || text[index] == L'+')
        ++index;
    double const number = ReadNumber(text, index, Choose(format, user));
    return isNegative ? -number : number;
}

double Calculate(
    UTF16String const& text, Flags<unsigned short> options, NumberPunctuation const& user)
{
    bool const skipsUnits = options.IsSet(kCalculateSkipUnits);
    // When units are skipped, a text without digits, such as an empty one, counts as 0 and not as
    // NaN.
    if (skipsUnits && !HasNumericChars(text))
        return 0;
    return Calculator(text, skipsUnits, Choose(options, user)).Run();
}

bool HasNumericChars(UTF16String const& text, Flags<unsigned short>)
{
    return std::any_of(
        text.begin(), text.end(), [](wchar_t unit) { return IsDigit(ToPlain(unit)); });
}

bool IsPunctuationOfNumbers(wchar_t typed)
{
    auto const isOf = [typed](NumberPunctuation const& punctuation) {
        return IsDecimalSign(typed, punctuation) || IsGroupMark(typed, punctuation);
    };
    return isOf(kPlain) || isOf(GetUserPunctuation());
}

void DeInternationalizeNum(UTF16String& text, NumberPunctuation const& user)
{
    ChangePunctuation(text, user, kPlain);
}

void InternationalizeNum(UTF16String& text, NumberPunctuation const& user)
{
    ChangePunctuation(text, kPlain, user);
}

} // namespace zylcore::utility
