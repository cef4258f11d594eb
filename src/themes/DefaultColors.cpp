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

// Colours of consecutive numbers. States follow each other as normal, rollover, down, disabled
// where nothing else is said.
struct Family {
    unsigned long long first;
    std::initializer_list<Color> colors;
};

ColorTable MakeDefaultColors()
{
    Family const families[] = {
        // Radio button: light below, rim; body from top to bottom when normal, rollover, down; disc
        // of the focus; dot, its shadow, shadow of the pressed body; label, disabled label
        {0, {White(0.75f), Level(38)}},
        {2, {White(), kFaceLow, White(), kOverLow, kDownLow, kDownHigh}},
        {8, {{0, 152 / 255.0f, 1, 0.74f}}},
        {9, {kText, White(0.7f), Black(0.2f), Black(0.9f), Black(0.55f)}},
        // Level meter: its edge
        {14, {Level(244, 0.5f), Level(223, 0.5f)}},
        // Rings of the focus and of the default button
        {18, {kFocus, kStrongOutline}},
        // Button outlines: normal, down, rollover, rollover and down, disabled and down
        {20, {kOutline, kStrongOutline, kStrongOutline, kStrongOutline, kDimOutline}},
        // Button faces. Normal and rollover ones run from the lower end up, the others down. By
        // state: normal, down, rollover, rollover and down, disabled, disabled and down
        {29,
            {kFaceLow, kFaceHigh, kDownLow, kDownHigh, kOverLow, kOverHigh, Grey(0.77f),
                Grey(0.86f)}},
        {37, {kDimHigh, kDimLow, kDownHigh, kDimLow}},
        {47, {kDimOutline}},
        // Button labels: normal, down, rollover, rollover and down, disabled, disabled and down;
        // their shadows: enabled, disabled
        {49, {Level(77), Level(51), Level(64), Level(77), Level(128), Level(51, 0.4f)}},
        {55, {White(0.5f), White(0.4f)}},
        // Popup: the middle and the outer lines of its divider; the arrow's tip, base and shadow
        {57, {Black(0.3f), Black(0.35f), Black(0.4f), Black(0.12f)}},
        {61, {White(0.5f), White(0.6f), White(0.3f), White(0.25f)}},
        {65, {Grey(0.3f), Grey(0.2f), Grey(0.2f), kDimText}},
        {69, {kText, Grey(0.1f), Grey(0.1f), kDimText}},
        {73, {White(0.7f), White(0.8f), White(0.4f), White(0.4f)}},
        // Check box, from the face through the inner edge and the outline to the rim
        {77,
            {kFaceHigh, kFaceLow, White(), Grey(0.9f), kOutline, kOutline, kShadeAbove,
                kLightBelow}},
        {85,
            {kOverLow, kOverHigh, kFaceHigh, White(), kStrongOutline, kStrongOutline, kShadeAbove,
                kLightBelow}},
        {93,
            {kDownHigh, kDownLow, Grey(0.74f), Grey(0.6f), kStrongOutline, kStrongOutline,
                kShadeAbove, kLightBelow}},
        {101,
            {kDimHigh, kDimLow, Grey(0.92f), Grey(0.88f), Grey(0.66f), Grey(0.66f), Black(0.03f),
                White(0.4f)}},
        // Its marks: the bar, enabled and disabled; the check; what surrounds them
        {109, {Level(51), Grey(0.1f), Level(51, 0.5f), Grey(0.1f, 0.5f)}},
        {113, {Level(51), Black(1), Level(51, 0.5f), Black(0.5f)}},
        {117, {White(0.5f), White(0.5f), White(0.3f), White(0.25f)}},
        {121, {White(0.9f), White(0.8f), White(0.6f), White(0.45f)}},
        // Scroll bar: trough, dimmed; its inner shades at the top, bottom, left and right; edge,
        // dimmed
        {125, {Grey(0.79f), Grey(0.84f), Black(0.06f), Black(0.02f), Black(0.06f), Black(0.02f)}},
        {131, {Grey(0.68f), Grey(0.76f)}},
        // Scroll arrows: face, pressed; rim, pressed; separator, pressed
        {133, {kFaceLow, kFaceHigh, kDownHigh, kDownLow}},
        {137, {Grey(0.8f), White(), Grey(0.66f), Grey(0.74f), kSoftLine, kOutline}},
        // Scroll thumb: face, rim from below, outline; each normal, rollover, pressed
        {143, {Grey(0.92f), Grey(0.98f), Grey(0.78f)}},
        {146, {Grey(0.86f), White(), Grey(0.94f), White(), Grey(0.7f), Grey(0.8f)}},
        {152, {kOutline, kStrongOutline, kStrongOutline}},
        // Arrow glyph: top and bottom, the same of its other look, the shadows of both
        {155, {Grey(0.3f), kText, Grey(0.45f), Grey(0.35f), White(0.6f), White(0.4f)}},
        {161, {kFocus}},
        // Slider frame: rim; outline when dimmed; inner frame, dimmed; well; two lines
        {162,
            {kShadeAbove, kLightBelow, kDimOutline, kOutline, kOutline, Grey(0.66f), Grey(0.66f)}},
        {169, {Grey(0.9f), Grey(0.9f), White(0.2f), White(0.2f)}},
        // Slider track: rim, dimmed; edge, inside and shade, each with its dimmed look
        {173, {White(0.35f), White(0.35f), White(0.25f), White(0.25f)}},
        {177, {kOutline, kSoftLine, Grey(0.72f), Grey(0.8f), Black(0.15f), Black(0.06f)}},
        // Divider: its dark and its light line
        {183, {kSoftLine, Grey(0.96f)}},
        // Slider thumb: outline, disabled; face, highlight and shadow, each when normal, disabled,
        // down, rollover; inner shadow, disabled; focus
        {185, {kOutline, Grey(0.35f), Grey(0.66f), Grey(0.62f)}},
        {189, {kFaceLow, kFaceHigh, kDimLow, kDimHigh, kDownLow, kDownHigh, kOverLow, kOverHigh}},
        {197, {White(0.9f), White(0.4f), White(0.2f), White()}},
        {201, {Black(0.2f), Black(0.06f), Black(0.15f), Black(0.25f), Black(0.08f), Black(0.03f)}},
        {207, {kFocus}},
        // Group box: its line and the light beside it
        {208, {kSoftLine, White(0.7f)}},
        // Text field: rim from below, outline, inner shade from above; the same disabled
        {210, {White(0.75f), kShadeAbove, kOutline, Grey(0.8f), Grey(0.97f)}},
        {215, {White(0.4f), Black(0.03f), Grey(0.68f), Grey(0.88f), Grey(0.91f)}},
        // Hot text and its underline: normal, rollover, disabled, focused; what fills its focus
        {220, {kLink, {0, 0.28f, 0.52f, 1}, kDimText, kLink}},
        {224, {Faded(kLink, 0.6f), {0, 0.28f, 0.52f, 1}, Faded(kDimText, 0.6f), kLink}},
        {228, {Faded(kFocus, 0.35f)}},
        // Label behind a hot number: disabled, rollover, normal
        {229, {kDimText, kText, Grey(0.25f)}},
        // List: border, background, selection, highlight, dividers of items; text when normal,
        // selected, highlighted
        {232, {kSoftLine, kPaper, kChosen, {0, 0, 0.8f, 1}, Grey(0.8f)}},
        {240, {kFineLine, kText, Grey(0.08f), White()}},
        // Tree: frames while something is dragged over it; rows inside rows
        {244, {kAccent, kFocus, Grey(0.935f)}},
        // Header: outer and inner gradient from below; separator and the light beside it; title and
        // its shadow; column under way and its frame
        {247, {Grey(0.76f), White(), Grey(0.84f), Grey(0.94f), kSoftLine, White(0.7f)}},
        {253, {Grey(0.2f), White(0.6f), Faded(kFocus, 0.3f), kAccent}},
        // Level meter: frame, bar, shade of the clip separator; green, red, yellow zones
        {257, {Grey(0.45f), Grey(0.45f), Grey(0.65f), Black(0.1f)}},
        {262,
            {{2 / 255.0f, 116 / 255.0f, 1 / 255.0f, 1}, {2 / 255.0f, 164 / 255.0f, 1 / 255.0f, 1},
                {1, 46 / 255.0f, 28 / 255.0f, 1}, {1, 86 / 255.0f, 55 / 255.0f, 1},
                {176 / 255.0f, 210 / 255.0f, 2 / 255.0f, 1}}},
        // Progress bar: rim from below, outline, light at the foot, two shades at the top, trough,
        // bar from above. The trough also shows that a tool is down.
        {268,
            {kLightBelow, kShadeAbove, kOutline, Grey(0.82f), Grey(0.74f), Grey(0.7f),
                Grey(0.78f)}},
        {275, {kFocus, kAccent}},
        // Window; text fields, disabled; their text, disabled; labels, disabled
        {277, {kWindow, White(), Grey(0.91f), Grey(0.1f), Grey(0.42f), kText, kDimText}},
        // Tabs: edge, face of the front tab from above, edge and face of the others; edge of the
        // front tab with the focus; line below the others, which is also the foot of the well, and
        // its top
        {284, {Grey(0.55f), Grey(0.94f), kWindow, kSoftLine, Grey(0.79f), Grey(0.74f)}},
        {290, {{1, 187 / 255.0f, 0, 1}, Grey(0.74f), kWindow}},
        {293, {Black(0.35f), Black(0.75f)}},
        // Section headers
        {301, {Grey(0.76f)}},
        // Rulers: background and marks
        {304, {Grey(0.85f), Grey(0.12f)}},
        // The alpha of this one is the opacity of disabled pictures.
        {306, {Black(0.5f)}},
        // Shadows of labels, disabled; ring of a disabled default button
        {307, {White(0.5f), White(0.35f), kDimOutline}},
        // Knob: disc and face from above, face under the pointer, shadow; outline; unknown value,
        // indicator, centre
        {310, {White(), Grey(0.74f), Grey(0.95f), Grey(0.82f), White(), Grey(0.88f)}},
        {316, {Black(0.05f), Black(0.3f), kOutline, kOutline, kText, kText}},
        // Tree: background; frame with and without the focus; text of progress rows; marquee
        {322, {kPaper, kFocus, kSoftLine, Grey(0.25f), Faded(kAccent, 0.25f)}},
        // Tree rows: lines of columns and rows, branches; chosen row, frame of the chosen cell;
        // foot of the header, drop mark; row and gap under a drag
        {328,
            {kFineLine, kFineLine, kSoftLine, kChosen, kAccent, kSoftLine, kAccent,
                Faded(kFocus, 0.35f), kAccent}},
        {337, {kError}},
        // The alpha of this one is that of a disclosure triangle with the focus.
        {338, {Black(0.75f)}},
        // Thumbs of colour ramps: dark, light
        {339, {kText, White()}},
        // Buttons that show a choice: normal, rollover, down, disabled; outlines
        {341, {{0.58f, 0.78f, 0.91f, 1}, {0.74f, 0.88f, 0.97f, 1}}},
        {343, {{0.66f, 0.84f, 0.95f, 1}, {0.82f, 0.93f, 0.99f, 1}}},
        {345, {{0.45f, 0.66f, 0.8f, 1}, {0.56f, 0.76f, 0.89f, 1}}},
        {347, {{0.78f, 0.83f, 0.87f, 1}, {0.83f, 0.88f, 0.91f, 1}}},
        {356, {{0.12f, 0.4f, 0.58f, 1}, kDimOutline}},
        // Flyout menus: rows, chosen row, border
        {366, {kPaper, kChosen, kSoftLine}},
        // Pins: frame, free, chosen, when disabled and enabled
        {369, {Grey(0.66f), kDimHigh, Grey(0.6f), kOutline, kPaper, kAccent}},
        // Brush preview: border, background, tip, its variations
        {375, {kSoftLine, kPaper, kText, Grey(0.15f, 0.35f)}},
        // Stars: outline, filled, empty
        {379, {Grey(0.4f), kFocus, kAccent, Grey(0.97f), Grey(0.85f)}},
        {384, {kAccent}},

        // Custom controls. Text; text field: fill, rim, outline of every control when it is down,
        // inner shade; text and its shadow
        {10001, {kOnDark, {0.66f, 0.69f, 0.73f, 1}}},
        {10003,
            {kDarkField, White(0.08f), Black(0.3f), kDark, {0.1f, 0.11f, 0.13f, 1}, kDarkField}},
        {10009, {kOnDark, Black(0.6f)}},
        {10021, {{0.11f, 0.12f, 0.14f, 1}}},
        // Faces that show a choice: rollover, down, normal; others: rollover and down, rollover,
        // down, normal
        {10029, {kDarkChosenHigh, kFocus, kDark, kDarkChosen, kDarkChosen, kDarkChosenHigh}},
        {10035,
            {kDark, kDarkFace, kDarkOver, kDarkOverHigh, kDark, kDarkFace, kDarkFace,
                kDarkFaceHigh}},
        // Popup arrow: normal, under the pointer, shadow
        {10043, {{0.8f, 0.82f, 0.85f, 1}, White(), kDark}},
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
