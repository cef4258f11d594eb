#pragma once

#include "ui/CaptureKeeper.h"
#include "zylui/ui/InputCapture.h"

namespace zylui::controls {

class UI_Button;

// What people hold at a button. When the owner makes that anew, they go on at the new one.
class PressCapture : public ui::InputCapture {
public:
    using InputCapture::InputCapture;

    virtual void GoOnAt(UI_Button& other) = 0; // in the place of this one

protected:
    // Also as they let go, which the new one has yet to hear
    static void HandOver(boost::intrusive_ptr<InputCapture> const& next)
    {
        ui::CaptureKeeper::Get().Begin(ui::CaptureKeeper::kMouse, next);
    }
};

} // namespace zylui::controls
