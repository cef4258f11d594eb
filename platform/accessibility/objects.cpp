#include "platform/accessibility/oleacc.h"
#include "platform/base/handles.h"
#include "platform/ole/objects_internal.h"
#include "platform/user/window_internal.h"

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

// What is known of a window that does not speak for itself
class WindowObject : public Counted<IAccessible, IID_IAccessible> {
public:
    WindowObject(HWND window, LONG role)
        : mWindow(window)
        , mRole(role)
    {
    }

    // IUnknown
    HRESULT QueryInterface(REFIID wanted, void** object) override
    {
        return Counted::QueryInterface(wanted == IID_IDispatch ? IID_IAccessible : wanted, object);
    }

    // IDispatch
    HRESULT GetTypeInfoCount(UINT*) override { return E_NOTIMPL; }
    HRESULT GetTypeInfo(UINT, LCID, ITypeInfo**) override { return E_NOTIMPL; }
    HRESULT GetIDsOfNames(REFIID, LPOLESTR*, UINT, LCID, DISPID*) override { return E_NOTIMPL; }
    HRESULT Invoke(DISPID, REFIID, LCID, WORD, DISPPARAMS*, VARIANT*, EXCEPINFO*, UINT*) override
    {
        return E_NOTIMPL;
    }

    // IAccessible
    HRESULT get_accParent(IDispatch** parent) override
    {
        *parent = nullptr;
        HWND const window = GetParent(mWindow);
        return window ? AccessibleObjectFromWindow(
                   window, DWORD(OBJID_WINDOW), IID_IDispatch, reinterpret_cast<void**>(parent))
                      : S_FALSE;
    }
    HRESULT get_accChildCount(LONG* count) override
    {
        *count = 0;
        return S_OK;
    }
    HRESULT get_accName(VARIANT, BSTR* name) override
    {
        auto const window = FindWindow(mWindow);
        *name = window ? SysAllocString(window->text.c_str()) : nullptr;
        return *name ? S_OK : S_FALSE;
    }
    HRESULT get_accRole(VARIANT, VARIANT* role) override
    {
        *role = {};
        role->vt = VT_I4;
        role->lVal = mRole;
        return S_OK;
    }
    HRESULT accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT) override
    {
        RECT bounds;
        if (!GetWindowRect(mWindow, &bounds))
            return E_FAIL;
        *left = bounds.left;
        *top = bounds.top;
        *width = bounds.right - bounds.left;
        *height = bounds.bottom - bounds.top;
        return S_OK;
    }

    HRESULT get_accChild(VARIANT, IDispatch**) override { return E_INVALIDARG; }
    HRESULT get_accValue(VARIANT, BSTR*) override { return DISP_E_MEMBERNOTFOUND; }
    HRESULT get_accDescription(VARIANT, BSTR*) override { return DISP_E_MEMBERNOTFOUND; }
    HRESULT get_accState(VARIANT, VARIANT*) override { return DISP_E_MEMBERNOTFOUND; }
    HRESULT get_accHelp(VARIANT, BSTR*) override { return DISP_E_MEMBERNOTFOUND; }
    HRESULT get_accHelpTopic(BSTR*, VARIANT, LONG*) override { return DISP_E_MEMBERNOTFOUND; }
    HRESULT get_accKeyboardShortcut(VARIANT, BSTR*) override { return DISP_E_MEMBERNOTFOUND; }
    HRESULT get_accFocus(VARIANT*) override { return DISP_E_MEMBERNOTFOUND; }
    HRESULT get_accSelection(VARIANT*) override { return DISP_E_MEMBERNOTFOUND; }
    HRESULT get_accDefaultAction(VARIANT, BSTR*) override { return DISP_E_MEMBERNOTFOUND; }
    HRESULT accSelect(LONG, VARIANT) override { return DISP_E_MEMBERNOTFOUND; }
    HRESULT accNavigate(LONG, VARIANT, VARIANT*) override { return DISP_E_MEMBERNOTFOUND; }
    HRESULT accHitTest(LONG, LONG, VARIANT*) override { return DISP_E_MEMBERNOTFOUND; }
    HRESULT accDoDefaultAction(VARIANT) override { return DISP_E_MEMBERNOTFOUND; }
    HRESULT put_accName(VARIANT, BSTR) override { return DISP_E_MEMBERNOTFOUND; }
    HRESULT put_accValue(VARIANT, BSTR) override { return DISP_E_MEMBERNOTFOUND; }

private:
    HWND mWindow;
    LONG mRole;
};

Ref<IUnknown> TakeObject(LRESULT token)
{
    HANDLE const handle = reinterpret_cast<HANDLE>(token);
    auto const found = Find<Token>(handle);
    if (found)
        RemoveHandle(handle);
    return found ? found->object : nullptr;
}

} // namespace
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
    auto found = TakeObject(SendMessageW(window, WM_GETOBJECT, 0, signedID));
    if (!found && signedID != OBJID_WINDOW && signedID != OBJID_CLIENT)
        return E_FAIL;
    if (!found)
        found = Adopt<IUnknown>(new WindowObject(
            window, signedID == OBJID_WINDOW ? ROLE_SYSTEM_WINDOW : ROLE_SYSTEM_CLIENT));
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
