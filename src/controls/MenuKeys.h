#pragma once

#include "zylui/Types.h"
#include "zylui/ui/KeyboardCode.h"

namespace zylui::utility {

// As menus show it, such as "Ctrl+Numpad 7"; empty for a key without a name.
UTF16String GetMenuShortcut(ui::KeyboardCode const& key, Flags<unsigned char> const& modifiers);

} // namespace zylui::utility
