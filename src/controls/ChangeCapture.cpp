#include "ChangeCapture.h"

#include "ui/CaptureKeeper.h"
#include "ui/FocusKeeper.h"
#include "ui/GetNativeWindow.h"
#include "zylcore/errors/ErrorManager.h"

namespace zylui::controls {

ChangeCapture::ChangeCapture(UI_InteractiveControlView* control, ui::MouseEvent const& press)
    : InputCapture(control, press)
{
    SetEndsInPlace_(true); // owners may make their panel anew for each step that they hear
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

ChangeCapture* ChangeCapture::FindHeld(ui::UI_Node const& control)
{
    auto& captures = ui::CaptureKeeper::Get();
    auto* const held =
        dynamic_cast<ChangeCapture*>(captures.Find<ui::InputCapture>(ui::CaptureKeeper::kMouse));
    bool const isHeld = held && !captures.IsAtWork() && held->GetControl()->HasStepped_()
        && !held->GetControl()->mIsSetting
        && ui::Concerns(held->GetNode().get(), &control, /*includeDescendants=*/true);
    return isHeld ? held : nullptr;
}

void ChangeCapture::End()
{
    auto const control = GetControl();
    if (!control->IsChanging_()) // the editing of its text has ended, and the owner knows the value
        return;
    if (!HasBeenCancelled() && (!mWaiting || ui::IsOfUse(*control))) {
        control->FinishInteractiveChange();
        TellResult();
        return;
    }
    // A listener that fails must not leave the change open.
    zylcore::config::ErrorManager::Get().Run([&] {
        HasBeenCancelled() || !mWaiting ? RestoreValue() : mWaiting();
        control->ContinueInteractiveChange(Flags<unsigned char>());
    });
    control->CancelInteractiveChange();
    if (HasBeenCancelled() && mWaiting && control->IsValueKnown())
        TellResult(); // which is not what the owner has set meanwhile
}

} // namespace zylui::controls
