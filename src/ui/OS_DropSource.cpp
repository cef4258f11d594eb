/*
 * Answers the system while a drag that began here is under way: whether it goes on, and who
 * chooses the cursor. Before each answer about going on, a matching mouse or key event is handed
 * to the input watcher, if one is set. QueryContinueDrag also keeps in mWasLetGo whether the left
 * button has come up.
 */
#include "zylui/ui/OS_DropSource.h"

#include "InputHooks.h"
#include "zylui/ui/DefaultCursorSupport.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/OS_Input.h"
#include "zylui/ui/OS_Window.h"

namespace zylui::datatransfer {
namespace {

bool IsOverThisProgram()
{
    POINT position{};
    GetCursorPos(&position);
    DWORD process = 0;
    // Without a window under the pointer, process stays 0, which is not this program's number.
    GetWindowThreadProcessId(WindowFromPoint(position), &process);
    return process == GetCurrentProcessId();
}

// The system's drag uses up what people do meanwhile, which nobody else sees.
void RecordPointer(ui::PointerEvent::Action action)
{
    if (!ui::inputHooks.watcher)
        return;
    PointT<Long32> place = ui::GetGlobalMousePosition();
    if (ui::OS_Window* const window = ui::OS_Window::GetWindowFromMouse(place))
        ui::inputHooks.watcher->RecordMouse(*window,
            ui::MouseEvent(action, ui::kLeftButton, 1,
                window->UI_GlobalToLocalF(PointT<float>(place)), Flags<unsigned char>(),
                ui::OS_Event(), {0, 0}, ui::PointerEvent::kSubTypeMouse));
}

void RecordEscape()
{
    ui::UI_Node* const focus = ui::UI_Node::UI_GetKeyboardFocusLeafNode();
    if (ui::inputHooks.watcher)
        ui::inputHooks.watcher->RecordKey(
            focus ? focus : ui::OS_Window::UI_GetWindow(GetActiveWindow()),
            ui::KeyboardEvent(ui::KeyboardEvent::kActionKeyDown, L'\0', VK_ESCAPE,
                Flags<unsigned char>(), /*repeat=*/false, ui::OS_Event()));
}

} // namespace

HRESULT OS_DropSource::QueryContinueDrag(BOOL escapePressed, DWORD keyState)
{
    // Escape comes first, so it cancels even if the button was released in the meantime. mWasLetGo
    // keeps its earlier value then.
    if (escapePressed) {
        RecordEscape();
        return DRAGDROP_S_CANCEL;
    }
    // MK_LBUTTON is set for as long as the button is down, so its absence means a drop.
    mWasLetGo = !(keyState & MK_LBUTTON);
    RecordPointer(mWasLetGo ? ui::PointerEvent::kActionUp : ui::PointerEvent::kActionMove);
    return mWasLetGo ? DRAGDROP_S_DROP : S_OK;
}

// The library's own windows choose the cursor themselves, unless the host wants the system's.
HRESULT OS_DropSource::GiveFeedback(DWORD)
{
    return GetDefaultCursorSupport() || !IsOverThisProgram() ? DRAGDROP_S_USEDEFAULTCURSORS : S_OK;
}

} // namespace zylui::datatransfer
