#pragma once

#include "zylui/ui/AccessibilityProxy.h"

namespace zylui::accessibility {

// Answers assistive programs with what an accessible object says of itself. A child id of 0 names
// the object, others its children, counted from 1.
class ZYLUI_API NodeAccessibility : public AccessibilityProxy {
public:
    using AccessibilityProxy::AccessibilityProxy;

    // IAccessible
    HRESULT STDMETHODCALLTYPE get_accParent(IDispatch** parent) override;
    HRESULT STDMETHODCALLTYPE get_accChildCount(LONG* count) override;
    HRESULT STDMETHODCALLTYPE get_accChild(VARIANT id, IDispatch** child) override;
    HRESULT STDMETHODCALLTYPE get_accName(VARIANT id, BSTR* name) override;
    HRESULT STDMETHODCALLTYPE get_accValue(VARIANT id, BSTR* value) override;
    HRESULT STDMETHODCALLTYPE get_accDescription(VARIANT id, BSTR* description) override;
    HRESULT STDMETHODCALLTYPE get_accRole(VARIANT id, VARIANT* role) override;
    HRESULT STDMETHODCALLTYPE get_accState(VARIANT id, VARIANT* state) override;
    HRESULT STDMETHODCALLTYPE get_accKeyboardShortcut(VARIANT id, BSTR* shortcut) override;
    HRESULT STDMETHODCALLTYPE get_accFocus(VARIANT* child) override;
    HRESULT STDMETHODCALLTYPE get_accSelection(VARIANT* children) override;
    HRESULT STDMETHODCALLTYPE get_accDefaultAction(VARIANT id, BSTR* action) override;
    HRESULT STDMETHODCALLTYPE accSelect(LONG flags, VARIANT id) override;
    HRESULT STDMETHODCALLTYPE accLocation(
        LONG* left, LONG* top, LONG* width, LONG* height, VARIANT id) override;
    HRESULT STDMETHODCALLTYPE accNavigate(LONG direction, VARIANT start, VARIANT* end) override;
    HRESULT STDMETHODCALLTYPE accHitTest(LONG x, LONG y, VARIANT* child) override;
    HRESULT STDMETHODCALLTYPE accDoDefaultAction(VARIANT id) override;
    HRESULT STDMETHODCALLTYPE put_accValue(VARIANT id, BSTR value) override;
};

ZYLUI_API void CreateNodeAccessibilityProxy(
    PlatformAccessibilityProxy& proxy, AccessibilityHandler& handler);

// What the system and assistive programs know the object by, with a reference for the caller;
// S_FALSE for one that stays hidden.
ZYLUI_API HRESULT DispatchForObject(AccessibleObject* object, IDispatch** out);

// Answers WM_GETOBJECT for a window or something in it; false leaves the message to the system.
ZYLUI_API bool HandleGetObjectMessage(
    ui::UI_Node* window, WPARAM wParam, LPARAM objectID, LRESULT* result);

} // namespace zylui::accessibility
