#include "zylui/layout/SmartLayout.h"

#include "utility/Axis.h"
#include "zylcore/errors/Contract.h"

#include <algorithm>
#include <cmath>

namespace zylui::layout {

using boost::intrusive_ptr;

intrusive_ptr<SmartLayout> EmptyLayout::GetSharedPtr()
{
    static intrusive_ptr<SmartLayout> const shared(new EmptyLayout);
    return shared;
}

UI_NodeLayout::UI_NodeLayout(intrusive_ptr<ui::UI_Node> node, PointT<float> const& initialSize)
    : SmartLayout(initialSize)
    , mNode(std::move(node))
{
    ZYL_REQUIRE(mNode);
}

void UI_NodeLayout::SetLocation(RectT<float> const& rect)
{
    if (intrusive_ptr<ui::UI_Node> const node = GetNode())
        node->UI_SetLocalRectF(rect);
}

LayoutDecorator::LayoutDecorator(
    PointT<float> const& initialSize, intrusive_ptr<SmartLayout> decorated)
    : SmartLayout(initialSize)
{
    LayoutDecorator::SetDecoratedObject(std::move(decorated));
}

void LayoutDecorator::SetDecoratedObject(intrusive_ptr<SmartLayout> decorated)
{
    mDecorated = decorated ? std::move(decorated) : EmptyLayout::GetSharedPtr();
}

void LayoutDecorator::InsertLayoutDecorator(intrusive_ptr<LayoutDecorator> decorator)
{
    decorator->SetDecoratedObject(GetDecoratedObject());
    SetDecoratedObject(std::move(decorator));
}

template <bool kHorizontal> void AlignCenteredT<kHorizontal>::SetLocation(RectT<float> const& rect)
{
    constexpr utility::Axis kAxis(!kHorizontal);
    float const length = kAxis.GetLength(GetDecoratedObject()->GetInitialSize());
    bool const hasRoom = kAxis.GetLength(rect) > length;
    float const start = std::floor(kAxis.GetLength(rect.GetCenter()) - length / 2);
    LayoutDecorator::SetLocation(hasRoom ? kAxis.Place(rect, start, std::ceil(length)) : rect);
}

template class ZYLUI_API AlignCenteredT<true>;
template class ZYLUI_API AlignCenteredT<false>;

ParentChildLayoutJoiner::ParentChildLayoutJoiner(
    intrusive_ptr<SmartLayout> parent, intrusive_ptr<SmartLayout> child)
    : SmartLayout({0, 0})
    , mParent(std::move(parent))
    , mChild(std::move(child))
{
    ZYL_REQUIRE(mParent && mChild);
    ParentChildLayoutJoiner::GetInitialSize();
}

void ParentChildLayoutJoiner::SetLocation(RectT<float> const& rect)
{
    Placing_ const placing(this);
    PointT<float> const size = rect.GetSize();
    mParent->SetLocation(rect);
    if (placing.IsLatest())
        mChild->SetLocation({{0, 0}, size});
}

PointT<float> ParentChildLayoutJoiner::GetInitialSize()
{
    PointT<float> const parent = mParent->GetInitialSize();
    PointT<float> const child = mChild->GetInitialSize();
    mInitialSize = {std::max(parent.x, child.x), std::max(parent.y, child.y)};
    return mInitialSize;
}

} // namespace zylui::layout
