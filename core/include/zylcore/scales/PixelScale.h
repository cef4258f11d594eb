#pragma once

namespace zylcore::utility {

// Between the values of a range, which may run downwards, and the distances along a span of pixels
constexpr double GetPixelFromValue(double value, double pixelSpan, double value1, double valueRange)
{
    return valueRange == 0 ? 0 : (value - value1) / valueRange * pixelSpan;
}

constexpr double GetValueFromPixel(
    double pixelOffset, double pixelSpan, double value1, double valueRange)
{
    return pixelSpan == 0 ? value1 : value1 + pixelOffset / pixelSpan * valueRange;
}

} // namespace zylcore::utility
