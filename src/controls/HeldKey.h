#pragma once

#include "ui/FocusKeeper.h"

namespace zylui::controls {

// For a control whose focus changes while people hold it with a key. If that will be released
// elsewhere, the press ends. They go on when the owner only has it out of use for a moment.
template <class End> void EndHeldKey(ui::UI_Node& control, End const& end)
{
    auto const isBack = [&control] { return control.UI_HasKeyboardFocus(/*leafOnly=*/false); };
    if (!isBack())
        ui::FocusKeeper::Get().CallWhenLeft(control, isBack, end);
}

} // namespace zylui::controls
