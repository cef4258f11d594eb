#pragma once

#include "zylui/ui/OS_PopupWindow.h"

#include <memory>

namespace zylui::controls {

class Dismissal;
class UI_PopupWindow;

// The side of a control that opens popups. It has one at a time and closes it for it.
class ZYLUI_API UI_PopupParent {
public:
    UI_PopupParent() = default;
    virtual ~UI_PopupParent();

    virtual void OpenPopup(boost::intrusive_ptr<UI_PopupWindow> popup);
    virtual void ClosePopup(); // the keyboard focus goes back to who had it

    bool IsPoppedUp() const;

    // Else the click that closed the popup would open it again.
    bool MayReopenPopup_() const;

private:
    boost::intrusive_ptr<UI_PopupWindow> mPopup;
};

// A popup that asks its parent to close it with any key, with a press on what its content leaves
// free, and as soon as people turn elsewhere or the parent, when that is a node, can no longer be
// used. To let it stay while they work elsewhere, a subclass overrides UI_DoPreMouseEvent() and
// UI_ActivationChanged().
class ZYLUI_API UI_PopupWindow : public ui::OS_PopupWindow {
public:
    UI_PopupWindow(drawbot::SupplierInterface const* drawSupplier, UI_PopupParent* parent);
    ~UI_PopupWindow() override;

    // UI_Node
    void UI_Show(bool show) override;
    bool UI_DoPreMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;
    void UI_ActivationChanged(WindowActivation activation) override;

private:
    void AskToClose_();

    friend class UI_PopupParent;

    std::unique_ptr<Dismissal> const mDismissal;
};

} // namespace zylui::controls
