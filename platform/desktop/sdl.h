#pragma once

#include "zylui/platform/desktop/desktop.h"

namespace platform {

// The user's own desktop, through SDL over X11. Null when there is no display to open. The caller
// finds it by its name, in a library of its own.
extern "C" Desktop* OpenSdlDesktop();

} // namespace platform
