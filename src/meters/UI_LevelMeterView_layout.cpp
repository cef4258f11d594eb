#include "zylui/meters/UI_LevelMeterView.h"

#include <cmath>

namespace zylui::controls {

namespace {

constexpr float kMargin = 2; // of the meters and the ruler
constexpr float kLeastThickness = 4; // of a meter beside the ruler
constexpr float kClipSize = 10;
constexpr float kBlock = 4; // the way from one LED to the next

float SnapToBlocks(float length)
{
    return kBlock * std::ceil(length / kBlock);
}

// What lit up, went dark or moved between two bars or two markers
RectT<float> ChangedStrip(RectT<float> const& now, RectT<float> const& before)
{
    if (now == before)
        return {};
    if (now.IsEmpty() || before.IsEmpty())
        return now.IsEmpty() ? before : now;
    RectT<float> strip = now;
    if (now.Right() != before.Right())
        strip.SetEdges(std::min(now.Right(), before.Right()), strip.Top(),
            std::max(now.Right(), before.Right()), strip.Bottom());
    if (now.Top() != before.Top())
        strip.SetEdges(strip.Left(), std::min(now.Top(), before.Top()), strip.Right(),
            std::max(now.Top(), before.Top()));
    return strip;
}

RectT<float> Join(RectT<float> const& low, RectT<float> const& middle, RectT<float> const& top)
{
    return low.GetUnion(middle).Union(top);
}

} // namespace

void UI_LevelMeterView::ArrangeMeters()
{
    RectT<float> const bounds = UI_GetLocalRectF(false);
    UpdateLevelMeterRulerRect(bounds);
    UpdateLevelMeterRect(bounds);
    UI_InvalidateAll();
}

// Orientation

bool UI_LevelMeterView::IsVerticalFor(PointT<float> const& size) const
{
    return mOrientation == kAutomatic ? size.y > size.x : mOrientation == kVertical;
}

void UI_LevelMeterView::SetVertical(bool vertical)
{
    mVertical = vertical;
    mRuler->SetVertical(vertical);
}

void UI_LevelMeterView::SetOrientation(LevelMeterOrientation orientation)
{
    if (std::exchange(mOrientation, orientation) == orientation)
        return;
    SetVertical(IsVerticalFor(UI_GetLocalRectF(false).GetSize()));
    ArrangeMeters();
}

void UI_LevelMeterView::UI_SizeChanged(RectT<float> const& bounds)
{
    UI_SubView::UI_SizeChanged(bounds);
    SetVertical(IsVerticalFor(bounds.GetSize()));
    UpdateLevelMeterRulerRect(bounds);
    UpdateLevelMeterRect(bounds);
}

// Ruler

void UI_LevelMeterView::UpdateLevelMeterRulerRect(RectT<float> const& bounds)
{
    constexpr float kEnd = 6; // from the quiet end of the bars to the edge of the view
    constexpr float kLoudEnd = 8; // ... without clip indicators

    float const loudEnd = kLoudEnd + (mShowClipIndicators ? kClipSize : 0);
    double const loudest = mMaxDB - mZeroRefDB;
    double const quietest = mMinDB - mZeroRefDB;
    if (mVertical) {
        float const width = mMinDB <= -100 ? 28 : 24; // room for the digits
        float const top = bounds.Top() + loudEnd;
        mRulerRect = {bounds.Right() - kMargin - width, top, width,
            std::max(0.f, bounds.Bottom() - kEnd - top)};
        mRuler->SetPixelRange(
            static_cast<int>(mRulerRect.Top()) - 1, static_cast<int>(mRulerRect.Bottom()));
        mRuler->SetValueRange(loudest, quietest);
    } else {
        constexpr float kHeight = 15;
        float const left = bounds.Left() + kEnd;
        mRulerRect = {left, bounds.Bottom() - kMargin - kHeight,
            std::max(0.f, bounds.Right() - loudEnd - left), kHeight};
        mRuler->SetPixelRange(
            static_cast<int>(mRulerRect.Left()), static_cast<int>(mRulerRect.Right()) + 1);
        mRuler->SetValueRange(quietest, loudest);
    }
    mRuler->SetLabel1(mVertical ? L"" : L"dB");
    mRuler->SetLabel2(mVertical ? L"dB" : L"");
    mRulerView->UI_SetLocalRectF(GetRulerViewRect(false));
}

// The ruler view is as long as this view; the ruler ends a little before it.
RectT<float> UI_LevelMeterView::GetRulerViewRect(bool forDrawing) const
{
    constexpr float kInset = 2;

    RectT<float> rect(RectToWholePixels(mRulerRect, zylcore::geom::PixelRounding::kOutward));
    PointT<float> const size = UI_GetLocalRectF(false).GetSize();
    if (mVertical)
        rect.Set(rect.Left(), 0, rect.Width(), std::trunc(size.y));
    else
        rect.Set(0, rect.Top(), std::trunc(size.x), rect.Height());
    if (forDrawing)
        return mVertical ? rect.Inset(0, kInset) : rect.Inset(kInset, 0);
    return rect.InsetByEdges(0, 0, mVertical ? -1 : 0, mVertical ? 0 : -1);
}

// Meters

void UI_LevelMeterView::UpdateLevelMeterRect(RectT<float> const& bounds)
{
    auto const count = static_cast<float>(std::count_if(mMeters.begin(), mMeters.end(),
        [](auto const& entry) { return entry.second.mChannelCount > 0; }));
    if (count == 0)
        return;

    // Across the bars
    float const start = (mVertical ? bounds.Left() : bounds.Top()) + kMargin;
    float const wholeExtent = (mVertical ? bounds.Right() : bounds.Bottom()) - kMargin - start;
    float const rulerStart = mVertical ? mRulerRect.Left() : mRulerRect.Top();
    float extent = mShowRuler ? rulerStart - start : wholeExtent;
    mCompact = kLeastThickness * count + mMeterGap * (count - 1) > extent - kMargin;
    if (mCompact)
        extent = wholeExtent;
    extent = std::max(0.f, extent);

    // Along them
    constexpr float kBeyondRuler = 3;
    float const clipSize = mShowClipIndicators ? kClipSize : 0;
    if (mVertical) {
        float const top = mRulerRect.Top() - clipSize - 2;
        mMetersRect = {start, top, extent, mRulerRect.Bottom() - top + kBeyondRuler};
    } else {
        float const left = mRulerRect.Left() - 2;
        mMetersRect = {left, start, mRulerRect.Right() - left + clipSize + kBeyondRuler, extent};
    }

    float const gap = mCompact ? 0 : mMeterGap;
    float const size = std::max(0.f, std::floor((extent - gap * (count - 1)) / count));
    RectT<float> place = mMetersRect;
    mVertical ? place.SetWidth(size) : place.SetHeight(size);
    for (auto& [id, meter] : mMeters) {
        meter.mShown = meter.mChannelCount > 0
            && (count == 1 || !mCompact || meter.mType == kShownWhenCompact);
        PlaceChannels(meter, meter.mShown ? place : RectT<float>());
        if (meter.mShown)
            mVertical ? place.Offset(size + gap, 0) : place.Offset(0, size + gap);
    }
    UpdateAllLevelMeterDrawingRects();
    mRulerView->UI_Show(mShowRuler && !mCompact);
}

// Channels are as thick as whole pixels allow. What is left over lies before the first one.
void UI_LevelMeterView::PlaceChannels(LevelMeterProperty& meter, RectT<float> const& place)
{
    meter.mMeterRect = place;
    auto const count = static_cast<float>(meter.mChannelCount);
    float const room = std::max(0.f, (mVertical ? place.Width() : place.Height()) - count - 1);
    float const thickness = count > 0 ? std::floor(room / count) : 0;
    float const rest = room - thickness * count;
    mVertical ? meter.mMeterRect.SetLeft(place.Left() + rest)
              : meter.mMeterRect.SetTop(place.Top() + rest);

    auto const first = static_cast<float>(mRuler->GetPixel1());
    float const length = static_cast<float>(mRuler->GetPixel2()) - first;
    RectT<float> channel = mVertical
        ? RectT<float>(meter.mMeterRect.Left() + 1, first, thickness, length)
        : RectT<float>(first, meter.mMeterRect.Top() + 1, length, thickness);
    for (std::size_t i = 0; i < meter.mChannelRects.size(); ++i) {
        meter.mChannelRects[i] = meter.mShown ? channel : RectT<float>();
        meter.mClipRects[i] = !meter.mShown || !mShowClipIndicators ? RectT<float>()
            : mVertical ? RectT<float>(channel.Left(), meter.mMeterRect.Top(), thickness, kClipSize)
                        : RectT<float>(channel.Right() + 2, channel.Top(), kClipSize, thickness);
        mVertical ? channel.Offset(thickness + 1, 0) : channel.Offset(0, thickness + 1);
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

    // Lengths from the quiet end. LEDs begin one pixel before it.
    float const whole = mVertical ? channel.Height() : channel.Width();
    auto const getLength = [&](double position) {
        float const length = static_cast<float>(position) * whole;
        return mShowLEDMeters && length > 0 ? SnapToBlocks(length + 1) - 1 : length;
    };
    float const lit = std::min(getLength(level), whole);
    float const first = getLength(mSegmentLevel1);
    float const second = std::max(first, getLength(mSegmentLevel2));
    auto const getPart = [&](float from, float to) {
        if (to <= from)
            return RectT<float>();
        return mVertical
            ? RectT<float>(channel.Left(), channel.Bottom() - to, channel.Width(), to - from)
            : RectT<float>(channel.Left() + from, channel.Top(), to - from, channel.Height());
    };
    low = getPart(0, std::min(lit, first));
    middle = getPart(first, std::min(lit, second));
    top = getPart(second, lit);

    peakMarker = GetPeakMarker(std::clamp(peak, 0., 1.), channel);
    if (mShowValley && valley <= 1)
        valleyMarker = GetValleyMarker(valley, peakMarker, channel);
}

RectT<float> UI_LevelMeterView::GetPeakMarker(double peak, RectT<float> const& channel) const
{
    float const thickness = mShowLEDMeters ? kBlock : 1;
    if (mVertical) {
        float const first = channel.Bottom() + 1;
        float y = channel.Bottom() - static_cast<float>(peak) * channel.Height();
        if (mShowLEDMeters) {
            y = first - SnapToBlocks(first - y);
            if (y < channel.Top() - 2)
                y += kBlock;
        }
        return {channel.Left(), y, channel.Width(), thickness};
    }
    float x = channel.Left() + static_cast<float>(peak) * channel.Width();
    if (mShowLEDMeters) {
        x = channel.Left() + SnapToBlocks(x - channel.Left());
        if (x >= channel.Right())
            x -= kBlock;
    }
    return {x, channel.Top(), thickness, channel.Height()};
}

// It stays clear of the peak marker, on the quiet side.
RectT<float> UI_LevelMeterView::GetValleyMarker(
    double valley, RectT<float> const& peakMarker, RectT<float> const& channel) const
{
    float const thickness = mShowLEDMeters ? kBlock : 2;
    if (mVertical) {
        float const first = channel.Bottom() + 1;
        float const y = channel.Bottom() - static_cast<float>(valley) * channel.Height();
        float const highest = peakMarker.Bottom() + thickness;
        float const place = std::max(highest, mShowLEDMeters ? first - SnapToBlocks(first - y) : y);
        return {channel.Left(), std::min(place, channel.Bottom()), channel.Width(), thickness};
    }
    float const x = channel.Left() + static_cast<float>(valley) * channel.Width() - 1;
    float const highest = peakMarker.Left() - 2 * thickness;
    float const place =
        std::min(highest, mShowLEDMeters ? channel.Left() + SnapToBlocks(x - channel.Left()) : x);
    return {std::max(place, channel.Left()), channel.Top(), thickness, channel.Height()};
}

void UI_LevelMeterView::UpdateLevelMeterDrawingRects(Long32 channel, LevelMeterProperty& meter)
{
    auto const i = static_cast<std::size_t>(channel);
    RectT<float> low, middle, top, peak, valley;
    CalculateLevelMeterDrawingRects(meter.mLevels[i], meter.mPeaks[i], meter.mValleys[i],
        meter.mChannelRects[i], low, middle, top, peak, valley);
    if (!meter.mShowMarkers[i])
        peak = valley = {};
    if (!mShowPeaks)
        peak = {};

    // Edges are drawn a little beyond their place.
    constexpr float kBeyond = 1;
    RectT<float>& changed = meter.mInvalidRects[i];
    auto const addStrip = [&](RectT<float> const& now, RectT<float> const& before) {
        RectT<float> strip = ChangedStrip(now, before);
        if (!strip.IsEmpty())
            changed.Union(mVertical ? strip.Inset(0, -kBeyond) : strip.Inset(-kBeyond, 0));
    };
    addStrip(Join(low, middle, top),
        Join(meter.mLowSegmentRects[i], meter.mMidSegmentRects[i], meter.mTopSegmentRects[i]));
    addStrip(peak, meter.mPeakRects[i]);
    addStrip(valley, meter.mValleyRects[i]);
    if (meter.mClipChanged[i]) {
        changed.Union(meter.mClipRects[i]);
        meter.mClipChanged[i] = false;
    }

    meter.mLowSegmentRects[i] = low;
    meter.mMidSegmentRects[i] = middle;
    meter.mTopSegmentRects[i] = top;
    meter.mPeakRects[i] = peak;
    meter.mValleyRects[i] = valley;
}

void UI_LevelMeterView::UpdateAllLevelMeterDrawingRects()
{
    for (auto& [id, meter] : mMeters) {
        for (Long32 i = 0; i < meter.mChannelCount; ++i)
            UpdateLevelMeterDrawingRects(i, meter);
    }
}

} // namespace zylui::controls
