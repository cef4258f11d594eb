#pragma once

#include "platform/desktop/reports.h"

#include <X11/Xlib.h>

namespace platform {

class WindowStates;
class XWindow;

// Which window of the program gets the keys. The desktop gives none to a popup, which leaves them
// to the window that has them.
class XFocus {
public:
    XFocus(Display* display, WindowStates const& states, Reports& reports)
        : mDisplay(display)
        , mStates(states)
        , mReports(reports)
    {
    }

    void Set(XWindow const& window);
    void Expect(XWindow const& window); // from the window manager, if there is one
    bool IsAt(XWindow const& window) const;
    void Forget(XWindow const& window);
    void NoteMinimised(); // the layer then takes the keys from that window
    // Above the others, without the focus
    void Raise(XWindow const& window) const;
    void Enter(XWindow const& window); // as X tells
    void Leave();
    void NotePress(XWindow const& window); // people want to be there, whatever was wished before
    // What the desktop makes of a wish, and of what people do, shows once it has settled.
    bool MayDiffer() const { return mMayDiffer && !IsSettling(mWished); }
    ::Window Ask() const; // any program's, or none
    void Report(XWindow const* focused); // where it is now

private:
    void Note(XWindow const& window);
    bool MayHavePressed() const; // in a window that has not heard of it yet
    void AwaitAnswer();
    void Follow(XWindow const* window);
    void Activate(XWindow const& window, XWindow const* before) const;
    void TellManager(XWindow const& window, Time lastUse, XWindow const* before) const;

    Display* const mDisplay;
    WindowStates const& mStates;
    Reports& mReports;
    XWindow const* mWindow = nullptr; // null: another program
    bool mMayDiffer = false; // from where the desktop has it
    Clock::time_point mLeft; // a window of the program
    Clock::time_point mWished;
    XWindow const* mOvertaken = nullptr; // wished just before that
};

} // namespace platform
