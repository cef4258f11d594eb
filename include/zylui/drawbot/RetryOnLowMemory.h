#pragma once

#include "zylcore/errors/ErrorManager.h"
#include "zylui/Export.h"

#include <boost/function.hpp>

#include <cstddef>

namespace zylui::drawbot {

// Tries the action again after each failure for which the manager could free memory. The last
// failure reaches the caller.
ZYLUI_API void RetryOnLowMemory(zylcore::config::ErrorManager& manager, std::size_t bytes,
    boost::function<void()> const& action, int attempts);

} // namespace zylui::drawbot
