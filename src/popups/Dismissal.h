#pragma once

#include "ui/OpenerWatch.h"
#include "zylui/controls/PopupToggler.h"
#include "zylui/themes/Theme.h"
#include "zylui/ui/OS_PopupWindow.h"
#include "zylui/ui/UI_NodeManager.h"

#include <optional>

namespace zylui::controls {

// Opens a popup window and sees when it has to close: people press or turn the wheel beside it, go
// to another window or program, or its opener is hidden, disabled or removed. A member of the
// window, whose function ends what the window is for and calls Close().
//
// What people do in the program comes through the window's own UI_DoPreMouseEvent() and
// UI_ActivationChanged(), so that a subclass may decide otherwise.
class Dismissal {
public:
    enum Reason {
        kPressedElsewhere,
        kLeft, // for another window or program
        kAccepted, // by Enter or Tab
        kEscape,
        kOpenerGone,
        kModalBegins, // a dialog, which it would hide
    };
    using CloseFunction = boost::function<void(Reason)>;

    // The window belongs to that of the opener, and has its theme, unless it was given another one.
    Dismissal(ui::OS_PopupWindow& window, ui::UI_Node* opener, CloseFunction close);
    ui::UI_Node* GetOpener() const { return mOpenerNode.Get(); } // null when it is gone
    void UseOpenersTheme(); // before it opens, to measure what it shows

    bool IsOpen() const { return mOpener.has_value(); }
    void Open();
    bool Close(); // tells nobody; false when it was not open
    void Ask(Reason reason); // for the function above, when it is open
    void Forget(); // closes for the last time, since whom the function is for dies

    // For the window to hand on. A press that closes it may stop there, and so does the mouse when
    // a window that people open by a key comes under it. They point at nothing until they move it.
    bool HandlePreMouse(ui::UI_Node const* target, ui::MouseEvent const& event);
    void HandleActivation(ui::UI_Node::WindowActivation activation)
    {
        if (activation == ui::UI_Node::kWindowDeactivated)
            Ask(kLeft);
    }
    // Enter, Tab and Escape, when the window's content has no use for them
    bool HandleKey(ui::KeyboardEvent const& event);

    // A press elsewhere stops at the window, or also reaches what it hits.
    void StopPresses(bool stop) { mStopsPresses = stop; }

    // Else the click that closed the window would open it again.
    bool MayReopen() const { return mToggler.DoPopup(); }

private:
    using MouseFilter = ui::UI_NodeManager::AddAndRemoveMouseEventFilterNode;

    void BelongToOpener();
    void FollowWindows();

    ui::OS_PopupWindow& mWindow;
    ui::WeakNode<ui::UI_Node> const mOpenerNode;
    CloseFunction mClose;
    ui::UI_Window const* mGivenOwner = nullptr; // of the window; a host may have set another one
    MouseFilter const mMouseFilter;
    bool mStopsPresses = false;
    bool mIsPressNext = false; // since it closed by a press, which comes next
    std::optional<PointT<Long32>> mRestingMouse; // since it opened by a key
    PopupToggler mToggler;
    boost::intrusive_ptr<ui::Theme> mTheme; // taken since it closed
    std::optional<ui::OpenerWatch> mOpener; // while it is open
    Connections mWindows; // likewise
};

} // namespace zylui::controls
