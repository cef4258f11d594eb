#pragma once

#include "zylui/entry/UI_TextEdit.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/WeakNode.h"
#include "zylui/utility/OS_Time.h"

namespace zylui::controls {

// For controls that open an editor over their text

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

// At the end of the editing: people who only look at another window go on when they come back, so
// the editor stays. It closes when the focus comes back to something else.
inline bool StaysForReturn(
    UI_TextEdit& editor, Connections& heard, std::function<void(UI_TextEdit&)> const& close)
{
    if (ui::UI_Node::UI_GetKeyboardFocusLeafNode())
        return false;
    ui::WeakNode<UI_TextEdit> const left(&editor);
    editor.UI_GetRootNode()->InstallFocusChangedFunction(heard.Add([left, close] {
        UI_TextEdit* const open = left.Get();
        bool const isBack = ui::UI_Node::UI_GetKeyboardFocusLeafNode();
        if (isBack && open && open->UI_IsShown() && !open->UI_HasKeyboardFocus(false))
            close(*open);
    }));
    return true;
}

} // namespace zylui::controls
