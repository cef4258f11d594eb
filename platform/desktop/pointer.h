#pragma once

#include "platform/desktop/reports.h"

#include <X11/Xlib.h>

#include <memory>

struct SDL_Cursor;

namespace platform {

class Keymap;

// The mouse: where it is, its buttons, its picture, and the window that has it for itself.
class XPointer {
public:
    XPointer(Display* display, Reports& reports)
        : mDisplay(display)
        , mReports(reports)
    {
    }

    void Take(XEvent const& event); // a move or a button
    void CatchUp(Keymap const& keymap); // with what other windows were told
    void MoveTo(POINT position);
    POINT GetPosition() const;

    bool HoldsButton() const { return mHeldButtons != 0; }
    bool IsGrabbed() const { return mGrab != None; }
    void Grab(::Window window); // None releases
    void Forget(::Window window); // it has gone
    void KeepGrab();

    // As Desktop::SetCursor and SetStockCursor.
    void SetPicture(Desktop::Pixels const& picture, POINT hotSpot);
    void SetStockPicture(UINT identifier);

private:
    void Follow(POINT position, bool isOnScreen);
    void ReportMove(unsigned state);
    void ReportButtons(unsigned held);
    // False when it is on another screen. The state is that of keys and buttons, as X has it in
    // events.
    bool Ask(POINT& position, unsigned& state) const;
    void ListenForEntering(::Window window, bool listens) const;
    void Use(SDL_Cursor* cursor);

    struct DeleteCursor {
        void operator()(SDL_Cursor* cursor) const;
    };

    Display* const mDisplay;
    Reports& mReports;
    std::unique_ptr<SDL_Cursor, DeleteCursor> mCursor;
    unsigned mHeldButtons = 0; // by the masks of X, as told
    ::Window mGrab = None;
    unsigned long mRequestAfterGrab = 0;
};

} // namespace platform
