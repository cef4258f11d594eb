#include "zylui/ui/OS_DropSource.h"

#include "zylui/ui/DefaultCursorSupport.h"

namespace zylui::datatransfer {
namespace {

bool IsOverThisProgram()
{
    POINT position{};
    GetCursorPos(&position);
    DWORD process = 0;
    GetWindowThreadProcessId(WindowFromPoint(position), &process);
    return process == GetCurrentProcessId();
}

} // namespace

HRESULT OS_DropSource::QueryInterface(REFIID iid, void** object)
{
    *object = nullptr;
    if (iid != IID_IUnknown && iid != IID_IDropSource)
        return E_NOINTERFACE;
    AddRef();
    *object = static_cast<IDropSource*>(this);
    return S_OK;
}

ULONG OS_DropSource::AddRef()
{
    return ++mReferences;
}

ULONG OS_DropSource::Release()
{
    return --mReferences;
}

HRESULT OS_DropSource::QueryContinueDrag(BOOL escapePressed, DWORD keyState)
{
    if (escapePressed)
        return DRAGDROP_S_CANCEL;
    mWasLetGo = !(keyState & MK_LBUTTON);
    return mWasLetGo ? DRAGDROP_S_DROP : S_OK;
}

// The library's own windows choose the cursor themselves, unless the host wants the system's.
HRESULT OS_DropSource::GiveFeedback(DWORD)
{
    return GetDefaultCursorSupport() || !IsOverThisProgram() ? DRAGDROP_S_USEDEFAULTCURSORS : S_OK;
}

} // namespace zylui::datatransfer
