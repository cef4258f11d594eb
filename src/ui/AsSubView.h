#pragma once

#include "zylui/ui/UI_SubView.h"

namespace zylui::ui {

// The node as a UI_SubView, or null. UI_IsSubView() makes this quicker than a dynamic_cast.
template <class View, class Node> View* AsSubView(Node* node)
{
    return node && node->UI_IsSubView() ? static_cast<View*>(node) : nullptr;
}

} // namespace zylui::ui
