#include "zylui/ui/PenEvent.h"

#include <boost/make_shared.hpp>

namespace zylui::ui {

PenEvent::PenEvent(Action action, PointT<float> const& position, Flags<unsigned char> modifiers,
    OS_Event const& osEvent, SubType subType, ULong32 normalPressure, Proximity proximity)
    : PointerEvent(action, position, modifiers, osEvent, subType)
    , mNormalPressure(normalPressure)
    , mProximity(proximity)
{
}

boost::shared_ptr<PointerEvent> PenEvent::Clone() const
{
    return boost::make_shared<PenEvent>(*this);
}

} // namespace zylui::ui
