#pragma once

#include "zylui/ui/OS_ViewContainer.h"

namespace zylui::controls {

// The background and the frame of a UI_IconFlyoutMenu, with the rows in it.
class ZYLUI_API IconFlyoutMenuItemContainer : public ui::OS_ViewContainer {
public:
    IconFlyoutMenuItemContainer();

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;

    // AccessibleObject
    bool Acc_IsAccessible() const override { return false; }
};

} // namespace zylui::controls
