#include "ModalOwners.h"

#include "GetNativeWindow.h"
#include "zylcore/errors/ErrorManager.h"

#include <algorithm>

namespace zylui::ui {

namespace {

struct RestingWindow {
    HWND window;
    void const* opener; // of the dialog that it rests for
    HWND dialog; // or null for one of the system
    bool wasEnabled; // when that came
};

// Never destroyed: dialogs that end with the process still look into it.
std::vector<RestingWindow>& GetRestingWindows()
{
    static auto& windows = *new std::vector<RestingWindow>;
    return windows;
}

// Null stands for any window or opener.
RestingWindow* FindResting(HWND window, void const* opener)
{
    for (RestingWindow& each : GetRestingWindows()) {
        if ((!window || each.window == window) && (!opener || each.opener == opener))
            return &each;
    }
    return nullptr;
}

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

} // namespace

void DisableModalOwners(void const* opener, HWND owner, HWND dialog, DisabledLook look)
{
    auto const windows = FindModalOwners(owner, dialog);
    for (HWND const window : windows)
        GetRestingWindows().push_back({window, opener, dialog, IsWindowEnabled(window) != FALSE});
    // All of them at once, since whoever loses the focus or the mouse may show a message.
    for (HWND const window : windows)
        SetWindowLongW(
            window, GWL_STYLE, GetWindowLongW(window, GWL_STYLE) | static_cast<LONG>(WS_DISABLED));
    for (HWND const window : windows) {
        auto const* const resting = FindResting(window, opener);
        if (!resting)
            continue; // those who heard of the others ended the dialog
        OS_Window* const node = OS_Window::UI_GetWindow(window);
        // One that its host has disabled rests, too: the host may enable it meanwhile.
        bool const rests = node && (resting->wasEnabled || node->UI_IsDisabled());
        if (rests && look == DisabledLook::Dimmed)
            node->UI_SetSuspended(true);
        else
            EnableWindow(window, FALSE);
    }
}

void RestoreModalOwners(void const* opener)
{
    auto& resting = GetRestingWindows();
    while (auto const* const found = FindResting(nullptr, opener)) {
        RestingWindow const rested = *found;
        resting.erase(resting.begin() + (found - resting.data()));
        if (auto* const other = FindResting(rested.window, nullptr)) {
            other->wasEnabled |= rested.wasEnabled;
            continue;
        }
        OS_Window* const node = OS_Window::UI_GetWindow(rested.window);
        if (node && node->UI_GetSuspended())
            zylcore::config::ErrorManager::Get().Run([=] { node->UI_SetSuspended(false); });
        else if (rested.wasEnabled)
            EnableWindow(rested.window, !node || node->UI_IsEnabled());
    }
}

void LetPeopleUse(HWND window)
{
    auto& resting = GetRestingWindows();
    resting.erase(std::remove_if(resting.begin(), resting.end(),
                      [=](RestingWindow const& each) { return each.window == window; }),
        resting.end());
    if (OS_Window* const node = OS_Window::UI_GetWindow(window)) {
        node->UI_SetSuspended(false);
        node->UI_SetEnabled(true);
    }
    EnableWindow(window, TRUE);
}

bool IsBehindMessage(UI_Node const& node)
{
    HWND const window = GetRootWindow(node);
    return window && !IsWindowEnabled(window);
}

HWND FindUsableWindow(HWND window)
{
    auto const isUsable = [](HWND each) {
        return IsWindowVisible(each) && IsWindowEnabled(each) && !IsIconic(each);
    };
    auto const& resting = GetRestingWindows();
    auto next = resting.begin(); // a dialog rests for those alone that opened later
    while (window && !isUsable(window)) {
        auto const found = std::find_if(next, resting.end(), [=](RestingWindow const& each) {
            return each.window == window && IsWindowVisible(each.dialog);
        });
        if (found != resting.end())
            next = found + 1;
        window = found != resting.end() ? found->dialog : GetParent(window);
    }
    return window;
}

} // namespace zylui::ui
