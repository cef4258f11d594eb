#pragma once

#include "zylui/controls/DrawStepper.h"
#include "zylui/controls/UI_Button.h"

namespace zylui::controls {

// The arrow at the upper or lower end of a menu that is too long for the screen. While the mouse
// rests on it, it sends one continued change after the other.
class ZYLUI_API UI_PopupScrollerButton : public UI_Button {
public:
    explicit UI_PopupScrollerButton(DrawStepper::StepperDirection direction);

    void StopScrolling_() { DestroyTimerAndCleanup(mTimerID); }

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoTimerNotify(Long32 id) override;

protected:
    bool DestroyTimerAndCleanup(Long32 timerID); // answers true

private:
    Long32 const mTimerID = ui::UI_NodeManager::Get()->GetUniqueTimerID();
    DrawStepper::StepperDirection mDirection;
};

} // namespace zylui::controls
