#include "zylui/lists/TreeScrollView.h"

#include "zylui/sliders/UI_ScrollBar.h"

namespace zylui::controls {

void TreeScrollView::SetTransformMatrixFromScroll(bool trackVelocity)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    UI_ScrollView::SetTransformMatrixFromScroll(trackVelocity);
    if (mHeader)
        mHeader->UI_InvalidateAll();
}

void TreeScrollView::ScrollRectIntoView(
    RectT<float> const& rect, bool updateNow, bool horizontal, bool alignTop)
{
    RectT<float> const viewed = GetViewedContentRectF();
    PointT<float> distance;
    if (alignTop || rect.Top() < viewed.Top())
        distance.y = viewed.Top() - rect.Top();
    else if (rect.Bottom() > viewed.Bottom())
        distance.y = viewed.Bottom() - rect.Bottom();

    bool const fits = rect.Width() <= viewed.Width();
    if (horizontal && (rect.Left() < viewed.Left() || (rect.Right() > viewed.Right() && !fits)))
        distance.x = viewed.Left() - rect.Left();
    else if (horizontal && rect.Right() > viewed.Right())
        distance.x = viewed.Right() - rect.Right();
    distance *= GetScale();
    OffsetScroll(distance, nullptr, nullptr, updateNow);
}

bool TreeScrollView::Acc_GetChildCount(ULong32& count) const
{
    count = 2;
    return true;
}

bool TreeScrollView::Acc_GetChildFromIndex(ULong32 index, accessibility::AccessibleObject** child)
{
    *child = nullptr;
    if (index < 2)
        *child = index == 0 ? GetScrollBarX() : GetScrollBarY();
    return *child != nullptr;
}

} // namespace zylui::controls
