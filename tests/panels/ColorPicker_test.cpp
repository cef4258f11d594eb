/*
 * Works the colour picker as people and hosts do, mostly through a real window with mouse and
 * keys. A colour can come from the square, the slider, the chip, the entries or the host, and the
 * picker's model ties them together: tests change one part and compare the others through
 * GetEntries and GetConstModel. Much of this concerns who wins when a host sets colours or removes
 * things while people are dragging or typing. The last tests run whole dialogs, whose steps are
 * queued before RunModal because it returns only after the dialog closes.
 */
#include "support/DialogTest.h"
#include "support/FindView.h"
#include "zylui/controls/UI_RadioGroup.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/drawbot/HSBColor.h"
#include "zylui/numbers/UI_HotTextNumber.h"
#include "zylui/panels/ColorPickerDialog.h"

#include <boost/make_shared.hpp>

namespace zylui::sharedui {

using controls::UI_HotTextNumber;
using controls::UI_TextEdit;
using drawbot::ColorRGBA;
using ::testing::ElementsAre;

namespace {

// Its bytes are FF8000, as 0.5 * 255 = 127.5 rounds up to 128. Its hue is 30, with saturation and
// brightness at 100.
constexpr ColorRGBA kOrange(1, 0.5f, 0, 1);

class ColorPickerTest : public ui::OpenDialogTest {
protected:
    using Picker = boost::intrusive_ptr<UI_ColorPickerControlsContainer>;

    // Counts colour changes in a member that runs on over several pickers of one test, so a test
    // that needs a fresh count sets it to 0. A listener that a test installs later joins this one
    // and does not replace it.
    Picker ShowPicker(ColorRGBA const& color, OrrivanColorPickerMode mode = kColorPickerHue,
        bool isHDR = false, bool isCompact = false)
    {
        Picker const picker =
            Show(new UI_ColorPickerControlsContainer(color, mode, 255, isHDR, isCompact),
                {0, 0, 390, 275});
        picker->InstallColorChangedFunction(Callback([this] { ++changes; }));
        return picker;
    }

    template <class Control = ui::UI_Node> static Control& Get(Picker const& picker, char const* id)
    {
        return *zylcore::utility::CheckedDynamicCast<Control>(
            picker->GetContentView()->UI_ChildGetFromID(id).get());
    }

    // What the entries say, and whether the others agree with the digits
    static std::string GetEntries(Picker const& picker)
    {
        std::string text;
        for (char const* const id : {"HotText_Hue", "HotText_Sat", "HotText_Bri", "HotText_Red",
                 "HotText_Green", "HotText_Blue"}) {
            // A compact panel has no entries for hue, saturation and brightness. They are skipped,
            // so its text starts with red.
            if (auto* const node = picker->GetContentView()->UI_ChildGetFromID(id).get()) {
                // The entries are number controls in the full panel and plain text fields in the
                // compact one.
                auto* const number = dynamic_cast<UI_HotTextNumber*>(node);
                text += number ? std::to_string(std::lround(number->GetValue()))
                               : GetText(dynamic_cast<UI_TextEdit&>(*node));
                text += ' ';
            }
        }
        return text + GetText(Get<UI_TextEdit>(picker, "Hex"));
    }
    static std::string GetText(UI_TextEdit const& entry)
    {
        // Narrows character by character, which is enough for digits and the letters of a hex
        // colour.
        UTF16String const text = entry.GetValue();
        return {text.begin(), text.end()};
    }

    // A point of the gradient, in steps from 0 to 255
    static PointT<float> At(ColorPickerGradientView const& view, float x, float y)
    {
        // The view has a border around the gradient, so step 0 does not lie at its edge.
        return {x + view.GetBorder(), y + view.GetBorder()};
    }

