#pragma once

#include "zylui/containers/TabItemAction.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/UI_Node.h"

#include <boost/numeric/conversion/cast.hpp>

#include <optional>

namespace zylui::controls {

// Answers whether the owner wants to hear of anything. It may destroy whoever tells it.
inline bool SendTabItemAction(TabItemActionFunction const& function, TabItemAction action,
    long long index, std::optional<RectT<Long32>> const& globalRect = {})
{
    if (!function || !*function)
        return false;
    CallFunction(
        function, action, boost::numeric_cast<int>(index), globalRect ? &*globalRect : nullptr);
    return true;
}

inline RectT<Long32> GetGlobalRect(ui::UI_Node const& node, RectT<float> const& rect)
{
    return RectToWholePixels(node.UI_LocalToGlobalF(rect), zylcore::geom::PixelRounding::kNearest);
}
inline RectT<Long32> GetGlobalRect(ui::UI_Node const& node)
{
    return GetGlobalRect(node, node.UI_GetLocalRectF(false));
}

// The pointer's place as a rect of size 0, for an event in the node's coordinates
inline RectT<Long32> GetGlobalPointer(ui::UI_Node const& node, ui::MouseEvent const& event)
{
    return GetGlobalRect(node, {event.GetPosition(), {0, 0}});
}

} // namespace zylui::controls
