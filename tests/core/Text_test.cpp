/*
 * Pins down how text is changed, measured and read: case, accents, line endings, truncation,
 * replaced marks, mnemonics and numbers. Most cases pair an input with its exact result, since the
 * edge cases are the point. Lengths and positions count UTF-16 units, while cuts respect whole
 * characters as a reader sees them.
 */
#include "zylcore/text/Text.h"

#include <gtest/gtest.h>

namespace zylcore::utility {
namespace {

// Works on its own copy, so that functions which change text in place can be used within an
// expression.
UTF16String Changed(void (*change)(UTF16String&), UTF16String text)
{
    change(text);
    return text;
}

TEST(TextTest, CaseChangesLetterByLetter)
{
    EXPECT_EQ(LowerCase(L"IN \u00c4\u0130 \u03a3"), L"in \u00e4i \u03c3");
    EXPECT_EQ(Changed(ToUpperCase, L"in stra\u00dfe \u00e4"), L"IN STRA\u00dfE \u00c4");
    EXPECT_EQ(Changed(ToTitleCase, L"don't  \u00e4ndern"), L"Don't  \u00c4ndern");

    EXPECT_TRUE(EqualIgnoringCase(L"\u00c4\u03a3\u03c3", L"\u00e4\u03c2\u03a3"));
    EXPECT_TRUE(EqualIgnoringCase(L"\u0130zmir", L"izmir"));
    EXPECT_FALSE(EqualIgnoringCase(L"ab", L"abc"));
    EXPECT_EQ(FoldCase(L"\u00c4\u03a3\u03c2"), FoldCase(L"\u00e4\u03c2\u03c3"));
}

TEST(TextTest, AccentsJoinTheirLetters)
{
    EXPECT_EQ(JoinAccents(L"e\u0301te\u0301 e\u0302\u0301"), L"\u00E9t\u00E9 \u1EBF");
    EXPECT_EQ(JoinAccents(L"\u1112\u1161\u11AB"), L"\uD55C"); // a Korean syllable
    // Neither x nor the space has a joined form with this accent, so both marks stay separate.
    EXPECT_EQ(JoinAccents(L"x\u0301 \u0301"), L"x\u0301 \u0301") << "no character is both";
}

TEST(TextTest, LineEndingsConvertFromAnyMix)
{
    // A carriage return followed by a line feed is one ending, so there are two between a and b.
    // Converting to pairs runs twice because a second pass must not double them.
    UTF16String text = L"\na\r\n\rb\n\nc\r";
    ConvertLineEndings(1, text);
    EXPECT_EQ(text, L"\ra\r\rb\r\rc\r");
    for (int time = 0; time < 2; ++time) {
        ConvertLineEndings(0, text);
        EXPECT_EQ(text, L"\r\na\r\n\r\nb\r\n\r\nc\r\n");
    }
}

TEST(TextTest, TruncationNeverSplitsACharacter)
{
    // The middle character takes two units. A limit of 2 would cut through it, so only the "a" or,
    // counted from the end, the "z" is left.
    UTF16String const text{L'a', 0xD83D, 0xDE00, L'z'};
    EXPECT_EQ(TruncateStringToNumChars(text, 2, false), L"a");
    EXPECT_EQ(TruncateStringToNumChars(text, 2, true), L"z");
    EXPECT_EQ(TruncateStringToNumChars(text, 3, false), text.substr(0, 3));
    EXPECT_EQ(TruncateStringToNumChars(text, 3, true), text.substr(1));
    EXPECT_EQ(TruncateStringToNumChars(text, 5, true), text);

    // The family is three people joined into one character of 8 units. A limit of 2 would hold the
    // first person, but a part of the character is not kept.
    UTF16String const accent = L"re\u0301", family = L"\U0001F468\u200D\U0001F469\u200D\U0001F467";
    for (std::size_t count = 0; count < 5; ++count) {
        EXPECT_EQ(TruncateStringToNumChars(family + L"s", count, false), L"");
        EXPECT_EQ(TruncateStringToNumChars(L"s" + family, count, true), L"");
    }
    EXPECT_EQ(TruncateStringToNumChars(accent, 2, false), L"r");
    EXPECT_EQ(TruncateStringToNumChars(accent, 1, true), L"");
}

TEST(TextTest, ValuesReplaceTheirMarksOnce)
{
    // The value put in for @0 is itself "@1" and is not replaced again. @2 has no value and
    // vanishes, while an @ without a number stays.
    EXPECT_EQ(ReplaceInString(L"@1 of @0@2, a@b.c @", {L"@1", L"x"}), L"x of @1, a@b.c @");
    EXPECT_EQ(ReplaceInString(L"@0 ^0", {L"x"}, L'^'), L"@0 x");
}

TEST(TextTest, MnemonicMarkersAreFoundAndStripped)
{
    auto const none = UTF16String::npos;
    // The marker is a position in the text as given, the letter one in the text as displayed. In
    // "A&&B &C" the marker is at 5, and the C is at 4 once the pair has become one and the marker
    // is gone.
    struct {
        UTF16String text;
        std::size_t marker, letter;
        UTF16String displayed;
    } const cases[] = {
        {L"&File", 0, 0, L"File"},
        {L"A&&B &C", 5, 4, L"A&B C"},
        {L"&&&X", 2, 1, L"&X"},
        {L"Save & Close", none, none, L"Save & Close"},
        {L"Q&&A", none, none, L"Q&A"},
        {L"A&", none, none, L"A&"},
        {L"", none, none, L""},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(testing::PrintToString(c.text));
        EXPECT_EQ(LocateSingleAmpersandInString(c.text, false), c.marker);
        EXPECT_EQ(LocateSingleAmpersandInString(c.text, true), c.letter);
        EXPECT_EQ(Changed(StripDisplayString, c.text), c.displayed);
    }
}

TEST(TextTest, NumbersAreReadFromTheStart)
{
    // Reading skips leading blanks and stops after the digits. A number above 4294967295 gives 0
    // instead of wrapping around.
    struct {
        UTF16String text;
        ULong32 number;
    } const cases[] = {{L" \t42 items", 42}, {L"4294967295", 4294967295u}, {L"4294967296", 0},
        {L"99999999999999999999999999", 0}, {L"-1", 0}, {L"x1", 0}, {L"", 0}};
    for (auto const& c : cases)
        EXPECT_EQ(ReadUnsigned(c.text), c.number) << testing::PrintToString(c.text);

    // The full-width digit one goes too, as only ASCII digits and letters up to F count, and their
    // case is kept.
    EXPECT_EQ(Changed(ValidateForHex, L"#0x9aFg\uFF11"), L"09aF");
}

} // namespace
} // namespace zylcore::utility
