#pragma once

#include "zylui/controls/ControlTypes.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/utility/OS_Time.h"

namespace zylui::controls {

class UI_Button;

// Follows a press on a button to its release. The button looks pressed while the pointer is over
// it, acts when released there, and continues its interactive change while it is held.
class ZYLUI_API ButtonInputCapture : public ui::InputCapture {
public:
    // The change goes on once in each interval, in seconds; for 0 only at the release.
    ButtonInputCapture(UI_Button* button, float repeatInterval, ui::MouseEvent const& press,
        Flags<unsigned char> modifiers);

    void ReinstallRepeatTimer();

    // PointerCapture
    void Begin() override;
    void End() override;
    bool DoTimerNotify(Long32 timerID) override;

    // InputCapture
    bool DoMouseEvent(ui::MouseEvent const& event) override;

    virtual boost::intrusive_ptr<UI_Button> GetButton() const;

private:
    bool GetDownStateAtRest_() const; // of the button as it is without this press

    bool mInitialDownState = false;
    ButtonValue mInitialValue = kButtonOff;
    float mRepeatInterval;
    Flags<unsigned char> mModifiers;
    utility::OS_Time mStart;
    Long32 mTimerID;
    bool mRepeated = false;
};

} // namespace zylui::controls
