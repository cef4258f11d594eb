#pragma once

#include "zylui/Types.h"
#include "zylui/ui/KeyboardCode.h"

namespace zylui::utility {

// What follows an item's label: a tab and the names of the keys. Empty for a key without a name.
UTF16String MakeShortcutText(ui::KeyboardCode const& key, Flags<unsigned char> const& modifiers);

} // namespace zylui::utility
