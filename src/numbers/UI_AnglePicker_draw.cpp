#include "DialPainter.h"
#include "zylui/numbers/UI_AnglePicker.h"
#include "zylui/ui/InputCapture.h"

namespace zylui::controls {

using namespace drawbot;

namespace {

void DrawDial(ui::Theme const& theme, Flags<ULong32> state, bool valueUnknown, double angle,
    RectT<float> const& bounds, Drawbot* drawbot, ColorChangeMap const* map)
{
    constexpr float kRadius = 0.45f;

    if (bounds.IsEmpty())
        return;
    ScSaveSurfaceState const saved(drawbot->GetSurface());
    drawbot->GetSurface()->SetAntiAliasPolicy(kAntiAliasHigh);
    DialPainter const painter{drawbot, theme, bounds, state, /*map=*/nullptr};
    bool const isRollover =
        state.IsSet(kControlStateRollover) && !state.IsSet(kControlStateDisabled);
    ui::UI_Color const lines[] = {ui::kColorCheckboxRim,
        state.IsSet(kControlStateFocused) ? ui::kColorFocusRing : ui::kColorButtonOutline};
    PathP const disc = painter.GetDisc(kRadius);
    painter.Fill(disc,
        UI_GetColorFromChangeMap(
            isRollover ? ui::kColorCheckboxRollover : ui::kColorCheckbox, map));
    for (ui::UI_Color const color : lines)
        painter.Stroke(disc, color);
    for (ui::UI_Color const color : lines)
        painter.Fill(painter.GetDisc(0.03f), color);
    if (valueUnknown)
        painter.Stroke(painter.GetDisc(0.3f), ui::kColorCheckboxBar, /*isDotted=*/true);
    else
        painter.DrawHand(angle, kRadius - 0.5f / bounds.Width(), ui::kColorButtonOutline);
}

} // namespace

PointT<float> UI_AnglePicker::UI_GetRecommendedSize(Drawbot*) const
{
    return {kRecommendedSize, kRecommendedSize};
}

Flags<ULong32> UI_AnglePicker::GetDialState_() const
{
    Flags<ULong32> state = GetControlState(true);
    if (IsCaptured(ui::UI_NodeManager::GetConst()->GetInputCapture()))
        state.Set(kControlStateRollover);
    return state;
}

void UI_AnglePicker::UI_Draw(Drawbot* drawbot) const
{
    double const angle = 360 - mOrigin + (mIsCounterclockwise ? -GetValue() : GetValue());
    DrawDial(*UI_GetCurrentTheme(), GetDialState_(), IsValueUnknown(), angle, GetDialRect_(),
        drawbot, &GetColorChangeMap());
    UI_Node::UI_Draw(drawbot);
}

void UI_AnglePicker::Draw(Flags<ULong32> state, bool valueUnknown, double angle, bool, float,
    RectT<float> const& bounds, PointT<float> const&, Drawbot* drawbot, ColorChangeMap const* map)
{
    DrawDial(ui::Theme::Get(), state, valueUnknown, angle, bounds, drawbot, map);
}

} // namespace zylui::controls
