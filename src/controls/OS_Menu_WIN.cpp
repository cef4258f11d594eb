#include "zylui/controls/OS_Menu_WIN.h"

#include "MenuKeys.h"
#include "zylcore/text/Text.h"
#include "zylui/drawbot/GdiOwners.h"
#include "zylui/utility/StringUtils.h"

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

bool Contains(HMENU outer, HMENU inner)
{
    if (outer == inner)
        return true;
    for (int i = 0; i < GetMenuItemCount(outer); ++i) {
        HMENU const subMenu = GetSubMenu(outer, i);
        if (subMenu && Contains(subMenu, inner))
            return true;
    }
    return false;
}

// A sub-menu dies with its parent.
void GiveToParent(OS_Menu* subMenu)
{
    if (subMenu)
        CheckedDynamicCast<OS_Menu_WIN>(subMenu)->SetDestroyMenu(false);
}

} // namespace

OS_Menu_WIN::OS_Menu_WIN()
    : mDestroyMenu(true)
    , mHMenu(CreatePopupMenu())
{
    ThrowIfFailed_(mHMenu != nullptr);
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

void OS_Menu_WIN::SetID(ULong32 id)
{
    MENUINFO const info = MakeMenuInfo(id);
    ThrowIfFailed_(SetMenuInfo(mHMenu, &info));
}

ULong32 OS_Menu_WIN::GetID() const
{
    MENUINFO info = MakeMenuInfo(0);
    GetMenuInfo(mHMenu, &info);
    return static_cast<ULong32>(info.dwMenuData);
}

// Texts

UTF16String OS_Menu_WIN::Encode_(UTF16String const& text) const
{
    if (mAllowMnemonics)
        return text;
    UTF16String encoded;
    for (wchar_t const unit : text)
        encoded.append(unit == L'&' ? 2 : 1, unit);
    return encoded;
}

UTF16String OS_Menu_WIN::Decode_(UTF16String const& text) const
{
    UTF16String decoded;
    for (std::size_t i = 0; i < text.size(); ++i) {
        if (text[i] == L'&' && !mAllowMnemonics && ++i == text.size())
            break;
        decoded += text[i];
    }
    return mAllowGetShortcuts ? decoded : WithoutShortcut(std::move(decoded));
}

UTF16String OS_Menu_WIN::MakeShortcutText(
    ui::KeyboardCode const& key, Flags<unsigned char> const& modifiers)
{
    if (key == ui::KeyboardCode()) {
        UTF16String const held = ModKeyToString(modifiers);
        if (held.empty())
            return {};
        return L'\t'
            + zylcore::utility::ReplaceInString(
                LocalizeString("$$$/zylui/utility/OS_Menu/ModKey/OnlyFormatTemplate=tap @0"),
                {held});
    }

    UTF16String text = GetMenuShortcut(key, modifiers);
    if (text.empty())
        return {};
    if (text.back() == L'&')
        text += L'&'; // or the menu would take it for the mark of a letter
    return L'\t' + text;
}

namespace {

// Lets a menu read its texts with the marked letters for a scope, with or without the shortcuts.
class ScWholeTexts {
public:
    ScWholeTexts(OS_Menu_WIN& menu, bool withShortcuts)
        : mMenu(menu)
        , mMnemonics(menu.AllowMnemonics(true))
        , mShortcuts(menu.AllowGetShortcuts(withShortcuts))
    {
    }
    ~ScWholeTexts()
    {
        mMenu.AllowMnemonics(mMnemonics);
        mMenu.AllowGetShortcuts(mShortcuts);
    }

private:
    OS_Menu_WIN& mMenu;
    bool const mMnemonics;
    bool const mShortcuts;
};

bool HasTab(UTF16String const& text)
{
    return text.find(L'\t') != UTF16String::npos;
}

} // namespace

bool OS_Menu_WIN::HasItemShortcutKey(Long32 index)
{
    ScWholeTexts const whole(*this, /*withShortcuts=*/true);
    return HasTab(GetItemText(index));
}

bool OS_Menu_WIN::HasItemIDShortcutKey(ULong32 id)
{
    ScWholeTexts const whole(*this, /*withShortcuts=*/true);
    return HasTab(GetItemIDText(id));
}

void OS_Menu_WIN::SetShortcut_(Long32 index, UTF16String const& shortcut)
{
    ScWholeTexts const whole(*this, /*withShortcuts=*/false);
    SetItemText(index, (GetItemText(index) + shortcut).c_str());
}

void OS_Menu_WIN::SetIDShortcut_(ULong32 id, UTF16String const& shortcut)
{
    ScWholeTexts const whole(*this, /*withShortcuts=*/false);
    SetItemIDText(id, GetItemIDText(id) + shortcut);
}

// Marks. A host may number the items of its menu itself.

namespace {

struct FoundItem {
    OS_Menu::SubMenu subMenu; // null: it is in the menu itself
    Long32 index = -1; // for none
};

FoundItem FindItem(OS_Menu const& menu, ULong32 id)
{
    Long32 const size = menu.Size();
    for (Long32 i = 0; i < size; ++i) {
        if (menu.GetItemID(i) == id)
            return {nullptr, i};
    }
    for (Long32 i = 0; i < size; ++i) {
        OS_Menu::SubMenu const subMenu = menu.GetItemSubMenu(i);
        FoundItem const found = subMenu ? FindItem(*subMenu, id) : FoundItem();
        if (found.index >= 0)
            return {found.subMenu ? found.subMenu : subMenu, found.index};
    }
    return {};
}

template <class Menu, class Use> auto UseItem(Menu& menu, ULong32 id, Use const& use)
{
    FoundItem const found = FindItem(menu, id);
    return found.subMenu ? use(*found.subMenu, found.index) : use(menu, found.index);
}

} // namespace

void OS_Menu_WIN::SetItemIDMark(ULong32 id, ItemMark mark)
{
    UseItem(*this, id, [=](OS_Menu& menu, Long32 index) { menu.SetItemMark(index, mark); });
}

OS_Menu::ItemMark OS_Menu_WIN::GetItemIDMark(ULong32 id) const
{
    return UseItem(
        *this, id, [](OS_Menu const& menu, Long32 index) { return menu.GetItemMark(index); });
}

void OS_Menu_WIN::SetItemIDChecked(ULong32 id, bool checked)
{
    UseItem(*this, id, [=](OS_Menu& menu, Long32 index) { menu.SetItemChecked(index, checked); });
}

void OS_Menu_WIN::SetItemIDRadioChecked(ULong32 id, bool checked)
{
    UseItem(
        *this, id, [=](OS_Menu& menu, Long32 index) { menu.SetItemRadioChecked(index, checked); });
}

bool OS_Menu_WIN::GetItemIDChecked(ULong32 id) const
{
    return UseItem(
        *this, id, [](OS_Menu const& menu, Long32 index) { return menu.GetItemChecked(index); });
}

// Items

void OS_Menu_WIN::InsertItem(Long32 index, wchar_t const* text, SubMenu subMenu)
{
    Item_ const item = At_(index).Insert(Encode_(text), 0);
    if (subMenu)
        item.KeepIf([&] { SetItemSubMenu(static_cast<Long32>(item.index), subMenu); });
}

void OS_Menu_WIN::InsertItemID(ULong32 before, UTF16String const& text, ULong32 id, SubMenu subMenu)
{
    Item_ const item = Find_(before).Insert(Encode_(text), id);
    Item_ const first = Find_(id); // which may be another one
    bool const isFirst = first.menu == item.menu && first.index == item.index;
    if (subMenu)
        item.KeepIf(
            [&] { isFirst ? SetItemIDSubMenu(id, subMenu) : item.SetSubMenu(subMenu.get()); });
}

OS_Menu_WIN::Item_ OS_Menu_WIN::Item_::Find(HMENU menu, ULong32 id)
{
    auto const size = static_cast<UINT>(std::max(GetMenuItemCount(menu), 0));
    for (UINT i = 0; i < size; ++i) {
        if (Item_{menu, i}.GetID() == id)
            return {menu, i};
    }
    for (UINT i = 0; i < size; ++i) {
        if (HMENU const subMenu = ::GetSubMenu(menu, static_cast<int>(i))) {
            Item_ const found = Find(subMenu, id);
            if (found.index != kNone)
                return found;
        }
    }
    return {menu, kNone};
}

OS_Menu_WIN::Item_ const& OS_Menu_WIN::Item_::MustExist() const
{
    ThrowIfFailed_(index != kNone);
    return *this;
}

OS_Menu_WIN::Item_ OS_Menu_WIN::Item_::Insert(UTF16String text, ULong32 id) const
{
    MENUITEMINFOW info = MakeItemInfo(MIIM_STRING | MIIM_ID);
    info.dwTypeData = text.data();
    info.wID = id;
    ThrowIfFailed_(InsertMenuItemW(menu, index, TRUE, &info));
    return {menu, std::min(index, static_cast<UINT>(GetMenuItemCount(menu)) - 1)};
}

void OS_Menu_WIN::Item_::InsertSeparator(ULong32 id) const
{
    MENUITEMINFOW info = MakeItemInfo(MIIM_ID | MIIM_TYPE);
    info.fType = MFT_SEPARATOR;
    info.wID = id;
    ThrowIfFailed_(InsertMenuItemW(menu, index, TRUE, &info));
}

void OS_Menu_WIN::Item_::SetEnabled(bool enabled) const
{
    EnableMenuItem(menu, index, MF_BYPOSITION | (enabled ? MF_ENABLED : MF_GRAYED | MF_DISABLED));
}

void OS_Menu_WIN::Item_::SetMark(ItemMark mark) const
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

OS_Menu::ItemMark OS_Menu_WIN::Item_::GetMark() const
{
    MENUITEMINFOW info = MakeItemInfo(MIIM_TYPE | MIIM_CHECKMARKS);
    if (!GetMenuItemInfoW(menu, index, TRUE, &info)
        || !(GetMenuState(menu, index, MF_BYPOSITION) & MF_CHECKED))
        return kItemMarkNone;
    if (info.fType & MFT_RADIOCHECK)
        return kItemMarkRadio;
    return info.hbmpChecked ? kItemMarkDash : kItemMarkCheck;
}

bool OS_Menu_WIN::Item_::IsSeparator() const
{
    MENUITEMINFOW info = MakeItemInfo(MIIM_TYPE);
    return GetMenuItemInfoW(menu, index, TRUE, &info) && info.fType & MFT_SEPARATOR;
}

void OS_Menu_WIN::Item_::SetID(ULong32 id) const
{
    MENUITEMINFOW info = MakeItemInfo(MIIM_ID);
    info.wID = id;
    ThrowIfFailed_(SetMenuItemInfoW(menu, index, TRUE, &info));
}

ULong32 OS_Menu_WIN::Item_::GetID() const
{
    MENUITEMINFOW info = MakeItemInfo(MIIM_ID);
    ThrowIfFailed_(GetMenuItemInfoW(menu, index, TRUE, &info));
    return info.wID;
}

void OS_Menu_WIN::Item_::SetText(UTF16String text) const
{
    MENUITEMINFOW info = MakeItemInfo(MIIM_STRING);
    info.dwTypeData = text.data();
    ThrowIfFailed_(SetMenuItemInfoW(menu, index, TRUE, &info));
}

UTF16String OS_Menu_WIN::Item_::GetText() const
{
    int const length = GetMenuStringW(menu, index, nullptr, 0, MF_BYPOSITION);
    UTF16String text(static_cast<std::size_t>(length), L'\0');
    GetMenuStringW(menu, index, text.data(), length + 1, MF_BYPOSITION);
    return text;
}

HMENU OS_Menu_WIN::Item_::ToSubMenu(OS_Menu const* subMenu) const
{
    HMENU const handle = subMenu ? GetPlatformMenu(*subMenu) : nullptr;
    ThrowIfFailed_(!Contains(handle, menu));
    return handle;
}

void OS_Menu_WIN::Item_::SetSubMenu(OS_Menu* subMenu) const
{
    HMENU const before = ::GetSubMenu(menu, static_cast<int>(index));
    MENUITEMINFOW info = MakeItemInfo(MIIM_SUBMENU);
    info.hSubMenu = ToSubMenu(subMenu);
    ThrowIfFailed_(SetMenuItemInfoW(menu, index, TRUE, &info));
    if (before != info.hSubMenu)
        DestroyMenu(before);
    GiveToParent(subMenu);
}

OS_Menu::SubMenu OS_Menu_WIN::Item_::GetSubMenu() const
{
    HMENU const subMenu = ::GetSubMenu(menu, static_cast<int>(index));
    return subMenu ? CreateOSMenuFromPlatformMenu(subMenu) : nullptr;
}

OS_Menu::SubMenu OS_Menu_WIN::Item_::DetachSubMenu() const
{
    HMENU const subMenu = ::GetSubMenu(menu, static_cast<int>(index));
    if (!subMenu)
        return nullptr;
    boost::intrusive_ptr<OS_Menu_WIN> const detached(new OS_Menu_WIN(subMenu));
    ThrowIfFailed_(RemoveMenu(menu, index, MF_BYPOSITION));
    detached->SetDestroyMenu(true);
    return detached;
}

} // namespace zylui::utility
