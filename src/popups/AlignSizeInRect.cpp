/*
 * Places a box of a given size within bounds inset by a margin, working out each axis on its own.
 */
#include "zylui/popups/AlignSizeInRect.h"

#include <cmath>

namespace zylui::controls {

namespace {

float GetOffset(int alignment, float room, float size)
{
    switch (alignment) {
    case kIconAlignLeft:
        return 0;
    case kIconAlignRight:
        return std::ceil(room - size);
    default:
        // Room 25 and size 16 give 4.5, rounded up to 5. Room 10 gives -3, so the box sticks out
        // on both sides.
        return std::ceil(room / 2 - size / 2);
    }
}

} // namespace

RectT<float> AlignSizeInRect(RectT<float> const& bounds, PointT<float> const& size, float margin,
    IconHorizontalAlignment horizontal, IconVerticalAlignment vertical)
{
    RectT<float> const room = InsetRect(bounds, margin);
    return {room.Left() + GetOffset(horizontal, room.Width(), size.x),
        room.Top() + GetOffset(vertical, room.Height(), size.y), size.x, size.y};
}

} // namespace zylui::controls
