#include "zylui/toolbars/ToolBarCustomPopupWindow.h"

#include "zylcore/threads/Threads.h"
#include "zylui/ui/OS_Event.h"
#include "zylui/ui/WeakNode.h"

namespace zylui::controls {

ToolBarCustomPopupWindow::ToolBarCustomPopupWindow(UTF16String const& toolBarID,
    drawbot::SupplierInterface const* drawSupplier, UI_ToolBarBase* owner, ULong32 const& toolID)
    : OS_PopupWindow(drawSupplier)
    , mToolBarID(toolBarID)
    , mToolID(toolID)
    , mClosing(owner->GetClosingFunction_())
    , mContainer(new PopupWindowViewContainer)
{
    UI_SetNodeID("ToolBarCustomPopupWindow");
    mContainer->UI_SetLocalRectF(OS_Window::UI_GetLocalRectF(false));
    mContainer->UI_Show(true);
    ChildPushBack(mContainer);
}

PointT<Long32> ToolBarCustomPopupWindow::GetPreferredSize()
{
    return {430, 200};
}

// The tool bar, whose window waits meanwhile, takes the owner from a panel that it has closed. Else
// the host has hidden it.
void ToolBarCustomPopupWindow::UI_Show(bool show)
{
    OS_PopupWindow::UI_Show(show);
    if (show)
        return;
    zylcore::threads::AsyncCallFromMainThread(
        [panel = ui::WeakNode<ToolBarCustomPopupWindow>(this)] {
            if (panel && panel->GetOwner() && panel->UI_IsHidden())
                panel->CloseWindow();
        });
}

// The host keeps the panel for the next time.
void ToolBarCustomPopupWindow::UI_HandleOSEvent(ui::OS_Event* event)
{
    if (event->GetMsg() == WM_CLOSE)
        CloseWindow();
    else
        OS_PopupWindow::UI_HandleOSEvent(event);
}

void ToolBarCustomPopupWindow::UI_SizeChanged(RectT<float> const& bounds)
{
    mContainer->UI_SetLocalRectF(bounds);
    OS_PopupWindow::UI_SizeChanged(bounds);
}

} // namespace zylui::controls
