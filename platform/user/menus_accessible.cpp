// What screen readers hear of open menus. Items go by their number, which counts from 1.

#include "platform/accessibility/window_object.h"
#include "platform/user/open_menu.h"

namespace platform {
namespace {

// Answers IAccessible calls about an open menu or menu bar, one object serving both the menu, as
// id 0, and its items. It keeps no items itself: the answers look the open menu up again by window
// and object number, since a client may hold the object after the menu has closed. Find then turns
// an id into an item, and a null from it has to be read together with the id. AnswerForMenu hands
// the object out while the menu is open.
class MenuObject : public WindowObject {
public:
    using WindowObject::WindowObject;

    HRESULT get_accChildCount(LONG* count) override
    {
        // A closed menu counts as empty and is no error.
        auto const* const menu = FindOpenMenu(mWindow, mID);
        *count = menu ? static_cast<LONG>(menu->items.size()) : 0;
        return S_OK;
    }
    HRESULT get_accChild(VARIANT, IDispatch** child) override
    {
        *child = nullptr;
        return S_FALSE; // an item speaks through its menu
    }
    HRESULT get_accName(VARIANT id, BSTR* name) override
    {
        auto const* const item = Find(id);
        return Give(item ? item->text.label : L"", name);
    }
    HRESULT get_accKeyboardShortcut(VARIANT id, BSTR* shortcut) override
    {
        auto const* const item = Find(id);
        return Give(item ? item->text.shortcut : L"", shortcut);
    }
    HRESULT get_accRole(VARIANT id, VARIANT* role) override
    {
        auto const* const menu = FindOpenMenu(mWindow, mID);
        auto const* const item = Find(id);
        // Find gives null for id 0 as well, so a null item is an error just for other ids. Past
        // this line, no item means the menu itself.
        if (!menu || (id.lVal && !item))
            return E_FAIL;
        if (!item)
            return Give(menu->isBar ? ROLE_SYSTEM_MENUBAR : ROLE_SYSTEM_MENUPOPUP, role);
        bool const isLine = item->item.type & MFT_SEPARATOR;
        return Give(isLine ? ROLE_SYSTEM_SEPARATOR : ROLE_SYSTEM_MENUITEM, role);
    }
    HRESULT get_accState(VARIANT id, VARIANT* state) override
    {
        auto const* const menu = FindOpenMenu(mWindow, mID);
        // The menu itself has the keys while it highlights none.
        bool const isHighlighted =
            menu && menu->highlighted == static_cast<std::size_t>(id.lVal - 1);
        LONG const focus = STATE_SYSTEM_FOCUSABLE | (isHighlighted ? STATE_SYSTEM_FOCUSED : 0);
        auto const* const item = Find(id);
        if (!item && id.lVal)
            return E_FAIL;
        // With an item highlighted, the menu does not claim the focus and the state of its window
        // is given.
        if (!item)
            return isHighlighted ? Give(focus, state) : WindowObject::get_accState(id, state);
        return Give(focus | (IsDisabled(item->item) ? STATE_SYSTEM_UNAVAILABLE : 0)
                | (item->item.state & MF_CHECKED ? STATE_SYSTEM_CHECKED : 0)
                | (item->item.subMenu ? STATE_SYSTEM_HASPOPUP : 0),
            state);
    }
    HRESULT accLocation(LONG* left, LONG* top, LONG* width, LONG* height, VARIANT id) override
    {
        auto const* const menu = FindOpenMenu(mWindow, mID);
        if (!menu)
            return E_FAIL;
        // Id 0 gets the bounds of the whole menu, and so does an id past the last item.
        auto const place =
            Find(id) ? menu->GetPlace(static_cast<std::size_t>(id.lVal - 1)) : menu->GetBounds();
        return Give(place, left, top, width, height);
    }
    HRESULT get_accDefaultAction(VARIANT id, BSTR* action) override
    {
        return Give(Find(id) ? L"Execute" : L"", action);
    }
    HRESULT accDoDefaultAction(VARIANT id) override
    {
        if (!Find(id))
            return DISP_E_MEMBERNOTFOUND;
        // Find has just succeeded, so the menu is open and needs no second check. The highlight is
        // set first, so that it stands when the posted key is handled, which happens after this
        // call returns.
        FindOpenMenu(mWindow, mID)->Highlight(static_cast<std::size_t>(id.lVal - 1));
        PostMessageW(mWindow, WM_KEYDOWN, VK_RETURN, 0);
        return S_OK;
    }

private:
    OpenItem const* Find(VARIANT const& id) const // null: it is about the menu, or that is closed
    {
        auto const* const menu = FindOpenMenu(mWindow, mID);
        // Id 0 wraps to the greatest size_t, so the one comparison below rejects it along with ids
        // that are too high. Of 3 items, id 3 gives index 2 and id 4 gives null.
        auto const index = static_cast<std::size_t>(id.lVal - 1);
        return menu && index < menu->items.size() ? &menu->items[index] : nullptr;
    }
};

} // namespace

LRESULT AnswerForMenu(HWND window, LONG id)
{
    // LresultFromObject holds its own reference, so the one taken here may end with the statement.
    // Zero means there is no object to offer.
    return FindOpenMenu(window, id)
        ? LresultFromObject(IID_IAccessible, 0, WindowObject::Get<MenuObject>(window, id).get())
        : 0;
}

} // namespace platform
