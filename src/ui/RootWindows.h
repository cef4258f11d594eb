#pragma once

#include "zylui/ui/OS_Window.h"

#include <vector>

namespace zylui::ui {

inline void AddRootWindows(HWND window, std::vector<HWND>& found)
{
    if (OS_Window::UI_GetWindow(window)) {
        found.push_back(window);
        return;
    }
    for (HWND inner = GetWindow(window, GW_CHILD); inner; inner = GetWindow(inner, GW_HWNDNEXT))
        AddRootWindows(inner, found);
}

// The outermost ones with a node: of the desktop, or in a window of the host's own, as the panel of
// a plug-in is.
inline std::vector<HWND> FindRootWindows()
{
    std::vector<HWND> found;
    auto const add = [](HWND window, LPARAM list) -> BOOL {
        AddRootWindows(window, *reinterpret_cast<std::vector<HWND>*>(list));
        return TRUE;
    };
    EnumThreadWindows(GetCurrentThreadId(), add, reinterpret_cast<LPARAM>(&found));
    return found;
}

} // namespace zylui::ui
