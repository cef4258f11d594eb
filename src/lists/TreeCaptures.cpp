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
    , mView(view)
    , mSelectedBefore(selectedBefore)
{
}

bool MarqueeSelectCapture::DoMouseEvent(ui::MouseEvent const& event)
{
    auto const tree = zylcore::utility::HoldIfCounted(mView->GetColumnTree());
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
    mView->SetMarqueeRect(/*show=*/true, marquee);
    return false;
}

void MarqueeSelectCapture::End()
{
    mView->SetMarqueeRect(/*show=*/false, {});
    auto const tree = zylcore::utility::HoldIfCounted(mView->GetColumnTree());
    if (HasBeenCancelled() && tree)
        tree->ReplaceSelection(mSelectedBefore);
}

bool MarqueeSelectCapture::DoCursor(PointT<float> const& point, Flags<unsigned char> modifiers)
{
    UI_MultiColumnTree const* const tree = mView->GetColumnTree();
    auto const hook = tree ? tree->GetCursorOverrideFxn() : nullptr;
    return !hook || !*hook || CallHook(hook, point, modifiers, UI_MultiColumnTree::MarqueeHint);
}

// Dragging rows

RowDragCapture::RowDragCapture(
    UI_MultiColumnTreeInnerView* view, ui::MouseEvent const& press, PointT<float> const& start)
    : InputCapture(view, press)
    , mView(view)
    , mStart(start)
{
}

bool RowDragCapture::DoMouseEvent(ui::MouseEvent const& event)
{
    UI_MultiColumnTree const* const tree = mView->GetColumnTree();
    if (!tree)
        return false;
    bool const isFar = IsDrag(tree->GetPositionInView(event) - mStart);
    if (event.IsAction(ui::PointerEvent::kActionMove) && isFar && !mDragStarted) {
        mDragStarted = true;
        ui::UI_NodeManager::Get()->EndInputCapture(/*cancel=*/false);
    } else if (event.IsAction(ui::PointerEvent::kActionUp)) {
        mView->UI_DoMouseEvent(mView, event);
    }
    return false;
}

void RowDragCapture::End()
{
    auto const tree = zylcore::utility::HoldIfCounted(mView->GetColumnTree());
    if (mDragStarted && tree)
        tree->OnSelectedRowsBeingDragged(GetPreviousMouseEvent());
}

bool RowDragCapture::DoCursor(PointT<float> const& point, Flags<unsigned char> modifiers)
{
    UI_MultiColumnTree const* const tree = mView->GetColumnTree();
    return tree
        && CallHook(
            tree->GetCursorOverrideFxn(), point, modifiers, UI_MultiColumnTree::RowDragHint);
}

} // namespace zylui::controls
