#pragma once

#include "zylcore/objects/CheckedDynamicCast.h"
#include "zylcore/objects/SmallBlockAllocator.h"
#include "zylui/controls/OS_Menu.h"

#include <utility>

namespace zylui::utility {

class ZYLUI_API OS_Menu_WIN : public OS_Menu, public zylcore::utility::Allocated<OS_Menu_WIN> {
public:
    OS_Menu_WIN(); // a new menu, which it owns
    explicit OS_Menu_WIN(HMENU menu);
    ~OS_Menu_WIN() override;

    HMENU GetHMenu() const { return mHMenu; }
    void SetDestroyMenu(bool destroy) { mDestroyMenu = destroy; } // with this object

    // Whether texts are read with their shortcuts, and whether "&" marks a letter in them or is a
    // plain character. Both answer the former setting.
    bool AllowGetShortcuts(bool allow) { return std::exchange(mAllowGetShortcuts, allow); }
    bool AllowMnemonics(bool allow) { return std::exchange(mAllowMnemonics, allow); }

    // OS_Menu
    Long32 Size() const override { return GetMenuItemCount(mHMenu); }
    void InsertItem(Long32 index, wchar_t const* text, SubMenu subMenu) override
    {
        At(index).Insert(Encode(text), 0, subMenu.get());
    }
    void InsertItemID(ULong32 before, UTF16String const& text, ULong32 id, SubMenu subMenu) override
    {
        Find(before).Insert(Encode(text), id, subMenu.get());
    }
    void InsertSeparator(Long32 index, ULong32 id) override { At(index).InsertSeparator(id); }
    void InsertSeparatorID(ULong32 before, ULong32 id) override
    {
        Find(before).InsertSeparator(id);
    }
    void RemoveItem(Long32 index) override { At(index).Remove(); }
    void RemoveItemID(ULong32 id) override { Find(id).Remove(); }
    void SetItemEnabled(Long32 index, bool enabled) override { At(index).SetEnabled(enabled); }
    void SetItemIDEnabled(ULong32 id, bool enabled) override { Find(id).SetEnabled(enabled); }
    bool GetItemEnabled(Long32 index) const override { return At(index).IsEnabled(); }
    bool GetItemIDEnabled(ULong32 id) const override { return Find(id).IsEnabled(); }
    void SetItemMark(Long32 index, ItemMark mark) override { At(index).SetMark(mark); }
    void SetItemIDMark(ULong32 id, ItemMark mark) override { Find(id).SetMark(mark); }
    ItemMark GetItemMark(Long32 index) const override { return At(index).GetMark(); }
    ItemMark GetItemIDMark(ULong32 id) const override { return Find(id).GetMark(); }
    void SetItemChecked(Long32 index, bool checked) override { At(index).SetChecked(checked); }
    void SetItemIDChecked(ULong32 id, bool checked) override { Find(id).SetChecked(checked); }
    void SetItemRadioChecked(Long32 index, bool checked) override { At(index).SetRadio(checked); }
    void SetItemIDRadioChecked(ULong32 id, bool checked) override { Find(id).SetRadio(checked); }
    bool GetItemChecked(Long32 index) const override { return At(index).IsChecked(); }
    bool GetItemIDChecked(ULong32 id) const override { return Find(id).IsChecked(); }
    void SetItemText(Long32 index, wchar_t const* text) override
    {
        At(index).SetText(Encode(text));
    }
    void SetItemIDText(ULong32 id, UTF16String const& text) override
    {
        Find(id).SetText(Encode(text));
    }
    UTF16String GetItemText(Long32 index) const override { return Decode(At(index).GetText()); }
    UTF16String GetItemIDText(ULong32 id) const override { return Decode(Find(id).GetText()); }
    void SetItemSubMenu(Long32 index, SubMenu subMenu) override
    {
        At(index).SetSubMenu(subMenu.get());
    }
    void SetItemIDSubMenu(ULong32 id, SubMenu subMenu) override
    {
        Find(id).SetSubMenu(subMenu.get());
    }
    SubMenu GetItemSubMenu(Long32 index) const override { return At(index).GetSubMenu(); }
    SubMenu GetItemIDSubMenu(ULong32 id) const override
    {
        return Find(id).MustExist().GetSubMenu();
    }
    SubMenu DetachItemSubMenu(Long32 index) override { return At(index).DetachSubMenu(); }
    SubMenu DetachItemIDSubMenu(ULong32 id) override
    {
        return Find(id).MustExist().DetachSubMenu();
    }
    void SetItemID(Long32 index, ULong32 id) override { At(index).SetID(id); }
    ULong32 GetItemID(Long32 index) const override { return At(index).GetID(); }
    void SetID(ULong32 id) override;
    ULong32 GetID() const override;
    bool IsItemSeparator(Long32 index) const override { return At(index).IsSeparator(); }
    bool HasItemShortcutKey(Long32 index) override { return At(index).HasShortcut(); }
    bool HasItemIDShortcutKey(ULong32 id) override { return Find(id).HasShortcut(); }
    void SetItemShortcutKey(
        Long32 index, ui::KeyboardCode const& key, Flags<unsigned char> const& modifiers) override
    {
        At(index).SetShortcut(MakeShortcutText(key, modifiers));
    }
    void SetItemIDShortcutKey(
        ULong32 id, ui::KeyboardCode const& key, Flags<unsigned char> const& modifiers) override
    {
        Find(id).SetShortcut(MakeShortcutText(key, modifiers));
    }
    void ClearItemShortcutKey(Long32 index) override { At(index).SetShortcut({}); }
    void ClearItemIDShortcutKey(ULong32 id) override { Find(id).SetShortcut({}); }

private:
    // An item of this menu or of a sub-menu. Where there is none, reading and marking do no harm;
    // other changes are errors.
    struct ZYLUI_API Item {
        static constexpr UINT kNone = UINT(-1);

