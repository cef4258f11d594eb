/*
 * Converts two pixels in one buffer from step to step, each conversion working on what the one
 * before left.
 */
#include "support/RaisedCode.h"
#include "support/RecordingSurface.h"
#include "zylui/drawbot/ColorManagement.h"

#include <gtest/gtest.h>

namespace zylui::drawbot {
namespace {

TEST(InplaceSwizzle, ConvertsPixelsWhereTheyStand)
{
    unsigned char pixels[] = {128, 255, 0, 10, 255, 1, 2, 3};
    inplace_swizzle<kPixelARGB, kPixelARGBPremultiplied>(pixels, 2);
    EXPECT_EQ(std::vector(pixels, pixels + 8),
        (std::vector<unsigned char>{128, 128, 0, 5, 255, 1, 2, 3}));
    // The way back rounds down: 5 * 255 / 128 is 9.96 and gives 9, so the 10 is lost.
    inplace_swizzle<kPixelARGBPremultiplied, kPixelARGB>(pixels, 2);
    EXPECT_EQ(std::vector(pixels, pixels + 8),
        (std::vector<unsigned char>{128, 255, 0, 9, 255, 1, 2, 3}));
    inplace_swizzle<4, 6>(pixels, 2);
    EXPECT_EQ(std::vector(pixels, pixels + 8),
        (std::vector<unsigned char>{9, 0, 255, 128, 3, 2, 1, 255}));
}

} // namespace
} // namespace zylui::drawbot
