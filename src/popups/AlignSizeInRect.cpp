#include "zylui/popups/AlignSizeInRect.h"

#include <cmath>

namespace zylui::controls {

RectT<float> AlignSizeInRect(RectT<float> const& bounds, PointT<float> const& size, float margin,
    IconHorizontalAlignment horizontal, IconVerticalAlignment vertical)
{
    RectT<float> const room = InsetRect(bounds, margin);
    PointT<float> const free = room.GetSize() - size; // an alignment counts its halves
    return {room.Left() + std::ceil(free.x / 2 * float(horizontal)),
        room.Top() + std::ceil(free.y / 2 * float(vertical)), size.x, size.y};
}

} // namespace zylui::controls
