#pragma once

#include "platform/accessibility/oleacc.h"
#include "platform/ole/objects_internal.h"
#include "platform/user/window_internal.h"

namespace platform {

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

protected:
    HWND const mWindow;

private:
    LONG const mRole;
};

} // namespace platform
