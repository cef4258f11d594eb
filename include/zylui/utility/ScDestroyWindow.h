#pragma once

#include "zylui/platform/platform.h"

#include <utility>

namespace zylui::utility {

// Owns a window of the system.
class ScDestroyWindow {
public:
    explicit ScDestroyWindow(HWND window = nullptr)
        : mWindow(window)
    {
    }
    ~ScDestroyWindow() { Set(nullptr); }
    ScDestroyWindow(ScDestroyWindow const&) = delete;
    ScDestroyWindow& operator=(ScDestroyWindow const&) = delete;

    HWND Get() const { return mWindow; }
    void Set(HWND window)
    {
        // Its last messages may ask for the window.
        if (auto const old = std::exchange(mWindow, nullptr))
            DestroyWindow(old);
        mWindow = window;
    }

private:
    HWND mWindow;
};

} // namespace zylui::utility
