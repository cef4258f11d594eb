#include "support/RecordingSurface.h"
#include "zylui/drawbot/DeviceGeometry.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/themes/Theme.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace zylui::utils {
namespace {

using namespace drawbot;
using testing::ElementsAre;

constexpr ColorRGBA kRed(1, 0, 0, 1);
constexpr ColorRGBA kBlue(0, 0, 1, 1);

class DrawingUtilsTest : public testing::Test {
protected:
    std::vector<std::string> PopLines() { return std::exchange(surface.lines, {}); }

    RecordingSupplier supplier;
    RecordingSurface surface{&supplier};
    Drawbot drawbot{&supplier, &surface};
};

TEST_F(DrawingUtilsTest, ACornerIsRoundWhereBothItsEdgesAre)
{
    DrawRoundedFill(&drawbot, {0, 0, 20, 10}, kRed, 2, {true, true, false, false});
    DrawRoundedFill(&drawbot, {0, 0, 20, 10}, kRed, 0, kAllEdges);
    DrawOutline(&drawbot, {0, 0, 20, 10}, kRed, 2, kAllEdges, 2);
    EXPECT_THAT(PopLines(),
        ElementsAre("fill #FF0000FF M0,10 L0,2 A2,2 r2 180+90 L20,0 L20,10 L0,10 Z",
            "fill #FF0000FF M0,0 L20,0 L20,10 L0,10 Z",
            "stroke #FF0000FF w2 M1,7 L1,3 A3,3 r2 180+90 L17,1 A17,3 r2 270+90"
            " L19,7 A17,7 r2 0+90 L3,9 A3,7 r2 90+90 Z"));
}

TEST_F(DrawingUtilsTest, ARectIsPaintedAsOneThickLine)
{
    DrawLineRect(&drawbot, {0, 10, 20, 4}, kRed);
    EXPECT_THAT(PopLines(), ElementsAre("stroke #FF0000FF w4 M0,12 L20,12"));
}

TEST_F(DrawingUtilsTest, GradientsRunByTheirAngle)
{
    struct {
        int angle;
        char const* line;
    } const cases[] = {{0, "0,0 to 20,0"}, {180, "20,0 to 0,0"}, {90, "0,10 to 0,0"},
        {-90, "0,0 to 0,10"}, {270, "0,0 to 0,10"}};
    for (auto const& c : cases) {
        SCOPED_TRACE(c.angle);
        DrawGradient(&drawbot, {0, 0, 20, 10}, kRed, kBlue, 0.25f, c.angle);
        EXPECT_THAT(PopLines(),
            ElementsAre(std::string("shade ") + c.line
                + " 0:#FF0000FF 0.25:#800080FF 1:#0000FFFF M0,0 L20,0 L20,10 L0,10 Z"));
    }
    DrawGradient(&drawbot, {0, 0, 0, 10}, kRed, kBlue, 0.5f, 90);
    EXPECT_THAT(PopLines(), ElementsAre());
}

TEST_F(DrawingUtilsTest, WithoutGradientsTheBrightnessOfTheThemeMixesOneColour)
{
    supplier.SetShadersEnabled(false);
    ui::Theme::Get().SetBrightness(0.2f);
    DrawGradient(&drawbot, {0, 0, 0, 10}, kRed, kBlue, 0.5f, 90);
    EXPECT_THAT(PopLines(), ElementsAre("fill #CC0033FF M0,0 L0,0 L0,10 L0,10 Z"));
}

TEST_F(DrawingUtilsTest, TextsStandInTheirRectWithShadowAndMnemonic)
{
    RectT<float> const rect(0, 0, 100, 20);
    DrawTextWithShadow(&drawbot, L"Sans", kRed, kBlue, L"Save", rect, 10, 1, kTextCenter,
        kTruncateNone, /*allowMnemonics=*/true, /*displayMnemonics=*/true, 2, nullptr);
    EXPECT_THAT(PopLines(),
        ElementsAre("stroke #0000FFFF w1 sharp M50,17 L55,17 Z",
            "text #0000FFFF \"Save\" 50,15 center", "stroke #FF0000FF w1 sharp M50,16 L55,16 Z",
            "text #FF0000FF \"Save\" 50,14 center"));

    DrawString(&drawbot, L"Sans", kRed, L"Save", rect, 10, kTextRight, kTruncateNone,
        /*displayMnemonics=*/false, /*allowMnemonics=*/true, 2, nullptr);
    DrawString(&drawbot, L"Sans", kRed, L"Save", rect, 0, kTextLeft, kTruncateNone, true, true, 2,
        nullptr);
    DrawString(&drawbot, L"Sans", kRed, nullptr, rect, 10, kTextLeft, kTruncateNone, true, true, 2,
        nullptr);
    EXPECT_THAT(PopLines(), ElementsAre("text #FF0000FF \"Save\" 100,14 right"));
}

// Where the corners of the arrow or the bar come to lie
std::vector<std::string> GetCorners(
    SurfaceInterface const& surface, std::vector<PointT<float>> points)
{
    MatrixT<float> matrix(false);
    surface.GetTransform(&matrix);
    std::vector<std::string> result;
    for (PointT<float> const& point : points)
        result.push_back(Line::Of(MapPoint(matrix, point)));
    return result;
}

TEST_F(DrawingUtilsTest, ArrowsPointWhereTheyAreTold)
{
    struct {
        bool vertical, flipped;
        char const* tip;
    } const cases[] = {{true, false, "105,7.3"}, {true, true, "105,2.7"}, {false, false, "107.3,5"},
        {false, true, "102.7,5"}};
    boost::intrusive_ptr<ui::Theme> const theme(&ui::Theme::Get());
    for (auto const& c : cases) {
        ScSaveSurfaceState const saved(&surface);
        DrawArrowGlyph(false, c.vertical, c.flipped, {100, 0, 10, 10}, &drawbot, theme);
        EXPECT_THAT(GetCorners(surface, {{0.5f, 0.73f}}), ElementsAre(c.tip));
    }
    EXPECT_EQ(PopLines().size(), 8u);
    DrawArrowGlyph(false, true, false, {0, 0, 0, 10}, &drawbot, theme);
    EXPECT_THAT(PopLines(), ElementsAre());
}

} // namespace
} // namespace zylui::utils
