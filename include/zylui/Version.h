#pragma once

#include "zylui/Export.h"

#include "zylcore/Types.h"

namespace zylui::config {

// The version and the name of the release, such as "2.0.0.Juniper".
ZYLUI_API zylcore::UTF16String GetVersionString();

} // namespace zylui::config
