#pragma once

#include <poll.h>

#include <cstddef>

namespace platform {

// The screen readers of the desktop, which ask the program over its message bus.
class ScreenReaders {
public:
    virtual ~ScreenReaders() = default;

    virtual void Serve() = 0; // answers what they asked
    virtual void TellChanges() = 0; // of all that the program did since the last time
    struct Key { // as X names it
        bool isDown;
        unsigned symbol, code, modifiers, time;
    };
    virtual bool HandleKey(Key const& key) = 0; // true: it was meant for them
    virtual int Wait(
        pollfd* sources, std::size_t count, int milliseconds) = 0; // as poll, or for them
};

// The caller finds them by their names, in a library of its own. To connect may take for ever, and
// so is done on another thread than the main one. False where no bus takes it.
extern "C" bool ConnectToScreenReaders();
extern "C" ScreenReaders* OpenScreenReaders(); // when that has succeeded

} // namespace platform
