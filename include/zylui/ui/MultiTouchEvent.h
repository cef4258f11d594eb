#pragma once

#include "zylui/ui/TouchEvent.h"

#include <map>

namespace zylui::ui {

// A change of one touch, with all touches that the system reported together with it.
class ZYLUI_API MultiTouchEvent : public TouchEvent {
public:
    using TouchMap = std::map<Long32, TouchEvent>; // by touch identifier

    // The changed touch joins the map unless its identifier is there already.
    MultiTouchEvent(TouchEvent const& changed, TouchMap const& touches);

    // Null when the event is of another kind.
    static MultiTouchEvent* GetMultiTouchEventForPointerEvent(PointerEvent* event)
    {
        return dynamic_cast<MultiTouchEvent*>(event);
    }
    static MultiTouchEvent const* GetMultiTouchEventForPointerEvent(PointerEvent const* event)
    {
        return dynamic_cast<MultiTouchEvent const*>(event);
    }

    // PointerEvent
    boost::shared_ptr<PointerEvent> Clone() const override;

    TouchMap const& GetAllTouchEvents() const { return mTouches; }
    TouchEvent const* GetTouchEventByID(Long32 touchID) const; // null when not among them

private:
    TouchMap mTouches;
};

} // namespace zylui::ui
