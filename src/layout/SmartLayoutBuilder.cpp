#include "zylui/layout/SmartLayoutBuilder.h"

namespace zylui::layout {

using boost::intrusive_ptr;
using Layout = intrusive_ptr<SmartLayout>;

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

// One more member of the group, which is opened for the first
template <class Spacing> intrusive_ptr<ExtraSpaceAlgorithm> Join(intrusive_ptr<Spacing>& group)
{
    if (!group)
        group = new Spacing;
    group->AddRef();
    return group;
}

} // namespace

SmartLayoutBuilder::SmartLayoutBuilder(Layout start)
    : mLayout(start ? std::move(start) : EmptyLayout::GetSharedPtr())
{
}

Layout SmartLayoutBuilder::GetLayout()
{
    FinishAllSpacing();
    return mLayout;
}

void SmartLayoutBuilder::VerticallyCenter()
{
    mLayout = new AlignVerticallyCentered(GetLayout());
}

void SmartLayoutBuilder::HorizontallyCenter()
{
    mLayout = new AlignHorizontallyCentered(GetLayout());
}

template <class Spacing> void SmartLayoutBuilder::FinishSpacing(Spacing& group)
{
    if (!group)
        return;
    intrusive_ptr<LayoutDecorator> const notifier = group->CreateNotifierLayout();
    notifier->SetDecoratedObject(mLayout);
    mLayout = notifier;
    group = nullptr;
}

void SmartLayoutBuilder::FinishAllSpacing()
{
    FinishSpacing(mHorizontalGroup);
    FinishSpacing(mVerticalGroup);
}

// Spacers

template <class Spacing>
void SmartLayoutBuilder::AddSpacer(
    intrusive_ptr<StrategicLayoutDecorator> spacer, bool shared, Spacing& group)
{
    if (shared)
        spacer->SetExtraSpaceAlgorithm(Join(group));
    mLayout = spacer;
}

void SmartLayoutBuilder::AddSpacer_Left(float gap, bool shared)
{
    FinishSpacing(mVerticalGroup);
    AddSpacer(new SpacerOnTheLeft(mLayout, gap, /*keep=*/false), shared, mHorizontalGroup);
}

void SmartLayoutBuilder::AddSpacer_Right(float gap, bool shared)
{
    FinishSpacing(mVerticalGroup);
    AddSpacer(new SpacerOnTheRight(mLayout, gap, /*keep=*/false), shared, mHorizontalGroup);
}

void SmartLayoutBuilder::AddSpacer_Top(float gap, bool shared)
{
    FinishSpacing(mHorizontalGroup);
    AddSpacer(new SpacerOnTheTop(mLayout, gap, /*keep=*/false), shared, mVerticalGroup);
}

void SmartLayoutBuilder::AddSpacer_Bottom(float gap, bool shared)
{
    FinishSpacing(mHorizontalGroup);
    AddSpacer(new SpacerOnTheBottom(mLayout, gap, /*keep=*/false), shared, mVerticalGroup);
}

void SmartLayoutBuilder::AddSpacer_AllSides(float gap)
{
    mLayout = new SpacerOnAllSides(GetLayout(), gap);
}

// Layouts

template <class Spacing>
void SmartLayoutBuilder::AddLayout(
    Layout item, bool shared, intrusive_ptr<LayoutPlacementAlgorithm> placement, Spacing& group)
{
    mLayout = new LayoutJoiner(std::move(item), mLayout, std::move(placement),
        shared ? Join(group) : ExtraSpace_Pass::GetSharedPtr());
}

void SmartLayoutBuilder::AddLayout_Left(Layout item, bool shared, LayoutSpacing spacing)
{
    FinishSpacing(mVerticalGroup);
    AddLayout(SpaceVertically(std::move(item), spacing), shared,
        LayoutPlacement_LeftOfDO::GetSharedPtr(), mHorizontalGroup);
}

void SmartLayoutBuilder::AddLayout_Right(Layout item, bool shared, LayoutSpacing spacing)
{
    FinishSpacing(mVerticalGroup);
    AddLayout(SpaceVertically(std::move(item), spacing), shared,
        LayoutPlacement_RightOfDO::GetSharedPtr(), mHorizontalGroup);
}

void SmartLayoutBuilder::AddLayout_Top(Layout item, bool shared, LayoutSpacing spacing)
{
    FinishSpacing(mHorizontalGroup);
    AddLayout(SpaceHorizontally(std::move(item), spacing), shared,
        LayoutPlacement_AboveDO::GetSharedPtr(), mVerticalGroup);
}

void SmartLayoutBuilder::AddLayout_Bottom(Layout item, bool shared, LayoutSpacing spacing)
{
    FinishSpacing(mHorizontalGroup);
    AddLayout(SpaceHorizontally(std::move(item), spacing), shared,
        LayoutPlacement_BelowDO::GetSharedPtr(), mVerticalGroup);
}

// Nodes

void SmartLayoutBuilder::AddUINode_Left(
    intrusive_ptr<ui::UI_Node> node, PointT<float> const& size, bool shared, LayoutSpacing spacing)
{
    AddLayout_Left(new UI_NodeLayout(std::move(node), size), shared, spacing);
}

void SmartLayoutBuilder::AddUINode_Right(
    intrusive_ptr<ui::UI_Node> node, PointT<float> const& size, bool shared, LayoutSpacing spacing)
{
    AddLayout_Right(new UI_NodeLayout(std::move(node), size), shared, spacing);
}

void SmartLayoutBuilder::AddUINode_Top(
    intrusive_ptr<ui::UI_Node> node, PointT<float> const& size, bool shared, LayoutSpacing spacing)
{
    AddLayout_Top(new UI_NodeLayout(std::move(node), size), shared, spacing);
}

void SmartLayoutBuilder::AddUINode_Bottom(
    intrusive_ptr<ui::UI_Node> node, PointT<float> const& size, bool shared, LayoutSpacing spacing)
{
    AddLayout_Bottom(new UI_NodeLayout(std::move(node), size), shared, spacing);
}

} // namespace zylui::layout
