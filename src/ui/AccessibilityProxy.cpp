#include "zylui/ui/AccessibilityProxy.h"

namespace zylui::accessibility {

AccessibilityProxy::AccessibilityProxy(AccessibilityHandler& handler)
    : mHandler(&handler)
{
    handler.GetOSAccessibilityHandler()->ChangeAccessibilityProxy(*this);
}

AccessibilityProxy::~AccessibilityProxy()
{
    if (mHandler)
        mHandler->GetOSAccessibilityHandler()->Drop_(*this);
}

HRESULT AccessibilityProxy::get_accChildCount(LONG* count)
{
    if (!count)
        return E_INVALIDARG;
    *count = 0;
    return S_OK;
}

HRESULT AccessibilityProxy::get_accName(VARIANT, BSTR* name)
{
    if (!name)
        return E_INVALIDARG;
    *name = SysAllocString(L"Wimbrel Generic Accessibility Name");
    return S_FALSE;
}

HRESULT AccessibilityProxy::get_accState(VARIANT, VARIANT* state)
{
    if (!state)
        return E_INVALIDARG;
    VariantInit(state);
    state->vt = VT_I4;
    state->lVal = 0;
    return S_OK;
}

HRESULT AccessibilityProxy::get_accHelpTopic(BSTR* file, VARIANT, LONG* topic)
{
    return file && topic ? S_FALSE : E_INVALIDARG;
}

HRESULT AccessibilityProxy::accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT)
{
    return left && top && width && height ? DISP_E_MEMBERNOTFOUND : E_INVALIDARG;
}

} // namespace zylui::accessibility
