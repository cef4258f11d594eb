#pragma once

namespace zylui::controls {

inline void GoOnAtNewItems() { } // nobody does

} // namespace zylui::controls
