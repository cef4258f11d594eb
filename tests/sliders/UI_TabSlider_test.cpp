/*
 * Drags and clicks the thumb of a tab strip and reads pixels of its track, to pin down the value
 * range, the messages and the picture.
 */
#include "zylui/sliders/UI_TabSlider.h"

#include "support/SliderTest.h"
#include "zylui/themes/Theme.h"

namespace zylui::controls {

using ::testing::ElementsAre;

TEST_F(SliderTest, AStripOfTabsHasAThumbOnItsWholeLengthAndAFlatTrack)
{
    auto const strip = Show(new UI_TabSlider, {10, 10, 200, 6});
    strip->SetExtent({0, 400});
    strip->SetValue({0, 200});
    Listen(*strip);
    EXPECT_EQ(strip->GetSlideableRect(), RectT<float>(0, 0, 200, 6));

    HoldAt(*strip, {50, 3});
    MoveTo(*strip, {100, 3});
    desk.Release(VK_LBUTTON);
    // An extent of 400 over 200 pixels makes each pixel worth 2, so the drag by 50 pixels moves
    // the range by 100.
    EXPECT_THAT(PopHeard(),
        ElementsAre("begin 0-200", "continue 100-300", "finish 100-300", "changed 100-300"));

    Click(*strip, {190, 3});
    EXPECT_EQ(strip->GetValue(), std::make_pair(200.f, 400.f));

    for (bool const disabled : {false, true}) {
        strip->SetDisabled(disabled);
        auto const picture = desk.GetScreenshot(window.GetPlatformWindow());
        // The value is 200 to 400 by now, so the thumb has the right half and column 10 is bare
        // track from its top row to its bottom one.
        for (int const y : {10, 12, 15})
            EXPECT_EQ(picture.At(10, y), ui::ToPixel(ui::GetColor(ui::kColorTabSlider)))
                << y << disabled;
    }
}

} // namespace zylui::controls
