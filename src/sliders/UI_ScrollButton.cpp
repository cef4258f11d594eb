#include "zylui/sliders/UI_ScrollButton.h"
#include "zylui/themes/DefaultTheme.h"

#include "zylui/drawbot/DrawingUtils.h"

namespace zylui::controls {

using namespace drawbot;

UI_ScrollButton::UI_ScrollButton(bool isUpOrLeft, bool isVertical, bool)
    : mIsUpOrLeft(isUpOrLeft)
    , mIsVertical(isVertical)
{
    UI_SetNodeID("UI_ScrollButton");
}

void UI_ScrollButton::UI_Draw(Drawbot* drawbot) const
{
    Flags<ULong32> const state = GetControlState(true);
    PointT<float> offset = GetContentOffset();
    if (state.IsSet(kControlStateDown))
        offset = offset + GetDownOffset();
    Draw(state, GetDefaultAppearance(), GetStrokeSizes().first, GetCornerRadius(),
        UI_GetLocalRectF(false), offset, mIsUpOrLeft, mIsVertical,
        DrawScrollButton(mIsUpOrLeft, mIsVertical), &GetColorChangeMap(), drawbot,
        UI_GetCurrentTheme(), /*arrowsTogether=*/false);
}

void UI_ScrollButton::UI_MouseOverChanged()
{
    UI_Button::UI_MouseOverChanged();
    if (ui::UI_Node* const bar = UI_GetParentNode())
        bar->UI_InvalidateAll(); // the line and the shade lie beside it
}

void UI_ScrollButton::Draw(Flags<ULong32> state, bool, float, float, RectT<float> const& rect,
    PointT<float> const& contentOffset, bool isUpOrLeft, bool isVertical,
    DrawButtonFace const& face, ColorChangeMap const*, Drawbot* drawbot,
    boost::intrusive_ptr<ui::Theme> theme, bool)
{
    ui::Theme const& look = ui::ThemeOrDefault(theme);
    ScSaveSurfaceState const saved(drawbot->GetSurface());
    drawbot->GetSurface()->SetAntiAliasPolicy(kAntiAliasNormal);

    RectT<float> const body = InsetRect(rect, 1.f);
    bool const down = state.IsSet(kControlStateDown);
    if (state.IsClear(kControlStateDisabled) && (down || state.IsSet(kControlStateRollover))) {
        // The arrow is parted from the track by a line and, for the first one, by a shade.
        auto const fillBeside = [&](float distance, ui::UI_Color color) {
            float const side = isUpOrLeft ? distance : -1 - distance;
            RectT<float> const line = isVertical
                ? RectT<float>(
                    body.Left(), (isUpOrLeft ? body.Bottom() : body.Top()) + side, body.Width(), 1)
                : RectT<float>(
                    (isUpOrLeft ? body.Right() : body.Left()) + side, body.Top(), 1, body.Height());
            drawbot->GetSurface()->PaintRect(look.GetColor(color), line);
        };
        if (isUpOrLeft)
            fillBeside(1, ui::kColorScrollTrackLeft);
        fillBeside(0, down ? ui::kColorScrollButtonSeparatorDown : ui::kColorScrollButtonSeparator);
        ui::UI_Color const rim = down ? ui::kColorScrollButtonRimDown : ui::kColorScrollButtonRim;
        ui::UI_Color const inside =
            down ? ui::kColorScrollButtonFaceDown : ui::kColorScrollButtonFace;
        utils::DrawGradient(drawbot, body, look.GetColor(rim), look.GetColor(rim + 1), 0.39f, 90);
        utils::DrawGradient(drawbot, InsetRect(body, 1.f), look.GetColor(inside),
            look.GetColor(inside + 1), down ? 0.63f : 0.4f, 90);
    }
    face.Draw(state, body, contentOffset, drawbot, theme, nullptr);
}

void DrawScrollButton::Draw(Flags<ULong32> state, RectT<float> const& rect, PointT<float> const&,
    Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme, ColorChangeMap const*) const
{
    ScSaveSurfaceState const saved(drawbot->GetSurface()); // the glyph changes the transform
    utils::DrawArrowGlyph(
        state.IsSet(kControlStateDisabled), mIsVertical, mIsUpOrLeft, rect, drawbot, theme);
}

} // namespace zylui::controls
