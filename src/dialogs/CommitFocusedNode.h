#pragma once

#include "zylui/ui/UI_Node.h"

namespace zylui::ui {

// Ends what people are changing, before a dialog closes.
inline void CommitFocusedNode(UI_Node::CommitChangeReason reason)
{
    if (auto const focused =
            zylcore::utility::HoldIfCounted(UI_Node::UI_GetKeyboardFocusLeafNode()))
        focused->CommitChangeTransaction(reason);
}

} // namespace zylui::ui
