#include "zylui/controls/ButtonInputCapture.h"

#include "ui/Routing.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/controls/UI_Button.h"

namespace zylui::controls {

using ui::UI_NodeManager;

ButtonInputCapture::ButtonInputCapture(UI_Button* button, float repeatInterval,
    ui::MouseEvent const& press, Flags<unsigned char> modifiers)
    : InputCapture(button, press)
    , mRepeatInterval(repeatInterval)
    , mModifiers(modifiers)
    , mTimerID(UI_NodeManager::Get()->GetUniqueTimerID())
{
}

boost::intrusive_ptr<UI_Button> ButtonInputCapture::GetButton() const
{
    return static_cast<UI_Button*>(GetNode().get());
}

void ButtonInputCapture::ReinstallRepeatTimer()
{
    if (mRepeatInterval > 0)
        GetButton()->UI_InstallTimer(mRepeatInterval, mTimerID);
}

void ButtonInputCapture::Begin()
{
    auto const button = GetButton();
    mStart = utility::CurrentTime();
    ReinstallRepeatTimer();
    mInitialDownState = button->GetDownState();
    mInitialValue = button->GetValue();
    button->SetDownState(!mInitialDownState);
    button->BeginInteractiveChange();
}

bool ButtonInputCapture::DoMouseEvent(ui::MouseEvent const& event)
{
    auto const button = GetButton();
    if (event.IsAction(ui::PointerEvent::kActionMove)) {
        button->SetDownState(button->UI_IsMouseOver(false) != mInitialDownState);
        return true;
    }
    if (event.IsEndDragEvent(GetInitialMouseEvent())) {
        mModifiers = event.GetModKey();
        bool const acts = ui::IsInATree(*button) && button->UI_HitTest(event.GetPosition());
        UI_NodeManager* const manager = UI_NodeManager::Get();
        if (manager->GetInputCapture() == this)
            manager->EndInputCapture(/*cancel=*/!acts);
    }
    return false;
}

bool ButtonInputCapture::DoTimerNotify(Long32 timerID)
{
    if (timerID != mTimerID)
        return false;
    auto const button = GetButton();
    bool const isOver = button->GetDownState() != mInitialDownState;
    if (isOver && utility::CurrentTime() - mStart > UI_Button::GetDefaultButtonRepeatDelay()) {
        mRepeated = true;
        button->ContinueInteractiveChange(Flags<unsigned char>());
    }
    return true;
}

bool ButtonInputCapture::GetDownStateAtRest_() const
{
    ButtonValue const value = GetButton()->GetValue();
    return value == mInitialValue ? mInitialDownState : value == kButtonOn;
}

void ButtonInputCapture::End()
{
    auto const button = GetButton();
    button->UI_RemoveTimer(mTimerID);
    button->UI_InvalidateAll(); // whether it looks hovered depends on the capture
    if (HasBeenCancelled()) {
        button->SetDownState(GetDownStateAtRest_());
        button->CancelInteractiveChange();
        return;
    }
    // A listener that fails must not leave the change open.
    bool const acted = zylcore::config::ErrorManager::Get().Run([&] {
        button->ActOnPress_(!mInitialDownState, mModifiers);
        if (!mRepeated)
            button->ContinueInteractiveChange(mModifiers);
    });
    if (acted)
        button->FinishInteractiveChange();
    else
        button->CancelInteractiveChange();
}

} // namespace zylui::controls
