#pragma once

#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/PointerCapture.h"

namespace zylui::ui {

// Captures the mouse. It ends by itself when DoMouseEvent leaves the release of the button that
// began it unhandled.
class ZYLUI_API InputCapture : public PointerCapture {
public:
    InputCapture(boost::intrusive_ptr<UI_Node> node, MouseEvent const& initial);

    bool IsMouseWheelCapture() const { return mInitialEvent.IsAction(PointerEvent::kActionWheel); }
    bool IsMouseClickCapture() const { return mInitialEvent.IsAction(PointerEvent::kActionDown); }

    // Positions are those of the capture's node.
    virtual bool DoMouseEvent(MouseEvent const& event);

protected:
    MouseEvent const& GetInitialMouseEvent() const { return mInitialEvent; }
    MouseEvent const& GetPreviousMouseEvent() const { return mPreviousEvent; }

private:
    friend class UI_Node; // delivers the events

    MouseEvent mInitialEvent;
    MouseEvent mPreviousEvent;
};

} // namespace zylui::ui
