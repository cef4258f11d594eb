#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/drawbot/ShapeHelpers.h"
#include "zylui/numbers/UI_Knob.h"
#include "zylui/themes/Theme.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/UI_NodeManager.h"

#include <cmath>

namespace zylui::controls {

using namespace drawbot;

namespace {

// Places and lengths are parts of the knob's size.
class KnobPainter {
public:
    KnobPainter(Drawbot* drawbot, ui::Theme const& theme, RectT<float> const& bounds,
        ColorChangeMap const* map, float opacity)
        : mDrawbot(drawbot)
        , mTheme(theme)
        , mBounds(bounds)
        , mMap(map)
        , mOpacity(opacity)
    {
    }

    PointT<float> At(float x, float y) const
    {
        return {mBounds.Left() + x * mBounds.Width(), mBounds.Top() + y * mBounds.Height()};
    }
    PathP GetDisc(float radius, float middle = 0.5f) const
    {
        PointT<float> const corner = At(0.5f - radius, middle - radius);
        PathP path(mDrawbot->GetSupplier());
        GetEllipsePath(
            mDrawbot->GetSupplier(), {corner, At(0.5f + radius, middle + radius) - corner}, &path);
        return path;
    }
    ColorRGBA GetColor(ui::UI_Color id) const
    {
        ColorRGBA color = mTheme.GetColor(UI_GetColorFromChangeMap(id, mMap));
        color.SetAlpha(color.GetAlpha() * mOpacity);
        return color;
    }

    // From one colour to the next one
    void Shade(PathP const& path, float from, float to, ui::UI_Color firstColor) const
    {
        utils::HandleGradient(mDrawbot, path, At(0.5f, from), At(0.5f, to), GetColor(firstColor),
            GetColor(firstColor + 1));
    }
    void Stroke(PathP const& path, ui::UI_Color color, bool isDashed = false) const
    {
        constexpr float kDots[] = {1, 1};
        PenP pen(mDrawbot->GetSupplier(), GetColor(color), 1);
        if (isDashed)
            pen->SetDashArray(kDots, 2);
        mDrawbot->GetSurface()->StrokePath(pen, path);
    }

private:
    Drawbot* mDrawbot;
    ui::Theme const& mTheme;
    RectT<float> mBounds;
    ColorChangeMap const* mMap;
    float mOpacity;
};

void DrawKnob(ui::Theme const& theme, Flags<ULong32> state, bool valueUnknown, double value,
    RectT<float> const& bounds, Drawbot* drawbot, ColorChangeMap const* map, bool drawIndicator)
{
    constexpr double kRadians = 3.14159265358979323846 / 180;
    constexpr float kFaceRadius = 0.3f;

    if (bounds.IsEmpty())
        return;
    ScSaveSurfaceState const saved(drawbot->GetSurface());
    drawbot->GetSurface()->SetAntiAliasPolicy(kAntiAliasHigh);
    bool const isDisabled = state.IsSet(kControlStateDisabled);
    KnobPainter const painter(drawbot, theme, bounds, map,
        isDisabled ? theme.GetColor(ui::kColorDisabledOpacity).GetAlpha() : 1);

    painter.Shade(painter.GetDisc(0.48f, 0.52f), 0, 1.1f, ui::kColorKnobShadow);
    if (state.IsSet(kControlStateFocused) && !isDisabled)
        painter.Stroke(painter.GetDisc(0.48f), ui::kColorFocusRing);
    PathP const disc = painter.GetDisc(0.45f);
    painter.Shade(disc, 0.05f, 0.95f, ui::kColorKnob);
    painter.Stroke(disc, ui::kColorKnobOutline);
    bool const isRollover = state.IsSet(kControlStateRollover) && !isDisabled;
    painter.Shade(painter.GetDisc(kFaceRadius), 0.05f, 0.95f,
        isRollover ? ui::kColorKnobFaceRollover : ui::kColorKnobFace);

    if (!drawIndicator)
        return;
    drawbot->GetSurface()->FillPath(
        BrushP(drawbot->GetSupplier(), painter.GetColor(ui::kColorKnobCenter)),
        painter.GetDisc(0.03f), kFillWinding);
    if (valueUnknown) {
        painter.Stroke(painter.GetDisc(kFaceRadius), ui::kColorKnobUnknown, /*isDashed=*/true);
        return;
    }
    auto const angle = static_cast<float>((value - 90) * kRadians);
    PathP indicator(drawbot->GetSupplier());
    indicator->MoveTo(painter.At(0.5f, 0.5f));
    indicator->LineTo(painter.At(0.5f + 0.4f * std::cos(angle), 0.5f + 0.4f * std::sin(angle)));
    painter.Stroke(indicator, ui::kColorKnobIndicator);
}

} // namespace

void UI_Knob::UI_Draw(Drawbot* drawbot) const
{
    Flags<ULong32> state = GetControlState(true);
    if (IsCaptured(ui::UI_NodeManager::GetConst()->GetInputCapture()))
        state.Set(kControlStateRollover);
    DrawKnob(*UI_GetCurrentTheme(), state, IsValueUnknown(), GetValue(), GetDialRect(), drawbot,
        &GetColorChangeMap(), /*drawIndicator=*/true);
    UI_Node::UI_Draw(drawbot);
}

void UI_Knob::Draw(Flags<ULong32> state, bool valueUnknown, double value, bool, float,
    RectT<float> const& bounds, PointT<float> const&, Drawbot* drawbot, ColorChangeMap const* map,
    bool drawIndicator)
{
    DrawKnob(ui::Theme::Get(), state, valueUnknown, value, bounds, drawbot, map, drawIndicator);
}

} // namespace zylui::controls
