#pragma once

#include "zylcore/scales/PixelScale.h"
#include "zylui/sliders/RulerBase.h"

#include <algorithm>
#include <cmath>

namespace zylui::utility {

// Where a value lies on an even scale. Pixels far outside every ruler are all the same.
inline int GetPixelPosition(RulerBase const& ruler, double value)
{
    constexpr double kFarAway = 1e8;
    constexpr double kTolerance = 1e-6; // 0.58 of 400 pixels are slightly less than 232
    double const offset =
        zylcore::utility::GetPixelFromValue(value, ruler.GetPixel2() - ruler.GetPixel1(),
            ruler.GetValue1(), ruler.GetValue2() - ruler.GetValue1());
    return ruler.GetPixel1()
        + static_cast<int>(
            std::clamp(offset + std::copysign(kTolerance, offset), -kFarAway, kFarAway));
}

inline double GetPositionValue(RulerBase const& ruler, int pixel)
{
    return zylcore::utility::GetValueFromPixel(pixel - ruler.GetPixel1(),
        ruler.GetPixel2() - ruler.GetPixel1(), ruler.GetValue1(),
        ruler.GetValue2() - ruler.GetValue1());
}

} // namespace zylui::utility
