#pragma once

#include "zylcore/values/PointT.h"

#include <algorithm>

namespace zylcore::geom {

// An origin and a size. Without a width and a height above 0 a rect is empty: it contains no point
// and adds nothing to a union.
template <class T> class RectT {
public:
    constexpr RectT() = default;
    constexpr RectT(T x, T y, T width, T height)
        : mX(x)
        , mY(y)
        , mWidth(width)
        , mHeight(height)
    {
    }
    constexpr RectT(PointT<T> origin, PointT<T> size)
        : RectT(origin.x, origin.y, size.x, size.y)
    {
    }
    template <class U>
    constexpr explicit RectT(RectT<U> const& other)
        : RectT(PointT<T>(other.GetOrigin()), PointT<T>(other.GetSize()))
    {
        static_assert(std::is_floating_point_v<T>, "RectToWholePixels chooses the rounding");
    }

    constexpr T Left() const { return mX; }
    constexpr T Top() const { return mY; }
    constexpr T Right() const { return mX + mWidth; }
    constexpr T Bottom() const { return mY + mHeight; }
    constexpr T Width() const { return mWidth; }
    constexpr T Height() const { return mHeight; }

    constexpr PointT<T> GetOrigin() const { return {mX, mY}; }
    constexpr PointT<T> GetTopRight() const { return {Right(), mY}; }
    constexpr PointT<T> GetBottomLeft() const { return {mX, Bottom()}; }
    constexpr PointT<T> GetBottomRight() const { return {Right(), Bottom()}; }
    constexpr PointT<T> GetSize() const { return {mWidth, mHeight}; }
    constexpr T GetArea() const { return mWidth * mHeight; }

    // Half a whole pixel goes toward the origin, also in a rect of negative size.
    constexpr PointT<T> GetCenter() const
    {
        if constexpr (std::is_integral_v<T>)
            return {mX + (mWidth >> 1), mY + (mHeight >> 1)};
        else
            return {mX + mWidth / 2, mY + mHeight / 2};
    }

    constexpr void Set(T x, T y, T width, T height) { *this = RectT(x, y, width, height); }
    constexpr void SetEmpty() { *this = RectT(); }
    constexpr void SetEdges(T left, T top, T right, T bottom)
    {
        Set(left, top, right - left, bottom - top);
    }
    constexpr RectT& SetWidth(T width)
    {
        mWidth = width;
        return *this;
    }
    constexpr RectT& SetHeight(T height)
    {
        mHeight = height;
        return *this;
    }

    // These move one edge and leave the opposite one where it is.
    constexpr void SetLeft(T left)
    {
        mWidth = Right() - left;
        mX = left;
    }
    constexpr void SetTop(T top)
    {
        mHeight = Bottom() - top;
        mY = top;
    }
    constexpr void SetRight(T right) { mWidth = right - mX; }
    constexpr void SetBottom(T bottom) { mHeight = bottom - mY; }

    constexpr RectT& Offset(T dx, T dy)
    {
        mX += dx;
        mY += dy;
        return *this;
    }
    constexpr RectT& Offset(PointT<T> distance) { return Offset(distance.x, distance.y); }
    constexpr RectT& OffsetBy(PointT<T> distance) { return Offset(distance); }

    // Negative insets grow the rect.
    constexpr RectT& Inset(T dx, T dy) { return InsetByEdges(dx, dy, dx, dy); }
    constexpr RectT& InsetUniform(T distance) { return Inset(distance, distance); }
    constexpr RectT& InsetByEdges(T left, T top, T right, T bottom)
    {
        mX += left;
        mY += top;
        mWidth -= left + right;
        mHeight -= top + bottom;
        return *this;
    }

    constexpr bool IsEmpty() const { return mWidth <= 0 || mHeight <= 0; }

    // All four edges belong to the rect.
    constexpr bool Contains(PointT<T> point) const
    {
        return !IsEmpty() && point.x >= mX && point.x <= Right() && point.y >= mY
            && point.y <= Bottom();
    }

    // The right and the bottom edge belong to the neighbours, as in hit tests.
    constexpr bool ContainsHalfOpen(PointT<T> point) const
    {
        return Contains(point) && point.x < Right() && point.y < Bottom();
    }

    // Rects that do not overlap, or only touch, leave the all-zero rect.
    constexpr RectT& Intersect(RectT const& other)
    {
        SetEdges(std::max(mX, other.mX), std::max(mY, other.mY), std::min(Right(), other.Right()),
            std::min(Bottom(), other.Bottom()));
        if (IsEmpty())
            SetEmpty();
        return *this;
    }
    constexpr RectT Intersection(RectT const& other) const { return RectT(*this).Intersect(other); }

    constexpr RectT& Union(RectT const& other)
    {
        if (IsEmpty())
            *this = other;
        else if (!other.IsEmpty())
            SetEdges(std::min(mX, other.mX), std::min(mY, other.mY),
                std::max(Right(), other.Right()), std::max(Bottom(), other.Bottom()));
        return *this;
    }
    constexpr RectT GetUnion(RectT const& other) const { return RectT(*this).Union(other); }

    friend constexpr bool operator==(RectT const& a, RectT const& b)
    {
        return a.GetOrigin() == b.GetOrigin() && a.GetSize() == b.GetSize();
    }
    friend constexpr bool operator!=(RectT const& a, RectT const& b) { return !(a == b); }

private:
    T mX = 0;
    T mY = 0;
    T mWidth = 0;
    T mHeight = 0;
};

template <class T> constexpr RectT<T> InsetRect(RectT<T> rect, Beside<T> distance)
{
    return rect.InsetUniform(distance);
}

// The four fields of edges stand for left, top, right and bottom.
template <class T> constexpr RectT<T> InsetRectByEdges(RectT<T> rect, RectT<T> const& edges)
{
    return rect.InsetByEdges(edges.Left(), edges.Top(), edges.Width(), edges.Height());
}

// The smallest rect that holds all points.
template <class T> constexpr RectT<T> BoundingRect(PointT<T> const* points, int count)
{
    if (count <= 0)
        return {};
    PointT<T> lowest = points[0];
    PointT<T> highest = points[0];
    for (int i = 1; i < count; ++i) {
        lowest = {std::min(lowest.x, points[i].x), std::min(lowest.y, points[i].y)};
        highest = {std::max(highest.x, points[i].x), std::max(highest.y, points[i].y)};
    }
    return {lowest, highest - lowest};
}

constexpr RectT<Long32> RectToWholePixels(RectT<float> const& rect, PixelRounding mode)
{
    bool const nearest = mode == PixelRounding::kNearest;
    bool const outward = mode == PixelRounding::kOutward;
    auto const leading = nearest ? Rounding::kNearest : outward ? Rounding::kDown : Rounding::kUp;
    auto const trailing = nearest ? Rounding::kNearest : outward ? Rounding::kUp : Rounding::kDown;

    // Half the range of numbers leaves room for the size of a rect without bounds.
    auto const edge = [](float value, Rounding rounding) {
        return Clamp<Long32>(-0x40000000, RoundToInt(value, rounding), 0x3FFFFFFF);
    };
    RectT<Long32> result;
    result.SetEdges(edge(rect.Left(), leading), edge(rect.Top(), leading),
        edge(rect.Right(), trailing), edge(rect.Bottom(), trailing));
    return result;
}

} // namespace zylcore::geom
