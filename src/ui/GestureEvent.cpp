#include "zylui/ui/GestureEvent.h"

namespace zylui::ui {

std::unique_ptr<GestureEvent> GestureEvent::CreateScrollGestureEvent(Action action,
    PointT<float> const& position, Flags<unsigned char> modifiers, OS_Event const& osEvent,
    SubType subType, PointT<Long32> const& amount)
{
    auto event = std::make_unique<GestureEvent>(action, position, modifiers, osEvent, subType);
    event->mScrollAmount = amount;
    return event;
}

std::unique_ptr<GestureEvent> GestureEvent::CreateRotateGestureEvent(Action action,
    PointT<float> const& position, Flags<unsigned char> modifiers, OS_Event const& osEvent,
    SubType subType, float degrees)
{
    auto event = std::make_unique<GestureEvent>(action, position, modifiers, osEvent, subType);
    event->mRotationDegrees = degrees;
    return event;
}

std::unique_ptr<GestureEvent> GestureEvent::CreateMagnifyGestureEvent(Action action,
    PointT<float> const& position, Flags<unsigned char> modifiers, OS_Event const& osEvent,
    SubType subType, float amount)
{
    auto event = std::make_unique<GestureEvent>(action, position, modifiers, osEvent, subType);
    event->mMagnificationAmount = amount;
    return event;
}

std::unique_ptr<GestureEvent> GestureEvent::CreateSwipeGestureEvent(Action action,
    PointT<float> const& position, Flags<unsigned char> modifiers, OS_Event const& osEvent,
    SubType subType, SwipeDirection direction)
{
    auto event = std::make_unique<GestureEvent>(action, position, modifiers, osEvent, subType);
    event->mSwipeDirection = direction;
    return event;
}

boost::shared_ptr<PointerEvent> GestureEvent::Clone() const
{
    return boost::make_shared<GestureEvent>(*this);
}

} // namespace zylui::ui
