#include "ChangeCapture.h"

#include "zylcore/errors/ErrorManager.h"

namespace zylui::controls {

ChangeCapture::ChangeCapture(UI_InteractiveControlView* control, ui::MouseEvent const& press)
    : InputCapture(control, press)
{
    SetEndsInPlace(true); // owners may make their panel anew for each step that they hear
}

boost::intrusive_ptr<UI_InteractiveControlView> ChangeCapture::GetControl() const
{
    return static_cast<UI_InteractiveControlView*>(GetNode().get());
}

bool ChangeCapture::BeginChange()
{
    GetControl()->BeginInteractiveChange();
    return IsHeld();
}

void ChangeCapture::GoOnFromHeldValue()
{
    if (TakeBackHeldValue())
        GetControl()->ContinueInteractiveChange(Flags<unsigned char>());
}

void ChangeCapture::End()
{
    auto const control = GetControl();
    if (!control->IsChanging()) // the editing of its text has ended, and the owner knows the value
        return;
    if (!HasBeenCancelled()) {
        GoOnFromHeldValue();
        control->FinishInteractiveChange();
        TellResult();
        return;
    }
    // A listener that fails must not leave the change open.
    zylcore::config::ErrorManager::Get().Run([&] {
        RestoreValue();
        control->ContinueInteractiveChange(Flags<unsigned char>());
    });
    control->CancelInteractiveChange();
}

} // namespace zylui::controls
