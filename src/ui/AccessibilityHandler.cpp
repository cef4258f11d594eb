#include "zylui/ui/AccessibilityHandler.h"

#include "TreeVersion.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/ui/AccessibilityProxy.h"
#include "zylui/ui/OS_Window.h"

#include <utility>

namespace zylui::accessibility {

using ui::OS_Window;
using ui::UI_Node;

namespace {

// When the object is no node, such as a row, its parent tells the window. A host's view may get
// events from the system as well, but only windows speak to it.
OS_Window* FindWindowAbove(AccessibleObject& object, UI_Node* node)
{
    AccessibleObject* parent = nullptr;
    if (!node && object.Acc_GetParent(&parent))
        node = dynamic_cast<UI_Node*>(parent);
    OS_Window* window = nullptr;
    while (node && !window) {
        node = node->UI_GetParentEventRecipientNode();
        window = dynamic_cast<OS_Window*>(node);
    }
    return window;
}

} // namespace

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

OSAccessibilityHandler::EventSource_ OSAccessibilityHandler::GetEventSource_() const
{
    // Asked first, since most objects are no windows and a cast that fails takes long.
    UI_Node* const node = GetUINode();
    if (node && node->UI_ReceivesEventsFromOS()) {
        if (auto const* const self = dynamic_cast<OS_Window const*>(node))
            return {self->GetPlatformWindow(), OBJID_CLIENT};
    }
    OS_Window const* const recipient = FindWindowAbove(*mObject, node);
    if (!recipient)
        return {};
    return {recipient->GetPlatformWindow(), static_cast<LONG>(mObject->Acc_GetUniqueID())};
}

void OSAccessibilityHandler::NotifyAccessibleEvent(AccEvent event)
{
    ++ui::treeVersion;
    if (event < kAccEventCreate || event > kAccEventContentScrolled)
        return;
    if (auto const [window, id] = GetEventSource_(); window)
        NotifyWinEvent(EVENT_OBJECT_CREATE + static_cast<DWORD>(event), window, id, CHILDID_SELF);
}

void OSAccessibilityHandler::ChangeAccessibilityProxy(AccessibilityProxy& proxy)
{
    Drop_(proxy);
    proxy.mOlder = std::exchange(mProxy, &proxy);
    mProxySource = GetEventSource_();
}

void OSAccessibilityHandler::AccessibilityProxyWasDeleted()
{
    if (!mProxy)
        return;
    mProxy->mHandler = nullptr;
    Drop_(*mProxy);
}

void OSAccessibilityHandler::Drop_(AccessibilityProxy& proxy)
{
    AccessibilityProxy** place = &mProxy;
    while (*place && *place != &proxy)
        place = &(*place)->mOlder;
    if (*place)
        *place = std::exchange(proxy.mOlder, nullptr);
}

OSAccessibilityHandler::~OSAccessibilityHandler()
{
    if (!mProxy)
        return;
    for (AccessibilityProxy* proxy = mProxy; proxy; proxy = proxy->mOlder)
        proxy->mHandler = nullptr;
    if (mProxySource.window)
        zylcore::config::ErrorManager::Get().Run([this] {
            NotifyWinEvent(
                EVENT_OBJECT_DESTROY, mProxySource.window, mProxySource.id, CHILDID_SELF);
        });
}

bool AccessibilityHandler::UI_IsAccessibilityEventRecipient() const
{
    return dynamic_cast<OS_Window*>(GetAccObject()) != nullptr;
}

OS_Window* AccessibilityHandler::UI_GetParentAccessibilityEventRecipient() const
{
    return FindWindowAbove(*GetAccObject(), GetUINode());
}

} // namespace zylui::accessibility
