#include "zylui/layout/LayoutAlgorithms.h"

#include <algorithm>

namespace zylui::layout {
namespace {

template <class Algorithm, class Base> boost::intrusive_ptr<Base> const& GetShared()
{
    static boost::intrusive_ptr<Base> const shared(new Algorithm);
    return shared;
}

// The one that grows moves its near edge to the other one.
void GrowHorizontally(RectT<float>& growing, RectT<float> const& other)
{
    if (growing.Left() > other.Left())
        growing.SetLeft(other.Right());
    else
        growing.SetRight(other.Left());
}

void GrowVertically(RectT<float>& growing, RectT<float> const& other)
{
    if (growing.Top() > other.Top())
        growing.SetTop(other.Bottom());
    else
        growing.SetBottom(other.Top());
}

} // namespace

boost::intrusive_ptr<ExtraSpaceAlgorithm> ExtraSpace_Pass::GetSharedPtr()
{
    return GetShared<ExtraSpace_Pass, ExtraSpaceAlgorithm>();
}

void ExtraSpace_Pass::AdjustRectsVertically(RectT<float>& first, RectT<float>& second)
{
    GrowVertically(second, first);
}

void ExtraSpace_Pass::AdjustRectsHorizontally(RectT<float>& first, RectT<float>& second)
{
    GrowHorizontally(second, first);
}

boost::intrusive_ptr<ExtraSpaceAlgorithm> ExtraSpace_Keep::GetSharedPtr()
{
    return GetShared<ExtraSpace_Keep, ExtraSpaceAlgorithm>();
}

void ExtraSpace_Keep::AdjustRectsVertically(RectT<float>& first, RectT<float>& second)
{
    GrowVertically(first, second);
}

void ExtraSpace_Keep::AdjustRectsHorizontally(RectT<float>& first, RectT<float>& second)
{
    GrowHorizontally(first, second);
}

template <LayoutSide kSide>
boost::intrusive_ptr<LayoutPlacementAlgorithm> LayoutPlacementT<kSide>::GetSharedPtr()
{
    return GetShared<LayoutPlacementT<kSide>, LayoutPlacementAlgorithm>();
}

template <LayoutSide kSide>
void LayoutPlacementT<kSide>::GetRects(RectT<float> const& bounds, PointT<float> const& firstSize,
    PointT<float> const& secondSize, RectT<float>& firstRect, RectT<float>& secondRect,
    boost::intrusive_ptr<ExtraSpaceAlgorithm> extraSpace)
{
    constexpr bool kHorizontal = IsHorizontal(kSide);
    constexpr bool kFirstLeads = kSide == LayoutSide::kLeft || kSide == LayoutSide::kAbove;
    auto const getLength = [](PointT<float> const& size) { return kHorizontal ? size.x : size.y; };
    // A part of the bounds at their beginning or end
    auto const cut = [&](bool atStart, float length) {
        RectT<float> part = bounds;
        if (kHorizontal && atStart)
            part.SetWidth(length);
        else if (kHorizontal)
            part.SetLeft(bounds.Right() - length);
        else if (atStart)
            part.SetHeight(length);
        else
            part.SetTop(bounds.Bottom() - length);
        return part;
    };

    float const room = getLength(bounds.GetSize());
    float const first = getLength(firstSize);
    float const second = getLength(secondSize);
    if (first > room) {
        firstRect = bounds;
        secondRect = {};
        return;
    }
    firstRect = cut(kFirstLeads, first);
    if (room > first + second) {
        secondRect = cut(!kFirstLeads, second);
        if (kHorizontal)
            extraSpace->AdjustRectsHorizontally(firstRect, secondRect);
        else
            extraSpace->AdjustRectsVertically(firstRect, secondRect);
    } else {
        secondRect = cut(!kFirstLeads, room - first);
    }
}

template <LayoutSide kSide>
PointT<float> LayoutPlacementT<kSide>::GetCombinedSize(
    PointT<float> const& firstSize, PointT<float> const& secondSize)
{
    if (IsHorizontal(kSide))
        return {firstSize.x + secondSize.x, std::max(firstSize.y, secondSize.y)};
    return {std::max(firstSize.x, secondSize.x), firstSize.y + secondSize.y};
}

template class ZYLUI_API LayoutPlacementT<LayoutSide::kLeft>;
template class ZYLUI_API LayoutPlacementT<LayoutSide::kRight>;
template class ZYLUI_API LayoutPlacementT<LayoutSide::kAbove>;
template class ZYLUI_API LayoutPlacementT<LayoutSide::kBelow>;

} // namespace zylui::layout
