#include "zylui/drawbot/ColorRGBA.h"

#include <gtest/gtest.h>

namespace zylui::drawbot {
namespace {

TEST(ColorRGBATest, ScalingStopsAtFullLight)
{
    ColorRGBA color(0.6f, 0.2f, 0.4f, 0.5f);
    color.ScaleRGB(2);
    EXPECT_EQ(color, ColorRGBA(1, 0.4f, 0.8f, 0.5f));
}

TEST(ColorRGBATest, BytesSpanTheWholeRange)
{
    ColorRGBA color(0, 0);
    color.FromBytes(255, 0, 128, 255);
    EXPECT_FLOAT_EQ(color.GetRed(), 1);
    EXPECT_EQ(color.GetGreen(), 0);
    EXPECT_NEAR(color.GetBlue(), 0.502f, 0.001f);
    EXPECT_FLOAT_EQ(color.GetAlpha(), 1);
}

TEST(ColorRGBATest, InterpolationMixesAllChannels)
{
    EXPECT_EQ(InterpolateColor({0, 0.5f, 1, 0}, {1, 0.5f, 0, 1}, 0.25f),
        ColorRGBA(0.25f, 0.5f, 0.75f, 0.25f));
}

} // namespace
} // namespace zylui::drawbot
