#include "GetNativeWindow.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/ui/KeyboardFocus.h"
#include "zylui/ui/OS_Window.h"
#include "zylui/ui/UI_NodeManager.h"

namespace zylui::ui {

using zylcore::config::ErrorManager;
using zylcore::utility::ScIncDec;

// Modal windows

void UI_NodeManager::PushModalWindow(OS_Window* window)
{
    if (mModalWindows.empty() || mModalWindows.back().window != window)
        mModalWindows.push_back({window, mFocusLeaf});
}

void UI_NodeManager::PopModalWindow(OS_Window* window)
{
    auto const last = std::find_if(mModalWindows.rbegin(), mModalWindows.rend(),
        [&](ModalWindow const& modal) { return modal.window == window; });
    if (last == mModalWindows.rend())
        return;
    UI_Node* const focus = last->focus;
    auto const keepAlive = zylcore::utility::HoldIfCounted(focus);
    auto const above = mModalWindows.erase(std::prev(last.base()));
    if (above != mModalWindows.end()) {
        // A dialog that it opened goes on, and gives the focus back in its place.
        if (!above->focus || above->focus->UI_GetRootNode() == window)
            above->focus = focus;
        return;
    }

    // People may have gone on in another window, or in another program: then the window that they
    // return to has its own focus.
    OS_Window* const next = GetModalWindow();
    HWND const active = GetActiveWindow();
    auto const isActive = [&](OS_Window const* node) {
        return node && node->GetPlatformWindow() == active;
    };
    bool const isBack = focus && GetRootWindow(*focus) == active;
    if (!mApplicationFrontmost || (active && !isActive(window) && !isActive(next) && !isBack))
        return;

    ScIncDec<int> const updating(&mUpdatingFocus);
    if (next && !isBack)
        next->UI_Activate();
    if (focus)
        UI_RestoreFocus(*focus);
    else
        DropKeyboardFocus();
}

OS_Window* UI_NodeManager::GetModalWindow() const
{
    return mModalWindows.empty() ? nullptr : mModalWindows.back().window;
}

void UI_NodeManager::ForgetDyingWindow(OS_Window const* window)
{
    auto const isWindow = [&](ModalWindow const& modal) { return modal.window == window; };
    mModalWindows.erase(
        std::remove_if(mModalWindows.begin(), mModalWindows.end(), isWindow), mModalWindows.end());
}

UI_NodeManager::SetModalWindow::SetModalWindow(UI_NodeManager* manager, OS_Window* window)
    : mManager(manager)
    , mWindow(window)
    , mKeepAlive(zylcore::utility::HoldIfCounted(window))
{
    manager->PushModalWindow(window);
}

UI_NodeManager::SetModalWindow::~SetModalWindow()
{
    ErrorManager::Get().Run([this] { mManager->PopModalWindow(mWindow); });
}

// Activation by the mouse

HWND UI_NodeManager::GetSuspendOSMouseActivatePlatformWindow() const
{
    return mSuspendedMouseActivates.empty() ? nullptr : mSuspendedMouseActivates.back();
}

UI_NodeManager::SuspendOSMouseActivates::SuspendOSMouseActivates(
    UI_NodeManager* manager, HWND window)
    : mManager(manager)
{
    manager->mSuspendedMouseActivates.push_back(window);
}

UI_NodeManager::SuspendOSMouseActivates::~SuspendOSMouseActivates()
{
    if (!mManager->mSuspendedMouseActivates.empty())
        mManager->mSuspendedMouseActivates.pop_back();
}

// The scale of the interface

void UI_NodeManager::SetScaleMatrix(ScaleMatrixT<float> const& matrix)
{
    mScaleMatrix = matrix;
    platform::SetInterfaceScale(matrix.GetScaleY());
    OS_Window::UI_EnumerateAllWindows([](OS_Window* window) {
        window->UI_DispatchNodeChange(UI_Node::kNodeChangeTransform);
        return true;
    });
}

// Resizing by the user

void UI_NodeManager::BeginUserResizing(UI_Node* node, bool fromWindow)
{
    ++mUserResizing;
    NotifyUserResize(true, node, fromWindow);
}

void UI_NodeManager::EndUserResizing(UI_Node* node, bool fromWindow)
{
    if (mUserResizing == 0 || --mUserResizing > 0)
        return;
    InvalidateResizedNodes();
    NotifyUserResize(false, node, fromWindow);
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

void UI_NodeManager::NotifyUserResize(bool starting, UI_Node* node, bool fromWindow) const
{
    mUserResizeFunctions.Tell(starting, node, fromWindow);
}

UI_NodeManager::NotifyUserResizing::NotifyUserResizing(UI_NodeManager* manager, UI_Node* node)
    : mManager(manager)
    , mNode(node)
    , mKeepAlive(zylcore::utility::HoldIfCounted(node))
{
    ErrorManager::Get().Run([&] { manager->BeginUserResizing(node, false); });
}

UI_NodeManager::NotifyUserResizing::~NotifyUserResizing()
{
    ErrorManager::Get().Run([this] { mManager->EndUserResizing(mNode, false); });
}

} // namespace zylui::ui
