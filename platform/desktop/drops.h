#pragma once

#include "zylui/platform/base/types.h"

#include <X11/Xlib.h>

#include <memory>
#include <optional>
#include <string>

namespace platform {

// What is dragged from other programs over windows of this one, as a copy, over a connection of its
// own.
class XDrops {
public:
    struct Step {
        enum Kind { kEntered, kMoved, kLeft, kDropped } kind; // kMoved comes also while it rests
        POINT position = {};
        bool isFiles = false;
        std::wstring data = {}; // of what entered: a text, or paths with a 0 behind each
    };

    virtual ~XDrops() = default;
    virtual void AllowDrops(::Window window) = 0; // from now on it takes drops
    virtual void Handle(XClientMessageEvent const& word) = 0; // about a drag, among others
    virtual int GetConnection() const = 0; // there is something to read when it must be polled
    virtual int GetWait() = 0; // or when so many milliseconds are over; negative: no such time
    // The next step, once the last one is answered: whether something here takes what is dragged.
    // What has left needs no answer.
    virtual std::optional<Step> Poll() = 0;
    virtual void Answer(bool takes) = 0;
};

// Null when no further connection can be opened.
std::unique_ptr<XDrops> OpenXDrops(Display* display);

} // namespace platform
