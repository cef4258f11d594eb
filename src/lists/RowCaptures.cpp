#include "zylui/lists/RowCaptures.h"

#include "KnownRow.h"
#include "ui/Presses.h"
#include "zylcore/objects/CheckedDynamicCast.h"
#include "zylui/lists/UI_MultiColumnTreeInnerView.h"

namespace zylui::controls {

using ui::PointerEvent;
using zylcore::utility::HoldIfCounted;

namespace {

boost::intrusive_ptr<UI_MultiColumnTreeInnerView> GetViewOf(ui::PointerCapture const& capture)
{
    return zylcore::utility::CheckedDynamicCast<UI_MultiColumnTreeInnerView>(
        capture.GetNode().get());
}

// How far the view goes along one axis, after a mouse beyond its ends
float GetScrollDistance(float mouse, float first, float last)
{
    constexpr float kMargin = 2;
    return mouse < first ? std::max(0.f, mouse) - first : std::max(0.f, mouse - last - kMargin);
}

} // namespace

// The frame

struct MarqueeSelectCapture::Places_ {
    std::vector<UI_MultiColumnTree::KnownRow_> selectedBefore;
    UI_MultiColumnTree::KnownRow_ beside; // where it begins, whatever comes or goes above
    PointT<float> begin; // from there
    PointT<float> mouse; // in the visible part
    RectT<float> followed; // what was in view as the frame went after it
};

MarqueeSelectCapture::MarqueeSelectCapture(
    UI_MultiColumnTreeInnerView* view, ui::MouseEvent const& press)
    : InputCapture(view, press)
    , mPlaces(std::make_unique<Places_>())
{
    auto const tree = HoldIfCounted(view->GetColumnTree());
    if (!tree)
        return;
    PointT<float> const begin = press.GetPosition();
    std::size_t const place = tree->mOpenedRows.FindAt(begin.y, tree->GetRowStep_());
    mPlaces->selectedBefore = tree->KnowSelection_();
    mPlaces->beside = tree->Know_(tree->mOpenedRows.GetRow(place));
    mPlaces->begin = begin - tree->GetOrigin_(mPlaces->beside.row).value_or(PointT<float>());
    mPlaces->mouse = tree->GetPositionInView_(press);
}

MarqueeSelectCapture::~MarqueeSelectCapture() = default;

boost::intrusive_ptr<UI_MultiColumnTreeInnerView> MarqueeSelectCapture::GetInnerView()
{
    return GetViewOf(*this);
}

void MarqueeSelectCapture::Begin()
{
    mTimerID = ui::UI_NodeManager::Get()->GetUniqueTimerID();
    GetInnerView()->UI_InstallTimer(/*seconds=*/0.05f, mTimerID);
}

bool MarqueeSelectCapture::DoMouseEvent(ui::MouseEvent const& event)
{
    auto const tree = HoldIfCounted(GetInnerView()->GetColumnTree());
    if (!event.IsAction(PointerEvent::kActionMove) || !tree)
        return false;
    mPlaces->mouse = tree->GetPositionInView_(event);
    Follow_(*tree);
    return false;
}

bool MarqueeSelectCapture::DoTimerNotify(Long32 id)
{
    auto const tree = HoldIfCounted(GetInnerView()->GetColumnTree());
    if (id != mTimerID)
        return false;
    bool const isBeyond =
        tree && !tree->GetScrollView()->GetViewableRectF().Contains(mPlaces->mouse);
    if (isBeyond && mPlaces->followed != tree->GetScrollView()->GetViewedContentRectF())
        Follow_(*tree);
    return true;
}

bool MarqueeSelectCapture::DoCursor(PointT<float> const& point, Flags<unsigned char> modifiers)
{
    UI_MultiColumnTree const* const tree = GetInnerView()->GetColumnTree();
    auto const hook = tree ? tree->GetCursorOverrideFxn() : nullptr;
    return !hook || !*hook || CallFunction(hook, point, modifiers, UI_MultiColumnTree::MarqueeHint);
}

void MarqueeSelectCapture::End()
{
    auto const view = GetInnerView();
    view->UI_RemoveTimer(mTimerID);
    view->SetMarqueeRect(/*show=*/false, {});
    auto const tree = HoldIfCounted(view->GetColumnTree());
    if (HasBeenCancelled() && tree)
        tree->ReplaceSelection_(tree->Find_(mPlaces->selectedBefore));
}

void MarqueeSelectCapture::Follow_(UI_MultiColumnTree& tree)
{
    Places_& places = *mPlaces;
    if (TreeRowP const row = tree.Find_(places.beside))
        places.beside.row = row;
    auto const beside = tree.GetOrigin_(places.beside.row);
    RectT<float> viewed = tree.GetScrollView()->GetViewedContentRectF();
    places.followed = viewed; // a mouse that rests changes nothing where that doesn't scroll
    PointT<float> const mouse = viewed.GetOrigin() + places.mouse;
    PointT<float> const corners[] = {
        beside ? *beside + places.begin : GetInitialMouseEvent().GetPosition(), mouse};
    PointT<float> const distance(GetScrollDistance(mouse.x, viewed.Left(), viewed.Right()),
        GetScrollDistance(mouse.y, viewed.Top(), viewed.Bottom()));
    if (distance != PointT<float>())
        tree.GetScrollView()->ScrollIntoView(viewed.Offset(distance), /*updateNow=*/true);
    GetInnerView()->SetMarqueeRect(/*show=*/true, zylcore::geom::BoundingRect(corners, 2));
}

// Rows

RowDragCapture::RowDragCapture(UI_MultiColumnTreeInnerView* view, ui::MouseEvent const& press)
    : InputCapture(view, press)
{
    if (UI_MultiColumnTree const* const tree = view->GetColumnTree())
        mStart = tree->GetPositionInView_(press);
}

boost::intrusive_ptr<UI_MultiColumnTreeInnerView> RowDragCapture::GetInnerView()
{
    return GetViewOf(*this);
}

bool RowDragCapture::DoMouseEvent(ui::MouseEvent const& event)
{
    auto const view = GetInnerView();
    UI_MultiColumnTree const* const tree = view->GetColumnTree();
    if (!tree)
        return false;
    bool const isFar = ui::IsDrag(tree->GetPositionInView_(event) - mStart);
    if (event.IsAction(PointerEvent::kActionMove) && isFar && !mDragStarted) {
        mDragStarted = true;
        ui::UI_NodeManager::Get()->EndInputCapture(/*cancel=*/false);
    } else if (event.IsAction(PointerEvent::kActionUp)) {
        view->UI_DoMouseEvent(view.get(), event);
    }
    return false;
}

bool RowDragCapture::DoCursor(PointT<float> const& point, Flags<unsigned char> modifiers)
{
    UI_MultiColumnTree const* const tree = GetInnerView()->GetColumnTree();
    return tree
        && CallFunction(
            tree->GetCursorOverrideFxn(), point, modifiers, UI_MultiColumnTree::RowDragHint);
}

void RowDragCapture::End()
{
    auto const tree = HoldIfCounted(GetInnerView()->GetColumnTree());
    if (!mDragStarted || !tree)
        return;
    tree->mPlaces->isPressed = false; // the drop lets it go
    if (tree->Find_(tree->mPlaces->clicked)) // or the selected rows are others
        tree->OnSelectedRowsBeingDragged(GetPreviousMouseEvent());
}

} // namespace zylui::controls
