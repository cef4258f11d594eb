#include "ChangeCapture.h"

#include "zylcore/errors/ErrorManager.h"
#include "zylui/ui/UI_NodeManager.h"

namespace zylui::controls {

ChangeCapture::ChangeCapture(UI_InteractiveControlView* control, ui::MouseEvent const& press)
    : InputCapture(control, press)
{
}

boost::intrusive_ptr<UI_InteractiveControlView> ChangeCapture::GetControl() const
{
    return static_cast<UI_InteractiveControlView*>(GetNode().get());
}

bool ChangeCapture::IsHeld() const
{
    return ui::UI_NodeManager::GetConst()->GetInputCapture() == this;
}

bool ChangeCapture::BeginChange()
{
    mHasBegun = true;
    mIsOwnChange = !GetControl()->IsChangePending();
    if (mIsOwnChange)
        GetControl()->BeginInteractiveChange();
    return IsHeld();
}

void ChangeCapture::End()
{
    if (!mHasBegun)
        return;
    auto const control = GetControl();
    // Owners keep what they heard at the end of the editing that it was a part of.
    bool const isFinished = !mIsOwnChange && !control->IsChangePending();
    if (!HasBeenCancelled() || isFinished) {
        if (mIsOwnChange)
            control->FinishInteractiveChange();
        control->FinishedUserChange();
        return;
    }
    // A listener that fails must not leave the change open.
    zylcore::config::ErrorManager::Get().Run([&] {
        GiveValueBack();
        control->ContinueInteractiveChange(Flags<unsigned char>());
    });
    if (mIsOwnChange)
        control->CancelInteractiveChange();
}

} // namespace zylui::controls
