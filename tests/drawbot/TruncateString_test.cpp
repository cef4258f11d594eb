/*
 * Checks TruncateString against a font with fixed letter widths, so that the longest form that
 * fits can be worked out by hand. One test runs a table of texts, cuts and widths; the other feeds
 * in a very long line and watches through a counting font how much of it gets measured.
 */
#include "support/RecordingSurface.h"
#include "zylui/drawbot/TruncateString.h"

#include <gtest/gtest.h>

namespace zylui::drawbot {
namespace {

TEST(TruncateString, KeepsTheLongestFormThatIsNarrowerThanTheWidth)
{
    RecordedFont const font; // letters are 5 wide
    // Three dots count as three letters of 5, so "ab..." is 25 wide and fits 29, while "abc..."
    // with 30 does not. At 15 even the dots alone are no narrower than the width.
    struct {
        char const* name;
        TextTruncation truncation;
        wchar_t const* text;
        float width;
        wchar_t const* expected;
    } const cases[] = {
        {"exactly as wide", kTruncateEndEllipsis, L"abcdef", 30, L"abcdef"},
        {"but for digits that a sum has lost", kTruncateEndEllipsis, L"abcdef", 29.99999f,
            L"abcdef"},
        {"cut at the end", kTruncateEnd, L"abcdef", 26, L"abcde"},
        {"the last letter must be narrower, not as wide", kTruncateEnd, L"abcdef", 25, L"abcd"},
        {"no room for a letter", kTruncateEnd, L"abcdef", 4, L""},
        {"dots stand in for the last letter", kTruncateEndEllipsis, L"abcdef", 29, L"ab..."},
        {"room for one letter and two dots", kTruncateEndEllipsis, L"abcdef", 16, L"..."},
        {"no room for one letter and two dots", kTruncateEndEllipsis, L"abcdef", 15, L""},
        {"dots to the left of Hebrew", kTruncateEndEllipsis, L"אבגדהו", 29, L"אב..."},
        {"also in an English line", kTruncateEndEllipsis, L"ab אבגדהו", 39, L"ab א...\u200F"},
        {"dots to the right of English in a Hebrew line", kTruncateEndEllipsis, L"אב cdefg", 39,
            L"אב c...\u200E"},
        {"accents stay with their letters", kTruncateEnd, L"re\u0301sume\u0301", 39,
            L"re\u0301sum"},
        {"dots stand in for a letter with its accent", kTruncateEndEllipsis, L"re\u0301sume\u0301",
            29, L"r..."},
        {"path keeps both ends", kTruncatePathEllipsis, L"/home/user/films/a.mov", 76,
            L"/home/u...a.mov"},
        {"path with room for dots alone", kTruncatePathEllipsis, L"/home/user", 16, L"..."},
        {"path without room", kTruncatePathEllipsis, L"/home/user", 15, L""},
        {"nothing to cut", kTruncateEndEllipsis, L"", 0, L""},
        {"no text", kTruncateEnd, nullptr, 10, L""},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(TruncateString(font, c.text, c.truncation, c.width), c.expected);
    }
}

TEST(TruncateString, MeasuresALongLineOnlyAsFarAsItIsSeen)
{
    struct CountingFont : RecordedFont {
        float MeasureStringWidth(wchar_t const* text, Long32 count) const override
        {
            // A negative count means the text up to its terminator, so it is turned into that
            // length before it is compared.
            most = std::max(most, count < 0 ? std::wcslen(text) : std::size_t(count));
            return RecordedFont::MeasureStringWidth(text, count);
        }
        // Mutable, since the measuring is const and so is the font.
        mutable std::size_t most = 0;
    } const font;
    UTF16String const line(20000, L'x');
    for (auto const truncation : {kTruncateEnd, kTruncateEndEllipsis, kTruncatePathEllipsis}) {
        SCOPED_TRACE(truncation);
        auto const seen = TruncateString(font, line.c_str(), truncation, 1001);
        // 200 letters of 5 are 1000 wide and just fit 1001; the result may be 2 off.
        EXPECT_NEAR(seen.size(), 200, 2);
        // most is not set back between the rounds, so it holds the longest measurement so far.
        EXPECT_LT(font.most, 600);
    }
}

} // namespace
} // namespace zylui::drawbot
