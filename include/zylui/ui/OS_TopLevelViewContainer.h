#pragma once

#include "zylui/ui/OS_ViewContainer.h"

namespace zylui::ui {

// The content of a top-level window, on the colour of its theme; Tab moves the focus in it. The
// window gives it its size, also when people change that: see UI_SizeChanged() there.
class ZYLUI_API OS_TopLevelViewContainer : public OS_ViewContainer {
public:
    using OS_ViewContainer::OS_ViewContainer;

    // UI_Node
    bool UI_AreAllParentsVisible() const override;
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoKeyboardEvent(UI_Node* target, KeyboardEvent const& event) override;
};

} // namespace zylui::ui
