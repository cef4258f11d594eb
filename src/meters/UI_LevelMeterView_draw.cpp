#include "BarLength.h"
#include "UI_LevelMeterView_ruler.h"
#include "zylui/drawbot/DrawingUtils.h"

namespace zylui::controls {

using drawbot::Drawbot;
using drawbot::ScSaveSurfaceState;
using drawbot::SurfaceInterface;
using zylcore::geom::PixelRounding;

namespace {

bool IsVisible(SurfaceInterface const& surface, RectT<float> const& rect)
{
    return surface.IsWithinClipBounds(RectToWholePixels(rect, PixelRounding::kOutward));
}

void PaintSharpRect(
    SurfaceInterface& surface, drawbot::ColorRGBA const& color, RectT<float> const& rect)
{
    if (!rect.IsEmpty())
        surface.PaintRect(color, utils::FitToPixels(&surface, rect).rect);
}

// The bars without what the clip hides at their ends. To search for that costs more than to paint
// the rest, so the likely answer is tried first.
RectT<float> GetVisiblePart(SurfaceInterface const& surface, RectT<float> const& bars,
    RectT<float> const& likely, bool vertical)
{
    BarAxis const axis(vertical);
    auto const [first, last] = axis.GetSpan(bars);
    auto const [likelyFirst, likelyLast] = axis.GetSpan(likely);
    // With the last line, which is beside them
    if (!likely.IsEmpty() && !IsVisible(surface, axis.PlaceBetween(bars, first - 1, likelyFirst))
        && !IsVisible(surface, axis.PlaceBetween(bars, likelyLast, last + 1)))
        return axis.PlaceBetween(bars, likelyFirst, likelyLast).Intersect(bars);
    auto const whole = RectToWholePixels(bars, PixelRounding::kOutward);
    return RectT<float>(vertical ? surface.GetMinimumVerticalClipBounds(whole)
                                 : surface.GetMinimumHorizontalClipBounds(whole));
}

// Lines across the bars, which cut them into blocks
void DrawLEDGaps(SurfaceInterface& surface, RectT<float> const& bars, RectT<float> const& visible,
    drawbot::ColorRGBA const& color, bool vertical)
{
    constexpr float kDistance = 4;

    if (visible.IsEmpty())
        return;

    // Distances from the quiet end
    float const from = vertical ? bars.Bottom() - visible.Bottom() : visible.Left() - bars.Left();
    float const to = vertical ? bars.Bottom() - visible.Top() : visible.Right() - bars.Left();
    int const last = static_cast<int>((to + 1) / kDistance);
    for (int i = std::max(0, static_cast<int>(from / kDistance)); i <= last; ++i) {
        float const way = static_cast<float>(i) * kDistance - 1;
        surface.PaintRect(color, BarAxis(vertical).CutAlong(bars, way, way + 1));
    }
}

} // namespace

void UI_LevelMeterView::UI_Draw(Drawbot* drawbot) const
{
    DrawMeters(drawbot);
    UI_SubView::UI_Draw(drawbot);
}

bool UI_LevelMeterView::DrawRuler(Drawbot* drawbot) const
{
    RectT<float> rect = GetRulerViewRect(true);
    rect.OffsetBy(-mRulerView->UI_GetLocalRectF(true).GetOrigin());
    mRuler->Draw(drawbot, RectToWholePixels(rect, PixelRounding::kNearest));
    return true;
}

void UI_LevelMeterView::DrawMeters(Drawbot* drawbot) const
{
    SurfaceInterface* const surface = drawbot->GetSurface();
    ScSaveSurfaceState const saved(surface);
    surface->SetAntiAliasPolicy(drawbot::kAntiAliasNone);
    mGradient = {}; // may be one of another supplier
    for (auto const& [id, meter] : mMeters) {
        if (!meter.mShown || !IsVisible(*surface, meter.mMeterRect))
            continue;
        PaintSharpRect(*surface, mBackgroundColor, meter.mMeterRect);
        DrawMeterValues(drawbot, meter);
        DrawFrames(drawbot, meter);
    }
}

void UI_LevelMeterView::DrawMeterValues(Drawbot* drawbot, LevelMeterProperty const& meter) const
{
    SurfaceInterface* const surface = drawbot->GetSurface();
    RectT<float> bars;
    for (std::size_t i = 0; i < meter.mChannelRects.size(); ++i) {
        RectT<float> const& channel = meter.mChannelRects[i];
        bars.Union(channel.IsEmpty() ? channel : GetBarArea_(channel));
        DrawMeterBar(drawbot, meter.mLowSegmentRects[i], meter.mMidSegmentRects[i],
            meter.mTopSegmentRects[i], channel);
        PaintSharpRect(*surface, mValleyColor, meter.mValleyRects[i]);
        if (mShowPeaks)
            PaintSharpRect(*surface, mPeakColor, meter.mPeakRects[i]);
        if (mShowClipIndicators && meter.mClipped[i])
            PaintSharpRect(*surface, mTopSegmentColor, meter.mClipRects[i]);
    }
    if (mShowLEDMeters && !bars.IsEmpty())
        DrawLEDGaps(*surface, bars, GetVisiblePart(*surface, bars, meter.mRepaintRect, mVertical),
            mFrameColor, mVertical);
}

void UI_LevelMeterView::DrawMeterBar(Drawbot* drawbot, RectT<float> const& low,
    RectT<float> const& middle, RectT<float> const& top, RectT<float> const& channel) const
{
    RectT<float> const lit = low.GetUnion(middle).Union(top);
    if (lit.IsEmpty())
        return;
    SurfaceInterface* const surface = drawbot->GetSurface();
    if (!UsesGradient_()) {
        PaintSharpRect(*surface, mLowSegmentColor, lit);
        PaintSharpRect(*surface, mMidSegmentColor, middle.GetUnion(top));
        PaintSharpRect(*surface, mTopSegmentColor, top);
        return;
    }

    BarAxis const axis(mVertical);
    auto [start, end] = axis.GetSpan(GetBarArea_(channel));
    if (mVertical)
        std::swap(start, end);
    if (!mGradient.shader.GetImpl() || mGradient.start != start || mGradient.end != end) {
        mGradient = {start, end,
            {drawbot->GetSupplier(), axis.GetPoint(start, 0.f), axis.GetPoint(end, 0.f),
                mGradientKeyframes}};
    }
    drawbot::PathP path(drawbot->GetSupplier());
    path->AddRect(utils::FitToPixels(surface, lit).rect);
    surface->ShadePath(mGradient.shader, path, drawbot::kFillWinding);
}

// Lines around the meter, around its clip indicators and between them
void UI_LevelMeterView::DrawFrames(Drawbot* drawbot, LevelMeterProperty const& meter) const
{
    if (meter.mChannelRects.empty())
        return;
    SurfaceInterface& surface = *drawbot->GetSurface();
    auto const paint = [&](RectT<float> const& line) { surface.PaintRect(mFrameColor, line); };
    auto const [rect, unit] = utils::FitToPixels(&surface, meter.mMeterRect);
    paint({rect.Left(), rect.Top(), rect.Width(), unit});
    paint({rect.Left(), rect.Bottom() - unit, rect.Width(), unit});
    paint({rect.Left(), rect.Top(), unit, rect.Height()});
    paint({rect.Right() - unit, rect.Top(), unit, rect.Height()});

    BarAxis const axis(mVertical);
    RectT<float> const bars = GetBarArea_(rect);
    float const start = axis.GetLength(bars) + 1; // of the lights
    float const end = start + axis.GetLength(meter.mClipRects.front());
    if (end == start || !IsVisible(surface, axis.CutAlong(bars, start, end)))
        return;
    paint(axis.CutAlong(bars, start, start + unit));
    for (std::size_t i = 1; i < meter.mClipRects.size(); ++i)
        paint(axis.CutAcross(meter.mClipRects[i], -1, unit - 1));
}

} // namespace zylui::controls
