#include "zylui/layout/LayoutNotifier.h"

#include "utility/Axis.h"

#include <algorithm>
#include <cmath>

namespace zylui::layout {

void LayoutNotifier::SetLocation(RectT<float> const& rect)
{
    Placing_ const placing(this);
    RectT<float> const given = rect;
    CallFunction(mCallback, given);
    if (placing.IsLatest())
        LayoutDecorator::SetLocation(given);
}

boost::intrusive_ptr<LayoutDecorator> SharedExtraSpace::CreateNotifierLayout()
{
    boost::intrusive_ptr<SharedExtraSpace> const self(this);
    return new LayoutNotifier([self](RectT<float> const&) { self->mAdjustments = 0; }, nullptr);
}

void SharedExtraSpace::Share_(RectT<float>& first, RectT<float>& second, bool vertically)
{
    utility::Axis const axis(vertically);
    auto const [start, end] = axis.GetSpan(first);
    auto const [otherStart, otherEnd] = axis.GetSpan(second);
    bool const isFirst = start < otherStart;
    float const gap = isFirst ? otherStart - end : start - otherEnd;
    ULong32 const participants = std::max<ULong32>(mParticipants, 1);
    float const share =
        std::floor(gap / static_cast<float>(participants - mAdjustments++ % participants));
    float const border = isFirst ? end + share : start - share;
    first =
        isFirst ? axis.PlaceBetween(first, start, border) : axis.PlaceBetween(first, border, end);
    second = isFirst ? axis.PlaceBetween(second, border, otherEnd)
                     : axis.PlaceBetween(second, otherStart, border);
}

} // namespace zylui::layout
