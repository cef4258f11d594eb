#include "zylui/controls/OS_Menu_WIN.h"

#include "ShortcutText.h"
#include "zylui/drawbot/GdiOwners.h"

#include <algorithm>

namespace zylui::utility {

using zylcore::utility::CheckedDynamicCast;

namespace {

MENUITEMINFOW MakeItemInfo(UINT mask)
{
    MENUITEMINFOW info = {};
    info.cbSize = sizeof info;
    info.fMask = mask;
    return info;
}

MENUINFO MakeMenuInfo(ULong32 id)
{
    MENUINFO info = {};
    info.cbSize = sizeof info;
    info.fMask = MIM_MENUDATA;
    info.dwMenuData = id;
    return info;
}

// A bar in the middle of where the system draws its check mark
HBITMAP MakeDash()
{
    int const width = GetSystemMetrics(SM_CXMENUCHECK);
    int const height = GetSystemMetrics(SM_CYMENUCHECK);
    HBITMAP const bitmap = CreateBitmap(width, height, 1, 1, nullptr);
    drawbot::ScOwnedHDC const dc(CreateCompatibleDC(nullptr));
    SelectObject(dc.Get(), bitmap);
    SelectObject(dc.Get(), GetStockObject(NULL_BRUSH));
    PatBlt(dc.Get(), 0, 0, width, height, WHITENESS);
    int const top = height / 2 - 1;
    Rectangle(dc.Get(), 3, top, width - 3, top + 3);
    Rectangle(dc.Get(), 4, top + 1, width - 4, top + 2);
    return bitmap;
}

// The system keeps no copy of it, so it stays for all menus.
HBITMAP GetDash()
{
    static HBITMAP const dash = MakeDash();
    return dash;
}

UTF16String WithoutShortcut(UTF16String text)
{
    std::size_t const tab = text.find(L'\t');
    if (tab != UTF16String::npos && tab > 0)
        text.erase(tab);
    return text;
}

} // namespace

// An item of this menu or of a sub-menu. Where there is none, reading and marking do no harm; other
// changes are errors.
struct OS_Menu_WIN::Item {
    static constexpr UINT kNone = UINT(-1);

    HMENU menu;
    UINT index;

    Item const& MustExist() const
    {
        if (index == kNone)
            ThrowGenericMenuError();
        return *this;
    }

    // Inserting goes before this item, or behind all where there is none.
    void Insert(UTF16String text, ULong32 id, OS_Menu* subMenu) const
    {
        MENUITEMINFOW info = MakeItemInfo(MIIM_STRING | MIIM_ID | MIIM_SUBMENU);
        info.dwTypeData = text.data();
        info.wID = id;
        info.hSubMenu = ToSubMenu(subMenu);
        ThrowIfFailed(InsertMenuItemW(menu, index, TRUE, &info));
        Adopt(subMenu);
    }
    void InsertSeparator(ULong32 id) const
    {
        MENUITEMINFOW info = MakeItemInfo(MIIM_ID | MIIM_TYPE);
        info.fType = MFT_SEPARATOR;
        info.wID = id;
        ThrowIfFailed(InsertMenuItemW(menu, index, TRUE, &info));
    }
    void Remove() const { ThrowIfFailed(DeleteMenu(menu, index, MF_BYPOSITION)); }

    void SetEnabled(bool enabled) const
    {
        EnableMenuItem(
            menu, index, MF_BYPOSITION | (enabled ? MF_ENABLED : MF_GRAYED | MF_DISABLED));
    }
    bool IsEnabled() const { return !(GetMenuState(menu, index, MF_BYPOSITION) & MF_DISABLED); }

    void SetMark(ItemMark mark) const
    {
        MENUITEMINFOW info = MakeItemInfo(MIIM_TYPE | MIIM_CHECKMARKS);
        if (!GetMenuItemInfoW(menu, index, TRUE, &info))
            return;
        UTF16String text = GetText(); // goes with the type
        info.dwTypeData = text.data();
        info.fType &= ~MFT_RADIOCHECK;
        if (mark == kItemMarkRadio)
            info.fType |= MFT_RADIOCHECK;
        info.hbmpChecked = mark == kItemMarkDash ? GetDash() : nullptr;
        SetMenuItemInfoW(menu, index, TRUE, &info);
        CheckMenuItem(menu, index, MF_BYPOSITION | (mark == kItemMarkNone ? 0 : MF_CHECKED));
    }
    ItemMark GetMark() const
    {
        MENUITEMINFOW info = MakeItemInfo(MIIM_TYPE | MIIM_CHECKMARKS);
        if (!GetMenuItemInfoW(menu, index, TRUE, &info)
            || !(GetMenuState(menu, index, MF_BYPOSITION) & MF_CHECKED))
            return kItemMarkNone;
        if (info.fType & MFT_RADIOCHECK)
            return kItemMarkRadio;
        return info.hbmpChecked ? kItemMarkDash : kItemMarkCheck;
    }

