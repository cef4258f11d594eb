#include "zylui/sliders/RulerBase.h"

#include "utility/Axis.h"
#include "zylcore/numbers/Numbers.h"
#include "zylcore/scales/PixelScale.h"
#include "zylui/drawbot/BrushP.h"
#include "zylui/drawbot/PathP.h"
#include "zylui/drawbot/PenP.h"
#include "zylui/drawbot/ScSaveSurfaceState.h"
#include "zylui/drawbot/ShapeHelpers.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/UI_Node.h"

#include <algorithm>
#include <cmath>

namespace zylui::utility {

using drawbot::ColorRGBA;
using drawbot::Drawbot;
using drawbot::ScSaveSurfaceState;

namespace {

constexpr int kTextGap = 2; // to the ticks, and to the ruler's end

UTF16String Format(double value, int decimals, unsigned short flags = 0)
{
    return zylcore::utility::NumberToString(
        value, 1, static_cast<unsigned long long>(decimals), Flags<unsigned short>(flags));
}

} // namespace

RulerBase::RulerBase()
    : mFontName(ui::GetFontName(0))
{
}

// Settings

void RulerBase::SetValueRange(double value1, double value2)
{
    mValue1 = value1;
    mValue2 = value2;
    ClearQueues();
}

void RulerBase::SetPixelRange(int pixel1, int pixel2)
{
    mPixel1 = pixel1;
    mPixel2 = pixel2;
    ClearQueues();
}

void RulerBase::ClearQueues()
{
    mMajorTicks = {};
    mMinorTicks = {};
    mPrimaryLabels = {};
    mSecondaryLabels = {};
}

bool RulerBase::HasScale_() const
{
    double const range = GetValue2() - GetValue1();
    return range != 0 && std::isfinite(range) && GetSpan_() >= 1;
}

int RulerBase::GetPixelFromValue(double value) const
{
    constexpr double kFarAway = 7e8; // from where a mirror image still has a number
    constexpr double kTolerance = 1e-6; // 0.58 of 400 pixels are slightly less than 232
    double const offset = zylcore::utility::GetPixelFromValue(
        value, GetSpan_(), GetValue1(), GetValue2() - GetValue1());
    double const pixel = mPixel1 + std::trunc(offset + std::copysign(kTolerance, offset));
    return static_cast<int>(std::clamp(pixel, -kFarAway, kFarAway));
}

double RulerBase::GetValueFromPixel(int pixel) const
{
    return zylcore::utility::GetValueFromPixel(
        static_cast<double>(pixel) - mPixel1, GetSpan_(), GetValue1(), GetValue2() - GetValue1());
}

// Queues

void RulerBase::QueueTick_(Ticks_& ticks, double value, int pixel)
{
    if (!IsInRange_(pixel))
        return;
    ticks.values.push_back(value);
    ticks.pixels.push_back(pixel);
}

void RulerBase::SetFontSize(float size)
{
    mFontSize = size;
    mFontSupplier = nullptr;
}

void RulerBase::PrepareFont_(Drawbot* drawbot) const
{
    if (mFontSupplier == drawbot->GetSupplier())
        return;
    mFontSupplier = zylcore::utility::HoldIfCounted(drawbot->GetSupplier());
    mFont.Init(drawbot->GetSupplier(), mFontName.c_str(), nullptr, mFontSize);
    mTextSizes.clear();
}

PointT<Long32> RulerBase::MeasureString(Drawbot* drawbot, UTF16String const& text) const
{
    constexpr std::size_t kMostSizes = 1000;

    if (!drawbot->GetSurface() || text.empty())
        return {};
    PrepareFont_(drawbot);
    if (auto const known = mTextSizes.find(text); known != mTextSizes.end())
        return known->second;
    if (mTextSizes.size() == kMostSizes)
        mTextSizes.clear();
    PointT<Long32> const size(
        static_cast<Long32>(mFont->MeasureStringWidth(text.c_str(), -1) + 2.5f),
        static_cast<Long32>(mFont->GetSize() + 0.5f));
    mTextSizes.emplace(text, size);
    return size;
}

RectT<Long32> RulerBase::PlaceLabel_(
    RectT<Long32> const& rect, PointT<Long32> const& size, int pixel, Flags<ULong32> flags) const
{
    // Along the ruler
    Axis const axis(mVertical);
    Long32 const length = axis.GetLength(size);
    auto const [first, end] = axis.GetSpan(rect);
    Long32 const last = end - length;
    Long32 const distance = mVertical ? 2 : 8; // of the labels at the ends from theirs
    Long32 along = pixel - length / 2 + (mVertical ? 0 : 1);
    if (flags.IsSet(kStartLabel_)) {
        along = pixel - 3 * length / 2 - distance;
        if (along < first)
            along = first + kTextGap;
    } else if (flags.IsSet(kEndLabel_)) {
        along = pixel + length / 2 + distance;
        if (along > last)
            along = last - kTextGap;
    }

    // Across it
    Long32 const offset = mVertical ? 1 : 0;
    Long32 const depth = axis.GetOther().GetLength(size);
    Long32 const across = axis.GetOther().GetSpan(rect).first + offset
        + (mTextNearTickStart ? mMajorExtent.start - kTextGap - depth
                              : mMajorExtent.end + kTextGap);
    return {axis.GetPoint(along, across), size};
}

// Rulers can be much longer than their view, so only labels that may reach this place are compared.
bool RulerBase::IsFree_(RectT<Long32> const& place, Labels_ const& labels) const
{
    std::pair<long long, long long> const span = Axis(mVertical).GetSpan(place);
    return std::none_of(labels.places.lower_bound(span.first - labels.longest),
        labels.places.lower_bound(span.second),
        [&place](auto const& other) { return !other.second.Intersection(place).IsEmpty(); });
}

bool RulerBase::QueueString(Drawbot* drawbot, RectT<Long32> const& rect, UTF16String const& text,
    int pixel, Flags<ULong32> flags)
{
    bool const isAtEnd = flags.IsSet(kStartLabel_ | kEndLabel_);
    if (text.empty() || (mHideTruncated && !isAtEnd && !IsInRange_(pixel)))
        return false;

    auto& labels = flags.IsSet(kSecondaryLabel_) ? mSecondaryLabels : mPrimaryLabels;
    RectT<Long32> const place = PlaceLabel_(rect, MeasureString(drawbot, text), pixel, flags);
    Axis const axis(mVertical);
    auto const [first, last] = axis.GetSpan(place);
    auto const [start, end] = axis.GetSpan(rect);
    bool const isTruncated = first < start || last > end;
    // Without its last digits a number would say something else.
    bool const isCut =
        mVertical && !isAtEnd && (place.Left() < rect.Left() || place.Right() > rect.Right() + 1);
    if ((mHideTruncated && isTruncated) || isCut || !IsFree_(place, labels))
        return false;
    labels.queue.push_back({text, place});
    labels.places.emplace(first, place);
    labels.longest = std::max<long long>(labels.longest, last - first);
    return true;
}

// Drawing

ColorRGBA RulerBase::GetMajorColor()
{
    ColorRGBA color =
        mTheme ? mTheme->GetColor(ui::kColorRulerMark) : ui::GetColor(ui::kColorRulerMark);
    if (!mColorEnabled)
        color.SetAlpha(0.1f);
    return color;
}

void RulerBase::Draw(Drawbot* drawbot, RectT<Long32> const& rect)
{
    ClearQueues();
    if (!rect.IsEmpty())
        ui::UI_Node::UI_ClipToRect(RectT<float>(rect), drawbot);
}

void RulerBase::DrawScale_(
    Drawbot* drawbot, RectT<Long32> const& rect, std::function<void()> const& queueNumbers)
{
    ScSaveSurfaceState const saved(drawbot->GetSurface());
    RulerBase::Draw(drawbot, rect);
    if (rect.IsEmpty() || !HasScale_())
        return;
    QueueString(drawbot, rect, mLabel1, mPixel1, Flags<ULong32>(kStartLabel_));
    QueueString(drawbot, rect, mLabel2, mPixel2, Flags<ULong32>(kEndLabel_));
    queueNumbers();
    DrawMajorTicks(drawbot, rect);
    DrawMinorTicks(drawbot, rect);
    DrawStrings(drawbot);
}

void RulerBase::DrawTicks(Drawbot* drawbot, RectT<Long32> const& rect,
    std::vector<int> const& pixels, ColorRGBA const& color, int start, int end)
{
    if (pixels.empty())
        return;
    Axis const axis(mVertical);
    auto const base = static_cast<float>(axis.GetOther().GetSpan(rect).first);
    float const from = base + static_cast<float>(start);
    float const to = base + static_cast<float>(end);
    drawbot::PathP path(drawbot->GetSupplier());
    for (int const pixel : pixels) {
        float const along = static_cast<float>(pixel) + 0.5f;
        path->MoveTo(axis.GetPoint(along, from));
        path->LineTo(axis.GetPoint(along, to));
    }
    ScSaveSurfaceState const saved(drawbot->GetSurface());
    drawbot->GetSurface()->SetAntiAliasPolicy(drawbot::kAntiAliasNone);
    drawbot->GetSurface()->StrokePath(drawbot::PenP(drawbot->GetSupplier(), color, 1), path);
}

void RulerBase::DrawMajorTicks(Drawbot* drawbot, RectT<Long32> const& rect)
{
    DrawTicks(
        drawbot, rect, mMajorTicks.pixels, GetMajorColor(), mMajorExtent.start, mMajorExtent.end);
}

void RulerBase::DrawMinorTicks(Drawbot* drawbot, RectT<Long32> const& rect)
{
    DrawTicks(
        drawbot, rect, mMinorTicks.pixels, GetMinorColor(), mMinorExtent.start, mMinorExtent.end);
}

void RulerBase::DrawStrings(Drawbot* drawbot)
{
    if (mPrimaryLabels.queue.empty() && mSecondaryLabels.queue.empty())
        return;
    ScSaveSurfaceState const saved(drawbot->GetSurface());
    drawbot->GetSurface()->SetAntiAliasPolicy(drawbot::kAntiAliasNormal);
    auto const draw = [&](RulerLabel const& label, drawbot::BrushP const& brush) {
        PointT<float> const anchor(static_cast<float>(label.rect.GetCenter().x),
            GetFontBaseline(mFont, RectT<float>(label.rect)));
        drawbot->GetSurface()->DrawString(brush, mFont, label.text.c_str(), anchor,
            drawbot::kTextCenter, drawbot::kTruncateNone, 0);
    };

    drawbot::BrushP const brush(drawbot->GetSupplier(), GetMajorColor());
    for (RulerLabel const& label : mPrimaryLabels.queue)
        draw(label, brush);

    ColorRGBA faint = GetMinorColor();
    faint.SetAlpha(faint.GetAlpha() * 0.4f);
    drawbot::BrushP const faintBrush(drawbot->GetSupplier(), faint);
    for (RulerLabel const& label : mSecondaryLabels.queue) {
        if (IsFree_(label.rect, mPrimaryLabels))
            draw(label, faintBrush);
    }
}

// Numbers

int RulerBase::FindPrecision(double value, double unit) const
{
    int precision = 0;
    for (; std::fmod(value, unit) != 0 && unit > 0.01; unit /= 10)
        ++precision;
    return precision;
}

UTF16String RulerBase::FormatNumber_(double value, int precision) const
{
    UTF16String text;
    GetRulerNumber(text, value, precision);
    return text;
}

void RulerBase::GetRulerNumber(UTF16String& text, double value, int precision) const
{
    constexpr double kTolerance = 1e-9;
    double const size = std::abs(value);
    if (mHideNumbers) {
        text = L" "; // it takes its room all the same
    } else if (!mAbbreviate || (size > 0.01 - kTolerance && size < 1000)) {
        text = Format(value, precision);
    } else if (size <= kTolerance) {
        text = Format(value, std::min(precision, 1));
    } else if (size >= 1000) {
        double const unit = size >= 1e9 ? 1e9 : size >= 1e6 ? 1e6 : 1000;
        text = Format(
            value / unit, FindPrecision(value, unit), zylcore::utility::kFormatNoTrailingZeros);
        text += unit == 1e9 ? L'G' : unit == 1e6 ? L'M' : L'k';
    } else if (size <= 1e-5 - kTolerance) {
        text = Format(value * 1e6, std::max(0, precision - 6)) + L'\u00B5';
    } else {
        text = Format(value * 1000, std::max(0, precision - 3)) + L'm';
    }
}

} // namespace zylui::utility
