#pragma once

#include "zylui/drawbot/AbstractVisual.h"

namespace zylui::controls {

// A picture of one colour that changes from left to right, or from top to bottom. It is made anew
// in the pixels that it is painted in.
class ZYLUI_API RampImage : public drawbot::UnManagedImage {
public:
    void SetVertical(bool vertical) { mVertical = vertical; }

    void Convert(drawbot::ImageDestinationProfile const& profile, void* pixels) const override;

protected:
    explicit RampImage(bool vertical)
        : mVertical(vertical)
    {
    }

private:
    virtual drawbot::ColorRGBA GetColor(float position) const = 0; // from 0 up to 1

    bool mVertical;
};

// From black to white
class ZYLUI_API GrayscaleRampImage : public RampImage {
public:
    GrayscaleRampImage(bool vertical, bool inverted)
        : RampImage(vertical)
        , mInverted(inverted)
    {
    }

private:
    drawbot::ColorRGBA GetColor(float position) const override;

    bool mInverted;
};

// In these, each component of -1 runs through its whole range. The others stay as they are.
class ZYLUI_API RGBARampImage : public RampImage {
public:
    RGBARampImage(bool vertical, float red, float green, float blue, float alpha)
        : RampImage(vertical)
        , mRed(red)
        , mGreen(green)
        , mBlue(blue)
        , mAlpha(alpha)
    {
    }

private:
    drawbot::ColorRGBA GetColor(float position) const override;

    float mRed, mGreen, mBlue, mAlpha;
};

class ZYLUI_API CMYKRampImage : public RampImage {
public:
    CMYKRampImage(bool vertical, float cyan, float magenta, float yellow, float black)
        : RampImage(vertical)
        , mCyan(cyan)
        , mMagenta(magenta)
        , mYellow(yellow)
        , mBlack(black)
    {
    }

private:
    drawbot::ColorRGBA GetColor(float position) const override;

    float mCyan, mMagenta, mYellow, mBlack;
};

// The hue in degrees, saturation and brightness in percent
class ZYLUI_API HSBRampImage : public RampImage {
public:
    HSBRampImage(bool vertical, float hue, float saturation, float brightness)
        : RampImage(vertical)
        , mHue(hue)
        , mSaturation(saturation)
        , mBrightness(brightness)
    {
    }

private:
    drawbot::ColorRGBA GetColor(float position) const override;

    float mHue, mSaturation, mBrightness;
};

ZYLUI_API drawbot::ColorRGBA RampCMYKtoRGB(float cyan, float magenta, float yellow, float black);
ZYLUI_API drawbot::ColorRGBA RampHSBtoRGB(float hue, float saturation, float brightness);

} // namespace zylui::controls
