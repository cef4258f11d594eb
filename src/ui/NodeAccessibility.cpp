#include "zylui/ui/NodeAccessibility.h"

#include "AnsweringPeople.h"
#include "TypingKeeper.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/ui/AccessibleEnumerator.h"
#include "zylui/ui/UI_Node.h"

#include <algorithm>
#include <iterator>
#include <limits>

namespace zylui::accessibility {

using zylcore::utility::HoldIfCounted;
using zylcore::utility::RefCountedObject;

namespace {

// Lets no error out to the system.
template <class Question> HRESULT Answer(Question const& question)
{
    HRESULT answer = E_FAIL;
    zylcore::config::ErrorManager::Get().Run([&] { answer = question(); });
    return answer;
}

bool ReadChildID(VARIANT const& id, LONGLONG& number)
{
    VARIANT converted;
    VariantInit(&converted);
    if (FAILED(VariantChangeType(&converted, &id, 0, VT_I8)))
        return false;
    number = converted.llVal;
    return true;
}

ULong32 CountChildren(AccessibleObject const& object)
{
    ULong32 count = 0;
    return object.Acc_GetChildCount(count) ? count : 0;
}

AccessibleObject* GetChild(AccessibleObject& object, ULong32 index)
{
    AccessibleObject* child = nullptr;
    return object.Acc_GetChildFromIndex(index, &child) ? child : nullptr;
}

AccessibleObject* GetParentObject(AccessibleObject& object)
{
    AccessibleObject* parent = nullptr;
    return object.Acc_GetParent(&parent) ? parent : nullptr;
}

// Puts a question to the object that the id names; `otherwise` is the answer when there is none.
template <class Question>
HRESULT Ask(
    AccessibleObject* object, VARIANT const& id, HRESULT otherwise, Question const& question)
{
    return Answer([&] {
        LONGLONG number = 0;
        if (!ReadChildID(id, number))
            return E_FAIL;
        if (object && number != CHILDID_SELF) {
            bool const isIndex = number > 0 && number <= std::numeric_limits<ULong32>::max();
            object = isIndex ? GetChild(*object, static_cast<ULong32>(number - 1)) : nullptr;
        }
        // An action may remove what it is done to.
        auto const keepAlive = HoldIfCounted(dynamic_cast<RefCountedObject*>(object));
        return object ? question(*object) : otherwise;
    });
}

HRESULT GiveText(UTF16String const& text, BSTR* out)
{
    *out = SysAllocString(text.c_str());
    return *out ? S_OK : E_OUTOFMEMORY;
}

HRESULT AskText(AccessibleObject* object, VARIANT const& id, BSTR* out,
    bool (AccessibleObject::*question)(UTF16String&) const)
{
    if (!out)
        return E_INVALIDARG;
    return Ask(object, id, S_FALSE, [&](AccessibleObject const& target) {
        UTF16String text;
        return (target.*question)(text) && !text.empty() ? GiveText(text, out) : S_FALSE;
    });
}

// Who hears of that may take the object away, so that it is looked up again afterwards. False if a
// dialog keeps people in their text.
bool TellTypedBefore(AccessibleObject* object, VARIANT const& id, bool isPress = false)
{
    return S_FALSE != Ask(object, id, S_OK, [=](AccessibleObject& target) {
        AccessibleObject* chosen = &target;
        while (chosen && !dynamic_cast<ui::UI_Node*>(chosen)) // such as an item of a popup
            chosen = GetParentObject(*chosen);
        if (!chosen)
            return S_OK;
        auto& node = dynamic_cast<ui::UI_Node&>(*chosen);
        ui::UI_Node* const focused = isPress ? ui::UI_Node::UI_GetKeyboardFocusLeafNode() : nullptr;
        auto const press =
            focused ? focused->UI_DoPressWhileTyping(&node) : ui::UI_Node::kPressEndsTyping;
        if (press == ui::UI_Node::kPressEndsTyping)
            ui::TypingKeeper::Get().TellBefore(node);
        return press == ui::UI_Node::kPressIsOver ? S_FALSE : S_OK;
    });
}

HRESULT GiveNumber(LONG number, VARIANT* out)
{
    VariantInit(out);
    out->vt = VT_I4;
    out->lVal = number;
    return S_OK;
}

LONG ToSystemRole(Role role)
{
    constexpr LONG kRoles[] = {0, ROLE_SYSTEM_SCROLLBAR, ROLE_SYSTEM_CLIENT, ROLE_SYSTEM_PANE,
        ROLE_SYSTEM_DIALOG, ROLE_SYSTEM_GROUPING, ROLE_SYSTEM_COLUMNHEADER, ROLE_SYSTEM_LINK,
        ROLE_SYSTEM_LIST, ROLE_SYSTEM_LISTITEM, ROLE_SYSTEM_OUTLINE, ROLE_SYSTEM_OUTLINEITEM,
        ROLE_SYSTEM_PAGETAB, ROLE_SYSTEM_PROPERTYPAGE, ROLE_SYSTEM_INDICATOR, ROLE_SYSTEM_GRAPHIC,
        ROLE_SYSTEM_STATICTEXT, ROLE_SYSTEM_TEXT, ROLE_SYSTEM_PUSHBUTTON, ROLE_SYSTEM_CHECKBUTTON,
        ROLE_SYSTEM_RADIOBUTTON, ROLE_SYSTEM_COMBOBOX, ROLE_SYSTEM_PROGRESSBAR, ROLE_SYSTEM_DIAL,
        ROLE_SYSTEM_SLIDER, ROLE_SYSTEM_SPINBUTTON, ROLE_SYSTEM_PAGETABLIST, ROLE_SYSTEM_MENUPOPUP,
        ROLE_SYSTEM_MENUITEM, ROLE_SYSTEM_SEPARATOR};
    static_assert(std::size(kRoles) == kRoleSeparator + 1);
    return role >= 0 && role <= kRoleSeparator ? kRoles[role] : 0;
}

LONG ToSystemState(Flags<ULong32> state)
{
    constexpr struct {
        AccState state;
        LONG system;
    } kStates[] = {
        {kAccStateUnavailable, STATE_SYSTEM_UNAVAILABLE},
        {kAccStateSelected, STATE_SYSTEM_SELECTED},
        {kAccStateFocused, STATE_SYSTEM_FOCUSED},
        {kAccStatePressed, STATE_SYSTEM_PRESSED},
        {kAccStateChecked, STATE_SYSTEM_CHECKED},
        {kAccStateReadOnly, STATE_SYSTEM_READONLY},
        {kAccStateExpanded, STATE_SYSTEM_EXPANDED},
        {kAccStateCollapsed, STATE_SYSTEM_COLLAPSED},
        {kAccStateInvisible, STATE_SYSTEM_INVISIBLE},
        {kAccStateOffscreen, STATE_SYSTEM_OFFSCREEN},
        {kAccStateFocusable, STATE_SYSTEM_FOCUSABLE},
        {kAccStateSelectable, STATE_SYSTEM_SELECTABLE},
        {kAccStateMultiSelectable, STATE_SYSTEM_MULTISELECTABLE},
        {kAccStateProtected, STATE_SYSTEM_PROTECTED},
        {kAccStateHasPopup, STATE_SYSTEM_HASPOPUP},
        {kAccStateMixed, STATE_SYSTEM_MIXED},
    };
    LONG system = 0;
    for (auto const& entry : kStates) {
        if (state.IsSet(entry.state))
            system |= entry.system;
    }
    return system;
}

// The one that assistive programs hold already, else a new one; none for an object that stays
// hidden.
PlatformAccessibilityProxy GetProxy(AccessibleObject& object)
{
    PlatformAccessibilityProxy proxy(
        object.Acc_GetAccessibilityHandler().GetOSAccessibilityHandler()->GetAccessibilityProxy());
    if (!proxy)
        object.CreateAccessibilityProxy(proxy);
    return proxy;
}

HRESULT GetWindowObject(HWND window, LONG id, IDispatch** out)
{
    IAccessible* object = nullptr;
    HRESULT const result = AccessibleObjectFromWindow(
        window, static_cast<DWORD>(id), IID_IAccessible, reinterpret_cast<void**>(&object));
    *out = object;
    return result;
}

// False, and nothing changes, for an object that stays hidden.
bool GiveObject(AccessibleObject* object, VARIANT* out)
{
    IDispatch* found = nullptr;
    if (DispatchForObject(object, &found) != S_OK)
        return false;
    out->vt = VT_DISPATCH;
    out->pdispVal = found;
    return true;
}

AccessibleObject* GetSibling(AccessibleObject& object, LONG direction)
{
    AccessibleObject* const parent = GetParentObject(object);
    ULong32 index = 0;
    if (!parent || !parent->Acc_GetIndexOfChild(&object, index))
        return nullptr;
    // For the first child, index - 1 wraps around to more than the count.
    index = direction == NAVDIR_NEXT ? index + 1 : index - 1;
    return index < CountChildren(*parent) ? GetChild(*parent, index) : nullptr;
}

} // namespace

HRESULT DispatchForObject(AccessibleObject* object, IDispatch** out)
{
    *out = nullptr;
    if (!object)
        return E_INVALIDARG;
    HWND window = nullptr;
    if (object->Acc_GetPlatformWindow(window)) {
        bool const isWindowNode =
            object->Acc_GetAccessibilityHandler().UI_IsAccessibilityEventRecipient();
        return GetWindowObject(window, isWindowNode ? OBJID_WINDOW : OBJID_CLIENT, out);
    }
    *out = GetProxy(*object).detach();
    return *out ? S_OK : S_FALSE;
}

HRESULT NodeAccessibility::get_accParent(IDispatch** parent)
{
    if (!parent)
        return E_INVALIDARG;
    *parent = nullptr;
    return Answer([&]() -> HRESULT {
        AccessibleObject* const object = GetAccObject_();
        if (!object)
            return S_FALSE;
        HWND window = nullptr;
        if (object->Acc_GetAccessibilityHandler().UI_IsAccessibilityEventRecipient()
            && object->Acc_GetPlatformWindow(window)) {
            HWND const parentWindow = ::GetParent(window);
            return parentWindow ? GetWindowObject(parentWindow, OBJID_WINDOW, parent) : S_FALSE;
        }
        AccessibleObject* const parentObject = GetParentObject(*object);
        return parentObject ? DispatchForObject(parentObject, parent) : S_FALSE;
    });
}

HRESULT NodeAccessibility::get_accChildCount(LONG* count)
{
    if (!count)
        return E_INVALIDARG;
    *count = 0;
    return Answer([&] {
        if (AccessibleObject const* const object = GetAccObject_())
            *count = static_cast<LONG>(CountChildren(*object));
        return S_OK;
    });
}

HRESULT NodeAccessibility::get_accChild(VARIANT id, IDispatch** child)
{
    if (!child || id.vt == VT_EMPTY)
        return E_INVALIDARG;
    if (id.vt == VT_I4 && id.lVal == CHILDID_SELF)
        return S_FALSE;
    return Ask(GetAccObject_(), id, S_FALSE,
        [&](AccessibleObject& target) { return DispatchForObject(&target, child); });
}

HRESULT NodeAccessibility::get_accName(VARIANT id, BSTR* name)
{
    if (!name)
        return E_INVALIDARG;
    return Ask(GetAccObject_(), id, S_FALSE, [&](AccessibleObject& target) {
        UTF16String found;
        return FindNameForAccessibleObject(&target, found) ? GiveText(found, name) : S_FALSE;
    });
}

HRESULT NodeAccessibility::get_accValue(VARIANT id, BSTR* value)
{
    return AskText(GetAccObject_(), id, value, &AccessibleObject::Acc_GetValue);
}

HRESULT NodeAccessibility::get_accDescription(VARIANT id, BSTR* description)
{
    return AskText(GetAccObject_(), id, description, &AccessibleObject::Acc_GetDescription);
}

HRESULT NodeAccessibility::get_accKeyboardShortcut(VARIANT id, BSTR* shortcut)
{
    return AskText(GetAccObject_(), id, shortcut, &AccessibleObject::Acc_GetKeyboardShortcut);
}

HRESULT NodeAccessibility::get_accRole(VARIANT id, VARIANT* role)
{
    if (!role)
        return E_INVALIDARG;
    return Ask(GetAccObject_(), id, S_FALSE, [&](AccessibleObject const& target) {
        Role found = kRoleNone;
        return target.Acc_GetRole(found) ? GiveNumber(ToSystemRole(found), role) : S_FALSE;
    });
}

HRESULT NodeAccessibility::get_accState(VARIANT id, VARIANT* state)
{
    if (!state)
        return E_INVALIDARG;
    return Ask(GetAccObject_(), id, S_FALSE, [&](AccessibleObject const& target) {
        Flags<ULong32> found;
        return target.Acc_GetState(found) ? GiveNumber(ToSystemState(found), state) : S_FALSE;
    });
}

HRESULT NodeAccessibility::get_accFocus(VARIANT* child)
{
    if (!child)
        return E_INVALIDARG;
    VariantInit(child);
    return Answer([&] {
        auto const isFocused = [](AccessibleObject const* object) {
            bool focused = false;
            return object && object->Acc_IsFocused(focused) && focused;
        };
        AccessibleObject* const object = GetAccObject_();
        if (!isFocused(object))
            return S_FALSE;

        ULong32 const count = CountChildren(*object);
        for (ULong32 i = 0; i < count; ++i) {
            AccessibleObject* const candidate = GetChild(*object, i);
            if (!isFocused(candidate))
                continue;
            if (GiveObject(candidate, child))
                return S_OK;
            break;
        }
        return GiveNumber(CHILDID_SELF, child);
    });
}

HRESULT NodeAccessibility::get_accSelection(VARIANT* children)
{
    if (!children)
        return E_INVALIDARG;
    return Answer([&] {
        AccessibleObject* const object = GetAccObject_();
        std::vector<AccessibleObject*> selected;
        if (!object || !object->Acc_GetSelectedChildren(selected))
            return S_FALSE;

        AccessibleEnumerator::Elements elements;
        for (AccessibleObject* const child : selected) {
            IDispatch* found = nullptr;
            if (DispatchForObject(child, &found) == S_OK)
                elements.emplace_back(found, /*add_ref=*/false);
        }
        VariantInit(children);
        children->punkVal = new AccessibleEnumerator(std::move(elements));
        children->vt = VT_UNKNOWN;
        return S_OK;
    });
}

HRESULT NodeAccessibility::get_accDefaultAction(VARIANT id, BSTR* action)
{
    if (!action)
        return E_INVALIDARG;
    return Ask(GetAccObject_(), id, DISP_E_MEMBERNOTFOUND, [&](AccessibleObject const& target) {
        UTF16String text;
        return target.Acc_GetDefaultActionDescription(text) ? GiveText(text, action)
                                                            : DISP_E_MEMBERNOTFOUND;
    });
}

HRESULT NodeAccessibility::accSelect(LONG flags, VARIANT id)
{
    TellTypedBefore(GetAccObject_(), id);
    return Ask(GetAccObject_(), id, DISP_E_MEMBERNOTFOUND, [&](AccessibleObject& target) {
        // AccSelect has the system's values.
        Flags<ULong32> const selection(static_cast<ULong32>(flags));
        return target.Acc_Select(selection) ? S_OK : DISP_E_MEMBERNOTFOUND;
    });
}

HRESULT NodeAccessibility::accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT id)
{
    if (!left || !top || !width || !height)
        return E_INVALIDARG;
    return Ask(GetAccObject_(), id, DISP_E_MEMBERNOTFOUND, [&](AccessibleObject const& target) {
        RectT<Long32> rect;
        if (!target.Acc_GetGlobalLocation(rect))
            return DISP_E_MEMBERNOTFOUND;
        *left = rect.Left();
        *top = rect.Top();
        *width = rect.Width();
        *height = rect.Height();
        return S_OK;
    });
}

