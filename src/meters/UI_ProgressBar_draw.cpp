#include "DrawAhead.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/meters/UI_ProgressBar.h"
#include "zylui/themes/Theme.h"

#include <cmath>

namespace zylui::controls {

using drawbot::Drawbot;

namespace {

// The frame with its shadow. Answers the place inside, which stands on whole pixels.
utils::PixelFit DrawFrame(
    RectT<float> const& bounds, float radius, ui::Theme const& theme, Drawbot* drawbot)
{
    drawbot->GetSurface()->SetAntiAliasPolicy(drawbot::kAntiAliasNormal);
    auto const [outside, unit] = utils::FitToPixels(drawbot->GetSurface(), bounds);
    utils::DrawRoundedGradient(drawbot, outside, radius, theme.GetColor(ui::kColorProgressRim),
        theme.GetColor(ui::kColorProgressRim + 1), 0.41f, 90);
    utils::DrawRect(drawbot, InsetRectByEdges(outside, {unit, 0, unit, unit}),
        theme.GetColor(ui::kColorProgressOutline));
    return {InsetRectByEdges(outside, {2 * unit, unit, 2 * unit, 2 * unit}), unit};
}

void DrawTrack(RectT<float> const& bounds, ui::Theme const& theme, Drawbot* drawbot)
{
    auto const [inside, unit] = DrawFrame(bounds, 0, theme, drawbot);
    float const radius = unit / 2;
    utils::DrawRoundedFill(
        drawbot, inside, theme.GetColor(ui::kColorTrough), radius, utils::kAllEdges);

    // Shadows along the upper and the lower edge
    auto const drawLine = [&, right = inside.Right(), length = inside.Width()](
                              float y, bool mirrored, ui::UI_Color color) {
        utils::FillRoundedBar(drawbot, {right, y}, radius, length, /*unrotated=*/false, mirrored,
            theme.GetColor(color));
    };
    drawLine(inside.Top() + unit, true, ui::kColorProgressUpperShade);
    drawLine(inside.Top() + 2 * unit, true, ui::kColorProgressLowerShade);
    drawLine(inside.Bottom() - unit, false, ui::kColorProgressFoot);
}

void DrawFill(RectT<float> const& bounds, ui::Theme const& theme, Drawbot* drawbot)
{
    utils::DrawGradient(drawbot, DrawFrame(bounds, 0.5f, theme, drawbot).rect,
        theme.GetColor(ui::kColorProgressFill), theme.GetColor(ui::kColorProgressFill + 1), 0.63f,
        -90);
}

} // namespace

void UI_ProgressBar::DrawImages_(RectT<float> const& bounds, RectT<float> const& filled,
    RectT<float> const& rest, Drawbot* drawbot) const
{
    auto const theme = UI_GetCurrentTheme();
    mTrackImage.Draw(
        drawbot, bounds, rest, [&](Drawbot* picture) { DrawTrack(bounds, *theme, picture); });
    mFillImage.Draw(
        drawbot, bounds, filled, [&](Drawbot* picture) { DrawFill(bounds, *theme, picture); });
}

void UI_ProgressBar::InitCacheImages(RectT<float> const& bounds) const
{
    DrawAhead(
        *this, bounds, [&](Drawbot* drawbot) { DrawImages_(bounds, bounds, bounds, drawbot); });
}

void UI_ProgressBar::RenderCacheImages(RectT<float> const& bounds) const
{
    mTrackImage.Forget();
    mFillImage.Forget();
    InitCacheImages(bounds);
}

void UI_ProgressBar::UI_Draw(Drawbot* drawbot) const
{
    RectT<float> const bounds = UI_GetLocalRectF(false);
    RectT<float> filled = bounds;
    filled.SetWidth(GetFillWidth_());
    RectT<float> rest = bounds;
    rest.SetLeft(filled.Right());
    DrawImages_(bounds, filled, rest, drawbot);

    RectT<float> const inside = InsetRectByEdges(filled, {0, 0, 1, 1});
    if (!inside.IsEmpty()) {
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
    constexpr float kDistance = 2 * kStripeWidth_;

    if (IsValueKnown())
        return;

    // They lean to the right, so the first one that shows begins left of what is to be painted.
    RectT<float> const bounds = UI_GetLocalRectF(false);
    RectT<float> const area =
        bounds.Intersection(RectT<float>(drawbot->GetSurface()->GetClipBounds()));
    float const reach = area.Height() + 2 * kOvershoot;
    float const phase = bounds.Left() + static_cast<float>(mStripeOffset) - kOvershoot
        + std::fmod(bounds.Bottom() - area.Bottom(), kDistance);
    float const first = std::floor((area.Left() - reach - kStripeWidth_ - phase) / kDistance);
    float const last = std::ceil((area.Right() + kStripeWidth_ - phase) / kDistance);
    drawbot::PathP path(drawbot->GetSupplier());
    for (int i = 0; i <= static_cast<int>(last - first); ++i) {
        float const x = phase + (first + static_cast<float>(i)) * kDistance;
        path->MoveTo(PointT<float>(x, area.Bottom() + kOvershoot));
        path->LineTo(PointT<float>(x + reach, area.Top() - kOvershoot));
    }
    utils::StrokePath(drawbot, path, {0, 0, 0, 0.2f}, kPenWidth);
}

} // namespace zylui::controls
