#pragma once

#include "zylui/Export.h"
#include "zylui/ui/KeyboardCode.h"

namespace zylui::utility {

// By the system's virtual keys: as they are now, or as they were at the last message.
ZYLUI_API bool IsKeyDown(int virtualKey, bool asynchronous);
ZYLUI_API bool IsKeyToggled(int virtualKey);

// Sets of ui::ModKey: now, and at the last message.
ZYLUI_API Flags<unsigned char> GetCurrentModKeys();
ZYLUI_API Flags<unsigned char> GetRecentEventModKeys();
ZYLUI_API bool AreModKeysDown(Flags<unsigned char> modifiers); // these and no others

// Masks of ui::MouseButton, as the user has set up the buttons: now, and at the last message.
ZYLUI_API Long32 GetCurrentMouseButtonState();
ZYLUI_API Long32 GetRecentEventMouseButtonState();

// The virtual key of a key; negative when the keypad has a twin of it that shares the virtual key,
// -1 when there is none.
ZYLUI_API short KeyboardCodeToOSCode(ui::KeyboardCode code);
ZYLUI_API ui::KeyboardCode OSCodeToKeyboardCode(short osCode); // the empty code when there is none
ZYLUI_API bool IsKeyPressed(ui::KeyboardCode code);

// Drops the next keyboard message that waits on this thread.
ZYLUI_API void ConsumeNextKeyEvent();

} // namespace zylui::utility
