/*
 * Converts a table of colours to hue, saturation and brightness and back, asking for the exact
 * input again. A second test feeds hues that have no angle.
 */
#include "zylui/drawbot/HSBColor.h"

#include <gtest/gtest.h>

#include <limits>

namespace zylui::drawbot {
namespace {

TEST(HSBColorTest, ConvertsBothWays)
{
    // In the two short rows the numbers are grey and alpha, so every row has alpha 0.5, which is
    // what the way back is given.
    struct {
        ColorRGBA color;
        double hue, saturation, brightness;
    } const cases[] = {
        {{1, 0, 0, 0.5f}, 0, 1, 1},
        {{1, 0.5f, 0, 0.5f}, 30, 1, 1},
        {{0.5f, 1, 0, 0.5f}, 90, 1, 1},
        {{0, 0.5f, 0.25f, 0.5f}, 150, 1, 0.5},
        {{0, 0.5f, 1, 0.5f}, 210, 1, 1},
        {{0.75f, 0.5f, 1, 0.5f}, 270, 0.5, 1},
        {{1, 0, 0.5f, 0.5f}, 330, 1, 1},
        {{0.5f, 0.5f}, 0, 0, 0.5},
        {{0, 0.5f}, 0, 0, 0},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.hue);
        double hue, saturation, brightness;
        RGBtoHSB(c.color, hue, saturation, brightness, false);
        EXPECT_DOUBLE_EQ(hue, c.hue);
        EXPECT_DOUBLE_EQ(saturation, c.saturation);
        EXPECT_DOUBLE_EQ(brightness, c.brightness);
        // Whole turns must not matter: hue 30 comes back as -330, 30 and 750.
        for (double const turn : {-360, 0, 720})
            EXPECT_EQ(HSBtoRGB(hue + turn, saturation, brightness, 0.5f), c.color);
    }
}

TEST(HSBColorTest, HuesWithoutAPlaceOnTheCircle)
{
    float hue, saturation, brightness;
    RGBtoHSB({0.5f, 1}, hue, saturation, brightness, true);
    EXPECT_EQ(hue, -1);

    ColorRGBA const red(1, 0, 0, 1);
    // Adding 360 to -1e-30f rounds to 360 itself, one past the last valid angle.
    for (float const odd :
        {-1e-30f, std::numeric_limits<float>::quiet_NaN(), std::numeric_limits<float>::infinity()})
        EXPECT_EQ(HSBtoRGB(odd, 1.0f, 1.0f, 1.0f), red);
}

} // namespace
} // namespace zylui::drawbot
