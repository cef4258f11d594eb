#include "dialogs/NativeModal.h"

#include "zylui/ui/OS_Window.h"

namespace zylui::dialogs {
namespace {

HWND FindNativeOwner(ui::UI_Node* node, HWND otherwise)
{
    auto const* const window =
        node ? dynamic_cast<ui::OS_Window const*>(node->UI_GetRootNode()) : nullptr;
    HWND const around = window ? window->GetPlatformWindow(false) : nullptr;
    HWND const owner = around ? around : otherwise;
    return owner == GetDesktopWindow() ? nullptr : owner;
}

} // namespace

HWND DisableParentWindowsForModalDialog(
    ui::UI_Node* node, std::vector<WindowEnabledState>& list, HWND otherwise)
{
    HWND const owner = FindNativeOwner(node, otherwise);
    if (!owner)
        return nullptr;
    list.push_back({owner, IsWindowEnabled(owner)});
    for (HWND window = GetWindow(GetDesktopWindow(), GW_CHILD); window;
         window = GetWindow(window, GW_HWNDNEXT)) {
        if (GetParent(window) == owner)
            list.push_back({window, IsWindowEnabled(window)});
    }
    for (WindowEnabledState const& state : list)
        EnableWindow(state.window, FALSE);
    return owner;
}

void RestoreParentWindowsAfterModalDialog(std::vector<WindowEnabledState>& list)
{
    for (WindowEnabledState const& state : list) {
        if (IsWindow(state.window))
            EnableWindow(state.window, state.enabled);
    }
}

ScNativeModal::ScNativeModal(ui::UI_Node* parent, HWND otherwise)
    : mKeepAlive(zylcore::utility::HoldIfCounted(parent))
    , mNoModalWindow(ui::UI_NodeManager::Get(), nullptr)
    , mActiveWindow(GetActiveWindow())
    , mOwner(DisableParentWindowsForModalDialog(parent, mDisabledWindows, otherwise))
{
}

ScNativeModal::~ScNativeModal()
{
    RestoreParentWindowsAfterModalDialog(mDisabledWindows);
    SetActiveWindow(IsWindow(mActiveWindow) ? mActiveWindow : nullptr);
}

} // namespace zylui::dialogs
