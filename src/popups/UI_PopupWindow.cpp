#include "zylui/popups/UI_PopupWindow.h"

#include "Dismissal.h"
#include "ui/PendingCharacter.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/MouseEvent.h"

namespace zylui::controls {

// The side of the control

UI_PopupParent::~UI_PopupParent()
{
    if (mPopup)
        mPopup->mDismissal->Forget(); // others may hold it
}

void UI_PopupParent::OpenPopup(boost::intrusive_ptr<UI_PopupWindow> popup)
{
    if (popup != mPopup && IsPoppedUp())
        ClosePopup();
    mPopup = popup;
    popup->mDismissal->Open();
    popup->UI_Activate();
    if (popup->mDismissal->IsOpen())
        popup->UI_GainKeyboardFocus(ui::kFocusRestored);
}

void UI_PopupParent::ClosePopup()
{
    if (mPopup)
        mPopup->mDismissal->Close();
}

bool UI_PopupParent::IsPoppedUp() const
{
    return mPopup && mPopup->mDismissal->IsOpen();
}

bool UI_PopupParent::MayReopenPopup_() const
{
    return !mPopup || mPopup->mDismissal->MayReopen();
}

// The window

UI_PopupWindow::UI_PopupWindow(
    drawbot::SupplierInterface const* drawSupplier, UI_PopupParent* parent)
    : OS_PopupWindow(drawSupplier)
    , mDismissal(new Dismissal(
          *this, dynamic_cast<ui::UI_Node*>(parent), [parent](Dismissal::Reason reason) {
              // A subclass may decide about these.
              if (reason != Dismissal::kPressedElsewhere && reason != Dismissal::kLeft)
                  parent->ClosePopup();
          }))
{
}

UI_PopupWindow::~UI_PopupWindow() = default;

void UI_PopupWindow::AskToClose_()
{
    mDismissal->Ask(Dismissal::kEscape);
}

// However it is shown, it looks where people turn.
void UI_PopupWindow::UI_Show(bool show)
{
    show ? mDismissal->Open() : void(mDismissal->Close());
    OS_PopupWindow::UI_Show(show);
}

void UI_PopupWindow::UI_ActivationChanged(WindowActivation activation)
{
    OS_PopupWindow::UI_ActivationChanged(activation);
    if (activation == kWindowDeactivated)
        AskToClose_();
}

bool UI_PopupWindow::UI_DoPreMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    bool const isInside = target == this || (target && target->UI_IsChildOf(*this));
    if (!isInside
        && (event.IsAction(ui::PointerEvent::kActionDown)
            || event.IsAction(ui::PointerEvent::kActionWheel)))
        AskToClose_();
    return false;
}

bool UI_PopupWindow::UI_DoMouseEvent(ui::UI_Node*, ui::MouseEvent const& event)
{
    if (!event.IsAction(ui::PointerEvent::kActionDown))
        return false;
    AskToClose_();
    return true;
}

bool UI_PopupWindow::UI_DoKeyboardEvent(ui::UI_Node*, ui::KeyboardEvent const& event)
{
    if (!event.IsActionKeyDown())
        return false;
    ui::DiscardPendingCharacter(); // it is not for whoever has the focus next
    AskToClose_();
    return true;
}

} // namespace zylui::controls
