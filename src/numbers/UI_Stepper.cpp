#include "zylui/numbers/UI_Stepper.h"

#include "ui/AddShown.h"
#include "zylui/controls/ControlMessages.h"

namespace zylui::controls {

UI_Stepper::UI_Stepper()
{
    UI_SetNodeID("UI_Stepper");
    mDownButton = AddButton_(DrawStepper::kStepperDown, &UI_Stepper::mDownCallback);
    mUpButton = AddButton_(DrawStepper::kStepperUp, &UI_Stepper::mUpCallback);
}

boost::intrusive_ptr<UI_Stepper::UI_StepperUpDownButton> UI_Stepper::AddButton_(
    DrawStepper::StepperDirection direction, StepCallback_ callback)
{
    auto const button = ui::AddShown(*this, new UI_StepperUpDownButton(direction));
    button->SetChangeFocusOnClick(false); // it belongs to the number
    button->NotifyWhenChangedInteractively(
        mHeard.Add([this, callback](UI_InteractiveControlChangedMessage* message) {
            if (message->GetChangeMessage() == message->kContinueChange)
                CallFunction(this->*callback);
        }));
    return button;
}

void UI_Stepper::UI_SizeChanged(RectT<float> const& bounds)
{
    // They share the line between them.
    float const up = static_cast<float>(static_cast<Long32>((bounds.Height() + 1) / 2));
    mUpButton->UI_SetLocalRectF({0, 0, bounds.Width(), up});
    mDownButton->UI_SetLocalRectF({0, up - 1, bounds.Width(), bounds.Height() - up + 1});
}

} // namespace zylui::controls
