#include "zylui/controls/UI_LinkButton.h"

#include "SuppliedPicture.h"
#include "zylui/controls/ControlMessages.h"

namespace zylui::controls {

UI_LinkButton::UI_LinkButton()
{
    UI_SetNodeID("LinkButton");
    SetImageSupplyFunction(Callback([this](UI_PictureSupplyMessage* message) {
        message->SetImage(GetIcon(*message,
            GetDownState() ? "SP_ConstrainedProportions_Sm_N"
                           : "SP_UnconstrainedProportions_Sm_N"));
    }));
    SetDisplayBorderNever(true);
    SetSpringLoaded(false);
}

} // namespace zylui::controls
