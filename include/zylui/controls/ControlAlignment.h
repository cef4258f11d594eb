#pragma once

#include "zylui/Export.h"
#include "zylui/controls/ControlTypes.h"
#include "zylui/drawbot/DrawbotTypes.h"

namespace zylui::controls {

// Places a box of the size in the bounds, by the same alignment on both axes.
ZYLUI_API RectT<float> AlignRectInBounds(
    ControlAlignment alignment, RectT<float> const& bounds, float width, float height);
ZYLUI_API RectT<double> AlignRectInBounds(
    ControlAlignment alignment, RectT<double> const& bounds, double width, double height);

// Also gives the point of the rect that the text is aligned to.
ZYLUI_API drawbot::TextAlignment UI_GetDrawbotTextAlignment(
    ControlAlignment alignment, RectT<float> const& rect, PointT<float>* anchor);

} // namespace zylui::controls
