#include "zylui/sliders/UI_ColorRamp.h"

#include "zylui/sliders/RampImages.h"

namespace zylui::controls {

namespace {

// An odd length, for a tip in the middle of a pixel
constexpr PointT<float> kLying(9, 8);
constexpr PointT<float> kUpright(8, 9);

} // namespace

UI_ColorRamp::UI_ColorRamp(SliderDirection direction)
    : UI_Slider(direction, /*hasBorder=*/false)
{
    UI_SetNodeID("UI_ColorRamp");
    SetKeyboardAlternateIncrement(true);
    SetThumbSize(kLying.x, kLying.y);
}

UI_ColorRamp::~UI_ColorRamp() = default;

void UI_ColorRamp::UpdateGradient(boost::intrusive_ptr<drawbot::AbstractImage> image)
{
    mGradient = image;
    mTurningGradient = nullptr;
    UI_InvalidateAll();
}

void UI_ColorRamp::UpdateGradientRGBA(float red, float green, float blue, float alpha)
{
    boost::intrusive_ptr<RampImage> const gradient(
        new RGBARampImage(IsVertical(), red, green, blue, alpha));
    UpdateGradient(gradient);
    mTurningGradient = gradient;
}

void UI_ColorRamp::UpdateGradientCMYK(float cyan, float magenta, float yellow, float black)
{
    drawbot::ColorRGBA const color = RampCMYKtoRGB(cyan, magenta, yellow, black);
    UpdateGradientRGBA(color.GetRed(), color.GetGreen(), color.GetBlue(), color.GetAlpha());
}

void UI_ColorRamp::UpdateGradientHSB(float hue, float saturation, float brightness)
{
    drawbot::ColorRGBA const color = RampHSBtoRGB(hue, saturation, brightness);
    UpdateGradientRGBA(color.GetRed(), color.GetGreen(), color.GetBlue(), color.GetAlpha());
}

void UI_ColorRamp::UpdateTicks(int count)
{
    std::vector<float> ticks;
    for (int i = 0; count > 0 && i <= count + 1; ++i)
        ticks.push_back(static_cast<float>(i) / static_cast<float>(count + 1));
    SetTicks(ticks);
}

void UI_ColorRamp::SetThumbColor(Long32 mode)
{
    mThumbColor = mode == 1 || mode == 2 ? mode : 0;
}

// What is not the owner's turns with the track.
void UI_ColorRamp::UpdateThumb()
{
    if (mTurningGradient)
        mTurningGradient->SetVertical(IsVertical());
    if (GetThumbRect().GetSize() == (IsHorizontal() ? kUpright : kLying))
        GetSliderThumb()->UI_SetLocalRectF({{0, 0}, IsHorizontal() ? kLying : kUpright});
    UI_Slider::UpdateThumb();
}

// The way of the thumb's tip, beside the thumb
RectT<float> UI_ColorRamp::GetTrackRect_() const
{
    RectT<float> const all = GetSlideableRect();
    PointT<float> const thumb = GetThumbRect().GetSize();
    PointT<float> const start =
        IsHorizontal() ? PointT<float>(thumb.x / 2, 0) : PointT<float>(thumb.x, thumb.y / 2);
    return {all.GetOrigin() + start, all.GetSize() - thumb};
}

float UI_ColorRamp::GetZeroPoint() const
{
    auto const [lowest, highest] = GetExtent();
    return lowest < 0 && highest > 0 ? static_cast<float>(-lowest / (highest - lowest)) : 0;
}

} // namespace zylui::controls
