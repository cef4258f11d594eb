#pragma once

#include "zylui/ui/UI_Node.h"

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

// What changes when a state moves from one leaf with its ancestors to another: the parts of both
// paths below the nodes that they share.
struct PathChange {
    PathChange(UI_Node* oldLeaf, UI_Node* newLeaf)
        : oldPath(oldLeaf)
        , newPath(newLeaf)
    {
        auto const& from = oldPath.Get();
        auto const& to = newPath.Get();
        std::tie(firstLosing, firstGaining) =
            std::mismatch(from.begin(), from.end(), to.begin(), to.end());
    }

    HeldPath oldPath;
    HeldPath newPath;
    UI_Node::NodePath::const_iterator firstLosing;
    UI_Node::NodePath::const_iterator firstGaining;
};

} // namespace zylui::ui
