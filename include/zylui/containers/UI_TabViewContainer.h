#pragma once

#include "zylui/ui/UI_SubView.h"

namespace zylui::controls {

// The area that holds the pages, in the order of their tabs.
class ZYLUI_API UI_TabViewContainer : public ui::UI_SubView {
public:
    UI_TabViewContainer();
    ~UI_TabViewContainer() override;

    // UI_Node
    bool UI_WantsKeyboardFocus() const override;
};

} // namespace zylui::controls
