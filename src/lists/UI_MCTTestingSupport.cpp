#include "zylui/lists/UI_MCTTestingSupport.h"

#include "zylui/controls/ControlMessages.h"

namespace zylui::controls {

void UI_MCTTestingSupport::ExpandCollapseRow(UI_MultiColumnTreeInnerView* view,
    UI_MultiColumnTreeRow* row, Flags<unsigned char> modifiers, bool expand)
{
    UI_DisclosureTriangleButton* const spinner = view && row ? row->GetSpinner_() : nullptr;
    if (!spinner)
        return;
    spinner->SetValue(expand ? kButtonOn : kButtonOff);
    UI_ButtonChangedMessage message(modifiers, *spinner);
    view->OnSpinButtonChanged(&message);
}

} // namespace zylui::controls
