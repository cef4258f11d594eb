#pragma once

#include "zylui/lists/UI_MultiColumnTreeInnerView.h"

namespace zylui::controls {

// For tests of hosts
class ZYLUI_API UI_MCTTestingSupport {
public:
    // As a click on the row's triangle does. Nothing happens without one.
    static void ExpandCollapseRow(UI_MultiColumnTreeInnerView* view, UI_MultiColumnTreeRow* row,
        Flags<unsigned char> modifiers, bool expand);
};

} // namespace zylui::controls
