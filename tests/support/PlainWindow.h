#pragma once

#include "zylui/platform/testing/testdesk.h"
#include "zylui/utility/ScDestroyWindow.h"

// A shown window on a desk of its own, for tests of code that only needs one to be there.
struct PlainWindow {
    PlainWindow()
    {
        WNDCLASSW type = {};
        type.lpfnWndProc = DefWindowProcW;
        type.lpszClassName = L"PlainWindow";
        RegisterClassW(&type); // once; later it fails
        window.Set(CreateWindowExW(0, type.lpszClassName, L"", WS_POPUP | WS_VISIBLE, 100, 200, 50,
            50, nullptr, nullptr, nullptr, nullptr));
    }
    operator HWND() const { return window.Get(); }

    platform::TestDesk desk;
    zylui::utility::ScDestroyWindow window;
};
