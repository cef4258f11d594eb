#pragma once

#include "zylui/Export.h"
#include "zylui/drawbot/ColorRGBA.h"

#include <array>

namespace zylui::drawbot {

// Hue in degrees from 0 to below 360, saturation and brightness from 0 to 1. Instantiated for float
// and double. A grey has no hue of its own: it answers 0, or -1 when that is wanted.
template <class T>
ZYLUI_API void RGBtoHSB(
    ColorRGBA const& color, T& hue, T& saturation, T& brightness, bool undefinedHueIsMinusOne);

// How much of the brightness a full saturation takes from red, green and blue
template <class T> ZYLUI_API std::array<T, 3> GetSaturationLoss(T hue);

template <class T> ZYLUI_API ColorRGBA HSBtoRGB(T hue, T saturation, T brightness, float alpha);

} // namespace zylui::drawbot
