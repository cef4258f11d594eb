#include "zylui/containers/UI_TablessDragger.h"

#include "TabActions.h"
#include "controls/SuppliedPicture.h"
#include "ui/AddShown.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/UI_StaticImage.h"

#include <cmath>

namespace zylui::controls {

UI_TablessDragger::UI_TablessDragger(TabItemActionFunction actionFunction)
    : mActionFunction(actionFunction)
{
    UI_SetNodeID("UI_TablessDragger");
    ui::AddShown(*this, new UI_StaticImage)
        ->SetImageSupplyFunction(Callback(&UI_TablessDragger::GetGripperImage));
}

void UI_TablessDragger::GetGripperImage(UI_PictureSupplyMessage* message)
{
    message->SetImage(GetIcon(*message, "SP_HorizToolbarGripper_3x20_N"));
}

bool UI_TablessDragger::UI_DoMouseEvent(ui::UI_Node*, ui::MouseEvent const& event)
{
    if (!event.IsLeftButtonSingleDown() || UI_IsDisabled())
        return false;
    SendTabItemAction(
        mActionFunction, kTabItemAction_Select, UI_GetIndex(), GetGlobalPointer(*this, event));
    return true;
}

void UI_TablessDragger::UI_SizeChanged(RectT<float> const& bounds)
{
    constexpr float kGripperHeight = 20;

    float const top = std::ceil((bounds.Height() - kGripperHeight) / 2);
    ChildGet(0)->UI_SetLocalRectF({5, top, 2, kGripperHeight});
    UI_SubView::UI_SizeChanged(bounds);
}

} // namespace zylui::controls
