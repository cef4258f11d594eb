#include "zylui/controls/DrawCheckbox.h"
#include "zylui/themes/DefaultTheme.h"

#include "zylui/drawbot/DrawingUtils.h"

#include <initializer_list>

namespace zylui::controls {

using namespace drawbot;

namespace {

// Two shapes in a square with sides of 1, one inside the other. The gradient of the inner one runs
// down from the top to the bottom.
struct Mark {
    std::initializer_list<PointT<float>> outline, inner;
    float top, bottom;
};

constexpr Mark kBar = {
    {{0.2144f, 0.3572f}, {0.7856f, 0.3572f}, {0.7856f, 0.6428f}, {0.2144f, 0.6428f}},
    {{0.2144f, 0.4286f}, {0.7856f, 0.4286f}, {0.7856f, 0.5714f}, {0.2144f, 0.5714f}}, 0.4286f,
    0.5714f};

constexpr Mark kCheck = {
    {{0.1429f, 0.3571f}, {0.4286f, 0.3571f}, {0.5f, 0.4286f}, {0.7381f, 0.0714f},
        {0.9286f, 0.0714f}, {0.9286f, 0.2939f}, {0.5f, 0.8169f}},
    {{0.2143f, 0.3571f}, {0.3571f, 0.3571f}, {0.5f, 0.5226f}, {0.8266f, 0.0714f}, {1, 0.0714f},
        {0.5f, 0.7143f}},
    0.0714f, 0.8169f};

struct MarkColors {
    ui::UI_Color top, bottom, outline;
};

MarkColors GetMarkColors(Flags<ULong32> state, bool isBar)
{
    bool const disabled = state.IsSet(kControlStateDisabled);
    int const place = disabled               ? 3
        : state.IsSet(kControlStateDown)     ? 2
        : state.IsSet(kControlStateRollover) ? 1
                                             : 0;
    ui::UI_Color const top =
        (isBar ? ui::kColorCheckboxBar : ui::kColorCheckboxCheck) + (disabled ? 2 : 0);
    return {
        top, top + 1, (isBar ? ui::kColorCheckboxBarEdge : ui::kColorCheckboxCheckEdge) + place};
}

PathP FormShape(Drawbot* drawbot, std::initializer_list<PointT<float>> const& points)
{
    PathP path(drawbot->GetSupplier());
    utils::FormPolygon(path, points);
    return path;
}

} // namespace

void DrawCheckbox::Draw(Flags<ULong32> state, RectT<float> const& rect, PointT<float> const&,
    Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme, ColorChangeMap const*) const
{
    ui::Theme const& look = ui::ThemeOrDefault(theme);
    bool const isBar = mValueUnknown || mValue == kCheckboxMixed;
    if (rect.IsEmpty() || (mValue == kCheckboxOff && !isBar))
        return;

    SurfaceInterface* const surface = drawbot->GetSurface();
    ScSaveSurfaceState const saved(surface);
    surface->SetAntiAliasPolicy(kAntiAliasNormal);
    surface->Transform(
        MatrixT<float>(true).Scale(rect.Width(), rect.Height(), 0, 0).Translate(rect.GetOrigin()));

    Mark const& mark = isBar ? kBar : kCheck;
    MarkColors const colors = GetMarkColors(state, isBar);
    utils::FillPath(drawbot, FormShape(drawbot, mark.outline), look.GetColor(colors.outline));
    utils::FillPathWithGradient(drawbot, {0, mark.top, 1, mark.bottom - mark.top},
        FormShape(drawbot, mark.inner), look.GetColor(colors.top), look.GetColor(colors.bottom),
        0.5374f, -90);
}

} // namespace zylui::controls
