#pragma once

#include "platform/desktop/reports.h"

#include <X11/Xlib.h>

#include <deque>

namespace platform {

// Fingers on a screen. X tells of them by an extension, whose events hold what they say only while
// they are read.
class XFingers {
public:
    XFingers(Display* display, Reports& reports);

    bool HaveScreen() const;
    void Follow(::Window window) const; // from now on

    void Note(XEvent& event); // as soon as it is read
    void Handle(XEvent const& event); // when its turn comes, in the same order

private:
    struct Touch {
        Time time;
        Desktop::Surface surface;
        DWORD finger;
        Desktop::Event::TouchPhase phase;
        POINT place; // on the screen
    };

    bool IsTouch(XEvent const& event) const
    {
        return event.type == GenericEvent && event.xcookie.extension == mExtension;
    }

    Display* const mDisplay;
    Reports& mReports;
    int mExtension = 0; // its number; 0: the server lacks it
    std::deque<Touch> mNoted;
};

} // namespace platform
