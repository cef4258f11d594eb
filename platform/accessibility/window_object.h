#pragma once

#include "platform/ole/objects_internal.h"
#include "platform/user/window_internal.h"
#include "zylui/platform/accessibility/oleacc.h"

#include <map>
#include <utility>

// What only the layer itself says and asks

constexpr LONG OBJID_MENU = -3;

constexpr LONG ROLE_SYSTEM_MENUBAR = 0x02;

constexpr LONG SELFLAG_TAKEFOCUS = 1;
constexpr LONG SELFLAG_TAKESELECTION = 2;
constexpr LONG SELFLAG_ADDSELECTION = 8;
constexpr LONG SELFLAG_REMOVESELECTION = 16;

namespace platform {

// What is known of a window that does not speak for itself, or of what is in it
class WindowObject : public Counted<IAccessible, IID_IAccessible> {
public:
    WindowObject(HWND window, LONG id)
        : mWindow(window)
        , mID(id)
    {
    }

    // The one that screen readers hold already, by which they know it again, else a new one
    template <class Object> static Ref<WindowObject> Get(HWND window, LONG id)
    {
        auto& held = GetHeld()[{window, id}];
        if (held)
            return held;
        held = new Object(window, id);
        return Adopt(held);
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
    // A window has what is inside its frame as its only child, and that the windows in it.
    HRESULT get_accChildCount(LONG* count) override
    {
        auto const window = FindWindow(mWindow);
        *count = !window ? 0 : mID == OBJID_WINDOW ? 1 : static_cast<LONG>(window->children.size());
        return S_OK;
    }
    HRESULT get_accChild(VARIANT id, IDispatch** child) override
    {
        *child = nullptr;
        LONG count = 0;
        get_accChildCount(&count);
        if (id.vt != VT_I4 || id.lVal < 1 || id.lVal > count)
            return E_INVALIDARG;
        bool const isFrame = mID == OBJID_WINDOW;
        auto const place = static_cast<std::size_t>(id.lVal - 1);
        return AccessibleObjectFromWindow(
            isFrame ? mWindow : FindWindow(mWindow)->children[place]->handle,
            DWORD(isFrame ? OBJID_CLIENT : OBJID_WINDOW), IID_IDispatch,
            reinterpret_cast<void**>(child));
    }
    HRESULT get_accName(VARIANT, BSTR* name) override
    {
        auto const window = FindWindow(mWindow);
        return Give(window ? window->text : L"", name);
    }
    HRESULT get_accRole(VARIANT, VARIANT* role) override
    {
        bool const isFrame = mID == OBJID_WINDOW;
        return IsWindow(mWindow) ? Give(isFrame ? ROLE_SYSTEM_WINDOW : ROLE_SYSTEM_CLIENT, role)
                                 : E_FAIL;
    }
    HRESULT get_accState(VARIANT, VARIANT* state) override
    {
        auto const window = FindWindow(mWindow);
        if (!window)
            return E_FAIL;
        return Give((window->Is(WS_DISABLED) ? STATE_SYSTEM_UNAVAILABLE : 0)
                | (IsShown(*window) ? 0 : STATE_SYSTEM_INVISIBLE),
            state);
    }
    HRESULT accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT) override
    {
        RECT bounds;
        return GetWindowRect(mWindow, &bounds) ? Give(bounds, left, top, width, height) : E_FAIL;
    }

    HRESULT get_accValue(VARIANT, BSTR*) override { return DISP_E_MEMBERNOTFOUND; }
    HRESULT get_accDescription(VARIANT, BSTR*) override { return DISP_E_MEMBERNOTFOUND; }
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
    ~WindowObject() override { GetHeld().erase({mWindow, mID}); }

    static HRESULT Give(std::wstring const& text, BSTR* answer)
    {
        *answer = text.empty() ? nullptr : SysAllocString(text.c_str());
        return *answer ? S_OK : S_FALSE;
    }
    static HRESULT Give(LONG number, VARIANT* answer)
    {
        *answer = {};
        answer->vt = VT_I4;
        answer->lVal = number;
        return S_OK;
    }
    static HRESULT Give(RECT const& place, LONG* left, LONG* top, LONG* width, LONG* height)
    {
        *left = place.left;
        *top = place.top;
        *width = GetWidth(place);
        *height = GetHeight(place);
        return S_OK;
    }

    HWND const mWindow;
    LONG const mID; // that the window knows it by

private:
    static std::map<std::pair<HWND, LONG>, WindowObject*>& GetHeld();
};

} // namespace platform
