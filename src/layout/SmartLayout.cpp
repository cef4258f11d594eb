#include "zylui/layout/SmartLayout.h"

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
    intrusive_ptr<ui::UI_Node> const node = GetNode();
    if (node)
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

void AlignHorizontallyCentered::SetLocation(RectT<float> const& rect)
{
    float const width = GetDecoratedObject()->GetInitialSize().x;
    RectT<float> centered = rect;
    if (rect.Width() > width)
        centered.Set(std::floor(rect.GetCenter().x - width / 2), rect.Top(), std::ceil(width),
            rect.Height());
    LayoutDecorator::SetLocation(centered);
}

void AlignVerticallyCentered::SetLocation(RectT<float> const& rect)
{
    float const height = GetDecoratedObject()->GetInitialSize().y;
    RectT<float> centered = rect;
    if (rect.Height() > height)
        centered.Set(rect.Left(), std::floor(rect.GetCenter().y - height / 2), rect.Width(),
            std::ceil(height));
    LayoutDecorator::SetLocation(centered);
}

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
    Placing const placing(this);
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
