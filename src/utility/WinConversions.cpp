/*
 * Converts colours, points, rectangles and regions between the Windows types and those of the
 * library. Rectangles are converted corner by corner through the overloads for points.
 */
#include "zylui/utility/WinConversions.h"

#include <algorithm>

namespace zylui::utility {
namespace {

template <class Convert> RectT<Long32> ConvertCorners(RectT<Long32> const& rect, Convert convert)
{
    // The second part is a size, so the new origin is taken off the converted corner: corners at
    // (10, 20) and (110, 70) that move to (0, 0) and (100, 50) give a size of 100 by 50.
    auto const origin = convert(rect.GetOrigin());
    return {origin, convert(rect.GetBottomRight()) - origin};
}

} // namespace

drawbot::ColorRGBA WINtoZYL(COLORREF color)
{
    drawbot::ColorRGBA result(0, 1);
    // A COLORREF has red in its lowest byte and no alpha, so the result is made opaque: 0x0000FF
    // becomes pure red.
    result.FromBytes(color & 0xFF, color >> 8 & 0xFF, color >> 16 & 0xFF, 255);
    return result;
}

COLORREF ZYLtoWIN(drawbot::ColorRGBA const& color)
{
    using drawbot::ChannelToByte;
    // Alpha is dropped, as a COLORREF has no place for it.
    return ChannelToByte(color.GetRed()) | ChannelToByte(color.GetGreen()) << 8
        | ChannelToByte(color.GetBlue()) << 16;
}

PointT<Long32> GlobalToLocal(HWND window, PointT<Long32> const& point)
{
    auto result = ZYLtoWIN(point);
    ScreenToClient(window, &result);
    return WINtoZYL(result);
}

PointT<Long32> LocalToGlobal(HWND window, PointT<Long32> const& point)
{
    auto result = ZYLtoWIN(point);
    ClientToScreen(window, &result);
    return WINtoZYL(result);
}

RectT<Long32> GlobalToLocal(HWND window, RectT<Long32> const& rect)
{
    return ConvertCorners(rect, [&](auto const& corner) { return GlobalToLocal(window, corner); });
}

RectT<Long32> LocalToGlobal(HWND window, RectT<Long32> const& rect)
{
    return ConvertCorners(rect, [&](auto const& corner) { return LocalToGlobal(window, corner); });
}

std::vector<RectT<Long32>> GetRegionData(HRGN region)
{
    RECT box;
    auto const kind = GetRgnBox(region, &box);
    if (kind == SIMPLEREGION)
        return {WINtoZYL(box)};
    // Empty regions and errors both end here, with no rectangles.
    if (kind != COMPLEXREGION)
        return {};

    // The first call only asks for the size in bytes. The :: is needed because this function hides
    // the Windows one of the same name.
    std::vector<char> bytes(::GetRegionData(region, 0, nullptr));
    auto* const data = reinterpret_cast<RGNDATA*>(bytes.data());
    if (!::GetRegionData(region, static_cast<DWORD>(bytes.size()), data))
        return {};
    auto const* const rects = reinterpret_cast<RECT const*>(data->Buffer);
    std::vector<RectT<Long32>> result;
    std::transform(rects, rects + data->rdh.nCount, std::back_inserter(result),
        [](RECT const& rect) { return WINtoZYL(rect); });
    return result;
}

} // namespace zylui::utility
