#pragma once

#include "zylui/Types.h"

#include <utility>

namespace zylui::utility {

// One of the two ways through a rect, for code that is the same upright and lying
class Axis {
public:
    constexpr explicit Axis(bool isVertical)
        : mIsVertical(isVertical)
    {
    }

    constexpr bool IsVertical() const { return mIsVertical; }
    constexpr Axis GetOther() const { return Axis(!mIsVertical); }

    template <class T> constexpr T GetLength(PointT<T> const& size) const
    {
        return mIsVertical ? size.y : size.x;
    }
    template <class T> constexpr T GetLength(RectT<T> const& rect) const
    {
        return GetLength(rect.GetSize());
    }

    // Where a rect begins and ends, from the left or the top
    template <class T> constexpr std::pair<T, T> GetSpan(RectT<T> const& rect) const
    {
        return mIsVertical ? std::pair(rect.Top(), rect.Bottom())
                           : std::pair(rect.Left(), rect.Right());
    }

    // By its distances along the axis and across it
    template <class T> constexpr PointT<T> GetPoint(T along, T across) const
    {
        return mIsVertical ? PointT<T>(across, along) : PointT<T>(along, across);
    }

    // The rect at another place
    constexpr RectT<float> Place(RectT<float> const& rect, float start, float length) const
    {
        return mIsVertical ? RectT<float>(rect.Left(), start, rect.Width(), length)
                           : RectT<float>(start, rect.Top(), length, rect.Height());
    }
    constexpr RectT<float> PlaceBetween(RectT<float> const& rect, float first, float last) const
    {
        return Place(rect, first, last - first);
    }

private:
    bool mIsVertical;
};

} // namespace zylui::utility
