#include "zylui/ui/UI_OSSubViewAdapter.h"

#include "NativeInView.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylui/ui/OS_ViewContainer.h"

namespace zylui::ui {

using zylcore::geom::PixelRounding;

namespace {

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
    bool const hasSize = inverse.Invert(false);
    if (hasSize && !UI_GetLocalRectF(false).IsEmpty() && container->UI_GetParentOSNode())
        PlaceOSView_(inverse.GetScale());
    container->UI_Show(hasSize && IsShownInWindow(*this));
}

void UI_OSSubViewAdapter::PlaceOSView_(PointT<float> const& inverseScale)
{
    // Native windows are not scaled, and lie on whole pixels.
    UI_SetMatrix({{0, 0}, inverseScale});
    auto const whole =
        RectToWholePixels(UI_LocalToGlobalF(UI_GetLocalRectF(false)), PixelRounding::kInward);

    // Windows cut what is in them by themselves, and do not tell when they grow.
    OS_Window* const container = GetOSViewContainer();
    OS_Window const* const window = container->UI_GetParentOSNode();
    auto const visible = whole.Intersection(window->UI_LocalToGlobal(
        RectToWholePixels(GetVisibleArea(*this, window), PixelRounding::kOutward)));

    UI_SubView* const transformContainer = GetTransformContainer();
    PointT<float> const distance =
        transformContainer->UI_GlobalToLocalF(PointT<float>(visible.GetOrigin()));
    transformContainer->UI_SetLocalRectF(
        {transformContainer->UI_GetLocalRectF(true).GetOrigin() + distance,
            PointT<float>(visible.GetSize())});

    // The container cuts the window, which stays where it is on the screen.
    container->UI_SetLocalRect(window->UI_GlobalToLocal(visible));
    GetOSView()->UI_SetLocalRect({whole.GetOrigin() - visible.GetOrigin(), whole.GetSize()});
}

RectT<Long32> UI_GetGlobalVisibleRect(OS_Window const* window)
{
    OS_Window const* const parent = window->UI_GetParentOSNode();
    if (!parent)
        return {};
    return window->UI_GetGlobalStructureRect().Intersection(RectToWholePixels(
        GetVisibleArea(*window->UI_GetParentNode(), nullptr), PixelRounding::kOutward));
}

} // namespace zylui::ui
