#pragma once

#include "zylui/platform/desktop/desktop.h"

#include <memory>

namespace platform {

// Over a connection of its own to an X server.
class XDragOut : public DragOut {
public:
    virtual int GetConnection() const = 0; // there is something to read when it must serve
    virtual void Serve() = 0; // other programs with what they asked for
};

// Null when the display cannot be opened.
std::unique_ptr<XDragOut> OpenXDragOut(char const* display);

} // namespace platform