    int changes = 0;
};

} // namespace

TEST_F(ColorPickerTest, TheGradientsHoldTheColoursOfTheirPlaces)
{
    struct Pixels {
        std::vector<int> bytes;
        long width = 0;
    } filled;
    // Lets the test see the pixels: the view passes its filled buffer to this function when it
    // paints, and a copy is kept for the comparison after the paint.
    ColorPickerGradientView::ColorManageFunction const keep(
        new ColorPickerGradientView::ColorManageFunction::element_type(
            [&](void* pixels, drawbot::PixelLayout layout, long width, long height, long rowBytes) {
                EXPECT_EQ(layout, drawbot::kPixelBGRA);
                auto const* const first = static_cast<unsigned char const*>(pixels);
                filled = {{first, first + rowBytes * height}, width};
            }));
    // In bytes this is 51, 128 and 178, the fixed numbers in the cases for red, green and blue
    // below.
    constexpr ColorRGBA kColor(0.2f, 0.5f, 0.7f, 1);
    // There are 256 places but 255 steps between them, so the first and the last place hold the
    // exact ends of the range.
    double const colorStep = 1 / 255.f;
    double const hueStep = 360 / 255.f;
    double hue;
    double saturation;
    double brightness;
    drawbot::RGBtoHSB(kColor, hue, saturation, brightness, false);
    auto const fromBytes = [](int red, int green, int blue) {
        // The buffer is in the order blue, green, red, alpha.
        return std::array<int, 4>{blue, green, red, 255};
    };
    auto const fromHSB = [&](double h, double s, double b) {
        ColorRGBA const color = drawbot::HSBtoRGB(h, s, b, 1);
        return fromBytes(drawbot::ChannelToByte(color.GetRed()),
            drawbot::ChannelToByte(color.GetGreen()), drawbot::ChannelToByte(color.GetBlue()));
    };

    // The slider varies the channel that the mode names, and the square varies the two others,
    // with the larger value at the right and at the top. For hue, the slider shows pure colours
    // from 360 at the top to 0 at the bottom.
    struct {
        OrrivanColorPickerMode mode;
        std::function<std::array<int, 4>(int row, int column)> square, slider;
    } const cases[] = {
        {kColorPickerHue,
            [&](int r, int c) { return fromHSB(hue, c * colorStep, 1 - r * colorStep); },
            [&](int r, int) { return fromHSB(360 - r * hueStep, 1, 1); }},
        {kColorPickerSaturation,
            [&](int r, int c) { return fromHSB(c * hueStep, saturation, 1 - r * colorStep); },
            [&](int r, int) { return fromHSB(hue, 1 - r * colorStep, brightness); }},
        {kColorPickerBrightness,
            [&](int r, int c) { return fromHSB(c * hueStep, 1 - r * colorStep, brightness); },
            [&](int r, int) { return fromHSB(hue, saturation, 1 - r * colorStep); }},
        {kColorPickerRed, [&](int r, int c) { return fromBytes(51, 255 - r, c); },
            [&](int r, int) { return fromBytes(255 - r, 128, 178); }},
        {kColorPickerGreen, [&](int r, int c) { return fromBytes(255 - r, 128, c); },
            [&](int r, int) { return fromBytes(51, 255 - r, 178); }},
        {kColorPickerBlue, [&](int r, int c) { return fromBytes(c, 255 - r, 178); },
            [&](int r, int) { return fromBytes(51, 128, 255 - r); }},
    };
    auto const picker = ShowPicker(kColor);
    for (auto const& c : cases) {
        ColorPickerModel model = picker->GetConstModel();
        model.SetMode(c.mode);
        picker->ModelUpdate(&model);
        for (bool const isSquare : {true, false}) {
            SCOPED_TRACE(std::to_string(c.mode) + (isSquare ? " square" : " slider"));
            auto& view =
                Get<ColorPickerGradientView>(picker, isSquare ? "SquareView" : "SliderView");
            view.InstallColorManageFunction(keep);
            desk.Run();
            // Taken out again, so that the next paint of this view cannot overwrite the pixels of
            // the other one.
            view.InstallColorManageFunction(nullptr);
            ASSERT_GT(filled.width, 0);
            auto const& expected = isSquare ? c.square : c.slider;
            // Wrong bytes are counted, so a faulty gradient gives one failure and not thousands.
            int wrong = 0;
            for (int pixel = 0; pixel < 256 * filled.width; ++pixel) {
                auto const color = expected(
                    pixel / static_cast<int>(filled.width), pixel % static_cast<int>(filled.width));
                // The index takes the rows as lying directly behind each other, with 4 bytes to a
                // pixel.
                for (std::size_t i = 0; i < 4; ++i)
                    wrong += color[i] != filled.bytes[static_cast<std::size_t>(pixel) * 4 + i];
            }
            EXPECT_EQ(wrong, 0);
        }
    }
}

TEST_F(ColorPickerTest, AllPartsSayTheSameColour)
{
    auto const picker = ShowPicker({0.25f, 1});
    EXPECT_EQ(GetEntries(picker), "0 0 25 64 64 64 404040");

    auto const& square = Get<ColorPickerSquareView>(picker, "SquareView");
    auto const& slider = Get<ColorPickerSliderView>(picker, "SliderView");
    // Place 51 of 255 is a saturation of 20 percent, and the top row is full brightness: green and
    // blue become 255 * 0.8 = 204.
    Click(square, At(square, 51, 0));
    EXPECT_EQ(GetEntries(picker), "0 20 100 255 204 204 FFCCCC");
    // The hue runs downwards, so row 170 is 360 - 170 * 360 / 255 = 120.
    Click(slider, At(slider, 5, 170));
    EXPECT_EQ(GetEntries(picker), "120 20 100 204 255 204 CCFFCC");
    Click(square, At(square, 0, 127.5f)); // a grey keeps its hue for the next click
    Click(square, At(square, 255, 0));
    EXPECT_EQ(GetEntries(picker), "120 100 100 0 255 0 00FF00");
    EXPECT_EQ(changes, 4);

    Click(Get<controls::UI_RadioGroup>(picker, "radio_group"), {5, 80}); // red
    EXPECT_EQ(picker->GetConstModel().GetMode(), kColorPickerRed);
    // Choosing a mode changes how the gradients are laid out but not the colour, so the listener
    // hears nothing.
    EXPECT_EQ(changes, 4);
    // In red mode the same place means blue 51 and green 255, while red stays 0. The hue is then
    // 120 + 60 * 51 / 255 = 132.
    Click(square, At(square, 51, 0));
    EXPECT_EQ(GetEntries(picker), "132 100 100 0 255 51 00FF33");

    auto& hex = Get<UI_TextEdit>(picker, "Hex");
    Click(hex);
    hex.SelectAll();
    // The z is not taken up, which leaves ff8. It is read as a number with zeros in front, so red
    // is 0, green 0x0F and blue 0xF8. Return then writes out the missing zeros.
    desk.Type(L"ffz8");
    EXPECT_EQ(GetEntries(picker), "236 100 97 0 15 248 ff8"); // FF8 is a blue for now
    desk.Press(VK_RETURN);
    EXPECT_EQ(GetEntries(picker), "236 100 97 0 15 248 000FF8");
}

TEST_F(ColorPickerTest, FramesTouchTheirColoursAtEachScale)
{
    for (float const scale : {1.f, 1.25f, 1.5f, 1.75f}) {
        auto const picker = ShowPicker(kOrange);
        picker->UI_SetLocalRectF({8, 8, 390, 275});
        SetScale(*picker, scale);
        auto const shown = desk.GetScreenshot(window.GetPlatformWindow());
        // The picker begins at 8, 8, so this pixel lies outside it.
        auto const background = shown.At(1, 1);
        auto const& square = Get(picker, "SquareView");
        POINT place = OnScreen(square, {20, 20});
        ScreenToClient(window.GetPlatformWindow(), &place);
        // Goes left from inside the square, through gradient and frame, to the first pixel of
        // background. If rounding had left a gap between the two, the walk would end there, and
        // the next pixel would be the frame.
        while (shown.At(place.x, place.y) != background)
            --place.x;
        EXPECT_EQ(shown.At(place.x - 1, place.y), background) << scale; // else that was a hole
        content->ChildRemove(picker);
    }
}

TEST_F(ColorPickerTest, TheMarkOfTheSliderMovesAsAWholeAtEachScale)
{
    for (float const scale : {1.f, 1.25f, 1.5f, 1.75f}) {
        auto const picker = ShowPicker(kOrange);
        picker->UI_SetLocalRectF({-250, 0, 390, 275}); // only the slider is in sight
        SetScale(*picker, scale);
        // The hue goes from 30 to 120, which moves the mark of the slider up.
        picker->SetColor({0, 1, 0, 1});
        EXPECT_TRUE(IsUpToDate()) << scale;
        content->ChildRemove(picker);
    }
}

TEST_F(ColorPickerTest, ScreenReadersCallTheEntriesByTheirLabels)
{
    for (bool const isCompact : {false, true}) {
        auto const picker = ShowPicker(kOrange, kColorPickerHue, false, isCompact);
        UTF16String name;
        EXPECT_TRUE(accessibility::FindNameForAccessibleObject(&Get(picker, "HotText_Red"), name));
        EXPECT_EQ(name, isCompact ? L"R" : L"R:");
        content->ChildRemove(picker);
    }
}

// A second click at the same place picks again after the colour was changed in another way.
TEST_F(ColorPickerTest, TheSamePlaceCanBePickedAgain)
{
    auto const picker = ShowPicker(kOrange);
    auto const& square = Get<ColorPickerSquareView>(picker, "SquareView");
    auto const& chip = Get<ColorPickerChipView>(picker, "ChipView");
    for (int i = 0; i < 2; ++i) {
        Click(square, At(square, 255, 255));
        EXPECT_EQ(GetText(Get<UI_TextEdit>(picker, "Hex")), "000000");
        // This part of the chip brings back the colour that the picker began with, and the next
        // round clicks the square at exactly the same point as before.
        Click(chip, {20, 60});
        EXPECT_EQ(GetText(Get<UI_TextEdit>(picker, "Hex")), "FF8000");
    }
}

// A host may hand over a model that the panel has taken already.
TEST_F(ColorPickerTest, TheSameModelChangesNothingTheSecondTime)
{
    auto const picker = ShowPicker(kOrange);
    auto const& square = Get<ColorPickerSquareView>(picker, "SquareView");
    Click(square, At(square, 51, 0));
    ColorPickerModel model = picker->GetConstModel();
    model.SetMode(kColorPickerRed);
    // Forgets the click above. The first update then changes the mode alone and the second changes
    // nothing, and neither is a new colour.
    changes = 0;
    picker->ModelUpdate(&model);
    picker->ModelUpdate(&model);
    EXPECT_EQ(changes, 0);
}

TEST_F(ColorPickerTest, WhatAHostAnswersTakesNoPickBack)
{
    struct {
        char const* name;
        std::function<void(Picker const&)> answer;
    } const cases[] = {
        {"closes", [](auto& picker) { picker->UI_Show(false); }},
        {"disables", [](auto& picker) { picker->UI_SetDisabled(true); }},
        {"asks",
            [this](auto&) {
                boost::intrusive_ptr<ui::UI_Dialog> const dialog(
                    new ui::UI_Dialog(supplier, L"Sure?", {50, 50}, {200, 100}, false, &window,
                        false, false, true, true, 0, Flags<ULong32>(1)));
                // Queued first, since RunModal does not return before the dialog is closed.
                InDialog([&] { dialog->DefaultCloseOk(); });
                dialog->RunModal();
            }},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        auto const picker = ShowPicker(kOrange);
        auto& square = Get<ColorPickerSquareView>(picker, "SquareView");
        std::vector<int> phases;
        square.NotifyWhenChangedInteractively(
            Callback([&](controls::UI_InteractiveControlChangedMessage* message) {
                phases.push_back(message->GetChangeMessage());
            }));
        // Runs after the counting listener from ShowPicker, so the count is already 1 at the first
        // change.
        picker->InstallColorChangedFunction(Callback([&] {
            if (changes == 1)
                c.answer(picker);
        }));
        changes = 0;
        // Column 0 of the lowest row is black, whatever the hue.
        Click(square, At(square, 0, 255));
        EXPECT_EQ(changes, 1);
        EXPECT_TRUE(picker->GetConstModel().GetColorRGB() == ColorRGBA(0, 1));
        // A pick runs through 0 at its begin, 1 for a change and 2 at its end. A cancelled one
        // ends in 3, which must not happen here although the host interrupts it.
        EXPECT_THAT(phases, ElementsAre(0, 1, 2));
        content->ChildRemove(picker);
    }
}

// Hands are not still, so the pointer moves before the button comes up.
TEST_F(ColorPickerTest, AHostMayCloseItInTheMiddleOfADrag)
{
    auto const picker = ShowPicker(kOrange);
    auto const& square = Get<ColorPickerSquareView>(picker, "SquareView");
    picker->InstallColorChangedFunction(Callback([&] { picker->UI_Show(false); }));
    MoveTo(square, At(square, 0, 254));
    desk.Hold(VK_LBUTTON);
    // Pressing alone picks nothing, so this move brings the first change. The listener hides the
    // picker with the button still down, and the colour must stay.
    MoveTo(square, At(square, 0, 255));
    desk.Release(VK_LBUTTON);
    EXPECT_TRUE(picker->GetConstModel().GetColorRGB() == ColorRGBA(0, 1));
}

TEST_F(ColorPickerTest, TheWheelOverAnotherEntryShowsInTheDigitsThatPeopleAreIn)
{
    auto const picker = ShowPicker({1, 0, 0, 1});
    Click(Get(picker, "Hex"), {3, 8});
    // The focus stays in the hex entry while the wheel turns the red one from 255 to 254.
    MoveTo(Get(picker, "HotText_Red"), {8, 8});
    desk.Wheel(-1);
    EXPECT_EQ(GetText(Get<UI_TextEdit>(picker, "Hex")), "FE0000");
    desk.Press('A', {VK_CONTROL});
    desk.Type(L"0000FF");
    EXPECT_EQ(GetEntries(picker), "240 100 100 0 0 255 0000FF");
    desk.Press(VK_ESCAPE);
    // Escape undoes the typing but not the turn of the wheel before it, so red is 254 and not 255.
    EXPECT_EQ(GetEntries(picker), "0 100 100 254 0 0 FE0000");
}

TEST_F(ColorPickerTest, EscapeBringsBackTheColourItself)
{
    // Red above 1 cannot be told from the digits, which say FF for it. Restoring from the bytes
    // would therefore lose it, and the test compares the colours themselves.
    auto const picker = ShowPicker({1.5f, 0.3f, 0.1f, 1}, kColorPickerRed, /*isHDR=*/true);
    ColorRGBA const before = picker->GetConstModel().GetColorRGB();
    auto const& square = Get<ColorPickerSquareView>(picker, "SquareView");
    auto const& slider = Get<ColorPickerSliderView>(picker, "SliderView");

    for (ColorPickerGradientView const* const view :
        {static_cast<ColorPickerGradientView const*>(&square),
            static_cast<ColorPickerGradientView const*>(&slider)}) {
        MoveTo(*view, At(*view, 5, 100));
        desk.Hold(VK_LBUTTON);
        MoveTo(*view, At(*view, 5, 200));
        EXPECT_TRUE(picker->GetConstModel().GetColorRGB() != before);
        desk.Press(VK_ESCAPE);
        // The button comes up after the drag was cancelled, and this must not pick the place under
        // the pointer.
        desk.Release(VK_LBUTTON);
        EXPECT_TRUE(picker->GetConstModel().GetColorRGB() == before);
    }

    auto& hex = Get<UI_TextEdit>(picker, "Hex");
    Click(hex);
    desk.Type(L"1");
    EXPECT_TRUE(picker->GetConstModel().GetColorRGB() != before);
    desk.Press(VK_ESCAPE);
    EXPECT_TRUE(picker->GetConstModel().GetColorRGB() == before);
    EXPECT_EQ(GetText(hex), "FF4D1A");
}

TEST_F(ColorPickerTest, AHostMayBeginTheDragWhichHasNoStepsBeforeItMoves)
{
    struct AnyButtonSquare : ColorPickerSquareView {
        using ColorPickerSquareView::ColorPickerSquareView;
        bool UI_DoMouseEvent(ui::UI_Node*, ui::MouseEvent const& event) override
        {
            // Begins the drag for any button, where the test uses the right one, by handing a
            // capture to the node manager.
            if (event.IsAction(ui::PointerEvent::kActionDown))
                ui::UI_NodeManager::Get()->BeginInputCapture(
                    new ColorPickerSquareCapture(this, event));
            return true;
        }
    };
    auto const picker = ShowPicker({1, 0, 0, 1});
    boost::intrusive_ptr<AnyButtonSquare> const square(new AnyButtonSquare(false, 256, 256));
    square->UI_SetLocalRectF({4, 4, 260, 260});
    square->UI_Show(true);
    picker->GetContentView()->ChildPushBack(square);
    std::vector<int> phases;
    square->NotifyWhenChangedInteractively(
        Callback([&](controls::UI_InteractiveControlChangedMessage* message) {
            phases.push_back(message->GetChangeMessage());
        }));

    MoveTo(*square, At(*square, 51, 0));
    desk.Hold(VK_RBUTTON);
    // Without a move there has been no change, so the phases go from 0 straight to 3.
    desk.Press(VK_ESCAPE);
    desk.Release(VK_RBUTTON);
    EXPECT_THAT(phases, ElementsAre(0, 3));
    EXPECT_TRUE(picker->GetConstModel().GetColorRGB() == ColorRGBA(1, 0, 0, 1));

    desk.Hold(VK_RBUTTON);
    desk.Release(VK_RBUTTON);
    // Without Escape the release picks the place itself: 51 / 255 = 0.2.
    EXPECT_FLOAT_EQ(static_cast<float>(picker->GetConstModel().GetSaturationValue()), 0.2f);
}

TEST_F(ColorPickerTest, ArrowKeysMoveTheMarkerWhileItIsHeld)
{
    auto const picker = ShowPicker({0, 0, 0, 1}, kColorPickerRed);
    auto const& square = Get<ColorPickerSquareView>(picker, "SquareView");
    // The keys move on from the marker, which is at black, and not from the pointer at 100, 100.
    // Right makes blue 1 and Up with Shift makes green 10; the release must not jump to the
    // pointer either.
    MoveTo(square, At(square, 100, 100));
    desk.Hold(VK_LBUTTON);
    desk.Press(VK_RIGHT);
    desk.Press(VK_UP, {VK_SHIFT});
    EXPECT_EQ(GetEntries(picker), "126 100 4 0 10 1 000A01");
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(GetEntries(picker), "126 100 4 0 10 1 000A01");
}

TEST_F(ColorPickerTest, FineStepsOfAnEntryAddUp)
{
    auto const picker = ShowPicker(kOrange);
    Get(picker, "HotText_Hue").UI_GainKeyboardFocus(ui::kFocusMouse);
    for (int i = 0; i < 15; ++i)
        desk.Press(VK_UP, {VK_CONTROL});
    // Each press with Control adds 0.1, so 15 of them lead from 30 to 31.5. Starting again from a
    // rounded number each time would lose the fractions.
    EXPECT_NEAR(picker->GetConstModel().GetHueValue(), 31.5, 0.01);
}

// A host may set the colour that it hears, and go on setting others while people do nothing.
TEST_F(ColorPickerTest, TheHostMaySetColoursMeanwhile)
{
    auto const picker = ShowPicker({0, 1, 0, 1});
    // The listener sets the very colour it was told. For black that carries no hue, yet the next
    // click has to find the hue of 120 again. The panel is held by a plain pointer, as an owning
    // one inside its own listener would keep it alive.
    picker->InstallColorChangedFunction(Callback(
        [panel = picker.get()] { panel->SetColor(panel->GetConstModel().GetColorRGB()); }));
    auto const& square = Get<ColorPickerSquareView>(picker, "SquareView");
    Click(square, At(square, 255, 255)); // black
    Click(square, At(square, 255, 0));
    EXPECT_EQ(GetEntries(picker), "120 100 100 0 255 0 00FF00");

    for (char const* const entry : {"Hex", "HotText_Red"}) {
        for (int const key : {VK_ESCAPE, VK_TAB}) {
            picker->SetColor({0, 1, 0, 1});
            Click(Get(picker, entry), {3, 8});
            picker->SetColor(kOrange);
            // Nothing was typed, so neither Escape nor Tab may write back the digits from the time
            // of the click.
            desk.Press(key);
            EXPECT_EQ(GetEntries(picker), "30 100 100 255 128 0 FF8000");
        }
    }
}

// As for all that people type into
TEST_F(ColorPickerTest, AColourThatPeopleHoldIsTheirsButAHostMayAnswerIt)
{
    auto const picker = ShowPicker(kOrange);
    bool answers = false;
    picker->InstallColorChangedFunction(Callback([&] {
        if (answers)
            picker->SetColor({0, 0, 1, 1});
    }));
    auto const getColor = [&] { return picker->GetConstModel().GetColorRGB(); };
    for (char const* const part : {"SquareView", "SliderView", "HotText_Green"}) {
        // Each round starts from orange, since the one before it ended in blue.
        picker->SetColor(kOrange);
        auto& node = Get(picker, part);
        MoveTo(node, {10, 10});
        desk.Hold(VK_LBUTTON);
        MoveTo(node, {10, 50});
        ColorRGBA const held = getColor();
        EXPECT_FALSE(held == kOrange) << part;
        // Comes from outside the listener while the button is down, so it is passed over.
        picker->SetColor(kOrange);
        desk.Run(); // which paints
        EXPECT_TRUE(getColor() == held) << part;
        answers = true;
        // This move makes the listener set blue. As an answer to what people did, it is taken even
        // though the button is still down.
        MoveTo(node, {10, 60});
        answers = false;
        desk.Release(VK_LBUTTON);
        EXPECT_TRUE(getColor() == ColorRGBA(0, 0, 1, 1)) << part;
    }
}

TEST_F(ColorPickerTest, OnlyNewsOfTheHostTakesThePlaceOfATypedColour)
{
    constexpr ColorRGBA kGreen(0, 1, 0, 1);
    constexpr ColorRGBA kBlue(0, 0, 1, 1); // has as much red as before
    // What counts is whether the host's colour differs from the one before the typing. Green does
    // not, so the typed red stands and Escape returns to green. Blue does, and it replaces the
    // typing for either key. Blue as an answer belongs to the typing, so Return keeps it, but
    // Escape goes back past both to green.
    struct {
        char const* name;
        ColorRGBA set;
        bool isAnswer;
        int key;
        char const* shown;
    } const cases[] = {
        {"the colour from before", kGreen, false, VK_RETURN, "FF0000"},
        {"the colour from before, Escape", kGreen, false, VK_ESCAPE, "00FF00"},
        {"another", kBlue, false, VK_RETURN, "0000FF"},
        {"another, Escape", kBlue, false, VK_ESCAPE, "0000FF"},
        {"another in answer", kBlue, true, VK_RETURN, "0000FF"},
        {"another in answer, Escape", kBlue, true, VK_ESCAPE, "00FF00"},
    };
    for (auto const& c : cases) {
        for (bool const isCompact : {false, true}) {
            SCOPED_TRACE(std::string(c.name) + (isCompact ? " in a compact panel" : ""));
            auto const picker = ShowPicker(kGreen, kColorPickerHue, /*isHDR=*/false, isCompact);
            bool answers = false;
            picker->InstallColorChangedFunction(Callback([&] {
                // Answers once and is off again before SetColor, so it could not answer itself.
                if (std::exchange(answers, false))
                    picker->SetColor(c.set);
            }));
            Click(Get(picker, "Hex"), {3, 8});
            desk.Press('A', {VK_CONTROL});
            // The last digit is typed separately, with the answer switched on, so that the host
            // answers the finished colour and not the digits on the way.
            desk.Type(L"FF000");
            answers = c.isAnswer;
            desk.Type(L"0");
            if (!c.isAnswer)
                picker->SetColor(c.set);
            desk.Press(c.key);
            EXPECT_EQ(GetText(Get<UI_TextEdit>(picker, "Hex")), c.shown);
            content->ChildRemove(picker);
        }
    }

    auto const picker = ShowPicker(kGreen);
    Click(Get(picker, "HotText_Red"), {3, 8});
    desk.Press('A', {VK_CONTROL});
    desk.Type(L"51");
    picker->SetColor(kBlue);
    // Red is 0 in both green and blue, but the typed 51 still has to give way to the host's
    // colour.
    EXPECT_EQ(GetEntries(picker), "240 100 100 0 0 255 0000FF");
}

// Many keep colours in bytes.
TEST_F(ColorPickerTest, AGreyKeepsItsHueWhenTheHostRoundsTheColour)
{
    auto const picker = ShowPicker({0, 0, 1, 1});
    picker->InstallColorChangedFunction(Callback([&] {
        ColorRGBA const color = picker->GetConstModel().GetColorRGB();
        auto const round = [](float channel) {
            return static_cast<float>(drawbot::ChannelToByte(channel)) / 255;
        };
        picker->SetColor(
            {round(color.GetRed()), round(color.GetGreen()), round(color.GetBlue()), 1});
    }));
    auto& square = Get<ColorPickerGradientView>(picker, "SquareView");
    // The hue is lost in bytes even before a true grey: at 1, 250 the brightness is 5 / 255 and
    // red is 5 * 254 / 255 = 4.98, which rounds to 5 like blue. The picker must still know the 240
    // at the next click.
    for (float const x : {255, 100, 1, 0, 100}) {
        for (float const y : {10, 120, 250, 254, 255, 120}) {
            Click(square, At(square, x, y));
            EXPECT_NEAR(picker->GetConstModel().GetHueValue(), 240, 0.01) << x << ", " << y;
        }
    }
}

TEST_F(ColorPickerTest, TabLeavesWhatTheEntriesCannotShow)
{
    constexpr ColorRGBA kBright(1.5f, 0.5f, 0, 1);
    for (bool const isCompact : {false, true}) {
        auto const picker = Show(new UI_ColorPickerControlsContainer(
                                     kBright, kColorPickerHue, /*pixelScale=*/1, false, isCompact),
            {0, 0, 390, 275});
        // Goes into an entry and through the following ones without typing. If leaving an entry
        // wrote its digits back, the red of 1.5 would be cut.
        Click(Get(picker, "HotText_Red"), {3, 8});
        for (int i = 0; i < 4; ++i)
            desk.Press(VK_TAB);
        EXPECT_TRUE(picker->GetConstModel().GetColorRGB() == kBright);
        content->ChildRemove(picker);
    }
}

TEST_F(ColorPickerTest, CompactEntriesTakeWhatWasTypedWithinTheirLimits)
{
    ColorRGBA const exact(0.25f, 0.3f, 0.7f, 1); // between the steps of the entries
    auto const picker = ShowPicker(exact, kColorPickerHue, false, /*isCompact=*/true);
    EXPECT_EQ(GetEntries(picker), "64 77 178 404DB2");
    Click(Get(picker, "HotText_Red"));
    for (int i = 0; i < 4; ++i)
        desk.Press(VK_TAB);
    EXPECT_EQ(changes, 0);

    // Each case goes on from the one before: 999 is held at 255, "x" is no number and leaves that
    // 255, and -4 is held at 0.
    struct {
        wchar_t const* typed;
        char const* shown;
    } const cases[] = {{L"999", "255 77 178 FF4DB2"}, {L"x", "255 77 178 FF4DB2"},
        {L"-4", "0 77 178 004DB2"}, {L"12", "12 77 178 0C4DB2"}};
    auto& red = Get<UI_TextEdit>(picker, "HotText_Red");
    for (auto const& c : cases) {
        Click(red);
        red.SelectAll();
        desk.Type(c.typed);
        desk.Press(VK_RETURN);
        EXPECT_EQ(GetEntries(picker), c.shown);
    }
}

TEST_F(ColorPickerTest, WhatIsNoColourChangesNothing)
{
    auto const picker = ShowPicker(kOrange);
    double const nan = std::numeric_limits<double>::quiet_NaN();
    // Changes a copy of the model and hands it over as a host would, so a refused proposal leaves
    // the picker's own model as it was.
    auto const propose = [&](auto change) {
        ColorPickerModel model = picker->GetConstModel();
        change(model);
        picker->ModelUpdate(&model);
    };
    propose([&](auto& model) { model.SetHueValue(nan); });
    propose([&](auto& model) { model.SetRedValue(1e300); });
    propose([&](auto& model) { model.SetColorHSB(0, 1e30, 1e30); });
    propose([&](auto& model) { model.SetSquareViewCoords({static_cast<float>(nan), 0}); });
    propose([&](auto& model) { model.SetPixScale(0); });
    propose([&](auto& model) { model.SetMode(static_cast<OrrivanColorPickerMode>(6)); });
    picker->SetColor({static_cast<float>(nan), 0, 0, 1});
    picker->SetInitColor({static_cast<float>(nan), 0, 0, 1});
    EXPECT_EQ(GetEntries(picker), "30 100 100 255 128 0 FF8000");
    EXPECT_EQ(changes, 0);
    // A sound colour is still taken after the refused ones and is the first to be counted.
    propose([](auto& model) { model.SetColorRGB({0, 0, 1, 1}); });
    EXPECT_EQ(GetEntries(picker), "240 100 100 0 0 255 0000FF");
    EXPECT_EQ(changes, 1);

    // The constructor meets the same kind of values, and an unknown mode becomes the one for hue.
    UI_ColorPickerControlsContainer const odd(
        kOrange, static_cast<OrrivanColorPickerMode>(-1), nan, false, false);
    EXPECT_EQ(odd.GetConstModel().GetMode(), kColorPickerHue);
}

// The listener hears of the first step of a drag, of typing or of a click on the chip.
TEST_F(ColorPickerTest, AHostMayTakeOutEntriesWhilePeopleType)
{
    Picker const picker = ShowPicker(kOrange);
    auto& entries = *picker->GetContentView();
    Click(Get(picker, "HotText_Red"));
    desk.Type(L"51");
    // One of the removed entries shows the typed colour and the other holds the focus. The picker
    // must then pass the host's colour on to those that are left.
    entries.ChildRemove(&Get(picker, "Hex"));
    entries.ChildRemove(&Get(picker, "HotText_Red"));
    picker->SetColor({0, 1, 0, 1});
    EXPECT_EQ(Get<UI_HotTextNumber>(picker, "HotText_Green").GetValue(), 255);
}

TEST_F(ColorPickerTest, AListenerMayRemoveThePicker)
{
    char const* const parts[] = {"SquareView", "SliderView", "ChipView", "Hex", "HotText_Red"};
    for (char const* const part : parts) {
        SCOPED_TRACE(part);
        auto picker = ShowPicker(kOrange);
        // Moves away from the first colour, as a click on the chip brings that one back and would
        // otherwise change nothing. The listener is installed afterwards, so this call does not
        // set it off.
        picker->SetColor({0, 0, 1, 1});
        picker->InstallColorChangedFunction(
            Callback([this, panel = picker.get()] { content->ChildRemove(panel); }));
        boost::intrusive_ptr<ui::UI_Node> node(&Get(picker, part));
        // Worked out now, because the node is let go before the mouse moves.
        POINT const place = OnScreen(*node, {10, 60});
        // The comparison needs a string object, since two plain pointers would be compared by
        // address.
        if (part == std::string("Hex") || part == std::string("HotText_Red")) {
            Click(*node, {3, 8});
            node = nullptr;
            picker = nullptr;
            desk.Type(L"7");
            desk.Press(VK_RETURN);
        } else {
            node = nullptr;
            // With the test's own pointers gone, nothing here keeps the picker alive when the
            // listener removes it in the middle of its own event.
            picker = nullptr;
            desk.MoveTo(place);
            desk.Hold(VK_LBUTTON);
            desk.MoveTo({place.x, place.y + 20});
            // Arrives after the removal, as does the release, and has to find nothing to act on.
            desk.MoveTo({place.x, place.y + 40});
            desk.Release(VK_LBUTTON);
        }
        EXPECT_EQ(content->ChildSize(), 0u);
    }
}

// Many hosts make it once.
TEST_F(ColorPickerTest, ADialogMadeBeforehandOpensFromAnotherOne)
{
    boost::intrusive_ptr<ColorPickerDialog> const picker(
        new ColorPickerDialog(supplier, &window, /*hdrSupported=*/false));
    boost::intrusive_ptr<ColorPickerDialog> const other(
        new ColorPickerDialog(supplier, &window, /*hdrSupported=*/false));
    // Opens the first dialog from within the loop of the second. The next step closes it by
    // Escape, and the one after that runs in the second dialog again.
    InDialog([&] { picker->RunModal(); });
    InDialog([&] { desk.Press(VK_ESCAPE); });
    InDialog([&] {
        EXPECT_FALSE(picker->UI_IsShown());
        picker->PostClose();
        other->PostClose();
    });
    other->RunModal();
}

TEST_F(ColorPickerTest, TabGoesFromOkToCancel)
{
    boost::intrusive_ptr<ColorPickerDialog> const dialog(
        new ColorPickerDialog(supplier, &window, /*hdrSupported=*/false));
    auto const find = [&](wchar_t const* text) {
        return FindView<controls::UI_TextButton>(
            *dialog, [=](auto& button) { return button.GetText() == text; });
    };
    // Each step runs on its own inside the open dialog, so the focus has settled before Tab is
    // pressed and again before it is checked.
    InDialog([&] { find(L"OK")->UI_GainKeyboardFocus(ui::kFocusAdvance); });
    InDialog([&] { desk.Press(VK_TAB); });
    InDialog([&] { EXPECT_TRUE(find(L"Cancel")->UI_HasKeyboardFocus(true)); });
    InDialog([&] { desk.Press(VK_ESCAPE); });
    CloseInTheEnd();
    dialog->RunModal();
}

TEST_F(ColorPickerTest, ADialogAnswersByKeysAlone)
{
    boost::intrusive_ptr<ColorPickerDialog> const dialog(
        new ColorPickerDialog(supplier, &window, /*hdrSupported=*/false));
    dialog->SetColor(kOrange);
    InDialog([&] {
        auto* const focus = ui::UI_Node::UI_GetKeyboardFocusLeafNode();
        EXPECT_EQ(focus ? focus->UI_GetNodeID() : "", "Red");
        desk.Press(VK_TAB);
        desk.Press(VK_TAB);
    });
    // Orange has 100 for both saturation and brightness, so 100 typed into either leaves it as it
    // was, and the dialog must return exactly that colour.
    InDialog([&] { desk.Type(L"100"); });
    InDialog([&] { desk.Press(VK_RETURN); });
    InDialog([&] { desk.Press(VK_RETURN); });
    CloseInTheEnd();
    dialog->RunModal();
    EXPECT_EQ(dialog->GetResponse(), ui::UI_DialogViewContainer::kResponseOK);
    EXPECT_TRUE(dialog->GetColorRGB() == ColorRGBA(1, 0.5f, 0, 1));
}

} // namespace zylui::sharedui
