#include "zylui/ui/OS_TopLevelViewContainer.h"

#include "zylui/themes/Theme.h"

namespace zylui::ui {

bool OS_TopLevelViewContainer::UI_AreAllParentsVisible() const
{
    return UI_IsShown() && IsWindowVisible(GetPlatformWindow());
}

void OS_TopLevelViewContainer::UI_Draw(drawbot::Drawbot* drawbot) const
{
    UI_DispatchDrawFromRoot(GetThemeColor(kColorWindow), drawbot, UI_GetDoubleBuffered());
}

bool OS_TopLevelViewContainer::UI_DoKeyboardEvent(UI_Node* target, KeyboardEvent const& event)
{
    return UI_DoAdvanceKeyboardFocus(target, event);
}

} // namespace zylui::ui
