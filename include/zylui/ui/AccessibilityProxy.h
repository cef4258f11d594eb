#pragma once

#include "zylui/Types.h"
#include "zylui/ui/AccessibilityHandler.h"
#include "zylui/utility/ComReferences.h"

namespace zylui::accessibility {

// What assistive programs hold of an accessible object. They may keep it longer than the object
// lives; from then on it serves nothing. Here every question has a neutral answer.
class ZYLUI_API AccessibilityProxy
    : public utility::CountedInterface<IAccessible, IID_IDispatch, IID_IAccessible> {
public:
    explicit AccessibilityProxy(AccessibilityHandler& handler); // becomes the handler's proxy
    AccessibilityProxy(AccessibilityProxy const&) = delete;
    AccessibilityProxy& operator=(AccessibilityProxy const&) = delete;

    // IUnknown
    ULONG STDMETHODCALLTYPE Release() override { return ReleaseOrDelete_(); }

    // IDispatch
    HRESULT STDMETHODCALLTYPE GetTypeInfoCount(UINT*) override { return E_NOTIMPL; }
    HRESULT STDMETHODCALLTYPE GetTypeInfo(UINT, LCID, ITypeInfo**) override { return E_NOTIMPL; }
    HRESULT STDMETHODCALLTYPE GetIDsOfNames(REFIID, LPOLESTR*, UINT, LCID, DISPID*) override
    {
        return E_NOTIMPL;
    }
    HRESULT STDMETHODCALLTYPE Invoke(
        DISPID, REFIID, LCID, WORD, DISPPARAMS*, VARIANT*, EXCEPINFO*, UINT*) override
    {
        return E_NOTIMPL;
    }

    // IAccessible
    HRESULT STDMETHODCALLTYPE get_accParent(IDispatch** parent) override { return Check_(parent); }
    HRESULT STDMETHODCALLTYPE get_accChildCount(LONG* count) override;
    HRESULT STDMETHODCALLTYPE get_accChild(VARIANT, IDispatch**) override { return E_INVALIDARG; }
    HRESULT STDMETHODCALLTYPE get_accName(VARIANT id, BSTR* name) override;
    HRESULT STDMETHODCALLTYPE get_accValue(VARIANT, BSTR* value) override { return Check_(value); }
    HRESULT STDMETHODCALLTYPE get_accDescription(VARIANT, BSTR* text) override
    {
        return Check_(text);
    }
    HRESULT STDMETHODCALLTYPE get_accRole(VARIANT id, VARIANT* role) override = 0;
    HRESULT STDMETHODCALLTYPE get_accState(VARIANT id, VARIANT* state) override;
    HRESULT STDMETHODCALLTYPE get_accHelp(VARIANT, BSTR* help) override { return Check_(help); }
    HRESULT STDMETHODCALLTYPE get_accHelpTopic(BSTR* file, VARIANT id, LONG* topic) override;
    HRESULT STDMETHODCALLTYPE get_accKeyboardShortcut(VARIANT, BSTR* keys) override
    {
        return Check_(keys);
    }
    HRESULT STDMETHODCALLTYPE get_accFocus(VARIANT* child) override { return Check_(child); }
    HRESULT STDMETHODCALLTYPE get_accSelection(VARIANT* children) override
    {
        return Check_(children, DISP_E_MEMBERNOTFOUND);
    }
    HRESULT STDMETHODCALLTYPE get_accDefaultAction(VARIANT, BSTR* text) override
    {
        return Check_(text);
    }
    HRESULT STDMETHODCALLTYPE accSelect(LONG, VARIANT) override { return DISP_E_MEMBERNOTFOUND; }
    HRESULT STDMETHODCALLTYPE accLocation(
        LONG* left, LONG* top, LONG* width, LONG* height, VARIANT id) override;
    HRESULT STDMETHODCALLTYPE accNavigate(LONG, VARIANT, VARIANT* end) override
    {
        return Check_(end, DISP_E_MEMBERNOTFOUND);
    }
    HRESULT STDMETHODCALLTYPE accHitTest(LONG, LONG, VARIANT* child) override
    {
        return Check_(child, DISP_E_MEMBERNOTFOUND);
    }
    HRESULT STDMETHODCALLTYPE accDoDefaultAction(VARIANT) override { return DISP_E_MEMBERNOTFOUND; }
    HRESULT STDMETHODCALLTYPE put_accName(VARIANT, BSTR) override { return E_NOTIMPL; }
    HRESULT STDMETHODCALLTYPE put_accValue(VARIANT, BSTR) override { return DISP_E_MEMBERNOTFOUND; }

    virtual bool SupportsRequest_(ULong32) { return true; } // for hosts

    virtual ~AccessibilityProxy();

protected:
    AccessibleObject* GetAccObject_() const
    {
        return mHandler ? mHandler->GetAccObject() : nullptr;
    }

private:
    friend class OSAccessibilityHandler;

    static HRESULT Check_(void const* out, HRESULT answer = S_FALSE)
    {
        return out ? answer : E_INVALIDARG;
    }

    AccessibilityHandler* mHandler; // null once it has gone
    AccessibilityProxy* mOlder = nullptr; // of the same object
};

// A reference to a proxy
class PlatformAccessibilityProxy : public boost::intrusive_ptr<AccessibilityProxy> {
public:
    using intrusive_ptr::intrusive_ptr;
};

} // namespace zylui::accessibility
