#pragma once

#include "zylcore/values/Math.h"

#include <algorithm>

namespace zylui::drawbot {

// Channels from 0 to 1; values beyond them are kept as they are.
class ColorRGBA {
public:
    constexpr ColorRGBA(float red, float green, float blue, float alpha)
        : mRed(red)
        , mGreen(green)
        , mBlue(blue)
        , mAlpha(alpha)
    {
    }
    constexpr ColorRGBA(float gray, float alpha)
        : ColorRGBA(gray, gray, gray, alpha)
    {
    }

    constexpr float GetRed() const { return mRed; }
    constexpr float GetGreen() const { return mGreen; }
    constexpr float GetBlue() const { return mBlue; }
    constexpr float GetAlpha() const { return mAlpha; }

    constexpr void SetRed(float red) { mRed = red; }
    constexpr void SetGreen(float green) { mGreen = green; }
    constexpr void SetBlue(float blue) { mBlue = blue; }
    constexpr void SetAlpha(float alpha) { mAlpha = alpha; }
    constexpr void SetRGB(float red, float green, float blue)
    {
        mRed = red;
        mGreen = green;
        mBlue = blue;
    }
    constexpr void SetRGBA(float red, float green, float blue, float alpha)
    {
        SetRGB(red, green, blue);
        mAlpha = alpha;
    }

    constexpr void FromBytes(
        unsigned char red, unsigned char green, unsigned char blue, unsigned char alpha)
    {
        auto const channel = [](unsigned char byte) {
            return static_cast<float>(byte) * 0.003921569f;
        };
        SetRGBA(channel(red), channel(green), channel(blue), channel(alpha));
    }

    constexpr void ScaleRGB(float factor)
    {
        SetRGB(std::min(mRed * factor, 1.0f), std::min(mGreen * factor, 1.0f),
            std::min(mBlue * factor, 1.0f));
    }

    friend constexpr bool operator==(ColorRGBA const& a, ColorRGBA const& b)
    {
        return a.mRed == b.mRed && a.mGreen == b.mGreen && a.mBlue == b.mBlue
            && a.mAlpha == b.mAlpha;
    }
    friend constexpr bool operator!=(ColorRGBA const& a, ColorRGBA const& b) { return !(a == b); }

private:
    float mRed;
    float mGreen;
    float mBlue;
    float mAlpha;
};

constexpr unsigned char ChannelToByte(float channel)
{
    if (!(channel > 0)) // or no number
        return 0;
    return channel < 1 ? static_cast<unsigned char>(channel * 255 + 0.5) : 255;
}

constexpr ColorRGBA InterpolateColor(ColorRGBA const& a, ColorRGBA const& b, float t)
{
    using zylcore::geom::Lerp;
    return {Lerp(a.GetRed(), b.GetRed(), t), Lerp(a.GetGreen(), b.GetGreen(), t),
        Lerp(a.GetBlue(), b.GetBlue(), t), Lerp(a.GetAlpha(), b.GetAlpha(), t)};
}

} // namespace zylui::drawbot
