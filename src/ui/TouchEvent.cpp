#include "zylui/ui/TouchEvent.h"

#include <boost/make_shared.hpp>

namespace zylui::ui {

TouchEvent::TouchEvent(Action action, PointT<float> const& position, Flags<unsigned char> modifiers,
    OS_Event const& osEvent, int touchID, bool primary, bool noCoalesce, bool palm, SubType subType)
    : PointerEvent(action, position, modifiers, osEvent, subType)
    , mTouchID(touchID)
    , mPrimary(primary)
    , mNoCoalesce(noCoalesce)
    , mPalm(palm)
{
}

boost::shared_ptr<PointerEvent> TouchEvent::Clone() const
{
    return boost::make_shared<TouchEvent>(*this);
}

} // namespace zylui::ui
