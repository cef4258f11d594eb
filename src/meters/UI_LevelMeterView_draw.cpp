#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/meters/UI_LevelMeterView.h"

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
    RectT<float> before = bars; // with the last line, which is beside them
    before.Inset(vertical ? 0.f : -1, vertical ? -1.f : 0);
    RectT<float> behind = before;
    RectT<float> part = bars;
    if (vertical) {
        before.SetBottom(likely.Top());
        behind.SetTop(likely.Bottom());
        part.SetEdges(bars.Left(), likely.Top(), bars.Right(), likely.Bottom());
    } else {
        before.SetRight(likely.Left());
        behind.SetLeft(likely.Right());
        part.SetEdges(likely.Left(), bars.Top(), likely.Right(), bars.Bottom());
    }
    if (!likely.IsEmpty() && !IsVisible(surface, before) && !IsVisible(surface, behind))
        return part.Intersect(bars);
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
        surface.PaintRect(color,
            vertical ? RectT<float>(bars.Left(), bars.Bottom() - way, bars.Width(), 1)
                     : RectT<float>(bars.Left() + way, bars.Top(), 1, bars.Height()));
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
        bars.Union(channel);
        DrawMeterBar(drawbot, meter.mLowSegmentRects[i], meter.mMidSegmentRects[i],
            meter.mTopSegmentRects[i], channel);
        PaintSharpRect(*surface, mValleyColor, meter.mValleyRects[i]);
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
    // Each bar has one pixel more than its length, at the lower or right end.
    RectT<float> const lit = low.GetUnion(middle).Union(top);
    if (lit.IsEmpty())
        return;
    RectT<float> const bar =
        InsetRectByEdges(lit, {0, 0, mVertical ? 0.f : -1, mVertical ? -1.f : 0});
    SurfaceInterface* const surface = drawbot->GetSurface();
    if (!UsesGradient()) {
        PointT<float> const shift(mVertical ? 0.f : 1, 0);
        PaintSharpRect(*surface, mLowSegmentColor, bar);
        PaintSharpRect(*surface, mMidSegmentColor, middle.GetUnion(top).OffsetBy(shift));
        PaintSharpRect(*surface, mTopSegmentColor, RectT<float>(top).OffsetBy(shift));
        return;
    }

    float const start = mVertical ? channel.Bottom() + 1 : channel.Left();
    float const end = mVertical ? channel.Top() : channel.Right() + 1;
    if (!mGradient.shader.GetImpl() || mGradient.start != start || mGradient.end != end) {
        auto const getPoint = [this](float along) {
            return mVertical ? PointT<float>(0, along) : PointT<float>(along, 0);
        };
        mGradient = {start, end,
            {drawbot->GetSupplier(), getPoint(start), getPoint(end), mGradientKeyframes}};
    }
    drawbot::PathP path(drawbot->GetSupplier());
    path->AddRect(utils::FitToPixels(surface, bar).rect);
    surface->ShadePath(mGradient.shader, path, drawbot::kFillWinding);
}

// Lines around the meter, around its clip indicators and between them
void UI_LevelMeterView::DrawFrames(Drawbot* drawbot, LevelMeterProperty const& meter) const
{
    if (meter.mChannelRects.empty())
        return;
    SurfaceInterface& surface = *drawbot->GetSurface();
    auto const paintLine = [&](float left, float top, float right, float bottom) {
        surface.PaintRect(mFrameColor, {left, top, right - left, bottom - top});
    };
    auto const [rect, unit] = utils::FitToPixels(&surface, meter.mMeterRect);
    float const left = rect.Left();
    float const top = rect.Top();
    float const right = rect.Right();
    float const bottom = rect.Bottom();
    paintLine(left, top, right, top + unit);
    paintLine(left, bottom - unit, right, bottom);
    paintLine(left, top, left + unit, bottom);
    paintLine(right - unit, top, right, bottom);

    RectT<float> const& first = meter.mChannelRects.front();
    float const edge = mVertical ? first.Top() - 2 : first.Right() + 2;
    RectT<float> const lights = mVertical ? RectT<float>(left, top, right - left, edge + 1 - top)
                                          : RectT<float>(edge, top, right - edge, bottom - top);
    if (!mShowClipIndicators || !IsVisible(surface, lights))
        return;
    if (mVertical)
        paintLine(left, edge, right, edge + unit);
    else
        paintLine(edge, top, edge + unit, bottom);
    for (std::size_t i = 1; i < meter.mChannelRects.size(); ++i) {
        PointT<float> const corner = meter.mChannelRects[i].GetOrigin() - PointT<float>(1, 1);
        if (mVertical)
            paintLine(corner.x, top, corner.x + unit, edge);
        else
            paintLine(edge, corner.y, right, corner.y + unit);
    }
}

} // namespace zylui::controls
