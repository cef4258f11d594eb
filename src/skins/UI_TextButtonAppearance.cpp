/*
 * Draws a button's label as two passes of the same text, a shadow and then the text itself.
 * DrawButtonLabelAppearance() uses the surface as it finds it, while DrawTextButtonAppearance()
 * saves the surface state, sets the anti-alias policy and calls it with full opacity.
 */
#include "zylui/controls/UI_TextButtonAppearance.h"
#include "zylui/themes/DefaultTheme.h"

#include "zylui/controls/ControlTypes.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/drawbot/ShapeHelpers.h"

namespace zylui::controls {

using namespace drawbot;

namespace {

// Disabled goes before rollover, and either is combined with down: all three together give the
// colour for disabled and down.
ui::UI_Color GetTextColor(Flags<ULong32> state)
{
    bool const down = state.IsSet(kControlStateDown);
    if (state.IsSet(kControlStateDisabled))
        return down ? ui::kColorButtonLabelDisabledDown : ui::kColorButtonLabelDisabled;
    if (state.IsSet(kControlStateRollover))
        return down ? ui::kColorButtonLabelRolloverDown : ui::kColorButtonLabelRollover;
    return down ? ui::kColorButtonLabelDown : ui::kColorButtonLabel;
}

} // namespace

void DrawButtonLabelAppearance(Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
    Flags<ULong32> const& state, RectT<float> const& rect, PointT<float> const& offset,
    wchar_t const* text, float fontSize, float indent, TextAlignment alignment, float opacity,
    ColorChangeMap const* colorChangeMap, bool allowMnemonics, bool displayMnemonics,
    std::size_t mnemonicLocation)
{
    ui::Theme const& look = ui::ThemeOrDefault(theme);
    if (!text || !*text || fontSize == 0)
        return;

    FontP const font(drawbot->GetSupplier(), look.GetFontName(0).c_str(), nullptr, fontSize);
    // This is the point the alignment refers to, so a centred label has no use for the indent. In
    // a rect from 10 to 110 with an indent of 4, x is 14 for left, 106 for right and 60 for
    // centred text.
    float const x = alignment == kTextLeft ? rect.Left() + indent
        : alignment == kTextRight          ? rect.Right() - indent
                                           : rect.GetCenter().x;
    PointT<float> const anchor = PointT<float>(x, GetFontBaseline(font, rect)) + offset;

    auto const drawAt = [&](PointT<float> const& point, ui::UI_Color colorID) {
        // The map goes before the theme. Opacity multiplies the alpha of the colour: 0.5 of 0.5
        // leaves 0.25.
        ColorRGBA color = look.GetColor(UI_GetColorFromChangeMap(colorID, colorChangeMap));
        color.SetAlpha(color.GetAlpha() * opacity);
        BrushP const brush(drawbot->GetSupplier(), color);
        // Without mnemonics the two other mnemonic parameters have no effect.
        if (allowMnemonics) {
            utils::DrawStringWithOptionalUnderline(drawbot, brush, font,
                PenP(drawbot->GetSupplier(), color, 1), text, point, alignment, kTruncateNone, 0,
                displayMnemonics, mnemonicLocation);
        } else {
            drawbot->GetSurface()->DrawString(
                brush, font, text, point, alignment, kTruncateNone, 0);
        }
    };
    // The shadow has to come first to lie under the text. Both start from the anchor, so offset
    // moves them together.
    drawAt(OffsetPointY(anchor, look.GetTextShadowOffset()),
        state.IsSet(kControlStateDisabled) ? ui::kColorButtonLabelShadowDisabled
                                           : ui::kColorButtonLabelShadow);
    drawAt(anchor, GetTextColor(state));
}

bool DrawTextButtonAppearance(Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
    Flags<ULong32> const& state, RectT<float> const& rect, PointT<float> const& offset,
    wchar_t const* text, float fontSize, float indent, TextAlignment alignment,
    ColorChangeMap const* colorChangeMap, bool allowMnemonics, bool displayMnemonics,
    std::size_t mnemonicLocation)
{
    ScSaveSurfaceState const saved(drawbot->GetSurface());
    drawbot->GetSurface()->SetAntiAliasPolicy(kAntiAliasNormal);
    DrawButtonLabelAppearance(drawbot, theme, state, rect, offset, text, fontSize, indent,
        alignment, /*opacity=*/1, colorChangeMap, allowMnemonics, displayMnemonics,
        mnemonicLocation);
    // The result doesn't tell whether there was a text to draw.
    return true;
}

} // namespace zylui::controls
