#include "FocusKeeper.h"
#include "GetNativeWindow.h"
#include "OpenerWatch.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/ui/UI_NodeManager.h"

namespace zylui::ui {

using zylcore::config::ErrorManager;
using zylcore::utility::ScIncDec;

// Modal windows

void UI_NodeManager::PushModalWindow(OS_Window* window)
{
    EndMenu();
    popupNews.modalBegins.Tell();
    auto& windows = mFocus->GetModalWindows();
    if (windows.empty() || windows.back().window != window)
        windows.push_back({window, mFocus->Get()});
}

void UI_NodeManager::PopModalWindow(OS_Window* window)
{
    auto& windows = mFocus->GetModalWindows();
    auto const last = std::find_if(windows.rbegin(), windows.rend(),
        [&](auto const& modal) { return modal.window == window; });
    if (last == windows.rend())
        return;
    FocusKeeper::Place const before = last->before;
    auto const keepAlive = zylcore::utility::HoldIfCounted(before.leaf);
    auto const above = windows.erase(std::prev(last.base()));
    if (above != windows.end()) {
        // A dialog that it opened goes on, and gives the focus back in its place.
        if (!above->before.leaf || above->before.leaf->UI_GetRootNode() == window)
            above->before = before;
        return;
    }

    // People may have gone on in another window, or in another program: then the window that they
    // return to has its own focus.
    OS_Window* const next = GetModalWindow();
    HWND const active = GetActiveWindow();
    auto const isActive = [&](OS_Window const* node) {
        return node && node->GetPlatformWindow() == active;
    };
    bool const isBack = before.leaf && GetRootWindow(*before.leaf) == active;
    if (!mApplicationFrontmost || (active && !isActive(window) && !isActive(next) && !isBack))
        return;

    ScIncDec<int> const updating(&mUpdatingFocus);
    if (next && !isBack)
        next->UI_Activate();
    if (before.leaf)
        mFocus->ReturnTo(before);
    else
        DropKeyboardFocus();
}

bool UI_NodeManager::HasModalWindow() const
{
    return !mFocus->GetModalWindows().empty();
}

OS_Window* UI_NodeManager::GetModalWindow() const
{
    return HasModalWindow() ? mFocus->GetModalWindows().back().window : nullptr;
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
