#pragma once

#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/PointerCapture.h"

namespace zylui::ui {

// Captures the mouse. It ends by itself when DoMouseEvent leaves the release of the button that
// began it unhandled.
//
// One that a turn of the wheel began sees all mouse events and keys first, but keeps only those
// that it handles. Everything else goes on as if there were no capture.
class ZYLUI_API InputCapture : public PointerCapture {
public:
    InputCapture(boost::intrusive_ptr<UI_Node> node, MouseEvent const& initial);

    bool IsMouseWheelCapture() const { return mInitialEvent.IsAction(PointerEvent::kActionWheel); }
    bool IsMouseClickCapture() const { return mInitialEvent.IsAction(PointerEvent::kActionDown); }

    // Positions are those of the capture's node.
    virtual bool DoMouseEvent(MouseEvent const&) { return false; }

protected:
    MouseEvent const& GetInitialMouseEvent() const { return mInitialEvent; }
    MouseEvent const& GetPreviousMouseEvent() const { return mPreviousEvent; }

private:
    friend class UI_Node; // delivers the events
    friend class CaptureKeeper;
    friend class UI_NodeManager;

    void InvokeBegin();

    MouseEvent mInitialEvent;
    MouseEvent mPreviousEvent;
};

} // namespace zylui::ui