HRESULT NodeAccessibility::accNavigate(LONG direction, VARIANT start, VARIANT* end)
{
    if (!end)
        return E_INVALIDARG;
    VariantInit(end);
    return Answer([&] {
        AccessibleObject* const object = GetAccObject_();
        if (!object)
            return S_FALSE;
        LONGLONG id = 0;
        if (!ReadChildID(start, id))
            return E_FAIL;

        bool const sideways = direction == NAVDIR_NEXT || direction == NAVDIR_PREVIOUS;
        if (sideways && id == CHILDID_SELF)
            return GiveObject(GetSibling(*object, direction), end) ? S_OK : S_FALSE;

        ULong32 const count = CountChildren(*object);
        switch (direction) {
        case NAVDIR_NEXT:
            id = std::min<LONGLONG>(id, count) + 1;
            break;
        case NAVDIR_PREVIOUS:
            id = std::max<LONGLONG>(id, CHILDID_SELF) - 1;
            break;
        case NAVDIR_FIRSTCHILD:
            id = 1;
            break;
        case NAVDIR_LASTCHILD:
            id = count;
            break;
        default:
            return E_NOTIMPL;
        }
        if (id < 1 || id > count)
            return S_FALSE;
        return GiveObject(GetChild(*object, static_cast<ULong32>(id - 1)), end)
            ? S_OK
            : GiveNumber(static_cast<LONG>(id), end);
    });
}

