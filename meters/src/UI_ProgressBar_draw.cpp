#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/meters/UI_ProgressBar.h"
#include "zylui/themes/Theme.h"

#include <cmath>

namespace zylui::controls {

using drawbot::Drawbot;
using utils::kAllEdges;

namespace {

constexpr RectT<float> kFrameEdges(1, 0, 1, 1);
constexpr RectT<float> kInsideEdges(2, 1, 2, 2);

void DrawFrame(RectT<float> const& bounds, float radius, ui::Theme const& theme, Drawbot* drawbot)
{
    utils::DrawRoundedGradient(
        drawbot, bounds, radius, theme.GetColor(268), theme.GetColor(269), 0.41f, 90);
    utils::DrawRoundedFill(
        drawbot, InsetRectByEdges(bounds, kFrameEdges), theme.GetColor(270), 0, kAllEdges);
}

void DrawTrack(RectT<float> const& bounds, Drawbot* drawbot)
{
    ui::Theme const& theme = ui::Theme::Get();
    RectT<float> const inside = InsetRectByEdges(bounds, kInsideEdges);
    drawbot->GetSurface()->SetAntiAliasPolicy(drawbot::kAntiAliasNormal);
    DrawFrame(bounds, 0, theme, drawbot);
    utils::DrawRoundedFill(drawbot, inside, theme.GetColor(274), 0.5f, kAllEdges);

    // Shadows along the upper and the lower edge
    auto const drawLine = [&](float y, bool mirrored, unsigned color) {
        utils::FillRoundedBar(drawbot, {inside.Right(), y}, 0.5f, inside.Width(),
            /*unrotated=*/false, mirrored, theme.GetColor(color));
    };
    drawLine(inside.Top() + 1, true, 273);
    drawLine(inside.Top() + 2, true, 272);
    drawLine(inside.Bottom() - 1, false, 271);
}

void DrawFill(RectT<float> const& bounds, Drawbot* drawbot)
{
    ui::Theme const& theme = ui::Theme::Get();
    drawbot->GetSurface()->SetAntiAliasPolicy(drawbot::kAntiAliasNormal);
    DrawFrame(bounds, 0.5f, theme, drawbot);
    utils::DrawRoundedGradient(drawbot, InsetRectByEdges(bounds, kInsideEdges), 0,
        theme.GetColor(275), theme.GetColor(276), 0.63f, -90);
}

} // namespace

void UI_ProgressBar::UI_Draw(Drawbot* drawbot) const
{
    RectT<float> const bounds = UI_GetLocalRectF(false);
    RectT<float> filled = bounds;
    filled.SetWidth(GetFillWidth());
    RectT<float> rest = bounds;
    rest.SetLeft(filled.Right());
    mTrackImage.Draw(
        drawbot, bounds, rest, [&bounds](Drawbot* picture) { DrawTrack(bounds, picture); });
    mFillImage.Draw(
        drawbot, bounds, filled, [&bounds](Drawbot* picture) { DrawFill(bounds, picture); });

    RectT<float> const inside = InsetRectByEdges(filled, {0, 0, 1, 1});
    if (IsValueUnknown() && !inside.IsEmpty()) {
        drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
        UI_ClipToRect(inside, drawbot);
        DrawBarberShop(drawbot);
    }
    UI_ControlView::UI_Draw(drawbot);
}

void UI_ProgressBar::DrawBarberShop(Drawbot* drawbot) const
{
    constexpr float kPenWidth = 15;
    constexpr float kOvershoot = 5;
    constexpr float kDistance = 2 * kStripeWidth;

    // They lean to the right, so the first one that shows begins left of what is to be painted.
    RectT<float> const bounds = UI_GetLocalRectF(false);
    RectT<float> const area(drawbot->GetSurface()->GetClipBounds());
    float const phase = bounds.Left() + static_cast<float>(mStripeOffset) - kOvershoot;
    float const reach = bounds.Height() + 2 * kOvershoot;
    float const first = std::floor((area.Left() - reach - kStripeWidth - phase) / kDistance);
    float const last = std::ceil((area.Right() + kStripeWidth - phase) / kDistance);
    drawbot::PathP path(drawbot->GetSupplier());
    for (int i = 0; i <= static_cast<int>(last - first); ++i) {
        float const x = phase + (first + static_cast<float>(i)) * kDistance;
        path->MoveTo(PointT<float>(x, bounds.Bottom() + kOvershoot));
        path->LineTo(PointT<float>(x + reach, bounds.Top() - kOvershoot));
    }
    drawbot->GetSurface()->StrokePath(
        drawbot::PenP(drawbot->GetSupplier(), {0, 0, 0, 0.2f}, kPenWidth), path);
}

} // namespace zylui::controls
