#include "zylui/ui/GestureCapture.h"

#include "zylui/ui/UI_Node.h"

namespace zylui::ui {

GestureCapture::GestureCapture(boost::intrusive_ptr<UI_Node> node, GestureEvent const& initial)
    : PointerCapture(std::move(node))
    , mInitialGesture(initial)
    , mPreviousGesture(initial)
{
}

} // namespace zylui::ui
