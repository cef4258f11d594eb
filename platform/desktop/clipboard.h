#pragma once

#include "zylui/platform/desktop/desktop.h"

#include <memory>

namespace platform {

// The clipboard of an X server, over a connection of its own.
class XClipboard : public Clipboard {
public:
    virtual int GetConnection() const = 0; // there is something to read when it must serve
    virtual void Serve() = 0; // other programs with what they asked for
    virtual void HandOver() = 0; // what shall outlive the program, to the desktop
};

// Null when the display cannot be opened.
std::unique_ptr<XClipboard> OpenXClipboard(char const* display);

} // namespace platform
