#include "zylui/toolbars/UI_ToolBarBase.h"

namespace zylui::controls {

UI_ToolBarBase::ClosingFunction UI_ToolBarBase::GetClosingFunction()
{
    return mClosingFunctions.Add(
        boost::make_shared<ClosingFunction::element_type>([this] { PopupWindowClosing(); }));
}

} // namespace zylui::controls
