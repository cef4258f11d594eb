#include "zylui/ui/TouchEvent.h"

namespace zylui::ui {

boost::shared_ptr<PointerEvent> TouchEvent::Clone() const
{
    return boost::make_shared<TouchEvent>(*this);
}

} // namespace zylui::ui
