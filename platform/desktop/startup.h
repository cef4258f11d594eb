#pragma once

#include <X11/Xlib.h>

#include <string>

namespace platform {

// Who starts a program from the desktop sees that it is on its way, until its first window is
// there. That window may take the keys, unless people have gone on elsewhere since.
class XStartup {
public:
    explicit XStartup(Display* display);

    void Mark(::Window window) const; // before it is shown
    void End(::Window window); // once it is

private:
    Display* const mDisplay;
    std::string mId; // by which the desktop knows the start, until that has ended
};

} // namespace platform
