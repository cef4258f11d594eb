#pragma once

#include "platform/testing/testdesk.h"

inline void InvalidateWithChildren(HWND window)
{
    InvalidateRect(window, nullptr, TRUE);
    for (HWND child = GetWindow(window, GW_CHILD); child; child = GetWindow(child, GW_HWNDNEXT))
        InvalidateWithChildren(child);
}

// False where something has changed that nobody had painted anew.
inline bool ShowsEveryChange(platform::TestDesk& desk, HWND window)
{
    auto const shown = desk.GetScreenshot(window).pixels;
    InvalidateWithChildren(window);
    return desk.GetScreenshot(window).pixels == shown;
}
