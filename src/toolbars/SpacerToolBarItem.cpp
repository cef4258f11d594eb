#include "zylui/toolbars/SpacerToolBarItem.h"

#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/utility/StringUtils.h"

namespace zylui::controls {

SpacerToolBarItem::SpacerToolBarItem(UTF16String const& toolBarID)
    : ToolBarItem(toolBarID)
{
    UI_SetNodeID("SpacerToolBarItem");
    UI_Show(true);
    UI_SetToolTip(utility::LocalizeString("$$$/zylui/controls/UI_ToolBarItem/Space=Space"));
}

void SpacerToolBarItem::UI_Draw(drawbot::Drawbot* drawbot) const
{
    bool const isInPalette = !GetToolInfo()->IsActiveControl();
    float const inset = isInPalette ? 17 : 2;
    if (isInPalette || InEditingMode())
        utils::DrawOutline(drawbot,
            UI_GetLocalRectF(false).InsetByEdges(inset, 2, isInPalette ? inset : 1, 1),
            GetThemeColor(ui::kColorButtonOutlineDown), /*radius=*/0, utils::kAllEdges,
            /*width=*/1);
    UI_Node::UI_Draw(drawbot);
}

} // namespace zylui::controls
