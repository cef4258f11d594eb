#pragma once

#include <utility>

namespace zylui::controls {

// What a host's function answers, or `otherwise` where there is none or an emptied one. As in
// SharedFunctions a copy runs, since a function may take itself away.
template <class Result, class Hook, class... Arguments>
Result AskHook(Hook const& hook, Result otherwise, Arguments&&... arguments)
{
    if (!hook || !*hook)
        return otherwise;
    auto const held = *hook;
    return held(std::forward<Arguments>(arguments)...);
}

} // namespace zylui::controls
