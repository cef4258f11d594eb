#include "zylui/ui/MultiTouchEvent.h"

#include <boost/make_shared.hpp>

namespace zylui::ui {

MultiTouchEvent::MultiTouchEvent(TouchEvent const& changed, TouchMap const& touches)
    : TouchEvent(changed)
    , mTouches(touches)
{
    mTouches.emplace(changed.GetTouchID(), changed);
}

MultiTouchEvent* MultiTouchEvent::GetMultiTouchEventForPointerEvent(PointerEvent* event)
{
    return dynamic_cast<MultiTouchEvent*>(event);
}

MultiTouchEvent const* MultiTouchEvent::GetMultiTouchEventForPointerEvent(PointerEvent const* event)
{
    return dynamic_cast<MultiTouchEvent const*>(event);
}

boost::shared_ptr<PointerEvent> MultiTouchEvent::Clone() const
{
    return boost::make_shared<MultiTouchEvent>(*this);
}

TouchEvent const* MultiTouchEvent::GetTouchEventByID(Long32 touchID) const
{
    auto const found = mTouches.find(touchID);
    return found == mTouches.end() ? nullptr : &found->second;
}

} // namespace zylui::ui
