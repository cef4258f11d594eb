#include "zylui/ui/InputCapture.h"

#include "zylui/ui/UI_Node.h"

namespace zylui::ui {

InputCapture::InputCapture(boost::intrusive_ptr<UI_Node> node, MouseEvent const& initial)
    : PointerCapture(std::move(node))
    , mInitialEvent(initial)
    , mPreviousEvent(initial)
{
}

void InputCapture::InvokeBegin()
{
    if (IsMouseWheelCapture())
        Start_();
    else
        PointerCapture::InvokeBegin();
}

} // namespace zylui::ui
