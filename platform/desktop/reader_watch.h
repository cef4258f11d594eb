#pragma once

#include <X11/Xlib.h>
#include <poll.h>

#include <atomic>
#include <chrono>
#include <cstddef>
#include <functional>

namespace platform {

class ScreenReaders;

// Notices when a screen reader comes, at the start or later, and answers it from then on. Until
// then it costs a sleeping thread.
class ReaderWatch {
public:
    explicit ReaderWatch(std::function<void()> wake) // may be called from any thread
        : mWake(std::move(wake))
    {
    }

    void Serve();
    // True: it was meant for readers.
    bool HandleKey(XKeyEvent const& key, unsigned symbol);
    int Wait(pollfd* sources, std::size_t count, int milliseconds); // as poll, or for readers

private:
    using Clock = std::chrono::steady_clock;

    bool Begin();
    void Rest();

    std::function<void()> const mWake;
    Clock::time_point mRested = Clock::now();
    bool mHasBegun = false;
    std::atomic<bool> mHasCome{false};
    ScreenReaders* mReaders = nullptr;
};

} // namespace platform
