#pragma once

#include "zylui/ui/UI_Node.h"

namespace zylui::ui {

// Moves the focus to the next focusable node in tab order after the child at the index (before the
// first or behind the last for -1), or to the one before it. False when no one took it.
ZYLUI_API bool UI_AdvanceFocus(bool forward, int index, UI_Container* container);

// Gives the focus back to the node that had it. Who typed in this control just now, or in a part of
// it, goes on at the caret, also when the owner sends people back while he hears of the result, or
// soon after. If the node can no longer be used, the focus goes on to the next one; if it was taken
// out, nothing happens.
ZYLUI_API void UI_RestoreFocus(UI_Node& node);

// For a window that the system activated: it takes the focus unless something in it has it.
ZYLUI_API void UI_GainFocusUnlessContainsFocus(UI_Node* node);

} // namespace zylui::ui

namespace zylui::utility {

// Gives the focus back to where it was.
class ZYLUI_API KeyFocusLock {
public:
    KeyFocusLock();
    virtual ~KeyFocusLock();
    KeyFocusLock(KeyFocusLock const&) = default;
    KeyFocusLock& operator=(KeyFocusLock const&) = default;

private:
    boost::intrusive_ptr<ui::UI_Node> mNode;
};

} // namespace zylui::utility
