#pragma once

#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/SurfaceP.h"
#include "zylui/ui/UI_Node.h"

namespace zylui::controls {

// Has what a view keeps for its next paints drawn before the first, as large as it will be there.
template <class Draw>
void DrawAhead(ui::UI_Node const& view, RectT<float> const& bounds, Draw const& draw)
{
    drawbot::SupplierInterface const* const supplier = view.UI_GetDrawSupplier();
    if (!supplier || bounds.IsEmpty())
        return;
    drawbot::SurfaceP surface(supplier, 1, 1, false);
    drawbot::Drawbot drawbot(supplier, surface.GetMutableImpl());
    float const scale = view.GetViewScaleFactor();
    surface->Transform(MatrixT<float>(true).Scale(scale, scale, 0, 0));
    draw(&drawbot);
}

} // namespace zylui::controls
