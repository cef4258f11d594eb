#include "RealControlTest.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/popups/UI_Popup.h"

#include <map>

namespace zylui::controls {

using FindByLetterTest = RealControlTest;

// The French type digits with Shift, and many people type some of their letters so or with AltGr.
TEST_F(FindByLetterTest, GoesByWhatTheKeyTypes)
{
    std::vector<UTF16String> const texts = {L"Plan", L"24 images", L"Łódź", L"შენახვა", L"Última"};

    auto const list = Show(new UI_ListBox(false, false, false, false), {10, 10, 150, 200});
    list->Init();
    auto const popup = Show(new UI_Popup, {170, 10, 120, 22});
    popup->SetWantsKeyboardFocus(true);
    popup->SetKeyboardSearchableWhenNotEditable(true);
    popup->SetItems({texts.begin(), texts.end()});
    auto const tree = Show(new UI_MultiColumnTree, {300, 10, 150, 200});
    tree->SetWantsKeyboardFocus(true);
    tree->Init(Flags<ULong32>());
    std::map<TreeRowP, UTF16String> rows;
    tree->SetCellSortDataFunction(Callback([&](TreeRowP row, ULong32) { return rows[row]; }));
    for (auto const& text : texts) {
        list->AppendItem(text);
        rows[tree->CreateAndAppendRow(nullptr, /*noLayout=*/true, false)] = text;
    }
    tree->LayoutAfterAppendRow(nullptr);

    struct {
        char const* layout;
        char const* keys; // by X's numbers
        std::size_t row;
    } const cases[] = {
        {"fr", "keydown 50 key 11 keyup 50", 1}, // Shift+é
        {"pl", "keydown 108 key 46 keyup 108", 2}, // AltGr+L
        {"ge", "keydown 50 key 39 keyup 50", 3}, // Shift+S
        {"es", "key 48 key 30", 4}, // an accent before its letter
        {"us", "key 33", 0}, // and as it was for who comes next
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.layout);
        Run("setxkbmap " + std::string(c.layout));
        std::string const press = "xdotool " + std::string(c.keys);
        list->UI_GainKeyboardFocus(ui::kFocusMouse);
        Run(press);
        EXPECT_TRUE(Await([&] { return list->GetSelectedItems().count(c.row); })) << "in a list";
        popup->UI_GainKeyboardFocus(ui::kFocusMouse);
        Run(press);
        EXPECT_TRUE(Await([&] { return popup->GetValue() == static_cast<long long>(c.row); }))
            << "in a popup";
        tree->UI_GainKeyboardFocus(ui::kFocusMouse);
        Run(press);
        EXPECT_TRUE(Await([&] { return tree->IsRowSelected(tree->GetRow(c.row)); })) << "in a tree";
    }
}

} // namespace zylui::controls
