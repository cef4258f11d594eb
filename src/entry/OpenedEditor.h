#pragma once

#include "zylui/entry/UI_TextEdit.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/utility/OS_Time.h"

namespace zylui::controls {

// An editor that a control opens over its text, as a child. The second press of a double click
// meets it as the first one, and selects all that is there.
inline void OpenEditor(UI_TextEdit& editor, ui::FocusChangeReason reason)
{
    using Function = ui::UI_Node::EventFunction<ui::MouseEvent>::element_type;
    if (reason == ui::kFocusMouse)
        editor.UI_AddCustomMouseEventFunction(boost::make_shared<Function>(
            [&editor, opened = utility::OS_Time::GetLastMessageTime()](
                ui::UI_Node*, ui::MouseEvent const& event, bool& stop) {
                stop = event.IsAction(ui::PointerEvent::kActionDown)
                    && utility::OS_Time::GetLastMessageTime() - opened
                        < GetDoubleClickTime() * 0.001;
                if (stop)
                    editor.SelectAll();
                return stop;
            }));
    editor.UI_Show(true);
    editor.UI_GainKeyboardFocus(reason);
}

// Runs within a message of the editor, which is therefore removed later, with the timer.
inline void HideEditor(UI_TextEdit& editor, ui::UI_Node& control, Long32 removalTimerID)
{
    constexpr float kSecondsToRemoval = 1;

    editor.UI_Show(false);
    if (editor.UI_GetParentNode() == &control) // else a listener has opened another one
        control.UI_InstallTimer(kSecondsToRemoval, removalTimerID);
    control.UI_InvalidateAll();
}

} // namespace zylui::controls
