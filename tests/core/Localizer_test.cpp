/*
 * Checks how Localizer replaces a key by the user's text, or else by the default after the equals
 * sign.
 */
#include "zylcore/localization/Localizer.h"

#include <gtest/gtest.h>

namespace zylcore::config {
namespace {

TEST(LocalizerTest, KeysBecomeTheUsersTexts)
{
    Localizer localizer;
    localizer.SetTexts({{"$$$/test/Yes", L"Ja^}"}, {"$$$/test/Empty", L""}});
    // Parentheses around a whole key go, inner ones stay. An empty user text still beats the
    // default, and text without a key or with unknown marks is left alone.
    struct {
        UTF8String text;
        UTF16String expected;
    } const cases[] = {
        {"$$$/test/OK=OK", L"OK"},
        {"($$$/test/OK=OK (a=b))", L"OK (a=b)"},
        {"$$$/test/Yes=Yes", L"Ja\u2019"},
        {"$$$/test/Yes", L"Ja\u2019"},
        {"$$$/test/Empty=Full", L""},
        {"$$$/test/None", L""},
        {"$$$/test/Marks=Don^}t#{endl}@0 ^0 & #1 $", L"Don\u2019t\r\n@0 ^0 & #1 $"},
        {"100% (\u00e4=b)", L"100% (\u00e4=b)"},
        {"", L""},
    };
    for (auto const& c : cases)
        EXPECT_EQ(localizer.Localize(c.text), c.expected) << c.text;
}

} // namespace
} // namespace zylcore::config
