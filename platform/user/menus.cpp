// Menus as lists of items. What shows of them is in open_menu.cpp and menu_windows.cpp.

#include "platform/user/menus_internal.h"

#include <algorithm>

namespace platform {
namespace {

// Keeps menus as records behind HMENU handles and carries out the Win32 menu calls on them. A call
// that concerns one item goes through FindItem, which searches one menu by position, or by command
// through the sub-menus as well, and the item is then read or changed in place. Sub-menus are
// linked by handle and looked up when needed. None of these calls asks for a redraw.
constexpr UINT kNoItem = 0xFFFFFFFF;

// Shares ownership of the menu, so the record outlives its handle while a caller works on the
// item. The index holds until items are inserted into that menu or erased from it.
struct Place {
    std::shared_ptr<Menu> menu;
    std::size_t index = 0;

    explicit operator bool() const { return menu != nullptr; }
    MenuItem& operator*() const { return menu->items[index]; }
    MenuItem* operator->() const { return &menu->items[index]; }
};

// A command is looked for in the menu itself before its sub-menus.
Place FindItem(HMENU handle, UINT item, bool byPosition)
{
    auto const menu = Find<Menu>(handle);
    if (!menu)
        return {};
    auto& items = menu->items;
    // A position counts in this menu alone: with 3 items, 0 to 2 are found and 3 is not.
    if (byPosition)
        return item < items.size() ? Place{menu, item} : Place{};
    for (std::size_t i = 0; i < items.size(); ++i) {
        if (items[i].command == item)
            return {menu, i};
    }
    for (auto const& each : items) {
        if (auto found = FindItem(each.subMenu, item, false))
            return found;
    }
    return {};
}

void Change(MenuItem& item, MENUITEMINFOW const& info)
{
    if (info.fMask & MIIM_ID)
        item.command = info.wID;
    if (info.fMask & MIIM_SUBMENU)
        item.subMenu = info.hSubMenu;
    if (info.fMask & MIIM_TYPE)
        item.type = info.fType;
    // Must come after the type is set, because the new type decides: a separator gets empty text
    // even when dwTypeData is given. MIIM_TYPE alone replaces the text too.
    if (info.fMask & (MIIM_TYPE | MIIM_STRING))
        item.text = info.dwTypeData && !(item.type & MFT_SEPARATOR) ? info.dwTypeData : L"";
    if (info.fMask & MIIM_CHECKMARKS) {
        item.checkedMark = info.hbmpChecked;
        item.uncheckedMark = info.hbmpUnchecked;
    }
}

// Answers the whole length, however much of the text had room.
UINT CopyText(std::wstring const& text, LPWSTR buffer, UINT capacity)
{
    // copy() returns how many characters it wrote, so the 0 lands right behind them. "Open" with
    // room for 4 leaves "Ope" and still answers 4. Without a buffer or room the text is just
    // measured.
    if (buffer && capacity)
        buffer[text.copy(buffer, capacity - 1)] = 0;
    return static_cast<UINT>(text.size());
}

BOOL Remove(HMENU handle, UINT item, UINT flags, bool destroySubMenu)
{
    auto const found = FindItem(handle, item, flags & MF_BYPOSITION);
    if (!found)
        return FALSE;
    // The handle is read from the item, so this has to precede the erase.
    if (destroySubMenu)
        DestroyMenu(found->subMenu);
    // Found by command, the item may belong to a sub-menu, so the erase goes to found.menu and not
    // to the menu of the handle passed in.
    found.menu->items.erase(found.menu->items.begin() + static_cast<std::ptrdiff_t>(found.index));
    return TRUE;
}

// Answers the former state.
UINT SetState(HMENU handle, UINT item, UINT flags, UINT bits)
{
    auto const found = FindItem(handle, item, flags & MF_BYPOSITION);
    if (!found)
        return kNoItem;
    auto const before = found->state;
    // Other bits of the state survive, and flags outside the mask, such as MF_BYPOSITION, are
    // dropped. With bits 3, flags 1 and a state of 10, the state becomes 9 and the answer is 2.
    found->state = (before & ~bits) | (flags & bits);
    return before & bits;
}

} // namespace
} // namespace platform

using namespace platform;

HMENU CreatePopupMenu()
{
    return MakeHandle<HMENU>(std::make_shared<Menu>());
}

BOOL DestroyMenu(HMENU handle)
{
    auto const menu = Find<Menu>(handle);
    if (!menu)
        return FALSE;
    // The local pointer keeps the items alive for the loop below once the handle is gone.
    RemoveHandle(handle);
    for (auto const& item : menu->items)
        DestroyMenu(item.subMenu);
    return TRUE;
}

int GetMenuItemCount(HMENU handle)
{
    auto const menu = Find<Menu>(handle);
    return menu ? static_cast<int>(menu->items.size()) : -1;
}

