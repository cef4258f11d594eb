#include "zylui/layout/SmartLayoutBuilder.h"

namespace zylui::layout {

using boost::intrusive_ptr;
using Layout = SmartLayoutBuilder::Layout;

namespace {

// Keeps the item's own size across the row or column, unless it is to fill that.
template <class Centered, class SpacerBehind, class SpacerBefore>
Layout Space(Layout item, SmartLayoutBuilder::LayoutSpacing spacing)
{
    switch (spacing) {
    case SmartLayoutBuilder::kLayoutSpacingFill:
        break;
    case SmartLayoutBuilder::kLayoutSpacingCenter:
        return new Centered(item);
    case SmartLayoutBuilder::kLayoutSpacingStart:
        return new SpacerBehind(item, 0, /*keep=*/true);
    case SmartLayoutBuilder::kLayoutSpacingEnd:
        return new SpacerBefore(item, 0, /*keep=*/true);
    }
    return item;
}

constexpr auto SpaceVertically = Space<AlignVerticallyCentered, SpacerOnTheBottom, SpacerOnTheTop>;
constexpr auto SpaceHorizontally =
    Space<AlignHorizontallyCentered, SpacerOnTheRight, SpacerOnTheLeft>;

intrusive_ptr<LayoutPlacementAlgorithm> GetPlacement(LayoutSide side)
{
    switch (side) {
    case LayoutSide::kLeft:
        return LayoutPlacement_LeftOfDO::GetSharedPtr();
    case LayoutSide::kRight:
        return LayoutPlacement_RightOfDO::GetSharedPtr();
    case LayoutSide::kAbove:
        return LayoutPlacement_AboveDO::GetSharedPtr();
    case LayoutSide::kBelow:
        break;
    }
    return LayoutPlacement_BelowDO::GetSharedPtr();
}

} // namespace

SmartLayoutBuilder::SmartLayoutBuilder(Layout start)
    : mLayout(start ? std::move(start) : EmptyLayout::GetSharedPtr())
{
}

Layout SmartLayoutBuilder::GetLayout()
{
    FinishGroup_();
    return mLayout;
}

void SmartLayoutBuilder::FinishGroup_()
{
    if (!mGroup)
        return;
    intrusive_ptr<LayoutDecorator> const notifier = mGroup->CreateNotifierLayout();
    notifier->SetDecoratedObject(mLayout);
    mLayout = notifier;
    mGroup = nullptr;
}

// Ends a group of the other axis. A shared item joins the group, which is opened for the first.
intrusive_ptr<ExtraSpaceAlgorithm> SmartLayoutBuilder::JoinGroup_(LayoutSide side, bool shared)
{
    if (mIsGroupHorizontal != IsHorizontal(side))
        FinishGroup_();
    mIsGroupHorizontal = IsHorizontal(side);
    if (!shared)
        return ExtraSpace_Pass::GetSharedPtr();
    if (!mGroup && mIsGroupHorizontal)
        mGroup = new SharedExtraSpace_Horizontal;
    else if (!mGroup)
        mGroup = new SharedExtraSpace_Vertical;
    mGroup->AddRef();
    return mGroup;
}

void SmartLayoutBuilder::AddSpacer_(LayoutSide side, float gap, bool shared)
{
    auto const extraSpace = JoinGroup_(side, shared);
    mLayout =
        new StrategicLayoutDecorator(MakeSize(side, gap), mLayout, GetPlacement(side), extraSpace);
}

void SmartLayoutBuilder::AddLayout_(
    LayoutSide side, Layout item, bool shared, LayoutSpacing spacing)
{
    auto const extraSpace = JoinGroup_(side, shared);
    item = IsHorizontal(side) ? SpaceVertically(item, spacing) : SpaceHorizontally(item, spacing);
    mLayout = new LayoutJoiner(item, mLayout, GetPlacement(side), extraSpace);
}

} // namespace zylui::layout
