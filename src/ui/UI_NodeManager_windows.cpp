#include "FocusKeeper.h"
#include "ModalOwners.h"
#include "OpenerWatch.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/ui/UI_NodeManager.h"

namespace zylui::ui {

using zylcore::config::ErrorManager;

// Modal windows

void UI_NodeManager::PushModalWindow(OS_Window* window)
{
    EndMenu();
    popupNews.modalBegins.Tell();
    auto& windows = mFocus->GetModalWindows();
    if (!windows.empty() && windows.back().window == window)
        return;
    HWND const active = mFocus->GetWindow();
    windows.push_back({window, active,
        GetActiveWindow() ? mFocus->Get() : mFocus->Find(OS_Window::UI_GetWindow(active))});
}

void UI_NodeManager::PopModalWindow(OS_Window* window)
{
    auto& windows = mFocus->GetModalWindows();
    auto const last = std::find_if(windows.rbegin(), windows.rend(),
        [&](auto const& modal) { return modal.window == window; });
    if (last == windows.rend())
        return;
    FocusKeeper::ModalWindow const ended = *last;
    auto const keepAlive = zylcore::utility::HoldIfCounted(ended.before.leaf);
    auto const above = windows.erase(std::prev(last.base()));
    HWND const dialog = window ? window->GetPlatformWindow() : nullptr;
    if (above != windows.end() && above->windowBefore == dialog) {
        // A dialog that it opened goes on, and leads people back in its place.
        above->windowBefore = ended.windowBefore;
        above->before = ended.before;
    }

    // People may have gone on in a window that the dialog did not disable.
    if (dialog && window->UI_IsShown() && mFocus->GetWindow() != dialog)
        return;
    HWND next = FindUsableWindow(ended.windowBefore);
    bool const isInSystemDialog = HasModalWindow() && !GetModalWindow(); // which leads them on
    if (!next && ended.windowBefore && !isInSystemDialog)
        next = mFocus->FindLastUsed(/*except=*/dialog);
    mFocus->Activate(next);
    if (next != ended.windowBefore || !GetActiveWindow())
        return; // which has its own focus when people come there
    if (ended.before.leaf)
        mFocus->ReturnTo(ended.before);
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
