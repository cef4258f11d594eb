#pragma once

#include "zylui/platform/platform.h"
#include "zylui/ui/UI_NodeTimerData.h"

namespace zylui::ui {

// Runs a timer of the system for the record while it lives. The timer's messages name the record by
// a number only, since any program can post one.
class ZYLUI_API OS_NodeTimerData : public UI_NodeTimerData {
public:
    OS_NodeTimerData(UI_Node* managerNode, UI_Node* node, Long32 timerID, float seconds);
    ~OS_NodeTimerData() override;

    static OS_NodeTimerData* Find(UINT_PTR systemID); // null: not ours

private:
    UI_Node* mManagerNode; // the window
    UINT_PTR mSystemID;
};

} // namespace zylui::ui
