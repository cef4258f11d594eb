#pragma once

namespace zylui::ui {

// A colour by its number in the theme
using UI_Color = unsigned long long;

} // namespace zylui::ui
