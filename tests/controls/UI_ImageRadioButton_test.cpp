/*
 * Checks a radio button that shows a picture, either alone, like a push button, or in a well
 * beside its label. The window tests cover fitting and hits; the recorded drawings cover the
 * value, the down state and where the picture stands.
 */
#include "zylui/controls/UI_ImageRadioButton.h"

#include "support/ControlTest.h"
#include "support/PainterTest.h"
#include "zylui/controls/DrawImageRadioParams.h"

namespace zylui::controls {

using ::testing::HasSubstr;

namespace {

class UI_ImageRadioButtonTest : public ControlTest { };

class UI_ImageRadioButtonDrawTest : public PainterTest { };

} // namespace

TEST_F(UI_ImageRadioButtonTest, ItFitsItsPictureAndCanBeHitAllOver)
{
    auto const button = Show(new UI_ImageRadioButton, {5, 5, 100, 100});
    button->SetText(L"Star");
    // With no picture there is nothing to fit to, so the rectangle stays as it was given.
    EXPECT_EQ(button->UI_GetLocalRectF(true), RectT<float>(5, 5, 100, 100));
    EXPECT_EQ(button->GetImageRect(), RectT<Long32>());
    EXPECT_TRUE(button->UI_HitTest({99, 50}));

    button->SetImageSupplyFunction(Supply(GetIcon())); // 18 x 18
    button->UI_SetLocalRectF({5, 5, 90, 90});
    // Fitted, the button is 4 larger than its picture each way: 18 + 4 = 22.
    EXPECT_EQ(button->UI_GetLocalRectF(true), RectT<float>(5, 5, 22, 22));
    button->SetFitImageSize(false);
    button->UI_SetLocalRectF({5, 5, 90, 90});
    EXPECT_EQ(button->UI_GetLocalRectF(true), RectT<float>(5, 5, 90, 90));
}

TEST_F(UI_ImageRadioButtonDrawTest, LikeAButtonItStaysDownWhileOn)
{
    drawbot::RecordedImage const star("star", 16, 12);
    UI_ImageRadioButton button;
    // The button lives on the stack, so counted pointers to it must not delete it.
    button.SetNeverDelete();
    button.UI_SetLocalRectF({0, 0, 40, 20});
    button.SetImageSupplyFunction(
        Callback([&](UI_PictureSupplyMessage* message) { message->SetImage(&star); }));
    button.SetFitImageSize(false);
    button.SetDrawsLikeAButton(true);

    button.UI_Draw(&drawbot);
    std::string const off = PopDrawing();
    // The picture stands in the middle: (40 - 16) / 2 = 12 and (20 - 12) / 2 = 4.
    EXPECT_THAT(off, HasSubstr("image star 12,4 16x12 opacity 1"));
    button.SetValue(kRadioOn);
    button.UI_Draw(&drawbot);
    std::string const on = PopDrawing();
    // Off but held down must look exactly like on.
    button.SetValue(kRadioOff);
    button.SetDownState(true);
    button.UI_Draw(&drawbot);
    EXPECT_EQ(on, PopDrawing());
    EXPECT_NE(on, off);
}

TEST_F(UI_ImageRadioButtonDrawTest, ThePictureStandsInAWellBesideTheLabel)
{
    drawbot::RecordedImage const well("well", 18, 18), star("star", 10, 10), large("large", 30, 30);
    DrawImageRadioParams params;
    params.SetTheme(theme);
    params.SetRectF({0, 0, 100, 20});
    params.SetString(L"Star");
    params.SetFontSize(10);
    params.SetWellImage(&well);
    params.SetCheckImage(&star);
    // A picture of 10 is centred in the well of 18, at 4. One of 30 starts at the well's corner,
    // not at -6, and keeps its size. The label starts at 21 in each case, whatever the picture. An
    // unknown value shows its picture even though the radio is off.
    struct {
        RadioValue value;
        bool unknown;
        drawbot::ImageInterface const* picture;
        char const* drawing;
    } const cases[] = {
        {kRadioOff, false, &star, "image well 0,0 18x18 opacity 1 | text 49 \"Star\" 21,13 left"},
        {kRadioOn, false, &star,
            "image well 0,0 18x18 opacity 1 | image star 4,4 10x10 opacity 1"
            " | text 49 \"Star\" 21,13 left"},
        {kRadioOff, true, &large,
            "image well 0,0 18x18 opacity 1 | image large 0,0 30x30 opacity 1"
            " | text 49 \"Star\" 21,13 left"},
    };
    for (auto const& c : cases) {
        params.SetRadioValue(c.value);
        params.SetValueUnknown(c.unknown);
        params.SetCheckImage(c.picture);
        UI_ImageRadioButton::Draw(params, &drawbot);
        EXPECT_EQ(PopDrawing(), c.drawing);
    }
}

} // namespace zylui::controls
