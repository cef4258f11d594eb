/*
 * Queues the numbers and ticks of a ruler whose values are fader positions or amplitudes and whose
 * numbers are decibels. Draw() builds a Scale_ for one drawing, which queues the silent end and
 * then walks upwards, choosing numbers by the room they have. It reckons in decibels and gets to
 * pixels through the ruler's values, so both conversions have to follow the same choice of
 * IsFader_().
 */
#include "zylui/sliders/DecibelRuler.h"

#include "utility/Axis.h"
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
    // Rounding must not turn 3 into 2.9999999 and so into the next case. A distance of 12 gives 4
    // parts, 6 gives 6, 2 gives 4 and 0.5 gives 2.
    decibels += kTolerance;
    if (decibels >= 30)
        return static_cast<int>(decibels / 10);
    if (decibels >= 9)
        return static_cast<int>(decibels / 3);
    if (decibels >= 3)
        return static_cast<int>(decibels);
    return decibels >= 1 ? 4 : 2;
}

// Whatever else has room, 0 dB has its number.
double GetNextNumber(double decibels, double step)
{
    // From -1 with a step of 3 comes 0 and not 2; the steps then count from 0.
    return decibels < -kTolerance && decibels + step > 0 ? 0 : decibels + step;
}

} // namespace

DecibelRuler::DecibelRuler()
    : mTranslator(new FaderTranslator(0.75, 15))
{
}

void DecibelRuler::SetTranslator(boost::intrusive_ptr<FaderTranslator> translator)
{
    // The conversions below use the translator unchecked, so the member must not become null.
    ZYL_REQUIRE(translator);
    mTranslator = std::move(translator);
}

double DecibelRuler::GetValueFromDecibels_(double decibels) const
{
    return IsFader_() ? mTranslator->GetNormalizedValue(decibels)
                      : zylcore::utility::DecibelsToAmplitude(decibels);
}

double DecibelRuler::GetDecibelsFromValue_(double value) const
{
    return IsFader_() ? mTranslator->GetDecibelValue(value)
                      : zylcore::utility::AmplitudeToDecibels(value);
}

void DecibelRuler::GetRulerNumber(UTF16String& text, double value, int precision) const
{
    text = IsHidingAllNumbers()
        ? L" "
        : zylcore::utility::NumberToString(
            value, 1, static_cast<unsigned long long>(precision), Flags<unsigned short>());
}

// What one drawing shows. Upper numbers stand at positive values, lower ones at their mirror
// images.
struct DecibelRuler::Scale_ {
    // The members are set from top to bottom and later ones use earlier ones, so their order
    // matters.
    DecibelRuler& ruler;
    drawbot::Drawbot* const drawbot;
    RectT<Long32> const rect;
    int const silence = ruler.GetPixelFromValue(0);
    int const direction = ruler.GetValue2() > ruler.GetValue1() ? 1 : -1;
    int const high = direction > 0 ? ruler.GetPixel2() : ruler.GetPixel1();
    int const low = direction > 0 ? ruler.GetPixel1() : ruler.GetPixel2();
    // With values from 0 up, silence is at the low end and there is no lower side.
    bool const hasUpper = (high - silence) * direction > 0;
    bool const hasLower = (silence - low) * direction > 0;
    int const gap = ruler.IsVertical() ? 2 : 6; // between labels

    void Queue()
    {
        UTF16String const silent =
            ruler.IsHidingAllNumbers() ? L" " : zylcore::utility::kInfinityStrings.negative;
        ruler.QueueString(drawbot, rect, silent, silence, Flags<ULong32>());
        ruler.QueueMajorTick(0, silence);

        double const largest = std::max(std::abs(ruler.GetValue1()), std::abs(ruler.GetValue2()));
        double const end = ruler.GetDecibelsFromValue_(largest);
        if (ruler.IsFader_()) {
            // An end of 5.97 is shown as a whole number, 5.8 with one decimal.
            QueueNumber(largest, end, std::abs(end - std::round(end)) < 0.05 ? 0 : 1);
            QueueNumber(ruler.mTranslator->GetZeroPosition(), 0, 0);
        }
        // Else there is a number beyond the end, for the ticks up to there.
        QueueWhatFits(
            {zylcore::utility::kSilentDecibels, silence, ruler.IsFader_() ? 0 : GetLength(silent)},
            end, ruler.IsFader_() ? end : end + 6);
    }

