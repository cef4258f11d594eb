#pragma once

#include <utility>

namespace zylui::controls {

// Answers what a host's function does, or false, an empty text and the like where there is none or
// an emptied one. As in SharedFunctions a copy runs, since a function may take itself away.
template <class Hook, class... Arguments>
typename Hook::element_type::result_type CallHook(Hook const& hook, Arguments&&... arguments)
{
    using Result = typename Hook::element_type::result_type;
    if (!hook || !*hook)
        return Result();
    auto const held = *hook;
    return held(std::forward<Arguments>(arguments)...);
}

} // namespace zylui::controls
