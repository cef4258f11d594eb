/*
 * Checks trimming and case-blind comparison at the characters where they must stop.
 */
#include "zylui/utility/StringUtils.h"

#include <gtest/gtest.h>

namespace zylui::utility {
namespace {

TEST(StringUtilsTest, BlanksAreTrimmedAtTheEndsOnly)
{
    // A newline is no blank: it stays, and shields the space behind it.
    struct {
        UTF16String text, trimmed;
    } const cases[] = {
        {L"\t a b \t", L"a b"}, {L"\n a\n ", L"\n a\n"}, {L" \t \t", L""}, {L"", L""}};
    for (auto [text, trimmed] : cases) {
        TrimSpacesAndTabs(text);
        EXPECT_EQ(text, trimmed);
    }
}

TEST(StringUtilsTest, OnlyPlainLettersIgnoreCase)
{
    EXPECT_TRUE(EqualsIgnoreCase(L"AbcZ[", L"aBCz["));
    // These differ by 0x20, just as A and a do, but are no letters.
    EXPECT_FALSE(EqualsIgnoreCase(L"[", L"{"));
    EXPECT_FALSE(EqualsIgnoreCase(L"\u00c4", L"\u00e4"));
    EXPECT_FALSE(EqualsIgnoreCase(L"ab", L"abc"));
}

} // namespace
} // namespace zylui::utility
