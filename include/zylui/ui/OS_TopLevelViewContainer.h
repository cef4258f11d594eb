#pragma once

#include "zylui/ui/OS_ViewContainer.h"

namespace zylui::ui {

// The view container of a top-level window, in which Tab moves the focus. Its ground is the host's,
// who paints it in UI_Draw(), as in Host.h of the examples.
class ZYLUI_API OS_TopLevelViewContainer : public OS_ViewContainer {
public:
    using OS_ViewContainer::OS_ViewContainer;

    // UI_Node
    bool UI_AreAllParentsVisible() const override;
    bool UI_DoKeyboardEvent(UI_Node* target, KeyboardEvent const& event) override;
};

} // namespace zylui::ui
