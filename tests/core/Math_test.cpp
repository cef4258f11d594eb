/*
 * Checks rounding, comparison and clamping at the values where simple formulas go wrong.
 */
#include "zylcore/values/Math.h"

#include <gtest/gtest.h>

namespace zylcore::geom {
namespace {

TEST(MathTest, HalvesRoundUp)
{
    // Halves go towards positive infinity, so 2.5 gives 3 but -2.5 gives -2. Values beyond the
    // range of Long32 stop at its ends, and NaN gives 0.
    struct {
        double value;
        Long32 nearest, down, up;
    } const cases[] = {
        {0, 0, 0, 0},
        {0.5, 1, 0, 1},
        {2.5, 3, 2, 3},
        {-0.5, 0, -1, 0},
        {-0.6, -1, -1, 0},
        {-2.5, -2, -3, -2},
        {0.49999997f, 0, 0, 1},
        {8388609.0f, 8388609, 8388609, 8388609}, // adding a half would change it
        {2147483646.7, 2147483647, 2147483646, 2147483647},
        {1e20, 2147483647, 2147483647, 2147483647},
        {-1e20, -2147483647 - 1, -2147483647 - 1, -2147483647 - 1},
        {std::numeric_limits<double>::quiet_NaN(), 0, 0, 0},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.value);
        EXPECT_EQ(RoundToInt(c.value), c.nearest);
        EXPECT_EQ(RoundToInt(c.value, Rounding::kDown), c.down);
        EXPECT_EQ(RoundToInt(c.value, Rounding::kUp), c.up);
    }
}

TEST(MathTest, NearlyEqualMeasuresAgainstTheLargerValue)
{
    // The tolerance is a share of the larger magnitude: 100 and 100.5 differ by 0.5, within 1.005,
    // while 102 and 100 differ by 2, more than 1.02.
    struct {
        float a, b, tolerance;
        bool equal;
    } const cases[] = {
        {100, 100.5f, 0.01f, true},
        {102, 100, 0.01f, false},
        {-100, -100.5f, 0.01f, true},
        {-100, -102, 0.01f, false},
        {-1, 1, 0.5f, false},
        {1, 1.0001f, 0, false},
        {3, 3, 0, true},
    };
    for (auto const& c : cases)
        EXPECT_EQ(NearlyEqual(c.a, c.b, c.tolerance), c.equal) << c.a << ' ' << c.b;
}

TEST(MathTest, ClampTestsTheLowerBoundFirst)
{
    // The value stands between its bounds. Where these are crossed, as 4 and 3, a value of 2 gives
    // 4 by the lower bound, and 5 passes that one and is cut to 3.
    EXPECT_EQ(Clamp(0, 5, 3), 3);
    EXPECT_EQ(Clamp(4, 2, 3), 4);
    EXPECT_EQ(Clamp(4, 5, 3), 3);
}

} // namespace
} // namespace zylcore::geom
