#pragma once

#include "zylui/ui/InputCapture.h"

namespace zylui::controls {

class UI_Button;

// What people hold at a button. When the owner makes that anew, they go on at the new one.
class PressCapture : public ui::InputCapture {
public:
    using InputCapture::InputCapture;

    virtual void GoOnAt(UI_Button& other) = 0; // in the place of this one
};

} // namespace zylui::controls
