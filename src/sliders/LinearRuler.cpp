/*
 * Queues the numbers and ticks of an evenly divided ruler. GetSpacing() tries ever larger steps,
 * which QuantizeStep() turns into round ones, until the largest number fits between two of them.
 * QueueScale_() then skips to the part in view and goes on from number to number with
 * GetNextValue(). The step has the sign of the range, so the same loop serves rulers that run
 * downwards.
 */
#include "zylui/sliders/LinearRuler.h"

#include "utility/Axis.h"
#include <algorithm>
#include <cmath>

namespace zylui::utility {

void LinearRuler::QuantizeStep(double& step, int& precision, int& minorCount) const
{
    constexpr double kFinest = 2e-6;

    // Steps below 0.5 fall to the next one of 5, 2 and 1 parts of a power of ten.
    precision = 1;
    // A step of 0.3 becomes 0.2 with one decimal, 0.07 becomes 0.05 with two. The limit kFinest
    // makes the loop end, at six decimals at the latest.
    for (double power = 10; step < 0.5; power *= 10, ++precision) {
        for (int const parts : {5, 2, 1}) {
            if (parts / power <= std::max(step, kFinest)) {
                step = parts / power;
                minorCount = parts == 5 ? 5 : 2;
                return;
            }
        }
    }
    // Others rise to the next one in the series.
    precision = 0;
    bool const dozens = mStyle.IsSet(kDozenSteps);
    int const factors[] = {1, dozens ? 3 : 2, dozens ? 6 : 5};
    // The next one is strictly greater: 1 becomes 2 and 7 becomes 10, or 12 in dozens. An infinite
    // step would keep this going for ever, so the caller has to rule it out.
    for (double power = 1;; power *= dozens ? 12 : 10) {
        for (int const factor : factors) {
            if (power * factor > step) {
                step = power * factor;
                // So 10 is divided into 5 parts, 20 into 2 and 50 into 5; in dozens, 12 into 6 and
                // 36 into 3.
                minorCount = factor == 1 ? factors[2] : factor;
                return;
            }
        }
    }
}

bool LinearRuler::GetSpacing(drawbot::Drawbot* drawbot, double largest, double& start, double& step,
    int& minorCount, int& precision) const
{
    if (!HasScale_())
        return false;
    double const range = GetValue2() - GetValue1();
    double const span = GetSpan_();
    // With a factor below 1, a range of 100 over a span of 500 has the divisor 10. The first try
    // is then 4, which becomes 5.
    double const divisor = GetStepFactor() < 1 ? span / 50 : GetStepFactor();
    double const sign = range < 0 ? -1 : 1;
    for (double factor = 0.4; factor <= 1e7; factor *= 1.2) {
        step = std::abs(range / divisor * factor);
        if (!std::isfinite(step))
            return false;
        QuantizeStep(step, precision, minorCount);
        // A multiple of the step, at or before the first value: with a step of 5, 12 gives 5 and
        // -3 gives -5.
        start = std::trunc((GetValue1() - sign * step) / step) * step;
        if (!std::isfinite(start))
            return false; // the next step is beyond all numbers

        PointT<Long32> const size =
            MeasureString(drawbot, FormatNumber_(largest, IsVertical() ? 0 : precision));
        double const distance = std::trunc(step * (span - 3) / std::abs(range));
        if (distance > (IsVertical() ? size.y + 1 : size.x + 8)) {
            step *= sign;
            return true;
        }
    }
    return false;
}

void LinearRuler::Draw(drawbot::Drawbot* drawbot, RectT<Long32> const& rect)
{
    DrawScale_(drawbot, rect, [&] { QueueScale_(drawbot, rect); });
}

void LinearRuler::QueueScale_(drawbot::Drawbot* drawbot, RectT<Long32> const& rect)
{
    double const range = GetValue2() - GetValue1();
    double const largest = std::max(std::abs(GetValue1()), std::abs(GetValue2()));
    double value = 0;
    double step = 0;
    int minorCount = 1;
    int precision = 0;
    if (!GetSpacing(drawbot, largest, value, step, minorCount, precision))
        return;
    if (mStyle.IsSet(kWholeSteps) && std::abs(step) <= 1) {
        step = range < 0 ? -1 : 1;
        value = std::floor(GetValue1() - step);
        precision = 0;
        minorCount = 1;
    }

    // From one step before what is in view to one behind it, for numbers that show in part. Rulers
    // can be much longer.
    auto const [first, last] = Axis(IsVertical()).GetSpan(rect);
    double skipped = 0;
    // A binary search finds how many numbers to skip without visiting them. If number 41 is the
    // first in view, 32, 4, 2 and 1 add up to 39, where the drawing starts.
    for (double most = std::exp2(std::ceil(std::log2(range / step + 2))); most >= 1; most /= 2) {
        if (GetPixelFromValue(value + (skipped + most + 1) * step) < first)
            skipped += most;
    }
    // A ruler that goes its own way has to go all of it.
    auto const isEvenAt = [&](double place) { return GetNextValue(place, step) == place + step; };
    if (double const start = value + skipped * step; isEvenAt(value) && isEvenAt(start))
        value = start;
    // The capture as end is needed because C++17 lambdas can't capture a structured binding.
    auto const isBehind = [&, end = last] {
        return (range > 0 ? value > GetValue2() + step : value < GetValue2() + step)
            || GetPixelFromValue(value - step) > end;
    };
    constexpr int kMostNumbers = 100000;
    for (int i = 0; i < kMostNumbers && !isBehind(); ++i) {
        if (HasPlaceFor_(value)) {
            int const pixel = GetPixelFromValue(value);
            QueueString(drawbot, rect, FormatNumber_(value, precision), pixel, Flags<ULong32>());
            QueueMajorTick(value, pixel);
        }

        double const minorStep = AdjustMinorStep(step);
        for (int minor = 1; minor < minorCount; ++minor) {
            // Checked by itself, so a tick can show even if the number before it has no place.
            double const between = value + minorStep * minor / minorCount;
            if (HasPlaceFor_(between))
                QueueMinorTick(between, GetPixelFromValue(between));
        }
        double const next = GetNextValue(value, step);
        if (next == value)
            break; // too large for such a step
        value = next;
    }
}

} // namespace zylui::utility
