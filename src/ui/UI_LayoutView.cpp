#include "zylui/ui/UI_LayoutView.h"

#include "AsSubView.h"
#include "ForEachChild.h"
#include "KeepChildrenInPlace.h"
#include "zylcore/errors/Contract.h"

#include <algorithm>
#include <cmath>

namespace zylui::ui {
namespace {

bool LaysOutItself(UI_SubView const* view)
{
    return view && view->UI_GetSubViewLayoutFlags().IsSet(UI_LayoutView::kAutoLayout);
}

void LayOutViewsInside(UI_Node& node, drawbot::Drawbot* drawbot)
{
    ForEachChild(node, [drawbot](UI_Node& child) {
        UI_SubView* const view = AsSubView<UI_SubView>(&child);
        if (LaysOutItself(view))
            AutoLayoutSubView(view, drawbot);
        else
            LayOutViewsInside(child, drawbot);
    });
}

// What the child would like to be, where it is
RectT<float> Fit(UI_Node& child, drawbot::Drawbot* drawbot)
{
    UI_SubView* const view = AsSubView<UI_SubView>(&child);
    if (LaysOutItself(view)) {
        AutoLayoutSubView(view, drawbot);
        return child.UI_GetLocalRectF(true);
    }
    RectT<float> frame = child.UI_GetLocalRectF(true);
    LayOutViewsInside(child, drawbot);
    PointT<float> const size = child.UI_GetRecommendedSize(drawbot);
    if (size.x > frame.Width())
        frame.SetWidth(std::ceil(size.x));
    if (size.y > frame.Height())
        frame.SetHeight(std::ceil(size.y));
    return frame;
}

} // namespace

UI_LayoutView::UI_LayoutView()
{
    UI_SetSubViewLayoutFlags(
        Flags<unsigned char>(kAutoLayout | kAutoLayoutHorizontal | kAutoLayoutMaintainMargins));
}

void UI_LayoutView::SetFlag(SubViewLayoutFlag flag, bool on)
{
    UI_SetSubViewLayoutFlags(UI_GetSubViewLayoutFlags().Set(flag, on));
}

void UI_LayoutView::AutoLayout(drawbot::Drawbot* drawbot)
{
    AutoLayoutSubView(this, drawbot);
}

void AutoLayoutSubView(boost::intrusive_ptr<UI_SubView> view, drawbot::Drawbot* drawbot)
{
    if (!LaysOutItself(view.get()))
        return;
    ZYL_REQUIRE(drawbot);

    Flags<unsigned char> const flags = view->UI_GetSubViewLayoutFlags();
    bool const horizontal = flags.IsSet(UI_LayoutView::kAutoLayoutHorizontal);
    auto const keepChildren = KeepChildrenInPlace(view.get());

    UI_Container::ChildList children(view->ChildBegin(), view->ChildEnd());
    std::stable_sort(children.begin(), children.end(), [horizontal](auto const& a, auto const& b) {
        PointT<float> const first = a->UI_GetLocalRectF(true).GetOrigin();
        PointT<float> const second = b->UI_GetLocalRectF(true).GetOrigin();
        return horizontal ? first.x < second.x : first.y < second.y;
    });
    auto const hasLeft = [&](boost::intrusive_ptr<UI_Node> const& child) {
        return child->UI_GetParentContainer() != view.get();
    };

    PointT<float> push; // by which those that follow move on, and the most growth across the flow
    PointT<float> largest;
    PointT<float> extent;
    for (auto const& child : children) {
        if (hasLeft(child))
            continue;
        PointT<float> const oldSize = child->UI_GetLocalRectF(true).GetSize();
        RectT<float> const fit = Fit(*child, drawbot);
        largest = {std::max(largest.x, fit.Width()), std::max(largest.y, fit.Height())};

        PointT<float> const growth = fit.GetSize() - oldSize;
        RectT<float> const frame(std::floor(fit.Left() + (horizontal ? push.x : 0)),
            std::floor(fit.Top() + (horizontal ? 0 : push.y)), std::ceil(fit.Width()),
            std::ceil(fit.Height()));
        if (horizontal)
            push = {push.x + growth.x, std::max(push.y, growth.y)};
        else
            push = {std::max(push.x, growth.x), push.y + growth.y};

        if (UI_SubView* const childView = AsSubView<UI_SubView>(child.get())) {
            auto const keepItsChildren = KeepChildrenInPlace(childView);
            child->UI_SetLocalRectF(frame);
        } else {
            child->UI_SetLocalRectF(frame);
        }
        extent = {std::max(extent.x, frame.Right()), std::max(extent.y, frame.Bottom())};
    }

    if (flags.IsSet(UI_LayoutView::kAutoLayoutScaleChildren)) {
        for (auto const& child : children) {
            if (hasLeft(child))
                continue;
            RectT<float> frame = child->UI_GetLocalRectF(true);
            child->UI_SetLocalRectF(
                horizontal ? frame.SetHeight(largest.y) : frame.SetWidth(largest.x));
        }
    }

    if (push != PointT<float>()) {
        RectT<float> const frame = view->UI_GetLocalRectF(true);
        PointT<float> const size = flags.IsSet(UI_LayoutView::kAutoLayoutMaintainMargins)
            ? frame.GetSize() + push
            : extent;
        view->UI_SetLocalRectF({frame.Left(), frame.Top(), std::ceil(size.x), std::ceil(size.y)});
    }
}

} // namespace zylui::ui
