/*
 * Hands out a callback that leads to this bar's PopupWindowClosing().
 */
#include "zylui/toolbars/UI_ToolBarBase.h"

namespace zylui::controls {

UI_ToolBarBase::ClosingFunction UI_ToolBarBase::GetClosingFunction()
{
    return mHeard.Add([this] { PopupWindowClosing(); });
}

} // namespace zylui::controls
