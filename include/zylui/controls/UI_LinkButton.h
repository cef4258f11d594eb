#pragma once

#include "zylui/controls/UI_PictureButton.h"

namespace zylui::controls {

// The chain between two sizes that keep their proportion while it is down. It tells of presses as
// UI_Button does.
class ZYLUI_API UI_LinkButton : public UI_PictureButton {
public:
    UI_LinkButton();
};

} // namespace zylui::controls
