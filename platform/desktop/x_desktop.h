#pragma once

#include "zylui/platform/desktop/desktop.h"

namespace platform {

// The user's own desktop, on an X server. Null when there is no display to open. The caller finds
// it by its name, in a library of its own.
extern "C" Desktop* OpenXDesktop();

} // namespace platform
