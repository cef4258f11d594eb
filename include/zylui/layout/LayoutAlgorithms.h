#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylui/Export.h"
#include "zylui/Types.h"

#include <boost/intrusive_ptr.hpp>

// How a decorator shares a rect with the layout that it decorates, "DO" for short. The first rect
// and size are always the decorator's own.
namespace zylui::layout {

// Closes the gap between two rects that have more room than they want.
class ZYLUI_API ExtraSpaceAlgorithm : public zylcore::utility::RefCountedObject {
public:
    virtual void AdjustRectsVertically(RectT<float>& first, RectT<float>& second) = 0;
    virtual void AdjustRectsHorizontally(RectT<float>& first, RectT<float>& second) = 0;
};

// The decorator keeps the gap, or passes it on to the decorated layout.
template <bool kKeeps> class ZYLUI_API ExtraSpaceT : public ExtraSpaceAlgorithm {
public:
    static boost::intrusive_ptr<ExtraSpaceAlgorithm> GetSharedPtr();
    void AdjustRectsVertically(RectT<float>& first, RectT<float>& second) override;
    void AdjustRectsHorizontally(RectT<float>& first, RectT<float>& second) override;
};

using ExtraSpace_Keep = ExtraSpaceT<true>;
using ExtraSpace_Pass = ExtraSpaceT<false>;

class ZYLUI_API LayoutPlacementAlgorithm : public zylcore::utility::RefCountedObject {
public:
    // Where there is too little room, the first one takes what it wants.
    virtual void GetRects(RectT<float> const& bounds, PointT<float> const& firstSize,
        PointT<float> const& secondSize, RectT<float>& firstRect, RectT<float>& secondRect,
        boost::intrusive_ptr<ExtraSpaceAlgorithm> extraSpace) = 0;
    virtual PointT<float> GetCombinedSize(
        PointT<float> const& firstSize, PointT<float> const& secondSize) = 0;
};

// Where the decorator's own part goes
enum class LayoutSide {
    kLeft,
    kRight,
    kAbove,
    kBelow,
};

constexpr bool IsHorizontal(LayoutSide side)
{
    return side == LayoutSide::kLeft || side == LayoutSide::kRight;
}

// Of a part with that length towards the side
constexpr PointT<float> MakeSize(LayoutSide side, float length)
{
    return IsHorizontal(side) ? PointT<float>(length, 0) : PointT<float>(0, length);
}

template <LayoutSide kSide> class ZYLUI_API LayoutPlacementT : public LayoutPlacementAlgorithm {
public:
    static boost::intrusive_ptr<LayoutPlacementAlgorithm> GetSharedPtr();
    void GetRects(RectT<float> const& bounds, PointT<float> const& firstSize,
        PointT<float> const& secondSize, RectT<float>& firstRect, RectT<float>& secondRect,
        boost::intrusive_ptr<ExtraSpaceAlgorithm> extraSpace) override;
    PointT<float> GetCombinedSize(
        PointT<float> const& firstSize, PointT<float> const& secondSize) override;
};

using LayoutPlacement_LeftOfDO = LayoutPlacementT<LayoutSide::kLeft>;
using LayoutPlacement_RightOfDO = LayoutPlacementT<LayoutSide::kRight>;
using LayoutPlacement_AboveDO = LayoutPlacementT<LayoutSide::kAbove>;
using LayoutPlacement_BelowDO = LayoutPlacementT<LayoutSide::kBelow>;

} // namespace zylui::layout
