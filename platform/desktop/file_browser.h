#pragma once

#include <string>

namespace platform {

// Shows a file, given as an address, selected in the desktop's file browser, or at least its
// folder. Nobody waits for that.
void ShowInFileBrowser(std::string const& address);

} // namespace platform
