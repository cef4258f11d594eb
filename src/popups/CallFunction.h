#pragma once

namespace zylui::controls {

// Calls a function of the owner's, if there is one. It may replace itself while it runs.
template <class Function, class... Arguments>
void CallFunction(Function const& function, Arguments&... arguments)
{
    if (Function const held = function)
        held(arguments...);
}

} // namespace zylui::controls
