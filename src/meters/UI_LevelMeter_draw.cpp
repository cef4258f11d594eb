#include "BarLength.h"
#include "DrawAhead.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/meters/UI_LevelMeter.h"

namespace zylui::controls {

using drawbot::Drawbot;

namespace {

struct MeterLook {
    ui::ThemeClient const& theme;
    RectT<float> bounds;
    bool vertical;
    float clipSize; // 0 without an indicator
    float cautionThreshold;
    float warningThreshold;
};

struct MeterZones {
    RectT<float> normal, caution, warning, clip;
};

// They meet at whole pixels.
MeterZones GetZones(MeterLook const& look, RectT<float> const& bar, float pixel)
{
    BarAxis const axis(look.vertical);
    float const whole = std::max(0.f, axis.GetLength(bar));
    float const length = std::max(0.f, whole - look.clipSize);
    auto const getSpan = [length, pixel](float threshold) {
        return std::clamp(std::floor(length * (1 - threshold) / pixel + 0.5f) * pixel, 0.f, length);
    };
    float const clip = whole - length;
    float const warning = clip + getSpan(look.warningThreshold);
    float const caution = std::max(warning, clip + getSpan(look.cautionThreshold));

    auto const getZone = [&](float first, float last) { // distances from the loud end
        return axis.CutAlong(bar, whole - last, whole - first);
    };
    return {getZone(caution, whole), getZone(warning, caution), getZone(clip, warning),
        getZone(0, clip)};
}

// A pair of lines with a notch that points to the bar
void DrawClipSeparator(MeterLook const& look, RectT<float> const& bar, float unit, Drawbot* drawbot)
{
    float const length = BarAxis(look.vertical).GetThickness(bar);
    float const middle = length / 2;
    PointT<float> const corners[] = {
        {0, 0}, {middle - unit, 0}, {middle, unit}, {middle + unit, 0}, {length, 0}};
    auto const stroke = [&](float offset, ui::UI_Color color) {
        float const place = look.clipSize - unit / 2 + (look.vertical ? offset : -offset);
        drawbot::PathP path(drawbot->GetSupplier());
        for (PointT<float> const& corner : corners) {
            PointT<float> const point = look.vertical
                ? PointT<float>(bar.Left() + corner.x, bar.Top() + place + corner.y)
                : PointT<float>(bar.Right() - place - corner.y, bar.Top() + corner.x);
            if (corner.x == 0)
                path->MoveTo(point);
            else
                path->LineTo(point);
        }
        utils::StrokePath(drawbot, path, look.theme.GetThemeColor(color), unit);
    };
    stroke(unit, ui::kColorMeterClipShade);
    stroke(0, ui::kColorMeterFrame);
}

void DrawMeter(MeterLook const& look, bool lit, Drawbot* drawbot)
{
    drawbot::SurfaceInterface* const surface = drawbot->GetSurface();
    surface->SetAntiAliasPolicy(drawbot::kAntiAliasNormal);
    auto const getColor = [&look](ui::UI_Color id) { return look.theme.GetThemeColor(id); };
    auto const [outside, unit] = utils::FitToPixels(surface, look.bounds);
    RectT<float> const frame = InsetRectByEdges(outside, {unit, 0, unit, unit});
    RectT<float> const bar = InsetRectByEdges(outside, {2 * unit, unit, 2 * unit, 2 * unit});
    utils::DrawGradient(drawbot, outside, getColor(ui::kColorMeterEdge),
        getColor(ui::kColorMeterEdge + 1), 0.42f, 90);
    utils::DrawGradient(drawbot, frame, getColor(ui::kColorMeterFrame),
        getColor(ui::kColorMeterFrame + 1), look.vertical ? 0.21f : 0.42f, -90);
    utils::DrawRect(drawbot, bar, getColor(ui::kColorMeter));
    if (lit) {
        int const angle = look.vertical ? 90 : 0;
        MeterZones const zones =
            GetZones(look, bar, 1 / std::max(1.f, surface->GetTransformToScreenScale().x));
        utils::DrawGradient(drawbot, zones.normal, getColor(ui::kColorMeterNormal),
            getColor(ui::kColorMeterNormal + 1), 0.3f, angle);
        utils::DrawRect(drawbot, zones.caution, getColor(ui::kColorMeterCaution));
        for (RectT<float> const& zone : {zones.warning, zones.clip})
            utils::DrawGradient(drawbot, zone, getColor(ui::kColorMeterWarning),
                getColor(ui::kColorMeterWarning + 1), 0.53f, angle);
    }
    if (look.clipSize > 0)
        DrawClipSeparator(look, bar, unit, drawbot);
}

} // namespace

void UI_LevelMeter::DrawImage_(
    bool lit, RectT<float> const& bounds, RectT<float> const& part, Drawbot* drawbot) const
{
    MeterLook const look{
        *this, bounds, mVertical, GetClipSize_(), mCautionThreshold, mWarningThreshold};
    (lit ? mLitImage : mUnlitImage).Draw(drawbot, bounds, part, [&](Drawbot* picture) {
        DrawMeter(look, lit, picture);
    });
}

void UI_LevelMeter::InitCacheImages(RectT<float> const& bounds) const
{
    DrawAhead(*this, bounds, [&](Drawbot* drawbot) {
        for (bool const lit : {false, true})
            DrawImage_(lit, bounds, bounds, drawbot);
    });
}

void UI_LevelMeter::RenderCacheImages(RectT<float> const& bounds) const
{
    mUnlitImage.Forget();
    mLitImage.Forget();
    InitCacheImages(bounds);
}

void UI_LevelMeter::UI_Draw(Drawbot* drawbot) const
{
    RectT<float> const bounds = UI_GetLocalRectF(false);
    BarAxis const axis(mVertical);
    float const length = GetLitLength_(GetViewScaleFactor());
    DrawImage_(false, bounds, axis.CutAlong(bounds, length, axis.GetLength(bounds)), drawbot);
    DrawImage_(true, bounds, axis.CutAlong(bounds, 0, length), drawbot);
    if (mPeakClipped && mShowClipIndicator)
        DrawImage_(true, bounds, GetClipRect_(), drawbot);
    UI_ControlView::UI_Draw(drawbot);
}

} // namespace zylui::controls
