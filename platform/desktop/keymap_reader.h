#pragma once

#include "platform/desktop/keymap.h"

#include <X11/Xlib.h>
#include <xcb/xcb.h>

namespace platform {

// Asks the X server what its keys mean. Remote desktops change that for each letter that the layout
// lacks, so the connection stays open.
class XKeymapReader {
public:
    explicit XKeymapReader(Display* display);

    bool IsChange(XEvent const& event) const { return event.type == mChange; }
    void Read(Keymap& keymap) const;

private:
    xkb_keymap* ReadPlain() const;

    Display* const mDisplay;
    std::unique_ptr<xkb_context, Releaser<xkb_context_unref>> const mContext;
    std::unique_ptr<xcb_connection_t, Releaser<xcb_disconnect>> mConnection; // null without XKB
    std::uint16_t mKeyboard = 0;
    int mChange = MappingNotify; // the event that tells it
};

} // namespace platform
