#pragma once

#include "platform/desktop/reports.h"

#include <X11/Xlib.h>

namespace platform {

class WindowStates;
class XWindow;

// Which window of the program gets the keys.
class XFocus {
public:
    XFocus(Display* display, WindowStates const& states, Reports& reports)
        : mDisplay(display)
        , mStates(states)
        , mReports(reports)
    {
    }

    Desktop::Surface Get() const { return mSurface; } // 0: another program
    void Set(XWindow const& window);
    void Expect(XWindow const& window); // from the window manager, if there is one
    bool IsAt(XWindow const& window) const;
    void Forget(XWindow const& window);
    // Above the others, without the focus
    void Raise(XWindow const& window) const;
    // Without a window manager SDL gives the focus to every window that it shows.
    void TakeBackFrom(XWindow const& window) const;
    void Enter(XWindow const& window); // as X tells
    void Report(); // what the desktop has made of it

private:
    ::Window Ask() const;
    void Note(XWindow const& window);
    void Follow(Desktop::Surface surface, ::Window window);
    void Activate(XWindow const& window, ::Window before) const;
    void TellManager(::Window window, Time lastUse, ::Window before) const;

    Display* const mDisplay;
    WindowStates const& mStates;
    Reports& mReports;
    Desktop::Surface mSurface = 0;
    ::Window mWindow = None;
    // Whose keys are those of a popup, which the desktop gives no focus
    Desktop::Surface mHolder = 0;
    Clock::time_point mWished;
    ::Window mOvertaken = None; // a newer one, wished just before that
};

} // namespace platform