    bool IsSeparator() const
    {
        MENUITEMINFOW info = MakeItemInfo(MIIM_TYPE);
        return GetMenuItemInfoW(menu, index, TRUE, &info) && info.fType & MFT_SEPARATOR;
    }

    // As the system holds it, with marked letters and shortcut
    void SetText(UTF16String text) const
    {
        MENUITEMINFOW info = MakeItemInfo(MIIM_STRING);
        info.dwTypeData = text.data();
        ThrowIfFailed(SetMenuItemInfoW(menu, index, TRUE, &info));
    }
    UTF16String GetText() const
    {
        int const length = GetMenuStringW(menu, index, nullptr, 0, MF_BYPOSITION);
        UTF16String text(static_cast<std::size_t>(length), L'\0');
        GetMenuStringW(menu, index, text.data(), length + 1, MF_BYPOSITION);
        return text;
    }

    void SetShortcut(UTF16String const& shortcut) const
    {
        SetText(WithoutShortcut(GetText()) + shortcut);
    }
    bool HasShortcut() const { return GetText().find(L'\t') != UTF16String::npos; }

    void SetSubMenu(OS_Menu* subMenu) const
    {
        HMENU const before = ::GetSubMenu(menu, static_cast<int>(index));
        MENUITEMINFOW info = MakeItemInfo(MIIM_SUBMENU);
        info.hSubMenu = ToSubMenu(subMenu);
        ThrowIfFailed(SetMenuItemInfoW(menu, index, TRUE, &info));
        if (before != info.hSubMenu)
            DestroyMenu(before);
        Adopt(subMenu);
    }
    boost::intrusive_ptr<OS_Menu> GetSubMenu() const
    {
        HMENU const subMenu = ::GetSubMenu(menu, static_cast<int>(index));
        return subMenu ? CreateOSMenuFromPlatformMenu(subMenu) : nullptr;
    }
    boost::intrusive_ptr<OS_Menu> DetachSubMenu() const
    {
        HMENU const subMenu = ::GetSubMenu(menu, static_cast<int>(index));
        if (!subMenu)
            return nullptr;
        boost::intrusive_ptr<OS_Menu_WIN> const detached(new OS_Menu_WIN(subMenu));
        ThrowIfFailed(RemoveMenu(menu, index, MF_BYPOSITION));
        detached->SetDestroyMenu(true);
        return detached;
    }

    void SetID(ULong32 id) const
    {
        MENUITEMINFOW info = MakeItemInfo(MIIM_ID);
        info.wID = id;
        ThrowIfFailed(SetMenuItemInfoW(menu, index, TRUE, &info));
    }
    ULong32 GetID() const
    {
        MENUITEMINFOW info = MakeItemInfo(MIIM_ID);
        ThrowIfFailed(GetMenuItemInfoW(menu, index, TRUE, &info));
        return info.wID;
    }

    static Item Find(HMENU menu, ULong32 id)
    {
        auto const size = static_cast<UINT>(std::max(GetMenuItemCount(menu), 0));
        for (UINT i = 0; i < size; ++i) {
            if (Item{menu, i}.GetID() == id)
                return {menu, i};
        }
        for (UINT i = 0; i < size; ++i) {
            if (HMENU const subMenu = ::GetSubMenu(menu, static_cast<int>(i))) {
                Item const found = Find(subMenu, id);
                if (found.index != kNone)
                    return found;
            }
        }
        return {menu, kNone};
    }

    // No menu may lie in itself.
    HMENU ToSubMenu(OS_Menu const* subMenu) const
    {
        HMENU const handle = subMenu ? GetPlatformMenu(*subMenu) : nullptr;
        ThrowIfFailed(!Contains(handle, menu));
        return handle;
    }
    static bool Contains(HMENU outer, HMENU inner)
    {
        if (outer == inner)
            return true;
        for (int i = 0; i < GetMenuItemCount(outer); ++i) {
            HMENU const subMenu = ::GetSubMenu(outer, i);
            if (subMenu && Contains(subMenu, inner))
                return true;
        }
        return false;
    }

