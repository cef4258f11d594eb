#pragma once

#include "zylui/ui/UI_Node.h"

namespace zylui::ui {

// Gives a child, or nobody, one of two roles in a container, such as that of a splitter's upper
// pane. Who had it leaves. Those who hear of that may take the child out again, or give the role to
// another one, who then keeps it.
template <class Node>
void GiveRole(UI_Container& container, boost::intrusive_ptr<Node>& role,
    boost::intrusive_ptr<Node>& otherRole, boost::intrusive_ptr<Node> const& child,
    std::size_t index)
{
    auto const old = std::exchange(role, nullptr);
    if (old != child)
        container.ChildRemove(old);
    if (!child || role)
        return;
    if (otherRole == child)
        otherRole = nullptr; // it changes sides
    container.ChildPushBack(child);
    if (child->UI_GetParentContainer() != &container)
        return;
    if (index + 1 < container.ChildSize())
        container.ChildInsert(index, child); // which moves it
    if (!role)
        role = child;
    else if (role != child)
        container.ChildRemove(child);
}

} // namespace zylui::ui
