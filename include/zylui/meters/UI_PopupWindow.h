#pragma once

#include "zylui/controls/PopupToggler.h"
#include "zylui/ui/OS_PopupWindow.h"
#include "zylui/ui/UI_NodeManager.h"

namespace zylui::controls {

class UI_PopupWindow;

// The side of a control that opens popups. It has one at a time and closes it for it.
class ZYLUI_API UI_PopupParent {
public:
    UI_PopupParent() = default;
    virtual ~UI_PopupParent();

    virtual void OpenPopup(boost::intrusive_ptr<UI_PopupWindow> popup);
    virtual void ClosePopup(); // gives the keyboard focus back

    bool IsPoppedUp() const;

    // Else the click that closed the popup would open it again.
    bool MayReopenPopup() const { return mToggler.DoPopup(); }

private:
    friend class UI_PopupWindow;

    HWND mPreviousWindow = nullptr; // that had the focus, and knows which of its nodes
    boost::intrusive_ptr<UI_PopupWindow> mPopup;
    PopupToggler mToggler;
};

// A popup that closes with any key, with a press on what its content leaves free, and as soon as
// people turn elsewhere.
class ZYLUI_API UI_PopupWindow : public ui::OS_PopupWindow {
public:
    UI_PopupWindow(drawbot::SupplierInterface const* drawSupplier, UI_PopupParent* parent);

    // UI_Node
    bool UI_DoPreMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;

protected:
    // UI_Node
    void UI_ActivationChanged(WindowActivation activation) override;

private:
    friend class UI_PopupParent;

    void Close();

    UI_PopupParent* mPopupParent; // null when it is gone
    ui::UI_NodeManager::AddAndRemoveMouseEventFilterNode mMouseFilter;
};

} // namespace zylui::controls
