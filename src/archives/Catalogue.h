#pragma once

namespace zylui::ui {

// Makes the adapters of the library's own controls, which register themselves.
void MakeCatalogue();

} // namespace zylui::ui
