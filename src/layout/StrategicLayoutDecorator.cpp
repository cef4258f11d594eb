#include "zylui/layout/StrategicLayoutDecorator.h"

#include "zylcore/errors/Contract.h"

namespace zylui::layout {

using boost::intrusive_ptr;

StrategicLayoutDecorator::StrategicLayoutDecorator(PointT<float> const& ownSize,
    intrusive_ptr<SmartLayout> decorated, intrusive_ptr<LayoutPlacementAlgorithm> placement,
    intrusive_ptr<ExtraSpaceAlgorithm> extraSpace)
    : LayoutDecorator(ownSize, std::move(decorated))
    , mPlacement(std::move(placement))
    , mExtraSpace(std::move(extraSpace))
{
    ZYL_REQUIRE(mPlacement && mExtraSpace);
}

void StrategicLayoutDecorator::SetLocation(RectT<float> const& bounds)
{
    intrusive_ptr<SmartLayout> const decorated = GetDecoratedObject();
    RectT<float> rest;
    GetLayoutPlacementAlgorithm()->GetRects(bounds, mInitialSize, decorated->GetInitialSize(),
        mLocation, rest, GetExtraSpaceAlgorithm());
    decorated->SetLocation(rest);
}

PointT<float> StrategicLayoutDecorator::GetInitialSize()
{
    return GetLayoutPlacementAlgorithm()->GetCombinedSize(
        mInitialSize, GetDecoratedObject()->GetInitialSize());
}

void StrategicLayoutDecorator::SetLayoutPlacementAlgorithm(
    intrusive_ptr<LayoutPlacementAlgorithm> placement)
{
    ZYL_REQUIRE(placement);
    mPlacement = std::move(placement);
}

void StrategicLayoutDecorator::SetExtraSpaceAlgorithm(intrusive_ptr<ExtraSpaceAlgorithm> extraSpace)
{
    ZYL_REQUIRE(extraSpace);
    mExtraSpace = std::move(extraSpace);
}

SpacerOnAllSides::SpacerOnAllSides(intrusive_ptr<SmartLayout> decorated, float gap)
    : SpacerOnTheLeft(
        new SpacerOnTheBottom(
            new SpacerOnTheTop(new SpacerOnTheRight(std::move(decorated), gap, false), gap, false),
            gap, false),
        gap, false)
{
}

LayoutJoiner::LayoutJoiner(intrusive_ptr<SmartLayout> first, intrusive_ptr<SmartLayout> second,
    intrusive_ptr<LayoutPlacementAlgorithm> placement,
    intrusive_ptr<ExtraSpaceAlgorithm> extraSpace)
    : StrategicLayoutDecorator(first ? first->GetInitialSize() : PointT<float>(), std::move(second),
        std::move(placement), std::move(extraSpace))
    , mFirst(std::move(first))
{
    ZYL_REQUIRE(mFirst);
}

void LayoutJoiner::SetLocation(RectT<float> const& bounds)
{
    Placing_ const placing(this);
    StrategicLayoutDecorator::SetLocation(bounds);
    if (placing.IsLatest())
        mFirst->SetLocation(mLocation);
}

PointT<float> LayoutJoiner::GetInitialSize()
{
    mInitialSize = mFirst->GetInitialSize();
    return StrategicLayoutDecorator::GetInitialSize();
}

} // namespace zylui::layout
