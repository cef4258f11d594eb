#include "zylui/ui/AccessibilityProxy.h"

namespace zylui::accessibility {

namespace {

HRESULT AnswerIfGiven(void const* out, HRESULT answer)
{
    return out ? answer : E_INVALIDARG;
}

} // namespace

AccessibilityProxy::AccessibilityProxy(AccessibilityHandler& handler)
    : mHandler(&handler)
{
    handler.GetOSAccessibilityHandler()->ChangeAccessibilityProxy(*this);
}

AccessibilityProxy::~AccessibilityProxy()
{
    if (mHandler)
        mHandler->GetOSAccessibilityHandler()->AccessibilityProxyWasDeleted();
}

HRESULT AccessibilityProxy::QueryInterface(REFIID iid, void** object)
{
    if (!object)
        return E_POINTER;
    *object = nullptr;
    if (iid != IID_IUnknown && iid != IID_IDispatch && iid != IID_IAccessible)
        return E_NOINTERFACE;
    *object = static_cast<IAccessible*>(this);
    AddRef();
    return S_OK;
}

ULONG AccessibilityProxy::Release()
{
    ULONG const left = --mCount;
    if (left == 0)
        delete this;
    return left;
}

HRESULT AccessibilityProxy::get_accParent(IDispatch** parent)
{
    return AnswerIfGiven(parent, S_FALSE);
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

HRESULT AccessibilityProxy::get_accValue(VARIANT, BSTR* value)
{
    return AnswerIfGiven(value, S_FALSE);
}

HRESULT AccessibilityProxy::get_accDescription(VARIANT, BSTR* description)
{
    return AnswerIfGiven(description, S_FALSE);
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

HRESULT AccessibilityProxy::get_accHelp(VARIANT, BSTR* help)
{
    return AnswerIfGiven(help, S_FALSE);
}

HRESULT AccessibilityProxy::get_accHelpTopic(BSTR* file, VARIANT, LONG* topic)
{
    return file && topic ? S_FALSE : E_INVALIDARG;
}

HRESULT AccessibilityProxy::get_accKeyboardShortcut(VARIANT, BSTR* shortcut)
{
    return AnswerIfGiven(shortcut, S_FALSE);
}

HRESULT AccessibilityProxy::get_accFocus(VARIANT* child)
{
    return AnswerIfGiven(child, S_FALSE);
}

HRESULT AccessibilityProxy::get_accSelection(VARIANT* children)
{
    return AnswerIfGiven(children, DISP_E_MEMBERNOTFOUND);
}

HRESULT AccessibilityProxy::get_accDefaultAction(VARIANT, BSTR* action)
{
    return AnswerIfGiven(action, S_FALSE);
}

HRESULT AccessibilityProxy::accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT)
{
    return left && top && width && height ? DISP_E_MEMBERNOTFOUND : E_INVALIDARG;
}

HRESULT AccessibilityProxy::accNavigate(LONG, VARIANT, VARIANT* end)
{
    return AnswerIfGiven(end, DISP_E_MEMBERNOTFOUND);
}

HRESULT AccessibilityProxy::accHitTest(LONG, LONG, VARIANT* child)
{
    return AnswerIfGiven(child, DISP_E_MEMBERNOTFOUND);
}

} // namespace zylui::accessibility
