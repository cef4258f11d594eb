#pragma once

#include "zylui/Types.h"
#include "zylui/platform/platform.h"

#include <vector>

namespace zylui::utility {
class OS_Menu;
}

namespace zylui::ui {

class GestureEvent;
class KeyboardEvent;
class MouseEvent;
class MultiTouchEvent;
class OS_Window;
class UI_Node;

// Sees what people do before anything else does, such as a recorder.
class InputWatcher {
public:
    virtual void RecordMouse(UI_Node& node, MouseEvent const& event) = 0;
    virtual void RecordKey(UI_Node* focus, KeyboardEvent const& event) = 0;

    // Menus, dialogs and frames of the system use up input that nobody else sees. These tell what
    // came of it: what a window hears before its host does, such as a choice from its menu bar; the
    // command chosen from a popup menu, or 0; and the answer to a dialog, as people would type it,
    // or nothing.
    virtual void RecordWindowMessage(
        OS_Window& window, UINT message, WPARAM wParam, LPARAM lParam) = 0;
    virtual void RecordPopupMenu(utility::OS_Menu const& menu, ULong32 command) = 0;
    virtual void RecordEditMenu(UINT command) = 0; // of a text field: its message, or 0
    virtual void RecordDialogAnswer(UTF16String const& answer) = 0;

protected:
    ~InputWatcher() = default;
};

// While nobody watches, an event costs one test.
struct InputHooks {
    InputWatcher* watcher = nullptr;
    void (*gesture)(UI_Node& node, GestureEvent const& event) = nullptr;
    void (*touch)(
        UI_Node* node, MultiTouchEvent const& event) = nullptr; // null: none in particular

    // A key that a script presses types what it did when that was recorded, until it comes up.
    struct {
        int key = 0;
        wchar_t text = 0;
    } played;

    HMENU openPopupMenu = nullptr; // in which people choose just now
    std::vector<OS_Window const*> systemWindows; // of our own in place of the system's
};

extern InputHooks inputHooks;

// The one of these that it is, or was opened from; or null. What people do there is nobody else's
// business: event filters outside don't hear of it, and recorders get the answer.
OS_Window const* FindSystemWindow(HWND window);
OS_Window const* FindSystemWindow(UI_Node* node);

} // namespace zylui::ui
