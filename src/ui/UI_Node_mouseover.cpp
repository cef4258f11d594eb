#include "PathChange.h"
#include "Routing.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/UI_NodeManager.h"

#include <optional>

namespace zylui::ui {

using zylcore::config::ErrorManager;

UI_Node* UI_Node::UI_GetMouseOverLeafNode()
{
    UI_NodeManager const* const manager = UI_NodeManager::GetConst();
    return manager ? manager->GetMouseOverLeafNode() : nullptr;
}

bool UI_Node::UI_IsMouseOver(bool leafOnly) const
{
    return mStateFlags.IsSet(kStateMouseOver) && (!leafOnly || UI_GetMouseOverLeafNode() == this);
}

void UI_Node::UI_UpdateMouseOverState(MouseEvent const& event)
{
    MouseEvent copy(event);
    UI_Node* const proxy = UI_GetPointerProxy(&copy);
    UI_DispatchMouseOverStateToTarget(proxy, copy);
}

void UI_Node::UI_DispatchMouseOverStateToTarget(UI_Node* node, MouseEvent const& event)
{
    UI_NodeManager const* const manager = UI_NodeManager::GetConst();
    if (!manager || manager->IsSuspendingMouseOverUpdates())
        return;

    PointT<float> point = event.GetPosition();
    auto const [hit, child] = node->GetChildHit(true, false, &point);
    UI_Node* const leaf = hit ? child->get() : node;
    if (leaf == manager->GetMouseOverLeafNode() && !manager->mMouseOverIsInherited)
        return;
    MouseEvent global(event);
    global.SetPosition(node->UI_LocalToGlobalF(event.GetPosition()));
    leaf->UI_SetMouseOverLeafNode(global);
}

void UI_Node::UI_SetMouseOverLeafNode(MouseEvent const& event)
{
    UI_NodeManager* const manager = UI_NodeManager::Get();
    UI_Node* oldLeaf = manager->GetMouseOverLeafNode();
    if (oldLeaf == this)
        oldLeaf = nullptr; // it has yet to hear of the mouse
    manager->mMouseOverIsInherited = false;

    {
        PathChange const losing(oldLeaf, this);
        PathChange const gaining(this, oldLeaf);
        // Handlers may remove nodes or throw: the leaf is then the deepest node that was reached.
        zylcore::utility::ScAtEnd const update([=] {
            UI_Node* leaf = manager->GetMouseOverLeafNode();
            while (leaf && !leaf->mStateFlags.IsSet(kStateMouseOver))
                leaf = leaf->UI_GetParentNode();
            manager->SetMouseOverLeafNode(leaf);
        });
        manager->SetMouseOverLeafNode(this);
        manager->SetMouseOverRootNode(UI_GetRootNode());
        UI_SetMouseOverState(false, &event, losing);
        if (manager->GetMouseOverLeafNode() == this)
            UI_SetMouseOverState(true, &event, gaining);
    }
    UI_UpdateToolTipsAfterMouseOverChange();
}

// The event's position is on the screen.
void UI_Node::UI_SetMouseOverState(bool over, MouseEvent const* event, PathChange const& path)
{
    NodePath changed;
    for (UI_Node* const node : path.nodes) {
        bool const isLeaf = node == path.leaf;
        if (!isLeaf && node->mStateFlags.IsSet(kStateMouseOver) == over)
            continue;
        changed.push_back(node);
        if (node->UI_InvalidateOnMouseOverChange(isLeaf))
            node->UI_InvalidateAll();
        if (path.leafOnly)
            continue;
        node->mStateFlags.Set(kStateMouseOver, over);
        if (!over && event) {
            MouseEvent local(*event);
            local.SetPosition(ScreenToNode(event->GetPosition(), *node));
            // Whatever it throws, the mouse leaves the others, too.
            ErrorManager::Get().Run([&] { UI_DispatchPointerEventToLeaf(node, node, local); });
        }
    }
    for (UI_Node* const node : changed)
        ErrorManager::Get().Run([&] { node->UI_MouseOverChanged(); });
}

void UI_Node::UI_MouseExited(MouseEvent const* event, UI_Node* window)
{
    if (!event)
        return UI_DispatchMouseExitedToTarget(window->UI_GetPointerProxy(nullptr), nullptr);
    MouseEvent moved(*event);
    UI_DispatchMouseExitedToTarget(window->UI_GetPointerProxy(&moved), &moved);
}

void UI_Node::UI_DispatchMouseExitedToTarget(UI_Node* node, MouseEvent const* event)
{
    UI_NodeManager* const manager = UI_NodeManager::Get();
    UI_Node* const leaf = UI_GetMouseOverLeafNode();
    if (!Concerns(leaf, node, /*includeDescendants=*/true)
        || manager->IsSuspendingMouseOverUpdates())
        return;

    PathChange const losing(leaf, node->UI_GetParentNode());
    manager->InheritMouseOver_(node->UI_GetParentNode());
    auto global = event ? std::optional(*event) : std::nullopt;
    if (global)
        global->SetPosition(node->UI_LocalToGlobalF(event->GetPosition()));
    UI_SetMouseOverState(false, global ? &*global : nullptr, losing);
    UI_UpdateToolTipsAfterMouseOverChange();
}

void UI_Node::UI_InvalidateMouseOverNodes()
{
    for (UI_Node* node = UI_GetMouseOverLeafNode(); node; node = node->UI_GetParentNode()) {
        if (node->UI_InvalidateOnMouseOverChange(false)
            || node->UI_InvalidateOnMouseOverChange(true))
            node->UI_InvalidateAll();
    }
}

} // namespace zylui::ui
