#pragma once

#include "zylui/ui/UI_SubView.h"

namespace zylui::ui {

// A new child in view, with its place in the parent. Later is early enough for one that is laid
// out.
template <class Node>
boost::intrusive_ptr<Node> AddShown(
    UI_Container& parent, Node* child, RectT<float> const& frame = RectT<float>())
{
    boost::intrusive_ptr<Node> added(child);
    child->UI_SetLocalRectF(frame);
    child->UI_Show(true);
    parent.ChildPushBack(added);
    return added;
}

} // namespace zylui::ui
