#pragma once

#include "platform/desktop/reports.h" // ahead of the headers of X, which have a None of their own

#include <X11/Xlib.h>
#include <xcb/xproto.h>

#include <deque>

namespace platform {

// Hands on what the library for input methods writes to their server. It does so under 512 names,
// by which ibus 1.5.32 overruns its memory, loses letters and ends. It bears the twenty that Xlib
// has, so each serves again once it was read. This may go when nobody has that version any more,
// which Debian 13 brings.
class InputRelay {
public:
    InputRelay(Display* display, xcb_connection_t* connection);

    // False: the event is for the library, which takes a window of ours for the server's.
    bool Handle(xcb_generic_event_t& event);

private:
    void Connect(xcb_window_t server);
    void HandOn();

    Display* const mDisplay;
    xcb_connection_t* const mConnection;
    xcb_window_t const mWindow;
    xcb_window_t mServer = XCB_NONE;
    std::deque<xcb_client_message_event_t> mWaiting;
    std::deque<xcb_atom_t> mNames; // that are free
};

} // namespace platform
