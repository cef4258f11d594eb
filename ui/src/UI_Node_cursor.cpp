/*
 * Finds which node sets the mouse cursor for a point given in the starting node's coordinates. An
 * onscreen popup menu ends the search unhandled, and an active input capture takes it over.
 * Otherwise the hit path is walked down, nodes are asked from the deepest hit back up, and then
 * the starting node's ancestors are asked. With parent A, start B and hit child C, the order is C,
 * B, A, with C as target throughout.
 */
#include "Routing.h"
#include "zylui/resources/ResourceManager.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/UI_NodeManager.h"

namespace zylui::ui {

using zylcore::utility::HoldIfCounted;

bool UI_Node::UI_DispatchCursor(
    PointT<float> const& point, Flags<unsigned char> modifiers, bool skipNativeChildren)
{
    UI_NodeManager const* const manager = UI_NodeManager::GetConst();
    if (manager && manager->IsZYLPopupMenuOnscreen())
        return false;
    if (UI_DispatchCapturedCursor(point, modifiers))
        return true;
    HitResult const hit = UI_DispatchCursorTowardsLeaf(point, modifiers, skipNativeChildren);
    return hit.consumed || UI_DispatchCursorTowardsRoot(hit.target, point, modifiers);
}

bool UI_Node::UI_DispatchCapturedCursor(PointT<float> const& point, Flags<unsigned char> modifiers)
{
    UI_NodeManager const* const manager = UI_NodeManager::GetConst();
    auto const capture = manager ? manager->GetActiveInputCapture(nullptr) : nullptr;
    // True here ends the dispatch with the cursor left as it is while mouse-over updates are
    // suspended.
    if (!capture)
        return manager && manager->IsSuspendingMouseOverUpdates();

    PointT<float> local = point;
    if (UI_Node const* const node = capture->GetNode().get())
        local = ConvertPoint(point, *this, *node);
    if (!capture->DoCursor(local, modifiers))
        manager->GetResourceManager()->DisplayCursor(0); // the arrow
    // True even if the capture declined, so nodes under the pointer are not asked.
    return true;
}

UI_Node::HitResult UI_Node::UI_DispatchCursorTowardsLeaf(
    PointT<float> const& point, Flags<unsigned char> modifiers, bool skipNativeChildren)
{
    HitResult result = {false, this, HoldIfCounted(this)};
    // A filtering node is asked before its children, with a null target because no hit is known
    // yet. If it declines, it can be asked again below.
    if (mStateFlags.IsSet(kStateFiltersChildren) && UI_OfferCursor(nullptr, point, modifiers)) {
        result.consumed = true;
        return result;
    }

    PointT<float> inChild = point;
    auto const [hit, child] = GetChildHit(false, skipNativeChildren, &inChild);
    if (hit) {
        boost::intrusive_ptr<UI_Node> const node = *child;
        result = node->UI_DispatchCursorTowardsLeaf(inChild, modifiers, skipNativeChildren);
        if (result.consumed)
            return result;
    }
    result.consumed = UI_OfferCursor(result.target, point, modifiers);
    return result;
}

bool UI_Node::UI_DispatchCursorTowardsRoot(
    UI_Node* target, PointT<float> const& point, Flags<unsigned char> modifiers)
{
    PointT<float> position = point;
    UI_Node* node = this;
    auto keepAlive = HoldIfCounted(node);
    while (UI_Node* const parent = node->UI_GetParentNode()) {
        // Convert before stepping up, since the matrix belongs to the node being left.
        node->UI_GetSelfToParentMatrix().Transform(position);
        node = parent;
        keepAlive = HoldIfCounted(node);
        if (node->UI_OfferCursor(target, position, modifiers))
            return true;
    }
    return false;
}

bool UI_Node::UI_OfferCursor(
    UI_Node* target, PointT<float> const& point, Flags<unsigned char> modifiers)
{
    CursorFunction const custom = mCursorFunction; // it may replace itself
    if (custom && *custom) {
        bool stop = false;
        bool const answer = (*custom)(target, point, modifiers, stop);
        // Without stop, the custom answer is dropped and UI_DoCursor decides.
        if (stop)
            return answer;
    }
    return UI_DoCursor(target, point, modifiers);
}

bool UI_Node::UI_DoCursor(UI_Node*, PointT<float> const&, Flags<unsigned char>)
{
    return false;
}

} // namespace zylui::ui
