#pragma once

#include "ui/FocusKeeper.h"
#include "zylcore/threads/Threads.h"

namespace zylui::controls {

// For a control whose focus changes while people hold it with a key. If that will be released
// elsewhere, the press ends. They go on when the owner only has it out of use for a moment.
template <class End> void EndHeldKey(ui::UI_Node& control, End const& end)
{
    auto const endElsewhere = [end, node = ui::WeakNode<ui::UI_Node>(&control)] {
        if (node && !node->UI_HasKeyboardFocus(/*leafOnly=*/false))
            end();
    };
    if (ui::FocusKeeper::Get().IsInterrupting(control))
        zylcore::threads::AsyncCallFromMainThread(endElsewhere);
    else
        endElsewhere();
}

} // namespace zylui::controls
