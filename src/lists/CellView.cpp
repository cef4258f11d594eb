#include "zylui/lists/CellView.h"

#include "zylui/drawbot/Drawbot.h"
#include "zylui/lists/UI_MultiColumnTree.h"

namespace zylui::controls {

CellView::CellView(UI_MultiColumnTreeRow* row)
    : mTreeRow(row)
{
    UI_SetNodeID("CellView");
}

void CellView::UI_Draw(drawbot::Drawbot* drawbot) const
{
    if (ChildSize() == 0)
        return;
    drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
    UI_ClipToSelf(drawbot);
    UI_Node::UI_Draw(drawbot);
}

// Accessibility

bool CellView::Acc_GetParent(AccessibleObject** parent)
{
    *parent = mTreeRow;
    return true;
}

bool CellView::Acc_GetName(UTF16String& name) const
{
    ULong32 const column =
        mTreeRow ? mTreeRow->GetCellViewIndex(*this) : UI_MultiColumnTreeRow::kNoColumn;
    if (column == UI_MultiColumnTreeRow::kNoColumn)
        return true;
    if (UI_MultiColumnTree const* const tree = mTreeRow->GetTree_())
        name = tree->GetAccessibleCellData(mTreeRow, column);
    return true;
}

} // namespace zylui::controls
