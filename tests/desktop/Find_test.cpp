/*
 * Shows one window with a list box, a popup and a tree that hold the same six texts, then presses
 * keys under five keyboard layouts and expects the three controls to end on the same row. Each
 * case first puts them on the last row, gives one after the other the focus and lets xdotool press
 * the keys. Keys arrive through the X server some time later, so the rows are awaited.
 */
#include "RealDeskTest.h"
#include "zylui/lists/UI_ListBox.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/ui/OS_TopLevelViewContainer.h"

#include <map>

namespace zylui::controls {

using FindByLetterTest = RealDeskTest;

// On many keyboards letters and digits stand on Shift or AltGr, or are made of two keys.
TEST_F(FindByLetterTest, AllLettersThatPeopleTypeFindRows)
{
    // What is declared first ends last, so GDI+ and the manager outlive the window and the handles
    // to its controls.
    utility::StartupShutdownGdiPlus const gdiplus;
    ui::TestNodeManager manager;
    ui::TestWindow window({100, 100, 500, 300});
    boost::intrusive_ptr<ui::OS_TopLevelViewContainer> const content(
        new ui::OS_TopLevelViewContainer(/*doubleBuffered=*/false));
    window.ChildPushBack(content);
    content->UI_SetLocalRectF({0, 0, 500, 300});
    content->UI_Show(true);
    auto const show = [&](ui::UI_SubView* view, RectT<float> const& frame) {
        view->UI_SetLocalRectF(frame);
        view->UI_Show(true);
        // The count lives in the view itself, so a second pointer made from the raw one shares it
        // with the caller's.
        content->ChildPushBack(boost::intrusive_ptr<ui::UI_SubView>(view));
    };
    std::vector<UTF16String> const texts = {L"Plan", L"24 images", L"\u00C9t\u00E9",
        L"\u0141\u00F3d\u017A", L"\u10E8\u10D4\u10DC\u10D0\u10EE\u10D5\u10D0", L"last"};

    boost::intrusive_ptr<UI_ListBox> const list(new UI_ListBox(false, false, false, false));
    show(list.get(), {10, 10, 150, 200});
    list->Init();
    boost::intrusive_ptr<UI_Popup> const popup(new UI_Popup);
    show(popup.get(), {170, 10, 120, 22});
    popup->SetWantsKeyboardFocus(true);
    popup->SetKeyboardSearchableWhenNotEditable(true);
    popup->SetItems({texts.begin(), texts.end()});
    boost::intrusive_ptr<UI_MultiColumnTree> const tree(new UI_MultiColumnTree);
    show(tree.get(), {300, 10, 150, 200});
    tree->SetWantsKeyboardFocus(true);
    tree->Init(Flags<ULong32>());
    std::map<TreeRowP, UTF16String> rows;
    // The tree's texts are looked up here; operator[] gives an empty one for a row that the map
    // doesn't hold.
    tree->SetCellSortDataFunction(Callback([&](TreeRowP row, ULong32) { return rows[row]; }));
    for (auto const& text : texts) {
        list->AppendItem(text);
        rows[tree->CreateAndAppendRow(nullptr, /*noLayout=*/true, false)] = text;
    }
    tree->LayoutAfterAppendRow(nullptr);
    window.UI_Show(true);
    window.UI_Activate();

    struct {
        char const* layout;
        char const* keys; // by X's numbers
        std::size_t row;
    } const cases[] = {
        {"us", "key 33", 0},
        {"fr", "keydown 50 key 11 keyup 50", 1},
        {"us intl", "key 48 key 26", 2}, // an accent and its letter
        {"pl", "keydown 108 key 46 keyup 108", 3},
        {"ge", "keydown 50 key 39 keyup 50", 4},
    };
    auto const getTreeRow = [&] {
        TreeRowList selected;
        tree->GetSelectedRows(selected);
        // front() needs a row to be there, and -1 is no row that a case expects.
        return selected.empty() ? -1 : tree->GetRowIndex(selected.front());
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.layout);
        Run("setxkbmap " + std::string(c.layout));
        // No case looks for row 5, so a control that misses the key stays there and is noticed.
        list->SelectItem(5, true, true);
        popup->SetValue(5);
        tree->SelectRow(tree->GetRow(5), true, true, true);
        auto const press = [&](ui::UI_SubView& view) {
            view.UI_GainKeyboardFocus(ui::kFocusMouse);
            Run("xdotool " + std::string(c.keys));
        };
        press(*list);
        EXPECT_TRUE(Await([&] { return *list->GetSelectedItems().begin() == c.row; }));
        press(*popup);
        EXPECT_TRUE(Await([&] { return popup->GetValue() == static_cast<long long>(c.row); }));
        press(*tree);
        EXPECT_TRUE(Await([&] { return getTreeRow() == static_cast<Long32>(c.row); }));
    }
    // The layout belongs to the display and would outlast this test.
    Run("setxkbmap us");
}

} // namespace zylui::controls
