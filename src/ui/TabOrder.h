#pragma once

#include "zylui/ui/UI_Node.h"

#include <functional>

namespace zylui::ui {

bool IsTabStop(UI_Node& node);

// Asks one node after the other, each before the nodes in it, in tab order or against it: from
// behind the start through the whole tree and around to the start again. Answers the first that is
// accepted. The function may change the tree.
boost::intrusive_ptr<UI_Node> FindInTabOrder(UI_Container::FocusDirection direction, int startIndex,
    UI_Container& start, std::function<bool(UI_Node&)> const& accepts);

// What UI_AdvanceFocus() does, but for the key that may have led to it
bool GiveFocusToNext(bool forward, int startIndex, UI_Container& start);

} // namespace zylui::ui
