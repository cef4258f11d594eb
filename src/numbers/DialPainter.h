#pragma once

#include "zylui/controls/ControlTypes.h"
#include "zylui/controls/UI_ColorChangeSupport.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/ShapeHelpers.h"
#include "zylui/themes/Theme.h"

#include <cmath>

namespace zylui::controls {

// Paints dials and knobs. Places and lengths are parts of their size, and colours fade while they
// are disabled.
struct DialPainter {
    drawbot::Drawbot* drawbot;
    ui::Theme const& theme;
    RectT<float> const& bounds;
    Flags<ULong32> state;
    ColorChangeMap const* map;

    PointT<float> At(float x, float y) const
    {
        return {bounds.Left() + x * bounds.Width(), bounds.Top() + y * bounds.Height()};
    }
    drawbot::PathP GetDisc(float radius, float middle = 0.5f) const
    {
        PointT<float> const corner = At(0.5f - radius, middle - radius);
        drawbot::PathP path(drawbot->GetSupplier());
        GetEllipsePath(
            drawbot->GetSupplier(), {corner, At(0.5f + radius, middle + radius) - corner}, &path);
        return path;
    }
    drawbot::ColorRGBA GetColor(ui::UI_Color id) const
    {
        drawbot::ColorRGBA color = theme.GetColor(UI_GetColorFromChangeMap(id, map));
        if (state.IsSet(kControlStateDisabled))
            color.SetAlpha(color.GetAlpha() * theme.GetColor(ui::kColorDisabledOpacity).GetAlpha());
        return color;
    }

    void Fill(drawbot::PathP const& path, ui::UI_Color color) const
    {
        drawbot->GetSurface()->FillPath(
            drawbot::BrushP(drawbot->GetSupplier(), GetColor(color)), path, drawbot::kFillWinding);
    }
    void Stroke(drawbot::PathP const& path, ui::UI_Color color, bool isDotted = false) const
    {
        constexpr float kDots[] = {1, 1};
        drawbot::PenP pen(drawbot->GetSupplier(), GetColor(color), 1);
        if (isDotted)
            pen->SetDashArray(kDots, 2);
        drawbot->GetSurface()->StrokePath(pen, path);
    }
    void DrawHand(double degrees, float length, ui::UI_Color color) const // from the right on
    {
        auto const angle = static_cast<float>(degrees * (3.14159265358979323846 / 180));
        drawbot::PathP hand(drawbot->GetSupplier());
        hand->MoveTo(At(0.5f, 0.5f));
        hand->LineTo(At(0.5f + length * std::cos(angle), 0.5f + length * std::sin(angle)));
        Stroke(hand, color);
    }
};

} // namespace zylui::controls
