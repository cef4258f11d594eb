#include "zylui/controls/ChangeCapture.h"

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

boost::intrusive_ptr<UI_InteractiveControlView> ChangeCapture::GetControl_() const
{
    return static_cast<UI_InteractiveControlView*>(GetNode().get());
}

bool ChangeCapture::BeginChange_()
{
    GetControl_()->BeginInteractiveChange();
    return IsHeld_();
}

ChangeCapture* ChangeCapture::FindHeld_(ui::UI_Node const& control)
{
    auto& captures = ui::CaptureKeeper::Get();
    auto* const held =
        dynamic_cast<ChangeCapture*>(captures.Find<ui::InputCapture>(ui::CaptureKeeper::kMouse));
    bool const isHeld = held && !captures.IsAtWork() && held->GetControl_()->HasStepped_()
        && !held->GetControl_()->mIsSetting
        && ui::Concerns(held->GetNode().get(), &control, /*includeDescendants=*/true);
    return isHeld ? held : nullptr;
}

void ChangeCapture::End()
{
    auto const control = GetControl_();
    if (!control->IsChanging_()) // the editing of its text has ended, and the owner knows the value
        return;
    if (!HasBeenCancelled() && (!mWaiting || ui::IsOfUse(*control))) {
        control->FinishInteractiveChange();
        TellResult_();
        return;
    }
    if (control->HasStepped_()) {
        // A listener that fails must not leave the change open.
        zylcore::config::ErrorManager::Get().Run([&] {
            HasBeenCancelled() || !mWaiting ? RestoreValue_() : mWaiting();
            control->ContinueInteractiveChange(Flags<unsigned char>());
        });
    }
    control->CancelInteractiveChange();
    if (HasBeenCancelled() && mWaiting && control->IsValueKnown())
        TellResult_(); // which is not what the owner has set meanwhile
}

} // namespace zylui::controls
