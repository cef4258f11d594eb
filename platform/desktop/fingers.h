#pragma once

#include "platform/desktop/reports.h"

#include <X11/Xlib.h>
#include <X11/extensions/XI2.h>

#include <deque>
#include <map>
#include <optional>

namespace platform {

// Fingers on a screen. X tells of them by an extension, whose events hold what they say only while
// they are read.
class XFingers {
public:
    struct Press {
        ::Window window;
        Time time;
    };

    XFingers(Display* display, Reports& reports);

    bool HaveScreen() const;
    void Follow(::Window window) const; // from now on

    void Note(XEvent& event); // as soon as it is read
    bool IsTouch(XEvent const& event) const
    {
        return event.type == GenericEvent && event.xcookie.extension == mExtension
            && event.xcookie.evtype >= XI_TouchBegin && event.xcookie.evtype <= XI_TouchEnd;
    }
    std::optional<Press> Handle(XEvent const& event); // when its turn comes, in the same order
    void CatchUp(); // when no event waits that may tell of them
    bool AreDown() const { return !mDown.empty() || !mNoted.empty(); }

private:
    struct Touch {
        Time time;
        ::Window window;
        DWORD finger;
        Desktop::Event::TouchPhase phase;
        POINT place; // on the screen
        bool movesPointer; // as only the first one does
    };

    void Report(Touch const& touch);
    void Lift();

    Display* const mDisplay;
    Reports& mReports;
    int mExtension = 0; // its number; 0: the server lacks it
    std::deque<Touch> mNoted;
    std::map<DWORD, Touch> mDown; // as told
    Clock::time_point mTold;
};

} // namespace platform
