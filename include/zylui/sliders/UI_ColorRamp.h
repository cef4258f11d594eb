#pragma once

#include "zylui/drawbot/AbstractVisual.h"
#include "zylui/sliders/UI_Slider.h"

namespace zylui::controls {

class DrawColorRampParameters;
class RampImage;

// A slider along a gradient, from black to white at first. Its thumb runs below the track, or to
// the left of an upright one.
class ZYLUI_API UI_ColorRamp : public UI_Slider {
public:
    explicit UI_ColorRamp(SliderDirection direction = kSliderPointsUp);
    ~UI_ColorRamp() override;

    void UpdateGradient(boost::intrusive_ptr<drawbot::AbstractImage> image); // null: the first one

    // One colour, with -1 for the components that the track runs through in RGBA. For a ramp along
    // a component of the others, hand their image to UpdateGradient().
    void UpdateGradientRGBA(float red, float green, float blue, float alpha);
    void UpdateGradientCMYK(float cyan, float magenta, float yellow, float black);
    void UpdateGradientHSB(float hue, float saturation, float brightness);

    void UpdateTicks(int count); // between the ends, which get one each; 0 for none at all
    void SetThumbColor(Long32 mode); // 1 or 2 for other colours of the theme, from the next paint

    static void DrawSlider(DrawColorRampParameters const& params, drawbot::Drawbot* drawbot);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;

protected:
    // UI_SliderT
    void UpdateThumb() override;

private:
    friend class DrawColorRampParameters;

    RectT<float> GetTrackRect_() const;
    float GetZeroPoint() const;
    void DrawThumb(drawbot::Drawbot* drawbot) const;

    boost::intrusive_ptr<drawbot::AbstractImage> mGradient;
    boost::intrusive_ptr<RampImage> mTurningGradient; // the same, if the ramp has made it
    Long32 mThumbColor = 0;
};

} // namespace zylui::controls
