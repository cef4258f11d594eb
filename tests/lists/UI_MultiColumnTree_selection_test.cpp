/*
 * Checks how mouse and keys change the selection, the chosen cell, the focus and the scroll
 * position of a UI_MultiColumnTree. Three fixtures build a small nested tree, a long flat one and
 * one with fields in its cells; desk then plays the input, and the tests compare selected rows,
 * messages or focus with what they expect. Time is simulated too, so desk.Advance() has to
 * separate two clicks that are not meant as a double click. Many tests let the owner change rows
 * between a press and what follows from it, since the tree has to stay with the row that was
 * meant.
 */
#include "support/TreeTest.h"
#include "zylcore/text/Convert.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/numbers/UI_HotTextNumber.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/ui/KeyboardFocus.h"

namespace zylui::controls {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

// A B(C(D E) F) G H, of which H cannot be selected
class TreeSelectionTest : public TreeTest {
protected:
    // Rows are 19 pixels high: A covers 0 to 19, B 19 to 38, and so on to H from 133 to 152, with
    // empty space below. The points used in the tests rest on this.
    TreeSelectionTest()
    {
        tree->SetWantsKeyboardFocus(true);
        tree->SetColumnWidth(0, 40);
        tree->SetSupportMultipleSelections(true);
        Append("A");
        TreeRowP const b = Append("B");
        TreeRowP const c = Append("C", b);
        Append("D", c);
        Append("E", c);
        Append("F", b);
        Append("G");
        Append("H")->SetUserSelectable(false);
        tree->LayoutAfterInsertRow(nullptr, true);
        // Serves the letter keys as well, which look for a row by its sort text.
        tree->SetCellSortDataFunction(Callback([this](TreeRowP row, ULong32) {
            return UTF16String(1, static_cast<wchar_t>(names[row.get()][0]));
        }));
        ListenToSelection();
    }

    // Looks among the opened rows and compares the first letter only. It returns nullptr for a row
    // inside a closed one, so GetPlaceOf() and ClickRow() need a row that is shown.
    TreeRowP Get(char name) const
    {
        for (auto const& row : tree->GetOpenedRows()) {
            if (names.at(row.get())[0] == name)
                return row;
        }
        return nullptr;
    }
    // The middle of the second cell, so a click on it reports column 1.
    PointT<float> GetPlaceOf(char name) const { return Get(name)->GetCellRect(1).GetCenter(); }
    void ClickRow(char name, int heldKey = 0)
    {
        if (heldKey)
            desk.Hold(heldKey);
        Click(*tree->GetContentView(), GetPlaceOf(name));
        if (heldKey)
            desk.Release(heldKey);
    }
    // Without dots, in the order of selection
    std::string GetNames() const
    {
        std::string text = GetSelected();
        text.erase(std::remove_if(text.begin(), text.end(),
                       [](char letter) { return letter == '.' || letter == ' '; }),
            text.end());
        return text;
    }
};

} // namespace

// Each click goes on from the one before. Shift selects from the row clicked last: from B to E,
// then only to C. After Control has taken B out, Shift with E starts at G, so F and E join while C
// stays. H changes nothing.
TEST_F(TreeSelectionTest, ClicksSelectRows)
{
    struct {
        char row;
        int heldKey;
        char const* selected;
    } const clicks[] = {
        {'B', 0, "B"},
        {'E', VK_SHIFT, "BCDE"},
        {'C', VK_SHIFT, "BC"},
        {'G', VK_CONTROL, "BCG"},
        {'B', VK_CONTROL, "CG"},
        {'E', VK_SHIFT, "CGFE"},
        {'H', 0, "CGFE"},
        {'F', 0, "F"},
        {'F', VK_CONTROL, ""},
    };
    for (auto const& click : clicks) {
        SCOPED_TRACE(click.row);
        ClickRow(click.row, click.heldKey);
        EXPECT_EQ(GetNames(), click.selected);
    }
    heard.clear();
    ClickRow('B');
    EXPECT_THAT(PopHeard(), ElementsAre(" > B"));
    // 180 lies below the last row, and a click there empties the selection.
    Click(*tree->GetContentView(), {60, 180});
    EXPECT_EQ(GetNames(), "");

    // When something has to stay selected, a Control click on the last selected row, a click into
    // empty space and Ctrl+Shift+A all leave B as it is.
    tree->SetSupportNoneSelected(false);
    ClickRow('B');
    ClickRow('B', VK_CONTROL);
    Click(*tree->GetContentView(), {60, 180});
    desk.Press('A', {VK_CONTROL, VK_SHIFT});
    EXPECT_EQ(GetNames(), "B");
}

TEST_F(TreeSelectionTest, OwnersHearOfClicksInOrder)
{
    // Makes one kind of listener for four callbacks, so that their order shows in a single list.
    // The row may be null, and then its name is left out.
    auto const listen = [this](std::string const& what) {
        return Callback([this, what](TreeRowP row, auto const&, auto, ULong32 column) {
            heard.push_back(what + (row ? names[row.get()] + std::to_string(column) : ""));
        });
    };
    tree->SetRowSingleClickDownCallback(listen("down "));
    tree->SetRowSingleClickDownCallback2(listen("then "));
    tree->SetRowSingleClickUpCallback(listen("up "));
    tree->SetRowDoubleClickedCallback(listen("double "));
    tree->SetSupportUserSelectableCells(true);
    tree->SetCellSelectionChangedCallback(Callback([this](Long32 before, PointT<float>* click) {
        heard.push_back("cell " + std::to_string(before) + " > "
            + std::to_string(tree->GetSelectedCellOfSelectedRow()) + (click ? " by click" : ""));
    }));
    // The selection changes between the two "down" callbacks, and the cell after the release. The
    // second click of the pair brings only "double", without another down or up.
    desk.Click(OnScreen(*tree->GetContentView(), GetPlaceOf('B')), 2);
    EXPECT_THAT(PopHeard(),
        ElementsAre("down B1", " > B", "then B1", "up B1", "cell -1 > 1 by click", "double B1"));

    // Rows that may be dragged must not change the order: the selection still changes at the press
    // and does not wait for the release.
    tree->SetSelectedRowsBeingDraggedCallback(Callback([](auto const&) { return true; }));
    desk.Advance(1000);
    ClickRow('C');
    EXPECT_THAT(
        PopHeard(), ElementsAre("down C1", "B > .C", "then C1", "up C1", "cell -1 > 1 by click"));
}

TEST_F(TreeSelectionTest, ARightClickAsksForAMenu)
{
    // The point is given in the tree's own coordinates, one pixel further down than in the
    // content, so 25 becomes 26.
    tree->SetRowContextMenuCallback(Callback(
        [this](TreeRowP row, PointT<float> const& point, ui::UI_Node& node, ULong32 column) {
            EXPECT_EQ(&node, tree.get());
            heard.push_back((row ? names[row.get()] + std::to_string(column) : "none") + " at "
                + std::to_string(int(point.x)) + "," + std::to_string(int(point.y)));
            return true;
        }));
    auto const rightClick = [this](PointT<float> const& point) {
        desk.Click(OnScreen(*tree->GetContentView(), point), 1, VK_RBUTTON);
    };
    rightClick({60, 25});
    rightClick({60, 140}); // a row that cannot be selected
    // With the smaller height the view is scrolled by three rows, 57 pixels, and the same point of
    // H is told as 84 in place of 141.
    tree->UI_SetLocalRectF({10, 10, 200, 96});
    tree->ScrollToBottom();
    rightClick({60, 140});
    tree->UI_SetLocalRectF({10, 10, 200, 191});
    rightClick({60, 170});
    EXPECT_THAT(
        PopHeard(), ElementsAre("B1 at 60,26", "H1 at 60,141", "H1 at 60,84", "none at 60,171"));

    // The menu key has no mouse position. Without a selection it gives no row and the point 0,0;
    // with one it gives the middle of the row's first cell.
    desk.Press(VK_APPS);
    EXPECT_THAT(PopHeard(), ElementsAre("none at 0,0"));
    ClickRow('B');
    PopHeard();
    desk.Press(VK_APPS);
    tree->UI_SetLocalRectF({10, 10, 200, 96});
    // B has left the view, and the key brings it back as the first row before the point is worked
    // out: its middle at 9.5 plus the one pixel gives 10.
    tree->ScrollToBottom(); // it is shown again
    desk.Press(VK_F10, {VK_SHIFT});
    EXPECT_THAT(PopHeard(), ElementsAre("B0 at 21,29", "B0 at 21,10"));
}

TEST_F(TreeSelectionTest, HostsMayShowTheirOwnCursors)
{
    char const* const hints[] = {"hover", "row drag", "marquee"};
    tree->SetCursorOverride(Callback([&](auto const&, auto, UI_MultiColumnTree::CursorHint hint) {
        // Replaces the list, because the tree may ask several times during one move and the last
        // hint is the one that counts.
        heard.assign({hints[hint]});
        return true;
    }));
    tree->SetSelectedRowsBeingDraggedCallback(Callback([](auto const&) { return true; }));
    // 25 lies in row B and 170 below all rows, so the same small move drags a row in one case and
    // starts a marquee in the other.
    for (auto const& [y, hint] : {std::pair(25.f, "row drag"), std::pair(170.f, "marquee")}) {
        MoveTo(*tree->GetContentView(), {60, y});
        EXPECT_THAT(PopHeard(), ElementsAre("hover"));
        desk.Hold(VK_LBUTTON);
        MoveTo(*tree->GetContentView(), {61, y});
        EXPECT_THAT(PopHeard(), ElementsAre(hint));
        desk.Release(VK_LBUTTON);
    }
}

