#include "zylui/controls/DrawHotTextParameters.h"
#include "zylui/controls/UI_HotText.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/drawbot/OSSupplier.h"
#include "zylui/drawbot/ShapeHelpers.h"
#include "zylui/themes/DefaultTheme.h"

namespace zylui::controls {

using namespace drawbot;
using zylcore::geom::RoundToInt;

namespace {

struct StateColors {
    ui::UI_Color normal, rollover, disabled, focused;
};

constexpr StateColors MakeStateColors(ui::UI_Color normal)
{
    return {normal, normal + 1, normal + 2, normal + 3};
}

constexpr StateColors kTextColors = MakeStateColors(ui::kColorHotText);
constexpr StateColors kUnderlineColors = MakeStateColors(ui::kColorHotTextUnderline);
constexpr StateColors kLabelColors{
    ui::kColorText, ui::kColorText, ui::kColorTextDisabled, ui::kColorText};

ui::UI_Color GetColorID(StateColors const& colors, DrawParameters const& params)
{
    return params.IsDisabled() ? colors.disabled
        : params.IsFocused()   ? colors.focused
        : params.IsRollover()  ? colors.rollover
                               : colors.normal;
}

} // namespace

DrawHotTextParameters::DrawHotTextParameters(UI_HotText const* control)
    : DrawParameters(control)
    , DrawTextControlBaseParameters(control)
{
    if (!control)
        return;
    SetRectF(control->GetTextDrawableRect());
    mHotText.text = control->GetText();
    mHotText.label = control->GetLabelText();
    mHotText.labelSpacing = control->mLabelSpacing;
    mHotText.alignment = control->GetAlignment();
    InitializeColors(control);
}

void DrawHotTextParameters::InitializeColors(ui::UI_Node const* node)
{
    auto const getColor = [&](StateColors const& colors) {
        return node->GetThemeColor(
            UI_GetColorFromChangeMap(GetColorID(colors, *this), GetColorChangeMap()));
    };
    mColors = Colors_{getColor(kTextColors), getColor(kUnderlineColors), getColor(kLabelColors)};
}

ColorRGBA DrawHotTextParameters::GetTextColor() const
{
    return mColors ? mColors->text : GetColor(GetColorID(kTextColors, *this));
}

ColorRGBA DrawHotTextParameters::GetTextUnderlineColor() const
{
    return mColors ? mColors->underline : GetColor(GetColorID(kUnderlineColors, *this));
}

ColorRGBA DrawHotTextParameters::GetLabelTextColor() const
{
    return mColors ? mColors->label : GetColor(GetColorID(kLabelColors, *this));
}

void UI_HotText::UI_Draw(Drawbot* drawbot) const
{
    if (!mText.empty()) {
        DrawHotTextParameters params(this);
        params.SetAllowMnemonics(false);
        Draw(params, drawbot);
    }
    UI_Node::UI_Draw(drawbot);
}

namespace {

// Dots below the text, on whole pixels where a unit is a pixel
void DrawUnderline(RectT<float> const& text, float baseline, ControlAlignment alignment,
    ColorRGBA const& color, Drawbot* drawbot)
{
    SurfaceInterface* const surface = drawbot->GetSurface();
    MatrixT<float> matrix(true);
    surface->GetTransform(&matrix);
    auto const isUnscaled = [&](int row) {
        float const x = matrix[row][0], y = matrix[row][1];
        return zylcore::geom::NearlyEqual(x * x + y * y, 1.f, 1e-12f);
    };
    if (isUnscaled(0) && isUnscaled(1))
        surface->SetAntiAliasPolicy(kAntiAliasNone);

    auto const left = static_cast<float>(RoundToInt(text.Left()));
    auto const right = static_cast<float>(RoundToInt(text.Right()));
    float const y = static_cast<float>(RoundToInt(baseline)) + 2.5f;
    PointT<float> start(alignment == kAlignStart ? left + 0.5f : left - 0.5f, y);
    PointT<float> end(right + 1.5f, y);
    if (alignment == kAlignEnd) {
        start.x = right - 0.5f;
        end.x = left - 1.5f;
    }
    PathP path(drawbot->GetSupplier());
    path->MoveTo(start);
    path->LineTo(end);

    constexpr float kDots[] = {1, 1};
    constexpr float kShortDots[] = {0.5f, 1.5f}; // where the ends of dashes add to them
    bool const isOS = dynamic_cast<OSSupplier const*>(drawbot->GetSupplier());
    PenP pen(drawbot->GetSupplier(), color, 1);
    pen->SetDashArray(isOS ? kDots : kShortDots, 2);
    surface->StrokePath(pen, path);
}

} // namespace

void UI_HotText::Draw(DrawHotTextParameters const& params, Drawbot* drawbot)
{
    UTF16String const& text = params.GetTextString();
    if (text.empty() || params.GetFontSize() == 0)
        return;
    SupplierInterface const* const supplier = drawbot->GetSupplier();
    SurfaceInterface* const surface = drawbot->GetSurface();
    ScSaveSurfaceState const saved(surface);
    surface->SetAntiAliasPolicy(kAntiAliasNormal);
    RectT<float> const& rect = params.GetRectF();
    utils::ClipToRect(rect, drawbot);

    UTF16String const& label = params.GetLabelString();
    wchar_t const* const style =
        params.GetFontStyleName().empty() ? nullptr : params.GetFontStyleName().c_str();
    RectT<float> textRect, labelRect;
    UI_TextRectStatic(rect, params.GetControlAlignment(), text.c_str(),
        label.empty() ? nullptr : label.c_str(), params.GetFontSize(), supplier, params.GetTheme(),
        &textRect, &labelRect, style, params.GetLabelSpacing());

    if (params.IsFocused()) {
        RectT<float> fill = textRect;
        utils::DrawRect(
            drawbot, fill.InsetByEdges(-2, 0, -1, 0), params.GetColor(ui::kColorHotTextFocus));
    }

    FontP const font(supplier, ui::ThemeOrDefault(params.GetTheme()).GetFontName(0).c_str(), style,
        params.GetFontSize());
    float const baseline = GetFontBaseline(font, textRect);
    auto const drawAt = [&](UTF16String const& string, float x, TextAlignment alignment,
                            TextTruncation truncation, float width, ColorRGBA const& color) {
        utils::DrawStringWithOptionalUnderline(drawbot, BrushP(supplier, color), font,
            PenP(supplier, color, 1), string.c_str(), {x, baseline}, alignment, truncation, width,
            params.GetAllowMnemonics() && params.GetDisplayMnemonics(),
            params.GetMnemonicLocation());
    };
    drawAt(text, textRect.Left(), kTextLeft, params.GetTextTruncation(),
        rect.Width() - labelRect.Width(), params.GetTextColor());
    if (!label.empty())
        drawAt(label, labelRect.Right(), kTextRight, kTruncateNone, 0, params.GetLabelTextColor());
    if (!textRect.IsEmpty())
        DrawUnderline(textRect, baseline, params.GetControlAlignment(),
            params.GetTextUnderlineColor(), drawbot);
}

} // namespace zylui::controls
