#pragma once

#include "DropDownWindow.h"
#include "zylui/ui/OS_PopupViewContainer.h"

namespace zylui::controls {

// A frame around the slider of a popup
class PopupSliderViewContainer : public ui::OS_PopupViewContainer {
public:
    explicit PopupSliderViewContainer(bool transparent = false, bool doubleBuffered = true);

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;

protected:
    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;
};

class UI_SliderPopupWindow : public DropDownWindow {
public:
    UI_SliderPopupWindow(ui::UI_Node& control, CloseFunction close);

    // UI_Node
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
};

} // namespace zylui::controls
