#include "zylui/ui/MultiTouchEvent.h"

namespace zylui::ui {

MultiTouchEvent::MultiTouchEvent(TouchEvent const& changed, TouchMap const& touches)
    : TouchEvent(changed)
    , mTouches(touches)
{
    mTouches.emplace(changed.GetTouchID(), changed);
}

TouchEvent const* MultiTouchEvent::GetTouchEventByID(Long32 touchID) const
{
    auto const found = mTouches.find(touchID);
    return found == mTouches.end() ? nullptr : &found->second;
}

boost::shared_ptr<PointerEvent> MultiTouchEvent::Clone() const
{
    return boost::make_shared<MultiTouchEvent>(*this);
}

} // namespace zylui::ui
