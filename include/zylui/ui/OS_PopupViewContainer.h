#pragma once

#include "zylui/ui/OS_ViewContainer.h"

namespace zylui::ui {

// Draws its tree over the theme's background, or over none.
class ZYLUI_API OS_PopupViewContainer : public OS_ViewContainer {
public:
    explicit OS_PopupViewContainer(bool transparent = false, bool doubleBuffered = true);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;

private:
    bool mTransparent;
};

} // namespace zylui::ui
