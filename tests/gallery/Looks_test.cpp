/*
 * Measures whether the colours of the light and the dark look can be told apart. The fixture
 * parses one embedded look into a theme, and the tests ask it for pairs of colour ids, whose
 * contrast is computed from their luminance. Texts need a high ratio, disabled ones a lower one
 * that is still visible, and outlines just the latter.
 */
#include "examples/shared/Host.h"

#include <gtest/gtest.h>

namespace {

using namespace zylui::ui;
using zylui::drawbot::ColorRGBA;

// How bright a colour is to the eye
double GetLuminance(ColorRGBA const& color)
{
    // Undoes the sRGB curve, so that the parts can be added as amounts of light. A part of 0.5
    // becomes ((0.5 + 0.055) / 1.055)^2.4, about 0.21. Very dark parts lie on the straight piece
    // of the curve.
    auto const weigh = [](double part) {
        return part <= 0.04045 ? part / 12.92 : std::pow((part + 0.055) / 1.055, 2.4);
    };
    return 0.2126 * weigh(color.GetRed()) + 0.7152 * weigh(color.GetGreen())
        + 0.0722 * weigh(color.GetBlue());
}

// The ratio runs from 1 for equal colours to (1 + 0.05) / (0 + 0.05) = 21 for black and white,
// whichever of them is the text. A translucent text is first mixed with its ground, as that is the
// colour one sees. The ground's own alpha plays no part.
double GetContrast(ColorRGBA const& text, ColorRGBA const& ground)
{
    double const one = GetLuminance(InterpolateColor(ground, text, text.GetAlpha()));
    double const other = GetLuminance(ground);
    return (std::max(one, other) + 0.05) / (std::min(one, other) + 0.05);
}

// The least ratio for what has to be noticed but is not held to the stricter limit for reading.
constexpr double kInSight = 2;

class LookTest : public testing::TestWithParam<wchar_t const*> {
protected:
    LookTest()
    {
        zylcore::xml::GetParser(boost::make_shared<KeyframeThemeParser>(theme))
            ->Parse(host::GetEmbeddedFile(GetParam(), L"xml"));
    }

    // Hides the function of the same name outside the class, which therefore needs the :: both
    // here and where a colour is not simply one of the theme's.
    double GetContrast(UI_Color text, UI_Color ground) const
    {
        return ::GetContrast(theme.GetColor(text), theme.GetColor(ground));
    }

    // Filled in the constructor, anew for each test, from the look that the parameter names.
    KeyframeThemeEditor theme;
};

TEST_P(LookTest, TextsStandOutFromTheirGround)
{
    constexpr double kReadable = 4.5;

    struct {
        char const* name;
        UI_Color text;
        // Each ground is tried with the text. Entries such as kColorTab + 1 rely on how the ids
        // are numbered.
        std::vector<UI_Color> grounds;
    } const cases[] = {
        {"label", kColorText,
            {kColorWindow, kColorSectionHeader, kColorTab, kColorTab + 1, kColorTree,
                kColorTreeChildRow, kColorTreeSelection, kColorFlyout, kColorFlyoutSelection}},
        {"button", kColorButtonLabel,
            {kColorButtonFace, kColorButtonFace + 1, kColorChosenFace, kColorChosenFace + 1,
                kColorWindow, kColorFlyout}},
        {"button under the pointer", kColorButtonLabelRollover,
            {kColorButtonFaceRollover, kColorButtonFaceRollover + 1, kColorChosenFaceRollover,
                kColorChosenFaceRollover + 1, kColorWindow}},
        {"button that is down", kColorButtonLabelDown,
            {kColorButtonFaceDown, kColorButtonFaceDown + 1, kColorChosenFaceDown,
                kColorChosenFaceDown + 1}},
        {"radio button", kColorRadioLabel, {kColorWindow}},
        {"field", kColorFieldText, {kColorField}},
        {"hot text", kColorHotText, {kColorWindow}},
        {"hot text under the pointer", kColorHotText + 1, {kColorWindow}},
        {"unit", kColorHotNumberUnit, {kColorWindow}},
        {"list", kColorListText, {kColorList, kColorTree, kColorTreeSelection}},
        {"selected item", kColorListTextSelected, {kColorListSelection}},
        {"item under the pointer", kColorListTextHighlighted, {kColorListHighlight}},
        {"header", kColorHeaderTitle, {kColorHeader, kColorHeader + 1}},
        {"job", kColorProgressRowText, {kColorTree}},
        {"ruler", kColorRulerMark, {kColorRuler, kColorWindow}},
    };
    for (auto const& c : cases) {
        // With EXPECT a failing pair doesn't hide those after it.
        for (UI_Color const ground : c.grounds)
            EXPECT_GE(GetContrast(c.text, ground), kReadable) << c.name << " on " << ground;
    }

    // This label has no colour id of its own: it is the button's label with the alpha of another
    // entry, whose red, green and blue are not used.
    ColorRGBA tabBehind = theme.GetColor(kColorButtonLabel);
    tabBehind.SetAlpha(theme.GetColor(kColorBackTabLabelOpacity).GetAlpha());
    EXPECT_GE(::GetContrast(tabBehind, theme.GetColor(kColorBackTab)), kReadable);
}

TEST_P(LookTest, DisabledTextsCanBeToldAndRead)
{
    struct {
        char const* name;
        UI_Color text, ground, disabledText, disabledGround;
    } const cases[] = {
        {"label", kColorText, kColorWindow, kColorTextDisabled, kColorWindow},
        {"button", kColorButtonLabel, kColorButtonFace, kColorButtonLabelDisabled,
            kColorButtonFaceDisabled},
        {"radio button", kColorRadioLabel, kColorWindow, kColorRadioLabelDisabled, kColorWindow},
        {"field", kColorFieldText, kColorField, kColorFieldTextDisabled, kColorFieldDisabled},
        {"hot text", kColorHotText, kColorWindow, kColorHotText + 2, kColorWindow},
    };
    for (auto const& c : cases) {
        // Held between two limits. If the enabled text has a contrast of 10, the disabled one
        // needs at least 2 and less than 7. Both can be met only while the enabled one is above 2
        // / 0.7, about 2.9.
        double const disabled = GetContrast(c.disabledText, c.disabledGround);
        EXPECT_GE(disabled, kInSight) << c.name;
        EXPECT_LT(disabled, GetContrast(c.text, c.ground) * 0.7) << c.name;
    }
}

TEST_P(LookTest, ArrowsOfDisabledScrollBarsAreFainter)
{
    // Each arrow is measured on the track of its own state. There is no lower limit here, the
    // dimmed one must just have less than 0.7 of the other's contrast.
    EXPECT_LT(GetContrast(kColorArrowGlyphDimmed, kColorScrollTrackDimmed),
        GetContrast(kColorArrowGlyph, kColorScrollTrack) * 0.7);
}

// They have the colour of the lines around buttons.
TEST_P(LookTest, HandsOfDialsAndMarksOfColourPickersAreInSight)
{
    for (UI_Color const ground : {kColorCheckbox, kColorCheckboxRollover, kColorWindow})
        EXPECT_GE(GetContrast(kColorButtonOutline, ground), kInSight) << ground;
}

// Names of the embedded files without their ending, so each test above runs once per look.
INSTANTIATE_TEST_SUITE_P(Looks, LookTest, testing::Values(L"LightLook", L"DarkLook"));

} // namespace
