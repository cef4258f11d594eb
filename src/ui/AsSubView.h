#pragma once

#include "zylui/ui/UI_SubView.h"

namespace zylui::ui {

// Only sub-views say that they are one, so the slower check by type is not needed.
template <class View, class Node> View* AsSubView(Node* node)
{
    return node && node->UI_IsSubView() ? static_cast<View*>(node) : nullptr;
}

} // namespace zylui::ui
