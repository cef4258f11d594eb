#include "zylui/ui/UI_LayoutView.h"

#include "AsSubView.h"
#include "ForEachChild.h"
#include "KeepChildrenInPlace.h"
#include "utility/Axis.h"
#include "zylcore/errors/Contract.h"

#include <algorithm>
#include <cmath>

namespace zylui::ui {
namespace {

bool LaysOutItself(UI_SubView const* view)
{
    return view && view->UI_GetSubViewLayoutFlags().IsSet(UI_LayoutView::kAutoLayout);
}

// Layout views may have a way of their own.
void LayOut(UI_SubView* view, drawbot::Drawbot* drawbot)
{
    if (auto* const layoutView = dynamic_cast<UI_LayoutView*>(view))
        layoutView->AutoLayout(drawbot);
    else
        AutoLayoutSubView(view, drawbot);
}

void LayOutViewsInside(UI_Node& node, drawbot::Drawbot* drawbot)
{
    ForEachChild(node, [drawbot](UI_Node& child) {
        UI_SubView* const view = AsSubView<UI_SubView>(&child);
        if (LaysOutItself(view))
            LayOut(view, drawbot);
        else
            LayOutViewsInside(child, drawbot);
    });
}

// What the child would like to be, where it is
RectT<float> Fit(UI_Node& child, drawbot::Drawbot* drawbot)
{
    UI_SubView* const view = AsSubView<UI_SubView>(&child);
    if (LaysOutItself(view)) {
        LayOut(view, drawbot);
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

void UI_LayoutView::SetFlag_(SubViewLayoutFlag flag, bool on)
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
    utility::Axis const flow(flags.IsClear(UI_LayoutView::kAutoLayoutHorizontal));
    auto const keepChildren = KeepChildrenInPlace(view.get());

    std::vector<boost::intrusive_ptr<UI_Node>> children(view->ChildBegin(), view->ChildEnd());
    std::stable_sort(children.begin(), children.end(), [flow](auto const& a, auto const& b) {
        return flow.GetSpan(a->UI_GetLocalRectF(true)).first
            < flow.GetSpan(b->UI_GetLocalRectF(true)).first;
    });
    auto const hasLeft = [&](boost::intrusive_ptr<UI_Node> const& child) {
        return child->UI_GetParentContainer() != view.get();
    };

    float push = 0; // by which those that follow move on
    float growthAcross = 0; // the most
    PointT<float> largest;
    PointT<float> extent;
    for (auto const& child : children) {
        if (hasLeft(child))
            continue;
        PointT<float> const oldSize = child->UI_GetLocalRectF(true).GetSize();
        RectT<float> const fit = Fit(*child, drawbot);
        largest = {std::max(largest.x, fit.Width()), std::max(largest.y, fit.Height())};

        PointT<float> const growth = fit.GetSize() - oldSize;
        PointT<float> const origin = fit.GetOrigin() + flow.GetPoint(push, 0.f);
        RectT<float> const frame(std::floor(origin.x), std::floor(origin.y), std::ceil(fit.Width()),
            std::ceil(fit.Height()));
        push += flow.GetLength(growth);
        growthAcross = std::max(growthAcross, flow.GetOther().GetLength(growth));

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
            RectT<float> const frame = child->UI_GetLocalRectF(true);
            utility::Axis const across = flow.GetOther();
            child->UI_SetLocalRectF(
                across.Place(frame, across.GetSpan(frame).first, across.GetLength(largest)));
        }
    }

    if (PointT<float> const growth = flow.GetPoint(push, growthAcross); growth != PointT<float>()) {
        RectT<float> const frame = view->UI_GetLocalRectF(true);
        PointT<float> const size = flags.IsSet(UI_LayoutView::kAutoLayoutMaintainMargins)
            ? frame.GetSize() + growth
            : extent;
        view->UI_SetLocalRectF({frame.Left(), frame.Top(), std::ceil(size.x), std::ceil(size.y)});
    }
}

} // namespace zylui::ui
