#include "zylui/ui/OS_PopupWindow.h"

#include "DropShadow.h"
#include "FocusKeeper.h"
#include "GetNativeWindow.h"
#include "zylcore/system/System.h"

namespace zylui::ui {

namespace {

// The system destroys a window with its owner. A hidden popup may open again for another one, and
// dialogs that opened over it go on.
void LeaveOwner(HWND popup, HWND owner)
{
    OS_Window::UI_EnumerateAllWindows([=](OS_Window const* each) {
        if (GetParent(each->GetPlatformWindow()) == popup)
            SetSystemOwner(each->GetPlatformWindow(), owner);
        return true;
    });
    SetSystemOwner(popup, nullptr);
}

} // namespace

OS_PopupWindow::OS_PopupWindow(drawbot::SupplierInterface const* drawSupplier)
    : mDrawSupplier(drawSupplier)
{
    OS_PopupWindow::Init();
}

void OS_PopupWindow::Init()
{
    UI_SetNodeID("OS_PopupWindow");
    UI_CreatePopupWindow({0, 0, 0, 0});
}

void OS_PopupWindow::UI_CreatePopupWindow(RectT<float> const& rect)
{
    // Newer systems put it on top each time that it is shown.
    DWORD const exStyle = zylcore::utility::IsRunningWindows8OrAbove()
        ? WS_EX_NOACTIVATE
        : WS_EX_NOACTIVATE | WS_EX_TOPMOST;
    UI_CreateWindow(/*title=*/L"", nullptr,
        RectToWholePixels(rect, zylcore::geom::PixelRounding::kOutward), WS_POPUP | WS_CLIPCHILDREN,
        exStyle);
    AddDropShadow(GetPlatformWindow());
}

void OS_PopupWindow::UI_Show(bool show)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    if (show && GetOwner()) // which is the active window again when the popup hides
        SetSystemOwner(GetPlatformWindow(), GetOwner()->GetPlatformWindow());
    if (show && zylcore::utility::IsRunningWindows8OrAbove()) {
        // To the front of the topmost ones, which a window that is topmost already does not move.
        for (HWND const place : {HWND_NOTOPMOST, HWND_TOPMOST})
            SetWindowPos(
                GetPlatformWindow(), place, 0, 0, 0, 0, SWP_NOSIZE | SWP_NOMOVE | SWP_NOACTIVATE);
    }
    bool const leadsBack = !show && GetPlatformWindow() && GetActiveWindow() == GetPlatformWindow();
    OS_Window::UI_Show(show);
    HWND const owner = !show && GetOwner() ? GetOwner()->GetPlatformWindow() : nullptr;
    if (owner && GetPlatformWindow())
        LeaveOwner(GetPlatformWindow(), owner);
    if (leadsBack)
        FocusKeeper::Get().LeadIntoPanel(owner);
}

} // namespace zylui::ui
