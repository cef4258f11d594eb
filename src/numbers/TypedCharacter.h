#pragma once

#include "zylcore/numbers/Numbers.h"
#include "zylui/ui/KeyboardEvent.h"

namespace zylui::controls {

// The character that an event types into a text, 0 for keys and shortcuts. A key names no
// character: on some keyboards digits need Shift.
inline wchar_t GetTypedCharacter(ui::KeyboardEvent const& event)
{
    bool const types = event.IsActionKeyChar() && event.GetOSEvent().GetMsg() == WM_CHAR
        && event.GetModKey().IsClear(ui::kModKeyControl);
    wchar_t const character = types ? event.GetCharacter(0) : L'\0';
    return character < L' ' ? L'\0' : character;
}

inline bool IsPunctuationOfNumbers(wchar_t character)
{
    using namespace zylcore::utility;
    for (auto const& each : {NumberPunctuation(), GetUserPunctuation(), kArabicPunctuation}) {
        if (character == each.decimal || character == each.group)
            return true;
    }
    return false;
}

} // namespace zylui::controls
