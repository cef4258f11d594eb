#pragma once

#include "zylui/platform/base/types.h"

#include <algorithm>

namespace platform {

constexpr int GetWidth(RECT const& rect)
{
    return rect.right - rect.left;
}
constexpr int GetHeight(RECT const& rect)
{
    return rect.bottom - rect.top;
}
constexpr SIZE GetSize(RECT const& rect)
{
    return {GetWidth(rect), GetHeight(rect)};
}
constexpr bool IsEmpty(RECT const& rect)
{
    return rect.right <= rect.left || rect.bottom <= rect.top;
}

constexpr bool AreSame(SIZE a, SIZE b)
{
    return a.cx == b.cx && a.cy == b.cy;
}
constexpr bool AreSame(POINT a, POINT b)
{
    return a.x == b.x && a.y == b.y;
}
constexpr bool AreSame(RECT const& a, RECT const& b)
{
    return a.left == b.left && a.top == b.top && a.right == b.right && a.bottom == b.bottom;
}

constexpr POINT GetOrigin(RECT const& rect)
{
    return {rect.left, rect.top};
}
constexpr POINT operator+(POINT a, POINT b)
{
    return {a.x + b.x, a.y + b.y};
}
constexpr POINT operator-(POINT a, POINT b)
{
    return {a.x - b.x, a.y - b.y};
}
constexpr RECT operator+(RECT const& rect, POINT by)
{
    return {rect.left + by.x, rect.top + by.y, rect.right + by.x, rect.bottom + by.y};
}
constexpr RECT operator-(RECT const& rect, POINT by)
{
    return rect + POINT{-by.x, -by.y};
}

constexpr RECT Shrink(RECT const& rect, int by) // on each side
{
    return {rect.left + by, rect.top + by, rect.right - by, rect.bottom - by};
}

constexpr RECT MakeRect(POINT origin, SIZE size)
{
    return {origin.x, origin.y, origin.x + size.cx, origin.y + size.cy};
}

constexpr RECT Intersect(RECT const& a, RECT const& b)
{
    return {std::max(a.left, b.left), std::max(a.top, b.top), std::min(a.right, b.right),
        std::min(a.bottom, b.bottom)};
}

constexpr RECT Unite(RECT const& a, RECT const& b)
{
    return {std::min(a.left, b.left), std::min(a.top, b.top), std::max(a.right, b.right),
        std::max(a.bottom, b.bottom)};
}

// The right and bottom edges lie outside.
constexpr bool Contains(RECT const& rect, POINT point)
{
    return point.x >= rect.left && point.x < rect.right && point.y >= rect.top
        && point.y < rect.bottom;
}

} // namespace platform
