#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"
#include "zylui/drawbot/ColorRGBA.h"
#include "zylui/platform/platform.h"

#include <vector>

namespace zylui::utility {

inline PointT<Long32> WINtoZYL(POINT const& point)
{
    return {point.x, point.y};
}
inline POINT ZYLtoWIN(PointT<Long32> const& point)
{
    return {point.x, point.y};
}

inline RectT<Long32> WINtoZYL(RECT const& rect)
{
    return {rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top};
}
inline RECT ZYLtoWIN(RectT<Long32> const& rect)
{
    return {rect.Left(), rect.Top(), rect.Right(), rect.Bottom()};
}

// A COLORREF has no alpha: it is dropped, and comes back as 1.
ZYLUI_API drawbot::ColorRGBA WINtoZYL(COLORREF color);
ZYLUI_API COLORREF ZYLtoWIN(drawbot::ColorRGBA const& color);

// Between the screen and the client area of a window.
ZYLUI_API PointT<Long32> GlobalToLocal(HWND window, PointT<Long32> const& point);
ZYLUI_API PointT<Long32> LocalToGlobal(HWND window, PointT<Long32> const& point);
ZYLUI_API RectT<Long32> GlobalToLocal(HWND window, RectT<Long32> const& rect);
ZYLUI_API RectT<Long32> LocalToGlobal(HWND window, RectT<Long32> const& rect);

// The rects that make up a region, none for an empty one.
ZYLUI_API std::vector<RectT<Long32>> GetRegionData(HRGN region);

} // namespace zylui::utility