    static void ThrowIfFailed(BOOL result)
    {
        if (!result)
            ThrowGenericMenuError();
    }

    // A sub-menu dies with its parent.
    static void Adopt(OS_Menu* subMenu)
    {
        if (subMenu)
            CheckedDynamicCast<OS_Menu_WIN>(subMenu)->SetDestroyMenu(false);
    }
};

OS_Menu_WIN::OS_Menu_WIN()
    : mDestroyMenu(true)
    , mHMenu(CreatePopupMenu())
{
    if (!mHMenu)
        ThrowGenericMenuError();
}

OS_Menu_WIN::OS_Menu_WIN(HMENU menu)
    : mDestroyMenu(false)
    , mHMenu(menu)
{
}

OS_Menu_WIN::~OS_Menu_WIN()
{
    if (mDestroyMenu)
        DestroyMenu(mHMenu);
}

bool OS_Menu_WIN::AllowGetShortcuts(bool allow)
{
    return std::exchange(mAllowGetShortcuts, allow);
}

bool OS_Menu_WIN::AllowMnemonics(bool allow)
{
    return std::exchange(mAllowMnemonics, allow);
}

OS_Menu_WIN::Item OS_Menu_WIN::At(Long32 index) const
{
    return {mHMenu, static_cast<UINT>(index)};
}

OS_Menu_WIN::Item OS_Menu_WIN::FindMenuItemByID(ULong32 id) const
{
    return Item::Find(mHMenu, id);
}

UTF16String OS_Menu_WIN::Encode(UTF16String const& text) const
{
    if (mAllowMnemonics)
        return text;
    UTF16String encoded;
    for (wchar_t const unit : text)
        encoded.append(unit == L'&' ? 2 : 1, unit);
    return encoded;
}

UTF16String OS_Menu_WIN::Decode(UTF16String const& text) const
{
    UTF16String decoded;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == L'&' && !mAllowMnemonics && ++i == text.size())
            break;
        decoded += text[i];
    }
    return mAllowGetShortcuts ? decoded : WithoutShortcut(std::move(decoded));
}

void OS_Menu_WIN::InsertItem(
    Long32 index, wchar_t const* text, boost::intrusive_ptr<OS_Menu> subMenu)
{
    At(index).Insert(Encode(text), 0, subMenu.get());
}

void OS_Menu_WIN::InsertItemID(
    ULong32 before, UTF16String const& text, ULong32 id, boost::intrusive_ptr<OS_Menu> subMenu)
{
    FindMenuItemByID(before).Insert(Encode(text), id, subMenu.get());
}

void OS_Menu_WIN::InsertSeparator(Long32 index, ULong32 id)
{
    At(index).InsertSeparator(id);
}

void OS_Menu_WIN::InsertSeparatorID(ULong32 before, ULong32 id)
{
    FindMenuItemByID(before).InsertSeparator(id);
}

void OS_Menu_WIN::RemoveItem(Long32 index)
{
    At(index).Remove();
}

void OS_Menu_WIN::RemoveItemID(ULong32 id)
{
    FindMenuItemByID(id).Remove();
}

void OS_Menu_WIN::SetItemEnabled(Long32 index, bool enabled)
{
    At(index).SetEnabled(enabled);
}

void OS_Menu_WIN::SetItemIDEnabled(ULong32 id, bool enabled)
{
    FindMenuItemByID(id).SetEnabled(enabled);
}

bool OS_Menu_WIN::GetItemEnabled(Long32 index) const
{
    return At(index).IsEnabled();
}

bool OS_Menu_WIN::GetItemIDEnabled(ULong32 id) const
{
    return FindMenuItemByID(id).IsEnabled();
}

void OS_Menu_WIN::SetItemMark(Long32 index, ItemMark mark)
{
    At(index).SetMark(mark);
}

void OS_Menu_WIN::SetItemIDMark(ULong32 id, ItemMark mark)
{
    FindMenuItemByID(id).SetMark(mark);
}

OS_Menu::ItemMark OS_Menu_WIN::GetItemMark(Long32 index) const
{
    return At(index).GetMark();
}

OS_Menu::ItemMark OS_Menu_WIN::GetItemIDMark(ULong32 id) const
{
    return FindMenuItemByID(id).GetMark();
}

void OS_Menu_WIN::SetItemChecked(Long32 index, bool checked)
{
    At(index).SetMark(checked ? kItemMarkCheck : kItemMarkNone);
}

