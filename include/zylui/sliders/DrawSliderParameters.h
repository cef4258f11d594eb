#pragma once

#include "zylui/controls/DrawParameters.h"
#include "zylui/sliders/SliderDirection.h"

#include <vector>

namespace zylui::controls {

class UI_Slider;

// A slider as UI_Slider::DrawSlider paints it, without the thumb, which is a control of its own.
class ZYLUI_API DrawSliderParameters : public DrawParameters {
public:
    DrawSliderParameters() = default;
    explicit DrawSliderParameters(UI_Slider const* slider);

    bool GetShowTicks() const { return mShowTicks; }
    void SetShowTicks(bool show) { mShowTicks = show; }
    float GetThumbSize() const { return mThumbSize; } // along the track
    void SetThumbSize(float size) { mThumbSize = size; }
    std::vector<float> const& GetTicks() const { return mTicks; } // parts of the track
    void SetTicks(std::vector<float> const& ticks) { mTicks = ticks; }
    bool GetShowCenterTick() const { return mShowCenterTick; }
    void SetShowCenterTick(bool show) { mShowCenterTick = show; }
    bool GetDrawSliderBorder() const { return mDrawSliderBorder; }
    void SetDrawSliderBorder(bool draw) { mDrawSliderBorder = draw; }
    SliderDirection GetSliderDirection() const { return mSliderDirection; }
    void SetSliderDirection(SliderDirection direction) { mSliderDirection = direction; }

    // What is drawn of the track
    RectT<float> const& GetSlideableRectFR() const { return mSlideableRect; }
    void SetSlideableRectFR(RectT<float> const& rect) { mSlideableRect = rect; }

    // Where the thumb stands at each tick that is drawn
    std::vector<RectT<float>> const& GetThumbRectFR() const { return mThumbRects; }
    void SetThumbRectFR(std::vector<RectT<float>> const& rects) { mThumbRects = rects; }

private:
    bool mShowTicks = false;
    float mThumbSize = 0;
    std::vector<float> mTicks;
    bool mShowCenterTick = false;
    bool mDrawSliderBorder = false;
    SliderDirection mSliderDirection = kSliderPointsUp;
    RectT<float> mSlideableRect;
    std::vector<RectT<float>> mThumbRects;
};

} // namespace zylui::controls
