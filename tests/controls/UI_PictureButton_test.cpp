/*
 * Checks a button that shows a picture supplied by its owner through a callback. The window tests
 * cover the keyboard, the modifier keys passed to the callback, and the room the picture takes;
 * the drawing tests record frame, place, scale and opacity. The button asks its owner again as it
 * needs the picture, so the tests change the answer between calls.
 */
#include "zylui/controls/UI_PictureButton.h"

#include "support/ControlTest.h"
#include "support/PainterTest.h"
#include "zylui/controls/DrawPictureButtonParameters.h"
#include "zylui/ui/CustomSettings.h"
#include "zylui/ui/CustomSettingsManager.h"

namespace zylui::controls {

using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::IsEmpty;

namespace {

class UI_PictureButtonTest : public ControlTest {
protected:
    boost::intrusive_ptr<UI_PictureButton> button = Show(new UI_PictureButton, {10, 10, 24, 24});
};

// A button of 40 x 20 on a recording surface. The star is declared before the button, because the
// supply callback hands out its address and it must outlive the button.
class UI_PictureButtonDrawTest : public PainterTest {
protected:
    UI_PictureButtonDrawTest()
    {
        button.SetNeverDelete();
        button.UI_SetLocalRectF({0, 0, 40, 20});
        button.SetImageSupplyFunction(
            Callback([this](UI_PictureSupplyMessage* message) { message->SetImage(&star); }));
    }

    std::string Paint()
    {
        button.UI_Draw(&drawbot);
        return PopDrawing();
    }

