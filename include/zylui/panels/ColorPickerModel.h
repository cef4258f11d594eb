#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"
#include "zylui/drawbot/ColorRGBA.h"

#include <boost/numeric/conversion/cast.hpp>

namespace zylui::sharedui {

// The channel that a colour picker's slider runs through. The other two of its colour space lie on
// the square.
enum OrrivanColorPickerMode : int {
    kColorPickerHue = 0,
    kColorPickerSaturation = 1,
    kColorPickerBrightness = 2,
    kColorPickerRed = 3,
    kColorPickerGreen = 4,
    kColorPickerBlue = 5,
};

// What a colour picker shows. It is a plain record: the panel keeps its parts in step. Whoever
// wants to change a picker copies the panel's model, changes the copy and hands it to the panel's
// ModelUpdate().
class ZYLUI_API ColorPickerModel {
public:
    virtual ~ColorPickerModel() = default;
    ColorPickerModel() = default;
    ColorPickerModel(ColorPickerModel const&) = default;
    ColorPickerModel& operator=(ColorPickerModel const&) = default;

    OrrivanColorPickerMode GetMode() const { return mMode; }
    void SetMode(OrrivanColorPickerMode mode) { mMode = mode; }

    // The hue in degrees, the others from 0 to 1
    void GetColorHSB(double& hue, double& saturation, double& brightness) const
    {
        hue = mHue;
        saturation = mSaturation;
        brightness = mBrightness;
    }
    void SetColorHSB(double hue, double saturation, double brightness)
    {
        mHue = hue;
        mSaturation = saturation;
        mBrightness = brightness;
    }
    double GetHueValue() const { return mHue; }
    void SetHueValue(double hue) { mHue = hue; }
    double GetSaturationValue() const { return mSaturation; }
    void SetSaturationValue(double saturation) { mSaturation = saturation; }
    double GetBrightnessValue() const { return mBrightness; }
    void SetBrightnessValue(double brightness) { mBrightness = brightness; }

    // From 0 to 1, above it for high dynamic range. The colour is opaque; a channel that no float
    // holds is an error there.
    drawbot::ColorRGBA GetColorRGB() const
    {
        using boost::numeric_cast;
        return {
            numeric_cast<float>(mRed), numeric_cast<float>(mGreen), numeric_cast<float>(mBlue), 1};
    }
    void SetColorRGB(drawbot::ColorRGBA color)
    {
        mRed = color.GetRed();
        mGreen = color.GetGreen();
        mBlue = color.GetBlue();
    }
    double GetRedValue() const { return mRed; }
    void SetRedValue(double red) { mRed = red; }
    double GetGreenValue() const { return mGreen; }
    void SetGreenValue(double green) { mGreen = green; }
    double GetBlueValue() const { return mBlue; }
    void SetBlueValue(double blue) { mBlue = blue; }

    // Where people last picked: from the top left, in 255 steps each way, and in units of the chip
    PointT<float> GetSquareViewCoords() const { return mSquarePoint; }
    void SetSquareViewCoords(PointT<float> const& point) { mSquarePoint = point; }
    PointT<float> GetSliderViewCoords() const { return mSliderPoint; }
    void SetSliderViewCoords(PointT<float> const& point) { mSliderPoint = point; }
    PointT<float> GetChipViewCoords() const { return mChipPoint; }
    void SetChipViewCoords(PointT<float> const& point) { mChipPoint = point; }

    // The colour that the picker was opened with
    drawbot::ColorRGBA GetInitColor() const { return mInitColor; }
    void SetInitColor(drawbot::ColorRGBA const& color) { mInitColor = color; }
    drawbot::ColorRGBA GetNewColor() const { return mNewColor; }
    void SetNewColor(drawbot::ColorRGBA const& color) { mNewColor = color; }

    UTF16String GetHexString() const { return mHexString; }
    void SetHexString(UTF16String const& text) { mHexString = text; }

    // What 1 shows as in the entries for red, green and blue
    double GetPixScale() const { return mPixScale; }
    void SetPixScale(double scale) { mPixScale = scale; }

private:
    OrrivanColorPickerMode mMode = kColorPickerHue;
    double mRed = 0;
    double mGreen = 0;
    double mBlue = 0;
    double mHue = 0;
    double mSaturation = 0;
    double mBrightness = 0;
    PointT<float> mSquarePoint{0, 255};
    PointT<float> mSliderPoint{0, 255};
    PointT<float> mChipPoint{0, 80};
    drawbot::ColorRGBA mInitColor{0, 1};
    drawbot::ColorRGBA mNewColor{0, 1};
    UTF16String mHexString{L"000000"};
    double mPixScale = 255;
};

} // namespace zylui::sharedui
