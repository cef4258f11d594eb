#include "zylui/sliders/LogRuler.h"

#include "zylui/drawbot/ScSaveSurfaceState.h"

#include <algorithm>
#include <cmath>

namespace zylui::utility {

using zylcore::utility::LogTranslator;

void LogRuler::SetLogSeed(double seed)
{
    if (seed > 0 && std::isfinite(seed))
        mLogSeed = seed;
}

bool LogRuler::IsLogarithmic() const
{
    return !mLinearFallback && GetValue1() >= 0 && GetValue2() >= 0 && HasScale();
}

double LogRuler::GetLogMaximum() const
{
    return std::max(GetValue1(), GetValue2());
}

double LogRuler::GetLogMinimum() const
{
    double const minimum = std::min(GetValue1(), GetValue2());
    return minimum > 0 ? minimum : GetLogMaximum() / 1024;
}

LogTranslator<double> LogRuler::GetTranslator() const
{
    return {mLogStep, std::min(GetValue1(), GetValue2()), GetLogMaximum()};
}

int LogRuler::GetPixelFromValue(double value) const
{
    return LinearRuler::GetPixelFromValue(
        IsLogarithmic() ? GetTranslator().GetLinearValue(value) : value);
}

double LogRuler::GetValueFromPixel(int pixel) const
{
    double const value = LinearRuler::GetValueFromPixel(pixel);
    return IsLogarithmic() ? GetTranslator().GetLogarithmicValue(value) : value;
}

int LogRuler::AutoPrecision(double value) const
{
    int precision = 0;
    for (double limit = 1; value <= limit && precision < 5; limit /= 10)
        ++precision;
    return precision;
}

int LogRuler::GetMinorTickCount(bool decreasing)
{
    // One step before the range at the most
    double const start = decreasing ? GetLogMaximum() : GetLogMinimum();
    auto const move = [&](double seed) {
        double const steps = (std::log(start) - std::log(seed)) / std::log(mLogStep);
        return seed
            * std::pow(mLogStep, decreasing ? std::ceil(steps - 1e-9) : std::floor(steps + 1e-9));
    };
    double const seed = move(mLogSeed);
    mLogSeed = std::isnormal(seed) ? seed : move(1); // from too far away
    if (mLogStep >= 1.5 && mLogStep < 3.9)
        return 4;
    if (mLogStep >= 3.9 && mLogStep < 4.9)
        return 6;
    return static_cast<int>(std::min(mLogStep - 1, 20.0));
}

PointT<Long32> LogRuler::MeasureNumber(drawbot::Drawbot* drawbot, double value)
{
    UTF16String number;
    GetRulerNumber(number, value, AutoPrecision(value));
    return MeasureString(drawbot, number);
}

bool LogRuler::IsBehind(double value, double step) const
{
    if (!std::isnormal(value))
        return true; // there are no more
    double const last = value / step; // the number before
    return GetValue2() > GetValue1() ? last > GetValue2() : last < GetLogMinimum();
}

bool LogRuler::GetLogSpacing(drawbot::Drawbot* drawbot, double& step, int& minorCount)
{
    bool const decreasing = GetValue2() < GetValue1();
    double const span = GetPixel2() - GetPixel1();
    double const ratio = std::log(GetLogMaximum() / GetLogMinimum());
    minorCount = GetMinorTickCount(decreasing);

    // The fewest powers of the step after which no number touches the next
    PointT<Long32> largest = MeasureNumber(drawbot, GetLogMaximum());
    auto const fits = [&](double power) {
        double const spacing = std::trunc((span - 3) * std::log(power) / ratio);
        return spacing > (IsVertical() ? largest.y + 1 : largest.x + 8);
    };
    bool found = false;
    for (double power = mLogStep; !found && std::isfinite(power); power *= power) {
        step = decreasing ? 1 / power : power;
        found = fits(power);
        for (double value = mLogSeed; found && !IsBehind(value, step); value *= step) {
            PointT<Long32> const size = MeasureNumber(drawbot, value);
            largest = {std::max(largest.x, size.x), std::max(largest.y, size.y)};
            found = fits(power);
        }
    }
    if (!found || minorCount == 0)
        return found;

    // Minor ticks that stand far from the numbers tell that the range is nearly linear.
    double const power = decreasing ? 1 / step : step;
    int const first = GetPixelFromValue(mLogSeed);
    int const second = GetPixelFromValue(mLogSeed + mLogSeed * (power - 1) / minorCount);
    mLinearFallback = std::abs(first - second) > std::trunc(span / power * 2);
    return true;
}

void LogRuler::QueueNumber(
    drawbot::Drawbot* drawbot, RectT<Long32> const& rect, double value, Flags<ULong32> flags)
{
    UTF16String number;
    GetRulerNumber(number, value, AutoPrecision(value));
    QueueString(drawbot, rect, number, GetPixelFromValue(value), flags);
}

void LogRuler::Draw(drawbot::Drawbot* drawbot, RectT<Long32> const& rect)
{
    mLinearFallback = false;
    double step = 0;
    int minorCount = 0;
    bool const hasNumbers = IsLogarithmic() && GetLogSpacing(drawbot, step, minorCount);
    if (!hasNumbers || mLinearFallback) {
        mLinearFallback = true;
        LinearRuler::Draw(drawbot, rect);
        return;
    }

    drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
    RulerBase::Draw(drawbot, rect);
    if (rect.IsEmpty())
        return;
    QueueEndLabels(drawbot, rect);
    for (double value = mLogSeed; !IsBehind(value, step); value *= step) {
        QueueNumber(drawbot, rect, value, Flags<ULong32>());
        QueueMajorTick(value, GetPixelFromValue(value));
        double const distance = (value * step - value) / std::max(minorCount, 1);
        for (int i = 1; i < minorCount; ++i) {
            double const minor = value + i * distance;
            QueueNumber(drawbot, rect, minor, Flags<ULong32>(kSecondaryLabel));
            QueueMinorTick(minor, GetPixelFromValue(minor));
        }
    }
    DrawMajorTicks(drawbot, rect);
    DrawMinorTicks(drawbot, rect);
    DrawStrings(drawbot);
}

} // namespace zylui::utility
