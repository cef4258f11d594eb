/*
 * Puts a window on the desktop that calls itself a dock and reserves an edge with a strut, over a
 * connection of its own. The constructor describes and maps it, IsCovered looks for it from
 * outside, and the destructor closes the connection, which destroys the window too.
 */
#pragma once

#include "RealDeskTest.h"
#include "platform/desktop/x11.h"

#include <X11/Xatom.h>
#include <X11/Xlib.h>
#include <X11/Xutil.h>

#include <array>

// A strip of a monitor that belongs to another program
class Dock {
public:
    Dock(RECT const& bounds, std::array<long, 12> const& strut)
    {
        auto const atom = [this](char const* name) { return XInternAtom(mDisplay, name, False); };
        mWindow = XCreateSimpleWindow(mDisplay, DefaultRootWindow(mDisplay), bounds.left,
            bounds.top, static_cast<unsigned>(bounds.right - bounds.left),
            static_cast<unsigned>(bounds.bottom - bounds.top), 0, 0, 0);
        auto const set = [&](char const* name, Atom type, long const* values, int count) {
            XChangeProperty(mDisplay, mWindow, atom(name), type, 32, PropModeReplace,
                reinterpret_cast<unsigned char const*>(values), count);
        };
        // Both properties are set before XMapWindow, since a window manager reads them when it is
        // asked to show the window.
        auto const type = static_cast<long>(atom("_NET_WM_WINDOW_TYPE_DOCK"));
        set("_NET_WM_WINDOW_TYPE", XA_ATOM, &type, 1);
        set("_NET_WM_STRUT_PARTIAL", XA_CARDINAL, strut.data(), static_cast<int>(strut.size()));
        XSizeHints hints = {};
        hints.flags = USPosition;
        XSetWMNormalHints(mDisplay, mWindow, &hints);
        XMapWindow(mDisplay, mWindow);
        XFlush(mDisplay);
    }
    ~Dock() { XCloseDisplay(mDisplay); }

    bool IsCovered() const
    {
        ::Window unused;
        int x, y;
        // The point 20, 10 inside the window becomes one of the root. If the search there doesn't
        // arrive at mWindow, something else is in front.
        XTranslateCoordinates(
            mDisplay, mWindow, DefaultRootWindow(mDisplay), 20, 10, &x, &y, &unused);
        return !platform::FindWindowAt(
            mDisplay, x, y, [this](::Window window) { return window == mWindow; });
    }

private:
    Display* mDisplay = XOpenDisplay(nullptr);
    ::Window mWindow;
};
