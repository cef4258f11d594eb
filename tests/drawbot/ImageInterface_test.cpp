/*
 * Builds recorded images with variants for other scales and checks by name which one a wanted
 * scale finds. It also checks that sizes are told in units, not pixels.
 */
#include "support/RaisedCode.h"
#include "support/RecordingSurface.h"

#include <gtest/gtest.h>

namespace zylui::drawbot {
namespace {

using Ratio = ImageInterface::Ratio_;

TEST(ImageInterface, FindsTheNextLargerVersionOrElseTheLargest)
{
    boost::intrusive_ptr<RecordedImage> const image(new RecordedImage("1x", 8, 8));
    EXPECT_TRUE(image->HasVariant(1));
    EXPECT_FALSE(image->HasVariant(2));
    EXPECT_EQ(image->AcquireVariant(2, true), image);

    image->AppendVariant(2, new RecordedImage("2x", 16, 16));
    image->AppendVariant({3, 2}, new RecordedImage("3/2", 12, 12));
    // A second variant for a ratio already taken changes nothing: 2 still finds "2x" below.
    image->AppendVariant(2, new RecordedImage("late", 16, 16));
    struct {
        Ratio wanted;
        char const* nearest;
    } const cases[] = {
        {1, "1x"}, {{5, 4}, "3/2"}, {{3, 2}, "3/2"}, {2, "2x"}, {{5, 2}, "2x"}, {{1, 2}, "1x"}};
    for (auto const& c : cases) {
        SCOPED_TRACE(c.wanted);
        // 5/4 goes up to 3/2, while 5/2 exceeds all and gets the largest, 2x.
        auto const found = image->AcquireVariant(c.wanted, true);
        EXPECT_EQ(static_cast<RecordedImage&>(*found).name, c.nearest);
    }
    EXPECT_EQ(image->AcquireVariant({5, 4}, false), nullptr);
    // 12 pixels at a ratio of 3/2 are 8 units.
    EXPECT_EQ(image->AcquireVariant({3, 2}, false)->GetWidth(), 8);
}

TEST(ImageInterface, RefusesAScaleThatIsNone)
{
    RecordedImage image("1x", 8, 8);
    EXPECT_EQ(RaisedCode([&] { image.SetScaleRatio(0); }), 30);
    EXPECT_EQ(image.GetWidth(), 8);
}

} // namespace
} // namespace zylui::drawbot
