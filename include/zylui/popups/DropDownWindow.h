#pragma once

#include "zylui/ui/OS_PopupWindow.h"

#include <boost/function.hpp>

#include <memory>

namespace zylui::ui {
class OS_ViewContainer;
}

namespace zylui::controls {

class Dismissal;

// The window that a popup opens in place of a menu, with a list or a slider in it. When people turn
// elsewhere or end with a key, it asks to be closed. The popup makes it and keeps it.
class ZYLUI_API DropDownWindow : public ui::OS_PopupWindow {
public:
    using CloseFunction_ = boost::function<void(bool cancelled)>;

    DropDownWindow(drawbot::SupplierInterface const* drawSupplier, ui::UI_Node& control,
        char const* id, ui::UI_Node& shown, CloseFunction_ const& close, bool hasFrame = false);
    ~DropDownWindow() override;

    // UI_Node
    bool UI_DoPreMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;

    // AccessibleObject
    bool Acc_GetName(UTF16String& name) const override; // that of the control

protected:
    // UI_Node
    void UI_ActivationChanged(WindowActivation activation) override;

private:
    friend class DropDown;

    bool IsOpen_() const;
    void Place_(RectT<Long32> const& place); // on the screen, with what it shows
    void Open_(bool takesFocus);
    bool Close_(); // tells nobody; false when it was not open
    void ForgetPopup_(); // which dies

    std::unique_ptr<Dismissal> const mDismissal;
    float const mFrame; // in pixels
    boost::intrusive_ptr<ui::OS_ViewContainer> const mContent;
    bool mIsOpening = false; // and stays, whichever window is active
};

} // namespace zylui::controls
