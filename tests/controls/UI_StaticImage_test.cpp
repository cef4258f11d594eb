/*
 * Checks a control that shows one picture and can be pressed. Clicks go to a control in a window,
 * while the drawing test paints a control without a window and compares the recorded commands.
 */
#include "zylui/controls/UI_StaticImage.h"

#include "support/ControlTest.h"
#include "support/PainterTest.h"

namespace zylui::controls {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

class UI_StaticImageTest : public ControlTest { };

class UI_StaticImageDrawTest : public PainterTest { };

} // namespace

TEST_F(UI_StaticImageTest, ListenersHearAPressOfAnyButton)
{
    auto const image = Show(new UI_StaticImage, {10, 10, 20, 20});
    image->NotifyWhenChanged(OnMessage("pressed"));
    Click(*image);
    desk.Click(OnScreen(*image, {5, 5}), 1, VK_RBUTTON);
    EXPECT_THAT(PopHeard(), ElementsAre("pressed", "pressed"));
    image->SetDisabled(true);
    Click(*image);
    EXPECT_THAT(PopHeard(), IsEmpty());
}

TEST_F(UI_StaticImageDrawTest, ThePictureStandsUnscaledAtTheOrigin)
{
    drawbot::RecordedImage const star("star", 20, 10);
    UI_StaticImage image;
    // The control lives on the stack, so reference counting must not delete it.
    image.SetNeverDelete();
    image.UI_SetLocalRectF({5, 5, 100, 100});
    image.UI_Draw(&drawbot);
    EXPECT_EQ(PopDrawing(), "");
    EXPECT_EQ(image.GetImageRect(), RectT<Long32>());

    // The callback holds a reference to the picture, which is declared before the control and so
    // outlives it.
    image.SetImageSupplyFunction(
        Callback([&](UI_PictureSupplyMessage* message) { message->SetImage(&star); }));
    image.SetAlpha(0.5f);
    image.UI_Draw(&drawbot);
    EXPECT_EQ(PopDrawing(), "image star 0,0 20x10 opacity 0.5");
    EXPECT_EQ(image.GetImageRect(), RectT<Long32>(0, 0, 20, 10));

    // The disabled opacity multiplies the alpha set above: 0.5 * 0.5 = 0.25.
    image.SetCustomThemeColor(ui::kColorDisabledOpacity, {0, 0.5f});
    image.SetDisabled(true);
    image.UI_Draw(&drawbot);
    EXPECT_EQ(PopDrawing(), "image star 0,0 20x10 opacity 0.25");
}

} // namespace zylui::controls
