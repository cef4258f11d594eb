#pragma once

#include "zylcore/Export.h"
#include "zylcore/Flags.h"
#include "zylcore/Types.h"

#include <string_view>

namespace zylcore::utility {

enum NumberFormat : unsigned short {
    kFormatNoLocalization = 0x01, // plain punctuation, "." and ","
    kFormatLeadingSpaces = 0x02, // in place of the zeros in front
    kFormatNoTrailingZeros = 0x04,
    kFormatUseSeparator = 0x08, // digits in groups of three
    kFormatAlwaysSign = 0x10, // "+" before values that show above 0
    kFormatPadSign = 0x20, // a space where no sign stands
};

enum CalculationOption : unsigned short {
    kCalculateSkipUnits =
        0x02, // letters, "%", the degree sign and quotes; a text of them alone is 0
};

// What stands before the fraction and between groups of digits.
struct NumberPunctuation {
    wchar_t decimal = L'.';
    wchar_t group = L',';
};
ZYLCORE_API NumberPunctuation const& GetUserPunctuation();

// That of Arabic and Persian keyboards, which is read beside any other
constexpr NumberPunctuation kArabicPunctuation{L'\u066B', L'\u066C'};

// How numbers without an end are shown, such as silence in decibels
constexpr struct {
    wchar_t sign;
    wchar_t const* negative;
    wchar_t const* positive;
} kInfinityStrings{L'\u221E', L"-\u221E", L"\u221E"};

// What may stand around numbers. Copied texts have blanks that do not break, and in Hebrew, Arabic
// and Persian a mark before the minus that keeps it on its side.
constexpr std::wstring_view kNumberBlanks = L" \t\r\n\u00A0\u2009\u202F\u200E\u200F\u061C";

// Rounded to the fraction digits and filled up to the integer digits; more than 100 of either count
// as none. A text longer than the longest becomes the shortest exponent form that reads back
// exactly.
ZYLCORE_API UTF16String NumberToString(double value, unsigned long long integerDigits,
    unsigned long long fractionDigits, Flags<unsigned short> format, Long32 longest = 31,
    NumberPunctuation const& user = GetUserPunctuation());

// Of the format bits the readers know only "no localisation", which must be as the text was
// written.

// People type the digits and signs of their keyboard or input method, such as Persian or wide ones.
ZYLCORE_API UTF16String WithPlainDigits(UTF16String text);

// The number without a sign at the index, which moves behind it; NaN if there is none.
ZYLCORE_API double ReadNumber(UTF16String const& text, std::size_t& index,
    NumberPunctuation const& punctuation = GetUserPunctuation());

// The same where people type: their keypad may have the decimal sign of another language. A group
// has three digits.
ZYLCORE_API double ReadTypedNumber(UTF16String const& text, std::size_t& index,
    NumberPunctuation const& punctuation = GetUserPunctuation());

// The number at the start of the text, which may go on with anything; NaN if there is none.
ZYLCORE_API double StringToNumber(UTF16String const& text, Flags<unsigned short> format,
    NumberPunctuation const& user = GetUserPunctuation());

// The value of typed arithmetic with + - * / ^ and parentheses, which may end in "="; NaN for any
// other text and for results beyond all numbers.
ZYLCORE_API double Calculate(UTF16String const& text, Flags<unsigned short> options,
    NumberPunctuation const& user = GetUserPunctuation());

ZYLCORE_API bool HasNumericChars( // with the options of Calculate(), none of which matters here
    UTF16String const& text, Flags<unsigned short> options = Flags<unsigned short>());
ZYLCORE_API bool IsPunctuationOfNumbers(wchar_t typed); // of the user's or plain ones

// Change the user's punctuation beside digits into the plain one, and back.
ZYLCORE_API void DeInternationalizeNum(
    UTF16String& text, NumberPunctuation const& user = GetUserPunctuation());
ZYLCORE_API void InternationalizeNum(
    UTF16String& text, NumberPunctuation const& user = GetUserPunctuation());

} // namespace zylcore::utility
