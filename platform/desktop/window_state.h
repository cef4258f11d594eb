#pragma once

#include "zylui/platform/base/types.h"

#include <X11/Xlib.h>

#include <array>
#include <memory>
#include <optional>

struct xcb_connection_t;

namespace platform {

// How a window stands, as the desktop has it. The window manager may do as it is asked, or
// something else, or nothing, and people work with it beside us.
struct WindowState {
    RECT bounds; // on the screen
    bool minimised, maximised, fullScreen;
    bool isStretched; // at least in one direction, which is no place of its own
};

// The only place that knows. It asks the X server whenever somebody wants to know, over a
// connection of its own, so that all of it comes in one answer.
class WindowStates {
public:
    explicit WindowStates(Display* display);

    bool MayChangeBy(XEvent const& event) const;
    std::optional<WindowState> Read(::Window window) const; // none: it has gone
    // Without a window manager nobody minimises or maximises anything.
    bool HasManager() const;
    bool IsSupported(char const* word) const; // by the window manager

private:
    enum Name { kStates, kHidden, kAcross, kUpright, kFullScreen, kSupported, kNames };

    std::unique_ptr<xcb_connection_t, void (*)(xcb_connection_t*)> const mConnection;
    Display* const mDisplay;
    ::Window const mRoot;
    std::array<Atom, kNames> const mAtoms;
};

} // namespace platform
