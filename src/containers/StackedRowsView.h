#pragma once

#include "zylui/ui/UI_SubView.h"

#include <optional>

namespace zylui::controls {

// Holds rows in their order from top to bottom, and then what lies over them, if anything. Neither
// the mouse nor painting nor scrolling cost more for rows out of sight.
class StackedRowsView : public ui::UI_SubView {
public:
    StackedRowsView() { SetChildrenAreStacked_(); }

    void SetStacked(bool isStacked); // false while a host has them in another order

private:
    void UI_TellChildren(NodeChange change) override;

    bool mIsStacked = true;
    std::optional<RectT<float>> mInSight; // when the rows were last told where they are
};

} // namespace zylui::controls
