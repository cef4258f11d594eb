#pragma once

#include "Dismissal.h"

namespace zylui::ui {
class OS_ViewContainer;
}

namespace zylui::controls {

// How large a drop-down window opens, in node units, and where
struct DropDownPlace {
    PointT<float> size;
    bool isAbove = false; // rather than below
    bool isAtRight = false; // its right edge lies below that of the control, not the left one
};

// In pixels of the screen
RectT<Long32> FindDropDownPlace(ui::UI_Node const& control, DropDownPlace const& place);

// The window that a popup opens in place of a menu, with a list or a slider in it. It finds its
// place beside the control and on the screen. When people turn elsewhere or end with a key, it asks
// to be closed.
class DropDownWindow : public ui::OS_PopupWindow {
public:
    using CloseFunction = boost::function<void(bool cancelled)>;

    DropDownWindow(ui::UI_Node& control, char const* id, ui::UI_Node& shown,
        CloseFunction const& close, bool hasFrame);

    bool IsOpen() const { return mDismissal.IsOpen(); }
    void Open(RectT<Long32> const& place, bool takesFocus); // again: moves it
    bool Close() { return mDismissal.Close(); } // tells nobody; false when it was not open
    void ForgetPopup() { mDismissal.Forget(); } // which dies

    bool IsOpening() const { return mOpening > 0; } // and stays, whichever window is active

    // UI_Node
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;

    // AccessibleObject
    bool Acc_GetName(UTF16String& name) const override
    {
        return accessibility::FindNameForAccessibleObject(mDismissal.GetOpener(), name);
    }

private:
    Dismissal mDismissal;
    float const mFrame; // in pixels
    boost::intrusive_ptr<ui::OS_ViewContainer> const mContent;
    int mOpening = 0;
};

} // namespace zylui::controls
