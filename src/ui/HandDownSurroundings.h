#pragma once

namespace zylui::ui {

// Tells drawing and resources, which know no nodes, what they need of the present node manager.
void HandDownSurroundings();

} // namespace zylui::ui
