#include "zylui/sliders/RampImages.h"

#include "utility/Axis.h"
#include "zylui/drawbot/HSBColor.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace zylui::controls {

using drawbot::ColorRGBA;

namespace {

// Writes pixels one behind the other. Colours are not multiplied by their alpha.
class BufferBlitter {
public:
    BufferBlitter(drawbot::PixelLayout layout, void* pixels)
        : mNext(static_cast<unsigned char*>(pixels))
    {
        if (layout < 0 || static_cast<std::size_t>(layout) >= std::size(kForms))
            throw std::runtime_error("BufferBlitter: Unknown pixel layout");
        mForm = &kForms[layout];
    }

    void Write(ColorRGBA const& color, int count)
    {
        unsigned char const channels[] = {ToByte(color.GetRed()), ToByte(color.GetGreen()),
            ToByte(color.GetBlue()), ToByte(color.GetAlpha()), 0};
        for (; count > 0; --count) {
            for (int i = 0; i < mForm->size; ++i)
                *mNext++ = channels[mForm->channels[i]];
        }
    }

    void RepeatLast(int pixels) // those that were written last
    {
        unsigned char const* const first = mNext - pixels * mForm->size;
        mNext = std::copy(first, first + pixels * mForm->size, mNext);
    }

private:
    enum Channel { kRed, kGreen, kBlue, kAlpha, kNothing };
    struct Form {
        int size;
        Channel channels[4];
    };
    static constexpr Form kForms[] = {
        {3, {kRed, kGreen, kBlue}},
        {3, {kBlue, kGreen, kRed}},
        {4, {kRed, kGreen, kBlue, kNothing}},
        {4, {kBlue, kGreen, kRed, kNothing}},
        {4, {kAlpha, kRed, kGreen, kBlue}},
        {4, {kAlpha, kRed, kGreen, kBlue}},
        {4, {kBlue, kGreen, kRed, kAlpha}},
        {4, {kBlue, kGreen, kRed, kAlpha}},
    };

    static unsigned char ToByte(float channel)
    {
        return channel > 0 ? static_cast<unsigned char>(std::min(channel, 1.f) * 255) : 0;
    }

    unsigned char* mNext;
    Form const* mForm;
};

float GetComponent(float value, float position)
{
    return value == -1 ? position : value;
}

float GetComponent(float value, float position, float range)
{
    return value > -2 && value <= -1 ? position * range : value;
}

} // namespace

void RampImage::Convert(drawbot::ImageDestinationProfile const& profile, void* pixels) const
{
    constexpr ULong32 kDepth = 8;

    if (profile.GetDepth() != kDepth)
        return;
    BufferBlitter blitter(profile.GetPixelLayout(), pixels);
    RectT<float> const whole(profile.GetBounds());
    RectT<float> const part(profile.GetSubregion());
    int const width = profile.GetSubregion().Width();
    int const height = profile.GetSubregion().Height();
    if (whole.IsEmpty() || width <= 0 || height <= 0)
        return;

    utility::Axis const axis(mVertical);
    float const first = axis.GetSpan(whole).first;
    float const start = (axis.GetSpan(part).first - first) / axis.GetLength(whole);
    float const end = (axis.GetSpan(part).second - first) / axis.GetLength(whole);
    float const length = axis.GetLength(part);
    auto const getColor = [&](int pixel) {
        return mGetColor(mComponents, start + (end - start) * (static_cast<float>(pixel) / length));
    };
    if (mVertical) {
        for (int row = 0; row < height; ++row)
            blitter.Write(getColor(row), width);
        return;
    }
    for (int column = 0; column < width; ++column)
        blitter.Write(getColor(column), 1);
    for (int row = 1; row < height; ++row)
        blitter.RepeatLast(width);
}

GrayscaleRampImage::GrayscaleRampImage(bool vertical, bool inverted)
    : RampImage(vertical, {inverted ? 1.f : 0.f}, [](Components_ const& start, float position) {
        return ColorRGBA(std::abs(start[0] - position), 1);
    })
{
}

RGBARampImage::RGBARampImage(bool vertical, float red, float green, float blue, float alpha)
    : RampImage(vertical, {red, green, blue, alpha}, [](Components_ const& rgba, float position) {
        return ColorRGBA(GetComponent(rgba[0], position), GetComponent(rgba[1], position),
            GetComponent(rgba[2], position), GetComponent(rgba[3], position));
    })
{
}

CMYKRampImage::CMYKRampImage(bool vertical, float cyan, float magenta, float yellow, float black)
    : RampImage(
        vertical, {cyan, magenta, yellow, black}, [](Components_ const& cmyk, float position) {
            return RampCMYKtoRGB(GetComponent(cmyk[0], position), GetComponent(cmyk[1], position),
                GetComponent(cmyk[2], position), GetComponent(cmyk[3], position));
        })
{
}

HSBRampImage::HSBRampImage(bool vertical, float hue, float saturation, float brightness)
    : RampImage(
        vertical, {hue, saturation, brightness}, [](Components_ const& hsb, float position) {
            return RampHSBtoRGB(GetComponent(hsb[0], position, 360),
                GetComponent(hsb[1], position, 100), GetComponent(hsb[2], position, 100));
        })
{
}

ColorRGBA RampCMYKtoRGB(float cyan, float magenta, float yellow, float black)
{
    return {(1 - cyan) * (1 - black), (1 - magenta) * (1 - black), (1 - yellow) * (1 - black), 1};
}

ColorRGBA RampHSBtoRGB(float hue, float saturation, float brightness)
{
    return drawbot::HSBtoRGB(hue, saturation / 100, brightness / 100, 1.f);
}

} // namespace zylui::controls
