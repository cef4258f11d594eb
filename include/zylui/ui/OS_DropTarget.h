#pragma once

#include "zylui/platform/platform.h"
#include "zylui/ui/OS_DropTargetBase.h"
#include "zylui/ui/OwnedInterface.h"

namespace zylui::ui {
class OS_Window;
}

namespace zylui::datatransfer {

// Lets the nodes of one window take what is dropped on them. Belongs to whoever made it, such as
// that window, and serves one window in its life. Nodes may destroy it when they hear of a drag.
class ZYLUI_API OS_DropTarget : public IDropTarget, public OS_DropTargetBase {
public:
    OS_DropTarget();
    ~OS_DropTarget() override;
    OS_DropTarget(OS_DropTarget const&) = delete;
    OS_DropTarget& operator=(OS_DropTarget const&) = delete;

    // IDropTarget
    HRESULT STDMETHODCALLTYPE QueryInterface(REFIID iid, void** object) override;
    ULONG STDMETHODCALLTYPE AddRef() override { return ++mReferences; }
    ULONG STDMETHODCALLTYPE Release() override { return --mReferences; }
    HRESULT STDMETHODCALLTYPE DragEnter(
        IDataObject* data, DWORD keyState, POINTL position, DWORD* effect) override;
    HRESULT STDMETHODCALLTYPE DragOver(DWORD keyState, POINTL position, DWORD* effect) override;
    HRESULT STDMETHODCALLTYPE DragLeave() override;
    HRESULT STDMETHODCALLTYPE Drop(
        IDataObject* data, DWORD keyState, POINTL position, DWORD* effect) override;

    virtual bool RegisterWithWindow(ui::OS_Window* window);

    // OS_DropTargetBase
    void RevokeFromWindow() override;

private:
    class Registered_;
    using Step_ = bool (OS_DropTargetBase::*)(
        OS_ReceiveData&, PointT<float>&, ui::UI_Node*, Long32&);
    bool AcceptsDrops_() const { return mOwner && IsWindowEnabled(mWindow); }
    DWORD Ask_(Step_ step, IDataObject* dragged, POINTL position, DWORD allowed);
    void LeaveNode_(IDataObject* dragged);

    HWND mWindow = nullptr;
    ui::OS_Window* mOwner = nullptr; // while registered
    ULONG mReferences = 1;
    OwnedInterface<Registered_> mRegistered; // since it serves the window
    OwnedInterface<IDataObject> mData; // during a drag
    OwnedInterface<IDropTargetHelper> mImageManager; // may be null
};

} // namespace zylui::datatransfer
