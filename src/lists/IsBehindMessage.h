#pragma once

#include "zylui/ui/UI_Node.h"

namespace zylui::controls {

// Half of the rows may be there then. A window that is being disabled ends what people hold in it
// before its views hear of that.
inline bool IsBehindMessage(ui::UI_Node const& list)
{
    ui::UI_Node const* node = &list;
    while (!node->UI_IsDisabled() && node->UI_GetParentNode())
        node = node->UI_GetParentNode();
    return node->UI_IsDisabled();
}

} // namespace zylui::controls
