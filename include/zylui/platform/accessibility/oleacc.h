#pragma once

#include "zylui/platform/ole/ole.h"

#include <functional>

// Values of any type

using BSTR = WCHAR*;
using VARTYPE = WORD;

constexpr VARTYPE VT_EMPTY = 0;
constexpr VARTYPE VT_I4 = 3;
constexpr VARTYPE VT_DISPATCH = 9;
constexpr VARTYPE VT_UNKNOWN = 13;
constexpr VARTYPE VT_I8 = 20;

constexpr HRESULT DISP_E_MEMBERNOTFOUND = static_cast<HRESULT>(0x80020003u);
constexpr HRESULT DISP_E_TYPEMISMATCH = static_cast<HRESULT>(0x80020005u);

struct IDispatch;

struct VARIANT {
    VARTYPE vt;
    WORD wReserved1;
    WORD wReserved2;
    WORD wReserved3;
    union {
        LONGLONG llVal;
        LONG lVal;
        IUnknown* punkVal;
        IDispatch* pdispVal;
        void* reserved[2];
    };
};
static_assert(sizeof(VARIANT) == 24);

BSTR SysAllocString(LPCWSTR text);
void SysFreeString(BSTR text);
void VariantInit(VARIANT* variant);
HRESULT VariantClear(VARIANT* variant);
// From whole numbers to VT_I8 only.
HRESULT VariantChangeType(VARIANT* target, VARIANT const* source, USHORT flags, VARTYPE type);

// Accessible objects

inline constexpr IID IID_IDispatch{0x00020400, 0, 0, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}};
inline constexpr IID IID_IEnumVARIANT{0x00020404, 0, 0, {0xC0, 0, 0, 0, 0, 0, 0, 0x46}};
inline constexpr IID IID_IAccessible{
    0x618736E0, 0x3C3D, 0x11CF, {0x81, 0x0C, 0x00, 0xAA, 0x00, 0x38, 0x9B, 0x71}};

using LCID = DWORD;
using DISPID = LONG;
using LPOLESTR = WCHAR*;
struct ITypeInfo;
struct DISPPARAMS;
struct EXCEPINFO;

struct IDispatch : IUnknown {
    virtual HRESULT STDMETHODCALLTYPE GetTypeInfoCount(UINT* count) = 0;
    virtual HRESULT STDMETHODCALLTYPE GetTypeInfo(UINT index, LCID locale, ITypeInfo** info) = 0;
    virtual HRESULT STDMETHODCALLTYPE GetIDsOfNames(
        REFIID iid, LPOLESTR* names, UINT count, LCID locale, DISPID* ids) = 0;
    virtual HRESULT STDMETHODCALLTYPE Invoke(DISPID member, REFIID iid, LCID locale, WORD flags,
        DISPPARAMS* parameters, VARIANT* result, EXCEPINFO* exception, UINT* argument) = 0;

protected:
    ~IDispatch() = default;
};

struct IEnumVARIANT : IUnknown {
    virtual HRESULT STDMETHODCALLTYPE Next(ULONG count, VARIANT* variants, ULONG* fetched) = 0;
    virtual HRESULT STDMETHODCALLTYPE Skip(ULONG count) = 0;
    virtual HRESULT STDMETHODCALLTYPE Reset() = 0;
    virtual HRESULT STDMETHODCALLTYPE Clone(IEnumVARIANT** copy) = 0;

protected:
    ~IEnumVARIANT() = default;
};

