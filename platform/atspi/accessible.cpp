#include "platform/atspi/accessible.h"

namespace platform {

VARIANT MakeID(LONG number)
{
    VARIANT id = {};
    id.vt = VT_I4;
    id.lVal = number;
    return id;
}

Ref<IAccessible> AsAccessible(Ref<IUnknown> const& object)
{
    IAccessible* found = nullptr;
    if (object)
        object->QueryInterface(IID_IAccessible, reinterpret_cast<void**>(&found));
    return found ? Adopt(found) : nullptr;
}

Ref<IAccessible> AskWindow(HWND window, LONG id)
{
    IAccessible* found = nullptr;
    AccessibleObjectFromWindow(
        window, static_cast<DWORD>(id), IID_IAccessible, reinterpret_cast<void**>(&found));
    return found ? Adopt(found) : nullptr;
}

// Readers need no windows inside of others: what is in one stands in its place.
Ref<IAccessible> SkipFrame(Ref<IAccessible> const& object)
{
    VARIANT role = {};
    IDispatch* content = nullptr;
    if (!object || object->get_accRole(MakeID(CHILDID_SELF), &role) != S_OK
        || role.lVal != ROLE_SYSTEM_WINDOW || object->get_accChild(MakeID(1), &content) != S_OK)
        return object;
    auto const inner = AsAccessible(Adopt(content));
    return inner ? inner : object;
}

// The field of a popup is none of its children, which are the items. So the popup stands for it.
Ref<IAccessible> SkipField(Ref<IAccessible> const& object)
{
    VARIANT role = {};
    IDispatch* around = nullptr;
    if (!object || object->get_accParent(&around) != S_OK)
        return object;
    auto const popup = AsAccessible(Adopt(around));
    bool const isField = popup && popup->get_accRole(MakeID(CHILDID_SELF), &role) == S_OK
        && role.lVal == ROLE_SYSTEM_COMBOBOX;
    return isField ? popup : object;
}

Ref<IAccessible> AskChild(IAccessible& object, int index)
{
    IDispatch* found = nullptr;
    bool const isObject = object.get_accChild(MakeID(index + 1), &found) == S_OK && found;
    return isObject ? SkipFrame(AsAccessible(Adopt(found))) : nullptr;
}

} // namespace platform
