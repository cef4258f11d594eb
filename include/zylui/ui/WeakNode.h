#pragma once

#include "zylui/ui/UI_Node.h"

namespace zylui::ui {

// Knows a node that others keep, and that it is gone: from the beginning of its end, this is null.
// Whoever calls out while using the node holds it with an intrusive_ptr, as everywhere.
template <class Node> class WeakNode {
public:
    WeakNode() = default;
    WeakNode(Node* node)
        : mNode(node)
    {
        if (node)
            mLife = node->UI_GetLife();
    }

    Node* Get() const { return mLife.expired() || mNode->IsBeingDeleted() ? nullptr : mNode; }
    Node* operator->() const { return Get(); }
    explicit operator bool() const { return Get() != nullptr; }

private:
    Node* mNode = nullptr;
    boost::weak_ptr<void> mLife;
};

} // namespace zylui::ui
