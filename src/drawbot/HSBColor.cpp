/*
 * Converts colours between RGB and hue, saturation and brightness, with hues in degrees. On the
 * way back, each channel starts at the full brightness and loses a share of the saturation that
 * GetSaturationLoss derives from the hue.
 */
#include "zylui/drawbot/HSBColor.h"

#include <algorithm>
#include <cmath>

namespace zylui::drawbot {

template <class T>
void RGBtoHSB(
    ColorRGBA const& color, T& hue, T& saturation, T& brightness, bool undefinedHueIsMinusOne)
{
    T const red = color.GetRed();
    T const green = color.GetGreen();
    T const blue = color.GetBlue();
    brightness = std::max({red, green, blue});
    T const delta = brightness - std::min({red, green, blue});
    saturation = brightness == 0 ? 0 : delta / brightness;
    // Greys have no hue, and delta is 0 for them, so they must leave before the divisions. A hue
    // of -1 still converts back correctly, as no saturation is lost.
    if (saturation == 0) {
        hue = undefinedHueIsMinusOne ? -1 : 0;
        return;
    }

    if (red == brightness)
        hue = (green - blue) / delta;
    else if (green == brightness)
        hue = 2 + (blue - red) / delta;
    else
        hue = 4 + (red - green) / delta;
    hue *= 60;
    if (hue < 0)
        hue += 360;
}

// Gives the loss of red, green and blue from 0 to 1. A hue of 90 is position 1.5, so sector 1
// yields {0.5, 0, 1}. Hues outside the circle wrap around, and those that are not finite count as
// 0.
template <class T> std::array<T, 3> GetSaturationLoss(T hue)
{
    T position = std::isfinite(hue) ? std::fmod(hue, T(360)) / 60 : 0;
    if (position < 0)
        position += 6;
    if (position >= 6)
        position = 0; // rounded up from a hue just below zero
    auto const sector = static_cast<int>(position);
    T const falling = position - static_cast<T>(sector);
    T const rising = 1 - falling;

    std::array<T, 3> const losses[] = {
        {0, rising, 1},
        {falling, 0, 1},
        {1, 0, rising},
        {1, falling, 0},
        {rising, 1, 0},
        {0, 1, falling},
    };
    return losses[sector];
}

template <class T> ColorRGBA HSBtoRGB(T hue, T saturation, T brightness, float alpha)
{
    auto const getChannel = [&](T loss) {
        return static_cast<float>(brightness * (1 - saturation * loss));
    };
    auto const [red, green, blue] = GetSaturationLoss(hue);
    return {getChannel(red), getChannel(green), getChannel(blue), alpha};
}

// The templates are defined in this source, so other sources can link only the types listed here.
template ZYLUI_API void RGBtoHSB(ColorRGBA const&, float&, float&, float&, bool);
template ZYLUI_API void RGBtoHSB(ColorRGBA const&, double&, double&, double&, bool);
template ZYLUI_API std::array<float, 3> GetSaturationLoss(float);
template ZYLUI_API std::array<double, 3> GetSaturationLoss(double);
template ZYLUI_API ColorRGBA HSBtoRGB(float, float, float, float);
template ZYLUI_API ColorRGBA HSBtoRGB(double, double, double, float);

} // namespace zylui::drawbot
