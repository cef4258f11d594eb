/*
 * Types letters at a focused list box, tree and popup that hold the same names, and checks which
 * entry ends up chosen. Each kind has a helper that fills the control, chooses the last name and
 * gives it the keyboard focus. What is read back afterwards is the zero-based place of the chosen
 * name, so one table of cases serves the three kinds. A second test puts a button with a mnemonic
 * beside a list and checks which of the two a letter goes to.
 */
#include "support/ControlTest.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/popups/UI_Popup.h"

#include <functional>

namespace zylui::controls {
namespace {

using Names = std::vector<UTF16String>;
using GetChosen = std::function<int()>;

class FindTypedTest : public ControlTest {
protected:
    // There must be at least one name, since names.size() - 1 would wrap around for an empty list.
    boost::intrusive_ptr<UI_ListBox> ShowList(Names const& names)
    {
        auto const list = Show(new UI_ListBox(/*horizontal=*/false, /*showCheckbox=*/false,
                                   /*trackHighlight=*/false, /*wrap=*/false),
            {10, 10, 100, 100});
        list->Init();
        for (auto const& name : names)
            list->AppendItem(name);
        list->SelectItem(names.size() - 1, /*replace=*/true, /*select=*/true);
        list->UI_GainKeyboardFocus(ui::kFocusRestored);
        return list;
    }

    GetChosen ShowTree(Names const& names)
    {
        auto const tree = Show(new UI_MultiColumnTree(/*numColumns=*/1), {120, 10, 100, 100});
        tree->Init(Flags<ULong32>());
        for (std::size_t i = 0; i < names.size(); ++i)
            tree->CreateAndAppendRow(nullptr, /*noLayout=*/false, /*isOpen=*/false);
        // The rows are created without text, so this callback supplies a name by the row's place
        // among the opened rows. It takes a plain pointer, as an owning one in the tree's own
        // callback would keep the tree alive.
        tree->SetCellSortDataFunction(Callback([names, tree = tree.get()](TreeRowP row, ULong32) {
            return names[std::size_t(tree->GetOpenedRowIndex(row))];
        }));
        tree->SelectRow(tree->GetOpenedRow(ULong32(names.size() - 1)), /*exclusive=*/true,
            /*silent=*/true, /*clearCellSelection=*/true);
        tree->SetWantsKeyboardFocus(true);
        tree->UI_GainKeyboardFocus(ui::kFocusRestored);
        return [tree] { return tree->GetOpenedRowIndex(tree->GetLastSelectedRow()); };
    }

    GetChosen ShowPopup(Names const& names)
    {
        auto const popup = Show(new UI_Popup(kPopupType_Default, /*isNumeric=*/false,
                                    /*isCustomControl=*/false),
            {230, 10, 100, 20});
        popup->SetKeyboardSearchableWhenNotEditable(true);
        popup->SetWantsKeyboardFocus(true);
        for (auto const& name : names)
            popup->AddItem(name, -1);
        popup->SetValue(static_cast<long long>(names.size()) - 1);
        popup->UI_GainKeyboardFocus(ui::kFocusRestored);
        return [popup] { return static_cast<int>(popup->GetValue()); };
    }
};

TEST_F(FindTypedTest, LettersLeadToTheSameRowInListsTreesAndPopups)
{
    Names const names = {L"Apple", L"1st", L"\u0130zmir", L"Isparta", L"\u0141\u00F3d\u017A",
        L"\u10E8\u10D0\u10E5\u10D0\u10E0\u10D8", L"\u03C3\u03AE\u03BC\u03B1", L"new york",
        L"avocado"};
    // The last of the nine names is chosen at the start, so a search goes on behind it and wraps:
    // one a finds Apple at 0, a second a goes on to avocado at 8. No name begins with x, which
    // leaves the choice at 8.
    struct {
        wchar_t const* typed;
        int found;
    } const cases[] = {
        {L"a", 0},
        {L"A", 0},
        {L"aa", 8},
        {L"1", 1},
        {L"i", 2},
        {L"\u0131\u0131", 3}, // a Turkish i without its dot
        {L"\u0142", 4},
        {L"\u10E8", 5},
        {L"\u03A3", 6},
        {L"N", 7},
        {L"x", 8},
    };
    struct {
        char const* name;
        std::function<GetChosen()> show;
    } const kinds[] = {
        {"list",
            [&] {
                return [list = ShowList(names)] { return int(*list->GetSelectedItems().begin()); };
            }},
        {"tree", [&] { return ShowTree(names); }},
        {"popup", [&] { return ShowPopup(names); }},
    };
    for (auto const& kind : kinds) {
        for (auto const& c : cases) {
            SCOPED_TRACE(testing::Message() << kind.name << testing::PrintToString(c.typed));
            // A new control for each case puts the choice back on the last name, where the table
            // expects the search to begin.
            auto const getChosen = kind.show();
            desk.Type(c.typed);
            EXPECT_EQ(getChosen(), c.found);
        }
    }
}

// In dialogs a button has its letter also without Alt, unless the letter means something where
// people are.
TEST_F(FindTypedTest, ListsKeepTheirLettersFromButtons)
{
    manager.EnableMnemonics();
    auto const button = Show(new UI_TextButton, {10, 200, 80, 20});
    UTF16String text;
    button->UI_ProcessStringAndSetMnemonic(L"&Apply", text);
    button->NotifyWhenChanged(OnMessage("pressed"));
    auto const list = ShowList({L"Apple", L"Berry"});
    // Lets the next line leave nothing chosen, although ShowList has just chosen Berry.
    list->SetSupportNoneSelected(true);
    list->DeselectAllItems();
    list->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Press('A');
    EXPECT_THAT(list->GetSelectedItems(), testing::ElementsAre(0));
    EXPECT_THAT(heard, testing::IsEmpty());
    // From here on the letter means nothing to the list, so the same key has to reach the button.
    list->SetSelectWithKeyboard(false);
    list->DeselectAllItems();
    list->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Press('A');
    EXPECT_THAT(heard, testing::ElementsAre("pressed"));
    manager.DisableMnemonics();
}

} // namespace
} // namespace zylui::controls
