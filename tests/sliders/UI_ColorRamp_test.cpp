/*
 * Checks the images that fill a colour ramp byte by byte, and then the slider that shows them
 * through pixels of a screenshot. For the images, Convert asks for part of a gradient and guards
 * the memory behind it. For the slider, ShowRamp puts a ramp with its thumb at the far end, and
 * GetPixel lets pending work finish before it reads the screen. The remaining tests look at ticks,
 * direction, scaling, and at colours and thumbs that an owner supplies.
 */
#include "zylui/sliders/UI_ColorRamp.h"

#include "support/SliderTest.h"
#include "zylui/sliders/RampImages.h"

namespace zylui::controls {

using ::testing::ElementsAre;

namespace {

using Bytes = std::vector<int>;

// What an image writes for a part of its bounds. Nothing may follow.
Bytes Convert(drawbot::AbstractImage const& image, RectT<Long32> const& bounds,
    RectT<Long32> const& part, drawbot::PixelLayout layout = drawbot::kPixelRGB)
{
    // Four bytes with this value lie behind the buffer. If one has changed, the image wrote past
    // the part it was asked for.
    constexpr unsigned char kUntouched = 77;

    drawbot::ImageDestinationProfile profile;
    profile.SetBounds(bounds);
    profile.SetSubregion(part);
    profile.SetPixelLayout(layout);
    // The first two layouts have three bytes per pixel, the others four.
    auto const size = static_cast<std::size_t>(part.Width() * part.Height() * (layout < 2 ? 3 : 4));
    std::vector<unsigned char> pixels(size + 4, kUntouched);
    image.Convert(profile, pixels.data());
    EXPECT_EQ(Bytes(pixels.end() - 4, pixels.end()), Bytes(4, kUntouched));
    return {pixels.begin(), pixels.end() - 4};
}

class UI_ColorRampTest : public SliderTest {
protected:
    boost::intrusive_ptr<UI_ColorRamp> ShowRamp(double lowest = 0, double highest = 100)
    {
        auto const ramp = Show(new UI_ColorRamp, {10, 10, 109, 28});
        ramp->SetExtent({lowest, highest});
        // The thumb goes to the end, so that it does not cover the middle of the track, where most
        // pixels are read.
        ramp->SetValue(highest);
        return ramp;
    }

