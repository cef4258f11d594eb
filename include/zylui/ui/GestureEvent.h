#pragma once

#include "zylui/ui/PointerEvent.h"

#include <memory>

namespace zylui::ui {

// One step of a gesture. The action says which of the amounts has a meaning.
class ZYLUI_API GestureEvent : public PointerEvent {
public:
    enum SwipeDirection : int {
        kSwipeRight = 0,
        kSwipeLeft = 1,
        kSwipeUp = 2,
        kSwipeDown = 3,
    };

    using PointerEvent::PointerEvent;

    static std::unique_ptr<GestureEvent> CreateScrollGestureEvent(Action action,
        PointT<float> const& position, Flags<unsigned char> modifiers, OS_Event const& osEvent,
        SubType subType, PointT<Long32> const& amount);
    static std::unique_ptr<GestureEvent> CreateRotateGestureEvent(Action action,
        PointT<float> const& position, Flags<unsigned char> modifiers, OS_Event const& osEvent,
        SubType subType, float degrees);
    static std::unique_ptr<GestureEvent> CreateMagnifyGestureEvent(Action action,
        PointT<float> const& position, Flags<unsigned char> modifiers, OS_Event const& osEvent,
        SubType subType, float amount);
    static std::unique_ptr<GestureEvent> CreateSwipeGestureEvent(Action action,
        PointT<float> const& position, Flags<unsigned char> modifiers, OS_Event const& osEvent,
        SubType subType, SwipeDirection direction);

    // Null when the event is of another kind.
    static GestureEvent* GetGestureEventForPointerEvent(PointerEvent* event)
    {
        return dynamic_cast<GestureEvent*>(event);
    }
    static GestureEvent const* GetGestureEventForPointerEvent(PointerEvent const* event)
    {
        return dynamic_cast<GestureEvent const*>(event);
    }

    // PointerEvent
    boost::shared_ptr<PointerEvent> Clone() const override;

    float GetRotationDegrees() const { return mRotationDegrees; }
    float GetMagnificationAmount() const { return mMagnificationAmount; } // 0.1 is a tenth larger
    SwipeDirection GetSwipeDirection() const { return mSwipeDirection; }
    PointT<Long32> const& GetScrollAmount() const { return mScrollAmount; } // in pixels

private:
    float mRotationDegrees = 0;
    float mMagnificationAmount = 0;
    SwipeDirection mSwipeDirection = kSwipeRight;
    PointT<Long32> mScrollAmount{0, 0};
};

} // namespace zylui::ui
