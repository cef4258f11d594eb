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

// Where people read what a node has to say, which is not lost because that is in no window
inline HWND FindMessageOwner(UI_Node* node)
{
    HWND const window = node ? GetRootWindow(*node) : nullptr;
    return window || !node ? window : GetActiveWindow();
}

// The window around the parent of a dialog. It is an error if there is none.
inline HWND FindOwnerWindow(UI_Node* parent)
{
    if (!parent)
        return nullptr;
    auto const* const around = FindParentNodeOfType<OS_Window const>(parent, true);
    return (around ? around : zylcore::utility::CheckedDynamicCast<OS_Window>(parent))
        ->GetPlatformWindow();
}

} // namespace zylui::ui
