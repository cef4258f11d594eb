#pragma once

#include "zylui/drawbot/AbstractVisual.h"

#include <array>

namespace zylui::controls {

// A picture of one colour that changes from left to right, or from top to bottom. It is made anew
// in the pixels that it is painted in.
class ZYLUI_API RampImage : public drawbot::UnManagedImage {
public:
    void SetVertical(bool vertical) { mVertical = vertical; }

    void Convert(drawbot::ImageDestinationProfile const& profile, void* pixels) const override;

protected:
    using Components_ = std::array<float, 4>;
    using GetColor_ = drawbot::ColorRGBA (*)(Components_ const&, float position); // from 0 up to 1

    RampImage(bool vertical, Components_ const& components, GetColor_ getColor)
        : mVertical(vertical)
        , mComponents(components)
        , mGetColor(getColor)
    {
    }

private:
    bool mVertical;
    Components_ mComponents;
    GetColor_ mGetColor;
};

// From black to white
class ZYLUI_API GrayscaleRampImage : public RampImage {
public:
    GrayscaleRampImage(bool vertical, bool inverted);
};

// In these, each component of -1 runs through its whole range. The others stay as they are.
class ZYLUI_API RGBARampImage : public RampImage {
public:
    RGBARampImage(bool vertical, float red, float green, float blue, float alpha);
};

class ZYLUI_API CMYKRampImage : public RampImage {
public:
    CMYKRampImage(bool vertical, float cyan, float magenta, float yellow, float black);
};

// The hue in degrees, saturation and brightness in percent
class ZYLUI_API HSBRampImage : public RampImage {
public:
    HSBRampImage(bool vertical, float hue, float saturation, float brightness);
};

ZYLUI_API drawbot::ColorRGBA RampCMYKtoRGB(float cyan, float magenta, float yellow, float black);
ZYLUI_API drawbot::ColorRGBA RampHSBtoRGB(float hue, float saturation, float brightness);

} // namespace zylui::controls
