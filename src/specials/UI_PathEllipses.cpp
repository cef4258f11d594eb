#include "UI_PathEllipses.h"

#include "DrawPathFace.h"
#include "zylui/specials/UI_PathBar.h"
#include "zylui/ui/MouseEvent.h"

namespace zylui::controls {

UI_PathEllipses::UI_PathEllipses(UI_PathBar* pathBar)
    : mPathBar(pathBar)
{
    SetText(L"...");
    SetDisplayBorderNever(true);
}

bool UI_PathEllipses::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    bool const mayOpen = mPathBar && mPathBar->MayReopenPopup();
    bool const handled = UI_TextButton::UI_DoMouseEvent(target, event);
    if (!event.IsLeftButtonSingleDown())
        return handled;
    if (mayOpen && mPathBar)
        mPathBar->OpenWholePathPopup();
    return true;
}

void UI_PathEllipses::UI_Draw(drawbot::Drawbot* drawbot) const
{
    DrawTextButtonParameters params(this);
    if (params.IsDown())
        params.SetOffset(params.GetOffset() + GetDownOffset());
    DrawPathFace(params, params.IsDown() || params.IsRollover(), drawbot);
    UI_Node::UI_Draw(drawbot);
}

} // namespace zylui::controls
