#pragma once

#include "platform/desktop/desktop.h"

#include <memory>

namespace platform {

// The user's own desktop, through SDL over X11. Null when there is no display to open.
std::unique_ptr<Desktop> OpenSdlDesktop();

} // namespace platform
