#include "themes/DefaultColors.h"

#include <initializer_list>

namespace zylui::ui {
namespace {

using Color = drawbot::ColorRGBA;

constexpr Color Grey(float level, float alpha = 1)
{
    return {level, alpha};
}
constexpr Color Level(int level, float alpha = 1) // of 255
{
    return {static_cast<float>(level) / 255, alpha};
}
constexpr Color Black(float alpha)
{
    return {0, alpha};
}
constexpr Color White(float alpha = 1)
{
    return {1, alpha};
}
constexpr Color Faded(Color color, float alpha)
{
    color.SetAlpha(alpha);
    return color;
}

// A light interface: controls a little lighter than the window they lie on, with thin dark outlines
// and a trace of light below them. One blue says what has the focus, is chosen or can be clicked.
constexpr Color kWindow = Grey(0.85f);
constexpr Color kPaper = Grey(0.97f); // what is read or filled in
constexpr Color kText = Grey(0.15f);
constexpr Color kDimText = Grey(0.5f); // of disabled controls
constexpr Color kOutline = Grey(0.48f);
constexpr Color kStrongOutline = Grey(0.35f); // under the pointer or pressed
constexpr Color kDimOutline = Grey(0.45f, 0.45f);
constexpr Color kSoftLine = Grey(0.62f); // between areas
constexpr Color kFineLine = Grey(0.88f); // between rows
constexpr Color kLightBelow = White(0.6f);
constexpr Color kShadeAbove = Black(0.06f);
constexpr Color kAccent = {0, 147 / 255.0f, 230 / 255.0f, 1};
constexpr Color kFocus = {83 / 255.0f, 182 / 255.0f, 249 / 255.0f, 1};
constexpr Color kLink = {0, 0.36f, 0.66f, 1}; // the accent as text
constexpr Color kChosen = {0.68f, 0.85f, 0.96f, 1}; // behind text
constexpr Color kError = {0.78f, 0.2f, 0.12f, 1};

// The faces of pressable things, from the darker to the lighter end of their gradient.
constexpr Color kFaceLow = Grey(0.84f), kFaceHigh = Grey(0.97f);
constexpr Color kOverLow = Grey(0.91f), kOverHigh = Grey(1);
constexpr Color kDownLow = Grey(0.68f), kDownHigh = Grey(0.8f);
constexpr Color kDimLow = Grey(0.86f), kDimHigh = Grey(0.9f);

// Custom controls are dark on every theme.
constexpr Color kDark = {0.07f, 0.08f, 0.09f, 1};
constexpr Color kDarkField = {0.15f, 0.16f, 0.18f, 1};
constexpr Color kDarkFace = {0.24f, 0.26f, 0.29f, 1};
constexpr Color kDarkFaceHigh = {0.32f, 0.34f, 0.38f, 1};
constexpr Color kDarkOver = {0.36f, 0.39f, 0.43f, 1};
constexpr Color kDarkOverHigh = {0.44f, 0.47f, 0.52f, 1};
constexpr Color kDarkChosen = {0.05f, 0.36f, 0.56f, 1};
constexpr Color kDarkChosenHigh = {0.1f, 0.45f, 0.68f, 1};
constexpr Color kOnDark = {0.94f, 0.95f, 0.97f, 1};

// Colours of consecutive numbers
struct Family {
    ThemeColor first;
    std::initializer_list<Color> colors;
};

ColorTable MakeDefaultColors()
{
    Family const families[] = {
        {kColorRadioLight, {White(0.75f), Level(38)}},
        {kColorRadioFace, {White(), kFaceLow, White(), kOverLow, kDownLow, kDownHigh}},
        {kColorRadioFocus, {{0, 152 / 255.0f, 1, 0.74f}}},
        {kColorRadioDot, {kText, White(0.7f), Black(0.2f), Black(0.9f), Black(0.55f)}},
        {kColorMeterEdge, {Level(244, 0.5f), Level(223, 0.5f)}},
        {kColorFocusRing, {kFocus, kStrongOutline}},
        {kColorButtonOutline,
            {kOutline, kStrongOutline, kStrongOutline, kStrongOutline, kDimOutline}},
        {kColorButtonFace,
            {kFaceLow, kFaceHigh, kDownLow, kDownHigh, kOverLow, kOverHigh, Grey(0.77f),
                Grey(0.86f)}},
        {kColorButtonFaceDisabled, {kDimHigh, kDimLow, kDownHigh, kDimLow}},
        {kColorButtonOutlineDisabled, {kDimOutline}},
        {kColorButtonLabel,
            {Level(77), Level(51), Level(64), Level(77), Level(128), Level(51, 0.4f)}},
        {kColorButtonLabelShadow, {White(0.5f), White(0.4f)}},
        {kColorPopupDivider, {Black(0.3f), Black(0.35f), Black(0.4f), Black(0.12f)}},
        {kColorPopupDividerEdge, {White(0.5f), White(0.6f), White(0.3f), White(0.25f)}},
        {kColorArrowTip, {Grey(0.3f), Grey(0.2f), Grey(0.2f), kDimText}},
        {kColorArrowBase, {kText, Grey(0.1f), Grey(0.1f), kDimText}},
        {kColorArrowShadow, {White(0.7f), White(0.8f), White(0.4f), White(0.4f)}},
        {kColorCheckbox,
            {kFaceHigh, kFaceLow, White(), Grey(0.9f), kOutline, kOutline, kShadeAbove,
                kLightBelow}},
        {kColorCheckboxRollover,
            {kOverLow, kOverHigh, kFaceHigh, White(), kStrongOutline, kStrongOutline, kShadeAbove,
                kLightBelow}},
        {kColorCheckboxDown,
            {kDownHigh, kDownLow, Grey(0.74f), Grey(0.6f), kStrongOutline, kStrongOutline,
                kShadeAbove, kLightBelow}},
        {kColorCheckboxDisabled,
            {kDimHigh, kDimLow, Grey(0.92f), Grey(0.88f), Grey(0.66f), Grey(0.66f), Black(0.03f),
                White(0.4f)}},
        {kColorCheckboxBar, {Level(51), Grey(0.1f), Level(51, 0.5f), Grey(0.1f, 0.5f)}},
        {kColorCheckboxCheck, {Level(51), Black(1), Level(51, 0.5f), Black(0.5f)}},
        {kColorCheckboxBarEdge, {White(0.5f), White(0.5f), White(0.3f), White(0.25f)}},
        {kColorCheckboxCheckEdge, {White(0.9f), White(0.8f), White(0.6f), White(0.45f)}},
        {kColorScrollTrack,
            {Grey(0.79f), Grey(0.84f), Black(0.06f), Black(0.02f), Black(0.06f), Black(0.02f)}},
        {kColorScrollEdge, {Grey(0.68f), Grey(0.76f)}},
        {kColorScrollButtonFace, {kFaceLow, kFaceHigh, kDownHigh, kDownLow}},
        {kColorScrollButtonRim,
            {Grey(0.8f), White(), Grey(0.66f), Grey(0.74f), kSoftLine, kOutline}},
        {kColorScrollThumbFace, {Grey(0.92f), Grey(0.98f), Grey(0.78f)}},
        {kColorScrollThumbRim,
            {Grey(0.86f), White(), Grey(0.94f), White(), Grey(0.7f), Grey(0.8f)}},
        {kColorScrollThumbOutline, {kOutline, kStrongOutline, kStrongOutline}},
        {kColorArrowGlyph, {Grey(0.3f), kText, Grey(0.45f), Grey(0.35f), White(0.6f), White(0.4f)}},
        {kColorFieldFocusRing, {kFocus}},
        {kColorSliderFrameRim,
            {kShadeAbove, kLightBelow, kDimOutline, kOutline, kOutline, Grey(0.66f), Grey(0.66f)}},
        {kColorSliderWell, {Grey(0.9f), Grey(0.9f), White(0.2f), White(0.2f)}},
        {kColorSliderTrackRim, {White(0.35f), White(0.35f), White(0.25f), White(0.25f)}},
        {kColorSliderTrackEdge,
            {kOutline, kSoftLine, Grey(0.72f), Grey(0.8f), Black(0.15f), Black(0.06f)}},
        {kColorDividerDark, {kSoftLine, Grey(0.96f)}},
        {kColorSliderThumbOutline, {kOutline, Grey(0.35f), Grey(0.66f), Grey(0.62f)}},
        {kColorSliderThumbFace,
            {kFaceLow, kFaceHigh, kDimLow, kDimHigh, kDownLow, kDownHigh, kOverLow, kOverHigh}},
        {kColorSliderThumbHighlight, {White(0.9f), White(0.4f), White(0.2f), White()}},
        {kColorSliderThumbShadow,
            {Black(0.2f), Black(0.06f), Black(0.15f), Black(0.25f), Black(0.08f), Black(0.03f)}},
        {kColorSliderThumbFocus, {kFocus}},
        {kColorGroupLine, {kSoftLine, White(0.7f)}},
        {kColorFieldRim, {White(0.75f), kShadeAbove, kOutline, Grey(0.8f), Grey(0.97f)}},
        {kColorFieldRimDisabled,
            {White(0.4f), Black(0.03f), Grey(0.68f), Grey(0.88f), Grey(0.91f)}},
        {kColorHotText, {kLink, {0, 0.28f, 0.52f, 1}, kDimText, kLink}},
        {kColorHotTextUnderline,
            {Faded(kLink, 0.6f), {0, 0.28f, 0.52f, 1}, Faded(kDimText, 0.6f), kLink}},
        {kColorHotTextFocus, {Faded(kFocus, 0.35f)}},
        {kColorHotNumberUnitDisabled, {kDimText, kText, Grey(0.25f)}},
        {kColorFrame, {kSoftLine}},
        {kColorList, {kPaper, kChosen, {0, 0, 0.8f, 1}, Grey(0.8f)}},
        {kColorItemLineAbove, {kFineLine}},
        {kColorListText, {kText, Grey(0.08f), White()}},
        {kColorTreeDropFrame, {kAccent, kFocus, Grey(0.935f)}},
        {kColorHeaderRim, {Grey(0.76f), White(), Grey(0.84f), Grey(0.94f), kSoftLine, White(0.7f)}},
        {kColorHeaderTitle, {Grey(0.2f), White(0.6f), Faded(kFocus, 0.3f), kAccent}},
        {kColorMeterFrame, {Grey(0.45f), Grey(0.45f), Grey(0.65f), Black(0.1f)}},
        {kColorMeterNormal,
            {{2 / 255.0f, 116 / 255.0f, 1 / 255.0f, 1}, {2 / 255.0f, 164 / 255.0f, 1 / 255.0f, 1},
                {1, 46 / 255.0f, 28 / 255.0f, 1}, {1, 86 / 255.0f, 55 / 255.0f, 1},
                {176 / 255.0f, 210 / 255.0f, 2 / 255.0f, 1}}},
        {kColorProgressRim,
            {kLightBelow, kShadeAbove, kOutline, Grey(0.82f), Grey(0.74f), Grey(0.7f),
                Grey(0.78f)}},
        {kColorProgressFill, {kFocus, kAccent}},
        {kColorWindow, {kWindow}},
        {kColorField, {White(), Grey(0.91f), Grey(0.1f), Grey(0.42f)}},
        {kColorText, {kText, kDimText}},
        {kColorPanelEdge, {Grey(0.55f), Grey(0.94f), kWindow, kSoftLine, Grey(0.79f), Grey(0.74f)}},
        {kColorPanelFocus, {{1, 187 / 255.0f, 0, 1}}},
        {kColorTabWellFoot, {Grey(0.74f), kWindow}},
        {kColorTabSlider, {Grey(0.79f)}}, // as the track of other scroll bars
        {kColorBackTabLabelOpacity, {Black(0.75f)}},
        {kColorSectionHeader, {Grey(0.76f)}},
        {kColorRuler, {Grey(0.85f), Grey(0.12f)}},
        {kColorDisabledOpacity, {Black(0.5f)}},
        {kColorTextShadow, {White(0.5f), White(0.35f)}},
        {kColorStrongOutlineDisabled, {kDimOutline}},
        {kColorKnob, {White(), Grey(0.74f), Grey(0.95f), Grey(0.82f), White(), Grey(0.88f)}},
        {kColorKnobShadow, {Black(0.05f), Black(0.3f), kOutline, kOutline, kText, kText}},
        {kColorTree, {kPaper, kFocus, kSoftLine, Grey(0.25f), Faded(kAccent, 0.25f)}},
        {kColorTreeColumnLine,
            {kFineLine, kFineLine, kSoftLine, kChosen, kAccent, kSoftLine, kAccent,
                Faded(kFocus, 0.35f), kAccent}},
        {kColorFieldError, {kError}},
        {kColorTriangleFocusOpacity, {Black(0.75f)}},
        {kColorRampThumbDark, {kText, White()}},
        {kColorChosenFace, {{0.58f, 0.78f, 0.91f, 1}, {0.74f, 0.88f, 0.97f, 1}}},
        {kColorChosenFaceRollover, {{0.66f, 0.84f, 0.95f, 1}, {0.82f, 0.93f, 0.99f, 1}}},
        {kColorChosenFaceDown, {{0.45f, 0.66f, 0.8f, 1}, {0.56f, 0.76f, 0.89f, 1}}},
        {kColorChosenFaceDisabled, {{0.78f, 0.83f, 0.87f, 1}, {0.83f, 0.88f, 0.91f, 1}}},
        {kColorChosenOutline, {{0.12f, 0.4f, 0.58f, 1}, kDimOutline}},
        {kColorFlyout, {kPaper, kChosen, kSoftLine}},
        {kColorPinDisabled, {Grey(0.66f), kDimHigh, Grey(0.6f), kOutline, kPaper, kAccent}},
        {kColorBrushFrame, {kSoftLine, kPaper, kText, Grey(0.15f, 0.35f)}},
        {kColorStarOutline, {Grey(0.4f), kFocus, kAccent, Grey(0.97f), Grey(0.85f)}},
        {kColorToolDropMark, {kAccent}},

        {kColorCustomLabel, {kOnDark, {0.66f, 0.69f, 0.73f, 1}}},
        {kColorCustomField,
            {kDarkField, White(0.08f), Black(0.3f), kDark, {0.1f, 0.11f, 0.13f, 1}, kDarkField}},
        {kColorCustomText, {kOnDark, Black(0.6f)}},
        {kColorCustomButtonOutline, {{0.11f, 0.12f, 0.14f, 1}}},
        {kColorCustomChosenFaceRollover,
            {kDarkChosenHigh, kFocus, kDark, kDarkChosen, kDarkChosen, kDarkChosenHigh}},
        {kColorCustomFaceRolloverDown,
            {kDark, kDarkFace, kDarkOver, kDarkOverHigh, kDark, kDarkFace, kDarkFace,
                kDarkFaceHigh}},
        {kColorCustomArrow, {{0.8f, 0.82f, 0.85f, 1}, White(), kDark}},
    };

    // Numbers that no painter asks for stay middle grey.
    ColorTable colors(kNamedColorCount, Grey(0.5f));
    for (auto const& family : families) {
        auto place = GetColorPlace(family.first);
        for (auto const& color : family.colors)
            colors[place++] = color;
    }
    return colors;
}

} // namespace

ColorTable const& GetDefaultColors()
{
    static auto const colors = MakeDefaultColors();
    return colors;
}

} // namespace zylui::ui
