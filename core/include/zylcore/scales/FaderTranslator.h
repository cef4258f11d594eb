#pragma once

#include "zylcore/objects/RefCountedObject.h"

#include <algorithm>
#include <cmath>

namespace zylcore::utility {

constexpr double kSilentDecibels = -150; // what counts as silence

inline double AmplitudeToDecibels(double amplitude)
{
    return 20 * std::log10(std::max(amplitude, 1e-15));
}

inline double DecibelsToAmplitude(double decibels)
{
    return std::pow(10, decibels / 20);
}

// The way of a fader between 0 and 1: 0 dB lies at the curve position, the decibel range at the
// top, and the levels below 0 dB come closer to each other the quieter they are.
template <class T> class FaderTranslator : public RefCountedObject {
public:
    FaderTranslator(T curvePosition, T decibelRange)
        : mPosition(std::clamp<T>(curvePosition, T(0.51), T(0.9)))
        , mRange(std::clamp<T>(decibelRange, 3, 96))
        , mExponent(static_cast<T>(
              std::log(DecibelsToAmplitude(-mRange)) / std::log((2 * mPosition - 1) / mPosition)))
    {
    }

    T GetZeroPosition() const { return mPosition; }

    T GetNormalizedValue(T decibels) const
    {
        if (decibels > 0)
            return std::min<T>(2 * mPosition - GetNormalizedValue(-decibels), 1);
        return decibels <= T(kSilentDecibels)
            ? 0
            : mPosition * static_cast<T>(DecibelsToAmplitude(decibels / mExponent));
    }

    T GetDecibelValue(T position) const
    {
        if (position > mPosition) // the mirror image
            return -GetDecibelValue(std::max(2 * mPosition - position, 2 * mPosition - 1));
        return std::max<T>(mExponent * static_cast<T>(AmplitudeToDecibels(position / mPosition)),
            T(kSilentDecibels));
    }

private:
    T mPosition;
    T mRange;
    T mExponent;
};

} // namespace zylcore::utility
