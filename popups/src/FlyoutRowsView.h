#pragma once

#include "zylui/ui/UI_SubView.h"

namespace zylui::controls {

// Holds the rows of a menu from top to bottom and then what lies over them, if anything. Neither
// the mouse nor painting cost more for rows out of sight.
class FlyoutRowsView : public ui::UI_SubView {
public:
    FlyoutRowsView() { SetChildrenAreStacked(); }

    void UI_Draw(drawbot::Drawbot* drawbot) const override;

protected:
    void UI_GetOSControlClipRects(ClipRects*) const override { } // rows have no native controls
};

} // namespace zylui::controls
