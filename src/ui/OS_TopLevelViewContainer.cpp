#include "zylui/ui/OS_TopLevelViewContainer.h"

namespace zylui::ui {

bool OS_TopLevelViewContainer::UI_AreAllParentsVisible() const
{
    return UI_IsShown() && IsWindowVisible(GetPlatformWindow());
}

bool OS_TopLevelViewContainer::UI_DoKeyboardEvent(UI_Node* target, KeyboardEvent const& event)
{
    return UI_DoAdvanceKeyboardFocus(target, event);
}

} // namespace zylui::ui