struct IAccessible : IDispatch {
    virtual HRESULT STDMETHODCALLTYPE get_accParent(IDispatch** parent) = 0;
    virtual HRESULT STDMETHODCALLTYPE get_accChildCount(LONG* count) = 0;
    virtual HRESULT STDMETHODCALLTYPE get_accChild(VARIANT id, IDispatch** child) = 0;
    virtual HRESULT STDMETHODCALLTYPE get_accName(VARIANT id, BSTR* name) = 0;
    virtual HRESULT STDMETHODCALLTYPE get_accValue(VARIANT id, BSTR* value) = 0;
    virtual HRESULT STDMETHODCALLTYPE get_accDescription(VARIANT id, BSTR* description) = 0;
    virtual HRESULT STDMETHODCALLTYPE get_accRole(VARIANT id, VARIANT* role) = 0;
    virtual HRESULT STDMETHODCALLTYPE get_accState(VARIANT id, VARIANT* state) = 0;
    virtual HRESULT STDMETHODCALLTYPE get_accHelp(VARIANT id, BSTR* help) = 0;
    virtual HRESULT STDMETHODCALLTYPE get_accHelpTopic(BSTR* file, VARIANT id, LONG* topic) = 0;
    virtual HRESULT STDMETHODCALLTYPE get_accKeyboardShortcut(VARIANT id, BSTR* shortcut) = 0;
    virtual HRESULT STDMETHODCALLTYPE get_accFocus(VARIANT* child) = 0;
    virtual HRESULT STDMETHODCALLTYPE get_accSelection(VARIANT* children) = 0;
    virtual HRESULT STDMETHODCALLTYPE get_accDefaultAction(VARIANT id, BSTR* action) = 0;
    virtual HRESULT STDMETHODCALLTYPE accSelect(LONG flags, VARIANT id) = 0;
    virtual HRESULT STDMETHODCALLTYPE accLocation(
        LONG* left, LONG* top, LONG* width, LONG* height, VARIANT id) = 0;
    virtual HRESULT STDMETHODCALLTYPE accNavigate(LONG direction, VARIANT start, VARIANT* end) = 0;
    virtual HRESULT STDMETHODCALLTYPE accHitTest(LONG x, LONG y, VARIANT* child) = 0;
    virtual HRESULT STDMETHODCALLTYPE accDoDefaultAction(VARIANT id) = 0;
    virtual HRESULT STDMETHODCALLTYPE put_accName(VARIANT id, BSTR name) = 0;
    virtual HRESULT STDMETHODCALLTYPE put_accValue(VARIANT id, BSTR value) = 0;

protected:
    ~IAccessible() = default;
};

constexpr LONG OBJID_WINDOW = 0;
constexpr LONG OBJID_CLIENT = -4;
constexpr LONG CHILDID_SELF = 0;

constexpr LONG NAVDIR_NEXT = 5;
constexpr LONG NAVDIR_PREVIOUS = 6;
constexpr LONG NAVDIR_FIRSTCHILD = 7;
constexpr LONG NAVDIR_LASTCHILD = 8;