TEST_F(TreeSelectionTest, TreesShareFunctions)
{
    auto const other = Show(new UI_MultiColumnTree, {250, 10, 50, 50});
    other->Init(Flags<ULong32>());
    auto const hear = Callback([this](TreeRowList const&) { heard.emplace_back("heard"); });
    tree->SetRowsSelectionChangedCallback(hear);
    other->SetRowsSelectionChangedCallback(hear);
    // Both trees were given the same callback object. Resetting it in one of them must not take it
    // from the other.
    tree->ResetAllCallbacks();
    ClickRow('B');
    EXPECT_THAT(PopHeard(), IsEmpty());
    other->SelectRow(other->CreateAndAppendRow(nullptr, false, false), true, false, true);
    EXPECT_THAT(PopHeard(), ElementsAre("heard"));
}

TEST_F(TreeSelectionTest, KeysMoveTheSelection)
{
    // A start of 0 means that nothing is clicked first. The names are given in the order of
    // selection, so "CBA" shows that Shift+Home after Shift+End starts at C again and lets D to G
    // go.
    struct {
        char const* name;
        char start;
        std::vector<std::pair<int, std::vector<int>>> keys;
        char const* selected;
    } const cases[] = {
        {"down without a selection", 0, {{VK_DOWN, {}}}, "A"},
        {"down", 'B', {{VK_DOWN, {}}}, "C"},
        {"down at the end", 'G', {{VK_DOWN, {}}}, "G"},
        {"up", 'G', {{VK_UP, {}}}, "F"},
        {"right from a row without others", 'D', {{VK_RIGHT, {}}}, "E"},
        {"left from a row without others", 'F', {{VK_LEFT, {}}}, "E"},
        {"home", 'E', {{VK_HOME, {}}}, "A"},
        {"end", 'E', {{VK_END, {}}}, "G"},
        {"page down", 'B', {{VK_NEXT, {}}}, "G"},
        {"page up", 'F', {{VK_PRIOR, {}}}, "A"},
        {"a letter", 'B', {{'E', {}}}, "E"},
        {"a letter further up", 'E', {{'B', {}}}, "B"},
        {"the letter of a row that cannot be selected", 'E', {{'H', {}}}, "E"},
        {"extend", 'C', {{VK_DOWN, {VK_SHIFT}}, {VK_DOWN, {VK_SHIFT}}}, "CDE"},
        {"extend and shrink", 'C',
            {{VK_DOWN, {VK_SHIFT}}, {VK_DOWN, {VK_SHIFT}}, {VK_UP, {VK_SHIFT}}}, "CD"},
        {"extend to the end, twice", 'E', {{VK_END, {VK_SHIFT}}, {VK_END, {VK_SHIFT}}}, "EFG"},
        {"extend to the other end", 'C', {{VK_END, {VK_SHIFT}}, {VK_HOME, {VK_SHIFT}}}, "CBA"},
        {"extend by a page and back", 'D', {{VK_NEXT, {VK_SHIFT}}, {VK_PRIOR, {VK_SHIFT}}}, "DCBA"},
        {"all", 'C', {{'A', {VK_CONTROL}}}, "ABCDEFG"},
        {"none", 'C', {{'A', {VK_CONTROL, VK_SHIFT}}}, ""},
        {"the only row with the letter", 'C', {{'C', {}}}, "C"},
    };
    tree->UI_GainKeyboardFocus(ui::kFocusRestored);
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        // Clears what the case before has left, so that a case without a start really has no
        // selection.
        tree->DeselectAllRows(false);
        if (c.start)
            ClickRow(c.start);
        for (auto const& [key, held] : c.keys) {
            std::for_each(held.begin(), held.end(), [this](int other) { desk.Hold(other); });
            desk.Press(key);
            std::for_each(held.begin(), held.end(), [this](int other) { desk.Release(other); });
        }
        EXPECT_EQ(GetNames(), c.selected);
    }

    ClickRow('F');
    ClickRow('D', VK_SHIFT);
    // Shift+Up goes on from D, the end that the click has moved, and not from F, so C is added.
    // The selection order is FEDC, while sorting by index gives C to F.
    desk.Press(VK_UP, {VK_SHIFT}); // from the end that the click has moved
    EXPECT_EQ(GetNames(), "FEDC");
    TreeRowList sorted;
    tree->GetSelectedRowsSortByRowIndex(sorted);
    EXPECT_EQ(AsText(sorted), ".C ..D ..E .F");

    // Shift+Home selects upwards from D, and the click then moves the end down to E. Two steps up
    // take E and D out again, although D was where it all began, and A to C are left.
    ClickRow('D');
    desk.Press(VK_HOME, {VK_SHIFT});
    ClickRow('E', VK_SHIFT);
    for (int i = 0; i < 2; ++i)
        desk.Press(VK_UP, {VK_SHIFT}); // back over rows that were selected upwards
    tree->GetSelectedRowsSortByRowIndex(sorted);
    EXPECT_EQ(AsText(sorted), "A B .C");

    // With single selection Shift has no effect on End, and Ctrl+A does nothing.
    tree->SetSupportMultipleSelections(false);
    ClickRow('D');
    desk.Press(VK_END, {VK_SHIFT});
    EXPECT_EQ(GetNames(), "G");
    desk.Press('A', {VK_CONTROL});
    EXPECT_EQ(GetNames(), "G");
}

TEST_F(TreeSelectionTest, KeysOpenAndClose)
{
    ClickRow('D');
    // D stays selected but is hidden. The keys therefore start from B, which hides it, and Down
    // leads to G as the next opened row.
    tree->CloseRow(Get('B'));
    desk.Press(VK_DOWN); // from the row that hides it
    EXPECT_EQ(GetNames(), "G");
    desk.Press(VK_UP);
    // Right opens a closed row without moving on. On a row that is open, as in the next press, it
    // moves to the first child, and Left then closes C.
    desk.Press(VK_RIGHT);
    EXPECT_EQ(GetOpened(), "A B .C ..D ..E .F G H");
    EXPECT_EQ(GetNames(), "B");
    desk.Press(VK_RIGHT);
    desk.Press(VK_LEFT);
    EXPECT_EQ(GetOpened(), "A B .C .F G H");
    EXPECT_EQ(GetNames(), "C");
}

TEST_F(TreeSelectionTest, KeysMoveTheChosenCell)
{
    tree->SetSupportUserSelectableCells(true);
    // Tab goes through the cells of a row and on to the next row, Return keeps the column. H is
    // passed over, so Tab from the last cell of G starts again at A, and Shift+Return from A leads
    // back to G.
    struct {
        int key;
        std::initializer_list<int> held;
        char const* row;
        Long32 cell;
    } const steps[] = {
        {VK_TAB, {}, "G", 0},
        {VK_TAB, {VK_SHIFT}, "F", 2},
        {VK_RETURN, {}, "G", 2},
        {VK_TAB, {}, "A", 0},
        {VK_RETURN, {VK_SHIFT}, "G", 0},
    };
    ClickRow('G');
    // The click has chosen a cell. Without this the first Tab would lead on from there and not to
    // cell 0.
    tree->ClearCellSelection();
    for (auto const& step : steps) {
        desk.Press(step.key, step.held);
        EXPECT_EQ(GetNames(), step.row);
        EXPECT_EQ(tree->GetSelectedCellOfSelectedRow(), step.cell);
    }

    tree->DeselectRow(Get('G'), /*all=*/false, /*silent=*/false);
    EXPECT_EQ(tree->GetSelectedCellOfSelectedRow(), -1); // it went with its row

    auto const other = Show(new UI_MultiColumnTree, {250, 10, 50, 50});
    other->SetWantsKeyboardFocus(true);
    // Control is let go before Tab. What was held when Tab went down has to decide, so the focus
    // still moves to the other tree.
    desk.Hold(VK_CONTROL);
    desk.Hold(VK_TAB);
    desk.Release(VK_CONTROL); // a quick hand
    desk.Release(VK_TAB);
    EXPECT_TRUE(other->UI_HasKeyboardFocus(true));
}

TEST_F(TreeSelectionTest, AMarqueeSelectsWhatItTouches)
{
    auto const inView = [&](PointT<float> const& point) {
        return OnScreen(*tree->GetContentView(), point);
    };
    // Starts in empty space and moves up to 100. The marquee then covers 100 to 180 and touches F,
    // G and H, of which H cannot be selected.
    desk.MoveTo(inView({150, 180}));
    desk.Hold(VK_LBUTTON);
    desk.MoveTo(inView({60, 100}));
    EXPECT_EQ(GetNames(), "FG");
    // At 70 it reaches D, and back at 118 only G is left. Rows that it no longer touches have to
    // be let go while the button is still down.
    desk.MoveTo(inView({60, 70}));
    desk.MoveTo(inView({60, 118}));
    EXPECT_EQ(GetNames(), "G");
    // The marquee has no width here but still touches G, so no fourth message may come.
    desk.MoveTo(inView({150, 118})); // straight above the press
    desk.Release(VK_LBUTTON);
    EXPECT_THAT(PopHeard(), ElementsAre(" > .F G", ".F G > ..D ..E .F G", "..D ..E .F G > G"));
    ClickRow('B');
    EXPECT_EQ(GetNames(), "B");

    desk.MoveTo(inView({150, 180}));
    desk.Hold(VK_LBUTTON);
    desk.MoveTo(inView({60, 100}));
    // Escape in the middle of the marquee gives back the selection from before the press.
    desk.Press(VK_ESCAPE);
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(GetNames(), "B");
    desk.Advance(1000); // or the next press is a double click

    tree->SetSupportDeselectAllOnEmptyTreeClick(false);
    desk.MoveTo(inView({150, 180}));
    desk.Hold(VK_LBUTTON);
    desk.MoveTo(inView({60, 100}));
    desk.Release(VK_LBUTTON);
    desk.Press(VK_END, {VK_SHIFT});
    EXPECT_EQ(GetNames(), "G"); // Shift has forgotten the click before
}

