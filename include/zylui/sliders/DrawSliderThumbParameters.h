#pragma once

#include "zylui/controls/DrawButtonParameters.h"
#include "zylui/sliders/SliderDirection.h"

namespace zylui::controls {

class UI_SliderThumb;

class ZYLUI_API DrawSliderThumbParameters : public DrawButtonParameters {
public:
    DrawSliderThumbParameters() = default;
    explicit DrawSliderThumbParameters(UI_SliderThumb const* thumb);

    SliderDirection GetSliderDirection() const { return mSliderDirection; }
    void SetSliderDirection(SliderDirection direction) { mSliderDirection = direction; }
    bool GetSliderHasBorder() const { return mSliderHasBorder; }
    void SetSliderHasBorder(bool hasBorder) { mSliderHasBorder = hasBorder; }

private:
    SliderDirection mSliderDirection = kSliderPointsUp;
    bool mSliderHasBorder = false;
};

} // namespace zylui::controls
