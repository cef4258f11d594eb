/*
 * Feeds short XML descriptions to UI_XMLMenuParser and compares the resulting OS_Menu tree with a
 * one-line text. Parse fills root and menus, then AsText flattens a menu, going down into its
 * sub-menus. The parser does its work in its constructor, so a temporary object is enough, and it
 * adds to whatever the menu already holds.
 */
#include "zylui/popups/UI_XMLMenuParser.h"

#include "support/RaisedCode.h"
#include "zylui/controls/OS_Menu_WIN.h"
#include "zylui/platform/testing/testdesk.h"

#include <gtest/gtest.h>

#include <stdexcept>
#include <string>

namespace zylui::ui {

using utility::OS_Menu;

class UI_XMLMenuParserTest : public testing::Test {
protected:
    // Each item with its ID and a "*" for a bullet, sub-menus in parentheses
    static std::wstring AsText(OS_Menu const& menu)
    {
        std::wstring text;
        for (Long32 i = 0; i < menu.Size(); ++i) {
            text += i > 0 ? L", " : L"";
            text += menu.IsItemSeparator(i) ? L"-" : menu.GetItemText(i);
            text += L" " + std::to_wstring(menu.GetItemID(i));
            text += menu.GetItemMark(i) == OS_Menu::kItemMarkRadio ? L"*" : L"";
            // An empty sub-menu still gets its parentheses, as in "&Import 0 ()", which tells it
            // from a plain item.
            if (auto const subMenu = menu.GetItemSubMenu(i))
                text += L" (" + AsText(*subMenu) + L")";
        }
        return text;
    }

    void Parse(UTF8String const& description)
    {
        // The ID for a command is the length of its name, so 'save' gives 4 and can be told from
        // the id='7' beside it.
        UI_XMLMenuParser(root, description, &menus,
            [](UTF16String const& command) { return static_cast<ULong32>(command.size()); });
    }

