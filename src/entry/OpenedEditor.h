#pragma once

#include "zylui/entry/UI_TextEdit.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/utility/OS_Time.h"

namespace zylui::controls {

// The second press of a double click meets the editor as the first one, and selects all that is
// there.
inline void SelectAllWithSecondPress(UI_TextEdit& editor)
{
    using Function = ui::UI_Node::EventFunction<ui::MouseEvent>::element_type;
    editor.UI_AddCustomMouseEventFunction(
        boost::make_shared<Function>([&editor, opened = utility::CurrentTime()](
                                         ui::UI_Node*, ui::MouseEvent const& event, bool& stop) {
            stop = event.IsAction(ui::PointerEvent::kActionDown)
                && utility::CurrentTime() - opened < GetDoubleClickTime() * 0.001;
            if (stop)
                editor.SelectAll();
            return stop;
        }));
}

} // namespace zylui::controls
