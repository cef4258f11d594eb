#pragma once

#include "zylui/themes/Theme.h"

namespace zylui::ui {

// Nodes that asked another one for the default theme ask this when that has gone.
boost::intrusive_ptr<Theme> SupplyDefaultTheme();

} // namespace zylui::ui
