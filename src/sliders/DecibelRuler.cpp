#include "zylui/sliders/DecibelRuler.h"

#include "zylcore/errors/Contract.h"
#include "zylcore/numbers/Numbers.h"

#include <algorithm>
#include <cmath>

namespace zylui::utility {
namespace {

constexpr double kTolerance = 1e-6;

// Into how many parts the distance of two neighbouring numbers is divided: ticks every 10, 3 or 1
// dB, then halves and quarters
int GetMinorCount(double decibels)
{
    decibels += kTolerance;
    if (decibels >= 30)
        return static_cast<int>(decibels / 10);
    if (decibels >= 9)
        return static_cast<int>(decibels / 3);
    if (decibels >= 3)
        return static_cast<int>(decibels);
    return decibels >= 1 ? 4 : 2;
}

} // namespace

DecibelRuler::DecibelRuler()
    : mTranslator(new FaderTranslator(0.75, 15))
{
}

void DecibelRuler::SetTranslator(boost::intrusive_ptr<FaderTranslator> translator)
{
    ZYL_REQUIRE(translator);
    mTranslator = std::move(translator);
}

double DecibelRuler::GetValueFromDecibels(double decibels) const
{
    return IsFader() ? mTranslator->GetNormalizedValue(decibels)
                     : zylcore::utility::DecibelsToAmplitude(decibels);
}

double DecibelRuler::GetDecibelsFromValue(double value) const
{
    return IsFader() ? mTranslator->GetDecibelValue(value)
                     : zylcore::utility::AmplitudeToDecibels(value);
}

void DecibelRuler::GetRulerNumber(UTF16String& text, double value, int precision) const
{
    text = IsHidingAllNumbers()
        ? L" "
        : zylcore::utility::NumberToString(
            value, 1, static_cast<unsigned long long>(precision), Flags<unsigned short>());
}

void DecibelRuler::Draw(drawbot::Drawbot* drawbot, RectT<Long32> const& rect)
{
    DrawScale(drawbot, rect, [&] { QueueScale(drawbot, rect); });
}

void DecibelRuler::QueueScale(drawbot::Drawbot* drawbot, RectT<Long32> const& rect)
{
    if (!HasScale())
        return;
    int const silence = GetPixelFromValue(0);
    int const direction = GetValue2() > GetValue1() ? 1 : -1;
    // Upper numbers stand at positive values, lower ones at their mirror images.
    bool const hasUpper = direction > 0 ? silence < GetPixel2() : silence > GetPixel1();
    bool const hasLower = direction > 0 ? silence > GetPixel1() : silence < GetPixel2();
    double const largest = std::max(std::abs(GetValue1()), std::abs(GetValue2()));
    // A number beyond the end, for the ticks up to there
    double const most = GetDecibelsFromValue(largest) + (IsFader() ? 0 : 6);

    auto const queue = [&](double value, double decibels, int precision) {
        UTF16String number;
        GetRulerNumber(number, decibels, precision);
        int const pixel = GetPixelFromValue(value);
        if (hasLower) {
            QueueString(drawbot, rect, number, 2 * silence - pixel, Flags<ULong32>());
            QueueMajorTick(-value, 2 * silence - pixel);
        }
        if (hasUpper) {
            QueueString(drawbot, rect, number, pixel, Flags<ULong32>());
            QueueMajorTick(value, pixel);
        }
    };

    UTF16String const silent =
        IsHidingAllNumbers() ? L" " : zylcore::utility::kInfinityStrings.negative;
    QueueString(drawbot, rect, silent, silence, Flags<ULong32>());
    QueueMajorTick(0, silence);
    if (IsFader()) {
        queue(largest, most, std::abs(most - std::round(most)) < 0.05 ? 0 : 1);
        queue(mTranslator->GetZeroPosition(), 0, 0);
    }

    // A label along the ruler: where it is, and half its length with a gap
    int const gap = IsVertical() ? 2 : 6;
    auto const getLength = [&](UTF16String const& text) {
        PointT<Long32> const size = MeasureString(drawbot, text);
        return IsVertical() ? size.y : size.x;
    };
    struct {
        double decibels;
        int pixel;
        int length;
    } last{zylcore::utility::kSilentDecibels, silence, IsFader() ? 0 : getLength(silent)};

    // Whatever else has room, 0 dB has its number.
    auto const getNext = [](double decibels, double step) {
        double const next = decibels + step;
        return decibels < -kTolerance && next > 0 ? 0 : next;
    };
    int const zero = GetPixelFromValue(GetValueFromDecibels(0));
    bool const hasZero = GetDecibelsFromValue(largest) > kTolerance;
    int const zeroLength = getLength(L"0");

    double step = 3;
    int room = 2; // labels more that have to fit before the step gets finer
    int count = 0;
    int lengths = 0;
    for (double decibels = last.decibels; decibels <= most + kTolerance;
         decibels = getNext(decibels, step)) {
        double const value = GetValueFromDecibels(decibels);
        int const pixel = GetPixelFromValue(value);
        UTF16String number;
        GetRulerNumber(number, decibels, step < 1 ? 1 : 0);
        int const length = getLength(number);
        int const free = (pixel - last.pixel) * direction - last.length / 2 - length / 2;
        bool const isInWay = hasZero && decibels < 0
            && (zero - pixel) * direction - zeroLength / 2 - length / 2 <= gap;
        if (free <= gap || isInWay)
            continue;

        queue(value, decibels, step < 1 ? 1 : 0);
        ++count;
        lengths += length;
        int const minorCount = count > 1 ? GetMinorCount(decibels - last.decibels) : 0;
        for (int i = 1; i < minorCount; ++i) {
            double const minor =
                GetValueFromDecibels(last.decibels + i * (decibels - last.decibels) / minorCount);
            int const minorPixel = GetPixelFromValue(minor);
            if (hasLower)
                QueueMinorTick(-minor, 2 * silence - minorPixel);
            if (hasUpper)
                QueueMinorTick(minor, minorPixel);
        }
        if (free > room * (lengths / count + gap)) {
            step = step > 2.9 ? 2 : step > 1.9 ? 1 : 0.5;
            room = step < 1 ? 1 : 2;
        }
        last = {decibels, pixel, length};
    }
}

} // namespace zylui::utility
