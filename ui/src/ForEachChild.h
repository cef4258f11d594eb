#pragma once

#include "zylui/ui/UI_Node.h"

namespace zylui::ui {

// Visits the children in order. The visitor may add and remove some, or destroy the container's
// node.
template <class Visitor> void ForEachChild(UI_Container& container, Visitor visit)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(container.GetAsANode());
    std::size_t index = 0;
    while (index < container.ChildSize()) {
        boost::intrusive_ptr<UI_Node> const child = container.ChildBegin()[std::ptrdiff_t(index)];
        visit(*child);
        if (child->UI_GetParentContainer() == &container)
            ++index; // else the next one has moved up
    }
}

} // namespace zylui::ui
