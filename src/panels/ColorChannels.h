#pragma once

#include "zylui/panels/ColorPickerGradientView.h"

namespace zylui::sharedui {

// The channels of a picked colour, by the mode that names them
struct ColorChannel {
    char const* entry; // the control that shows it
    double range;
    double (ColorPickerModel::*get)() const;
    void (ColorPickerModel::*set)(double value);
};

constexpr ColorChannel kColorChannels[] = {
    {"HotText_Hue", 360, &ColorPickerModel::GetHueValue, &ColorPickerModel::SetHueValue},
    {"HotText_Sat", 1, &ColorPickerModel::GetSaturationValue,
        &ColorPickerModel::SetSaturationValue},
    {"HotText_Bri", 1, &ColorPickerModel::GetBrightnessValue,
        &ColorPickerModel::SetBrightnessValue},
    {"HotText_Red", 1, &ColorPickerModel::GetRedValue, &ColorPickerModel::SetRedValue},
    {"HotText_Green", 1, &ColorPickerModel::GetGreenValue, &ColorPickerModel::SetGreenValue},
    {"HotText_Blue", 1, &ColorPickerModel::GetBlueValue, &ColorPickerModel::SetBlueValue},
};

// Those on the square, by the picker's mode
constexpr ColorPickerAxes kSquareAxes[] = {
    {kColorPickerSaturation, kColorPickerBrightness},
    {kColorPickerHue, kColorPickerBrightness},
    {kColorPickerHue, kColorPickerSaturation},
    {kColorPickerBlue, kColorPickerGreen},
    {kColorPickerBlue, kColorPickerRed},
    {kColorPickerRed, kColorPickerGreen},
};

constexpr bool IsHSB(int channel)
{
    return channel <= kColorPickerBrightness;
}

constexpr bool IsColorPickerMode(int mode)
{
    return mode >= kColorPickerHue && mode <= kColorPickerBlue;
}

constexpr float kPickSteps = 255; // from one edge of the square or slider to the other

} // namespace zylui::sharedui