namespace {

// Ten closed rows in view and many below, in three narrow columns with empty space beside them
class LongTreeTest : public TreeTest {
protected:
    LongTreeTest()
    {
        tree->SetWantsKeyboardFocus(true);
        tree->SetSupportMultipleSelections(true);
        // The columns take up 120 pixels, so a point at 160 lies beside the rows while still
        // inside the tree.
        for (ULong32 column = 0; column < 3; ++column)
            tree->SetColumnWidth(column, 40);
        // The rows start closed, and row 1 alone gets a child, which gives it something to open
        // and a triangle to click.
        for (int i = 0; i < 60; ++i)
            rows.push_back(Append(std::to_string(i), nullptr, /*isOpen=*/false));
        child = Append("child", rows[1]);
        tree->LayoutAfterInsertRow(nullptr, true);
        tree->UI_GainKeyboardFocus(ui::kFocusRestored);
        Paint();
    }

    // Stands for a choice by the owner: it replaces the old selection and sends no message.
    void Select(TreeRowList const& selected) { tree->SelectRows(selected, true, true, true); }
    // The middle of a row on the screen. The number counts opened rows from the top of the
    // content, so it differs from a row's name once others have come or gone.
    POINT At(float x, int row) const
    {
        return OnScreen(*tree->GetContentView(), {x, 19 * static_cast<float>(row) + 9});
    }

    TreeRows rows;
    TreeRowP child;
};

} // namespace

TEST_F(LongTreeTest, AMarqueeLetsGoOfTheRowsThatItHasLeft)
{
    desk.MoveTo(OnScreen(*tree, {160, 50})); // beside row 2
    desk.Hold(VK_LBUTTON);
    for (int times = 0; times < 2; ++times) {
        // The point changes by a pixel each time, so that each step counts as a move and scrolls
        // further. The view ends at 191, and 210 lies below it.
        for (int i = 0; i < 20; ++i)
            desk.MoveTo(OnScreen(*tree, {100, float(210 + i % 2)})); // the view scrolls down
        EXPECT_TRUE(tree->IsRowSelected(rows[20]));
        for (int i = 0; i < 20; ++i)
            desk.MoveTo(OnScreen(*tree, {100, float(-20 + i % 2)})); // and back
        // Back at the height of the press the marquee is inside row 2 again. All rows that it has
        // passed, down and up, have to be free, also in the second round of the same press.
        desk.MoveTo(OnScreen(*tree, {100, 51}));
        EXPECT_EQ(GetSelected(), "2");
    }
    desk.Release(VK_LBUTTON);
}

TEST_F(LongTreeTest, AMarqueeScrollsWhileTheMouseRestsBeyondTheEdgeAndNoFurther)
{
    desk.MoveTo(OnScreen(*tree, {160, 50})); // beside row 2
    desk.Hold(VK_LBUTTON);
    desk.MoveTo(OnScreen(*tree, {100, 210}));
    // The mouse does not move here, so the scrolling has to go on with time alone.
    desk.Advance(2000);
    ASSERT_TRUE(tree->IsRowSelected(rows[20]));
    Long32 const first = tree->GetFirstVisibleOpenedRowIndex();
    // Both points are inside the tree again. The scrolling has to end at once and must not go on
    // during the second that follows.
    for (float const y : {170.f, 150.f}) // people look for the last row that they want
        desk.MoveTo(OnScreen(*tree, {100, y}));
    desk.Advance(1000);
    EXPECT_EQ(tree->GetFirstVisibleOpenedRowIndex(), first);
    EXPECT_TRUE(tree->IsRowSelected(rows[20]));
    desk.Release(VK_LBUTTON);
}

TEST_F(LongTreeTest, PeoplePanTheRows)
{
    // Dragging with the middle button from row 8 to row 3 moves the content up by five rows, so
    // row 5 comes first. Panning selects nothing.
    desk.MoveTo(At(10, 8));
    desk.Hold(VK_MBUTTON);
    desk.MoveTo(At(10, 3));
    desk.Release(VK_MBUTTON);
    EXPECT_EQ(tree->GetFirstVisibleOpenedRowIndex(), 5);
    EXPECT_EQ(GetSelected(), "");
}

TEST_F(LongTreeTest, OnlyAWholeClickChangesTheSelection)
{
    // Closes its window at the second press of a double click, so the release that belongs to it
    // arrives at the tree below.
    class ClosingView : public ui::UI_SubView {
    public:
        bool UI_DoMouseEvent(UI_Node*, ui::MouseEvent const& event) override
        {
            if (event.IsLeftButtonDoubleClick())
                UI_GetRootNode()->UI_Show(false);
            return true;
        }
    };
    tree->SetSupportUserSelectableCells(true);
    Select({rows[0], rows[1], rows[2]});
    ui::TestWindow dialog({0, 0, 150, 150}); // above the tree
    Add<ClosingView>(dialog, {0, 0, 150, 150});
    dialog.UI_Show(true);
    // A click on one of several selected rows would leave that one alone. A release without a
    // press in the tree is no click, so all three have to stay.
    desk.Click(At(60, 1), 2); // whose last release lands in the tree
    EXPECT_EQ(GetSelected(), "0 1 2");

    // A press that ends in another row is no click either, for rows as well as for cells: after a
    // click into column 1, a drag that ends in column 2 leaves column 1 chosen.
    desk.Drag(At(60, 1), At(100, 2));
    EXPECT_EQ(GetSelected(), "0 1 2");
    desk.Click(At(60, 0));
    desk.Drag(At(60, 0), At(100, 5));
    EXPECT_EQ(tree->GetSelectedCellOfSelectedRow(), 1);
}

// As while a dialog is open
TEST_F(LongTreeTest, NothingIsDraggedWhenTheOwnerWaitsUntilTheButtonIsLetGo)
{
    tree->SetSelectedRowsBeingDraggedCallback(Callback([](auto const&) { return true; }));
    // Lets the button go while the press is still being handled, just as a dialog would take the
    // release away. If the tree began to capture the mouse after that, nothing would end it.
    tree->SetRowsSelectionChangedCallback(
        Callback([this](TreeRowList const&) { desk.Release(VK_LBUTTON); }));
    for (POINT const at : {At(60, 1), At(160, 1)}) { // a row, and the space beside it
        desk.Advance(1000);
        desk.MoveTo(at);
        desk.Hold(VK_LBUTTON);
        EXPECT_FALSE(manager.HasInputCapture());
    }
}

TEST_F(LongTreeTest, TheIndentBelongsToItsRow)
{
    Select({rows[1], rows[3]});
    desk.Hold(VK_CONTROL);
    // Control has to take row 1 out of the selection here too. The space around the triangle
    // counts as the row.
    desk.Click(OnScreen(*tree->GetContentView(), {10, 19 + 1})); // a pixel above the triangle
    desk.Release(VK_CONTROL);
    EXPECT_EQ(GetSelected(), "3");
}

TEST_F(LongTreeTest, AShiftClickGoesOnFromTheRowThatHidesTheLastOne)
{
    // The child has to be selected while it is shown and hidden afterwards. Shift then starts at
    // row 1, in which it lies, and the hidden child stays selected.
    tree->OpenRow(rows[1]);
    Select({child});
    tree->CloseRow(rows[1]);
    Paint();
    desk.Hold(VK_SHIFT);
    desk.Click(At(60, 3));
    desk.Release(VK_SHIFT);
    EXPECT_EQ(GetSelected(), ".child 1 2 3");
}

TEST_F(LongTreeTest, KeysGoOnWhereRowsHaveGone)
{
    // The cases build on each other, as the removed rows do not come back. After 5 and then 6 to 8
    // have gone, Up leads to 4. Where nothing lies further on, the keys stop at the nearest row:
    // 58 at the end, 1 at the top.
    struct {
        TreeRowList removed;
        int key;
        char const* selected;
    } const cases[] = {
        {{rows[5]}, VK_DOWN, "6"},
        {{rows[6], rows[8], rows[7]}, VK_UP, "4"},
        {{rows[59]}, VK_DOWN, "58"},
        {{rows[0]}, VK_UP, "1"},
    };
    for (auto const& c : cases) {
        Select(c.removed);
        for (auto const& row : c.removed)
            tree->RemoveRow(row, /*topLevelOnly=*/false, /*noLayout=*/false);
        desk.Press(c.key);
        EXPECT_EQ(GetSelected(), c.selected);
    }

    // Or people who remove one after the other would remove what they don't see.
    tree->SetSupportNoneSelected(false);
    Select({rows[20]});
    // The row behind the removed one takes over, so removing the selected row again and again
    // works its way down from 20.
    for (char const* const next : {"21", "22"}) {
        tree->RemoveRow(tree->GetLastSelectedRow(), false, false);
        EXPECT_EQ(GetSelected(), next);
    }
}

