#pragma once

#include "zylui/ui/OS_ViewContainer.h"

namespace zylui::controls {

// The content of a tool bar's popups, in a black frame. Its views are laid out in units of the
// interface.
class ZYLUI_API PopupWindowViewContainer : public ui::OS_ViewContainer {
public:
    PopupWindowViewContainer();

    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
};

} // namespace zylui::controls
