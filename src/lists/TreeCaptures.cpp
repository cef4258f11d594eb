#include "TreeCaptures.h"

#include "CallHook.h"
#include "Presses.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/ui/UI_NodeManager.h"

namespace zylui::controls {

namespace {

struct Span {
    float first, last;
};

// How far the view goes along one axis: after the mouse, else back to where the marquee begins.
float GetScrollDistance(Span marquee, Span view, bool& hold)
{
    constexpr float kMargin = 2;

    float const beyond = marquee.last - view.last - kMargin;
    if (beyond > 0 && !hold)
        return beyond;
    bool const goesBack = view.first - marquee.first > -kMargin;
    float const way = goesBack ? std::max(0.f, marquee.first) - view.first : 0;
    hold = way != 0;
    return way;
}

} // namespace

MarqueeSelectCapture::MarqueeSelectCapture(UI_MultiColumnTreeInnerView* view,
    ui::MouseEvent const& press, TreeRowList const& selectedBefore)
    : InputCapture(view, press)
    , mSelectedBefore(selectedBefore)
{
}

boost::intrusive_ptr<UI_MultiColumnTreeInnerView> MarqueeSelectCapture::GetInnerView() const
{
    return zylcore::utility::CheckedDynamicCast<UI_MultiColumnTreeInnerView>(GetNode().get());
}

bool MarqueeSelectCapture::DoMouseEvent(ui::MouseEvent const& event)
{
    auto const view = GetInnerView();
    auto const tree = zylcore::utility::HoldIfCounted(view->GetColumnTree());
    if (!event.IsAction(ui::PointerEvent::kActionMove) || !tree)
        return false;

    PointT<float> const corners[] = {GetInitialMouseEvent().GetPosition(), event.GetPosition()};
    RectT<float> const marquee = zylcore::geom::BoundingRect(corners, 2);
    RectT<float> viewed = tree->GetScrollView()->GetViewedContentRectF();
    PointT<float> const distance(GetScrollDistance({marquee.Left(), marquee.Right()},
                                     {viewed.Left(), viewed.Right()}, mHorizontalScrollHold),
        GetScrollDistance({marquee.Top(), marquee.Bottom()}, {viewed.Top(), viewed.Bottom()},
            mVerticalScrollHold));
    if (distance != PointT<float>())
        tree->GetScrollView()->ScrollIntoView(viewed.Offset(distance), /*updateNow=*/true);
    view->SetMarqueeRect(/*show=*/true, marquee);
    return false;
}

void MarqueeSelectCapture::End()
{
    auto const view = GetInnerView();
    view->SetMarqueeRect(/*show=*/false, {});
    auto const tree = zylcore::utility::HoldIfCounted(view->GetColumnTree());
    if (HasBeenCancelled() && tree)
        tree->ReplaceSelection(mSelectedBefore);
}

bool MarqueeSelectCapture::DoCursor(PointT<float> const& point, Flags<unsigned char> modifiers)
{
    UI_MultiColumnTree const* const tree = GetInnerView()->GetColumnTree();
    auto const hook = tree ? tree->GetCursorOverrideFxn() : nullptr;
    return !hook || !*hook || CallHook(hook, point, modifiers, UI_MultiColumnTree::MarqueeHint);
}

// Dragging rows

RowDragCapture::RowDragCapture(
    UI_MultiColumnTreeInnerView* view, ui::MouseEvent const& press, PointT<float> const& start)
    : InputCapture(view, press)
    , mStart(start)
{
}

boost::intrusive_ptr<UI_MultiColumnTreeInnerView> RowDragCapture::GetInnerView() const
{
    return zylcore::utility::CheckedDynamicCast<UI_MultiColumnTreeInnerView>(GetNode().get());
}

bool RowDragCapture::DoMouseEvent(ui::MouseEvent const& event)
{
    auto const view = GetInnerView();
    UI_MultiColumnTree const* const tree = view->GetColumnTree();
    if (!tree)
        return false;
    bool const isFar = IsDrag(tree->GetPositionInView(event) - mStart);
    if (event.IsAction(ui::PointerEvent::kActionMove) && isFar && !mDragStarted) {
        mDragStarted = true;
        ui::UI_NodeManager::Get()->EndInputCapture(/*cancel=*/false);
    } else if (event.IsAction(ui::PointerEvent::kActionUp)) {
        view->UI_DoMouseEvent(view.get(), event);
    }
    return false;
}

void RowDragCapture::End()
{
    auto const tree = zylcore::utility::HoldIfCounted(GetInnerView()->GetColumnTree());
    if (mDragStarted && tree)
        tree->OnSelectedRowsBeingDragged(GetPreviousMouseEvent());
}

bool RowDragCapture::DoCursor(PointT<float> const& point, Flags<unsigned char> modifiers)
{
    UI_MultiColumnTree const* const tree = GetInnerView()->GetColumnTree();
    return tree
        && CallHook(
            tree->GetCursorOverrideFxn(), point, modifiers, UI_MultiColumnTree::RowDragHint);
}

} // namespace zylui::controls
