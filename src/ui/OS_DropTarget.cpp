/*
 * Takes OLE drags for one window and passes them to the nodes through the base class. The system
 * holds a small counted object, Registered_, which forwards its calls until the target is
 * destroyed. Entering, moving and dropping first set the effect to none, then check whether drops
 * are accepted, tell the image helper, and let Ask_ turn the nodes' answer into an effect. mData
 * keeps the dragged object from DragEnter until the drag leaves or drops.
 */
#include "zylui/ui/OS_DropTarget.h"

#include "DataTransfer.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/ui/OS_ReceiveData.h"
#include "zylui/ui/OS_Window.h"
#include "zylui/utility/ComReferences.h"

#include <utility>

namespace zylui::datatransfer {
namespace {

// A sum of effects is none.
DWORD ToOleEffect(Long32 effect)
{
    for (auto const& known : kDropEffects) {
        if (known.effect == effect)
            return known.ole;
    }
    return DROPEFFECT_NONE;
}

} // namespace

// What the system holds, to the end of a call in which the target may die
class OS_DropTarget::Registered_ final
    : public utility::CountedInterface<IDropTarget, IID_IDropTarget> {
public:
    explicit Registered_(OS_DropTarget& target)
        : mTarget(&target)
    {
    }
    // The system may hold its reference longer than the target lives. After this, calls fail
    // instead of reaching a dead object.
    void Forget() { mTarget = nullptr; }

    ULONG STDMETHODCALLTYPE Release() override { return ReleaseOrDelete_(); }
    HRESULT STDMETHODCALLTYPE DragEnter(
        IDataObject* data, DWORD keyState, POINTL position, DWORD* effect) override
    {
        return mTarget ? mTarget->DragEnter(data, keyState, position, effect) : E_FAIL;
    }
    HRESULT STDMETHODCALLTYPE DragOver(DWORD keyState, POINTL position, DWORD* effect) override
    {
        return mTarget ? mTarget->DragOver(keyState, position, effect) : E_FAIL;
    }
    HRESULT STDMETHODCALLTYPE DragLeave() override
    {
        return mTarget ? mTarget->DragLeave() : E_FAIL;
    }
    HRESULT STDMETHODCALLTYPE Drop(
        IDataObject* data, DWORD keyState, POINTL position, DWORD* effect) override
    {
        return mTarget ? mTarget->Drop(data, keyState, position, effect) : E_FAIL;
    }

private:
    OS_DropTarget* mTarget;
};

OS_DropTarget::OS_DropTarget()
    : mImageManager(MakeDragImageManager<IDropTargetHelper>(IID_IDropTargetHelper))
{
}

OS_DropTarget::~OS_DropTarget()
{
    // Revoking comes first because it may still run DragLeave, which needs the members. Only then
    // is the forwarding object cut off.
    OS_DropTarget::RevokeFromWindow();
    if (mRegistered)
        mRegistered->Forget();
}

bool OS_DropTarget::RegisterWithWindow(ui::OS_Window* window)
{
    // One target serves one window. RevokeFromWindow leaves mWindow set, so registering again
    // fails even after that.
    HWND const handle = window && !mWindow ? window->GetPlatformWindow() : nullptr;
    OwnedInterface<Registered_> registered(new Registered_(*this));
    if (!handle || RegisterDragDrop(handle, registered.get()) != S_OK)
        return false;
    // The members change only once the system has accepted the registration, so a failed attempt
    // leaves nothing to revoke.
    mRegistered = std::move(registered);
    mWindow = handle;
    mOwner = window;
    return true;
}

// Once only: by the second time the window may have another target.
void OS_DropTarget::RevokeFromWindow()
{
    // mOwner is cleared before the calls below, so a nested call returns here.
    if (!std::exchange(mOwner, nullptr))
        return;
    RevokeDragDrop(mWindow);
    // A drag may still be over the window. The node that was entered has to hear of its end now,
    // as the system reports nothing more after revoking.
    if (mData)
        DragLeave();
}

HRESULT OS_DropTarget::QueryInterface(REFIID iid, void** object)
{
    if (!object || (iid != IID_IUnknown && iid != IID_IDropTarget))
        return E_FAIL;
    // The caller gets a reference of its own, which it has to release.
    AddRef();
    *object = static_cast<IDropTarget*>(this);
    return S_OK;
}

// What the nodes would do, as far as the source allows it.
DWORD OS_DropTarget::Ask_(Step_ step, IDataObject* dragged, POINTL position, DWORD allowed)
{
    DWORD answer = DROPEFFECT_NONE;
    zylcore::config::ErrorManager::Get().Run([&] {
        // The data is only borrowed for this step; the reference stays with the caller or mData.
        OS_ReceiveData data(dragged, /*owns=*/false);
        PointT<float> point(static_cast<float>(position.x), static_cast<float>(position.y));
        Long32 effect = kDropEffectNone;
        // The mask keeps a node from choosing what the source forbids: a move (2) where only a
        // copy (1) is allowed gives 2 & 1 = 0, which is none.
        if ((this->*step)(data, point, mOwner, effect))
            answer = ToOleEffect(effect) & allowed;
    });
    return answer;
}

HRESULT OS_DropTarget::DragEnter(IDataObject* data, DWORD, POINTL position, DWORD* effect)
{
    if (!data)
        return E_FAIL;
    // Reads what the source allows and sets the answer to none in one go, so the early return
    // below already refuses.
    DWORD const allowed = std::exchange(*effect, DROPEFFECT_NONE);
    // COM lends the argument for this call only. DragOver is given no data object, so mData needs
    // its own reference.
    data->AddRef();
    mData.reset(data);
    // mData is already set here, so if drops become acceptable later in the same drag, DragOver
    // can still ask the nodes.
    if (!AcceptsDrops_())
        return S_OK;
    POINT point{position.x, position.y};
    if (mImageManager)
        mImageManager->DragEnter(mWindow, data, &point, DROPEFFECT_NONE);
    *effect = Ask_(&OS_DropTarget::BaseDragEnter, data, position, allowed);
    return S_OK;
}

HRESULT OS_DropTarget::DragOver(DWORD, POINTL position, DWORD* effect)
{
    DWORD const allowed = std::exchange(*effect, DROPEFFECT_NONE);
    if (!AcceptsDrops_()) { // any more: a dialog has come up
        // Repeated moves do no harm, since the base class forgets its handler at the first leave.
        // mData stays, so the drag can enter a node again once drops are accepted.
        LeaveNode_(mData.get());
        return S_OK;
    }
    POINT point{position.x, position.y};
    if (mImageManager)
        mImageManager->DragOver(&point, DROPEFFECT_NONE);
    *effect = Ask_(&OS_DropTarget::BaseDragOver, mData.get(), position, allowed);
    return S_OK;
}

// A node that was entered hears of the end, even when the window has been disabled since.
HRESULT OS_DropTarget::DragLeave()
{
    // mData is empty before any handler runs, while the local keeps the object alive until the
    // node has been told.
    auto const dragged = std::move(mData);
    if (mImageManager)
        mImageManager->DragLeave();
    LeaveNode_(dragged.get());
    return S_OK;
}

void OS_DropTarget::LeaveNode_(IDataObject* dragged)
{
    zylcore::config::ErrorManager::Get().Run([&] {
        OS_ReceiveData data(dragged, /*owns=*/false);
        BaseDragLeave(data);
    });
}

HRESULT OS_DropTarget::Drop(IDataObject* data, DWORD, POINTL position, DWORD* effect)
{
    if (!data)
        return E_FAIL;
    DWORD const allowed = std::exchange(*effect, DROPEFFECT_NONE);
    // A refused drop ends like a leave, so the entered node is told and mData is released. The
    // effect is none already.
    if (!AcceptsDrops_())
        return DragLeave();
    // The argument serves from here on. With mData empty, a handler that closes the window during
    // the drop causes no further DragLeave.
    mData.reset();
    POINT point{position.x, position.y};
    if (mImageManager)
        mImageManager->Drop(data, &point, DROPEFFECT_NONE);
    *effect = Ask_(&OS_DropTarget::BaseDrop, data, position, allowed);
    return S_OK;
}

} // namespace zylui::datatransfer
