/*
 * Splits a rectangle between two neighbours and decides which of them gets the room left over. The
 * placement algorithm cuts the first from one end of the bounds and the second from the other,
 * then passes both to the extra-space algorithm, which closes the gap between them. Both work on
 * an axis, so one body serves horizontal and vertical layouts.
 */
#include "zylui/layout/LayoutAlgorithms.h"

#include "utility/Axis.h"

#include <algorithm>

namespace zylui::layout {

using utility::Axis;

namespace {

// Each algorithm type has one object, made on first use and shared by its callers; an algorithm
// must therefore not keep anything between calls.
template <class Algorithm, class Base> boost::intrusive_ptr<Base> const& GetShared()
{
    static boost::intrusive_ptr<Base> const shared(new Algorithm);
    return shared;
}

// The one that grows moves its near edge to the other one.
void Grow(RectT<float>& growing, RectT<float> const& other, Axis axis)
{
    auto const [first, last] = axis.GetSpan(growing);
    auto const [otherFirst, otherLast] = axis.GetSpan(other);
    // A rectangle from 60 to 100 next to one from 0 to 30 becomes 30 to 100. If the one from 0 to
    // 30 grows instead, it ends at 60. The far edge stays where it is.
    growing = first > otherFirst ? axis.PlaceBetween(growing, otherLast, last)
                                 : axis.PlaceBetween(growing, first, otherFirst);
}

} // namespace

template <bool kKeeps> boost::intrusive_ptr<ExtraSpaceAlgorithm> ExtraSpaceT<kKeeps>::GetSharedPtr()
{
    return GetShared<ExtraSpaceT, ExtraSpaceAlgorithm>();
}

// With kKeeps the first rectangle takes the gap, otherwise the second does.
template <bool kKeeps>
void ExtraSpaceT<kKeeps>::AdjustRectsVertically(RectT<float>& first, RectT<float>& second)
{
    Grow(kKeeps ? first : second, kKeeps ? second : first, Axis(/*isVertical=*/true));
}

template <bool kKeeps>
void ExtraSpaceT<kKeeps>::AdjustRectsHorizontally(RectT<float>& first, RectT<float>& second)
{
    Grow(kKeeps ? first : second, kKeeps ? second : first, Axis(/*isVertical=*/false));
}

template <LayoutSide kSide>
boost::intrusive_ptr<LayoutPlacementAlgorithm> LayoutPlacementT<kSide>::GetSharedPtr()
{
    return GetShared<LayoutPlacementT<kSide>, LayoutPlacementAlgorithm>();
}

// The first size has priority. With the first leading in a room of 100, sizes 30 and 50 give 0 to
// 30 and 50 to 100, and extraSpace assigns the 20 between them. With 30 and 90 the second is cut
// to 30 to 100.
template <LayoutSide kSide>
void LayoutPlacementT<kSide>::GetRects(RectT<float> const& bounds, PointT<float> const& firstSize,
    PointT<float> const& secondSize, RectT<float>& firstRect, RectT<float>& secondRect,
    boost::intrusive_ptr<ExtraSpaceAlgorithm> extraSpace)
{
    constexpr Axis kAxis(!IsHorizontal(kSide));
    constexpr bool kFirstLeads = kSide == LayoutSide::kLeft || kSide == LayoutSide::kAbove;
    // A part of the bounds at their beginning or end
    auto const cut = [&](bool atStart, float length) {
        auto const [start, end] = kAxis.GetSpan(bounds);
        return atStart ? kAxis.Place(bounds, start, length)
                       : kAxis.PlaceBetween(bounds, end - length, end);
    };

    float const room = kAxis.GetLength(bounds);
    float const first = kAxis.GetLength(firstSize);
    float const second = kAxis.GetLength(secondSize);
    // Not even the first fits, so it gets the whole bounds and the second an empty rectangle.
    if (first > room) {
        firstRect = bounds;
        secondRect = {};
        return;
    }
    firstRect = cut(kFirstLeads, first);
    // Only this case uses extraSpace, so it must not be null when there is room to spare.
    if (room > first + second) {
        secondRect = cut(!kFirstLeads, second);
        if (IsHorizontal(kSide))
            extraSpace->AdjustRectsHorizontally(firstRect, secondRect);
        else
            extraSpace->AdjustRectsVertically(firstRect, secondRect);
    } else {
        secondRect = cut(!kFirstLeads, room - first);
    }
}

// Lengths add up along the axis and the larger one counts across it: 30 by 20 beside 50 by 10
// needs 80 by 20.
template <LayoutSide kSide>
PointT<float> LayoutPlacementT<kSide>::GetCombinedSize(
    PointT<float> const& firstSize, PointT<float> const& secondSize)
{
    if (IsHorizontal(kSide))
        return {firstSize.x + secondSize.x, std::max(firstSize.y, secondSize.y)};
    return {std::max(firstSize.x, secondSize.x), firstSize.y + secondSize.y};
}

template class ZYLUI_API ExtraSpaceT<true>;
template class ZYLUI_API ExtraSpaceT<false>;
template class ZYLUI_API LayoutPlacementT<LayoutSide::kLeft>;
template class ZYLUI_API LayoutPlacementT<LayoutSide::kRight>;
template class ZYLUI_API LayoutPlacementT<LayoutSide::kAbove>;
template class ZYLUI_API LayoutPlacementT<LayoutSide::kBelow>;

} // namespace zylui::layout
