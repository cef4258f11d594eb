#include "zylui/popups/UI_PopupScrollerButton.h"

#include "zylui/ui/MouseEvent.h"

namespace zylui::controls {

UI_PopupScrollerButton::UI_PopupScrollerButton(DrawStepper::StepperDirection direction)
    : mDirection(direction)
{
    UI_SetNodeID("UI_PopupScrollerButton");
}

void UI_PopupScrollerButton::UI_Draw(drawbot::Drawbot* drawbot) const
{
    DrawButtonParameters params(this);
    params.SetDrawOutline(false);
    params.SetDrawContainer(true);
    DrawWithFace_(params, DrawStepper(mDirection), drawbot);
    UI_Node::UI_Draw(drawbot);
}

bool UI_PopupScrollerButton::UI_DoMouseEvent(ui::UI_Node*, ui::MouseEvent const& event)
{
    bool const leaves = event.IsAction(ui::PointerEvent::kActionMouseOver);
    if (IsDisabled() || leaves != IsChanging_())
        return false;
    if (leaves)
        return DestroyTimerAndCleanup(mTimerID);

    UI_InstallTimer(GetDefaultButtonRepeatInterval(), mTimerID);
    BeginInteractiveChange();
    ContinueInteractiveChange(Flags<unsigned char>());
    return true;
}

bool UI_PopupScrollerButton::UI_DoTimerNotify(Long32 id)
{
    if (id != mTimerID)
        return UI_Button::UI_DoTimerNotify(id);
    if (IsDisabled() || !IsChanging_()) // an assistive program has pressed it meanwhile
        return DestroyTimerAndCleanup(id);
    ContinueInteractiveChange(Flags<unsigned char>());
    return true;
}

bool UI_PopupScrollerButton::DestroyTimerAndCleanup(Long32 timerID)
{
    UI_RemoveTimer(timerID);
    FinishInteractiveChange();
    return true;
}

} // namespace zylui::controls
