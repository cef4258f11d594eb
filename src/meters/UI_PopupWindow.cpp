#include "zylui/meters/UI_PopupWindow.h"

#include "ui/PendingCharacter.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/MouseEvent.h"

#include <utility>

namespace zylui::controls {

using ui::PointerEvent;
using ui::UI_Node;
using zylcore::utility::HoldIfCounted;

// The side of the control

UI_PopupParent::~UI_PopupParent()
{
    if (!mPopup)
        return;
    mPopup->mPopupParent = nullptr; // others may hold it
    zylcore::config::ErrorManager::Get().Run([this] { mPopup->UI_Show(false); });
}

void UI_PopupParent::OpenPopup(boost::intrusive_ptr<UI_PopupWindow> popup)
{
    UI_Node* const focus = UI_Node::UI_GetKeyboardFocusLeafNode();
    auto const* const window =
        focus ? dynamic_cast<ui::OS_Window*>(focus->UI_GetRootNode()) : nullptr;
    mPreviousWindow = window ? window->GetPlatformWindow() : nullptr;
    mPopup = popup;
    popup->UI_Show(true);
    popup->UI_Activate();
    if (popup->UI_IsShown())
        popup->UI_GainKeyboardFocus(ui::kFocusRestored);
}

// The window gives the focus back to the node that had it, if that is still there.
void UI_PopupParent::ClosePopup()
{
    if (!IsPoppedUp())
        return;
    auto const popup = mPopup;
    mToggler.EndPopup();
    if (ui::OS_Window* const window =
            ui::OS_Window::UI_GetWindow(std::exchange(mPreviousWindow, nullptr)))
        window->UI_Activate();
    popup->UI_Show(false);
}

bool UI_PopupParent::IsPoppedUp() const
{
    return mPopup && mPopup->UI_IsShown();
}

// The window

UI_PopupWindow::UI_PopupWindow(
    drawbot::SupplierInterface const* drawSupplier, UI_PopupParent* parent)
    : OS_PopupWindow(drawSupplier)
    , mPopupParent(parent)
    , mMouseFilter(ui::UI_NodeManager::Get(), this)
{
}

void UI_PopupWindow::Close()
{
    auto const keepAlive = HoldIfCounted(this);
    if (mPopupParent)
        mPopupParent->ClosePopup();
}

// What is pressed elsewhere gets the press all the same.
bool UI_PopupWindow::UI_DoPreMouseEvent(UI_Node* target, ui::MouseEvent const& event)
{
    bool const closes =
        event.IsAction(PointerEvent::kActionDown) || event.IsAction(PointerEvent::kActionWheel);
    if (closes && UI_IsShown() && IsOutside(target))
        Close();
    return false;
}

bool UI_PopupWindow::UI_DoMouseEvent(UI_Node*, ui::MouseEvent const& event)
{
    if (!event.IsAction(PointerEvent::kActionDown))
        return false;
    Close();
    return true;
}

bool UI_PopupWindow::UI_DoKeyboardEvent(UI_Node*, ui::KeyboardEvent const& event)
{
    if (!event.IsActionKeyDown())
        return false;
    ui::DropPendingCharacter(); // it is not for whoever has the focus next
    Close();
    return true;
}

void UI_PopupWindow::UI_ActivationChanged(WindowActivation activation)
{
    OS_PopupWindow::UI_ActivationChanged(activation);
    if (activation != kWindowDeactivated || !mPopupParent)
        return;
    mPopupParent->mPreviousWindow = nullptr; // people chose another one
    Close();
}

} // namespace zylui::controls
