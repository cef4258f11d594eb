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

} // namespace zylui::ui
