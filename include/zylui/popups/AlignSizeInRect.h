#pragma once

#include "zylui/Export.h"
#include "zylui/Types.h"

namespace zylui::controls {

enum IconHorizontalAlignment : int {
    kIconAlignLeft = 0,
    kIconAlignCenter = 1,
    kIconAlignRight = 2,
};

enum IconVerticalAlignment : int {
    kIconAlignTop = 0,
    kIconAlignMiddle = 1,
    kIconAlignBottom = 2,
};

// Places a box of the size in the bounds, at whole distances from the margin.
ZYLUI_API RectT<float> AlignSizeInRect(RectT<float> const& bounds, PointT<float> const& size,
    float margin, IconHorizontalAlignment horizontal, IconVerticalAlignment vertical);

} // namespace zylui::controls