HRESULT NodeAccessibility::accHitTest(LONG x, LONG y, VARIANT* child)
{
    if (!child)
        return E_INVALIDARG;
    VariantInit(child);
    return Answer([&] {
        AccessibleObject* const object = GetAccObject_();
        AccessibleObject* hit = nullptr;
        if (!object || !object->Acc_HitTest({x, y}, &hit) || !hit)
            return S_FALSE;
        return hit != object && GiveObject(hit, child) ? S_OK : GiveNumber(CHILDID_SELF, child);
    });
}

HRESULT NodeAccessibility::accDoDefaultAction(VARIANT id)
{
    if (!TellTypedBefore(GetAccObject_(), id, /*isPress=*/true))
        return S_FALSE;
    return Ask(GetAccObject_(), id, DISP_E_MEMBERNOTFOUND, [](AccessibleObject& target) {
        ui::ScAnswering const people;
        return target.Acc_DoDefaultAction() ? S_OK : DISP_E_MEMBERNOTFOUND;
    });
}

HRESULT NodeAccessibility::put_accValue(VARIANT id, BSTR value)
{
    TellTypedBefore(GetAccObject_(), id);
    return Ask(GetAccObject_(), id, DISP_E_MEMBERNOTFOUND, [&](AccessibleObject& target) {
        if (target.Acc_PutValue(value ? value : L""))
            return S_OK;
        Flags<ULong32> state;
        target.Acc_GetState(state);
        return state.IsSet(kAccStateReadOnly) ? E_ACCESSDENIED : DISP_E_MEMBERNOTFOUND;
    });
}

void CreateNodeAccessibilityProxy(PlatformAccessibilityProxy& proxy, AccessibilityHandler& handler)
{
    proxy = PlatformAccessibilityProxy(new NodeAccessibility(handler), /*add_ref=*/false);
}

bool HandleGetObjectMessage(ui::UI_Node* window, WPARAM wParam, LPARAM objectID, LRESULT* result)
{
    // Some senders leave the upper half of a negative number empty.
    LONG const id = static_cast<LONG>(objectID);
    AccessibleObject* object = window;
    if (id != OBJID_CLIENT && (id <= 0 || !window->Acc_GetChildByID(id, &object)))
        return false;
    PlatformAccessibilityProxy const proxy = GetProxy(*object);
    if (!proxy)
        return false;
    *result = LresultFromObject(IID_IAccessible, wParam, proxy.get());
    return true;
}

} // namespace zylui::accessibility
