#pragma once

#include "zylui/drawbot/AbstractVisual.h"
#include "zylui/sliders/DrawSliderParameters.h"

namespace zylui::controls {

class UI_ColorRamp;

// The track of a colour ramp as UI_ColorRamp::DrawSlider paints it
class ZYLUI_API DrawColorRampParameters : public DrawSliderParameters {
public:
    DrawColorRampParameters() = default;
    explicit DrawColorRampParameters(UI_ColorRamp const* ramp);

    boost::intrusive_ptr<drawbot::AbstractImage> GetGradient() const { return mGradient; }
    void SetGradient(boost::intrusive_ptr<drawbot::AbstractImage> image) { mGradient = image; }

    // Where the track begins on the screen, in its pixels
    PointT<Long32> GetGlobalOffset() const { return mGlobalOffset; }
    void SetGlobalOffset(PointT<Long32> const& offset) { mGlobalOffset = offset; }

    // The part of the track before the value 0, which gets a line. There is none at 0.
    float GetZeroPoint() const { return mZeroPoint; }
    void SetZeroPoint(float part) { mZeroPoint = part; }

    drawbot::ColorRGBA GetBorderColor() const { return mBorderColor; } // of all lines
    void SetBorderColor(drawbot::ColorRGBA const& color) { mBorderColor = color; }

    // Only the frame is painted then.
    bool IsValueUnknwon() const { return GetValueUnknown(); }
    void SetValueUnknwon(bool unknown) { SetValueUnknown(unknown); }

private:
    boost::intrusive_ptr<drawbot::AbstractImage> mGradient;
    PointT<Long32> mGlobalOffset;
    float mZeroPoint = 0;
    drawbot::ColorRGBA mBorderColor{0, 1};
};

} // namespace zylui::controls
