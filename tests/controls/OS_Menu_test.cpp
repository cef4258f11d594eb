/*
 * Checks menus through the OS_Menu interface: finding items by position or ID, their texts, marks,
 * shortcuts and sub-menus, and what subclasses of OS_Menu_WIN can override. The text of an item
 * reads differently depending on two permissions of its menu, for accelerators and for shortcuts,
 * which tests grant for a scope or until further notice. Changes are often made by position and
 * read by ID or the other way round, so both routes must agree. Calls that have to fail go through
 * RaisedCode, which gives the code they raised.
 */
#include "zylui/controls/OS_Menu_WIN.h"

#include "support/RaisedCode.h"
#include "zylui/platform/testing/testdesk.h"

#include <gtest/gtest.h>

#include <string>

namespace zylui::utility {

using namespace ui;

class OS_MenuTest : public ::testing::Test {
protected:
    // Modifier constants joined with | make an int, which is narrowed here to the byte that the
    // flags hold.
    static Flags<unsigned char> Held(int keys)
    {
        return Flags<unsigned char>(static_cast<unsigned char>(keys));
    }

    // The text with marked letters and shortcut
    UTF16String GetWholeText(Long32 index) const
    {
        // Both permissions end with this scope, after the text to return has been read, so later
        // reads are not affected.
        ScAllowAccelerators const accelerators(menu, true);
        ScAllowShortcuts const shortcuts(menu, true);
        return menu->GetItemText(index);
    }