    struct Label {
        double decibels;
        int pixel;
        int length; // along the ruler
    };

    // Goes up from silence. Labels that don't fit are left out while last stays where it is, so
    // the free room grows until one fits.
    void QueueWhatFits(Label last, double end, double most)
    {
        Label const zero{0, GetPixel(0), GetLength(L"0")};
        double step = 3;
        int room = 2; // labels more that have to fit before the step gets finer
        int count = 0;
        int lengths = 0;
        for (double decibels = last.decibels; decibels <= most + kTolerance;
             decibels = GetNextNumber(decibels, step)) {
            int const precision = step < 1 ? 1 : 0;
            Label const label{
                decibels, GetPixel(decibels), GetLength(ruler.FormatNumber_(decibels, precision))};
            int const free = GetFree(last, label);
            // Below 0 dB a number also has to leave room for the 0, if the scale reaches above it.
            bool const isInWay = end > kTolerance && decibels < 0 && GetFree(label, zero) <= gap;
            if (free <= gap || isInWay)
                continue;

            QueueNumber(ruler.GetValueFromDecibels_(decibels), decibels, precision);
            // The first number has silence before it, and that distance gets no ticks.
            if (++count > 1)
                QueueMinorTicks(last.decibels, decibels);
            lengths += label.length;
            // With labels of 10 on average, a gap of 2 and room for 2, more than 24 free pixels
            // make the step finer. It goes 3, 2, 1, 0.5 and not back.
            if (free > room * (lengths / count + gap)) {
                step = step > 2.9 ? 2 : step > 1.9 ? 1 : 0.5;
                room = step < 1 ? 1 : 2;
            }
            last = label;
        }
    }

    void QueueNumber(double value, double decibels, int precision)
    {
        UTF16String const number = ruler.FormatNumber_(decibels, precision);
        QueueOnSides(value, [&](double side, int pixel) {
            ruler.QueueString(drawbot, rect, number, pixel, Flags<ULong32>());
            ruler.QueueMajorTick(side, pixel);
        });
    }

    void QueueMinorTicks(double from, double to)
    {
        // The parts are even in decibels, not in pixels.
        int const count = GetMinorCount(to - from);
        for (int i = 1; i < count; ++i)
            QueueOnSides(ruler.GetValueFromDecibels_(from + i * (to - from) / count),
                [&](double side, int pixel) { ruler.QueueMinorTick(side, pixel); });
    }

    template <class Function> void QueueOnSides(double value, Function const& queue)
    {
        int const pixel = ruler.GetPixelFromValue(value);
        // With silence at 100, pixel 130 has its mirror image at 70.
        if (hasLower)
            queue(-value, 2 * silence - pixel);
        if (hasUpper)
            queue(value, pixel);
    }

    int GetPixel(double decibels) const
    {
        return ruler.GetPixelFromValue(ruler.GetValueFromDecibels_(decibels));
    }

    int GetLength(UTF16String const& text) const
    {
        return Axis(ruler.IsVertical()).GetLength(ruler.MeasureString(drawbot, text));
    }

    // The pixels between two labels centred on their places, below 0 if they overlap: places 20
    // apart with lengths of 10 and 8 leave 11.
    int GetFree(Label const& lower, Label const& upper) const
    {
        return (upper.pixel - lower.pixel) * direction - lower.length / 2 - upper.length / 2;
    }
};

void DecibelRuler::Draw(drawbot::Drawbot* drawbot, RectT<Long32> const& rect)
{
    DrawScale_(drawbot, rect, [&] {
        if (HasScale_())
            Scale_{*this, drawbot, rect}.Queue();
    });
}

} // namespace zylui::utility
