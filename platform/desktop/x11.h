#pragma once

#include <X11/Xlib.h>

#include <memory>
#include <string>
#include <vector>

namespace platform {

struct CloseDisplay {
    void operator()(Display* display) const { XCloseDisplay(display); }
};
using OwnDisplay = std::unique_ptr<Display, CloseDisplay>;

// What lies on a window under a name. Without it there is no type.
struct XProperty {
    Atom type = None;
    std::string bytes; // a number of 32 bits fills a long
};
XProperty ReadProperty(Display* display, ::Window window, Atom name, bool remove = false);

std::vector<unsigned long> ReadNumbers(std::string const& bytes);

} // namespace platform
