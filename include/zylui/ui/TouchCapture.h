#pragma once

#include "zylui/ui/MultiTouchEvent.h"
#include "zylui/ui/PointerCapture.h"

namespace zylui::ui {

// Follows one finger until it goes up, with the mouse cursor hidden. Several can run at a time.
class ZYLUI_API TouchCapture : public PointerCapture {
public:
    TouchCapture(boost::intrusive_ptr<UI_Node> node, MultiTouchEvent const& initial, int touchID);
    ~TouchCapture() override;

    int GetTouchID() const { return mTouchID; }

    // Positions are those of the capture's node.
    virtual bool DoTouchEvent(MultiTouchEvent const&) { return false; }

protected:
    MultiTouchEvent const& GetInitialTouchEvent() const { return mInitialEvent; }
    MultiTouchEvent const& GetPreviousTouchEvent() const { return mPreviousEvent; }

    // For a host that follows a finger without the node manager
    void InvokeBegin();
    void InvokeEnd(bool cancelled);

private:
    friend class UI_Node; // delivers the events
    friend class CaptureKeeper;

    void ShowCursor_();

    MultiTouchEvent mInitialEvent;
    MultiTouchEvent mPreviousEvent;
    int mTouchID;
    bool mCursorHidden = false;
};

} // namespace zylui::ui
