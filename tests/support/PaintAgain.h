#pragma once

#include "zylui/platform/testing/testdesk.h"

#include <algorithm>
#include <cstdlib>

inline void InvalidateWithChildren(HWND window)
{
    InvalidateRect(window, nullptr, TRUE);
    for (HWND child = GetWindow(window, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT))
        InvalidateWithChildren(child);
}

// But for the rounding of smooth edges, which differs when a part of them is painted alone
inline bool LookAlike(platform::Screenshot const& one, platform::Screenshot const& other)
{
    constexpr int kRounding = 6;

    return std::equal(one.pixels.begin(), one.pixels.end(), other.pixels.begin(),
        other.pixels.end(), [](std::uint32_t a, std::uint32_t b) {
            for (int const shift : {0, 8, 16, 24}) {
                if (std::abs(int(a >> shift & 0xFF) - int(b >> shift & 0xFF)) > kRounding)
                    return false;
            }
            return true;
        });
}

// False where something has changed that nobody had painted anew.
inline bool ShowsEveryChange(platform::TestDesk& desk, HWND window)
{
    auto const shown = desk.GetScreenshot(window);
    InvalidateWithChildren(window);
    return LookAlike(desk.GetScreenshot(window), shown);
}
