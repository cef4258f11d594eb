#pragma once

#include "zylui/ui/GestureEvent.h"
#include "zylui/ui/PointerCapture.h"

namespace zylui::ui {

// Captures gestures. It ends by itself as soon as DoGesture leaves one unhandled.
class ZYLUI_API GestureCapture : public PointerCapture {
public:
    GestureCapture(boost::intrusive_ptr<UI_Node> node, GestureEvent const& initial);

    GestureEvent const& GetInitialGesture() const { return mInitialGesture; }
    GestureEvent const& GetPreviousGesture() const { return mPreviousGesture; }

    // Positions are those of the capture's node.
    virtual bool DoGesture(GestureEvent const&) { return false; }

private:
    friend class UI_Node; // delivers the events

    GestureEvent mInitialGesture;
    GestureEvent mPreviousGesture;
};

} // namespace zylui::ui
