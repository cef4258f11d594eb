#pragma once

#include <X11/Xlib.h>

#include <memory>
#include <optional>
#include <string>

struct xkb_compose_state;

namespace platform {

// Keys that make one character together, such as an accent and its letter, as the user's language
// has them
class DeadKeys {
public:
    DeadKeys();

    // What a press types, without control characters. Nothing at all when it waits for the next.
    std::optional<std::wstring> Type(XKeyEvent press);
    void Forget(); // what waits

private:
    std::unique_ptr<xkb_compose_state, void (*)(xkb_compose_state*)> mState;
};

} // namespace platform
