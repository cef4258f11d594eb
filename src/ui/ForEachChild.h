#pragma once

#include "zylcore/errors/ErrorManager.h"
#include "zylui/ui/UI_Node.h"

#include <boost/container/small_vector.hpp>

namespace zylui::ui {

// Visits the children that the container has now, in order, but none that left it meanwhile. The
// visitor may move, add and remove any, or destroy the container's node. What it throws is reported
// and keeps none of the others from their visit.
template <class Visitor> void ForEachChild(UI_Container& container, Visitor visit)
{
    if (container.ChildSize() == 0)
        return;
    auto const keepAlive = zylcore::utility::HoldIfCounted(container.GetAsANode());
    boost::container::small_vector<boost::intrusive_ptr<UI_Node>, 16> const children(
        container.ChildBegin(), container.ChildEnd());
    for (auto const& child : children) {
        if (child->UI_GetParentContainer() == &container)
            zylcore::config::ErrorManager::Get().Run([&] { visit(*child); });
    }
}

} // namespace zylui::ui
