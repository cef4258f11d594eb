#pragma once

#include "zylcore/Types.h"

#include <limits>
#include <type_traits>

namespace zylcore::geom {

// For numbers beside one that says their type: whole ones may stand where floats are meant.
template <class T> using Beside = std::common_type_t<T>;

constexpr bool IsNaN(double value)
{
    return value != value;
}

template <class T> constexpr T Lerp(Beside<T> a, Beside<T> b, T t)
{
    return a + t * (b - a);
}

// The lower bound wins when the bounds are crossed and the value lies below both.
template <class T>
constexpr T const& Clamp(Beside<T> const& lowest, T const& value, Beside<T> const& highest)
{
    return lowest > value ? lowest : value > highest ? highest : value;
}

constexpr Long32 Abs(Long32 value)
{
    return value < 0 ? static_cast<Long32>(0u - static_cast<ULong32>(value)) : value;
}

// Rounding to 32 bits. Values beyond them give the nearest end of the range, not-a-number gives 0.
enum class Rounding { kDown, kUp, kNearest };

constexpr Long32 RoundToInt(double value, Rounding rounding)
{
    constexpr double lowest = std::numeric_limits<Long32>::min();
    constexpr double highest = std::numeric_limits<Long32>::max();
    double const inRange = IsNaN(value) ? 0 : Clamp(lowest, value, highest);

    auto const whole = static_cast<Long32>(inRange);
    double const rest = inRange - whole;
    switch (rounding) {
    case Rounding::kDown:
        return whole - (rest < 0);
    case Rounding::kUp:
        return whole + (rest > 0);
    case Rounding::kNearest:
        break;
    }
    return whole + (rest >= 0.5) - (rest < -0.5);
}

// Halves go up: 2.5 gives 3, -2.5 gives -2.
constexpr Long32 RoundToInt(double value)
{
    return RoundToInt(value, Rounding::kNearest);
}

// The tolerance is a part of the larger magnitude, for a pair of mixed signs of the positive one.
template <class T> constexpr bool NearlyEqual(T a, Beside<T> b, Beside<T> tolerance)
{
    if (a == b)
        return true;
    T const lower = a < b ? a : b;
    T const upper = a < b ? b : a;
    return (upper < 0 ? -lower : upper) * tolerance > upper - lower;
}

template <class T> constexpr bool LessOrNearlyEqual(T a, Beside<T> b, Beside<T> tolerance)
{
    return b - a > -tolerance;
}

template <class T> constexpr bool GreaterOrNearlyEqual(T a, Beside<T> b, Beside<T> tolerance)
{
    return a - b > -tolerance;
}

} // namespace zylcore::geom