        HMENU menu;
        UINT index;

        static Item Find(HMENU menu, ULong32 id);
        Item const& MustExist() const;

        // Before this item, or behind all where there is none
        void Insert(UTF16String text, ULong32 id, OS_Menu* subMenu) const;
        void InsertSeparator(ULong32 id) const;
        void Remove() const { ThrowIfFailed(DeleteMenu(menu, index, MF_BYPOSITION)); }

        void SetEnabled(bool enabled) const;
        bool IsEnabled() const { return !(GetMenuState(menu, index, MF_BYPOSITION) & MF_DISABLED); }
        void SetMark(ItemMark mark) const;
        void SetChecked(bool checked) const { SetMark(checked ? kItemMarkCheck : kItemMarkNone); }
        void SetRadio(bool checked) const { SetMark(checked ? kItemMarkRadio : kItemMarkNone); }
        ItemMark GetMark() const;
        bool IsChecked() const { return GetMark() != kItemMarkNone; }
        bool IsSeparator() const;
        void SetID(ULong32 id) const;
        ULong32 GetID() const;

        // As the system holds it, with marked letters and shortcut
        void SetText(UTF16String text) const;
        UTF16String GetText() const;
        void SetShortcut(UTF16String const& shortcut) const;
        bool HasShortcut() const { return GetText().find(L'\t') != UTF16String::npos; }

        void SetSubMenu(OS_Menu* subMenu) const;
        SubMenu GetSubMenu() const;
        SubMenu DetachSubMenu() const;
        HMENU ToSubMenu(OS_Menu const* menu) const; // which must not hold this one
    };

    static void ThrowIfFailed(BOOL result)
    {
        if (!result)
            ThrowGenericMenuError();
    }

    Item At(Long32 index) const { return {mHMenu, static_cast<UINT>(index)}; }
    Item Find(ULong32 id) const { return Item::Find(mHMenu, id); }
    UTF16String Encode(UTF16String const& text) const;
    UTF16String Decode(UTF16String const& text) const;

    // What follows an item's label: a tab and the names of the keys. Empty for a key without a
    // name.
    static UTF16String MakeShortcutText(
        ui::KeyboardCode const& key, Flags<unsigned char> const& modifiers);

    bool mAllowGetShortcuts = false;
    bool mAllowMnemonics = false;
    bool mDestroyMenu;
    HMENU mHMenu;
};

// Changes a setting of a menu for a scope.
template <bool (OS_Menu_WIN::*Set)(bool)> class ScMenuSettingT {
public:
    ScMenuSettingT(boost::intrusive_ptr<OS_Menu> menu, bool allow)
        : mMenu(std::move(menu))
        , mBefore(Allow(mMenu, allow))
        , mAllowed(allow)
    {
    }
    ~ScMenuSettingT()
    {
        if (mBefore != mAllowed)
            Allow(mMenu, mBefore);
    }
    ScMenuSettingT(ScMenuSettingT const&) = default;
    ScMenuSettingT& operator=(ScMenuSettingT const&) = default;

    // For good. Answers the former setting.
    static bool Allow(boost::intrusive_ptr<OS_Menu> const& menu, bool allow)
    {
        return (zylcore::utility::CheckedDynamicCast<OS_Menu_WIN>(menu.get())->*Set)(allow);
    }

private:
    boost::intrusive_ptr<OS_Menu> mMenu;
    bool mBefore;
    bool mAllowed;
};

using ScAllowAccelerators = ScMenuSettingT<&OS_Menu_WIN::AllowMnemonics>;
using ScAllowShortcuts = ScMenuSettingT<&OS_Menu_WIN::AllowGetShortcuts>;

} // namespace zylui::utility
