#include "FocusKeeper.h"
#include "InputHooks.h"
#include "ModalOwners.h"
#include "OpenerWatch.h"
#include "RootWindows.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/ui/UI_NodeManager.h"

#include <algorithm>

namespace zylui::ui {

using zylcore::config::ErrorManager;

// Modal windows

void UI_NodeManager::PushModalWindow(OS_Window* window)
{
    // Those who hear of the end of a menu may close them.
    HWND const before = FocusKeeper::Get().GetWindow();
    WeakNode<UI_Node> const leafBefore = FocusKeeper::Get().GetPlace().leaf;
    EndMenu();
    popupNews.modalBegins.Tell();
    auto& windows = FocusKeeper::Get().GetModalWindows();
    if (windows.empty() || windows.back().window != window)
        windows.push_back({window, before, leafBefore});
}

void UI_NodeManager::PopModalWindow(OS_Window* window)
{
    FocusKeeper::Get().LeadBackFrom(window, /*wasHidden=*/window && !window->UI_IsShown());
}

bool UI_NodeManager::HasModalWindow() const
{
    return !FocusKeeper::Get().GetModalWindows().empty();
}

// Hosts take our own windows for files and colours for those of the system.
OS_Window* UI_NodeManager::GetModalWindow() const
{
    OS_Window* const window = FocusKeeper::Get().GetModalWindow();
    auto const& unseen = inputHooks.systemWindows;
    return std::count(unseen.begin(), unseen.end(), window) == 0 ? window : nullptr;
}

// Holds the window, so that PopModalWindow() can give back the focus when it was closed.
UI_NodeManager::SetModalWindow::SetModalWindow(UI_NodeManager* manager, OS_Window* window)
    : Scope_(manager, [=, keepAlive = zylcore::utility::HoldIfCounted(window)] {
        manager->PopModalWindow(window);
    })
{
    manager->PushModalWindow(window);
}

// Activation by the mouse

HWND UI_NodeManager::GetSuspendOSMouseActivatePlatformWindow() const
{
    return mSuspendedMouseActivates.empty() ? nullptr : mSuspendedMouseActivates.back();
}

UI_NodeManager::SuspendOSMouseActivates::SuspendOSMouseActivates(
    UI_NodeManager* manager, HWND window)
    : Scope_(manager, [=] { manager->mSuspendedMouseActivates.pop_back(); })
{
    manager->mSuspendedMouseActivates.push_back(window);
}

// The scale of the interface

void UI_NodeManager::SetScaleMatrix(ScaleMatrixT<float> const& matrix)
{
    mScaleMatrix = matrix;
    platform::SetInterfaceScale(matrix.GetScaleY());
    for (HWND const window : FindRootWindows()) {
        if (OS_Window* const node = OS_Window::UI_GetWindow(window)) // still
            node->UI_DispatchNodeChange(UI_Node::kNodeChangeTransform);
    }
}

// Resizing by the user

void UI_NodeManager::BeginUserResizing(UI_Node* node, bool fromWindow)
{
    ++mUserResizing;
    mUserResizeFunctions.Tell(true, node, fromWindow);
}

void UI_NodeManager::EndUserResizing(UI_Node* node, bool fromWindow)
{
    if (mUserResizing == 0 || --mUserResizing > 0)
        return;
    InvalidateResizedNodes();
    mUserResizeFunctions.Tell(false, node, fromWindow);
}

bool UI_NodeManager::InvalidateNodeAfterUserResize(UI_Node const* node)
{
    auto const held = zylcore::utility::HoldIfCounted(const_cast<UI_Node*>(node));
    if (!IsUserResizing() || !held)
        return false;
    mInvalidateAfterResize.insert(held);
    return true;
}

void UI_NodeManager::InvalidateResizedNodes()
{
    for (auto const& node : std::exchange(mInvalidateAfterResize, {}))
        node->UI_InvalidateAll();
}

void UI_NodeManager::InstallUserResizeFunction(UserResizeFunction function)
{
    mUserResizeFunctions.Add(function);
}

// The node lives on for those who hear of the end.
UI_NodeManager::NotifyUserResizing::NotifyUserResizing(UI_NodeManager* manager, UI_Node* node)
    : Scope_(manager, [=, keepAlive = zylcore::utility::HoldIfCounted(node)] {
        manager->EndUserResizing(node, false);
    })
{
    ErrorManager::Get().Run([&] { manager->BeginUserResizing(node, false); });
}

} // namespace zylui::ui
