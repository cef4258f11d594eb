#include "zylui/ui/UI_SubWindowView.h"

#include "NativeInView.h"
#include "zylui/ui/SubWindow.h"

namespace zylui::ui {

UI_SubWindowView::UI_SubWindowView(SubWindowFactory factory)
    : mFactory(std::move(factory))
{
    UI_SetNodeID("UI_SubWindowView");
}

UI_SubWindowView::~UI_SubWindowView()
{
    if (mOwnershipReleased && mSubWindow)
        mSubWindow->DetachPlatformWindowPreDelete();
}

void UI_SubWindowView::UI_SetParent(UI_Container* parent)
{
    UI_SubView::UI_SetParent(parent);
    if (parent && !mSubWindow) {
        CreateSubWindow();
        ChildPushBack(mSubWindow);
        CheckRootWindowChanged();
        SyncSubWindowBounds();
    }
}

void UI_SubWindowView::UI_NodeChanged(NodeChange change)
{
    UI_SubView::UI_NodeChanged(change);
    if (change != kNodeChangeGeometry && change != kNodeChangeTransform)
        CheckRootWindowChanged(); // may make the native window
    SyncSubWindowBounds();
}

void UI_SubWindowView::CreateSubWindow()
{
    mSubWindow = mFactory && *mFactory ? CallFunction(mFactory, this) : new SubWindow(this);
}

void UI_SubWindowView::CheckRootWindowChanged()
{
    if (!mSubWindow)
        return;
    mSubWindow->UI_SynchronizeParent();
    mSubWindow->UI_Show(UI_AreAllParentsVisible());
}

void UI_SubWindowView::SyncSubWindowBounds()
{
    auto const* const window = FindParentNodeOfType<OS_Window const>(this, true);
    if (!mSubWindow || !window)
        return;
    RectT<Long32> const bounds = UI_LocalToGlobal(UI_GetLocalRect(false));
    mSubWindow->UI_SetLocalRect(window->UI_GlobalToLocal(bounds));
    CutByViews(*mSubWindow);
}

void UI_SubWindowView::SetProxy(UI_Node* proxy)
{
    if (mSubWindow)
        mSubWindow->SetProxy(proxy);
}

HWND UI_SubWindowView::GetPlatformWindow(bool) const
{
    return mSubWindow ? mSubWindow->GetPlatformWindow() : nullptr;
}

} // namespace zylui::ui
