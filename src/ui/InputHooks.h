#pragma once

#include "platform/platform.h"
#include "zylui/Types.h"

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

// Who sees what people do before anything else does, such as a recorder. While nobody watches, an
// event costs one test.
struct InputHooks {
    void (*mouse)(UI_Node& node, MouseEvent const& event) = nullptr;
    void (*gesture)(UI_Node& node, GestureEvent const& event) = nullptr;
    void (*touch)(
        UI_Node* node, MultiTouchEvent const& event) = nullptr; // null: none in particular
    void (*keyboard)(UI_Node* focus, KeyboardEvent const& event) = nullptr;
    void (*menuBar)(OS_Window& window, ULong32 command) = nullptr;
    void (*popupMenu)(utility::OS_Menu const& menu, ULong32 command) = nullptr;

    HMENU openPopupMenu = nullptr; // in which people choose just now
};

extern InputHooks inputHooks;

} // namespace zylui::ui