TEST_F(LongTreeTest, KeysShowWherePeopleAre)
{
    for (int const key : {VK_UP, VK_LEFT, VK_PRIOR}) {
        tree->SelectRow(rows.front(), /*exclusive=*/true, /*silent=*/false, true);
        tree->ScrollToBottom();
        // The selection cannot change, as row 0 is the first. The key still has to bring it back
        // into view from the bottom.
        desk.Press(key); // which leads no further
        EXPECT_TRUE(tree->IsRowVisible(rows.front())) << key;
    }
}

TEST_F(LongTreeTest, ShiftGoesOnFromWhatTheOwnerHasSelected)
{
    for (int const key : {VK_END, VK_NEXT}) {
        // Home makes row 0 the last one chosen by keys. Shift must start from 57, the owner's
        // choice, and not from there.
        desk.Press(VK_HOME);
        Select({rows[57]}); // as after a search
        desk.Press(key, {VK_SHIFT});
        EXPECT_EQ(GetSelected(), "57 58 59");
    }

    // As from a row that people have chosen: always from that one on
    auto const select = [&](bool byPeople, std::vector<int> const& keys) {
        Select({rows[40]});
        // Page keys depend on what is in view, so both ways have to start from the same scroll
        // position or their results could not be compared.
        tree->ScrollToTop();
        tree->ScrollRowIntoView(rows[40], /*alignTop=*/false, 0);
        if (byPeople) {
            // Up and Down end at row 40 again, but now people have chosen it and not the owner.
            desk.Press(VK_UP);
            desk.Press(VK_DOWN);
        }
        for (int const key : keys)
            desk.Press(key, {VK_SHIFT});
        return GetSelected();
    };
    for (std::vector<int> const& keys : std::vector<std::vector<int>>{{VK_PRIOR, VK_PRIOR},
             {VK_PRIOR, VK_PRIOR, VK_DOWN}, {VK_HOME, VK_END}, {VK_DOWN, VK_DOWN, VK_PRIOR}}) {
        std::string const selected = select(/*byPeople=*/false, keys);
        EXPECT_EQ(selected, select(/*byPeople=*/true, keys));
    }
}

TEST_F(LongTreeTest, PagesLeaveNoRowOut)
{
    auto const getView = [this] { return tree->GetScrollView()->GetViewedContentRectF(); };
    for (int const key : {VK_NEXT, VK_PRIOR}) {
        for (int i = 0; i < 5; ++i) {
            RectT<float> const before = getView();
            desk.Press(key);
            // A page may move the view by its own height at most, with one pixel to spare; more
            // would leave out rows that nobody has seen.
            EXPECT_LE(std::abs(getView().Top() - before.Top()), before.Height() + 1);
        }
    }
    EXPECT_EQ(GetSelected(), "0");
    // A row is now higher than the view. A page still has to move on by one row, 0 to 1 to 2, and
    // must not stay where it is.
    tree->SetRowHeight(300); // more than the view has
    desk.Press(VK_NEXT);
    desk.Press(VK_NEXT);
    EXPECT_EQ(GetSelected(), "2");
    desk.Press(VK_PRIOR);
    EXPECT_EQ(GetSelected(), "1");
}

TEST_F(LongTreeTest, PagesGoOnPastHeadings)
{
    // Each tenth row is a heading, and the view holds ten rows, so a page keeps landing on or near
    // one. 1 to 8 leave rows 0 and 59 free, and these are the ends that the keys have to reach.
    for (ULong32 heading = 1; heading < 9; ++heading) {
        SCOPED_TRACE(heading);
        for (ULong32 i = 0; i < 60; ++i)
            tree->GetRow(i)->SetUserSelectable(i % 10 != heading);
        desk.Press(VK_HOME);
        for (auto const& [key, end] : {std::pair(VK_NEXT, "59"), std::pair(VK_PRIOR, "0")}) {
            for (int i = 0; i < 10; ++i)
                desk.Press(key);
            EXPECT_EQ(GetSelected(), end);
        }
    }
}

TEST_F(LongTreeTest, KeysDoNoMoreThanPeopleMay)
{
    tree->SetCellSortDataFunction(Callback([](TreeRowP, ULong32) { return L"a"; }));
    tree->SetDisclosureTriangleDisabled(rows[1], true);
    Select({rows[1]});
    // Right cannot open row 1, whose triangle is disabled, so it acts as on a row without children
    // and moves on to 2.
    desk.Press(VK_RIGHT);
    EXPECT_FALSE(rows[1]->IsOpen());
    EXPECT_EQ(GetSelected(), "2");
    // Now people may not select rows at all. Neither an arrow nor a letter, which would match any
    // row, may change what is selected.
    tree->SetSupportUserSelectableRows(false);
    desk.Press(VK_DOWN);
    desk.Press('A');
    EXPECT_EQ(GetSelected(), "2");
}

TEST_F(LongTreeTest, TheChosenCellStaysInItsColumn)
{
    Select({rows[0]});
    // The column goes in front of column "to", with -1 for the end. Moving 0 in front of 2 puts it
    // at 1, and moving 2 in front of 0 pushes a chosen cell 1 to 2.
    struct {
        Long32 cell;
        ULong32 from;
        Long32 to;
        Long32 now;
    } const moves[] = {{1, 1, 0, 0}, {1, 0, -1, 0}, {1, 2, 0, 2}, {0, 0, 2, 1}, {2, 0, 1, 2}};
    for (auto const& move : moves) {
        tree->SelectCell(static_cast<ULong32>(move.cell), true, nullptr);
        tree->MoveColumn(move.from, move.to, true);
        EXPECT_EQ(tree->GetSelectedCellOfSelectedRow(), move.now);
    }
    // Cell 2 becomes 1 when a column before it goes. When its own column goes, no cell is chosen.
    tree->RemoveColumn(0);
    EXPECT_EQ(tree->GetSelectedCellOfSelectedRow(), 1);
    tree->RemoveColumn(1);
    EXPECT_EQ(tree->GetSelectedCellOfSelectedRow(), -1);
}

TEST_F(LongTreeTest, KeysGoOnFromAnEditorInACell)
{
    // Row 4 and cell 1 are the start. Return keeps the column and changes the row, Tab keeps the
    // row here, and Ctrl+Tab leaves the choice alone and moves the focus out of the tree.
    struct {
        int key;
        std::initializer_list<int> held;
        Long32 row, cell;
    } const cases[] = {
        {VK_RETURN, {}, 5, 1}, {VK_RETURN, {VK_SHIFT}, 3, 1}, {VK_TAB, {}, 4, 2},
        {VK_TAB, {VK_SHIFT}, 4, 0}, {VK_TAB, {VK_CONTROL}, 4, 1}, // leaves the tree
    };
    auto const other = Show(new UI_MultiColumnTree, {250, 10, 50, 50});
    other->SetWantsKeyboardFocus(true);
    tree->SetSupportUserSelectableCells(true);
    for (auto const& c : cases) {
        Select({rows[4]});
        tree->SelectCell(1, /*silent=*/true, nullptr);
        auto const edit = Add<UI_TextEdit>(*rows[4]->GetCellView(1), {0, 0, 40, 18});
        edit->NotifyWhenChanged(OnMessage("changed"));
        edit->UI_GainKeyboardFocus(ui::kFocusRestored);
        desk.Type(L"a");
        // Drops what the typing itself may have reported, so the one "changed" below has to come
        // from the key that ends the edit.
        heard.clear();
        desk.Press(c.key, c.held);
        EXPECT_THAT(PopHeard(), ElementsAre("changed"));
        EXPECT_EQ(tree->GetOpenedRowIndex(tree->GetLastSelectedRow()), c.row);
        EXPECT_EQ(tree->GetSelectedCellOfSelectedRow(), c.cell);
        edit->UI_GetParentContainer()->ChildRemove(edit);
    }
    EXPECT_TRUE(other->UI_HasKeyboardFocus(true));
}

// Whose owner selects the row again, in one way or another
TEST_F(LongTreeTest, TheChosenCellIsThereAgain)
{
    tree->SetSupportUserSelectableCells(true);
    tree->SetAccessibleCellDataFunction(Callback([this](TreeRowP const& row, ULong32) {
        return zylcore::utility::UTF8to16(names.at(row.get()));
    }));
    // Goes through the four ways in which an owner may select the row again, with or without a
    // message and with or without clearing the cell. Tab and Return have to go on from the chosen
    // cell in all of them.
    for (bool const silent : {false, true}) {
        for (bool const clears : {false, true}) {
            SCOPED_TRACE(testing::Message() << silent << clears);
            desk.Click(At(60, 2)); // the second cell
            desk.Advance(1000);
            for (auto const& [key, row, cell] : {std::tuple(VK_TAB, 2, 2), {VK_RETURN, 3, 2}}) {
                int const chosen = tree->GetOpenedRowIndex(tree->GetLastSelectedRow());
                // The rows are made anew, so the tree cannot know the chosen one by its pointer.
                // It has to remember the cell itself, which after the click is row 2, cell 1; Tab
                // leads to cell 2, then Return to row 3.
                tree->RemoveAllRows(/*silent=*/true);
                for (int i = 0; i < 60; ++i)
                    Append(i == chosen ? "just named" : "new");
                tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
                tree->SelectRow(tree->GetRow(ULong32(chosen)), /*exclusive=*/true, silent, clears);
                Paint();
                desk.Press(key);
                EXPECT_EQ(tree->GetOpenedRowIndex(tree->GetLastSelectedRow()), row);
                EXPECT_EQ(tree->GetSelectedCellOfSelectedRow(), cell);
            }
        }
    }
}

