#include "ChangeCapture.h"

#include "ui/CaptureKeeper.h"
#include "ui/FocusKeeper.h"
#include "ui/GetNativeWindow.h"
#include "zylcore/errors/ErrorManager.h"

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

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
    PrepareStep();
    GetControl()->BeginInteractiveChange();
    return IsHeld();
}

void ChangeCapture::PrepareStep()
{
    if (HasStepped())
        TakeBackHeldValue();
    else // the owner may have set it since the press
        mBefore = GetValue();
}

void ChangeCapture::NoteStep(UI_InteractiveControlView const& control)
{
    auto& captures = ui::CaptureKeeper::Get();
    auto* const held =
        dynamic_cast<ChangeCapture*>(captures.Find<ui::InputCapture>(ui::CaptureKeeper::kMouse));
    if (!held || !ui::Concerns(held->GetNode().get(), &control, /*includeDescendants=*/true))
        return;
    held->mHeld = held->GetValue();
    held->mOwners = {};
    held->mIsUntold = false;
}

void ChangeCapture::TakeBackHeldValue()
{
    auto const control = GetControl();
    bool const isStep = control->mIsSetting || control->GetSetter() == SetBy::kAnswer;
    if (!HasStepped() || isStep || mHeld.isThere())
        return;
    Value const present = GetValue();
    if (!mBefore.isThere()) // else he only shows what he knows
        mOwners = present;
    mHeld.bringBack();
    if (present.isThere())
        return; // new limits let it come no nearer
    mIsUntold = true;
    boost::intrusive_ptr<ui::UI_Node> node(control);
    for (; node; node = HoldIfCounted(node->UI_GetParentNode())) {
        if (auto* const whole = dynamic_cast<UI_InteractiveControlView*>(node.get()))
            whole->FollowHeldValue(*control);
    }
}

void ChangeCapture::End()
{
    auto const control = GetControl();
    if (!control->IsChanging()) // the editing of its text has ended, and the owner knows the value
        return;
    TakeBackHeldValue();
    bool const isOwners = mOwners.bringBack && !ui::IsOfUse(*control);
    if (!HasBeenCancelled() && !isOwners) {
        if (mIsUntold)
            control->ContinueInteractiveChange(Flags<unsigned char>());
        control->FinishInteractiveChange();
        TellResult();
        return;
    }
    if (HasStepped()) {
        // A listener that fails must not leave the change open.
        zylcore::config::ErrorManager::Get().Run([&] {
            isOwners ? mOwners.bringBack() : RestoreValue();
            control->ContinueInteractiveChange(Flags<unsigned char>());
        });
    }
    control->CancelInteractiveChange();
}

} // namespace zylui::controls
