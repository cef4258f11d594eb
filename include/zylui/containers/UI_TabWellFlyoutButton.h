#pragma once

#include "zylui/controls/PopupToggler.h"
#include "zylui/controls/UI_PictureButton.h"

namespace zylui::controls {

// Tells its listeners at the press. It is on for as long as they show their menu.
class ZYLUI_API UI_TabWellFlyoutButton : public UI_PictureButton {
public:
    UI_TabWellFlyoutButton();

    // UI_Node
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;

private:
    void DoFlyoutPopup();

    PopupToggler mPopupToggler;
};

} // namespace zylui::controls
