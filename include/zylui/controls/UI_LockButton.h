#pragma once

#include "zylui/controls/UI_PictureButton.h"
#include "zylui/themes/Theme.h"

namespace zylui::controls {

// A padlock that a press closes and opens. It tells of presses as UI_Button does.
class ZYLUI_API UI_LockButton : public UI_PictureButton {
public:
    UI_LockButton();

    void SetIconType(ui::IconType type) { mIconType = type; } // 0: as the theme

private:
    ui::IconType mIconType = ui::IconType(0);
};

} // namespace zylui::controls
