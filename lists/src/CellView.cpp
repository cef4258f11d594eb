#include "zylui/lists/CellView.h"

#include "zylui/drawbot/Drawbot.h"

namespace zylui::controls {

CellView::CellView(UI_MultiColumnTreeRow* row)
    : mTreeRow(row)
{
    UI_SetNodeID("CellView");
}

CellView::~CellView() = default;

void CellView::UI_Draw(drawbot::Drawbot* drawbot) const
{
    if (ChildSize() == 0)
        return;
    drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
    UI_ClipToSelf(drawbot);
    UI_Node::UI_Draw(drawbot);
}

} // namespace zylui::controls
