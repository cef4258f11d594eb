#pragma once

#include "zylui/Types.h"
#include "zylui/drawbot/ColorRGBA.h"
#include "zylui/drawbot/DrawingErrors.h"
#include "zylui/platform/platform.h"

namespace zylui::drawbot {

// Raises for every status but success.
inline void CheckDrawingStatus(
    Gdiplus::GpStatus status, DrawingError const& error = kUnspecifiedError)
{
    if (status != Gdiplus::Ok)
        RaiseDrawingError(error.key, error.code);
}

inline void CheckDrawingStatus(Gdiplus::GpStatus status, char const* key, Long32 code)
{
    CheckDrawingStatus(status, DrawingError{key, code});
}

// The partner of a value in a table of pairs; raises when it has none.
template <class To, class From, class Pairs>
To Translate(From value, Pairs const& pairs, DrawingError const& error)
{
    for (auto const& pair : pairs) {
        if (std::get<From>(pair) == value)
            return std::get<To>(pair);
    }
    ThrowDrawingError(error);
}

inline Gdiplus::PointF ToGdiplus(PointT<float> const& point)
{
    return {point.x, point.y};
}

inline Gdiplus::RectF ToGdiplus(RectT<float> const& rect)
{
    return {rect.Left(), rect.Top(), rect.Width(), rect.Height()};
}

inline Gdiplus::Rect ToGdiplus(RectT<Long32> const& rect)
{
    return {rect.Left(), rect.Top(), rect.Width(), rect.Height()};
}

inline Gdiplus::Color ToGdiplus(ColorRGBA const& color)
{
    return {ChannelToByte(color.GetAlpha()), ChannelToByte(color.GetRed()),
        ChannelToByte(color.GetGreen()), ChannelToByte(color.GetBlue())};
}

} // namespace zylui::drawbot
