/*
 * Checks the geometry that the drawing helpers work out for paths, baselines, labels and frames,
 * by comparing text. The recording supplier makes paths that keep their commands as text, and the
 * recording surface collects lines for what is drawn on it. PopLines takes those lines and leaves
 * the list empty, so a check sees only what was drawn since the one before.
 */
#include "support/NodeTest.h"
#include "support/RecordingSurface.h"
#include "zylui/drawbot/ShapeHelpers.h"
#include "zylui/themes/Theme.h"
#include "zylui/ui/CustomSettings.h"
#include "zylui/ui/CustomSettingsManager.h"
#include "zylui/utility/StartupShutdownGdiPlus.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace zylui {
namespace {

using namespace drawbot;
using testing::ElementsAre;
using testing::StartsWith;

class ShapeHelpersTest : public testing::Test {
protected:
    std::vector<std::string> PopLines() { return std::exchange(surface.lines, {}); }
    std::string GetRounded(RectT<float> const& rect, float radius) const
    {
        PathP path;
        GetRoundedRectPath(&supplier, rect, radius, &path);
        return static_cast<RecordedPath const*>(path.GetImpl())->text;
    }

    RecordingSupplier supplier;
    // The surface takes the supplier's address and the drawbot takes both, so the three members
    // must stay in this order.
    RecordingSurface surface{&supplier};
    Drawbot drawbot{&supplier, &surface};
};

TEST_F(ShapeHelpersTest, CornersShrinkInSmallRects)
{
    // The radius is limited to half the side in each direction by itself: 10 becomes 6 across the
    // width of 12 and stays 10 along the height of 40.
    EXPECT_EQ(GetRounded({0, 0, 12, 40}, 10),
        " M6,0 L6,0 C9,0 12,5 12,10 L12,30 C12,35 9,40 6,40 L6,40 C3,40 0,35 0,30 L0,10"
        " C0,5 3,0 6,0 Z");
    EXPECT_EQ(GetRounded({1, 2, 3, 4}, 0), " R1,2 3x4");
}

TEST_F(ShapeHelpersTest, EllipsesTouchTheirRect)
{
    PathP path;
    GetEllipsePath(&supplier, {0, 0, 20, 10}, &path);
    // The control points lie 0.5523 of a half axis from its middle: 10 + 5.523 = 15.523 across.
    EXPECT_EQ(static_cast<RecordedPath const*>(path.GetImpl())->text,
        " M10,0 C15.523,0 20,2.239 20,5 C20,7.761 15.523,10 10,10 C4.477,10 0,7.761 0,5"
        " C0,2.239 4.477,0 10,0 Z");
}

TEST_F(ShapeHelpersTest, BaselinesComeFromTheSizeOfTheFont)
{
    FontP const font(&supplier, L"Sans", nullptr, 10);
    EXPECT_EQ(GetFontBaseline(font, {0, 0, 100, 20}), 14);
    EXPECT_EQ(GetFontBaseline(font, {0, 0.4f, 100, 21}), 15);

    platform::TestDesk const desk;
    utility::StartupShutdownGdiPlus const gdiplus;
    ui::TestNodeManager const manager;
    // The setting alone moves the baseline of the same font and rect from 14 to 13.
    manager.GetCustomSettingsManager()->SetCustomSetting(
        ui::LEGACY_FONT_DEPENDENT_BASELINE_CALCULATION, true);
    EXPECT_EQ(GetFontBaseline(font, {0, 0, 100, 20}), 13);
}

TEST_F(ShapeHelpersTest, StrokedRectsAreSharpAndLeaveThePolicy)
{
    StrokeRect(&drawbot, {1, 2, 3, 4}, ColorRGBA(1, 0, 0, 1), 1);
    EXPECT_THAT(PopLines(), ElementsAre("stroke #FF0000FF w1 sharp R1,2 3x4"));
    EXPECT_EQ(surface.GetAntiAliasPolicy(), kAntiAliasNormal);
}

TEST_F(ShapeHelpersTest, LabelsStandOnABackgroundOfTheirSize)
{
    ui::Theme::Get().SetFontSize(0, 10); // letters are 5 wide
    // Ten letters are 50 wide, so the text starts at (202 - 50) / 2 = 76, and its background
    // begins 4 further out, at 72.
    DrawTextWithRoundedRect(drawbot, {0, 0, 202, 42}, L"0123456789", 1, true);
    EXPECT_THAT(PopLines(),
        ElementsAre(testing::HasSubstr(" M72,12 "),
            testing::HasSubstr("\"0123456789\" 76,16 156x11 left")));

    // Too long: the lines fill the width that there is.
    DrawTextWithRoundedRect(drawbot, {0, 0, 84, 100}, L"0123456789", 0, true);
    // The text gets 84 - 44 = 40, so its 50 units need two lines. At a width of 44 nothing is left
    // for it, and not even the background is drawn.
    EXPECT_THAT(PopLines(), ElementsAre(testing::_, testing::HasSubstr(" 22,40 40x21 center")));

    DrawTextWithRoundedRect(drawbot, {0, 0, 44, 100}, L"0123456789", 0, true);
    EXPECT_THAT(PopLines(), ElementsAre());

    // 40,000 wide, which 16 bits could not hold
    DrawTextWithRoundedRect(drawbot, {0, 0, 50000, 42}, UTF16String(8000, L'x'), 0, true);
    EXPECT_THAT(
        PopLines(), ElementsAre(testing::HasSubstr(" M4996,"), testing::HasSubstr("\" 5000,")));
}

TEST_F(ShapeHelpersTest, AGroupFrameLeavesItsLabelOut)
{
    boost::intrusive_ptr<ui::Theme> const theme(&ui::Theme::Get());
    EXPECT_TRUE(controls::DrawOutlineBoxFrame(
        {0, 0, 100, 50}, 1, 2, 3, 4, {10, -5, 30, 10}, 0, &drawbot, theme));
    // The outer clip rect is the box and the label together, {0, -5, 100, 55}, grown by 10 on all
    // sides. Under the even-odd rule the label's rect inside it becomes a hole, which the strokes
    // cannot enter.
    EXPECT_THAT(PopLines(),
        ElementsAre("clip even-odd R-10,-15 120x75 R10,-5 30x10",
            testing::HasSubstr(" w1 R1.5,3.5 95x42"), testing::HasSubstr(" w1 R2.5,2.5 93x42")));
    EXPECT_EQ(surface.depth, 0);
}

} // namespace
} // namespace zylui
