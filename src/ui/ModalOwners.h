#pragma once

#include "zylui/platform/platform.h"

#include <vector>

namespace zylui::ui {

class UI_Node;

// When a modal dialog opens, DisableModalOwners() disables its owner, the other windows of that
// owner and the windows around it. When it ends, RestoreModalOwners() enables them again. The
// opener, by which they find each other, is the address of what shows the dialog, which may be one
// of the system.
//
// Dialogs may end in any order. A window comes back to life when the last of them has let it go,
// unless it is disabled for other reasons.
enum class DisabledLook { Dimmed, Unchanged };
void DisableModalOwners(void const* opener, HWND owner, HWND dialog, DisabledLook look);
void RestoreModalOwners(void const* opener);

void LetPeopleUse(HWND window); // whatever is open

// People are in a dialog in front of the node's window. Its owner may be in the middle of anything.
bool IsBehindMessage(UI_Node const& node);

// The window, or the dialog that people have to answer before they go on there, or the next window
// around it that they can use; or null.
HWND FindUsableWindow(HWND window);

} // namespace zylui::ui
