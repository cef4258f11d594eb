#pragma once

#include "zylui/ui/UI_Node.h"

// The first view of that type in the parent, at any depth, that the filter takes
template <class View, class Filter>
View* FindView(zylui::ui::UI_Container& parent, Filter const& filter)
{
    for (std::size_t i = 0; i < parent.ChildSize(); ++i) {
        auto const child = parent.ChildGet(i);
        auto* const view = dynamic_cast<View*>(child.get());
        if (view && filter(*view))
            return view;
        if (View* const found = FindView<View>(*child, filter))
            return found;
    }
    return nullptr;
}

template <class View> View* FindView(zylui::ui::UI_Container& parent)
{
    return FindView<View>(parent, [](View&) { return true; });
}
