#pragma once

#include "zylcore/values/Math.h"

#include <cmath>
#include <type_traits>

namespace zylcore::geom {

// A position, and also a size or a pair of scale factors.
template <class T> struct PointT {
    T x = 0;
    T y = 0;

    constexpr PointT() = default;
    constexpr PointT(T xValue, T yValue)
        : x(xValue)
        , y(yValue)
    {
    }
    template <class U>
    constexpr explicit PointT(PointT<U> const& other)
        : x(static_cast<T>(other.x))
        , y(static_cast<T>(other.y))
    {
        static_assert(std::is_floating_point_v<T>, "PointToWholePixels chooses the rounding");
    }

    constexpr void Set(T xValue, T yValue)
    {
        x = xValue;
        y = yValue;
    }

    constexpr PointT& operator+=(PointT other)
    {
        x += other.x;
        y += other.y;
        return *this;
    }
    constexpr PointT& operator+=(T distance) { return *this += PointT(distance, distance); }
    constexpr PointT& operator-=(PointT other)
    {
        x -= other.x;
        y -= other.y;
        return *this;
    }
    constexpr PointT& operator*=(PointT factors)
    {
        x *= factors.x;
        y *= factors.y;
        return *this;
    }
    constexpr PointT& operator*=(T factor) { return *this *= PointT(factor, factor); }

    friend constexpr PointT operator+(PointT a, PointT b) { return a += b; }
    friend constexpr PointT operator-(PointT a, PointT b) { return a -= b; }
    friend constexpr PointT operator-(PointT point) { return {-point.x, -point.y}; }
    friend constexpr bool operator==(PointT a, PointT b) { return a.x == b.x && a.y == b.y; }
    friend constexpr bool operator!=(PointT a, PointT b) { return !(a == b); }
};

template <class T> constexpr PointT<T> OffsetPoint(PointT<T> point, Beside<T> dx, Beside<T> dy)
{
    return {point.x + dx, point.y + dy};
}

template <class T> constexpr PointT<T> OffsetPointX(PointT<T> point, Beside<T> dx)
{
    return {point.x + dx, point.y};
}

template <class T> constexpr PointT<T> OffsetPointY(PointT<T> point, Beside<T> dy)
{
    return {point.x, point.y + dy};
}

template <class T> constexpr T DistanceSquared(PointT<T> a, PointT<T> b)
{
    return (b.x - a.x) * (b.x - a.x) + (b.y - a.y) * (b.y - a.y);
}

inline float Distance(PointT<float> a, PointT<float> b)
{
    return std::sqrt(DistanceSquared(a, b));
}

// How the edges of a rect or the coordinates of a point come to lie on whole pixels.
enum class PixelRounding {
    kOutward,
    kInward,
    kNearest,
};

constexpr PointT<Long32> PointToWholePixels(
    PointT<float> point, PixelRounding mode = PixelRounding::kNearest)
{
    auto const rounding = mode == PixelRounding::kInward ? Rounding::kDown : Rounding::kNearest;
    return {RoundToInt(point.x, rounding), RoundToInt(point.y, rounding)};
}

} // namespace zylcore::geom
