#include "zylui/ui/SubWindow.h"

#include "zylui/ui/PointerEvent.h"
#include "zylui/ui/UI_SubWindowView.h"

namespace zylui::ui {

SubWindow::SubWindow(UI_SubWindowView* view)
{
    CreateNativeWindow_(FindParentNodeOfType<OS_Window const>(view, true));
}

void SubWindow::CreateNativeWindow_(OS_Window const* parent)
{
    if (HWND const window = parent ? parent->GetPlatformWindow() : nullptr)
        UI_CreateWindow(L"SubWindow", window, {100, 100, 100, 100}, WS_CHILD | WS_CLIPSIBLINGS, 0);
}

void SubWindow::UI_SynchronizeParent()
{
    if (GetPlatformWindow())
        OS_Window::UI_SynchronizeParent();
    else
        CreateNativeWindow_(UI_GetParentOSNode());
}

UI_Node* SubWindow::GetProxyOrParent()
{
    UI_Node* const proxy = mProxy.Get();
    bool const filters = proxy && proxy->UI_GetStateFlags().IsSet(kStateFiltersChildren);
    return filters ? proxy->UI_GetParentNode() : proxy;
}

UI_Node const* SubWindow::GetProxyOrParent() const
{
    return const_cast<SubWindow*>(this)->GetProxyOrParent();
}

UI_Node* SubWindow::UI_GetPointerProxy(PointerEvent* event)
{
    UI_Node* const proxy = GetProxyOrParent();
    if (!proxy)
        return this;
    if (event)
        event->SetPosition(proxy->UI_GlobalToLocalF(UI_LocalToGlobalF(event->GetPosition())));
    return proxy;
}

bool SubWindow::UI_DoCursor(
    UI_Node* target, PointT<float> const& point, Flags<unsigned char> modifiers)
{
    UI_Node* const proxy = GetProxyOrParent();
    return proxy && proxy->UI_DoCursor(target, point, modifiers);
}

// Drag and drop

bool SubWindow::UI_HandleDragEnter(
    PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect)
{
    UI_Node* const proxy = GetProxyOrParent();
    return proxy && proxy->UI_HandleDragEnter(point, data, effect);
}

bool SubWindow::UI_HandleDragOver(
    PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect)
{
    UI_Node* const proxy = GetProxyOrParent();
    return proxy && proxy->UI_HandleDragOver(point, data, effect);
}

void SubWindow::UI_HandleDragLeave(datatransfer::OS_ReceiveData& data)
{
    if (UI_Node* const proxy = GetProxyOrParent())
        proxy->UI_HandleDragLeave(data);
}

bool SubWindow::UI_HandleDrop(
    PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect)
{
    UI_Node* const proxy = GetProxyOrParent();
    return proxy && proxy->UI_HandleDrop(point, data, effect);
}

} // namespace zylui::ui
