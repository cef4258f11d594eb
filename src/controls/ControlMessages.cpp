#include "zylui/controls/ControlMessages.h"

#include "zylui/controls/UI_ControlView.h"

namespace zylui::controls {

using zylcore::utility::CheckedDynamicCast;

UI_ControlMessage::UI_ControlMessage(UI_ControlView& control)
    : MessageT(control)
{
}

UI_ControlView* UI_ControlMessage::GetControl() const
{
    return GetControlAs<UI_ControlView>();
}

void UI_ControlMessage::SetControl(UI_ControlView* control)
{
    SetSubject(control);
}

UI_ConstControlMessage::UI_ConstControlMessage(UI_ControlView const& control)
    : MessageT(control)
{
}

UI_ControlView const* UI_ConstControlMessage::GetControl() const
{
    return CheckedDynamicCast<UI_ControlView>(GetSubject());
}

drawbot::SupplierInterface const* UI_PictureSupplyMessage::GetDrawSupplier() const
{
    return mSupplier ? mSupplier : GetControl()->UI_GetDrawSupplier();
}

} // namespace zylui::controls
