#include "zylui/containers/UI_SingleTab.h"

#include "controls/SuppliedPicture.h"
#include "utility/Axis.h"
#include "zylui/containers/DrawTabItemParameters.h"
#include "zylui/containers/UI_TabItem.h"
#include "zylui/containers/UI_TabWell.h"

#include <cmath>

namespace zylui::controls {

UI_SingleTab::UI_SingleTab(TabItemActionFunction actionFunction, UI_TabWell const& well)
    : UI_TabItemBase(actionFunction, well)
{
    UI_SetNodeID("UI_SingleTab");
}

void UI_SingleTab::UI_Draw(drawbot::Drawbot* drawbot) const
{
    UI_TabWell const* const well = FindTabWell_();
    bool const vertical = well && well->GetTabWellIsVertical();
    DrawTabItemParameters params(this);
    params.SetFrontmost(true);
    params.SetIsVertical(vertical);
    Draw(params, drawbot);

    if (drawbot::ImageInterface const* const gripper = GetGripperImage(vertical)) {
        utility::Axis const axis(vertical);
        float const free = axis.GetLength(UI_GetLocalRectF(false))
            - static_cast<float>(axis.GetLength(GetImageBounds(gripper)));
        drawbot->GetSurface()->DrawImage(*gripper, axis.GetPoint(std::floor(free / 2), 5.f), 1);
    }
    UI_Node::UI_Draw(drawbot);
}

void UI_SingleTab::Draw(DrawTabItemParameters const& params, drawbot::Drawbot* drawbot)
{
    DrawTabItemParameters plain(params);
    plain.SetTintColor(nullptr);
    UI_TabItem::Draw(plain, drawbot);
}

drawbot::ImageInterface const* UI_SingleTab::GetGripperImage(bool vertical) const
{
    return GetIcon(*this, UI_GetDrawSupplier(),
        vertical ? "SP_HorizToolbarGripper_3x20_N" : "SP_VertToolbarGripper_19x4_N");
}

} // namespace zylui::controls
