/*
 * Converts text between UTF-8, wide strings and UTF-16 units, and checks that valid text survives
 * the round trip while each fault turns into U+FFFD. Expected lengths depend on whether wchar_t
 * has 2 or 4 bytes.
 */
#include "zylcore/text/Convert.h"

#include <gtest/gtest.h>

namespace zylcore::utility {
namespace {

TEST(ConvertTest, ValidTextComesBackExactly)
{
    // The length is given because of the zero inside: 1 + 1 + 2 + 3 + 4 + 1 = 12 bytes.
    UTF8String const text("a\0\u00e4\u20ac\U0001F600z", 12);
    auto const wide = UTF8to16(text);
    EXPECT_EQ(wide, std::wstring(L"a\0\u00e4\u20ac\U0001F600z", sizeof(wchar_t) == 2 ? 7 : 6));
    EXPECT_EQ(UTF16to8(wide), text);
    EXPECT_EQ(ToUTF16Units(wide), std::u16string(u"a\0\u00e4\u20ac\U0001F600z", 7));
    EXPECT_EQ(FromUTF16Units(ToUTF16Units(wide)), wide);
}

TEST(ConvertTest, FaultsBecomeReplacementCharactersAndLoseNothingAroundThem)
{
    // A sequence that starts well but is cut short gives one replacement for all its bytes. Where
    // the first bytes can't begin any valid sequence, each byte gets its own, so C0 AF gives two.
    struct {
        char const* name;
        UTF8String text;
        UTF16String expected;
    } const narrow[] = {
        {"stray continuation", "a\x80z", L"a\uFFFDz"},
        {"cut short by a letter", "a\xE2\x82z", L"a\uFFFDz"},
        {"cut short by the end", "a\xF0\x9F\x98", L"a\uFFFD"},
        {"overlong", "a\xC0\xAFz", L"a\uFFFD\uFFFDz"},
        {"half of a pair", "a\xED\xA0\x80z", L"a\uFFFD\uFFFD\uFFFDz"},
        {"beyond the last character", "a\xF4\x90\x80\x80z", L"a\uFFFD\uFFFD\uFFFD\uFFFDz"},
    };
    for (auto const& c : narrow) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(UTF8to16(c.text), c.expected);
    }

    wchar_t const lead = 0xD83D, trail = 0xDE00;
    EXPECT_EQ(UTF16to8({L'a', lead, L'z'}), "a\uFFFDz");
    // In the wrong order the two halves make no pair, and each is replaced.
    EXPECT_EQ(UTF16to8({L'a', trail, lead}), "a\uFFFD\uFFFD");
    EXPECT_EQ(UTF16to8({lead, trail}), "\U0001F600");
    EXPECT_EQ(FromUTF16Units({u'a', 0xD83D, u'z'}), L"a\uFFFDz");
    // Only a 4-byte wchar_t can hold a value beyond U+10FFFF.
    if (sizeof(wchar_t) == 4) {
        EXPECT_EQ(UTF16to8({L'a', static_cast<wchar_t>(0x110000), L'z'}), "a\uFFFDz");
    }
}

TEST(ConvertTest, BytesBecomeTheCharactersOfTheirCodes)
{
    // The count of 4 includes the zero and leaves out the "!".
    EXPECT_EQ(AsciiToUTF16("a\xE9\0z!", 4), UTF16String(L"a\u00e9\0z", 4));
}

} // namespace
} // namespace zylcore::utility
