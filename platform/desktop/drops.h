#pragma once

#include "platform/base/types.h"

#include <memory>
#include <optional>
#include <string>

using XDisplay = struct _XDisplay;

namespace platform {

// What is dragged from other programs onto windows of this one, as a copy, over a connection of its
// own.
class XDrops {
public:
    struct Drop {
        POINT position; // where the button came up
        bool isFiles;
        std::wstring text; // or paths, one a line
    };

    virtual ~XDrops() = default;
    virtual void Invite(unsigned long window) = 0; // from now on it takes drops
    virtual int GetConnection() const = 0; // there is something to read when it must be polled
    virtual bool HasMessages() const = 0; // likewise
    virtual std::optional<Drop> Poll() = 0; // the next one whose data have arrived
};

// Takes the messages about drags out of those that the display receives for its windows. Null when
// no further connection can be opened.
std::unique_ptr<XDrops> OpenXDrops(XDisplay* display);

} // namespace platform
