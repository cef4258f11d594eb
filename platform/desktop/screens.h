#pragma once

#include "zylui/platform/desktop/desktop.h"

#include <vector>

using XDisplay = struct _XDisplay;

namespace platform {

// The monitors that are on, as they stand now.
std::vector<Desktop::Screen> ReadScreens(XDisplay* display);

// As the user's desktop sets it for all programs.
int ReadResolution(XDisplay* display);

} // namespace platform
