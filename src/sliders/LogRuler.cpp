/*
 * Queues the numbers and ticks of a ruler on which equal distances are equal ratios. Draw() leaves
 * ranges that reach below 0, or span less than one power of the step, to LinearRuler. Otherwise
 * GetLogSpacing() moves the seed to the start of the range and picks a step, and the loop
 * multiplies from there. It has to run before the loop, which starts from the mLogSeed it sets.
 */
#include "zylui/sliders/LogRuler.h"

#include <algorithm>
#include <cmath>

namespace zylui::utility {

using zylcore::utility::LogTranslator;

namespace {

constexpr double kPowerTolerance = 1e-9; // of powers of the step

} // namespace

void LogRuler::SetLogSeed(double seed)
{
    // The given seed is kept apart because GetMinorTickCount() moves mLogSeed for the range in
    // use. NaN fails the comparison and is ignored too.
    if (seed > 0 && std::isfinite(seed))
        mGivenSeed = mLogSeed = seed;
}

bool LogRuler::IsLogarithmic_() const
{
    return GetValue1() >= 0 && GetValue2() >= 0 && HasScale_();
}

bool LogRuler::HasRoomForRatio_() const
{
    // The tolerance lets a range from 1 to 10 pass with a step of 10.
    return GetLogMaximum_() / GetLogMinimum_() > mLogStep * (1 - kPowerTolerance);
}

double LogRuler::GetLogMaximum_() const
{
    return std::max(GetValue1(), GetValue2());
}

double LogRuler::GetLogMinimum_() const
{
    double const minimum = std::min(GetValue1(), GetValue2());
    // No power of a step reaches 0, so a range from 0 to 2048 is treated as if it began at 2.
    return minimum > 0 ? minimum : GetLogMaximum_() / 1024;
}

LogTranslator<double> LogRuler::GetTranslator_() const
{
    return {mLogStep, std::min(GetValue1(), GetValue2()), GetLogMaximum_()};
}

int LogRuler::GetPixelFromValue(double value) const
{
    return LinearRuler::GetPixelFromValue(
        IsLogarithmic_() ? GetTranslator_().GetLinearValue(value) : value);
}

double LogRuler::GetValueFromPixel(int pixel) const
{
    double const value = LinearRuler::GetValueFromPixel(pixel);
    return IsLogarithmic_() ? GetTranslator_().GetLogarithmicValue(value) : value;
}

// As few decimals as tell the number, and none behind its third digit
int LogRuler::AutoPrecision(double value) const
{
    constexpr int kMostDecimals = 15;

    if (!std::isnormal(value))
        return 0;
    int const most =
        std::min(2 - static_cast<int>(std::floor(std::log10(std::abs(value)))), kMostDecimals);
    double const unit = std::pow(10., -most);
    int precision = 0;
    // For 0.25 up to 3 decimals are tried: 0.25 and 2.5 aren't whole, 25 is, so it gets 2. For
    // 1234 most is -1 and there are none.
    for (double scaled = std::round(value / unit) * unit; precision < most; scaled *= 10) {
        if (std::abs(scaled - std::round(scaled)) <= std::abs(scaled) * kPowerTolerance)
            break;
        ++precision;
    }
    return precision;
}

int LogRuler::GetMinorTickCount(bool decreasing)
{
    // One step before the range at the most
    double const start = decreasing ? GetLogMaximum_() : GetLogMinimum_();
    auto const move = [&](double seed) {
        double const steps = (std::log(start) - std::log(seed)) / std::log(mLogStep);
        return seed
            * std::pow(mLogStep,
                decreasing ? std::ceil(steps - kPowerTolerance)
                           : std::floor(steps + kPowerTolerance));
    };
    // From a seed of 1 with a step of 10, a range that rises from 20 starts at 10, and one that
    // falls from 20000 starts at 100000. The tolerance keeps rounding from adding a step where the
    // range begins right at a power.
    double const seed = move(mGivenSeed);
    mLogSeed = std::isnormal(seed) ? seed : move(1); // from too far away
    if (mLogStep >= 1.5 && mLogStep < 3.9)
        return 4;
    if (mLogStep >= 3.9 && mLogStep < 4.9)
        return 6;
    // A step of 10 gives 9 parts, so 10 to 100 has ticks at 20, 30 and so on.
    return static_cast<int>(std::min(mLogStep - 1, 20.0));
}

PointT<Long32> LogRuler::MeasureNumber_(drawbot::Drawbot* drawbot, double value)
{
    return MeasureString(drawbot, FormatNumber_(value, AutoPrecision(value)));
}

bool LogRuler::IsBehind_(double value, double step) const
{
    if (!std::isnormal(value))
        return true; // there are no more
    // Going by this one, the loops also visit one number past the end, which HasPlaceFor_() turns
    // away when drawing.
    double const last = value / step; // the number before
    return GetValue2() > GetValue1() ? last > GetValue2() : last < GetLogMinimum_();
}

bool LogRuler::GetLogSpacing(drawbot::Drawbot* drawbot, double& step, int& minorCount)
{
    bool const decreasing = GetValue2() < GetValue1();
    double const span = GetSpan_();
    double const ratio = std::log(GetLogMaximum_() / GetLogMinimum_());
    minorCount = GetMinorTickCount(decreasing);

    // The fewest powers of the step after which no number touches the next
    PointT<Long32> largest = MeasureNumber_(drawbot, GetLogMaximum_());
    auto const fits = [&](double power) {
        double const spacing = std::trunc((span - 3) * std::log(power) / ratio);
        return spacing > (IsVertical() ? largest.y + 1 : largest.x + 8);
    };
    bool found = false;
    // Squaring tries 10, 100, 10000 and so on; infinity ends it without a result.
    for (double power = mLogStep; !found && std::isfinite(power); power *= power) {
        step = decreasing ? 1 / power : power;
        found = fits(power);
        for (double value = mLogSeed; found && !IsBehind_(value, step); value *= step) {
            PointT<Long32> const size = MeasureNumber_(drawbot, value);
            largest = {std::max(largest.x, size.x), std::max(largest.y, size.y)};
            // A longer number than those before, such as 0.001 next to 100, can undo the fit.
            found = fits(power);
        }
    }
    return found;
}

bool LogRuler::HasPlaceFor_(double value) const
{
    // Repeated multiplying adds rounding errors, which must not push a number at the very end out
    // of range.
    return !IsLogarithmic_()
        || (value >= GetLogMinimum_() * (1 - kPowerTolerance)
            && value <= GetLogMaximum_() * (1 + kPowerTolerance));
}

void LogRuler::QueueNumber_(
    drawbot::Drawbot* drawbot, RectT<Long32> const& rect, double value, bool isMajor)
{
    if (!HasPlaceFor_(value))
        return;
    int const pixel = GetPixelFromValue(value);
    QueueString(drawbot, rect, FormatNumber_(value, AutoPrecision(value)), pixel,
        Flags<ULong32>(isMajor ? 0 : ULong32(kSecondaryLabel_)));
    isMajor ? QueueMajorTick(value, pixel) : QueueMinorTick(value, pixel);
}

void LogRuler::Draw(drawbot::Drawbot* drawbot, RectT<Long32> const& rect)
{
    if (!IsLogarithmic_() || !HasRoomForRatio_()) {
        LinearRuler::Draw(drawbot, rect);
        return;
    }
    DrawScale_(drawbot, rect, [&] {
        double step = 0;
        int minorCount = 0;
        bool const hasNumbers = GetLogSpacing(drawbot, step, minorCount);
        for (double value = mLogSeed; hasNumbers && !IsBehind_(value, step); value *= step) {
            QueueNumber_(drawbot, rect, value, /*isMajor=*/true);
            // Even in value, not in pixels. The lower limit of 1 avoids a division by 0 for steps
            // that have no parts.
            double const distance = (value * step - value) / std::max(minorCount, 1);
            for (int i = 1; i < minorCount; ++i)
                QueueNumber_(drawbot, rect, value + i * distance, /*isMajor=*/false);
        }
    });
}

} // namespace zylui::utility
