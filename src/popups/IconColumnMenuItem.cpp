#include "zylui/popups/IconColumnMenuItem.h"

namespace zylui::controls {

void IconColumnMenuItem::SetIconAlignments(
    IconHorizontalAlignment horizontal, IconVerticalAlignment vertical)
{
    mHorizontalAlignment = horizontal;
    mVerticalAlignment = vertical;
}

void IconColumnMenuItem::PlaceInIconColumn_(ui::UI_SubView& icon, PointT<float> const& size) const
{
    RectT<float> const column(
        float(GetSelectionColumnWidth()), 0, float(mIconColumnWidth), float(GetItemHeight_()));
    icon.UI_SetLocalRectF(
        AlignSizeInRect(column, size, /*margin=*/2, mHorizontalAlignment, mVerticalAlignment));
}

void IconColumnMenuItem::UI_SizeChanged(RectT<float> const& bounds)
{
    LayOut_(bounds);
    BasicFlyoutMenuItem::UI_SizeChanged(bounds);
}

} // namespace zylui::controls
