#pragma once

#include <gtest/gtest.h>

// For tests that do things at random: the same each time or, with --gtest_shuffle, by gtest's seed,
// which is another one in each repetition. To go on for longer:
//     --gtest_shuffle --gtest_random_seed=1 --gtest_repeat=100
inline unsigned GetRandomSeed()
{
    return GTEST_FLAG_GET(shuffle)
        ? static_cast<unsigned>(testing::UnitTest::GetInstance()->random_seed())
        : 0;
}