// While people press one of several, another one comes above. Then they select some with Shift, and
// the owner selects these again in another order.
TEST_F(LongTreeTest, ClicksMeanTheSameRowsThoughOthersCome)
{
    for (bool const isDraggable : {false, true}) {
        if (isDraggable)
            tree->SetSelectedRowsBeingDraggedCallback(Callback([](auto&&...) { return true; }));
        Select({rows[2], rows[3], rows[4]});
        desk.MoveTo(At(60, tree->GetOpenedRowIndex(rows[3])));
        desk.Hold(VK_LBUTTON);
        TreeRowP const added(new UI_MultiColumnTreeRow(/*isOpen=*/false, tree.get()));
        names[added.get()] = "new";
        // Comes in above the pressed row, so the mouse now lies over its neighbour. The release
        // still has to mean row 3, with and without dragging.
        tree->InsertRow(added, nullptr, rows[1], /*noLayout=*/true, /*noSort=*/true);
        tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
        desk.Release(VK_LBUTTON);
        EXPECT_EQ(GetSelected(), "3");
        desk.Advance(1000);
    }
    auto const shiftClick = [this](TreeRowP const& row) {
        desk.Hold(VK_SHIFT);
        desk.Click(At(60, tree->GetOpenedRowIndex(row)));
        desk.Release(VK_SHIFT);
        desk.Advance(1000);
    };
    shiftClick(rows[6]);
    // The same four rows, but 4 is now the last one. Shift still has to start at row 3, where
    // people began, so a click on 4 leaves 3 and 4.
    Select({rows[5], rows[3], rows[6], rows[4]});
    shiftClick(rows[4]);
    TreeRowList selected;
    tree->GetSelectedRowsSortByRowIndex(selected);
    EXPECT_EQ(AsText(selected), "3 4");
}

// Down a column: 7, Enter, 8
TEST_F(LongTreeTest, ControlsThatOpenAFieldInACellKeepNoKeysForTheNextOne)
{
    tree->SetSupportUserSelectableCells(true);
    boost::intrusive_ptr<UI_HotTextNumber> const number(new UI_HotTextNumber);
    boost::intrusive_ptr<UI_Popup> const popup(new UI_Popup(kPopupType_AllowCustom));
    struct {
        boost::intrusive_ptr<UI_InteractiveControlView> control;
        std::function<UTF16String()> get;
    } const cases[] = {
        {number, [&] { return number->GetText(); }},
        {popup, [&] { return popup->GetValueString(); }},
    };
    for (auto const& c : cases) {
        for (int const key : {VK_RETURN, VK_TAB}) {
            Select({rows[4]});
            tree->SelectCell(1, /*silent=*/true, nullptr);
            c.control->UI_SetLocalRectF({0, 0, 40, 18});
            c.control->UI_Show(true);
            c.control->SetWantsKeyboardFocus(true);
            rows[4]->GetCellView(1)->ChildPushBack(c.control);
            // The control itself has the focus and opens its field with the first key. The field
            // then has to pass Return or Tab on to the tree and give the focus back to it.
            c.control->UI_GainKeyboardFocus(ui::kFocusAdvance);
            desk.Type(L"7");
            desk.Press(key);
            // Typed after the key has left the cell. If the control still took keys, its text
            // would not be "7" any more.
            desk.Type(L"8");
            EXPECT_EQ(c.get(), L"7");
            EXPECT_TRUE(tree->UI_HasKeyboardFocus(true));
            c.control->UI_GetParentContainer()->ChildRemove(c.control);
        }
    }
}

// As in a table of tracks that gives the keys to the popup or slider in a chosen cell
TEST_F(LongTreeTest, KeysChangeNothingInTheCellThatTheyHaveLeft)
{
    tree->SetSupportUserSelectableCells(true);
    // Gives the focus to the control in the newly chosen cell, if there is one. The cell that Tab
    // leads to has none, and there the tree has to take the keys back.
    tree->SetCellSelectionChangedCallback(Callback([this](Long32, PointT<float>*) {
        auto const cell = tree->GetLastSelectedRow()->GetCellView(
            static_cast<ULong32>(tree->GetSelectedCellOfSelectedRow()));
        if (cell->ChildSize() > 0)
            cell->ChildGet(0)->UI_GainKeyboardFocus(ui::kFocusRestored);
    }));
    std::vector<boost::intrusive_ptr<UI_Popup>> popups;
    for (std::size_t const row : {4, 5}) {
        popups.push_back(Add<UI_Popup>(*rows[row]->GetCellView(1), {0, 0, 40, 18}));
        popups.back()->SetWantsKeyboardFocus(true);
        popups.back()->SetItems({L"Mono", L"Stereo", L"Surround"});
        popups.back()->SetValue(0);
    }
    Select({rows[4]});
    tree->SelectCell(1, /*silent=*/false, nullptr);
    // Down changes the first popup to "Stereo", Return leads to the second, and Down changes that
    // one too. Tab goes on to an empty cell, so the last Down belongs to the tree and moves to row
    // 6.
    for (int const key : {VK_DOWN, VK_RETURN, VK_DOWN, VK_TAB, VK_DOWN})
        desk.Press(key);
    EXPECT_EQ(popups[0]->GetValueString(), L"Stereo");
    EXPECT_EQ(popups[1]->GetValueString(), L"Stereo");
    EXPECT_EQ(tree->GetLastSelectedRow(), rows[6]);

    tree->SetCellSortDataFunction(Callback([this](TreeRowP const& row, ULong32) {
        return zylcore::utility::UTF8to16(names.at(row.get()));
    }));
    auto const box = Add<UI_Checkbox>(*rows[2]->GetCellView(2), {0, 0, 40, 18});
    box->SetWantsKeyboardFocus(true);
    box->UI_GainKeyboardFocus(ui::kFocusMouse);
    // The 7 leads from the box to row 7. The space after it no longer belongs to the box, although
    // that had the focus when the typing began.
    desk.Type(L"7 ");
    EXPECT_EQ(tree->GetLastSelectedRow(), rows[7]);
    EXPECT_EQ(box->GetValue(), kCheckboxOff);
}

// As with a box that mutes each track, where Space also plays the film
TEST_F(LongTreeTest, SpaceSwitchesNoBoxInARowThatPeopleHaveLeft)
{
    tree->SetRowHasCustomChild(rows[2], /*hasCustomChild=*/true, 40);
    tree->OpenRow(rows[2]);
    Paint();
    // A box in a cell and one in the row's panel have different parents but have to behave alike.
    for (auto const& part : {rows[2]->GetCellView(1), rows[2]->GetCustomChild()}) {
        auto const box = Add<UI_Checkbox>(*part, {0, 0, 40, 18});
        box->SetWantsKeyboardFocus(true);
        Select({rows[2]});
        box->UI_GainKeyboardFocus(ui::kFocusMouse);
        desk.Press(VK_SPACE);
        EXPECT_EQ(box->GetValue(), kCheckboxOn);
        // The arrow moves the selection away from the box. Space then must not switch it back, so
        // it stays on.
        desk.Press(VK_DOWN);
        desk.Press(VK_SPACE);
        EXPECT_EQ(box->GetValue(), kCheckboxOn);
        EXPECT_EQ(tree->GetLastSelectedRow(), rows[3]);
    }
}

TEST_F(LongTreeTest, SpaceClosesNoRowThatPeopleHaveLeft)
{
    tree->SetDisclosureTrianglesWantsFocus(true);
    // Hits the triangle of row 1, which opens the row and takes the focus. After Down, Space must
    // not press it again.
    desk.Click(At(9, 1));
    ASSERT_TRUE(rows[1]->IsOpen());
    desk.Press(VK_DOWN);
    desk.Press(VK_SPACE);
    EXPECT_TRUE(rows[1]->IsOpen());
}

TEST_F(LongTreeTest, TabLeavesATreeWhosePeopleHaveLeftABoxByKeys)
{
    auto const next = Show(new UI_TextEdit, {220, 10, 100, 20});
    auto const box = Add<UI_Checkbox>(*rows[2]->GetCellView(1), {0, 0, 40, 18});
    box->SetWantsKeyboardFocus(true);
    // A second box in the row that Down leads to. Tab has to pass it by as well and go to the
    // field outside, because people are working with the rows by then.
    Add<UI_Checkbox>(*rows[3]->GetCellView(1), {0, 0, 40, 18})->SetWantsKeyboardFocus(true);
    Select({rows[2]});
    box->UI_GainKeyboardFocus(ui::kFocusMouse);
    desk.Press(VK_DOWN);
    desk.Press(VK_TAB);
    EXPECT_TRUE(next->UI_HasKeyboardFocus(/*leafOnly=*/false));
}

