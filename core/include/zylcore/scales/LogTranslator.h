#pragma once

#include "zylcore/objects/RefCountedObject.h"

#include <algorithm>
#include <cmath>

namespace zylcore::utility {

// Spreads a range so that equal ratios are equally long. A range from 0 begins at a 1,024th of its
// maximum.
template <class T> class LogTranslator : public RefCountedObject {
public:
    LogTranslator(T /*base*/, T minimum, T maximum) // which is the same for any base
        : mMinimum(minimum < T(1e-15) ? maximum / 1024 : minimum)
        , mStart(minimum)
        , mRange(maximum - minimum)
        , mDecades(std::log(maximum / mMinimum))
    {
    }

    // Both stay within the range.
    T GetLinearValue(T value) const
    {
        T const way = value > mMinimum ? std::log(value / mMinimum) / mDecades : 0;
        return mStart + std::min(way, T(1)) * mRange;
    }
    T GetLogarithmicValue(T linear) const
    {
        T const way = std::clamp((linear - mStart) / mRange, T(0), T(1));
        return mMinimum * std::exp(way * mDecades);
    }

private:
    T mMinimum;
    T mStart;
    T mRange;
    T mDecades; // of base e
};

} // namespace zylcore::utility
