#pragma once

#include "zylcore/objects/RefCountedObject.h"
#include "zylui/Export.h"
#include "zylui/Types.h"
#include "zylui/platform/platform.h"
#include "zylui/ui/KeyboardCode.h"

#include <boost/intrusive_ptr.hpp>
#include <boost/noncopyable.hpp>

namespace zylui::utility {

// A menu of the system. Items are addressed by position or by ID; an ID is looked for in the menu
// itself before its sub-menus. UI_DoPopupMenu and UI_DoContextMenu of ui/NativeMenus.h show it and
// answer the ID chosen.
//
// As a menu bar it goes to SetMenu() with the native window and GetPlatformMenu(). The window then
// gets a WM_COMMAND with the ID chosen, in UI_HandleOSEvent(), and the host keeps the menu as long
// as the window.
//
// An "&" in a text is a plain character, unless ScAllowAccelerators::Allow() (OS_Menu_WIN.h) makes
// it mark the letter behind it before the items are added.
//
// An item's sub-menu belongs to the item: it dies with it, and a menu given as a sub-menu must not
// be used any longer than its parent.
class ZYLUI_API OS_Menu : public zylcore::utility::RefCountedObject, private boost::noncopyable {
public:
    enum ItemMark : int {
        kItemMarkNone = 0,
        kItemMarkCheck = 1,
        kItemMarkRadio = 2,
        kItemMarkDash = 3, // neither on nor off
    };
    using SubMenu = boost::intrusive_ptr<OS_Menu>;

    virtual Long32 Size() const = 0;

    // Answer the position of the new item. The menu, if any, becomes its sub-menu.
    virtual Long32 AppendItem(UTF16String const& text, ULong32 id, SubMenu subMenu);
    virtual Long32 AppendItem(wchar_t const* text, SubMenu subMenu);
    virtual Long32 AppendSeparator(ULong32 id);

    // Before the item given
    virtual void InsertItem(Long32 index, wchar_t const* text, SubMenu subMenu) = 0;
    virtual void InsertItemID(
        ULong32 before, UTF16String const& text, ULong32 id, SubMenu subMenu) = 0;
    virtual void InsertSeparator(Long32 index, ULong32 id) = 0;
    virtual void InsertSeparatorID(ULong32 before, ULong32 id) = 0;
    virtual void RemoveItem(Long32 index) = 0;
    virtual void RemoveItemID(ULong32 id) = 0;

    virtual void SetItemEnabled(Long32 index, bool enabled) = 0;
    virtual void SetItemIDEnabled(ULong32 id, bool enabled) = 0;
    virtual bool GetItemEnabled(Long32 index) const = 0;
    virtual bool GetItemIDEnabled(ULong32 id) const = 0;

    virtual void SetItemMark(Long32 index, ItemMark mark) = 0;
    virtual void SetItemIDMark(ULong32 id, ItemMark mark) = 0;
    virtual ItemMark GetItemMark(Long32 index) const = 0;
    virtual ItemMark GetItemIDMark(ULong32 id) const = 0;
    virtual void SetItemChecked(Long32 index, bool checked) = 0;
    virtual void SetItemIDChecked(ULong32 id, bool checked) = 0;
    virtual void SetItemRadioChecked(
        Long32 index, bool checked) = 0; // leaves the others of a group
    virtual void SetItemIDRadioChecked(ULong32 id, bool checked) = 0;
    virtual bool GetItemChecked(Long32 index) const = 0; // with any mark
    virtual bool GetItemIDChecked(ULong32 id) const = 0;

    // Setting a text also replaces the shortcut that stands behind a tab in it.
    virtual void SetItemText(Long32 index, wchar_t const* text) = 0;
    virtual void SetItemIDText(ULong32 id, UTF16String const& text) = 0;
    virtual UTF16String GetItemText(Long32 index) const = 0;
    virtual UTF16String GetItemIDText(ULong32 id) const = 0;

    // Null for an item without one. A sub-menu that is replaced is destroyed; detaching one removes
    // its item.
    virtual void SetItemSubMenu(Long32 index, SubMenu subMenu) = 0;
    virtual void SetItemIDSubMenu(ULong32 id, SubMenu subMenu) = 0;
    virtual SubMenu GetItemSubMenu(Long32 index) const = 0;
    virtual SubMenu GetItemIDSubMenu(ULong32 id) const = 0;
    virtual SubMenu DetachItemSubMenu(Long32 index) = 0;
    virtual SubMenu DetachItemIDSubMenu(ULong32 id) = 0;

    virtual void SetItemID(Long32 index, ULong32 id) = 0;
    virtual ULong32 GetItemID(Long32 index) const = 0;
    virtual void SetID(ULong32 id) = 0; // of the menu itself
    virtual ULong32 GetID() const = 0;
    virtual bool IsItemSeparator(Long32 index) const = 0;

    // Shortcuts are only shown: the keys are the host's business.
    virtual bool HasItemShortcutKey(Long32 index) = 0;
    virtual bool HasItemIDShortcutKey(ULong32 id) = 0;
    virtual void SetItemShortcutKey(
        Long32 index, ui::KeyboardCode const& key, Flags<unsigned char> const& modifiers) = 0;
    virtual void SetItemIDShortcutKey(
        ULong32 id, ui::KeyboardCode const& key, Flags<unsigned char> const& modifiers) = 0;
    virtual void ClearItemShortcutKey(Long32 index) = 0;
    virtual void ClearItemIDShortcutKey(ULong32 id) = 0;

    // For platforms that know them; this one does not.
    void SetUsePopupUnderMouse(bool use) { mUsePopupUnderMouse = use; }
    bool GetUsePopupUnderMouse() const { return mUsePopupUnderMouse; }
    void SetUseMainMenuCallbacks(bool use) { mUseMainMenuCallbacks = use; }
    bool GetUseMainMenuCallbacks() const { return mUseMainMenuCallbacks; }

protected:
    [[noreturn]] static void ThrowGenericMenuError();

private:
    bool mUsePopupUnderMouse = false;
    bool mUseMainMenuCallbacks = false;
};

ZYLUI_API boost::intrusive_ptr<OS_Menu> CreateOSMenu();
ZYLUI_API boost::intrusive_ptr<OS_Menu> CreateOSMenuFromPlatformMenu(HMENU menu); // not owned
ZYLUI_API HMENU GetPlatformMenu(OS_Menu const& menu);

// The names that menus show for a key and for modifier keys, such as "Ctrl+Shift"; empty for those
// without a name.
ZYLUI_API UTF16String KeyCodeToString(ui::KeyboardCode const& key);
ZYLUI_API UTF16String ModKeyToString(Flags<unsigned char> const& modifiers);

} // namespace zylui::utility
