#pragma once

#include "zylcore/objects/CheckedDynamicCast.h"
#include "zylui/ui/OS_Dialog.h"

namespace zylui::ui {

// The native window that a node lies in, or is. It is an error if there is none.
inline HWND GetNativeWindow(UI_Node const& node)
{
    UI_Node const* const recipient =
        node.UI_ReceivesEventsFromOS() ? &node : node.UI_GetParentEventRecipientNode();
    return zylcore::utility::CheckedDynamicCast<OS_Window>(recipient)->GetPlatformWindow();
}

// The top-level window of the tree that a node lies in, or null
inline HWND GetRootWindow(UI_Node const& node)
{
    UI_Node const* root = &node;
    while (UI_Node const* const parent = root->UI_GetParentNode())
        root = parent;
    auto const* const window = dynamic_cast<OS_Window const*>(root);
    return window ? window->GetPlatformWindow() : nullptr;
}

// What lies in a node that is just being disabled hears of that later. But one that only answers so
// for itself leaves in use what lies in it.
inline bool IsInDisabled(UI_Node const& node)
{
    auto const isDisabled = [](UI_Node const& around) {
        return around.UI_GetSelfDisabled() || around.UI_GetParentDisabled()
            || around.UI_GetSuspended();
    };
    UI_Node const* around = node.UI_GetParentNode();
    while (around && !isDisabled(*around))
        around = around->UI_GetParentNode();
    return node.UI_IsDisabled() || around;
}

// For people: neither disabled, hidden nor taken out
inline bool IsOfUse(UI_Node const& node)
{
    return !IsInDisabled(node) && node.UI_AreAllParentsVisible() && GetRootWindow(node);
}

// The native window that is around all others
inline HWND GetOutermostWindow(HWND window)
{
    while (GetWindowLongW(window, GWL_STYLE) & static_cast<LONG>(WS_CHILD))
        window = GetParent(window);
    return window;
}

// In front of which a window stays, and with which it is destroyed; null for none
inline void SetSystemOwner(HWND window, HWND owner)
{
    SetWindowLongPtrW(window, GWLP_HWNDPARENT, reinterpret_cast<LONG_PTR>(owner));
}

// What a message box opens over. That for a node in no window must not be lost, either.
inline DialogParent FindMessageOwner(DialogParent const& parent)
{
    return !parent.node || GetRootWindow(*parent.node) ? parent : GetActiveWindow();
}

} // namespace zylui::ui