void OS_Menu_WIN::SetItemIDChecked(ULong32 id, bool checked)
{
    FindMenuItemByID(id).SetMark(checked ? kItemMarkCheck : kItemMarkNone);
}

void OS_Menu_WIN::SetItemRadioChecked(Long32 index, bool checked)
{
    At(index).SetMark(checked ? kItemMarkRadio : kItemMarkNone);
}

void OS_Menu_WIN::SetItemIDRadioChecked(ULong32 id, bool checked)
{
    FindMenuItemByID(id).SetMark(checked ? kItemMarkRadio : kItemMarkNone);
}

bool OS_Menu_WIN::GetItemChecked(Long32 index) const
{
    return At(index).GetMark() != kItemMarkNone;
}

bool OS_Menu_WIN::GetItemIDChecked(ULong32 id) const
{
    return FindMenuItemByID(id).GetMark() != kItemMarkNone;
}

void OS_Menu_WIN::SetItemText(Long32 index, wchar_t const* text)
{
    At(index).SetText(Encode(text));
}

void OS_Menu_WIN::SetItemIDText(ULong32 id, UTF16String const& text)
{
    FindMenuItemByID(id).SetText(Encode(text));
}

UTF16String OS_Menu_WIN::GetItemText(Long32 index) const
{
    return Decode(At(index).GetText());
}

UTF16String OS_Menu_WIN::GetItemIDText(ULong32 id) const
{
    return Decode(FindMenuItemByID(id).GetText());
}

void OS_Menu_WIN::SetItemSubMenu(Long32 index, boost::intrusive_ptr<OS_Menu> subMenu)
{
    At(index).SetSubMenu(subMenu.get());
}

void OS_Menu_WIN::SetItemIDSubMenu(ULong32 id, boost::intrusive_ptr<OS_Menu> subMenu)
{
    FindMenuItemByID(id).SetSubMenu(subMenu.get());
}

boost::intrusive_ptr<OS_Menu> OS_Menu_WIN::GetItemSubMenu(Long32 index) const
{
    return At(index).GetSubMenu();
}

boost::intrusive_ptr<OS_Menu> OS_Menu_WIN::GetItemIDSubMenu(ULong32 id) const
{
    return FindMenuItemByID(id).MustExist().GetSubMenu();
}

boost::intrusive_ptr<OS_Menu> OS_Menu_WIN::DetachItemSubMenu(Long32 index)
{
    return At(index).DetachSubMenu();
}

boost::intrusive_ptr<OS_Menu> OS_Menu_WIN::DetachItemIDSubMenu(ULong32 id)
{
    return FindMenuItemByID(id).MustExist().DetachSubMenu();
}

void OS_Menu_WIN::SetItemID(Long32 index, ULong32 id)
{
    At(index).SetID(id);
}

ULong32 OS_Menu_WIN::GetItemID(Long32 index) const
{
    return At(index).GetID();
}

void OS_Menu_WIN::SetID(ULong32 id)
{
    MENUINFO const info = MakeMenuInfo(id);
    Item::ThrowIfFailed(SetMenuInfo(mHMenu, &info));
}

ULong32 OS_Menu_WIN::GetID() const
{
    MENUINFO info = MakeMenuInfo(0);
    GetMenuInfo(mHMenu, &info);
    return static_cast<ULong32>(info.dwMenuData);
}

bool OS_Menu_WIN::IsItemSeparator(Long32 index) const
{
    return At(index).IsSeparator();
}

bool OS_Menu_WIN::HasItemShortcutKey(Long32 index)
{
    return At(index).HasShortcut();
}

bool OS_Menu_WIN::HasItemIDShortcutKey(ULong32 id)
{
    return FindMenuItemByID(id).HasShortcut();
}

void OS_Menu_WIN::SetItemShortcutKey(
    Long32 index, ui::KeyboardCode const& key, Flags<unsigned char> const& modifiers)
{
    At(index).SetShortcut(MakeShortcutText(key, modifiers));
}

void OS_Menu_WIN::SetItemIDShortcutKey(
    ULong32 id, ui::KeyboardCode const& key, Flags<unsigned char> const& modifiers)
{
    FindMenuItemByID(id).SetShortcut(MakeShortcutText(key, modifiers));
}

void OS_Menu_WIN::ClearItemShortcutKey(Long32 index)
{
    At(index).SetShortcut({});
}

void OS_Menu_WIN::ClearItemIDShortcutKey(ULong32 id)
{
    FindMenuItemByID(id).SetShortcut({});
}

} // namespace zylui::utility
