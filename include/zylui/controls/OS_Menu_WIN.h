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
    bool AllowGetShortcuts(bool allow);
    bool AllowMnemonics(bool allow);

    // OS_Menu
    Long32 Size() const override { return GetMenuItemCount(mHMenu); }
    void InsertItem(
        Long32 index, wchar_t const* text, boost::intrusive_ptr<OS_Menu> subMenu) override;
    void InsertItemID(ULong32 before, UTF16String const& text, ULong32 id,
        boost::intrusive_ptr<OS_Menu> subMenu) override;
    void InsertSeparator(Long32 index, ULong32 id) override;
    void InsertSeparatorID(ULong32 before, ULong32 id) override;
    void RemoveItem(Long32 index) override;
    void RemoveItemID(ULong32 id) override;
    void SetItemEnabled(Long32 index, bool enabled) override;
    void SetItemIDEnabled(ULong32 id, bool enabled) override;
    bool GetItemEnabled(Long32 index) const override;
    bool GetItemIDEnabled(ULong32 id) const override;
    void SetItemMark(Long32 index, ItemMark mark) override;
    void SetItemIDMark(ULong32 id, ItemMark mark) override;
    ItemMark GetItemMark(Long32 index) const override;
    ItemMark GetItemIDMark(ULong32 id) const override;
    void SetItemChecked(Long32 index, bool checked) override;
    void SetItemIDChecked(ULong32 id, bool checked) override;
    void SetItemRadioChecked(Long32 index, bool checked) override;
    void SetItemIDRadioChecked(ULong32 id, bool checked) override;
    bool GetItemChecked(Long32 index) const override;
    bool GetItemIDChecked(ULong32 id) const override;
    void SetItemText(Long32 index, wchar_t const* text) override;
    void SetItemIDText(ULong32 id, UTF16String const& text) override;
    UTF16String GetItemText(Long32 index) const override;
    UTF16String GetItemIDText(ULong32 id) const override;
    void SetItemSubMenu(Long32 index, boost::intrusive_ptr<OS_Menu> subMenu) override;
    void SetItemIDSubMenu(ULong32 id, boost::intrusive_ptr<OS_Menu> subMenu) override;
    boost::intrusive_ptr<OS_Menu> GetItemSubMenu(Long32 index) const override;
    boost::intrusive_ptr<OS_Menu> GetItemIDSubMenu(ULong32 id) const override;
    boost::intrusive_ptr<OS_Menu> DetachItemSubMenu(Long32 index) override;
    boost::intrusive_ptr<OS_Menu> DetachItemIDSubMenu(ULong32 id) override;
    void SetItemID(Long32 index, ULong32 id) override;
    ULong32 GetItemID(Long32 index) const override;
    void SetID(ULong32 id) override;
    ULong32 GetID() const override;
    bool IsItemSeparator(Long32 index) const override;
    bool HasItemShortcutKey(Long32 index) override;
    bool HasItemIDShortcutKey(ULong32 id) override;
    void SetItemShortcutKey(
        Long32 index, ui::KeyboardCode const& key, Flags<unsigned char> const& modifiers) override;
    void SetItemIDShortcutKey(
        ULong32 id, ui::KeyboardCode const& key, Flags<unsigned char> const& modifiers) override;
    void ClearItemShortcutKey(Long32 index) override;
    void ClearItemIDShortcutKey(ULong32 id) override;

private:
    struct Item;

    Item At(Long32 index) const;
    Item FindMenuItemByID(ULong32 id) const;
    UTF16String Encode(UTF16String const& text) const;
    UTF16String Decode(UTF16String const& text) const;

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
