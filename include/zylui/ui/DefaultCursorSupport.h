#pragma once

#include "zylui/Export.h"

namespace zylui::datatransfer {

// Whether drags show the system's own cursors instead of the library's. Off at first.
ZYLUI_API void SetDefaultCursorSupport(bool supported);
ZYLUI_API bool GetDefaultCursorSupport();

} // namespace zylui::datatransfer
