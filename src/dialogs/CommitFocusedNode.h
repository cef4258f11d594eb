#pragma once

#include "zylui/entry/UI_TextEdit.h"

namespace zylui::ui {

// Ends what people are changing, before a dialog closes. It stays open when the answer is false:
// the owner has refused what they typed and sent them back to it.
inline bool CommitFocusedNode(UI_Node::CommitChangeReason reason)
{
    auto const focused = zylcore::utility::HoldIfCounted(UI_Node::UI_GetKeyboardFocusLeafNode());
    if (!focused)
        return true;
    auto const text = zylcore::utility::HoldIfCounted(
        FindParentNodeOfType<controls::UI_TextEdit>(focused.get(), /*allowNull=*/true));
    focused->CommitChangeTransaction(reason);
    return !text || !text->GetFinishesOnEnter() || !text->UI_HasKeyboardFocus(false);
}

} // namespace zylui::ui
