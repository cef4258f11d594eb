#include "zylui/ui/MouseEvent.h"

#include "zylui/ui/KeyboardCode.h"

namespace zylui::ui {

MouseEvent::MouseEvent(Action action, int button, int clickCount, PointT<float> const& position,
    Flags<unsigned char> modifiers, OS_Event const& osEvent, PointT<Long32> const& wheelDelta,
    SubType subType)
    : PointerEvent(action, position, modifiers, osEvent, subType)
    , mButton(button)
    , mPhysicalButton(button)
    , mClickCount(clickCount)
    , mWheelDelta(wheelDelta)
{
}

MouseEvent::WheelAxis MouseEvent::GetMouseWheelAxis() const
{
    return mWheelDelta.x != 0 && mWheelDelta.y == 0 ? kWheelHorizontal : kWheelVertical;
}

Long32 MouseEvent::GetMouseWheelDelta() const
{
    return GetMouseWheelAxis() == kWheelVertical ? mWheelDelta.y : mWheelDelta.x;
}

bool MouseEvent::IsHorizontalScroll() const
{
    return GetMouseWheelAxis() == kWheelHorizontal || GetModKey().IsSet(kModKeyShift);
}

boost::shared_ptr<PointerEvent> MouseEvent::Clone() const
{
    return boost::make_shared<MouseEvent>(*this);
}

} // namespace zylui::ui
