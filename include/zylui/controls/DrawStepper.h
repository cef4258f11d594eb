#pragma once

#include "zylui/controls/DrawButtonFace.h"
#include "zylui/controls/DrawButtonParameters.h"

namespace zylui::controls {

// The arrow on a stepper's button, in the middle of its rect.
class ZYLUI_API DrawStepper : public DrawButtonFace {
public:
    enum StepperDirection : int {
        kStepperUp = 0,
        kStepperDown = 1,
    };

    explicit DrawStepper(StepperDirection direction)
        : mDirection(direction)
    {
    }

    // DrawButtonFace
    void Draw(Flags<ULong32> state, RectT<float> const& rect, PointT<float> const& offset,
        drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
        ColorChangeMap const* colorChangeMap) const override;

private:
    StepperDirection mDirection;
};

} // namespace zylui::controls
