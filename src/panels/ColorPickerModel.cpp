#include "zylui/panels/ColorPickerModel.h"

#include <boost/numeric/conversion/cast.hpp>

namespace zylui::sharedui {

void ColorPickerModel::GetColorHSB(double& hue, double& saturation, double& brightness) const
{
    hue = mHue;
    saturation = mSaturation;
    brightness = mBrightness;
}

void ColorPickerModel::SetColorHSB(double hue, double saturation, double brightness)
{
    mHue = hue;
    mSaturation = saturation;
    mBrightness = brightness;
}

drawbot::ColorRGBA ColorPickerModel::GetColorRGB() const
{
    using boost::numeric_cast;
    return {numeric_cast<float>(mRed), numeric_cast<float>(mGreen), numeric_cast<float>(mBlue), 1};
}

void ColorPickerModel::SetColorRGB(drawbot::ColorRGBA color)
{
    mRed = color.GetRed();
    mGreen = color.GetGreen();
    mBlue = color.GetBlue();
}

} // namespace zylui::sharedui