    drawbot::RecordedImage star{"star", 16, 12};
    UI_PictureButton button;
};

} // namespace

TEST_F(UI_PictureButtonTest, EnterPressesItUnlessThatIsSwitchedOff)
{
    // Enter works only if both the button and the program's setting allow it.
    struct {
        bool supported, setting;
        std::size_t presses;
    } const cases[] = {{true, true, 1}, {false, true, 0}, {true, false, 0}};
    button->SetWantsKeyboardFocus(true);
    button->UI_GainKeyboardFocus(ui::kFocusRestored);
    button->NotifyWhenChanged(OnMessage("changed"));
    for (auto const& c : cases) {
        button->SetSupportLegacyWindowsKeyboardActivation(c.supported);
        manager.GetCustomSettingsManager()->SetCustomSetting(
            ui::WINDOWS_LEGACY_ACTIVATION_FROM_PICTUREBUTTON_ON_RETURN_OR_ENTER, c.setting);
        // Holding the key, even with repeats, presses nothing; the single press comes on release.
        desk.Hold(VK_RETURN);
        desk.Hold(VK_RETURN); // repeats
        EXPECT_THAT(PopHeard(), IsEmpty());
        desk.Release(VK_RETURN);
        EXPECT_EQ(PopHeard().size(), c.presses);
    }
}

TEST_F(UI_PictureButtonTest, TheOwnerIsToldWhichModifierKeysThePictureIsFor)
{
    int keys = 0;
    button->SetImageSupplyFunction(Callback(
        [&](UI_PictureSupplyMessage* message) { keys = message->GetModKeys().GetValue(); }));
    std::vector<int> asked;
    auto const ask = [&] {
        // Asking for the picture's rectangle makes the button call its supply function, which
        // notes the keys.
        button->GetImageRect();
        asked.push_back(keys);
    };

    button->UI_SetToolTip(L"Host", 0);
    // Although Shift is released again before the question, the owner is asked for the Shift
    // picture, since there is no other.
    button->InsertModifiedPicture(Flags<unsigned char>(ui::kModKeyShift));
    desk.Hold(VK_SHIFT);
    desk.Release(VK_SHIFT);
    ask(); // the only picture serves all keys
    // With a second picture for no keys, the keys held decide: Shift while it is down, 0
    // afterwards.
    button->InsertModifiedPicture(Flags<unsigned char>());
    desk.Hold(VK_SHIFT);
    ask();
    desk.Release(VK_SHIFT);
    ask();

    EXPECT_THAT(asked, ElementsAre(ui::kModKeyShift, ui::kModKeyShift, 0));
    // Changing pictures by key must not replace the tip that the owner set.
    EXPECT_EQ(button->UI_GetToolTip(), L"Host");
}

TEST_F(UI_PictureButtonTest, APictureThatTheOwnerGivesNoMoreIsGone)
{
    drawbot::ImageInterface const* image = GetIcon(); // 18 x 18
    button->SetImageSupplyFunction(Callback([&](UI_PictureSupplyMessage* message) {
        if (image)
            message->SetImage(image);
    }));
    button->SetImageBorder({2.7f, 3.2f});
    // The border is added once each way and the sum cut to whole pixels: 18 + 2.7 gives 20 and 18
    // + 3.2 gives 21.
    EXPECT_EQ(button->GetImageRect(), RectT<Long32>(0, 0, 20, 21));
    // The callback now leaves the message without an image. The button must report an empty
    // rectangle, not the last picture's.
    image = nullptr;
    EXPECT_EQ(button->GetImageRect(), RectT<Long32>());
}

TEST_F(UI_PictureButtonDrawTest, TheFrameShowsWhenTheStateAsksForIt)
{
    // Being down brings the frame, even when disabled; being disabled alone does not. The modes
    // override this either way, and each is switched off again after its case.
    struct {
        bool down, disabled;
        void (UI_Button::*setMode)(bool);
        bool frame;
    } const cases[] = {
        {false, false, nullptr, false},
        {false, true, nullptr, false},
        {true, false, nullptr, true},
        {true, true, nullptr, true},
        {true, false, &UI_Button::SetDisplayBorderNever, false},
        {false, false, &UI_Button::SetDisplayBorderAlways, true},
        {true, false, &UI_Button::SetDisplayContainerNever, false},
    };
    button.SetDownOffset({1, 1});
    for (auto const& c : cases) {
        SCOPED_TRACE(&c - cases);
        button.SetDownState(c.down);
        button.SetDisabled(c.disabled);
        if (c.setMode)
            (button.*c.setMode)(true);
        std::string const drawing = Paint();
        EXPECT_EQ(drawing.find("stroke") != std::string::npos, c.frame);
        // The picture is centred at 12,4 and moves by the down offset to 13,5, with or without a
        // frame.
        EXPECT_THAT(drawing, HasSubstr(c.down ? "image star 13,5 16x12" : "image star 12,4 16x12"));
        if (c.setMode)
            (button.*c.setMode)(false);
    }
}

TEST_F(UI_PictureButtonDrawTest, ThePictureIsScaledAroundTheMiddleAndFaded)
{
    // Scaled to 32 x 6, the picture stays in the middle: (40 - 32) / 2 = 4 and (20 - 6) / 2 = 7.
    button.SetScale({2, 0.5f});
    button.SetAlpha(0.5f);
    EXPECT_EQ(Paint(), "image star 4,7 32x6 opacity 0.5");
    // A negative scale mirrors: drawing starts at 28 with a width of -16, and so covers 12 to 28
    // as before.
    button.SetScale({-1, 1});
    EXPECT_EQ(Paint(), "image star 28,4 -16x12 opacity 0.5");
    // 16 * 0.005 is less than a tenth of a pixel, and nothing is drawn at all.
    button.SetScale({0.005f, 1});
    EXPECT_EQ(Paint(), "");

    button.SetScale({1, 1});
    // The opacity of disabled controls multiplies the button's own: 0.5 * 0.5 = 0.25.
    theme->SetColor(ui::kColorDisabledOpacity, {0, 0, 0, 0.5f});
    DrawPictureButtonParameters params(&button);
    params.SetTheme(theme);
    params.SetControlState(Flags<ULong32>(kControlStateDisabled));
    params.SetDrawContainer(false);
    UI_PictureButton::Draw(params, &drawbot);
    EXPECT_EQ(PopDrawing(), "image star 12,4 16x12 opacity 0.25");
}

// Such as on a button of a host's own
TEST_F(UI_PictureButtonDrawTest, AnyButtonMayShowAPicture)
{
    DrawPictureButtonParameters params(&button);
    params.SetTheme(theme);
    params.SetAlpha(0.5f);
    UI_PictureButton::Draw(params, &drawbot);
    std::string const drawing = PopDrawing();
    // The same picture as a face that a plain button draws. At the second drawing both the
    // parameters and the face hold an opacity of 0.5, yet the result must equal the first. The
    // face is passed by address and has to live until then.
    DrawButtonPicture face({1, 1}, &star);
    face.SetAlpha(0.5f);
    params.SetDrawButtonFace(&face);
    UI_Button::Draw(params, &drawbot);
    EXPECT_EQ(PopDrawing(), drawing);
}

} // namespace zylui::controls
