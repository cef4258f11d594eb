#pragma once

#include "zylui/ui/UI_NodeTimerData.h"

namespace zylui::ui {

// Runs a timer of the system for the record while it lives.
class ZYLUI_API OS_NodeTimerData : public UI_NodeTimerData {
public:
    OS_NodeTimerData(UI_Node* managerNode, UI_Node* node, Long32 timerID, float seconds);
    ~OS_NodeTimerData() override;

private:
    UI_Node* mManagerNode; // the window
};

} // namespace zylui::ui
