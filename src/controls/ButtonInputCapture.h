#pragma once

#include "zylui/controls/ControlTypes.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/utility/OS_Time.h"

namespace zylui::controls {

class UI_Button;

// Follows a press on a button to its release. The button looks pressed while the pointer is over
// it, acts when released there, and continues its interactive change while it is held.
class ButtonInputCapture : public ui::InputCapture {
public:
    ButtonInputCapture(UI_Button* button, ui::MouseEvent const& press);

    // PointerCapture
    void Begin() override;
    void End() override;
    bool DoTimerNotify(Long32 timerID) override;

    // InputCapture
    bool DoMouseEvent(ui::MouseEvent const& event) override;

private:
    boost::intrusive_ptr<UI_Button> GetButton() const;
    bool GetDownStateAtRest() const; // of the button as it is without this press

    bool mInitialDownState = false;
    ButtonValue mInitialValue = kButtonOff;
    Flags<unsigned char> mModifiers;
    utility::OS_Time mStart;
    Long32 mTimerID;
    bool mRepeated = false;
};

} // namespace zylui::controls
