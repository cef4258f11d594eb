#pragma once

#include "zylui/ui/UI_SubView.h"

namespace zylui::controls {

// Holds rows in their order from top to bottom, and then what lies over them, if anything. Neither
// the mouse nor painting cost more for rows out of sight.
class StackedRowsView : public ui::UI_SubView {
public:
    StackedRowsView() { SetChildrenAreStacked(); }
};

} // namespace zylui::controls