    platform::TestDesk desk;
    boost::intrusive_ptr<OS_Menu> menu = CreateOSMenu();
};

TEST_F(OS_MenuTest, ItemsAreFoundByPositionOrByID)
{
    EXPECT_EQ(menu->AppendItem(L"Open", 5, nullptr), 0);
    EXPECT_EQ(menu->AppendSeparator(6), 1);
    EXPECT_EQ(menu->AppendItem(L"Close", nullptr), 2);
    // Goes in front of the separator with ID 6. The next call puts a separator before everything,
    // which moves Open to position 1 and Save to 2. Close was appended without an ID and reads as
    // 0.
    menu->InsertItemID(6, L"Save", 7, nullptr);
    menu->InsertSeparator(0, 8);

    std::wstring shown;
    for (Long32 i = 0; i < menu->Size(); ++i) {
        shown += menu->IsItemSeparator(i) ? L"---" : menu->GetItemText(i);
        shown += L" " + std::to_wstring(menu->GetItemID(i)) + L", ";
    }
    EXPECT_EQ(shown, L"--- 8, Open 5, Save 7, --- 6, Close 0, ");

    menu->SetItemIDEnabled(7, false);
    EXPECT_FALSE(menu->GetItemEnabled(2));
    EXPECT_TRUE(menu->GetItemIDEnabled(5));
    menu->SetID(0xFFFFFFFF);
    EXPECT_EQ(menu->GetID(), 0xFFFFFFFF);
}

TEST_F(OS_MenuTest, AnItemThatIsNotThereReadsAsPlainAndCannotBeChanged)
{
    // The menu is empty, so 9 is neither a position nor an ID. Reading gives none, false or an
    // empty text and checking is ignored, but removing the item or setting its text raises 22.
    for (bool const byID : {false, true}) {
        EXPECT_EQ(byID ? menu->GetItemIDMark(9) : menu->GetItemMark(9), OS_Menu::kItemMarkNone);
        EXPECT_FALSE(byID ? menu->GetItemIDEnabled(9) : menu->GetItemEnabled(9));
        EXPECT_EQ(byID ? menu->GetItemIDText(9) : menu->GetItemText(9), L"");
        byID ? menu->SetItemIDChecked(9, true) : menu->SetItemChecked(9, true);
        EXPECT_EQ(RaisedCode([&] { byID ? menu->RemoveItemID(9) : menu->RemoveItem(9); }), 22);
        EXPECT_EQ(RaisedCode([&] {
            byID ? menu->SetItemIDText(9, L"Text") : menu->SetItemText(9, L"Text");
        }),
            22);
    }
    EXPECT_EQ(menu->GetItemSubMenu(9), nullptr);
    // Differs from the look-up by position above, which gives null.
    EXPECT_EQ(RaisedCode([&] { menu->GetItemIDSubMenu(9); }), 22);
}

TEST_F(OS_MenuTest, AmpersandsAreTextUnlessTheyMayMarkLetters)
{
    menu->AppendItem(L"Save & Close", nullptr);
    EXPECT_EQ(menu->GetItemText(0), L"Save & Close");
    // Without the permission the ampersand is plain text, so in the whole text it is doubled to
    // tell it from one that marks a letter.
    EXPECT_EQ(GetWholeText(0), L"Save && Close");

    {
        ScAllowAccelerators const accelerators(menu, true);
        // With the permission && stands for one ampersand and &C marks the C. What follows the tab
        // is the shortcut, which stays hidden until shortcuts are allowed too.
        menu->SetItemText(0, L"Save && &Close\tCtrl+S");
        EXPECT_EQ(menu->GetItemText(0), L"Save && &Close");
    }
    // The scope is over, so the mark is left out and && reads as a single ampersand again.
    EXPECT_EQ(menu->GetItemText(0), L"Save & Close");
    ScAllowShortcuts::Allow(menu, true);
    EXPECT_EQ(menu->GetItemText(0), L"Save & Close\tCtrl+S");
}

TEST_F(OS_MenuTest, MarksReplaceOneAnotherAndChangeNothingElse)
{
    auto const subMenu = CreateOSMenu();
    subMenu->AppendItem(L"Child", 2, nullptr);
    // Needed just while the item is appended, so that &M is taken as a marked letter and not as
    // text.
    ScAllowAccelerators::Allow(menu, true);
    menu->AppendItem(L"&More\tF1", 1, subMenu);
    ScAllowAccelerators::Allow(menu, false);
    menu->SetItemEnabled(0, false);

    constexpr OS_Menu::ItemMark kMarks[] = {OS_Menu::kItemMarkNone, OS_Menu::kItemMarkCheck,
        OS_Menu::kItemMarkRadio, OS_Menu::kItemMarkDash};
    // Goes through all 16 pairs, as a trace of the old mark could show up in just some of them.
    for (auto const before : kMarks) {
        for (auto const after : kMarks) {
            menu->SetItemMark(0, before);
            menu->SetItemIDMark(1, after);
            EXPECT_EQ(menu->GetItemMark(0), after) << "after " << before;
            EXPECT_EQ(menu->GetItemIDChecked(1), after != OS_Menu::kItemMarkNone);
        }
    }
    // Text, disabled state and sub-menu must have outlasted all the changes of the mark.
    EXPECT_EQ(GetWholeText(0), L"&More\tF1");
    EXPECT_FALSE(menu->GetItemEnabled(0));
    EXPECT_EQ(menu->GetItemSubMenu(0)->GetItemText(0), L"Child");
}

TEST_F(OS_MenuTest, AnIDIsLookedForInTheMenuBeforeItsSubMenus)
{
    auto const inner = CreateOSMenu();
    inner->AppendItem(L"Inner", 3, nullptr);
    auto const outer = CreateOSMenu();
    outer->AppendItem(L"Outer", 1, inner);
    menu->AppendItem(L"Sub-menu", 0, outer);
    menu->AppendItem(L"Top", 1, nullptr);

    // ID 3 lies two levels down and is found there. ID 1 exists both in outer and in the menu
    // itself, and the menu's own item wins although the sub-menu stands before it.
    menu->SetItemIDMark(3, OS_Menu::kItemMarkRadio);
    menu->SetItemIDChecked(1, true);
    EXPECT_EQ(inner->GetItemMark(0), OS_Menu::kItemMarkRadio);
    EXPECT_TRUE(menu->GetItemChecked(1));
    EXPECT_FALSE(outer->GetItemChecked(0));
}

TEST_F(OS_MenuTest, SubMenusBelongToTheirItems)
{
    // Returns just the native handle. The reference held by subMenu ends with the call, so from
    // then on the item alone decides how long the sub-menu lives.
    auto const append = [&] {
        auto subMenu = CreateOSMenu();
        subMenu->AppendItem(L"Child", nullptr);
        menu->AppendItem(L"More", 1, subMenu);
        return GetPlatformMenu(*subMenu);
    };
    // GetMenuItemCount gives -1 for a handle that is no longer a menu, and each sub-menu made here
    // has exactly one item.
    auto const exists = [](HMENU subMenu) { return GetMenuItemCount(subMenu) == 1; };

    HMENU const first = append();
    // Two look-ups of the same sub-menu give different objects, so comparing pointers does not
    // tell whether it is the same menu.
    EXPECT_NE(menu->GetItemSubMenu(0), menu->GetItemIDSubMenu(1));
    EXPECT_TRUE(exists(first));
    // Setting the sub-menu that is already there must not destroy it as the one being replaced.
    menu->SetItemSubMenu(0, menu->GetItemSubMenu(0));
    EXPECT_TRUE(exists(first)) << "set once more";

    // Detaching takes the item out of the menu and hands its sub-menu to the caller, whose last
    // reference then destroys it.
    boost::intrusive_ptr<OS_Menu> detached = menu->DetachItemSubMenu(0);
    EXPECT_EQ(menu->Size(), 0);
    EXPECT_EQ(detached->GetItemText(0), L"Child");
    detached.reset();
    EXPECT_FALSE(exists(first));

    HMENU const second = append();
    // Null destroys the sub-menu but keeps the item, unlike detaching. With no sub-menu left,
    // detaching gives null and does not remove the item either.
    menu->SetItemSubMenu(0, nullptr);
    EXPECT_FALSE(exists(second));
    EXPECT_EQ(menu->DetachItemSubMenu(0), nullptr);
    EXPECT_EQ(menu->Size(), 1);

    HMENU const third = append();
    // The last reference to the menu goes here, and its sub-menus go with it.
    menu.reset();
    EXPECT_FALSE(exists(third));
}

TEST_F(OS_MenuTest, NoMenuLiesInItself)
{
    auto const inner = CreateOSMenu();
    menu->AppendItem(L"Inner", 1, inner);
    // Refuses a circle through another menu, and the next call refuses the menu as its own
    // sub-menu. Afterwards the first sub-menu is still in place and still empty.
    EXPECT_NE(RaisedCode([&] { inner->AppendItem(L"Outer", 2, menu); }), 0);
    EXPECT_NE(RaisedCode([&] { menu->SetItemSubMenu(0, menu); }), 0);
    EXPECT_EQ(menu->GetItemSubMenu(0)->Size(), 0);
}

TEST_F(OS_MenuTest, ShowsShortcuts)
{
    constexpr int kCtrl = kModKeyControl;
    auto const key = [](wchar_t character, bool keypad = false) {
        return KeyboardCode::CreateFromKeyboardChar(character, keypad);
    };
    struct {
        KeyboardCode key;
        int held;
        // What the shortcut adds to the text. Caps Lock is left out, the letter a is shown as A,
        // and an ampersand is doubled so that it marks no letter. Home on the keypad goes by its
        // digit, 7, and modifiers without a key read as a tap. An empty text means that the item
        // has no shortcut.
        wchar_t const* shown;
    } const cases[] = {
        {key(L'a'), kCtrl | kModKeyShift, L"\tCtrl+Shift+A"},
        {key(L'a'), kCtrl | kModKeyAlt | kModKeyCapsLock, L"\tCtrl+Alt+A"},
        {key(L'\u00E9'), 0, L"\t\u00C9"}, {key(L'\u00F8'), 0, L"\t\u00F8"},
        {key(L'\u0444'), 0, L"\t\u0444"}, {key(L'&'), kCtrl, L"\tCtrl+&&"}, {key(L'5'), 0, L"\t5"},
        {key(L'5', true), 0, L"\tNumpad 5"}, {key(L'+', true), kCtrl, L"\tCtrl+Numpad +"},
        {kKeyCodeF12, kModKeyAlt, L"\tAlt+F12"}, {kKeyCodeHome, 0, L"\tHome"},
        {KeyboardCode::CreateFromControlCode(kKeyCodeHome, true), 0, L"\tNumpad 7"},
        {{}, kCtrl, L"\ttap Ctrl"}, {{}, kModKeyCapsLock, L""},
        {kKeyCodePrintScreen, kCtrl, L""}, // has no name
    };
    ScAllowAccelerators::Allow(menu, true);
    menu->AppendItem(L"Save && &Close", nullptr);
    ScAllowAccelerators::Allow(menu, false);
    for (auto const& c : cases) {
        menu->SetItemShortcutKey(0, c.key, Held(c.held));
        // Each shortcut has to replace the one from the case before, while the label and its
        // marked C stay as they are.
        EXPECT_EQ(GetWholeText(0), UTF16String(L"Save && &Close") + c.shown);
        EXPECT_EQ(menu->HasItemShortcutKey(0), *c.shown != 0);
    }

    menu->SetItemShortcutKey(0, key(L'a'), Held(0));
    menu->ClearItemShortcutKey(0);
    EXPECT_EQ(GetWholeText(0), L"Save && &Close");
}

// A menu of a host's own class, which hears of all that is done to its items and decides

TEST_F(OS_MenuTest, ASubclassHearsOfEachChange)
{
    // Each override notes its call and passes it on to OS_Menu_WIN, which shows that the other
    // calls go through these.
    struct Menu : OS_Menu_WIN {
        void SetItemMark(Long32 index, ItemMark mark) override
        {
            heard += L"mark " + std::to_wstring(index) + L", ";
            // Makes a radio mark out of a check, which the last check of the test reads back: the
            // subclass has the final say.
            OS_Menu_WIN::SetItemMark(index, mark == kItemMarkCheck ? kItemMarkRadio : mark);
        }
        void SetItemText(Long32 index, wchar_t const* text) override
        {
            heard += text + std::wstring(L", ");
            OS_Menu_WIN::SetItemText(index, text);
        }
        void SetItemSubMenu(Long32 index, SubMenu subMenu) override
        {
            heard += L"sub-menu " + std::to_wstring(index) + L", ";
            OS_Menu_WIN::SetItemSubMenu(index, subMenu);
        }
        // The IDs 5 and 6 given on appending are thus never seen. 1001 means position 1, and
        // looking up an ID has to ask this method to find it.
        ULong32 GetItemID(Long32 index) const override { return 1000 + ULong32(index); }

        std::wstring heard;
    };
    boost::intrusive_ptr<Menu> const own(new Menu);
    own->AppendItem(L"Copy", 5, nullptr);
    own->AppendItem(L"More", 6, CreateOSMenu());
    own->SetItemChecked(0, true);
    own->SetItemIDChecked(1001, true);
    own->SetItemShortcutKey(
        0, KeyboardCode::CreateFromKeyboardChar(L'c', false), Held(kModKeyControl));
    // Appending Copy is not heard, but the sub-menu of More is. Checking by position and by ID
    // both arrive as marks, and the shortcut arrives as a new text for the whole item.
    EXPECT_EQ(own->heard, L"sub-menu 1, mark 0, mark 1, Copy\tCtrl+C, ");
    EXPECT_EQ(own->GetItemIDMark(1001), OS_Menu::kItemMarkRadio);
}

TEST_F(OS_MenuTest, ASubclassMayNumberItsItems)
{
    struct Menu : OS_Menu_WIN {
        using OS_Menu_WIN::AppendItem;
        // On its own this would hide the base class's other AppendItem overloads, so the using
        // line keeps the one with an ID callable.
        Long32 AppendItem(wchar_t const* text, SubMenu subMenu) override
        {
            // Counts up before use, so the first item gets 1 and the second 2.
            return AppendItem(UTF16String(text), ++lastID, subMenu);
        }
        ULong32 lastID = 0;
    };
    menu = new Menu;
    menu->AppendItem(L"Open", nullptr);
    menu->AppendItem(L"Close", nullptr);
    EXPECT_EQ(menu->GetItemID(1), 2u);
}

} // namespace zylui::utility
