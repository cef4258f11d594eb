#pragma once

#include "zylui/ui/UI_Node.h"

namespace zylui::controls {

// An owner may take the items out of a control and make them anew. Who had the keys at one of them,
// or holds a button there, goes on at the new one that says the same; but not where another one
// says or said so, too.
//
// The control tells of each item that has gone, and of each that has come.
void HandleGoneItem(ui::UI_Node& control, ui::UI_Node& item);
void HandleNewItem(ui::UI_Node const& control);

void GoOnAtNewItems(); // when the owner is done, and before the next event

} // namespace zylui::controls
