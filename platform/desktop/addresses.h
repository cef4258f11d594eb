#pragma once

#include <string>

namespace platform {

// Opens a web address in the user's browser. That of a file is shown selected in the desktop's file
// browser, or at least its folder. False when nothing on this machine opens any.
bool OpenAddressByDesktop(std::string const& address);

} // namespace platform
