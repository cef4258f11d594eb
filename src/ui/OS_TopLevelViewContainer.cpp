/*
 * View container whose visibility also depends on the native windows around it, and which lets
 * keys advance the focus even inside another OS window.
 */
#include "zylui/ui/OS_TopLevelViewContainer.h"

#include "NativeInView.h"

namespace zylui::ui {

bool OS_TopLevelViewContainer::UI_AreAllParentsVisible() const
{
    // It may be docked in a page.
    return UI_IsShown() && IsWindowVisible(GetPlatformWindow())
        && (!FindViewAround(*this) || OS_ViewContainer::UI_AreAllParentsVisible());
}

bool OS_TopLevelViewContainer::UI_DoKeyboardEvent(UI_Node* target, KeyboardEvent const& event)
{
    return UI_DoAdvanceKeyboardFocus(target, event);
}

} // namespace zylui::ui
