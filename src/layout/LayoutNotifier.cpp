#include "zylui/layout/LayoutNotifier.h"

#include <algorithm>
#include <cmath>

namespace zylui::layout {

void LayoutNotifier::SetLocation(RectT<float> const& rect)
{
    Placing const placing(this);
    RectT<float> const given = rect;
    Callback const callback = mCallback; // it may drop this layout
    if (callback)
        callback(given);
    if (placing.IsLatest())
        LayoutDecorator::SetLocation(given);
}

boost::intrusive_ptr<LayoutDecorator> SharedExtraSpace::CreateNotifierLayout()
{
    boost::intrusive_ptr<SharedExtraSpace> const self(this);
    return new LayoutNotifier([self](RectT<float> const&) { self->mAdjustments = 0; }, nullptr);
}

float SharedExtraSpace::TakeShare(float gap)
{
    ULong32 const participants = std::max<ULong32>(mParticipants, 1);
    return std::floor(gap / static_cast<float>(participants - mAdjustments++ % participants));
}

void SharedExtraSpace_Horizontal::AdjustRectsHorizontally(RectT<float>& first, RectT<float>& second)
{
    if (second.Left() > first.Left()) {
        second.SetLeft(first.Right() + TakeShare(second.Left() - first.Right()));
        first.SetRight(second.Left());
    } else {
        second.SetRight(first.Left() - TakeShare(first.Left() - second.Right()));
        first.SetLeft(second.Right());
    }
}

void SharedExtraSpace_Vertical::AdjustRectsVertically(RectT<float>& first, RectT<float>& second)
{
    if (second.Top() > first.Top()) {
        second.SetTop(first.Bottom() + TakeShare(second.Top() - first.Bottom()));
        first.SetBottom(second.Top());
    } else {
        second.SetBottom(first.Top() - TakeShare(first.Top() - second.Bottom()));
        first.SetTop(second.Bottom());
    }
}

} // namespace zylui::layout
