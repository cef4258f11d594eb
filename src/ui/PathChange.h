#pragma once

#include "FocusKeeper.h"

#include <algorithm>

namespace zylui::ui {

// A path whose nodes stay alive while their handlers run. A node under construction cannot be held,
// and needs not be.
class HeldPath {
public:
    explicit HeldPath(UI_Node* leaf)
        : mNodes(leaf ? leaf->UI_GetNodeParents() : UI_Node::NodePath())
    {
        for (UI_Node* const node : mNodes)
            mHolds.push_back(zylcore::utility::HoldIfCounted(node));
    }

    UI_Node::NodePath const& Get() const { return mNodes; }

private:
    UI_Node::NodePath mNodes;
    std::vector<boost::intrusive_ptr<UI_Node>> mHolds;
};

// What gets or loses a state, such as the focus, that moves between a leaf and another one: the
// nodes around the leaf, from the root down, that are not around the other one, too.
struct PathChange {
    PathChange(UI_Node* leafOfPath, UI_Node const* other)
        : path(leafOfPath)
        , leaf(leafOfPath)
    {
        auto const first = std::partition_point(path.Get().begin(), path.Get().end(),
            [=](UI_Node* node) { return Concerns(other, node, /*includeDescendants=*/true); });
        nodes.assign(first, path.Get().end());
        leafOnly = nodes.empty();
        if (leafOnly && leaf)
            nodes.push_back(leaf);
    }

    HeldPath const path;
    UI_Node::NodePath nodes;
    UI_Node* leaf;
    bool leafOnly; // the other one lies in it or around it, so it keeps the state
};

} // namespace zylui::ui