BOOL InsertMenuItemW(HMENU handle, UINT item, BOOL byPosition, MENUITEMINFOW const* info)
{
    auto const menu = Find<Menu>(handle);
    if (!menu || info->cbSize != sizeof(MENUITEMINFOW))
        return FALSE;
    MenuItem added;
    Change(added, *info);
    // With neither type nor text in the mask, Change has left both at their defaults.
    if (!(info->fMask & (MIIM_TYPE | MIIM_STRING)))
        added.type = MFT_SEPARATOR; // nothing to show

    // Behind the last item when there is none to go before.
    auto const next = FindItem(handle, item, byPosition);
    // A command can be found in a sub-menu, and the new item then goes there. Position 1 of 3
    // items puts it between the first two; a position past the end puts it at index 3.
    auto const target = next ? next.menu : menu;
    auto const index = next ? next.index : menu->items.size();
    target->items.insert(target->items.begin() + static_cast<std::ptrdiff_t>(index), added);
    return TRUE;
}

BOOL GetMenuItemInfoW(HMENU handle, UINT item, BOOL byPosition, MENUITEMINFOW* info)
{
    auto const found = FindItem(handle, item, byPosition);
    if (!found || info->cbSize != sizeof(MENUITEMINFOW))
        return FALSE;
    // These fields are filled whatever the mask says; the text alone depends on it.
    info->fType = found->type;
    info->fState = found->state;
    info->wID = found->command;
    info->hSubMenu = found->subMenu;
    info->hbmpChecked = found->checkedMark;
    info->hbmpUnchecked = found->uncheckedMark;
    if (info->fMask & (MIIM_TYPE | MIIM_STRING))
        info->cch = CopyText(found->text, info->dwTypeData, info->cch);
    return TRUE;
}

BOOL SetMenuItemInfoW(HMENU handle, UINT item, BOOL byPosition, MENUITEMINFOW const* info)
{
    auto const found = FindItem(handle, item, byPosition);
    if (!found || info->cbSize != sizeof(MENUITEMINFOW))
        return FALSE;
    Change(*found, *info);
    return TRUE;
}

BOOL DeleteMenu(HMENU handle, UINT item, UINT flags)
{
    return Remove(handle, item, flags, /*destroySubMenu=*/true);
}

BOOL RemoveMenu(HMENU handle, UINT item, UINT flags)
{
    return Remove(handle, item, flags, /*destroySubMenu=*/false);
}

HMENU GetSubMenu(HMENU handle, int position)
{
    // A negative position becomes a huge unsigned one, is out of range and gives null.
    auto const found = FindItem(handle, static_cast<UINT>(position), true);
    return found ? found->subMenu : nullptr;
}

int GetMenuStringW(HMENU handle, UINT item, LPWSTR text, int capacity, UINT flags)
{
    auto const found = FindItem(handle, item, flags & MF_BYPOSITION);
    if (!found)
        return 0;
    auto const length = static_cast<int>(CopyText(found->text, text, static_cast<UINT>(capacity)));
    // Cut to what was really written: "Open" with room for 3 leaves "Op" and answers 2, while a
    // null buffer answers 4.
    return text ? std::min(length, capacity - 1) : length;
}

UINT GetMenuState(HMENU handle, UINT item, UINT flags)
{
    auto const found = FindItem(handle, item, flags & MF_BYPOSITION);
    return found ? found->state | found->type : kNoItem;
}

BOOL EnableMenuItem(HMENU handle, UINT item, UINT flags)
{
    // A missing item comes out as -1, which tells it from an enabled one, 0.
    return static_cast<BOOL>(SetState(handle, item, flags, MF_GRAYED | MF_DISABLED));
}

DWORD CheckMenuItem(HMENU handle, UINT item, UINT flags)
{
    return SetState(handle, item, flags, MF_CHECKED);
}

BOOL HiliteMenuItem(HWND, HMENU handle, UINT item, UINT flags)
{
    return SetState(handle, item, flags, MF_HILITE) != kNoItem;
}

BOOL CheckMenuRadioItem(HMENU handle, UINT first, UINT last, UINT checked, UINT flags)
{
    // Numbers in the range that have no item are skipped. For 10 to 12 with 11 checked, 10 and 12
    // lose their marks here.
    for (auto item = first; item <= last; ++item) {
        auto const found = FindItem(handle, item, flags & MF_BYPOSITION);
        if (found && item != checked)
            found->state &= ~MF_CHECKED;
    }
    // Looked up apart from the loop, so it may lie outside the range. If it is missing, the others
    // have lost their marks already.
    auto const found = FindItem(handle, checked, flags & MF_BYPOSITION);
    if (!found)
        return FALSE;
    found->type |= MFT_RADIOCHECK;
    found->state |= MF_CHECKED;
    return TRUE;
}

BOOL GetMenuInfo(HMENU handle, MENUINFO* info)
{
    auto const menu = Find<Menu>(handle);
    if (!menu || info->cbSize != sizeof(MENUINFO))
        return FALSE;
    info->dwStyle = menu->style;
    info->dwMenuData = menu->data;
    return TRUE;
}

BOOL SetMenuInfo(HMENU handle, MENUINFO const* info)
{
    auto const menu = Find<Menu>(handle);
    if (!menu || info->cbSize != sizeof(MENUINFO))
        return FALSE;
    if (info->fMask & MIM_STYLE)
        menu->style = info->dwStyle;
    if (info->fMask & MIM_MENUDATA)
        menu->data = info->dwMenuData;
    return TRUE;
}
