#pragma once

#include "platform/desktop/reports.h"

#include <X11/Xlib.h>

#include <future>
#include <optional>

namespace platform {

// Darkens or locks the screen when people have done nothing for a while, as they do during a film.
class ScreenSaver {
public:
    explicit ScreenSaver(Display* display)
        : mDisplay(display)
    {
    }

    void KeepOff(bool hasFilm); // as it is now

private:
    Display* const mDisplay;
    std::optional<std::promise<void>> mFilm; // until it ends
    Clock::time_point mKeptOff;
};

} // namespace platform