    unsigned GetPixel(UI_ColorRamp const& ramp, PointT<float> const& point)
    {
        POINT const place = OnScreen(ramp, point);
        // A new colour or extent reaches the screen only when the desk has run, so this comes
        // before the screenshot.
        desk.Run();
        // The mask drops the topmost byte and leaves 0xRRGGBB for comparison.
        return desk.GetScreenshot(window.GetPlatformWindow()).At(place.x, place.y) & 0xFFFFFF;
    }
};

} // namespace

TEST(RampImageTest, TheColourChangesAlongTheWholeImage)
{
    // -1 marks the channel that changes along the image. A pixel gets its index divided by the
    // length: 1 / 4 * 255 is 63.75, cut to 63, so the last of four is 191 and not 255.
    RGBARampImage const flat(/*vertical=*/false, -1, 0, 0, 1);
    EXPECT_EQ(Convert(flat, {5, 5, 4, 2}, {5, 5, 4, 2}),
        (Bytes{0, 0, 0, 63, 0, 0, 127, 0, 0, 191, 0, 0, 0, 0, 0, 63, 0, 0, 127, 0, 0, 191, 0, 0}));
    // The part begins two pixels into the bounds and must continue the gradient there with 127 and
    // 191. Starting anew for each part would show seams.
    EXPECT_EQ(Convert(flat, {5, 5, 4, 2}, {7, 6, 2, 1}), (Bytes{127, 0, 0, 191, 0, 0}));
    GrayscaleRampImage const upright(/*vertical=*/true, /*inverted=*/true);
    EXPECT_EQ(Convert(upright, {0, 0, 2, 2}, {0, 0, 2, 2}),
        (Bytes{255, 255, 255, 255, 255, 255, 127, 127, 127, 127, 127, 127}));
    EXPECT_EQ(Convert(flat, {0, 0, 0, 0}, {0, 0, 0, 0}), Bytes());
    // Black of 0.5 halves what the other inks leave. Magenta goes from 0 to 0.5, so green goes
    // from 127 to 63, while full yellow keeps blue at 0.
    EXPECT_EQ(Convert(CMYKRampImage(false, 0, -1, 1, 0.5f), {0, 0, 2, 1}, {0, 0, 2, 1}),
        (Bytes{127, 127, 0, 127, 63, 0}));
}

TEST(RampImageTest, ChannelsComeInTheOrderOfTheLayout)
{
    // One row per layout, in the order of the enumeration. Layouts without alpha that have a
    // fourth byte get 0 there, and those with alpha keep the colours unscaled: 255 stays 255
    // beside an alpha of 127.
    Bytes const pixels[] = {{255, 51, 0}, {0, 51, 255}, {255, 51, 0, 0}, {0, 51, 255, 0},
        {127, 255, 51, 0}, {127, 255, 51, 0}, {0, 51, 255, 127}, {0, 51, 255, 127}};
    // 1.5 is above the range and must be written as 255, not wrap around. 0.2 gives 51 and 0.5
    // gives 127.
    RGBARampImage const image(/*vertical=*/false, 1.5f, 0.2f, -0.5f, 0.5f);
    for (int layout = 0; layout < 8; ++layout)
        EXPECT_EQ(
            Convert(image, {0, 0, 1, 1}, {0, 0, 1, 1}, static_cast<drawbot::PixelLayout>(layout)),
            pixels[layout]);

    drawbot::ImageDestinationProfile profile;
    profile.SetPixelLayout(static_cast<drawbot::PixelLayout>(8));
    // Both calls pass no buffer, so the unknown layout must be refused before anything is written,
    // and a depth of 16 must be left alone without an error.
    EXPECT_THROW(image.Convert(profile, nullptr), std::runtime_error);
    profile.SetDepth(16);
    image.Convert(profile, nullptr); // not its business
}

TEST(RampImageTest, HuesGoRoundTheCircle)
{
    // Six pixels are 60 degrees apart: red, yellow, green, cyan, blue and magenta. Red does not
    // come again at the end, as the last pixel is at 300 degrees.
    EXPECT_EQ(Convert(HSBRampImage(false, -1, 100, 100), {0, 0, 6, 1}, {0, 0, 6, 1}),
        (Bytes{255, 0, 0, 255, 255, 0, 0, 255, 0, 0, 255, 255, 0, 0, 255, 255, 0, 255}));
    struct {
        float hue, saturation, brightness;
        drawbot::ColorRGBA color;
    } const cases[] = {
        {360, 100, 100, {1, 0, 0, 1}},
        {-120, 100, 100, {0, 0, 1, 1}},
        {840, 100, 50, {0, 0.5f, 0, 1}},
        {200, 0, 50, {0.5f, 1}},
        {NAN, 100, 100, {1, 0, 0, 1}},
    };
    // Hues are taken round the circle: -120 is 240, which is blue, and 840 is two turns and 120,
    // which is green. What is not a number counts as 0.
    for (auto const& c : cases)
        EXPECT_TRUE(RampHSBtoRGB(c.hue, c.saturation, c.brightness) == c.color) << c.hue;
}

TEST_F(UI_ColorRampTest, TicksAreSpreadEvenlyAndCatchTheThumb)
{
    auto const ramp = ShowRamp();
    // The count is that of the ticks between the ends. Three make four intervals, and the two ends
    // are added.
    ramp->UpdateTicks(3);
    EXPECT_THAT(ramp->GetTicks(), ElementsAre(0, 0.25f, 0.5f, 0.75f, 1));
    ramp->SetValue(0);
    HoldAt(*ramp, {5, 24});
    // The drag is 53 pixels long, at about one unit per pixel, so the value would be near 53 if
    // the tick at 50 did not catch it.
    MoveTo(*ramp, {58, 24});
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(ramp->GetValue(), 50);
    for (int const count : {0, -1, -5}) {
        // Ticks are set first, so that there is something for the count to remove. With -1 the
        // number of intervals would be 0, which must not become a divisor.
        ramp->UpdateTicks(1);
        ramp->UpdateTicks(count);
        EXPECT_TRUE(ramp->GetTicks().empty());
    }
}

TEST_F(UI_ColorRampTest, TheTrackShowsTheGradientAndALineAtZero)
{
    auto const ramp = ShowRamp();
    unsigned const middle = GetPixel(*ramp, {54, 10});
    EXPECT_NEAR(static_cast<int>(middle & 0xFF), 127, 2); // grey without a gradient
    ramp->UpdateGradientHSB(0, 100, 100);
    EXPECT_EQ(GetPixel(*ramp, {54, 10}), 0xFF0000u);
    ramp->UpdateGradientCMYK(0, 0, 0, 0);
    EXPECT_EQ(GetPixel(*ramp, {54, 10}), 0xFFFFFFu);

    // The line at zero has the colour of the border. It shows in the middle when the extent is -50
    // to 50, and it is gone from there once zero is an end.
    unsigned const border = GetPixel(*ramp, {54, 0});
    ramp->SetExtent({-50, 50});
    EXPECT_EQ(GetPixel(*ramp, {54, 10}), border);
    ramp->SetExtent({-100, 0});
    EXPECT_EQ(GetPixel(*ramp, {54, 10}), 0xFFFFFFu);
    // An unknown value changes how the gradient looks but leaves the border as it was.
    ramp->SetValueUnknown();
    EXPECT_NE(GetPixel(*ramp, {54, 10}), 0xFFFFFFu);
    EXPECT_EQ(GetPixel(*ramp, {54, 0}), border);
}

// Drawing the thumb in another colour must not leave its replacements in the map, or the host's
// own ones would be lost after the first painting.
TEST_F(UI_ColorRampTest, PaintingKeepsTheColoursOfTheHost)
{
    auto const ramp = ShowRamp();
    ramp->ReplaceColor(ui::kColorSliderThumbFace + 1, ui::kColorStrongOutline);
    ColorChangeMap const before = ramp->GetColorChangeMap();
    for (Long32 const mode : {0, 1, 2, 7}) {
        ramp->SetThumbColor(mode);
        ramp->UI_InvalidateAll();
        desk.Run();
        EXPECT_EQ(ramp->GetColorChangeMap(), before);
    }
}

TEST_F(UI_ColorRampTest, ATurnedRampHasAThumb)
{
    auto const ramp = ShowRamp();
    // The thumb is checked before the ramp gets its new shape too. Afterwards it is 9 long on a
    // height of 109, so the highest value puts it at 100.
    ramp->SetDirection(kSliderPointsRight);
    EXPECT_FALSE(ramp->GetThumbRect().IsEmpty());
    ramp->UI_SetLocalRectF({10, 10, 28, 109});
    EXPECT_EQ(ramp->GetThumbRect(), RectT<float>(0, 100, 8, 9));
}

TEST_F(UI_ColorRampTest, TheGradientTurnsWithTheRamp)
{
    auto const ramp = ShowRamp();
    ramp->UpdateGradientRGBA(-1, 0, 0, 1);
    ramp->SetDirection(kSliderPointsRight);
    ramp->UI_SetLocalRectF({10, 10, 28, 109});
    // Red is the highest byte, so comparing whole pixels compares red. At 15 of 109 it is about
    // 35, and at 95 about 222.
    EXPECT_LT(GetPixel(*ramp, {18, 15}), 0x400000u);
    EXPECT_GT(GetPixel(*ramp, {18, 95}), 0xC00000u);
}

TEST_F(UI_ColorRampTest, TheGradientIsWholeWhereverTheWindowWas)
{
    for (float const scale : {1.f, 1.75f, 2.f}) {
        SCOPED_TRACE(scale);
        auto const ramp = ShowRamp();
        ramp->UpdateGradientRGBA(0, 0, 1, 1);
        SetScale(*ramp, scale);
        POINT const end = OnScreen(*ramp, {109, 0});
        // The ramp's end is placed at x = 1920, then the window further right, then at 0. The last
        // position also makes sure that the end is measured from 0 for the next scale.
        for (Long32 const left : {Long32(1920 - end.x), Long32(1920 - end.x / 2), Long32(0)}) {
            window.UI_SetGlobalStructureRect({left, 0, 400, 300});
            desk.Run();
        }
        auto const shot = desk.GetScreenshot(window.GetPlatformWindow());
        // A gradient kept at the wrong size or cut off at a screen's edge would leave some column
        // without the blue, so every one is looked at.
        for (float x = 10; x < 100; ++x) {
            POINT const place = OnScreen(*ramp, {x, 8});
            ASSERT_EQ(shot.At(place.x, place.y) & 0xFFFFFF, 0x0000FFu) << x;
        }
        content->ChildRemove(ramp);
    }
}

// A gradient that the owner made keeps its own direction: it runs downwards here although the ramp
// lies flat. Colour and thumb size must also survive a change of value.
TEST_F(UI_ColorRampTest, WhatItsOwnerGaveItStays)
{
    auto const ramp = ShowRamp();
    ramp->UpdateGradient(new GrayscaleRampImage(/*vertical=*/true, /*inverted=*/false));
    drawbot::ColorRGBA const red(1, 0, 0, 1);
    ramp->SetCustomThemeColor(ui::kColorStrongOutline, red);
    ramp->SetThumbSize(15, 10);
    ramp->SetValue(50);
    EXPECT_EQ(ramp->GetThumbRect().GetSize(), PointT<float>(15, 10));
    EXPECT_EQ(GetPixel(*ramp, {10, 10}), GetPixel(*ramp, {95, 10})) << "the way of the gradient";
    EXPECT_LT(GetPixel(*ramp, {10, 4}), GetPixel(*ramp, {10, 14}));
    // The track begins half a thumb in from the edge, so a width of 15 puts the red outline at 7.
    EXPECT_EQ(GetPixel(*ramp, {7, 10}), ui::ToPixel(red) & 0xFFFFFF);

    // A thumb with a picture, which has one size
    class PictureThumb : public UI_ControlView {
    public:
        void UI_SetLocalRectF(RectT<float> const& frame) override
        {
            // The size asked for is ignored. The ramp therefore has to read the size back from the
            // thumb instead of trusting the 15 by 10 it was given.
            UI_ControlView::UI_SetLocalRectF({frame.GetOrigin(), {8, 9}});
        }
    };
    ramp->InstallSliderThumb(new PictureThumb);
    ramp->SetValue(20);
    EXPECT_EQ(ramp->GetThumbRect().GetSize(), PointT<float>(8, 9));
}

} // namespace zylui::controls
