#include "CaptureKeeper.h"
#include "Cursor.h"
#include "Routing.h"
#include "zylui/resources/ResourceManager.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/UI_NodeManager.h"

namespace zylui::ui {

bool UI_Node::UI_DispatchCursor(
    PointT<float> const& point, Flags<unsigned char> modifiers, bool skipNativeChildren)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    UI_NodeManager const* const manager = UI_NodeManager::GetConst();
    if (manager && manager->IsZYLPopupMenuOnscreen())
        return false;
    if (UI_DispatchCapturedCursor(point, modifiers))
        return true;
    auto const offer = [&](UI_Node& node, UI_Node* target, PointT<float> const& position) {
        return node.UI_OfferCursor(target, position, modifiers);
    };
    HitResult_ const hit = OfferTowardsLeaf<HitResult_>(*this, point, skipNativeChildren, offer);
    return hit.consumed || OfferTowardsRoot(this, hit.target, point, offer);
}

bool UI_Node::UI_DispatchCapturedCursor(PointT<float> const& point, Flags<unsigned char> modifiers)
{
    UI_NodeManager const* const manager = UI_NodeManager::GetConst();
    boost::intrusive_ptr const capture =
        CaptureKeeper::Get().FindActive<InputCapture>(CaptureKeeper::kMouse);
    if (!capture || capture->IsMouseWheelCapture())
        return manager && manager->IsSuspendingMouseOverUpdates();

    PointT<float> local = point;
    if (UI_Node const* const node = capture->GetNode().get())
        local = ConvertPoint(point, *this, *node);
    if (!capture->DoCursor(local, modifiers))
        manager->GetResourceManager()->DisplayCursor(kArrowCursor);
    return true;
}

bool UI_Node::UI_OfferCursor(
    UI_Node* target, PointT<float> const& point, Flags<unsigned char> modifiers)
{
    bool stop = false;
    bool const answer = CallFunction(mCursorFunction, target, point, modifiers, stop);
    return stop ? answer : UI_DoCursor(target, point, modifiers);
}

} // namespace zylui::ui
