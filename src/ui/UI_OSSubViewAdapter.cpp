#include "zylui/ui/UI_OSSubViewAdapter.h"

#include "zylcore/objects/ScIncDec.h"
#include "zylui/ui/OS_ViewContainer.h"

namespace zylui::ui {

using zylcore::geom::PixelRounding;

namespace {

enum class CutBy { kViews, kViewsAndWindows };

// The part of a node that those around it leave visible, in global coordinates
RectT<Long32> GetVisibleArea(UI_Node const* node, CutBy cutBy)
{
    RectT<float> area = node->UI_GetLocalRectF(false);
    for (; node; node = node->UI_GetParentNode()) {
        if (cutBy == CutBy::kViewsAndWindows || !node->UI_ReceivesEventsFromOS())
            area.Intersect(node->UI_GetLocalRectF(false));
        node->UI_GetSelfToParentMatrix().Transform(area);
    }
    return RectToWholePixels(area, PixelRounding::kOutward);
}

// When a control is added, the adapter places it at once.
class ControlContainer : public OS_ViewContainer {
public:
    ControlContainer()
        : OS_ViewContainer(/*doubleBuffered=*/false)
    {
    }
    bool Acc_IsAccessible() const override { return false; }
    void ChildAdded(boost::intrusive_ptr<UI_Node> child) override
    {
        OS_ViewContainer::ChildAdded(child);
        if (auto* const adapter = FindParentNodeOfType<UI_OSSubViewAdapter>(this, true))
            adapter->UI_DispatchNodeChange(kNodeChangeGeometry);
    }
};

} // namespace

UI_OSSubViewAdapter::UI_OSSubViewAdapter()
{
    UI_SetNodeID("UI_OSSubViewAdapter");
    UI_SetMatrixOnlyForChildren(true);
    boost::intrusive_ptr<UI_SubView> const transformContainer(new UI_SubView);
    transformContainer->UI_Show(true);
    transformContainer->ChildPushBack(new ControlContainer);
    ChildPushBack(transformContainer);
}

OS_Window* UI_OSSubViewAdapter::GetOSViewContainer() const
{
    return GetTransformContainer()->ChildGetAs<OS_Window>(0, false);
}

OS_Window* UI_OSSubViewAdapter::GetOSView() const
{
    return GetOSViewContainer()->ChildGetAs<OS_Window>(0, false);
}

bool UI_OSSubViewAdapter::HasOSChildView() const
{
    return ChildSize() > 0 && GetOSViewContainer()->ChildSize() > 0;
}

bool UI_OSSubViewAdapter::IsOSChildViewValid() const
{
    return HasOSChildView() && GetOSView()->GetPlatformWindow();
}

void UI_OSSubViewAdapter::UI_NodeChanged(NodeChange change)
{
    UI_SubView::UI_NodeChanged(change);
    if (change == kNodeChangeParent)
        SubViewParentChanged();
    if (change == kNodeChangeParent || change == kNodeChangeGeometry
        || change == kNodeChangeVisibility)
        SubViewParentTransformChanged();
}

void UI_OSSubViewAdapter::SubViewParentChanged()
{
    if (ChildSize() == 0)
        return;
    GetOSViewContainer()->UI_Show(false);
    GetOSViewContainer()->UI_SynchronizeParent();
}

void UI_OSSubViewAdapter::SubViewParentTransformChanged()
{
    if (mPlacing > 0 || !IsOSChildViewValid())
        return;
    zylcore::utility::ScIncDec<int> const placing(&mPlacing);
    OS_Window* const container = GetOSViewContainer();
    ScaleMatrixT<float> inverse = UI_GetSelfToRootMatrix(*this);
    bool shown = inverse.Invert(false) && UI_IsShown();
    if (shown && container->UI_GetParentOSNode())
        PlaceOSView(inverse.GetScale());

    UI_Node const* ancestor = UI_GetParentNode();
    for (; ancestor && !ancestor->UI_ReceivesEventsFromOS();
         ancestor = ancestor->UI_GetParentNode())
        shown = shown && ancestor->UI_IsShown();
    container->UI_Show(shown && ancestor);
}

void UI_OSSubViewAdapter::PlaceOSView(PointT<float> const& inverseScale)
{
    // Native windows are not scaled, and lie on whole pixels.
    UI_SetMatrix({{0, 0}, inverseScale});
    auto const whole =
        RectToWholePixels(UI_LocalToGlobalF(UI_GetLocalRectF(false)), PixelRounding::kInward);

    // Windows cut what is in them by themselves, and do not tell when they grow.
    RectT<Long32> const visible = whole.Intersection(GetVisibleArea(this, CutBy::kViews));

    UI_SubView* const transformContainer = GetTransformContainer();
    PointT<float> const distance =
        transformContainer->UI_GlobalToLocalF(PointT<float>(visible.GetOrigin()));
    transformContainer->UI_SetLocalRectF(
        {transformContainer->UI_GetLocalRectF(true).GetOrigin() + distance,
            PointT<float>(visible.GetSize())});

    // The container cuts the window, which stays where it is on the screen.
    OS_Window* const container = GetOSViewContainer();
    container->UI_SetLocalRect(container->UI_GetParentOSNode()->UI_GlobalToLocal(visible));
    GetOSView()->UI_SetLocalRect({whole.GetOrigin() - visible.GetOrigin(), whole.GetSize()});
}

RectT<Long32> UI_GetGlobalVisibleRect(OS_Window const* window)
{
    OS_Window const* const parent = window->UI_GetParentOSNode();
    if (!parent)
        return {};
    return parent->UI_LocalToGlobal(window->UI_GetLocalRect(true))
        .Intersection(GetVisibleArea(window->UI_GetParentNode(), CutBy::kViewsAndWindows));
}

} // namespace zylui::ui
