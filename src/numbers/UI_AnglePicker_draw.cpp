#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/ShapeHelpers.h"
#include "zylui/numbers/UI_AnglePicker.h"
#include "zylui/themes/Theme.h"
#include "zylui/ui/InputCapture.h"

#include <cmath>

namespace zylui::controls {

using namespace drawbot;

namespace {

constexpr float kDiscRadius = 0.45f; // of the dial's size

void DrawDial(ui::Theme const& theme, Flags<ULong32> state, bool valueUnknown, double angle,
    RectT<float> const& bounds, Drawbot* drawbot, ColorChangeMap const* map)
{
    constexpr double kRadians = 3.14159265358979323846 / 180;

    if (bounds.IsEmpty())
        return;
    SurfaceInterface* const surface = drawbot->GetSurface();
    SupplierInterface const* const supplier = drawbot->GetSupplier();
    ScSaveSurfaceState const saved(surface);
    surface->SetAntiAliasPolicy(kAntiAliasHigh);

    bool const isDisabled = state.IsSet(kControlStateDisabled);
    float const opacity = isDisabled ? theme.GetColor(ui::kColorDisabledOpacity).GetAlpha() : 1;
    auto const getColor = [&](ui::UI_Color id) {
        ColorRGBA color = theme.GetColor(id);
        color.SetAlpha(color.GetAlpha() * opacity);
        return color;
    };
    PointT<float> const center = bounds.GetCenter();
    auto const makeDisc = [&](float radius) {
        PathP path(supplier);
        PointT<float> const half(bounds.Width() * radius, bounds.Height() * radius);
        GetEllipsePath(supplier, {center - half, half + half}, &path);
        return path;
    };
    bool const isRollover = state.IsSet(kControlStateRollover) && !isDisabled;
    ColorRGBA const fill = getColor(UI_GetColorFromChangeMap(
        isRollover ? ui::kColorCheckboxRollover : ui::kColorCheckbox, map));
    ColorRGBA const underlay = getColor(ui::kColorCheckboxRim);
    ColorRGBA const frame =
        getColor(state.IsSet(kControlStateFocused) ? ui::kColorFocusRing : ui::kColorButtonOutline);

    PathP const disc = makeDisc(kDiscRadius);
    PathP const dot = makeDisc(0.03f);
    surface->FillPath(BrushP(supplier, fill), disc, kFillWinding);
    for (ColorRGBA const& color : {underlay, frame})
        surface->StrokePath(PenP(supplier, color, 1), disc);
    for (ColorRGBA const& color : {underlay, frame})
        surface->FillPath(BrushP(supplier, color), dot, kFillWinding);

    if (valueUnknown) {
        constexpr float kDots[] = {1, 1};
        PenP pen(supplier, getColor(ui::kColorCheckboxBar), 1);
        pen->SetDashArray(kDots, 2);
        surface->StrokePath(pen, makeDisc(0.3f));
        return;
    }
    auto const getEnd = [&](float size, double along) {
        return static_cast<float>((size * kDiscRadius - 0.5f) * along);
    };
    PathP hand(supplier);
    hand->MoveTo(center);
    hand->LineTo(center
        + PointT<float>(getEnd(bounds.Width(), std::cos(angle * kRadians)),
            getEnd(bounds.Height(), std::sin(angle * kRadians))));
    surface->StrokePath(PenP(supplier, getColor(ui::kColorButtonOutline), 1), hand);
}

} // namespace

PointT<float> UI_AnglePicker::UI_GetRecommendedSize(Drawbot*) const
{
    return {kRecommendedSize, kRecommendedSize};
}

void UI_AnglePicker::UI_Draw(Drawbot* drawbot) const
{
    Flags<ULong32> state = GetControlState(true);
    if (IsCaptured(ui::UI_NodeManager::GetConst()->GetInputCapture()))
        state.Set(kControlStateRollover);
    double const angle = 360 - mOrigin + (mIsCounterclockwise ? -GetValue() : GetValue());
    DrawDial(*UI_GetCurrentTheme(), state, IsValueUnknown(), angle, GetDialRect(), drawbot,
        &GetColorChangeMap());
    UI_Node::UI_Draw(drawbot);
}

void UI_AnglePicker::Draw(Flags<ULong32> state, bool valueUnknown, double angle, bool, float,
    RectT<float> const& bounds, PointT<float> const&, Drawbot* drawbot, ColorChangeMap const* map)
{
    DrawDial(ui::Theme::Get(), state, valueUnknown, angle, bounds, drawbot, map);
}

} // namespace zylui::controls