TEST_F(LongTreeTest, EnterGoesOnFromTheRowWherePeopleAre)
{
    tree->SetSupportUserSelectableCells(true);
    auto const cell = rows[4]->GetCellView(1);
    boost::intrusive_ptr<UI_ControlView> const controls[] = {
        Add<UI_TextEdit>(*cell, {0, 0, 40, 18}), Add<UI_Checkbox>(*cell, {0, 0, 40, 18})};
    for (auto const& control : controls) {
        control->SetWantsKeyboardFocus(true);
        // Row 8 is selected while the focus is in a cell of row 4. Return has to start from the
        // focus, so it leads to row 5 and keeps column 1.
        Select({rows[8]});
        control->UI_GainKeyboardFocus(ui::kFocusAdvance);
        desk.Type(L"7");
        desk.Press(VK_RETURN);
        EXPECT_EQ(tree->GetOpenedRowIndex(tree->GetLastSelectedRow()), 5);
        EXPECT_EQ(tree->GetSelectedCellOfSelectedRow(), 1);
    }
}

// Where it leads from cell to cell beside that
TEST_F(LongTreeTest, TabGoesThroughThePanelOfARow)
{
    tree->SetSupportUserSelectableCells(true);
    tree->SetRowHasCustomChild(rows[1], /*hasCustomChild=*/true, 80);
    tree->OpenRow(rows[1]);
    Paint();
    Select({rows[1]});
    auto const panel = rows[1]->GetCustomChild();
    // The three lie below one another in the panel. Tab has to visit them in this order even
    // though a chosen cell would otherwise send it to the next cell.
    boost::intrusive_ptr<UI_ControlView> const controls[] = {
        Add<UI_TextEdit>(*panel, {0, 0, 40, 18}), Add<UI_Checkbox>(*panel, {0, 20, 40, 18}),
        Add<UI_TextEdit>(*panel, {0, 40, 40, 18})};
    controls[1]->SetWantsKeyboardFocus(true);
    controls[0]->UI_GainKeyboardFocus(ui::kFocusAdvance);
    for (auto const& control : controls) {
        EXPECT_TRUE(control->UI_HasKeyboardFocus(/*leafOnly=*/false));
        desk.Press(VK_TAB);
    }
}

// As in a table where people click a name to change it, and whose other keys belong to the boxes
TEST_F(LongTreeTest, TabGoesThroughTheBoxesOfATreeThatTakesNoKeys)
{
    tree->SetWantsKeyboardFocus(false);
    tree->SetSupportUserSelectableCells(true);
    // Row 5 is selected far from the boxes in rows 0 to 2. Tab has to go from box to box without
    // using or changing that selection.
    Select({rows[5]});
    std::vector<boost::intrusive_ptr<UI_Checkbox>> boxes;
    for (std::size_t const row : {0, 1, 2}) {
        boxes.push_back(Add<UI_Checkbox>(*rows[row]->GetCellView(1), {0, 0, 40, 18}));
        boxes.back()->SetWantsKeyboardFocus(true);
    }
    boxes[0]->UI_GainKeyboardFocus(ui::kFocusAdvance);
    for (auto const& box : boxes) {
        EXPECT_TRUE(box->UI_HasKeyboardFocus(/*leafOnly=*/false));
        desk.Press(VK_TAB);
    }
    EXPECT_EQ(GetSelected(), "5");
}

// As while files are imported
TEST_F(LongTreeTest, ADoubleClickMeansOneRow)
{
    tree->SetRowDoubleClickedCallback(Callback(
        [this](TreeRowP row, auto const&, auto, ULong32) { heard.push_back(names[row.get()]); }));
    desk.MoveTo(At(60, 2));
    // Press and release of the first click, on row 2. The new row then pushes row 1 under the
    // mouse before the second click.
    desk.Press(VK_LBUTTON);
    TreeRowP const added = tree->CreateAndInsertRow(nullptr, nullptr, true, true, false);
    names[added.get()] = "new";
    tree->LayoutAfterInsertRow(nullptr, true);
    // Quick enough for a double click, but the two clicks hit different rows. Nothing may be
    // opened; the second click selects row 1 as a single one would.
    desk.Press(VK_LBUTTON);
    EXPECT_THAT(PopHeard(), IsEmpty());
    EXPECT_EQ(GetSelected(), "1") << "which is a click of its own";
    desk.Advance(1000);
    desk.Click(At(60, 2), 2);
    EXPECT_THAT(PopHeard(), ElementsAre("1"));
}

namespace {

// Each row has a field in its first and its last cell.
class FieldsTreeTest : public TreeTest {
protected:
    FieldsTreeTest()
    {
        tree->SetAllowChildren(false);
        tree->SetRowVisibilityChangedCallback(Callback([](TreeRowP row) {
            // Column 2 gets its field before column 0, so the order in which the fields are made
            // differs from the one in which they lie. Tab has to follow the latter.
            for (ULong32 const column : {2, 0}) {
                // The callback may also come for a row that has no cells, and then there is
                // nothing to fill.
                if (auto const cell = row->GetCellView(column))
                    Add<UI_TextEdit>(*cell, {0, 0, 30, 18});
            }
        }));
        for (ULong32 column = 0; column < 3; ++column)
            tree->SetColumnWidth(column, 40);
        for (int i = 0; i < 40; ++i)
            rows.push_back(Append(std::to_string(i)));
        tree->LayoutAfterInsertRow(nullptr, true);
        Paint();
    }

    // Gives the place of the focus as row and column, such as "3/2", or "none" when it lies in no
    // cell.
    std::string GetFocus() const
    {
        auto* const cell = ui::FindParentNodeOfType<CellView>(
            ui::UI_Node::UI_GetKeyboardFocusLeafNode(), /*allowNull=*/true);
        return cell ? names.at(cell->GetTreeRow().get()) + "/"
                + std::to_string(cell->GetTreeRow()->GetCellViewIndex(*cell))
                    : "none";
    }

    TreeRows rows;
};

} // namespace

TEST_F(FieldsTreeTest, TabGoesThroughRowsAsTheyLie)
{
    Click(*rows[3]->GetCellView(0), {5, 5});
    std::vector<std::string> way;
    // With two fields in a row, step i is in row 3 + i / 2. The last step, 29, is therefore
    // "17/2", well beyond the ten rows that fit into the view.
    for (int i = 0; i < 30; ++i) {
        way.push_back(GetFocus());
        desk.Press(VK_TAB);
    }
    EXPECT_EQ(way[0] + " " + way[1] + " " + way[2], "3/0 3/2 4/0");
    EXPECT_EQ(way.back(), "17/2");
    // The last Tab has gone one step further than the list, so the first step back lands on its
    // last entry.
    for (auto step = way.rbegin(); step != way.rend(); ++step) {
        desk.Press(VK_TAB, {VK_SHIFT});
        EXPECT_EQ(GetFocus(), *step);
    }

    tree->SetRowSortingFunction(Callback([this](auto const* x, auto const* y) {
        return std::stoi(names[x]) > std::stoi(names[y]);
    }));
    tree->SortTree();
    // Row 3 comes in at the lower edge, so the rows behind it do not have their cells yet when the
    // column moves.
    tree->ScrollRowIntoView(rows[3], /*alignTop=*/false, 0);
    // From here on noSort has to be true: the sorting function would give "new" to std::stoi,
    // which throws.
    TreeRowP const added = tree->CreateAndInsertRow(nullptr, rows[3], true, true, false);
    names[added.get()] = "new";
    // Column 0 goes to the end, and row 3 now has its fields in cells 1 and 2. Rows that are
    // filled after this get theirs in 0 and 2 again, hence "new/0" and "2/0".
    tree->MoveColumn(0, -1, /*suppressNotification=*/true);
    tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
    Paint();
    Click(*rows[3]->GetCellView(1), {5, 5});
    for (char const* const next : {"3/2", "new/0", "new/2", "2/0"}) {
        desk.Press(VK_TAB);
        EXPECT_EQ(GetFocus(), next);
    }
}

TEST_F(FieldsTreeTest, TabMovesNoRowsWhileItGoesThroughThoseInView)
{
    Click(*rows[9]->GetCellView(0)); // the last one
    // One step back and one forward, both among rows in view. The view has to stay at the very top
    // although row 9 lies at its lower edge.
    desk.Press(VK_TAB, {VK_SHIFT});
    desk.Press(VK_TAB);
    EXPECT_EQ(GetFocus(), "9/0");
    EXPECT_EQ(tree->GetScrollView()->GetViewedContentRectF().Top(), 0);
}

// Such as the settings of each job in a queue
TEST_F(TreeTest, TabGoesThroughPanelsHoweverHighTheyAre)
{
    constexpr int kFields = 3;

    std::map<TreeRowP, int> numbers;
    std::map<ui::UI_Node const*, int> places;
    tree->SetRowVisibilityChangedCallback(Callback([&](TreeRowP const& row) {
        auto const panel = row->GetCustomChild();
        // Rows without a panel end the loop at once. They are not in numbers, and at() would throw
        // for them.
        for (int i = 0; panel && i < kFields; ++i) {
            auto const field = Add<UI_TextEdit>(*panel, {0, float(i) * 30, 50, 20});
            // Fields are counted through all panels: the second field in the panel of row 4 is 4 *
            // 3 + 1 = 13.
            places[field.get()] = numbers.at(row) * kFields + i;
        }
    }));
    auto const getPlace = [&] {
        auto const* const field = ui::FindParentNodeOfType<UI_TextEdit>(
            ui::UI_Node::UI_GetKeyboardFocusLeafNode(), /*allowNull=*/true);
        return field ? places[field] : -1;
    };
    // Twenty closed rows between two panels take up 380 pixels, about twice the height of the
    // tree, so the next field is far out of view and has no controls yet.
    struct {
        float height;
        int closed; // between two panels
    } const cases[] = {{90, 0}, {300, 0}, {70, 20}}; // the second is higher than the tree
    for (auto const& c : cases) {
        SCOPED_TRACE(testing::Message() << c.height << ", " << c.closed);
        tree->RemoveAllRows(/*silent=*/true);
        numbers.clear();
        for (int i = 0; i < 8; ++i) {
            TreeRowP const row = Append(std::to_string(i));
            numbers[row] = i;
            tree->SetRowHasCustomChild(row, /*hasCustomChild=*/true, c.height);
            for (int j = 0; j < c.closed; ++j)
                Append("closed");
        }
        tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
        Paint();
        tree->ScrollToTop();
        Paint();
        Click(*tree->GetRow(0)->GetCustomChild()->ChildGet(0));
        // 23 presses lead from field 0 to the last one, 23, and the loop after it leads all the
        // way back.
        for (int place = 0; place < 8 * kFields - 1; ++place) {
            EXPECT_EQ(getPlace(), place);
            desk.Press(VK_TAB);
        }
        for (int place = 8 * kFields - 1; place > 0; --place) {
            EXPECT_EQ(getPlace(), place);
            desk.Press(VK_TAB, {VK_SHIFT});
        }
    }
}

