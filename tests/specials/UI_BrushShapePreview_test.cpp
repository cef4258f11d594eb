/*
 * Measures the three tips that a brush preview paints, by scanning a screenshot for pixels that
 * differ from the background, and checks the scale it reports. The fixture shows one preview,
 * which the tests change through its setters. The scale is told from a paint, so a test has to
 * invalidate the preview and run the desk before it looks at what was heard.
 */
#include "zylui/specials/UI_BrushShapePreview.h"

#include "support/ControlTest.h"

namespace zylui::controls {

using ::testing::ElementsAre;

class BrushShapePreviewTest : public ControlTest {
protected:
    using ScaleChangedFunction = UI_BrushShapePreview::ScaleChangedFunction;

    void OnScale(boost::function<void(double)> const& function)
    {
        preview->SetScaleChangedNotifyFunction(Callback(function));
    }

    // The widths and heights of the three tips, in pixels
    std::vector<std::string> GetTips(float scale)
    {
        auto const shot = desk.GetScreenshot(window.GetPlatformWindow());
        // The preview is 90 wide and starts at 10, 10, so each third is 30 by 40 units before
        // scaling.
        RectT<float> third(10 * scale, 10 * scale, 30 * scale, 40 * scale);
        std::vector<std::string> tips;
        for (int i = 0; i < 3; ++i) {
            // Stays 2 units away from the edges and rounds inward, so that nothing from a
            // neighbouring third counts as ink.
            auto const inside = RectToWholePixels(
                InsetRect(third, 2 * scale), zylcore::geom::PixelRounding::kInward);
            RectT<Long32> ink;
            for (Long32 x = inside.Left(); x < inside.Right(); ++x) {
                for (Long32 y = inside.Top(); y < inside.Bottom(); ++y) {
                    if (shot.At(x, y) != ui::ToPixel(ui::GetColor(ui::kColorBrushBackground)))
                        ink.Union({x, y, 1, 1});
                }
            }
            // The rectangle stays empty when no pixel differs, which gives "0x0".
            tips.push_back(std::to_string(ink.Width()) + "x" + std::to_string(ink.Height()));
            third.Offset(third.Width(), 0);
        }
        return tips;
    }

    boost::intrusive_ptr<UI_BrushShapePreview> preview =
        Show(new UI_BrushShapePreview(0, 50, 20, /*angleVariation=*/90, /*roundnessVariation=*/25,
                 /*diameterVariation=*/4, /*showVariation=*/true),
            {10, 10, 90, 40});
};

TEST_F(BrushShapePreviewTest, ShowsTheTipBetweenItsVariations)
{
    // The left tip has a diameter of 20 - 4 = 16 and a roundness of 50 - 25 = 25 percent; turned
    // by 90 degrees that is 4x16. The right one has 24 and 75 percent, hence 18x24.
    EXPECT_THAT(GetTips(1), ElementsAre("4x16", "20x10", "18x24"));
    SetScale(*preview, 2);
    EXPECT_THAT(GetTips(2), ElementsAre("8x32", "40x20", "36x48"));

    preview->SetDiameterVariation(30); // the smaller one would have less than nothing
    EXPECT_EQ(GetTips(2).front(), "0x0");
    preview->SetDiameterVariation(4);

    preview->SetShowVariation(false);
    preview->SetRoundness(150);
    // A roundness of 150 counts as 100, so the middle tip is a circle of 20 units or 40 pixels.
    EXPECT_THAT(GetTips(2), ElementsAre("0x0", "40x40", "0x0"));
}

TEST_F(BrushShapePreviewTest, HalvesWhatDoesNotFit)
{
    // The larger tip decides: 20 with -4 makes 24 and fits, 20 with -5 makes 25 and is halved. 100
    // goes by way of 50 and 25 to 12.5, hence 0.125. Where a tip has just 6 units of width or
    // height, the scale stays 1 instead of being halved on and on.
    struct {
        PointT<float> size;
        double diameter, variation, scale;
    } const cases[] = {
        {{90, 40}, 20, 0, 1},
        {{90, 40}, 20, -4, 1},
        {{90, 40}, 20, -5, 0.5},
        {{90, 40}, 30, 0, 0.5},
        {{90, 40}, 48, 0, 0.5},
        {{90, 40}, 100, 0, 0.125},
        {{90, 40}, 24e300, 0, std::ldexp(1, -997)},
        {{90, 40}, -5, 0, 1},
        {{18, 40}, 100, 0, 1},
        {{90, 6}, 100, 0, 1},
    };
    std::vector<double> scales;
    OnScale([&scales](double scale) { scales.push_back(scale); });
    for (auto const& each : cases) {
        preview->UI_SetLocalRectF({{10, 10}, each.size});
        preview->SetDiameter(each.diameter);
        preview->SetDiameterVariation(each.variation);
        preview->UI_InvalidateAll();
        desk.Run();
        // Each paint tells the scale once, even if it is the same as before. The exchange empties
        // the list for the next case.
        EXPECT_THAT(std::exchange(scales, {}), ElementsAre(each.scale));
        EXPECT_EQ(preview->GetScale(), each.scale);
    }
}

TEST_F(BrushShapePreviewTest, OwnersMayRemoveItFromAPaintOrNotListen)
{
    OnScale({});
    EXPECT_THAT(GetTips(1), ElementsAre("4x16", "20x10", "18x24"));

    OnScale([this](double) {
        // The parent and the test both let go while the preview is still painting.
        content->ChildRemove(preview);
        preview = nullptr;
    });
    preview->UI_InvalidateAll();
    desk.Run();
    EXPECT_EQ(preview, nullptr);
}

} // namespace zylui::controls
