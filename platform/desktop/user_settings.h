#pragma once

#include <X11/Xlib.h>

namespace platform {

// What people have set in their desktop for all programs
int ReadResolution(Display* display); // how many pixels of a text make an inch
unsigned ReadDoubleClickTime(Display* display); // in milliseconds

} // namespace platform
