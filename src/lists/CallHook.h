#pragma once

#include "zylcore/objects/SharedFunctions.h"

namespace zylui::controls {

template <class Hook, class... Arguments> auto CallHook(Hook const& hook, Arguments&&... arguments)
{
    return zylcore::utility::SharedFunctions<Hook>::CallOne(
        hook, std::forward<Arguments>(arguments)...);
}

} // namespace zylui::controls
