#pragma once

#include "zylui/controls/UI_ControlView.h"

#include <map>

namespace zylui::controls {

// A strip of buttons of one size side by side. Neighbours share the line between them. One that its
// owner gives another frame keeps that. Owners listen to the buttons.
class ZYLUI_API UI_ButtonGroup : public UI_ControlView {
public:
    UI_ButtonGroup(float buttonWidth, float buttonHeight, bool = false);

    void Arrange_(); // after a button was shown or hidden

private:
    // UI_Container
    void ChildAdded(boost::intrusive_ptr<ui::UI_Node> child) override;
    void ChildRemoved(boost::intrusive_ptr<ui::UI_Node> child) override;

    RectT<float> mButtonRect;
    std::map<ui::UI_Node const*, RectT<float>> mPlaces; // that the buttons have from here
};

} // namespace zylui::controls
