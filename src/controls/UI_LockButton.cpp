#include "zylui/controls/UI_LockButton.h"

#include "SuppliedPicture.h"
#include "zylui/controls/ControlMessages.h"

namespace zylui::controls {

UI_LockButton::UI_LockButton()
{
    UI_SetNodeID("LockButton");
    SetImageSupplyFunction(Callback([this](UI_PictureSupplyMessage* message) {
        message->SetImage(GetIcon(message->GetDrawSupplier(),
            GetDownState() ? "SP_LockAll_Xs_N" : "SP_UnlockAll_Xs_N",
            mIconType ? mIconType : UI_GetCurrentTheme()->GetIconType()));
    }));
    SetDisplayBorderNever(true);
    SetSpringLoaded(false);
}

} // namespace zylui::controls
