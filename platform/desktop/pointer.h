#pragma once

#include "platform/desktop/reports.h"

#include <X11/Xlib.h>

#include <set>

namespace platform {

class Keymap;
class XFingers;

// The mouse: where it is, its buttons, its picture, and whether this program has it for itself.
class XPointer {
public:
    // The holder is a hidden window. It gets the pointer for all others, since any of them may go
    // in the middle of a drag, and all do where people take that to another desktop.
    XPointer(Display* display, ::Window holder, XFingers const& fingers, Reports& reports)
        : mDisplay(display)
        , mHolder(holder)
        , mFingers(fingers)
        , mReports(reports)
    {
    }

    void Handle(XEvent const& event); // a move, a button, or that it comes or goes
    void CatchUp(Keymap const& keymap); // when no event waits that may tell of it
    void MoveTo(POINT position);
    POINT GetPosition() const;

    void Grab(bool grab);
    void KeepGrab();
    void HearAllPresses(bool hears); // also those that are for other programs

    // It has its picture over each window that it is told of, from then on.
    void AddWindow(::Window window);
    void RemoveWindow(::Window window) { mWindows.erase(window); }
    // As Desktop::SetCursor and SetStockCursor
    void SetPicture(Desktop::Pixels const& picture, POINT hotSpot);
    void SetStockPicture(UINT identifier);

private:
    void Follow(POINT position, bool isOnScreen);
    void ReportMove(unsigned state);
    void ReportButtons(unsigned held);
    void ReportWheel(XButtonEvent const& press);
    // False when it is on another screen. The state is that of keys and buttons, as X has it in
    // events.
    bool Ask(POINT& position, unsigned& state) const;
    void Use(Cursor picture);

    Display* const mDisplay;
    ::Window const mHolder;
    XFingers const& mFingers;
    Reports& mReports;
    std::set<::Window> mWindows{mHolder};
    Cursor mPicture = None;
    unsigned mHeldButtons = 0; // by the masks of X, as told
    Clock::time_point mTold; // where it is and what is held
    bool mIsInside = false; // a window of ours, which is told of each move
    bool mIsGrabbed = false;
    bool mHoldsGrab = false; // else another program does
    bool mHearsAllPresses = false;
};

} // namespace platform
