#pragma once

#include "zylui/ui/KeyboardCode.h"
#include "zylui/ui/MouseEvent.h"

namespace zylui::controls {

// Without Caps Lock, which is on rather than held.
inline Flags<unsigned char> GetHeldModifiers(ui::MouseEvent const& event)
{
    return event.GetModKey().Clear(ui::kModKeyCapsLock);
}

} // namespace zylui::controls
