#include "zylui/containers/UI_TabWellFlyoutButton.h"

#include "controls/SuppliedPicture.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/utility/StringUtils.h"

namespace zylui::controls {

UI_TabWellFlyoutButton::UI_TabWellFlyoutButton()
{
    UI_SetNodeID("UI_TabWellFlyoutButton");
    SetStrokeSizes({1, 1});
    SetDisplayBorderNever(true);
    SetImageSupplyFunction(SupplyIcon("SP_Flyout_SM_N"));
    UI_SetToolTip(utility::LocalizeString("$$$/zylui/controls/UI_TabWell/Menu=Menu"), /*width=*/0);
}

bool UI_TabWellFlyoutButton::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    if (target != this || IsDisabled() || !event.IsAction(ui::PointerEvent::kActionDown)
        || !event.IsButton(ui::kLeftButton))
        return false;
    DoFlyoutPopup();
    return true;
}

// The owner shows the menu from within the message.
void UI_TabWellFlyoutButton::DoFlyoutPopup()
{
    if (!mPopupToggler.DoPopup())
        return;
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    PopupToggler::ScPopup const popup(mPopupToggler);
    ButtonValue const before = GetValue();
    zylcore::utility::ScAtEnd const putBack(
        [&] { zylcore::config::ErrorManager::Get().Run([&] { SetValue(before); }); });
    SetValue(kButtonOn);
    SendValueChangedMessage();
}

} // namespace zylui::controls
