/*
 * Checks how a box and a text anchor are placed in bounds for start, center and end alignment,
 * with exact float comparisons on small whole numbers.
 */
#include "zylui/controls/ControlAlignment.h"

#include <gtest/gtest.h>

namespace zylui::controls {

TEST(ControlAlignmentTest, ABoxIsPlacedOnBothAxesAlike)
{
    RectT<float> const bounds(0, 0, 100, 20);
    EXPECT_EQ(AlignRectInBounds(kAlignStart, bounds, 40, 10), RectT<float>(0, 0, 40, 10));
    EXPECT_EQ(AlignRectInBounds(kAlignCenter, bounds, 40, 10), RectT<float>(30, 5, 40, 10));
    EXPECT_EQ(AlignRectInBounds(kAlignEnd, bounds, 40, 10), RectT<float>(60, 10, 40, 10));
    // The box is 10 taller than the bounds but still ends at their lower edge, so it starts above
    // them: 20 - 30 = -10.
    EXPECT_EQ(AlignRectInBounds(kAlignEnd, bounds, 100, 30), RectT<float>(0, -10, 100, 30));
    // A value other than the three above gives back the bounds themselves, not the box.
    EXPECT_EQ(AlignRectInBounds(ControlAlignment(7), bounds, 40, 10), bounds);
}

TEST(ControlAlignmentTest, TextIsAnchoredWhereItIsAlignedTo)
{
    // The anchor is a point of the bounds, for center 10 + 100 / 2 = 60 and 20 + 20 / 2 = 30.
    struct {
        ControlAlignment alignment;
        drawbot::TextAlignment expected;
        PointT<float> anchor;
    } const cases[] = {
        {kAlignStart, drawbot::kTextLeft, {10, 20}},
        {kAlignCenter, drawbot::kTextCenter, {60, 30}},
        {kAlignEnd, drawbot::kTextRight, {110, 40}},
    };
    for (auto const& c : cases) {
        PointT<float> anchor;
        EXPECT_EQ(UI_GetDrawbotTextAlignment(c.alignment, {10, 20, 100, 20}, &anchor), c.expected);
        EXPECT_EQ(anchor, c.anchor);
    }
}

} // namespace zylui::controls
