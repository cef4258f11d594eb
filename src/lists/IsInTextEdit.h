#pragma once

#include "zylui/entry/UI_TextEdit.h"

namespace zylui::controls {

// Text fields in an item or a row keep their clicks and keys.
inline bool IsInTextEdit(ui::UI_Node* node)
{
    return node && ui::FindParentNodeOfType<UI_TextEdit>(node, /*allowNull=*/true);
}

} // namespace zylui::controls
