#pragma once

#include "containers/StackedRowsView.h"

namespace zylui::controls {

class FlyoutRowsView : public StackedRowsView {
protected:
    void UI_GetOSControlClipRects(ClipRects*) const override { } // rows have no native controls
};

} // namespace zylui::controls
