/*
 * Checks that strings with equal text compare equal however they were created, and that their
 * order follows the text, with the empty string first.
 */
#include "zylcore/text/ImmutableString.h"

#include <gtest/gtest.h>

#include <vector>

namespace zylcore::utility {
namespace {

// Created before main runs, so the string store must already work during static initialization.
auto const kLoadedEarly = ImmutableString::CreateStatic("b");

TEST(ImmutableStringTest, EqualTextsAreOneKeyInTextOrder)
{
    UTF8String text = "b";
    auto const dynamic = ImmutableString::CreateDynamic(text.c_str());
    // Overwrites the source buffer; `dynamic` must have kept its own copy of "b".
    text = "a";
    EXPECT_EQ(dynamic, kLoadedEarly);

    auto const a = ImmutableString::CreateDynamic("a");
    ImmutableString const empty;
    EXPECT_EQ(ImmutableString::CreateStatic(""), empty);
    EXPECT_TRUE(empty.IsEmpty());

    std::vector<ImmutableString> const ordered{empty, a, dynamic};
    for (std::size_t i = 0; i < ordered.size(); ++i)
        for (std::size_t j = 0; j < ordered.size(); ++j)
            EXPECT_EQ(ordered[i] < ordered[j], i < j);
}

} // namespace
} // namespace zylcore::utility
