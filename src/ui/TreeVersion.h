#pragma once

namespace zylui::ui {

// Rises when a child list changes, and when an object tells assistive programs that it did.
inline unsigned long long treeVersion = 0;

} // namespace zylui::ui
