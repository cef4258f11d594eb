#pragma once

#include "zylui/ui/UI_Node.h"

namespace zylui::ui {

// For layouts, which remember where they have put a node: one that its owner has put elsewhere
// since stays there.
inline void PlaceUnlessMoved(UI_Node& node, RectT<float>& place, RectT<float> const& frame)
{
    if (node.UI_GetLocalRectF(/*inParent=*/true) != place)
        return;
    node.UI_SetLocalRectF(frame);
    place = node.UI_GetLocalRectF(/*inParent=*/true); // some have a size of their own
}

} // namespace zylui::ui
