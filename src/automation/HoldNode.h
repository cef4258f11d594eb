#pragma once

#include "zylui/ui/UI_Node.h"

namespace zylui::automateui {

// For callers that take counted nodes: a host's window may live on its stack, where nobody counts.
template <class Node> boost::intrusive_ptr<Node> HoldNode(Node& node)
{
    if (node.GetReferenceCount() == 0)
        node.SetNeverDelete();
    return &node;
}

} // namespace zylui::automateui
