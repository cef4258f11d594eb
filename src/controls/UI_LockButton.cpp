#include "zylui/controls/UI_LockButton.h"

#include "SuppliedPicture.h"
#include "zylui/controls/ControlMessages.h"

namespace zylui::controls {

UI_LockButton::UI_LockButton()
{
    UI_SetNodeID("LockButton");
    SetImageSupplyFunction(
        Callback([this](UI_PictureSupplyMessage* message) { GetLockImage(message); }));
    SetDisplayBorderNever(true);
    SetSpringLoaded(false);
}

void UI_LockButton::GetLockImage(UI_PictureSupplyMessage* message) const
{
    message->SetImage(GetIcon(message->GetDrawSupplier(),
        GetDownState() ? "SP_LockAll_Xs_N" : "SP_UnlockAll_Xs_N",
        mIconType ? mIconType : UI_GetCurrentTheme()->GetIconType()));
}

} // namespace zylui::controls
