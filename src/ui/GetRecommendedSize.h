#pragma once

#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/SurfaceP.h"
#include "zylui/ui/UI_Node.h"

namespace zylui::ui {

// For those who place a node while nothing is painted
inline PointT<float> GetRecommendedSize(
    UI_Node const& node, drawbot::SupplierInterface const* supplier)
{
    drawbot::SurfaceP surface(supplier, 1, 1, false);
    drawbot::Drawbot drawbot(supplier, surface.GetMutableImpl());
    return node.UI_GetRecommendedSize(&drawbot);
}

} // namespace zylui::ui
