#include "zylui/controls/UI_LinkButton.h"

#include "SuppliedPicture.h"
#include "zylui/controls/ControlMessages.h"

namespace zylui::controls {

UI_LinkButton::UI_LinkButton()
{
    UI_SetNodeID("LinkButton");
    SetImageSupplyFunction(
        Callback([this](UI_PictureSupplyMessage* message) { GetLinkImage(message); }));
    SetDisplayBorderNever(true);
    SetSpringLoaded(false);
}

void UI_LinkButton::GetLinkImage(UI_PictureSupplyMessage* message) const
{
    message->SetImage(GetIcon(*message,
        GetDownState() ? "SP_ConstrainedProportions_Sm_N" : "SP_UnconstrainedProportions_Sm_N"));
}

} // namespace zylui::controls
