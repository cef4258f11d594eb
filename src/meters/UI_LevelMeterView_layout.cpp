#include "zylui/meters/UI_LevelMeterView.h"

#include "BarLength.h"
#include "UI_LevelMeterView_ruler.h"

#include <cmath>

namespace zylui::controls {

namespace {

constexpr float kMargin = 2; // of the meters and the ruler
constexpr float kClipSize = 10;
constexpr float kBlock = 4; // the way from one LED to the next

// What lit up or went dark between two lengths of a bar
RectT<float> ChangedStrip(RectT<float> const& now, RectT<float> const& before, BarAxis const& axis)
{
    auto const [shorter, longer] = std::minmax({axis.GetLength(now), axis.GetLength(before)});
    return shorter == longer ? RectT<float>()
                             : axis.CutAlong(now.GetUnion(before), shorter, longer);
}

RectT<float> Join(RectT<float> const& low, RectT<float> const& middle, RectT<float> const& top)
{
    return low.GetUnion(middle).Union(top);
}

} // namespace

void UI_LevelMeterView::ArrangeWithin_(RectT<float> const& bounds)
{
    SetVertical(
        mOrientation == kAutomatic ? bounds.Height() > bounds.Width() : mOrientation == kVertical);
    UpdateLevelMeterRulerRect(bounds);
    UpdateLevelMeterRect(bounds);
    UI_InvalidateAll();
}

void UI_LevelMeterView::SetVertical(bool vertical)
{
    mVertical = vertical;
    mRuler->SetVertical(vertical);
}

void UI_LevelMeterView::UI_SizeChanged(RectT<float> const& bounds)
{
    UI_SubView::UI_SizeChanged(bounds);
    ArrangeWithin_(bounds);
}

// Ruler

void UI_LevelMeterView::UpdateLevelMeterRulerRect(RectT<float> const& bounds)
{
    constexpr float kQuietEnd = 6; // from the bars to the edge of the view
    constexpr float kLoudEnd = 8; // ... without clip indicators

    BarAxis const axis(mVertical);
    float const loudEnd = kLoudEnd + (mShowClipIndicators ? kClipSize : 0);
    float const length = std::max(0.f, axis.GetLength(bounds) - kQuietEnd - loudEnd);
    bool const isLong = mMinDB - mZeroRefDB <= -100;
    float const thickness = !mVertical ? 15 : isLong ? 28 : 24; // room for the digits
    float const edge = axis.GetThickness(bounds) - kMargin;
    mRulerRect = axis.CutAcross(
        axis.CutAlong(bounds, kQuietEnd, kQuietEnd + length), edge - thickness, edge);

    auto const [first, last] = axis.GetSpan(axis.CutAlong(mRulerRect, 0, length + 1));
    mRuler->SetPixelRange(static_cast<int>(first), static_cast<int>(last));
    double const loudest = mMaxDB - mZeroRefDB;
    double const quietest = mMinDB - mZeroRefDB;
    mRuler->SetValueRange(mVertical ? loudest : quietest, mVertical ? quietest : loudest);
    mRuler->SetFader(mFaderTranslator, mZeroRefDB);
    mRuler->SetLabel1(mVertical ? L"" : L"dB");
    mRuler->SetLabel2(mVertical ? L"dB" : L"");
    mRulerView->UI_SetLocalRectF(GetRulerViewRect(false));
}

// The ruler view is as long as this view; the ruler ends a little before it.
RectT<float> UI_LevelMeterView::GetRulerViewRect(bool forDrawing) const
{
    constexpr float kInset = 2;

    BarAxis const axis(mVertical);
    RectT<float> const rect(RectToWholePixels(mRulerRect, zylcore::geom::PixelRounding::kOutward));
    float const length = std::trunc(axis.GetLength(UI_GetLocalRectF(false)));
    if (forDrawing)
        return axis.PlaceBetween(rect, kInset, length - kInset);
    return axis.CutAcross(axis.Place(rect, 0, length), 0, axis.GetThickness(rect) + 1);
}

// Meters

// The bars lie along the ruler, with one pixel more at the lower or right end.
RectT<float> UI_LevelMeterView::GetBarArea_(RectT<float> const& rect) const
{
    return BarAxis(mVertical).PlaceBetween(
        rect, static_cast<float>(mRuler->GetPixel1()), static_cast<float>(mRuler->GetPixel2()) + 1);
}

void UI_LevelMeterView::UpdateLevelMeterRect(RectT<float> const& bounds)
{
    float count = 0;
    float least = 4; // thickness of a meter, with a pixel for each channel and between them
    for (auto const& [id, meter] : mMeters) {
        if (meter.mChannelCount > 0)
            ++count;
        least = std::max(least, 2 * static_cast<float>(meter.mChannelCount) + 1);
    }
    if (count == 0)
        return;

    BarAxis const axis(mVertical);
    float extent = axis.GetThickness(bounds) - 2 * kMargin;
    float const ruler =
        axis.GetOther().GetSpan(mRulerRect).first - axis.GetOther().GetSpan(bounds).first;
    float const besideRuler = mShowRuler ? ruler - kMargin : extent;
    bool const isCompact = least * count + mMeterGap * (count - 1) > besideRuler - kMargin;
    extent = std::max(0.f, isCompact ? extent : besideRuler);

    constexpr float kQuietEnd = 2;
    float const loudEnd = 1 + (mShowClipIndicators ? kClipSize : 0);
    RectT<float> const bars = GetBarArea_(bounds);
    RectT<float> const metersRect = axis.CutAcross(
        axis.CutAlong(bars, -kQuietEnd, axis.GetLength(bars) + loudEnd), kMargin, kMargin + extent);

    float const gap = isCompact ? 0 : mMeterGap;
    float const size = std::max(0.f, std::floor((extent - gap * (count - 1)) / count));
    float start = 0;
    for (auto& [id, meter] : mMeters) {
        meter.mShown = meter.mChannelCount > 0
            && (count == 1 || !isCompact || meter.mType == kShownWhenCompact);
        meter.mMeterRect = {};
        if (meter.mShown) {
            meter.mMeterRect = axis.CutAcross(metersRect, start, start + size);
            start += size + gap;
        }
        PlaceChannels_(meter);
    }
    UpdateAllLevelMeterDrawingRects();
    mRulerView->UI_Show(mShowRuler && !isCompact);
}

// Channels are as thick as whole pixels allow. What is left over lies before the first one.
void UI_LevelMeterView::PlaceChannels_(LevelMeterProperty& meter)
{
    std::fill(meter.mChannelRects.begin(), meter.mChannelRects.end(), RectT<float>());
    std::fill(meter.mClipRects.begin(), meter.mClipRects.end(), RectT<float>());
    if (!meter.mShown)
        return;

    BarAxis const axis(mVertical);
    auto const count = static_cast<float>(meter.mChannelCount);
    float const size = axis.GetThickness(meter.mMeterRect);
    float const room = std::max(0.f, size - count - 1);
    float const thickness = std::floor(room / count);
    meter.mMeterRect = axis.CutAcross(meter.mMeterRect, room - thickness * count, size);
    float start = 1;
    for (std::size_t i = 0; i < meter.mChannelRects.size(); ++i) {
        RectT<float> const bar =
            GetBarArea_(axis.CutAcross(meter.mMeterRect, start, start + thickness));
        auto const [first, last] = axis.GetSpan(bar);
        float const loudEnd = axis.GetLength(bar) + 1;
        meter.mChannelRects[i] = axis.PlaceBetween(bar, first, last - 1);
        if (mShowClipIndicators)
            meter.mClipRects[i] = axis.CutAlong(bar, loudEnd, loudEnd + kClipSize);
        start += thickness + 1;
    }
}

// Bars and markers

void UI_LevelMeterView::CalculateLevelMeterDrawingRects(double level, double peak, double valley,
    RectT<float> const& channel, RectT<float>& low, RectT<float>& middle, RectT<float>& top,
    RectT<float>& peakMarker, RectT<float>& valleyMarker) const
{
    low = middle = top = peakMarker = valleyMarker = {};
    if (channel.IsEmpty())
        return;

    BarAxis const axis(mVertical);
    RectT<float> const bar = GetBarArea_(channel);
    float const whole = axis.GetLength(bar);
    auto const getEnd = [&](double position) { // LEDs light up whole
        float const end =
            position > 0 ? static_cast<float>(position) * axis.GetLength(channel) + 1 : 0;
        return mShowLEDMeters ? kBlock * std::ceil(end / kBlock) : end;
    };
    auto const getPart = [&](float from, float to) {
        return to > from ? axis.CutAlong(bar, from, to) : RectT<float>();
    };
    float const lit = std::min(getEnd(level), whole);
    float const first = getEnd(mSegmentLevel1);
    float const second = std::max(first, getEnd(mSegmentLevel2));
    low = getPart(0, std::min(lit, first));
    middle = getPart(first, std::min(lit, second));
    top = getPart(second, lit);

    // The markers are the last lights of their levels. That of the valley stays clear of the
    // peak's.
    float const peakSize = mShowLEDMeters ? kBlock : 1;
    float const valleySize = mShowLEDMeters ? kBlock : 2;
    float peakEnd = std::max(getEnd(std::min(peak, 1.)), peakSize);
    if (peakEnd > whole + 2)
        peakEnd -= kBlock;
    peakMarker = getPart(peakEnd - peakSize, peakEnd);
    if (!mShowValley || valley > 1)
        return;
    float const valleyEnd =
        std::max(std::min(getEnd(valley), peakEnd - peakSize - valleySize), valleySize);
    valleyMarker = getPart(valleyEnd - valleySize, valleyEnd);
}

void UI_LevelMeterView::UpdateLevelMeterDrawingRects(Long32 channel, LevelMeterProperty& meter)
{
    auto const i = static_cast<std::size_t>(channel);
    RectT<float> low, middle, top, peak, valley;
    CalculateLevelMeterDrawingRects(meter.mLevels[i], meter.mPeaks[i], meter.mValleys[i],
        meter.mChannelRects[i], low, middle, top, peak, valley);
    if (!meter.mShowMarkers[i])
        peak = valley = {};

    // Edges are drawn a little beyond their place.
    constexpr float kBeyond = 1;
    BarAxis const axis(mVertical);
    RectT<float>& changed = meter.mInvalidRects[i];
    auto const add = [&](RectT<float> const& rect) {
        if (!rect.IsEmpty())
            changed.Union(axis.CutAlong(rect, -kBeyond, axis.GetLength(rect) + kBeyond));
    };
    auto const move = [&](RectT<float>& marker, RectT<float> const& place) {
        if (marker == place)
            return;
        add(marker);
        add(place);
        marker = place;
    };
    add(ChangedStrip(Join(low, middle, top),
        Join(meter.mLowSegmentRects[i], meter.mMidSegmentRects[i], meter.mTopSegmentRects[i]),
        axis));
    meter.mLowSegmentRects[i] = low;
    meter.mMidSegmentRects[i] = middle;
    meter.mTopSegmentRects[i] = top;
    move(meter.mPeakRects[i], peak);
    move(meter.mValleyRects[i], valley);
    if (meter.mClipChanged[i]) {
        changed.Union(meter.mClipRects[i]);
        meter.mClipChanged[i] = false;
    }
}

void UI_LevelMeterView::UpdateAllLevelMeterDrawingRects()
{
    for (auto& [id, meter] : mMeters) {
        for (Long32 i = 0; i < meter.mChannelCount; ++i)
            UpdateLevelMeterDrawingRects(i, meter);
    }
}

} // namespace zylui::controls
