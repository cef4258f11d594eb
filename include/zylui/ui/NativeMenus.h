#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"

namespace zylui::utility {
class OS_Menu;
}

namespace zylui::ui {

class UI_Node;

// Run a menu of the system and answer the chosen command, 0 for none. Rects and points are in the
// node's coordinates. A popup menu opens below the rect, or beside it, and never covers it.
ZYLUI_API ULong32 UI_DoPopupMenu(
    utility::OS_Menu& menu, UI_Node const& node, RectT<float> const& rect, bool beside);
ZYLUI_API ULong32 UI_DoContextMenu(
    utility::OS_Menu& menu, UI_Node const& node, PointT<float> const& point);

// The same for callers that see to the cursor themselves. A popup menu for a rect that is on no
// screen answers 0xFFFFFFFF.
ZYLUI_API ULong32 UI_DoOSPopupMenu(
    utility::OS_Menu const& menu, UI_Node const& node, RectT<float> const& rect, bool beside);
ZYLUI_API ULong32 UI_DoOSContextMenu(
    utility::OS_Menu const& menu, UI_Node const& node, PointT<float> const& point);

} // namespace zylui::ui
