#include "zylui/containers/UI_TabWellFlyoutButton.h"

#include "controls/SuppliedPicture.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/controls/ControlMessages.h"

namespace zylui::controls {

UI_TabWellFlyoutButton::UI_TabWellFlyoutButton()
{
    UI_SetNodeID("UI_TabWellFlyoutButton");
    SetStrokeSizes({1, 1});
    SetDisplayBorderNever(true);
    SetImageSupplyFunction(Callback([](UI_PictureSupplyMessage* message) {
        message->SetImage(GetIcon(*message, "SP_Flyout_SM_N"));
    }));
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
    struct ScDown {
        explicit ScDown(UI_Button& pressed)
            : button(pressed)
            , before(pressed.GetValue())
        {
            button.SetValue(kButtonOn);
        }
        ~ScDown()
        {
            zylcore::config::ErrorManager::Get().Run([this] { button.SetValue(before); });
        }
        UI_Button& button;
        ButtonValue const before;
    };

    if (!mPopupToggler.DoPopup())
        return;
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    PopupToggler::ScPopup const popup(mPopupToggler);
    ScDown const down(*this);
    SendValueChangedMessage();
}

} // namespace zylui::controls
