#pragma once

#include "zylui/controls/DrawStepper.h"
#include "zylui/controls/UI_Button.h"

namespace zylui::controls {

// Two arrows, one above the other, beside a number. Each click on one is a step, and a held one
// goes on stepping. What a step does is up to the owner, in mUpCallback and mDownCallback.
class ZYLUI_API UI_Stepper : public UI_ControlView, public UI_ColorChangeSupport {
public:
    class UI_StepperUpDownButton;

    enum StepperStyle : int {
        kStepperArrowsOnly = 0,
        kStepperLikeButton = 1,
        kStepperLikeButtonOnHover = 2,
    };

    UI_Stepper();

    StepperStyle GetDrawStyle() const { return mDrawStyle; }
    void SetDrawStyle(StepperStyle style);

    // UI_Node
    bool UI_InvalidateOnMouseOverChange(bool isLeaf) const override;

    boost::shared_ptr<boost::function<void()>> mUpCallback;
    boost::shared_ptr<boost::function<void()>> mDownCallback;

private:
    using StepCallback_ = boost::shared_ptr<boost::function<void()>> UI_Stepper::*;

    boost::intrusive_ptr<UI_StepperUpDownButton> AddButton_(
        DrawStepper::StepperDirection direction, StepCallback_ callback);
    bool ShouldDrawLikeButton() const;

    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;

    Connections mHeard;
    boost::intrusive_ptr<UI_StepperUpDownButton> mDownButton;
    boost::intrusive_ptr<UI_StepperUpDownButton> mUpButton;
    StepperStyle mDrawStyle = kStepperArrowsOnly;
};

class ZYLUI_API UI_Stepper::UI_StepperUpDownButton : public UI_Button {
public:
    explicit UI_StepperUpDownButton(DrawStepper::StepperDirection direction);

    DrawStepper::StepperDirection GetDirection() const { return mDirection; }
    StepperStyle GetDrawStyle() const { return mDrawStyle; }
    void SetDrawStyle(StepperStyle style) { SetLook_(style, mDrawStyle); }

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;

    // AccessibleObject
    bool Acc_GetName(UTF16String& name) const override // that of the number
    {
        return UI_GetParentNode() && UI_GetParentNode()->Acc_GetName(name);
    }

private:
    StepperStyle mDrawStyle = kStepperArrowsOnly;
    DrawStepper::StepperDirection mDirection;
};

// A button of a stepper, as its painter sees it
class ZYLUI_API DrawStepperParameters : public DrawButtonParameters {
public:
    DrawStepperParameters() = default;
    explicit DrawStepperParameters(UI_Stepper::UI_StepperUpDownButton const* button);

    void SetDefaults() override { mDirection = DrawStepper::kStepperUp; }

    DrawStepper::StepperDirection GetDirection() const { return mDirection; }
    void SetDirection(DrawStepper::StepperDirection direction) { mDirection = direction; }

private:
    DrawStepper::StepperDirection mDirection = DrawStepper::kStepperUp;
};

} // namespace zylui::controls