    // Declared first, so it exists before root is created and is destroyed after root and menus.
    platform::TestDesk desk;
    boost::intrusive_ptr<OS_Menu> root = utility::CreateOSMenu();
    UI_XMLMenuParser::MenusByID menus;
};

TEST_F(UI_XMLMenuParserTest, BuildsWhatIsDescribed)
{
    // In the first case the title loses its parentheses and the part up to "=", and id ' 101 x'
    // counts as 101. A negative, oversized, non-numeric or missing ID becomes 0.
    struct {
        char const* name;
        char const* description;
        // Items of an appmenu come before those the first menu already has, so About precedes
        // Quit. An item for 'win' inside a menu for 'mac' moves up into the surrounding menu,
        // which gives "M 0 (B 0, C 0)".
        wchar_t const* menu;
    } const cases[] = {
        {"a menu of items and separators",
            "<menudef><menu title='($$$/t/File=&amp;File)' id='9'>"
            "<menuitem title='$$$/t/Open=Open' id=' 101 x'/><separator/>"
            "<menuitem title='$$$/t/Save=Save' command='save' id='7'/></menu></menudef>",
            L"&File 9 (Open 101, - 0, Save 4)"},
        {"IDs that are none",
            "<m><menuitem id='-1'/><menuitem id='99999999999'/><menuitem id='x'/></m>",
            L" 0,  0,  0"},
        {"bullets for all below",
            "<menu title='M' bullet='true'><menuitem title='A'/>"
            "<menuitem title='B' bullet='no'/></menu>",
            L"M 0 (A 0*, B 0)"},
        {"only what is for this system",
            "<menu title='M'><menu title='Other' os='mac'><menuitem title='A'/>"
            "<menuitem title='B' os='win'/></menu><menuitem title='C'/></menu>",
            L"M 0 (B 0, C 0)"},
        {"at the top of the first menu",
            "<x><menu title='App' id='3'><menuitem title='Quit' id='1'/></menu>"
            "<appmenu><menuitem title='About' id='2'/><separator id='5'/>"
            "<menu title='More' id='8'><menuitem title='A'/></menu></appmenu></x>",
            L"App 3 (About 2, - 5, More 0 (A 0), Quit 1)"},
        {"what is for this system in such a part for another one",
            "<x><menu title='App'/><appmenu><menuitem title='About'/><menuitem title='Help'/>"
            "</appmenu><appmenu os='mac'><menuitem title='A' os='win' id='4'/></appmenu></x>",
            L"App 0 (About 0, Help 0), A 4"},
        {"nothing without a first menu",
            "<x><appmenu><menuitem title='A'/><separator/><menu title='M'><menuitem title='B'/>"
            "</menu><appmenu/></appmenu><menuitem title='C'/></x>",
            L"C 0"},
        {"letters to mark beside menus",
            "<x><menuitem title='&amp;New'/><menu title='&amp;Import'/>"
            "<menuitem title='&amp;Close'/></x>",
            L"&New 0, &Import 0 (), &Close 0"},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        // Without a new root, the text would also show the items of earlier cases.
        root = utility::CreateOSMenu();
        Parse(c.description);
        EXPECT_EQ(AsText(*root), c.menu);
    }
}

// Titles that mark letters come into menus that the host, or another description, has filled.
TEST_F(UI_XMLMenuParserTest, LeavesTheTextsThatAreThere)
{
    auto const file = utility::CreateOSMenu();
    utility::ScAllowAccelerators::Allow(file, true);
    file->AppendItem(L"&Save && Close\tCtrl+S", nullptr);
    root->AppendItem(L"File", file);
    // Unlike file, root is not given accelerators here, so this "&" is a plain character. Once
    // marked titles join it, the "&" must be doubled to keep its meaning.
    root->AppendItem(L"Cut & Paste\tCtrl+X", nullptr);
    // The tab is written as &#9; because XML turns a literal tab in an attribute into a space.
    Parse(
        "<x><menuitem title='&amp;New&#9;Ctrl+N'/><appmenu><menuitem title='&amp;Open'/></appmenu>"
        "<menu title='&amp;Help'/></x>");

    for (auto const& menu : {root, file})
        utility::ScAllowShortcuts::Allow(menu, true);
    // The "&&" was already escaped, so it must not be doubled again.
    EXPECT_EQ(AsText(*file), L"&Open 0, &Save && Close\tCtrl+S 0");
    EXPECT_EQ(root->GetItemText(1), L"Cut && Paste\tCtrl+X");
    EXPECT_EQ(root->GetItemText(2), L"&New\tCtrl+N");
}

TEST_F(UI_XMLMenuParserTest, HandsOutTheMenusByTheirNames)
{
    Parse("<x><menu title='A' menuid='m'><menuitem title='One'/></menu>"
          "<menu title='B' menuid='m'/></x>");
    // Both menus claim the name 'm' and the first keeps it: the second is empty and would give an
    // empty text.
    EXPECT_EQ(AsText(*UI_XMLMenuParser::GetMenuForID(L"m", menus)), L"One 0");
    EXPECT_EQ(UI_XMLMenuParser::GetMenuForID(L"n", menus), nullptr);
}

TEST_F(UI_XMLMenuParserTest, RaisesAnErrorAfterWhatCameBefore)
{
    EXPECT_NE(RaisedCode([&] { Parse("<x><menuitem title='A'/></y>"); }), 0);
    // Nothing is rolled back, so a caller that catches the error has a partly filled menu.
    EXPECT_EQ(AsText(*root), L"A 0");
}

// The host knows none of that name.
TEST_F(UI_XMLMenuParserTest, AnItemWhoseCommandFailsIsNotInTheMenu)
{
    auto const fail = [](UTF16String const&) -> ULong32 { throw std::runtime_error("Unknown"); };
    for (char const* const item : {"<menuitem title='A' command='a'/>", "<separator command='a'/>",
             "<menu title='A' command='a'/>"}) {
        EXPECT_ANY_THROW(UI_XMLMenuParser(root, item, nullptr, fail));
        // The same root serves all three items, so one left behind would also fail the checks
        // after it.
        EXPECT_EQ(root->Size(), 0) << item;
    }
}

} // namespace zylui::ui
