#include "DialPainter.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/numbers/UI_Knob.h"

namespace zylui::controls {

using namespace drawbot;

namespace {

void DrawKnob(ui::Theme const& theme, Flags<ULong32> state, bool valueUnknown, double value,
    RectT<float> const& bounds, Drawbot* drawbot, ColorChangeMap const* map, bool drawIndicator)
{
    if (bounds.IsEmpty())
        return;
    ScSaveSurfaceState const saved(drawbot->GetSurface());
    drawbot->GetSurface()->SetAntiAliasPolicy(kAntiAliasHigh);
    DialPainter const painter{drawbot, theme, bounds, state, map};
    auto const shade = [&](PathP const& path, float from, float to, ui::UI_Color firstColor) {
        utils::HandleGradient(drawbot, path, painter.At(0.5f, from), painter.At(0.5f, to),
            painter.GetColor(firstColor), painter.GetColor(firstColor + 1));
    };
    bool const isDisabled = state.IsSet(kControlStateDisabled);
    bool const isRollover = state.IsSet(kControlStateRollover) && !isDisabled;
    PathP const disc = painter.GetDisc(0.45f);
    PathP const face = painter.GetDisc(0.3f);

    shade(painter.GetDisc(0.48f, 0.52f), 0, 1.1f, ui::kColorKnobShadow);
    if (state.IsSet(kControlStateFocused) && !isDisabled)
        painter.Stroke(painter.GetDisc(0.48f), ui::kColorFocusRing);
    shade(disc, 0.05f, 0.95f, ui::kColorKnob);
    painter.Stroke(disc, ui::kColorKnobOutline);
    shade(face, 0.05f, 0.95f, isRollover ? ui::kColorKnobFaceRollover : ui::kColorKnobFace);

    if (!drawIndicator)
        return;
    painter.Fill(painter.GetDisc(0.03f), ui::kColorKnobCenter);
    if (valueUnknown)
        painter.Stroke(face, ui::kColorKnobUnknown, /*isDotted=*/true);
    else
        painter.DrawHand(value - 90, 0.4f, ui::kColorKnobIndicator);
}

} // namespace

void UI_Knob::UI_Draw(Drawbot* drawbot) const
{
    DrawKnob(*UI_GetCurrentTheme(), GetDialState_(), IsValueUnknown(), GetValue(), GetDialRect_(),
        drawbot, &GetColorChangeMap(), /*drawIndicator=*/true);
    UI_Node::UI_Draw(drawbot);
}

void UI_Knob::Draw(Flags<ULong32> state, bool valueUnknown, double value, bool, float,
    RectT<float> const& bounds, PointT<float> const&, Drawbot* drawbot, ColorChangeMap const* map,
    bool drawIndicator)
{
    DrawKnob(ui::Theme::Get(), state, valueUnknown, value, bounds, drawbot, map, drawIndicator);
}

} // namespace zylui::controls
