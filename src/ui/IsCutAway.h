#pragma once

namespace zylui::ui {

class UI_Node;

// Nothing of it shows in the views around it: it is scrolled out of view, for one.
bool IsCutAway(UI_Node const& node);

} // namespace zylui::ui
