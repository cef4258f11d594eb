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
    void InsertItem(Long32 index, wchar_t const* text, SubMenu subMenu) override;
    void InsertItemID(
        ULong32 before, UTF16String const& text, ULong32 id, SubMenu subMenu) override;
    void InsertSeparator(Long32 index, ULong32 id) override { At_(index).InsertSeparator(id); }
    void InsertSeparatorID(ULong32 before, ULong32 id) override
    {
        Find_(before).InsertSeparator(id);
    }
    void RemoveItem(Long32 index) override { At_(index).Remove(); }
    void RemoveItemID(ULong32 id) override { Find_(id).Remove(); }
    void SetItemEnabled(Long32 index, bool enabled) override { At_(index).SetEnabled(enabled); }
    void SetItemIDEnabled(ULong32 id, bool enabled) override { Find_(id).SetEnabled(enabled); }
    bool GetItemEnabled(Long32 index) const override { return At_(index).IsEnabled(); }
    bool GetItemIDEnabled(ULong32 id) const override { return Find_(id).IsEnabled(); }
    void SetItemMark(Long32 index, ItemMark mark) override { At_(index).SetMark(mark); }
    void SetItemIDMark(ULong32 id, ItemMark mark) override;
    ItemMark GetItemMark(Long32 index) const override { return At_(index).GetMark(); }
    ItemMark GetItemIDMark(ULong32 id) const override;
    void SetItemChecked(Long32 index, bool checked) override
    {
        SetItemMark(index, checked ? kItemMarkCheck : kItemMarkNone);
    }
    void SetItemIDChecked(ULong32 id, bool checked) override;
    void SetItemRadioChecked(Long32 index, bool checked) override
    {
        SetItemMark(index, checked ? kItemMarkRadio : kItemMarkNone);
    }
    void SetItemIDRadioChecked(ULong32 id, bool checked) override;
    bool GetItemChecked(Long32 index) const override { return GetItemMark(index) != kItemMarkNone; }
    bool GetItemIDChecked(ULong32 id) const override;
    void SetItemText(Long32 index, wchar_t const* text) override
    {
        At_(index).SetText(Encode_(text));
    }
    void SetItemIDText(ULong32 id, UTF16String const& text) override
    {
        Find_(id).SetText(Encode_(text));
    }
    UTF16String GetItemText(Long32 index) const override { return Decode_(At_(index).GetText()); }
    UTF16String GetItemIDText(ULong32 id) const override { return Decode_(Find_(id).GetText()); }
    void SetItemSubMenu(Long32 index, SubMenu subMenu) override
    {
        At_(index).SetSubMenu(subMenu.get());
    }
    void SetItemIDSubMenu(ULong32 id, SubMenu subMenu) override
    {
        Find_(id).SetSubMenu(subMenu.get());
    }
    SubMenu GetItemSubMenu(Long32 index) const override { return At_(index).GetSubMenu(); }
    SubMenu GetItemIDSubMenu(ULong32 id) const override
    {
        return Find_(id).MustExist().GetSubMenu();
    }
    SubMenu DetachItemSubMenu(Long32 index) override { return At_(index).DetachSubMenu(); }
    SubMenu DetachItemIDSubMenu(ULong32 id) override
    {
        return Find_(id).MustExist().DetachSubMenu();
    }
    void SetItemID(Long32 index, ULong32 id) override { At_(index).SetID(id); }
    ULong32 GetItemID(Long32 index) const override { return At_(index).GetID(); }
    void SetID(ULong32 id) override;
    ULong32 GetID() const override;
    bool IsItemSeparator(Long32 index) const override { return At_(index).IsSeparator(); }
    bool HasItemShortcutKey(Long32 index) override;
    bool HasItemIDShortcutKey(ULong32 id) override;
    void SetItemShortcutKey(
        Long32 index, ui::KeyboardCode const& key, Flags<unsigned char> const& modifiers) override
    {
        SetShortcut_(index, MakeShortcutText(key, modifiers));
    }
    void SetItemIDShortcutKey(
        ULong32 id, ui::KeyboardCode const& key, Flags<unsigned char> const& modifiers) override
    {
        SetIDShortcut_(id, MakeShortcutText(key, modifiers));
    }
    void ClearItemShortcutKey(Long32 index) override { SetShortcut_(index, {}); }
    void ClearItemIDShortcutKey(ULong32 id) override { SetIDShortcut_(id, {}); }

private:
    // An item of this menu or of a sub-menu. Where there is none, reading and marking do no harm;
    // other changes are errors.
    struct ZYLUI_API Item_ {
        static constexpr UINT kNone = UINT(-1);

        HMENU menu;
        UINT index;

        static Item_ Find(HMENU menu, ULong32 id);
        Item_ const& MustExist() const;

        // Before this item, or behind all where there is none. Answers the new one.
        Item_ Insert(UTF16String text, ULong32 id) const;
        template <class Complete> void KeepIf(Complete const& complete) const // does not fail
        {
            try {
                complete();
            } catch (...) {
                Remove();
                throw;
            }
        }
        void InsertSeparator(ULong32 id) const;
        void Remove() const { ThrowIfFailed_(DeleteMenu(menu, index, MF_BYPOSITION)); }

        void SetEnabled(bool enabled) const;
        bool IsEnabled() const { return !(GetMenuState(menu, index, MF_BYPOSITION) & MF_DISABLED); }
        void SetMark(ItemMark mark) const;
        ItemMark GetMark() const;
        bool IsSeparator() const;
        void SetID(ULong32 id) const;
        ULong32 GetID() const;

        // As the system holds it, with marked letters and shortcut
        void SetText(UTF16String text) const;
        UTF16String GetText() const;

        void SetSubMenu(OS_Menu* subMenu) const;
        SubMenu GetSubMenu() const;
        SubMenu DetachSubMenu() const;
        HMENU ToSubMenu(OS_Menu const* menu) const; // which must not hold this one
    };

    static void ThrowIfFailed_(BOOL result)
    {
        if (!result)
            ThrowGenericMenuError();
    }

    Item_ At_(Long32 index) const { return {mHMenu, static_cast<UINT>(index)}; }
    Item_ Find_(ULong32 id) const { return Item_::Find(mHMenu, id); }
    UTF16String Encode_(UTF16String const& text) const;
    UTF16String Decode_(UTF16String const& text) const;
    void SetShortcut_(Long32 index, UTF16String const& shortcut);
    void SetIDShortcut_(ULong32 id, UTF16String const& shortcut);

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
