/*
 * Wraps GDI+ brushes for solid colours and for linear and radial gradients. Each constructor
 * converts the colours and points, builds the brush and checks its status, so a brush that GDI+
 * refuses ends in an error instead of a half-made object.
 */
#include "zylui/drawbot/OSBrushInterface.h"

#include "zylui/drawbot/GdiplusConversions.h"

#include <boost/container/small_vector.hpp>

namespace zylui::drawbot {

OSSolidBrushInterface::OSSolidBrushInterface(ColorRGBA const& color)
    : mBrush(ToGdiplus(color))
{
    CheckDrawingStatus(mBrush.GetLastStatus());
}

OSLinearGradientBrushInterface::OSLinearGradientBrushInterface(PointT<float> const& start,
    PointT<float> const& end, ColorRGBA const* colors, float const* positions, int count)
{
    // GDI+ wants interpolation positions that begin at exactly 0 and end at exactly 1.
    if (!colors || !positions || count < 2 || positions[0] != 0 || positions[count - 1] != 1)
        ThrowDrawingError(kUnspecifiedError);

    boost::container::small_vector<Gdiplus::Color, 8> converted;
    converted.reserve(count);
    for (int i = 0; i < count; ++i)
        converted.push_back(ToGdiplus(colors[i]));

    mBrush.emplace(ToGdiplus(start), ToGdiplus(end), converted.front(), converted.back());
    CheckDrawingStatus(mBrush->GetLastStatus());
    if (count > 2) // the ends are in it already
        CheckDrawingStatus(mBrush->SetInterpolationColors(converted.data(), positions, count));
}

OSRadialGradientBrushInterface::OSRadialGradientBrushInterface(PointT<float> const& center,
    PointT<float> const& edgePoint, ColorRGBA const& centerColor, ColorRGBA const& edgeColor)
{
    // The circle runs through edgePoint: centre (10, 10) and edge point (13, 14) give radius 5 and
    // a square from (5, 5) with sides of 10.
    float const radius = Distance(center, edgePoint);
    CheckDrawingStatus(
        mCircle.AddEllipse({center.x - radius, center.y - radius, 2 * radius, 2 * radius}));

    mBrush.emplace(&mCircle);
    CheckDrawingStatus(mBrush->GetLastStatus());
    CheckDrawingStatus(mBrush->SetCenterColor(ToGdiplus(centerColor)));
    Gdiplus::Color const edge = ToGdiplus(edgeColor);
    // One surround colour serves the whole edge; GDI+ also writes to count, so it can't be a
    // constant.
    int count = 1;
    CheckDrawingStatus(mBrush->SetSurroundColors(&edge, &count));
}

} // namespace zylui::drawbot
