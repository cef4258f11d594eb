#pragma once

#include "platform/platform.h"

#include <vector>

namespace zylui::ui {

// What can't be used while something modal is open over the owner: that window, the others that it
// owns and the windows around it, but not the dialog.
std::vector<HWND> FindModalOwners(HWND owner, HWND dialog = nullptr);

// Dialogs may end in any order, and those of the system may be among them. A window comes back to
// life when the last of them has let it go, unless it was disabled before the first one came.
enum class DisabledLook { Dimmed, Unchanged };
void DisableParentWindowsForModalDialog(std::vector<HWND> const& windows, DisabledLook look);
void RestoreParentWindowsAfterModalDialog(std::vector<HWND>& windows); // which is empty then

void LetPeopleUse(HWND window); // whatever is open

// The window, or the next around it that people can use; or null.
HWND FindUsableWindow(HWND window);
HWND FindUsableWindow(); // the uppermost of the program

} // namespace zylui::ui
