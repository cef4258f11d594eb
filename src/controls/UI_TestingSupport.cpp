#include "zylui/controls/UI_TestingSupport.h"

#include "zylui/controls/UI_InteractiveControlView.h"

namespace zylui::controls {

void UI_TestingSupport::SendControlValueChangeMessage(UI_ControlView* control)
{
    if (control)
        control->SendValueChangedMessage();
}

void UI_TestingSupport::SimulateBeginInteractiveChange(UI_InteractiveControlView* control)
{
    if (control)
        control->BeginInteractiveChange();
}

void UI_TestingSupport::SimulateContinueInteractiveChange(
    UI_InteractiveControlView* control, Flags<unsigned char> modifiers)
{
    if (control)
        control->ContinueInteractiveChange(modifiers);
}

void UI_TestingSupport::SimulateFinishInteractiveChange(UI_InteractiveControlView* control)
{
    if (control)
        control->FinishInteractiveChange();
}

void UI_TestingSupport::ForwardControlMessageFromChild(
    UI_InteractiveControlView* control, UI_ControlChangedMessage* message)
{
    if (control)
        control->ForwardControlMessageFromChild(message);
}

} // namespace zylui::controls
