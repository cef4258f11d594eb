#pragma once

#include "zylcore/objects/CheckedDynamicCast.h"
#include "zylui/ui/OS_Window.h"

namespace zylui::ui {

// The native window that a node lies in, or is. It is an error if there is none.
inline HWND GetNativeWindow(UI_Node const& node)
{
    UI_Node const* const recipient =
        node.UI_ReceivesEventsFromOS() ? &node : node.UI_GetParentEventRecipientNode();
    return zylcore::utility::CheckedDynamicCast<OS_Window>(recipient)->GetPlatformWindow();
}

// The top-level window of the tree that a node lies in, or null
inline HWND GetRootWindow(UI_Node& node)
{
    auto const* const root = dynamic_cast<OS_Window*>(node.UI_GetRootNode());
    return root ? root->GetPlatformWindow() : nullptr;
}

// What a message box for the node opens over. That of a node in no window must not be lost, either.
inline HWND FindMessageOwner(UI_Node* node)
{
    if (!node)
        return nullptr;
    HWND const window = GetRootWindow(*node);
    return window ? window : GetActiveWindow();
}

// What a dialog for the node opens over: the window around that, or the node if it is the outermost
// window itself. Anything else is an error.
inline HWND FindOwnerWindow(UI_Node* parent)
{
    if (!parent)
        return nullptr;
    auto const* const around = FindParentNodeOfType<OS_Window const>(parent, true);
    return (around ? around : zylcore::utility::CheckedDynamicCast<OS_Window>(parent))
        ->GetPlatformWindow();
}

} // namespace zylui::ui
