#include "zylui/toolbars/ToolBarCustomPopupWindow.h"

#include "zylcore/threads/Threads.h"
#include "zylui/ui/OS_Event.h"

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

// The host may change his mind at once.
void ToolBarCustomPopupWindow::UI_Show(bool show)
{
    OS_PopupWindow::UI_Show(show);
    if (mShownOrHidden)
        zylcore::threads::AsyncCallFromMainThread([told = mShownOrHidden] { CallFunction(told); });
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