// As in a table in groups, and in one whose rows have a field and the rest of their settings below
TEST_F(TreeTest, TabGoesOnBehindHeadingsAndHighPanels)
{
    auto const addField = [](boost::intrusive_ptr<ui::UI_SubView> const& part, std::string name) {
        // The part is null when a row has no panel, or no cells at the moment.
        if (part)
            Add<UI_TextEdit>(*part, {0, 0, 50, 18})->SetValue(zylcore::utility::UTF8to16(name));
    };
    tree->SetRowVisibilityChangedCallback(Callback([&](TreeRowP const& row) {
        std::string const name = names[row.get()];
        if (name != "group")
            addField(row->GetCellView(1), name);
        addField(row->GetCustomChild(), name + "+");
    }));
    auto const getFocus = [&] {
        auto const* const field = ui::FindParentNodeOfType<UI_TextEdit>(
            ui::UI_Node::UI_GetKeyboardFocusLeafNode(), /*allowNull=*/true);
        return field ? zylcore::utility::UTF16to8(field->GetValue()) : "none";
    };
    for (float const panel : {0.f, 30.f, 250.f}) { // the last one is higher than the tree
        SCOPED_TRACE(panel);
        std::vector<std::string> way;
        tree->RemoveAllRows(/*silent=*/true);
        for (int i = 0; i < 4; ++i) {
            TreeRowP const group = Append("group");
            for (int j = 0; j < 8; ++j) {
                // The order in which Tab has to come by: a row's field, then, for the rows 0, 3
                // and 6 of a group, the one in its panel, as in "00", "00+", "01". Headings have
                // no field and do not appear.
                way.push_back(std::to_string(i) + std::to_string(j));
                TreeRowP const row = Append(way.back(), group);
                if (panel == 0 || j % 3 != 0)
                    continue;
                tree->SetRowHasCustomChild(row, /*hasCustomChild=*/true, panel);
                way.push_back(way.back() + "+");
            }
        }
        tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
        tree->ScrollToTop();
        Paint();
        // Row 0 is the first heading, so the way starts at row 1.
        Click(*tree->GetOpenedRow(1)->GetCellView(1));
        for (std::string const& name : way) {
            EXPECT_EQ(getFocus(), name);
            desk.Press(VK_TAB);
        }
        tree->ScrollToBottom();
        // The last row is "37", which has no panel. The way back therefore starts in its cell, the
        // last entry of the list.
        Click(*tree->GetOpenedRows().back()->GetCellView(1));
        for (auto name = way.rbegin(); name != way.rend(); ++name) {
            EXPECT_EQ(getFocus(), *name);
            desk.Press(VK_TAB, {VK_SHIFT});
        }
    }
}

// No controls of ours, such as stars to rate a clip
TEST_F(TreeTest, TabGoesThroughViewsOfTheHostInAllRows)
{
    // A plain view that takes the focus from Tab, without being a control that the tree might
    // know.
    class Stars : public ui::UI_SubView {
    public:
        Stars() { UI_SetWantsKeyboardFocusFromAdvance(true); }

        bool UI_WantsKeyboardFocus() const override { return true; }
    };

    std::string way, expected;
    for (char letter = 'a'; letter <= 'z'; ++letter) {
        Append({letter});
        expected += letter;
    }
    tree->SetRowVisibilityChangedCallback(Callback([&](TreeRowP const& row) {
        if (auto const cell = row->GetCellView(1))
            Add<Stars>(*cell, {0, 0, 50, 18})->UI_SetNodeID(names[row.get()].c_str());
    }));
    tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
    Paint();
    tree->GetRow(0)->GetCellView(1)->ChildGet(0)->UI_GainKeyboardFocus(ui::kFocusMouse);
    for (std::size_t i = 0; i < expected.size(); ++i) {
        way += ui::UI_Node::UI_GetKeyboardFocusLeafNode()->UI_GetNodeID();
        desk.Press(VK_TAB);
        // Lets the row that Tab has led to get its views before the next step. The 26 rows are
        // more than the tree can show at once.
        Paint();
    }
    EXPECT_EQ(way, expected);
}

// Owners may load a picture for each, or make many controls.
TEST_F(TreeTest, NoOtherRowsAreShownWhileTabStaysInAPanel)
{
    int shown = 0;
    tree->SetRowVisibilityChangedCallback(Callback([&](TreeRowP const& row) {
        ++shown;
        for (int i = 0; row->GetCustomChild() && i < 4; ++i)
            Add<UI_TextEdit>(*row->GetCustomChild(), {0, float(i) * 20, 50, 18});
    }));
    for (int i = 0; i < 100; ++i) {
        // Row 50 is the only open one, so only its panel is shown, with closed rows around it.
        TreeRowP const row = Append("effect", nullptr, /*isOpen=*/i == 50);
        tree->SetRowHasCustomChild(row, /*hasCustomChild=*/true, 80);
    }
    tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
    tree->ScrollRowIntoView(tree->GetRow(50), /*alignTop=*/true, 0);
    Paint();
    Click(*tree->GetRow(50)->GetCustomChild()->ChildGet(1));
    // Counts from here, as filling the view and the click may show rows. Moving from the second to
    // the third field of a panel in view must not show or hide any.
    shown = 0;
    desk.Press(VK_TAB);
    Paint();
    EXPECT_TRUE(tree->GetRow(50)->GetCustomChild()->ChildGet(2)->UI_HasKeyboardFocus(false));
    EXPECT_EQ(shown, 0);
}

// As while files are imported
TEST_F(FieldsTreeTest, PeopleTypeOnInARowThatLeavesTheView)
{
    auto const getChildCount = [this] { return tree->GetContentView()->ChildSize(); };
    // Taken before anything changes, to find out at the end whether views of rows that have left
    // stay behind.
    std::size_t const children = getChildCount();
    auto const field = rows[3]->GetCellView(0)->ChildGetAs<UI_TextEdit>(0, /*plain=*/false);
    Click(*field);
    desk.Type(L"ab");
    // Each row comes in at the top with its own layout. Row 3 ends up at index 23, out of view,
    // while its field still has the focus.
    for (int i = 0; i < 20; ++i)
        names[tree->CreateAndInsertRow(nullptr, nullptr, false, true, false).get()] = "new";
    // The field has to survive out of view with its text, so "c" joins "ab". Typing brings the row
    // back as the last visible one.
    desk.Type(L"c");
    EXPECT_EQ(GetFocus(), "3/0");
    EXPECT_EQ(field->GetValue(), L"abc");
    EXPECT_EQ(tree->GetLastVisibleOpenedRowIndex(), 23); // it has come back

    tree->ScrollRowIntoView(tree->GetRow(0), /*alignTop=*/true, 0);
    tree->SetWantsKeyboardFocus(true);
    // With the focus gone from the field nothing holds the cells of row 3 any more. They have to
    // go, and the number of views has to be the same as at first.
    tree->UI_GainKeyboardFocus(ui::kFocusRestored);
    Paint();
    EXPECT_FALSE(rows[3]->HasCellViews());
    EXPECT_EQ(getChildCount(), children);
}

// The owner has other columns for what people come to.
TEST_F(FieldsTreeTest, OwnersMayRemoveTheCellFromWhichTabLeadsOn)
{
    // A raw pointer, which is enough while the focus in this cell keeps it alive out of view.
    ui::UI_Container* const cell = rows[9]->GetCellView(2).get();
    Click(*rows[9]->GetCellView(2));
    tree->ScrollToBottom();
    tree->SetRowVisibilityChangedCallback(Callback([&] {
        // The check ends the chain, since changing the columns can show rows again and so call
        // this once more.
        if (tree->GetNumberOfColumns() > 1)
            tree->SetNumberOfColumns(1);
    }));
    ui::UI_AdvanceFocus(/*forward=*/true, /*index=*/0, cell); // as Tab does
    Paint();
    // One column is left, so there has to be one cell for each visible row and none from the
    // columns that have gone.
    EXPECT_EQ(tree->GetContentView()->ChildSize(), tree->GetVisibleRows().size());
}

