#pragma once

using XDisplay = struct _XDisplay;
union _XEvent;

namespace platform {

// Only we know what keys mean. SDL and the input method within Xlib would keep the letter behind an
// accent for themselves, and ask the X server for its keymap at each change. From here on both take
// these events for ones that they don't know.
void HideKeyEvents(XDisplay* display);
// Makes a key what it was. A change of the keymap stays hidden, and is kKeymapChange.
void ShowKeyEvent(_XEvent& event);

extern int const kKeymapChange;

} // namespace platform