constexpr LONG ROLE_SYSTEM_SCROLLBAR = 0x03;
constexpr LONG ROLE_SYSTEM_WINDOW = 0x09;
constexpr LONG ROLE_SYSTEM_CLIENT = 0x0A;
constexpr LONG ROLE_SYSTEM_MENUPOPUP = 0x0B;
constexpr LONG ROLE_SYSTEM_MENUITEM = 0x0C;
constexpr LONG ROLE_SYSTEM_PANE = 0x10;
constexpr LONG ROLE_SYSTEM_DIALOG = 0x12;
constexpr LONG ROLE_SYSTEM_GROUPING = 0x14;
constexpr LONG ROLE_SYSTEM_SEPARATOR = 0x15;
constexpr LONG ROLE_SYSTEM_COLUMNHEADER = 0x19;
constexpr LONG ROLE_SYSTEM_LINK = 0x1E;
constexpr LONG ROLE_SYSTEM_LIST = 0x21;
constexpr LONG ROLE_SYSTEM_LISTITEM = 0x22;
constexpr LONG ROLE_SYSTEM_OUTLINE = 0x23;
constexpr LONG ROLE_SYSTEM_OUTLINEITEM = 0x24;
constexpr LONG ROLE_SYSTEM_PAGETAB = 0x25;
constexpr LONG ROLE_SYSTEM_PROPERTYPAGE = 0x26;
constexpr LONG ROLE_SYSTEM_INDICATOR = 0x27;
constexpr LONG ROLE_SYSTEM_GRAPHIC = 0x28;
constexpr LONG ROLE_SYSTEM_STATICTEXT = 0x29;
constexpr LONG ROLE_SYSTEM_TEXT = 0x2A;
constexpr LONG ROLE_SYSTEM_PUSHBUTTON = 0x2B;
constexpr LONG ROLE_SYSTEM_CHECKBUTTON = 0x2C;
constexpr LONG ROLE_SYSTEM_RADIOBUTTON = 0x2D;
constexpr LONG ROLE_SYSTEM_COMBOBOX = 0x2E;
constexpr LONG ROLE_SYSTEM_PROGRESSBAR = 0x30;
constexpr LONG ROLE_SYSTEM_DIAL = 0x31;
constexpr LONG ROLE_SYSTEM_SLIDER = 0x33;
constexpr LONG ROLE_SYSTEM_SPINBUTTON = 0x34;
constexpr LONG ROLE_SYSTEM_PAGETABLIST = 0x3C;

constexpr LONG STATE_SYSTEM_UNAVAILABLE = 0x1;
constexpr LONG STATE_SYSTEM_SELECTED = 0x2;
constexpr LONG STATE_SYSTEM_FOCUSED = 0x4;
constexpr LONG STATE_SYSTEM_PRESSED = 0x8;
constexpr LONG STATE_SYSTEM_CHECKED = 0x10;
constexpr LONG STATE_SYSTEM_MIXED = 0x20;
constexpr LONG STATE_SYSTEM_READONLY = 0x40;
constexpr LONG STATE_SYSTEM_EXPANDED = 0x200;
constexpr LONG STATE_SYSTEM_COLLAPSED = 0x400;
constexpr LONG STATE_SYSTEM_INVISIBLE = 0x8000;
constexpr LONG STATE_SYSTEM_OFFSCREEN = 0x10000;
constexpr LONG STATE_SYSTEM_FOCUSABLE = 0x100000;
constexpr LONG STATE_SYSTEM_SELECTABLE = 0x200000;
constexpr LONG STATE_SYSTEM_MULTISELECTABLE = 0x1000000;
constexpr LONG STATE_SYSTEM_PROTECTED = 0x20000000;
constexpr LONG STATE_SYSTEM_HASPOPUP = 0x40000000;

// A window answers WM_GETOBJECT with what LresultFromObject makes of an object. One that does not
// answer is shown as a plain window.
LRESULT LresultFromObject(REFIID iid, WPARAM wParam, IUnknown* object);
HRESULT AccessibleObjectFromWindow(HWND window, DWORD id, REFIID iid, void** object);

// Events

constexpr DWORD EVENT_SYSTEM_ALERT = 0x0002;
constexpr DWORD EVENT_OBJECT_CREATE = 0x8000;
constexpr DWORD EVENT_OBJECT_DESTROY = 0x8001;
constexpr DWORD EVENT_OBJECT_FOCUS = 0x8005;
constexpr DWORD EVENT_OBJECT_SELECTION = 0x8006;
constexpr DWORD EVENT_OBJECT_SELECTIONWITHIN = 0x8009;
constexpr DWORD EVENT_OBJECT_STATECHANGE = 0x800A;
constexpr DWORD EVENT_OBJECT_CONTENTSCROLLED = 0x8015;

void NotifyWinEvent(DWORD event, HWND window, LONG object, LONG child);

namespace platform {

using WinEventListener = std::function<void(DWORD event, HWND window, LONG object, LONG child)>;

// The one who hears of NotifyWinEvent, if any.
void SetWinEventListener(WinEventListener listener);

} // namespace platform