TEST_F(FieldsTreeTest, RowsThatComeBackTooEarlyLeaveNothingBehind)
{
    auto const field = rows[5]->GetCellView(0)->ChildGetAs<UI_TextEdit>(0, /*plain=*/false);
    field->NotifyWhenChanged(Callback([&] { // rows before this one have gone, the others not yet
        tree->UI_UpdateNow(Flags<ULong32>(ui::UI_Node::kUpdateWindowNow));
    }));
    Click(*field);
    desk.Type(L"a");
    tree->RemoveColumn(2);
    Paint();
    // Two columns are left, hence two cells for each visible row. More would mean that rows made
    // during the forced update were made twice.
    EXPECT_EQ(tree->GetContentView()->ChildSize(), 2 * tree->GetVisibleRows().size());
}

// Whatever owners do to a tree that tells them of a click, no one touches what is gone.
TEST_F(TreeSelectionTest, TreesMayEndInTheirCallbacks)
{
    // The three ways to pull something away during the press: all rows, the pressed row alone, or
    // the tree itself.
    std::function<void()> const actions[] = {
        [&] { tree->RemoveAllRows(false); },
        [&] { tree->RemoveRow(tree->GetRow(0), true, false); },
        [&] { content->ChildRemove(tree); },
    };
    for (auto const& act : actions) {
        tree = Show(new UI_MultiColumnTree, {10, 10, 200, 191});
        tree->SetWantsKeyboardFocus(true);
        tree->Init(Flags<ULong32>());
        Append("X");
        Append("Y");
        tree->LayoutAfterInsertRow(nullptr, true);
        tree->SetRowsSelectionChangedCallback(Callback([&act, this](TreeRowList const&) {
            // Acting changes the selection again and calls back once more, so the first entry in
            // the list keeps the action from starting itself.
            if (heard.empty()) {
                heard.emplace_back("acted");
                act();
            }
        }));
        heard.clear();
        Click(*tree->GetContentView(), {30, 10});
        EXPECT_THAT(PopHeard(), ElementsAre("acted"));
        // A key after that must find nothing that is gone either. The list is empty again, so a
        // change of the selection acts a second time.
        desk.Press(VK_DOWN);
        content->ChildRemove(tree);
    }
}

// The press ends the typing, at which the owner shows once more what he has found.
TEST_F(TreeTest, APressSelectsTheRowThatPeopleHaveSearchedFor)
{
    for (bool const hasNames : {false, true}) {
        auto const box = Show(new UI_TextEdit, {220, 10, 150, 20});
        auto const search = [&] {
            std::string const wanted = zylcore::utility::UTF16to8(box->GetValue());
            // The rows of the last search go together with their names, as the names are stored
            // under pointers that new rows could get again.
            tree->RemoveAllRows(/*silent=*/true);
            names.clear();
            for (std::string const name : {"Bridge", "Harbour", "Market", "Harvest"}) {
                if (name.find(wanted) != std::string::npos)
                    Append(name);
            }
            tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
        };
        box->NotifyWhenChangedInteractively(Callback(search));
        if (hasNames)
            tree->SetAccessibleCellDataFunction(Callback([this](TreeRowP const& row, ULong32) {
                // A row can be asked for its text before it has a name, so this must not rely on
                // an entry.
                auto const found = names.find(row.get());
                return found == names.end() ? L"" : zylcore::utility::UTF8to16(found->second);
            }));
        Click(*box);
        desk.Type(L"Har");
        // Hits the first of the two rows that are left, "Harbour" before "Harvest". The press runs
        // the search again and replaces the rows, and it has to select the new "Harbour" whether
        // or not the tree can ask for texts.
        Click(*tree, {50, 9});
        EXPECT_EQ(GetSelected(), "Harbour") << hasNames;
        content->ChildRemove(box);
    }
}

// The format in the second column is the same everywhere.
TEST_F(TreeTest, APressSelectsNoRowThatTakesThePlaceOfThePressedOne)
{
    Append("Bridge");
    Append("Harbour");
    tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
    tree->SetAccessibleCellDataFunction(Callback([this](TreeRowP const& row, ULong32 column) {
        auto const found = names.find(row.get());
        return found == names.end() ? L""
            : column == 0           ? zylcore::utility::UTF8to16(found->second)
                                    : L"1080p";
    }));
    auto const name = Show(new UI_TextEdit, {220, 10, 150, 20});
    name->NotifyWhenChanged(Callback([&] { // sorts them anew
        // "Bridge" has gone for good, and "Harbour" moves up to its place. The press was meant for
        // "Bridge", so it must select nothing.
        tree->RemoveAllRows(/*silent=*/true);
        Append("Harbour");
        Append("Tower");
        tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
    }));
    Paint();
    Click(*name);
    desk.Type(L"Pier");
    // Lands in a cell whose text is the same in all rows. That alone must not make the tree take
    // "Harbour" for the pressed row.
    Click(*tree, {100, 9});
    EXPECT_EQ(GetSelected(), "");
}

TEST_F(TreeTest, APressSelectsItsRowThoughThatMovesAsTypingEnds)
{
    TreeRowP const first = Append("Bridge");
    TreeRowP const second = Append("Harbour");
    Append("Market");
    tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
    auto const name = Show(new UI_TextEdit, {220, 10, 150, 20});
    name->NotifyWhenChanged(Callback([&] {
        // Pushes "Harbour" down by one row just as the press on it arrives. The row itself is
        // still there, so it has to be selected and not the new one under the mouse.
        tree->CreateAndInsertRow(
            nullptr, first, /*noLayout=*/false, /*noSort=*/true, /*isOpen=*/true);
    }));
    Paint();
    Click(*name);
    desk.Type(L"x");
    Click(*tree, {100, 27});
    EXPECT_TRUE(tree->IsRowSelected(second));
}

TEST_F(TreeTest, APressSelectsItsRowThoughThatMovesAsPeopleNameAnother)
{
    for (char const* const name : {"Beach", "Crowd", "Drone", "Harbour"})
        Append(name);
    tree->SetCellSortDataFunction(Callback([this](TreeRowP const& row, ULong32) {
        return zylcore::utility::UTF8to16(names.at(row.get()));
    }));
    tree->SetRowSortingFunction(Callback([this](auto* x, auto* y) { return names[x] < names[y]; }));
    tree->SortTree();
    Paint();
    TreeRowP const first = tree->GetRow(0);
    auto const field = Add<UI_TextEdit>(*first->GetCellView(0), {0, 0, 60, 18});
    field->NotifyWhenChanged(Callback([&] {
        // The typed name "Zoo" sends the first row to the end when typing ends, and the others
        // move up by one. The press at 27 was on "Crowd", while "Drone" is there afterwards.
        names[first.get()] = zylcore::utility::UTF16to8(field->GetValue());
        tree->SortTree();
    }));
    Click(*field);
    desk.Type(L"Zoo");
    Click(*tree, {100, 27});
    EXPECT_EQ(GetOpened(), "Crowd Drone Harbour Zoo");
    EXPECT_EQ(GetSelected(), "Crowd");
}

TEST_F(TreeTest, APressGoesAfterItsRowThoughAllAreMadeAnewAsTypingEnds)
{
    tree->SetAccessibleCellDataFunction(Callback([this](TreeRowP const& row, ULong32) {
        return zylcore::utility::UTF8to16(names.at(row.get()));
    }));
    tree->SetRowVisibilityChangedCallback(Callback([this](TreeRowP const& row) {
        if (auto const cell = row->GetCellView(1)) {
            // The row is copied into the callback, so that a box tells which row it was made for,
            // also after all rows have been replaced.
            Add<UI_Checkbox>(*cell, {0, 0, 40, 18})->NotifyWhenChanged(Callback([this, row] {
                heard.push_back(names[row.get()] + " checked");
            }));
        }
    }));
    tree->SetRowDoubleClickedCallback(Callback(
        [this](TreeRowP const& row, auto&&...) { heard.push_back(names[row.get()] + " opened"); }));
    tree->SetSelectedRowsBeingDraggedCallback(Callback([this](ui::MouseEvent const&) {
        // Naming the selected rows shows that the pressed row was selected before the drag began.
        heard.push_back(GetSelected() + " dragged");
        return true;
    }));
    auto const fill = [this](std::vector<std::string> const& rows) {
        tree->RemoveAllRows(/*silent=*/true);
        for (auto const& row : rows)
            Append(row);
        tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
    };
    auto const name = Show(new UI_TextEdit, {220, 10, 150, 20});
    // Replaces all rows and adds one on top, so "Harbour" goes from the second place to the third
    // as a new object. The tree can find it again by its text.
    name->NotifyWhenChanged(Callback([&] { fill({"new", "Bridge", "Harbour", "Market"}); }));
    std::pair<std::function<void()>, char const*> const presses[] = {
        {[&] {
             desk.Click(OnScreen(*tree, {40, 27}), 2);
         },
            "Harbour opened"},
        {[&] {
             Click(*tree, {80, 27});
         },
            "Harbour checked"},
        {[&] {
             desk.Drag(OnScreen(*tree, {40, 27}), OnScreen(*tree, {40, 60}));
         },
            "Harbour dragged"},
    };
    for (auto const& [press, told] : presses) {
        // Starts again without "new", which the press before has brought in, so that 27 hits
        // "Harbour" each time.
        fill({"Bridge", "Harbour", "Market"});
        Paint();
        Click(*name);
        desk.Type(L"x");
        // Keeps the click into the field from counting as the first half of a double click with
        // the press that follows.
        desk.Advance(1000);
        press();
        EXPECT_THAT(PopHeard(), ElementsAre(told));
    }
}

} // namespace zylui::controls
