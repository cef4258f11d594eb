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
    HitResult_ const hit = UI_OfferCursorTowardsLeaf_(point, modifiers, skipNativeChildren);
    return hit.consumed || UI_DispatchCursorTowardsRoot(hit.target, point, modifiers);
}

UI_Node::HitResult_ UI_Node::UI_OfferCursorTowardsLeaf_(
    PointT<float> const& point, Flags<unsigned char> modifiers, bool skipNativeChildren)
{
    return OfferTowardsLeaf<HitResult_>(*this, point, skipNativeChildren,
        [=](UI_Node& node, UI_Node* target, PointT<float> const& position) {
            return node.UI_OfferCursor(target, position, modifiers);
        });
}

std::pair<bool, UI_Node*> UI_Node::UI_DispatchCursorTowardsLeaf(
    PointT<float> const& point, Flags<unsigned char> modifiers, bool skipNativeChildren)
{
    HitResult_ const hit = UI_OfferCursorTowardsLeaf_(point, modifiers, skipNativeChildren);
    return {hit.consumed, hit.target};
}

bool UI_Node::UI_DispatchCursorTowardsRoot(
    UI_Node* target, PointT<float> const& point, Flags<unsigned char> modifiers)
{
    return OfferTowardsRoot(
        this, target, point, [=](UI_Node& node, UI_Node* deepest, PointT<float> const& position) {
            return node.UI_OfferCursor(deepest, position, modifiers);
        });
}

bool UI_Node::UI_DispatchCapturedCursor(PointT<float> const& point, Flags<unsigned char> modifiers)
{
    UI_NodeManager const* const manager = UI_NodeManager::GetConst();
    boost::intrusive_ptr const capture =
        CaptureKeeper::Get().FindActive<InputCapture>(CaptureKeeper::kMouse);
    if (capture) {
        UI_Node const* const node = capture->GetNode().get();
        if (capture->DoCursor(node ? ConvertPoint(point, *this, *node) : point, modifiers))
            return true;
    }
    if (!capture || capture->IsMouseWheelCapture()) // with which the mouse goes on as usual
        return manager && manager->IsSuspendingMouseOverUpdates();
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
