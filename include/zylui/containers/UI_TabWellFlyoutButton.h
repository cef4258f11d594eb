#pragma once

#include "zylui/controls/PopupToggler.h"
#include "zylui/controls/UI_PictureButton.h"

namespace zylui::controls {

// NotifyWhenChanged() gets a UI_ControlChangedMessage at the press. The button is on for as long as
// the owner shows a menu there.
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
