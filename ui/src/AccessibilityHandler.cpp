/*
 * Connects accessible objects with Windows' accessibility events. An event goes out through the
 * native window of the nearest OS_Window, which is looked up along the parents of the object's
 * node.
 */
#include "zylui/ui/AccessibilityHandler.h"

#include "zylui/ui/OS_Window.h"

namespace zylui::accessibility {

using ui::OS_Window;
using ui::UI_Node;

UI_Node* OSAccessibilityHandler::GetUINode() const
{
    return dynamic_cast<UI_Node*>(mObject);
}

AccessibilityHandler* OSAccessibilityHandler::GetParentAccessibilityHandler() const
{
    OS_Window const* const window =
        mObject->Acc_GetAccessibilityHandler().UI_GetParentAccessibilityEventRecipient();
    return window ? &window->Acc_GetAccessibilityHandler() : nullptr;
}

void OSAccessibilityHandler::NotifyAccessibleEvent(AccEvent event)
{
    // The value is added to EVENT_OBJECT_CREATE below, so AccEvent must keep the order of the
    // system's constants.
    if (event < kAccEventCreate || event > kAccEventContentScrolled)
        return;
    auto const* const self = dynamic_cast<OS_Window*>(mObject);
    OS_Window const* const recipient = self
        ? self
        : mObject->Acc_GetAccessibilityHandler().UI_GetParentAccessibilityEventRecipient();
    // An object that lies in no window has nowhere to send from; the event is dropped.
    if (!recipient)
        return;
    // A window speaks for its client area, other objects use their unique ID within the
    // recipient's window.
    LONG const id = self ? OBJID_CLIENT : static_cast<LONG>(mObject->Acc_GetUniqueID());
    NotifyWinEvent(EVENT_OBJECT_CREATE + static_cast<DWORD>(event), recipient->GetPlatformWindow(),
        id, CHILDID_SELF);
}

bool AccessibilityHandler::UI_IsAccessibilityEventRecipient() const
{
    return dynamic_cast<OS_Window*>(GetAccObject()) != nullptr;
}

OS_Window* AccessibilityHandler::UI_GetParentAccessibilityEventRecipient() const
{
    UI_Node* node = GetUINode();
    AccessibleObject* parent = nullptr;
    // An object that is no node gets one step up: its parent must be one, or there is no
    // recipient.
    if (!node && GetAccObject()->Acc_GetParent(&parent))
        node = dynamic_cast<UI_Node*>(parent);
    return node ? ui::FindParentNodeOfType<OS_Window>(node, true) : nullptr;
}

} // namespace zylui::accessibility
