#pragma once

#include "zylui/drawbot/FontP.h"
#include "zylui/drawbot/ShapeHelpers.h"
#include "zylui/ui/UI_Node.h"

namespace zylui::controls {

// For measure() of controls with a line of text in the middle: it lines up with those beside it.
template <class Control>
void SetBaselineGuide(
    orrivan::extents_t& extents, Control const& control, drawbot::SupplierInterface const* supplier)
{
    if (control.GetFontSize() == 0)
        return;
    drawbot::FontP const font(
        supplier, control.GetThemeFontName(0).c_str(), nullptr, control.GetFontSize());
    RectT<float> const frame(RectT<Long32>(0, 0, extents.width(), extents.height()));
    extents.vertical_slice().guide_set = {zylcore::geom::RoundToInt(GetFontBaseline(font, frame))};
}

} // namespace zylui::controls
