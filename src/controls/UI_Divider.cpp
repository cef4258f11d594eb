#include "zylui/controls/UI_Divider.h"
#include "zylui/themes/DefaultTheme.h"

#include "utility/Axis.h"
#include "zylui/controls/DrawParameters.h"
#include "zylui/drawbot/DrawingUtils.h"

#include <algorithm>
#include <cmath>

namespace zylui::controls {

using namespace drawbot;

void UI_Divider::UI_Draw(Drawbot* drawbot) const
{
    Draw(DrawParameters(this), drawbot);
    UI_Node::UI_Draw(drawbot);
}

void UI_Divider::Draw(DrawParameters const& params, Drawbot* drawbot)
{
    SurfaceInterface* const surface = drawbot->GetSurface();
    ScSaveSurfaceState const saved(surface);
    RectT<float> rect = params.GetRectF();
    surface->SetAntiAliasPolicy(kAntiAliasNone);

    utility::Axis const across(/*isVertical=*/rect.Width() > rect.Height());
    MatrixT<float> transform(true);
    surface->GetTransform(&transform);
    // Arrangements give it whole pixels.
    float const thickness = std::round(std::min(rect.Width(), rect.Height()));
    bool const thin = thickness <= 2 && std::abs(transform[0][0]) < 2;
    if (thin) {
        auto const [fitted, unit] = utils::FitToPixels(surface, rect);
        rect = fitted;
        rect = across.Place(rect, across.GetSpan(rect).first, 2 * unit);
    }
    PointT<float> const half = across.GetPoint(across.GetLength(rect) / 2, 0.f);
    RectT<float> const first(rect.GetOrigin(), rect.GetSize() - half);
    RectT<float> const second(rect.GetOrigin() + half, first.GetSize());

    // The colours are the divider's own on every control. Where the line is more than two pixels
    // thick, it fades into the window on both sides.
    ui::Theme const& theme = ui::ThemeOrDefault(params.GetTheme());
    ColorRGBA const& dark = theme.GetColor(ui::kColorDividerDark);
    ColorRGBA const& light = theme.GetColor(ui::kColorDividerLight);
    if (thin || !drawbot->GetSupplier()->GetShadersEnabled()) {
        utils::DrawRect(drawbot, first, dark);
        if (thickness > 1)
            utils::DrawRect(drawbot, second, light);
        return;
    }
    ColorRGBA const& window = theme.GetColor(ui::kColorWindow);
    PointT<float> const origin = rect.GetOrigin();
    auto const shade = [&](RectT<float> const& band, PointT<float> start, ColorRGBA const& from,
                           ColorRGBA const& to) {
        PathP path(drawbot->GetSupplier());
        utils::FormRect(path, band);
        utils::HandleGradient(drawbot, path, start, start + half, from, to);
    };
    shade(first, origin, window, dark);
    shade(second, origin + half, light, window);
}

} // namespace zylui::controls
