#pragma once

#include "zylui/ui/KeyboardEvent.h"

namespace zylui::ui {

// The key that opens what a right click opens. Held down, it opens that once.
inline bool IsMenuKey(KeyboardEvent const& event)
{
    return event.IsActionKeyDown() && !event.IsRepeat()
        && (event.CompareShortcut(kKeyCodeApps, {})
            || event.CompareShortcut(kKeyCodeF10, Flags<unsigned char>(kModKeyShift)));
}

} // namespace zylui::ui
