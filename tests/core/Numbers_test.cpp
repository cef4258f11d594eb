/*
 * Checks how numbers become text and text becomes numbers under different decimal signs and
 * separators. Most tests pass a NumberPunctuation explicitly, so they do not depend on the
 * settings of the machine; the last one leaves it out and sets the environment in child processes
 * instead. StringToNumber reads as far as it understands and ignores the rest, whereas Calculate
 * has to understand the whole text or gives NaN. Tables of cases feed each function, and a failure
 * prints the text concerned.
 */
#include "zylcore/numbers/Numbers.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstdlib>
#include <limits>

namespace zylcore::utility {
namespace {

using Format = Flags<unsigned short>;
using Limits = std::numeric_limits<double>;

// The default has a point as the decimal sign and a comma between groups, as 1,234,567.5 below
// shows.
constexpr NumberPunctuation kPoint;
constexpr NumberPunctuation kComma{L',', L'.'};
constexpr unsigned short kNormal = 0;

// Compares as text, so that NaN equals itself.
UTF16String AsText(double value)
{
    // std::to_wstring() writes six decimals, so differences beyond the sixth do not count here.
    return std::isnan(value) ? L"none" : std::to_wstring(value);
}

TEST(NumbersTest, NumbersAreWrittenByTheirFormat)
{
    // Halves are rounded away from zero, judged by the decimal digits that the number is usually
    // written with: 2.675 gives 2.68. Rounding happens once, so 0.449 becomes 0.4 and not 0.5 by
    // way of 0.45. What rounds to zero has no sign: -0.004 gives 0.00, and 0.4 with both sign
    // flags gives a blank before the 0. Numbers too long for plain digits are written with an
    // exponent.
    struct {
        double value;
        int integerDigits, fractionDigits;
        unsigned short format;
        UTF16String text;
    } const cases[] = {
        {7, 2, 0, kNormal, L"07"},
        {0.5, 0, 2, kNormal, L"0.50"},
        {-0.004, 0, 2, kNormal, L"0.00"},
        {2.25, 0, 1, kNormal, L"2.3"},
        {2.675, 0, 2, kNormal, L"2.68"}, // though the double lies below
        {-2.5, 0, 0, kNormal, L"-3"},
        {9.995, 0, 2, kNormal, L"10.00"},
        {0.449, 0, 1, kNormal, L"0.4"},
        {25, 0, 1, kNormal, L"25.0"},
        {2, 0, -1, kNormal, L"2"},
        {-7, 3, 0, kFormatLeadingSpaces, L"  -7"},
        {2.5, 0, 3, kFormatNoTrailingZeros, L"2.5"},
        {200, 0, 2, kFormatNoTrailingZeros, L"200"},
        {1234567.5, 0, 1, kFormatUseSeparator, L"1,234,567.5"},
        {-123, 0, 0, kFormatUseSeparator, L"-123"},
        {3, 0, 0, kFormatAlwaysSign, L"+3"},
        {0.4, 0, 0, kFormatAlwaysSign | kFormatPadSign, L" 0"},
        {-3, 0, 0, kFormatPadSign, L"-3"},
        {Limits::max(), 0, 2, kNormal, L"1.7976931348623157e+308"},
        {Limits::lowest(), 0, 2, kNormal, L"-1.7976931348623157e+308"},
        {-1e-50, 0, 40, kNormal, L"-1e-50"},
        {Limits::quiet_NaN(), 0, 2, kNormal, L"nan"},
        {-Limits::infinity(), 0, 2, kNormal, L"-inf"},
    };
    // The cast turns the -1 of one case into the largest unsigned value, and the result still has
    // to be a plain 2.
    for (auto const& c : cases)
        EXPECT_EQ(
            NumberToString(c.value, static_cast<unsigned long long>(c.integerDigits),
                static_cast<unsigned long long>(c.fractionDigits), Format(c.format), 31, kPoint),
            c.text);
}

TEST(NumbersTest, WrittenNumbersReadBackUnderEachPunctuation)
{
    for (auto const& user : {kPoint, kComma, NumberPunctuation{L',', L'\u202F'}}) {
        // Runs through all 64 combinations of the six lowest format bits.
        for (int bits = 0; bits < 0x40; ++bits) {
            Format const format(static_cast<unsigned short>(bits));
            // Two fraction digits are enough to write these values without loss, so reading has to
            // return exactly the same double.
            for (double value : {0.0, 0.25, -1234.5, 9876543.0, Limits::max()}) {
                auto const text = NumberToString(value, 6, 2, format, 31, user);
                EXPECT_EQ(StringToNumber(text, format, user), value)
                    << testing::PrintToString(text);
            }
        }
    }
    EXPECT_EQ(NumberToString(-1234.5, 0, 1, Format(kFormatUseSeparator), 31, kComma), L"-1.234,5");
}

TEST(NumbersTest, ReadingStopsBehindTheNumber)
{
    // An e belongs to the number if an exponent follows: 1e3em is 1000, but 1em is 1. A sign must
    // stand directly before the number, and a value too large for a double is NaN, not infinity.
    struct {
        UTF16String text;
        double number;
    } const cases[] = {{L" 50%", 50}, {L"+.5.5", .5}, {L"5.", 5}, {L"1e3em", 1000}, {L"1em", 1},
        {L"1,000,x", 1000}, {L"-2e-1", -.2}, {L"", Limits::quiet_NaN()},
        {L"- 5", Limits::quiet_NaN()}, {L"x5", Limits::quiet_NaN()}, {L".", Limits::quiet_NaN()},
        {L"inf", Limits::quiet_NaN()}, {L"1e999", Limits::quiet_NaN()}};
    for (auto const& c : cases)
        EXPECT_EQ(AsText(StringToNumber(c.text, Format(), kPoint)), AsText(c.number))
            << testing::PrintToString(c.text);
}

TEST(NumbersTest, GroupsHaveThreeDigitsAndAnyBlankBetween)
{
    NumberPunctuation const blank{L',', L'\u202F'};
    // A separator counts if exactly three digits follow. Thus 12 34 ends after 12, and 1.2345 ends
    // after 1 where the point separates groups. Different blanks may be mixed, but they join
    // digits only for a user whose own separator is a blank; with kPoint, 1 234 is 1. A straight
    // apostrophe does for the curved one.
    struct {
        UTF16String text;
        NumberPunctuation user;
        double number;
    } const cases[] = {{L"1 234,5", blank, 1234.5}, {L"1\u00A0234\u202F567", blank, 1234567},
        {L"12 34", blank, 12}, {L"1 234", kPoint, 1}, {L"1.5", kComma, 1}, {L"1.2345", kComma, 1},
        {L"1.234.56", kComma, 1234}, {L"1,234", kPoint, 1234},
        {L"1'234.5", {L'.', L'\u2019'}, 1234.5}};
    for (auto const& c : cases)
        EXPECT_EQ(StringToNumber(c.text, Format(), c.user), c.number)
            << testing::PrintToString(c.text);
}

TEST(NumbersTest, TypedArithmeticIsCalculated)
{
    // A hundred nested parentheses are accepted and one more is not. The limit also answers the
    // million open ones below with NaN, where unlimited recursion could exhaust the stack.
    UTF16String const open100(100, L'('), close100(100, L')');
    // Powers bind more tightly than a sign before them and group from the right: -2^2 is -4, and
    // 2^3^2 is 2^9 = 512. The other operators group from the left, so 8-4-2/2/2 is 4 - 0.5 = 3.5.
    // One equals sign may end the text. Units are errors unless kCalculateSkipUnits is set, and
    // then a unit without a number counts as 0.
    struct {
        UTF16String text;
        unsigned short options;
        double value;
    } const cases[] = {
        {L" 1 + 2 * 3 = ", 0, 7},
        {L"(1+2)*-3/2", 0, -4.5},
        {L"8-4-2/2/2", 0, 3.5},
        {L"-2^2", 0, -4},
        {L"2^3^2", 0, 512},
        {L"2^-1--1", 0, 1.5},
        {L"1,000.5+1", 0, 1001.5},
        {open100 + L"1" + close100, 0, 1},
        {open100 + L"(1)" + close100, 0, Limits::quiet_NaN()},
        {UTF16String(1000000, L'('), 0, Limits::quiet_NaN()},
        {L"", 0, Limits::quiet_NaN()},
        {L"1==", 0, Limits::quiet_NaN()},
        {L"1=2", 0, Limits::quiet_NaN()},
        {L"1 2", 0, Limits::quiet_NaN()},
        {L"(1", 0, Limits::quiet_NaN()},
        {L"1^(2", 0, Limits::quiet_NaN()},
        {L"1/0", 0, Limits::quiet_NaN()},
        {L"3mm", 0, Limits::quiet_NaN()},
        {L"3mm + 1\" * 2 \u00b0", kCalculateSkipUnits, 5},
        {L"p6", kCalculateSkipUnits, 6},
        {L"p", kCalculateSkipUnits, 0},
    };
    for (auto const& c : cases)
        EXPECT_EQ(AsText(Calculate(c.text, Format(c.options), kPoint)), AsText(c.value))
            << testing::PrintToString(c.text.substr(0, 20));

    EXPECT_EQ(Calculate(L"1,5*2", Format(), kComma), 3);
    EXPECT_EQ(Calculate(L"1.5*2", Format(kFormatNoLocalization), kComma), 3);
}

// The keypad of a German keyboard has a comma, also for who works in English.
TEST(NumbersTest, TheDecimalSignOfAnotherLanguageIsUnderstood)
{
    NumberPunctuation const french{L',', L'\u202F'};
    // The user's own punctuation is tried on groups first: with kPoint, 1,234 is 1234, but 1,2345
    // has four digits behind the comma and becomes 1.2345. A French separator is a blank, so there
    // the point in 1.234 can only be a decimal sign. Two decimal signs in one number give NaN.
    struct {
        UTF16String text;
        NumberPunctuation user;
        double value;
    } const cases[] = {{L"1,5*2", kPoint, 3}, {L",5", kPoint, .5}, {L"1,234", kPoint, 1234},
        {L"1,2345", kPoint, 1.2345}, {L"1.234,5", kPoint, 1234.5}, {L"1.5", kComma, 1.5},
        {L"1.234", kComma, 1234}, {L"1.234", french, 1.234},
        {L"1,5,5", kPoint, Limits::quiet_NaN()}, {L"1.5.5", kPoint, Limits::quiet_NaN()}};
    for (auto const& c : cases)
        EXPECT_EQ(AsText(Calculate(c.text, Format(), c.user)), AsText(c.value))
            << testing::PrintToString(c.text);
}

TEST(NumbersTest, PunctuationChangesBesideDigitsAndBack)
{
    // Signs change where they touch a number; the point behind mm and the comma in x,y stay as
    // they are in both directions.
    UTF16String text = L"1.234,5 mm. ,5, x,y";
    DeInternationalizeNum(text, kComma);
    EXPECT_EQ(text, L"1,234.5 mm. .5. x,y");
    InternationalizeNum(text, kComma);
    EXPECT_EQ(text, L"1.234,5 mm. ,5, x,y");

    text = L"1 234,5 mm"; // with the blank that keyboards have
    // The blank within the number becomes a comma, while the one before mm remains, because no
    // digits follow it.
    DeInternationalizeNum(text, {L',', L'\u202F'});
    EXPECT_EQ(text, L"1,234.5 mm");
}

// A program is started with the settings for region and language, and keeps them.
TEST(NumbersDeathTest, PunctuationIsThatOfTheChosenFormats)
{
    // LC_NUMERIC takes precedence over LANG, and an empty one counts as not set, so the third case
    // falls back to German.
    struct {
        char const* language;
        char const* formats;
        UTF16String oneAndAHalf;
    } const cases[] = {
        {"en_US.UTF-8", "de_DE.UTF-8", L"1,5"},
        {"de_DE.UTF-8", "en_US.UTF-8", L"1.5"},
        {"de_DE.UTF-8", "", L"1,5"},
        {"ar_EG.UTF-8", "ar_EG.UTF-8", L"1.5"}, // beside Latin digits
    };
    auto const writesAndReads = [](auto const& desktop) {
        // LC_ALL would override both of the variables set below.
        unsetenv("LC_ALL");
        setenv("LANG", desktop.language, 1);
        setenv("LC_NUMERIC", desktop.formats, 1);
        return NumberToString(1.5, 1, 1, Format()) == desktop.oneAndAHalf
            && StringToNumber(desktop.oneAndAHalf, Format()) == 1.5;
    };
    // Each case needs a fresh process, since the settings are kept once they have been read. The
    // exit code carries the result back to the test.
    for (auto const& c : cases)
        EXPECT_EXIT(std::_Exit(writesAndReads(c) ? 0 : 1), testing::ExitedWithCode(0), "")
            << c.language << " with " << c.formats;
}

} // namespace
} // namespace zylcore::utility
