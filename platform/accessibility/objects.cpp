#include "platform/accessibility/window_object.h"
#include "platform/base/handles.h"

namespace platform {
namespace {

WinEventListener& GetListener()
{
    static WinEventListener listener;
    return listener;
}

// An object on its way through the result of a message
struct Token : HandleObject {
    explicit Token(IUnknown* value)
        : object(value)
    {
    }
    Ref<IUnknown> const object;
};

Ref<IUnknown> PopObject(LRESULT token)
{
    HANDLE const handle = reinterpret_cast<HANDLE>(token);
    auto const found = Find<Token>(handle);
    if (found)
        RemoveHandle(handle);
    return found ? found->object : nullptr;
}

} // namespace

std::map<std::pair<HWND, LONG>, WindowObject*>& WindowObject::GetHeld()
{
    static auto& held = *new std::map<std::pair<HWND, LONG>, WindowObject*>;
    return held;
}

} // namespace platform

using namespace platform;

LRESULT LresultFromObject(REFIID, WPARAM, IUnknown* object)
{
    return reinterpret_cast<LRESULT>(AddHandle(std::make_shared<Token>(object)));
}

HRESULT AccessibleObjectFromWindow(HWND window, DWORD id, REFIID iid, void** object)
{
    *object = nullptr;
    if (!IsWindow(window))
        return E_INVALIDARG;
    LONG const signedID = static_cast<LONG>(id);
    auto found = PopObject(SendMessageW(window, WM_GETOBJECT, 0, signedID));
    if (!found && signedID != OBJID_WINDOW && signedID != OBJID_CLIENT)
        return E_FAIL;
    if (!found)
        found = WindowObject::Get<WindowObject>(window, signedID);
    return found->QueryInterface(iid, object);
}

void NotifyWinEvent(DWORD event, HWND window, LONG object, LONG child)
{
    if (auto const listener = GetListener())
        listener(event, window, object, child);
}

void platform::SetWinEventListener(WinEventListener listener)
{
    GetListener() = std::move(listener);
}
