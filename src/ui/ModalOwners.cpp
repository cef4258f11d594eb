#include "ModalOwners.h"

#include "zylcore/errors/ErrorManager.h"
#include "zylui/ui/OS_Window.h"

#include <algorithm>
#include <utility>

namespace zylui::ui {

using zylcore::config::ErrorManager;

namespace {

struct WindowEnabledState {
    HWND window;
    BOOL enabled; // before the first dialog came
    int dialogs; // that are open over it
};

// Dialogs that end with the process may still look into it.
std::vector<WindowEnabledState>& GetHeldWindows()
{
    static auto& windows = *new std::vector<WindowEnabledState>;
    return windows;
}

std::vector<WindowEnabledState>::iterator FindHeldWindow(HWND window)
{
    auto& held = GetHeldWindows();
    return std::find_if(held.begin(), held.end(),
        [=](WindowEnabledState const& candidate) { return candidate.window == window; });
}

void HoldWindow(HWND window)
{
    if (auto const held = FindHeldWindow(window); held != GetHeldWindows().end())
        ++held->dialogs;
    else
        GetHeldWindows().push_back({window, IsWindowEnabled(window), 1});
}

// Answers whether it may be used again.
bool LetWindowGo(HWND window)
{
    auto const held = FindHeldWindow(window);
    if (held == GetHeldWindows().end() || --held->dialogs > 0)
        return false;
    bool const wasEnabled = held->enabled;
    GetHeldWindows().erase(held);
    return wasEnabled;
}

} // namespace

std::vector<HWND> FindModalOwners(HWND owner, HWND dialog)
{
    HWND const desktop = GetDesktopWindow();
    if (!owner || owner == desktop)
        return {};
    std::vector<HWND> windows = {owner};
    for (HWND window = GetWindow(desktop, GW_CHILD); window;
         window = GetWindow(window, GW_HWNDNEXT)) {
        if (window != dialog && GetParent(window) == owner)
            windows.push_back(window);
    }
    for (HWND window = GetParent(owner); window && window != desktop; window = GetParent(window))
        windows.push_back(window);
    return windows;
}

void DisableParentWindowsForModalDialog(std::vector<HWND> const& windows, DisabledLook look)
{
    std::for_each(windows.begin(), windows.end(), HoldWindow);
    // Those who hear of it may end the dialog, which empties the list.
    for (std::size_t i = 0; i < windows.size(); ++i) {
        HWND const window = windows[i];
        OS_Window* const node = OS_Window::UI_GetWindow(window);
        auto const held = FindHeldWindow(window);
        bool const isFirst = held->enabled && held->dialogs == 1; // it gives the look for all
        if (node && look == DisabledLook::Dimmed && isFirst)
            node->UI_SetEnabled(false);
        else
            EnableWindow(window, FALSE);
    }
}

void RestoreParentWindowsAfterModalDialog(std::vector<HWND>& windows)
{
    auto left = std::exchange(windows, {});
    left.erase(
        std::remove_if(left.begin(), left.end(), [](HWND window) { return !LetWindowGo(window); }),
        left.end());
    for (HWND const window : left)
        ErrorManager::Get().Run([=] { LetPeopleUse(window); });
}

void LetPeopleUse(HWND window)
{
    if (OS_Window* const node = OS_Window::UI_GetWindow(window))
        node->UI_SetEnabled(true);
    EnableWindow(window, TRUE);
}

HWND FindUsableWindow(HWND window)
{
    while (window && !(IsWindowVisible(window) && IsWindowEnabled(window)))
        window = GetParent(window);
    return window;
}

HWND FindUsableWindow()
{
    HWND found = nullptr;
    OS_Window::UI_EnumerateAllWindows([&](OS_Window const* each) {
        HWND const window = each->GetPlatformWindow();
        bool const isPopup = GetWindowLongW(window, GWL_EXSTYLE) & WS_EX_NOACTIVATE;
        found = !isPopup && IsWindowVisible(window) && IsWindowEnabled(window) ? window : nullptr;
        return !found;
    });
    return found;
}

} // namespace zylui::ui
