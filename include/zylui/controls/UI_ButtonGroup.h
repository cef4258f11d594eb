#pragma once

#include "zylui/controls/UI_ControlView.h"

namespace zylui::controls {

// A strip of buttons of one size, which it strips of their own frames.
class ZYLUI_API UI_ButtonGroup : public UI_ControlView {
public:
    UI_ButtonGroup(float buttonWidth, float buttonHeight, bool = false);

private:
    // UI_Container
    void ChildAdded(boost::intrusive_ptr<ui::UI_Node> child) override;

    RectT<float> mButtonRect;
};

} // namespace zylui::controls
