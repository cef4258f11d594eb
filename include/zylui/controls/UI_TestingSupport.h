#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"

namespace zylui::controls {

class UI_ControlChangedMessage;
class UI_ControlView;
class UI_InteractiveControlView;

// Lets tests of hosts make a control tell its owners what a user's change would. A null control
// does nothing.
class ZYLUI_API UI_TestingSupport {
public:
    static void SendControlValueChangeMessage(UI_ControlView* control);
    static void SimulateBeginInteractiveChange(UI_InteractiveControlView* control);
    static void SimulateContinueInteractiveChange(
        UI_InteractiveControlView* control, Flags<unsigned char> modifiers);
    static void SimulateFinishInteractiveChange(UI_InteractiveControlView* control);
    static void ForwardControlMessageFromChild(
        UI_InteractiveControlView* control, UI_ControlChangedMessage* message);
};

} // namespace zylui::controls
