#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"

namespace zylui::utility {

ZYLUI_API void Beep();
ZYLUI_API bool PlayBeepSoundFileAsync(UTF16String const& path); // false when it cannot be played

} // namespace zylui::utility
