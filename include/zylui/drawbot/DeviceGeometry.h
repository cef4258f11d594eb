#pragma once

#include "zylui/Types.h"

namespace zylui::drawbot {

constexpr PointT<float> MapPoint(MatrixT<float> const& matrix, PointT<float> point)
{
    return {point.x * matrix[0][0] + point.y * matrix[1][0] + matrix[2][0],
        point.x * matrix[0][1] + point.y * matrix[1][1] + matrix[2][1]};
}

// All device pixels that the rect touches.
constexpr RectT<Long32> GetDeviceRect(MatrixT<float> const& toDevice, RectT<float> const& rect)
{
    PointT<float> const corners[] = {
        MapPoint(toDevice, rect.GetOrigin()),
        MapPoint(toDevice, rect.GetTopRight()),
        MapPoint(toDevice, rect.GetBottomLeft()),
        MapPoint(toDevice, rect.GetBottomRight()),
    };
    return RectToWholePixels(BoundingRect(corners, 4), zylcore::geom::PixelRounding::kOutward);
}

} // namespace zylui::drawbot
