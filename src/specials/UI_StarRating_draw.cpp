#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/specials/StarRatingParams.h"
#include "zylui/specials/UI_StarRating.h"

#include <cmath>

namespace zylui::controls {

using namespace drawbot;

// The record

StarRatingParams::StarRatingParams(UI_StarRating const* control)
    : DrawParameters(control)
    , mStars{control->GetNumberStars(), control->GetNumberPoints(), control->GetHorizontalGap(),
          control->GetRadius(), control->GetInnerRadius(), control->GetAngle(),
          control->IsValueKnown() ? control->GetValue() : 0}
{
}

float StarRatingParams::GetRatingWidth() const
{
    return static_cast<float>(mStars.numberStars) * (2 * mStars.radius + mStars.horizontalGap)
        - mStars.horizontalGap / 2;
}

// Painting

void UI_StarRating::UI_Draw(Drawbot* drawbot) const
{
    Draw(StarRatingParams(this), drawbot);
}

void UI_StarRating::CreateStarPath(PointT<float> const& center, float radius, float innerRadius,
    unsigned long long points, float angle, PathP& path)
{
    constexpr float kPi = 3.1415927f;

    if (points < 2)
        return;
    float const first = angle / 180 * kPi;
    float const step = 2 * kPi / static_cast<float>(points);
    auto const getPoint = [&center](float direction, float distance) {
        return center
            + PointT<float>(std::cos(direction) * distance, std::sin(direction) * distance);
    };
    path->MoveTo(getPoint(first, radius));
    for (unsigned long long i = 1; i <= points; ++i) {
        float const outer = first + static_cast<float>(i) * step;
        path->LineTo(getPoint(outer - step / 2, innerRadius));
        path->LineTo(getPoint(outer, radius));
    }
    path->ClosePath();
}

// Each star is whole or empty. Gradients run over it from the upper left.
void UI_StarRating::Draw(StarRatingParams const& params, Drawbot* drawbot)
{
    constexpr float kLineWidth = 1.5f;

    SurfaceInterface* const surface = drawbot->GetSurface();
    SupplierInterface const* const supplier = drawbot->GetSupplier();
    ScSaveSurfaceState const saved(surface);
    surface->SetAntiAliasPolicy(kAntiAliasNormal);

    float const opacity =
        params.IsDisabled() ? params.GetColor(ui::kColorDisabledOpacity).GetAlpha() : 1;
    auto const getColor = [&](ui::UI_Color id) {
        ColorRGBA color = params.GetColor(id);
        color.SetAlpha(color.GetAlpha() * opacity);
        return color;
    };
    if (params.IsFocused()) {
        // Behind the stars, whose tips reach the edge
        RectT<float> row = params.GetRectF();
        utils::DrawOutline(
            drawbot, row.SetWidth(params.GetRatingWidth()), params.GetColor(ui::kColorFocusRing));
    }

    float const radius = params.GetRadius();
    PointT<float> const center(radius, radius + 1);
    PathP star(supplier);
    CreateStarPath(
        center, radius, params.GetInnerRadius(), params.GetNumberPoints(), params.GetAngle(), star);
    PointT<float> const start = center - PointT<float>(0.5f * radius, 0.8660254f * radius);
    PointT<float> const end = PointT<float>(2 * radius, 2 * radius) - start;
    PenP pen(supplier, getColor(ui::kColorStarOutline), kLineWidth);
    pen->SetLineJoin(kLineJoinRound); // pointed tips would not fit into the control

    {
        ScSaveSurfaceState const savedPlace(surface);
        MatrixT<float> next(true);
        next.Translate(2 * radius + params.GetHorizontalGap(), 0);
        for (unsigned long long i = 0; i < params.GetNumberStars(); ++i) {
            ui::UI_Color const color = static_cast<double>(i) <= params.GetValue() - 1
                ? ui::kColorStarFilled
                : ui::kColorStarEmpty;
            utils::HandleGradient(drawbot, star, start, end, getColor(color),
                getColor(supplier->SupportsLinearShader() ? color + 1 : color));
            surface->StrokePath(pen, star);
            surface->Transform(next);
        }
    }
}

} // namespace zylui::controls
