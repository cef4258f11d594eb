#pragma once

#include "zylui/ui/OS_Window.h"
#include "zylui/ui/WeakNode.h"

namespace zylui::ui {

class UI_SubWindowView;

// The native child window of a UI_SubWindowView. What happens in it can go to a proxy node, so that
// it behaves like the part of the tree that it covers.
class ZYLUI_API SubWindow : public OS_Window {
public:
    explicit SubWindow(UI_SubWindowView* view);

    // UI_DragDropHandler
    bool UI_WantsDragDropEvents() const override { return true; }
    bool UI_HandleDragEnter(
        PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect) override;
    bool UI_HandleDragOver(
        PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect) override;
    void UI_HandleDragLeave(datatransfer::OS_ReceiveData& data) override;
    bool UI_HandleDrop(
        PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect) override;

    // UI_Node
    bool UI_DoCursor(
        UI_Node* target, PointT<float> const& point, Flags<unsigned char> modifiers) override;

    // OS_Window
    void UI_SynchronizeParent() override; // makes the native window in its first parent

    void SetProxy(UI_Node* proxy) { mProxy = proxy; }
    UI_Node* GetProxyOrParent(); // the parent of a proxy that filters its children's events
    UI_Node const* GetProxyOrParent() const;

protected:
    // UI_Node
    UI_Node* UI_GetPointerProxy(PointerEvent* event) override;

private:
    void CreateNativeWindow_(OS_Window const* parent);

    WeakNode<UI_Node> mProxy; // often a parent, which this could not keep alive
};

} // namespace zylui::ui
