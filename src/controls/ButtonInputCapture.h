#pragma once

#include "PressCapture.h"
#include "zylui/controls/ControlTypes.h"
#include "zylui/utility/OS_Time.h"

namespace zylui::controls {

// Follows a press on a button to its release. The button looks pressed while the pointer is over
// it, acts when released there, and continues its interactive change while it is held.
class ButtonInputCapture : public PressCapture {
public:
    ButtonInputCapture(UI_Button* button, ui::MouseEvent const& press, bool isOver = true);

    // PressCapture
    void GoOnAt(UI_Button& other) override;

    // PointerCapture
    void Begin() override;
    void End() override;
    bool DoTimerNotify(Long32 timerID) override;

    // InputCapture
    bool DoMouseEvent(ui::MouseEvent const& event) override;

private:
    boost::intrusive_ptr<UI_Button> GetButton() const;
    bool GetDownStateAtRest() const; // of the button as it is without this press

    bool const mBeginsOver;
    bool mInitialDownState = false;
    ButtonValue mInitialValue = kButtonOff;
    Flags<unsigned char> mModifiers;
    utility::OS_Time mStart;
    Long32 mTimerID;
    bool mRepeated = false;
};

} // namespace zylui::controls
