#pragma once

#include "Settings.h"
#include "ShotList.h"
#include "zylui/ui/UI_Node.h"

namespace shotlist {

// Writes the list as a web page, on a thread of its own. Meanwhile people see how far it is, and
// can cancel it.
void Export(zylui::ui::UI_Node& parent, Scenes const& scenes, Settings const& settings,
    std::wstring const& path);

} // namespace shotlist
