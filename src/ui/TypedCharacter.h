#pragma once

#include "zylui/ui/KeyboardEvent.h"

namespace zylui::ui {

// The character that an event types into a text, 0 for keys and shortcuts. A key names no
// character: on some keyboards digits need Shift.
inline wchar_t GetTypedCharacter(KeyboardEvent const& event)
{
    bool const types = event.IsActionKeyChar() && event.GetOSEvent().GetMsg() == WM_CHAR
        && event.GetModKey().IsClear(kModKeyControl);
    wchar_t const character = types ? event.GetCharacter(0) : L'\0';
    return character < L' ' ? L'\0' : character;
}

// The same for who answers when the key goes down already, so that it runs no command elsewhere.
// Some characters come without a key, such as those of input methods.
inline wchar_t GetCharacterOfPress(KeyboardEvent const& event)
{
    constexpr unsigned char kCommand = kModKeyCommand | kModKeyControl | kModKeyAlt;
    if (!event.IsActionKeyDown())
        return event.GetOSCode() == 0 ? GetTypedCharacter(event) : L'\0';
    if (event.GetModKey().IsSet(kCommand) || event.GetNumCharacters() == 0)
        return L'\0';
    return event.GetTyped_() ? event.GetTyped_() : event.GetCharacter(0);
}

} // namespace zylui::ui
