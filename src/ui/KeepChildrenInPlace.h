#pragma once

#include "zylcore/objects/ScAtEnd.h"
#include "zylui/ui/UI_SubView.h"

namespace zylui::ui {

// To the end of the scope, a view may change its size without laying out its children:
//     auto const keepChildren = KeepChildrenInPlace(view);
inline auto KeepChildrenInPlace(UI_SubView* view)
{
    bool const before = view->UI_GetLayoutsChildren();
    view->UI_SetLayoutsChildren(false);
    return zylcore::utility::ScAtEnd(
        [view, before, keepAlive = zylcore::utility::HoldIfCounted(view)] {
            view->UI_SetLayoutsChildren(before);
        });
}

} // namespace zylui::ui
