/*
 * These tests drag rows of a tree with the mouse and read the new order from GetOpened, where each
 * dot before a name is one level of depth. The fixture builds six visible rows, and Drag turns
 * heights in the content into screen points, so that a drop height decides between onto, before
 * and behind a row. Most tests let the tree move its rows itself. Others replace its callbacks to
 * accept the drop, to change rows in mid-drag or to remove the tree, and some call the drag
 * handlers directly. Names and heard, which the base fixture provides, tell rows and callbacks
 * apart.
 */
#include "support/DropArea.h"
#include "support/TreeTest.h"
#include "zylui/lists/UI_MultiColumnTreeHeaderRow.h"
#include "zylui/ui/OS_ReceiveData.h"

namespace zylui::controls {

using ::testing::ElementsAre;

namespace {

// A B(C D) E F(closed: G) in a tree that moves its own rows
class TreeDragTest : public TreeTest {
protected:
    // F is closed, so G does not count as a visible row: A to F are rows 0 to 5 and end at 6 * 19
    // = 114. The rows are appended first and laid out once at the end.
    TreeDragTest()
    {
        LetDrag(*tree);
        Append("A");
        TreeRowP const b = Append("B");
        Append("C", b);
        Append("D", b);
        Append("E");
        Append("G", Append("F", nullptr, /*isOpen=*/false));
        tree->LayoutAfterInsertRow(nullptr, true);
    }

    // Both callbacks answer false, which leaves the drag and the drop to the tree itself. Tests
    // that want a host to take part set their own callbacks after this. With the first column at
    // 40 the columns need 41 + 71 + 71 = 183, which fits into a width of 200.
    static void LetDrag(UI_MultiColumnTree& tree)
    {
        tree.SetColumnWidth(0, 40);
        tree.SetSupportMultipleSelections(true);
        tree.SetSupportDragOverRow(true);
        tree.SetSelectedRowsBeingDraggedCallback(Callback([](auto const&) { return false; }));
        tree.SetDropSupportCallback(Callback([](auto, auto*) { return false; }));
    }
    // The pause keeps this press from counting as a double click with the one before it. Both
    // heights are in content coordinates and are turned into screen points before the drag starts,
    // so rows that move meanwhile do not change the goal.
    void Drag(float fromY, float toY)
    {
        desk.Advance(1000);
        desk.Drag(OnScreen(*tree->GetContentView(), {60, fromY}),
            OnScreen(*tree->GetContentView(), {60, toY}));
    }
    // Rows are 18 high and 1 apart, so row 4 covers 76 to 94. Its middle is 85, and 77 and 93 lie
    // just inside its upper and lower edges, where a drop goes before or behind the row instead of
    // into it.
    static float MiddleOf(int row) { return 19 * static_cast<float>(row) + 9; }
    static float Above(int row) { return 19 * static_cast<float>(row) + 1; }
    static float Below(int row) { return 19 * static_cast<float>(row) + 17; }

    DropArea const dropArea{window};
};

} // namespace

TEST_F(TreeDragTest, RowsAreDroppedOntoAndBetweenOthers)
{
    // Each case starts from A B(C D) E F. Below(3) = 74 and Above(4) = 77 are only 3 apart, but
    // the first is behind D inside B and the second is before E on the top level. The goal 180 is
    // below the last row yet still in the tree, while 400 is outside it. A move by 3 is too short
    // to begin a drag. A row dropped onto closed F vanishes from the expected list because it is
    // now hidden in it.
    struct {
        char const* name;
        int row;
        float to;
        char const* opened;
    } const cases[] = {
        {"onto an open row", 0, MiddleOf(1), "B .A .C .D E F"},
        {"onto a closed row", 0, MiddleOf(5), "B .C .D E F"},
        {"between two rows", 0, Below(4), "B .C .D E A F"},
        {"behind an open row, which is into it", 0, Below(1), "B .A .C .D E F"},
        {"behind a row in a row", 0, Below(2), "B .C .A .D E F"},
        {"before all", 4, 1, "E A B .C .D F"},
        {"behind all", 1, 180, "A E F B .C .D"},
        {"behind an open row with all that is in it", 0, Above(4), "B .C .D A E F"},
        {"out of that row", 3, Above(4), "A B .C D E F"},
        {"onto itself", 1, MiddleOf(1), "A B .C .D E F"},
        {"into itself", 1, MiddleOf(2), "A B .C .D E F"},
        {"nowhere", 1, 400, "A B .C .D E F"},
        {"a short way", 0, MiddleOf(0) + 3, "A B .C .D E F"},
    };
    // This has to be a copy, since the tree's own list of opened rows changes with each drop.
    TreeRows const top(tree->GetOpenedRows().begin(), tree->GetOpenedRows().end());
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        Drag(MiddleOf(c.row), c.to);
        EXPECT_EQ(GetOpened(), c.opened);

        // The order is rebuilt from the same row objects. All six are taken out first, wherever
        // the case has put them, even A inside closed F. The top level comes back before C and D,
        // which need B as their parent. G is not in the list and stays in F throughout.
        tree->RemoveRows({top[0], top[1], top[2], top[3], top[4], top[5]}, false);
        for (int const i : {0, 1, 4, 5})
            tree->AppendRow(top[std::size_t(i)], nullptr, true);
        for (int const i : {2, 3})
            tree->AppendRow(top[std::size_t(i)], top[1], true);
        tree->LayoutAfterInsertRow(nullptr, true);
        // A dropped row stays selected, so the selection is cleared to give the next case the same
        // start.
        tree->DeselectAllRows(true);
        ASSERT_EQ(GetOpened(), "A B .C .D E F");
    }
}

// The goal 88 is in the lower half of E, whose middle is 85. Where a drop onto E is not allowed,
// the nearer edge decides, and A goes behind it.
TEST_F(TreeDragTest, SomeTreesTakeRowsOnlyBetweenOthers)
{
    tree->SetAllowDropOverRows(false);
    Drag(MiddleOf(0), MiddleOf(4) + 3);
    EXPECT_EQ(GetOpened(), "B .C .D E A F");
}

// Where people would not see it again
TEST_F(TreeDragTest, ADropOntoARowThatTakesNoneGoesBesideIt)
{
    TreeRowP const e = tree->GetOpenedRow(4);
    // Three ways to make E refuse children: by its own flag, by a custom child in their place, and
    // by a setting for the whole tree. Each takes a bool so that the loop can undo it.
    std::function<void(bool)> const setups[] = {
        [&](bool takes) { e->SetCanHaveChildren(takes); },
        [&](bool takes) { tree->SetRowHasCustomChild(e, !takes, 30); },
        [&](bool takes) { tree->SetAllowChildren(takes); },
    };
    tree->CloseRow(e);
    for (auto const& setTakesRows : setups) {
        setTakesRows(false);
        // With E at 76 to 94, the goal 82 is in its upper half and puts A before it. A is then row
        // 3, and the goal 88 in the lower half takes it behind E.
        Drag(MiddleOf(0), MiddleOf(4) - 3);
        EXPECT_EQ(GetOpened(), "B .C .D A E F");
        Drag(MiddleOf(3), MiddleOf(4) + 3);
        EXPECT_EQ(GetOpened(), "B .C .D E A F");
        // A is row 4 by now. Dropping it at the very top restores the first order for the next
        // setup.
        Drag(MiddleOf(4), 1);
        setTakesRows(true);
        ASSERT_EQ(GetOpened(), "A B .C .D E F");
    }
}

TEST_F(TreeDragTest, ADropIntoTheEmptySpaceLeavesTheLastBranch)
{
    // With F open, the last visible row is G, one level down. A drop at 180, below all seven rows,
    // must still end on the top level and not beside G. The second drag takes G itself out of F in
    // this way.
    tree->OpenRow(tree->GetOpenedRow(5));
    ASSERT_EQ(GetOpened(), "A B .C .D E F .G");
    Drag(MiddleOf(0), 180);
    EXPECT_EQ(GetOpened(), "B .C .D E F .G A");
    Drag(MiddleOf(5), 180);
    EXPECT_EQ(GetOpened(), "B .C .D E F A G");
}

// Drag keeps to x = 60, so this one calls the desk itself. At x = 10 the pointer is left of the
// first cell, where the triangles are, and the drop must still find the row at that height.
TEST_F(TreeDragTest, ADropFindsItsPlaceInTheIndent)
{
    desk.Drag(OnScreen(*tree->GetContentView(), {10, MiddleOf(0)}),
        OnScreen(*tree->GetContentView(), {10, Below(4)}));
    EXPECT_EQ(GetOpened(), "B .C .D E A F");
}

// As by a cross in each row, on which the hand slips
TEST_F(TreeDragTest, NoOtherRowIsDraggedWhereThePressedOneHasGone)
{
    // A stays selected while E is pressed and removed by the callback. F then moves up under the
    // pointer, so the drag that follows could wrongly take F or the selected A. Neither may move.
    TreeRowP const a = tree->GetRow(0);
    tree->SelectRow(a, true, true, true);
    tree->SetRowSingleClickDownCallback(Callback([this](TreeRowP const& row, auto&&...) {
        tree->RemoveRow(row, /*topLevelOnly=*/false, /*noLayout=*/false);
    }));
    Drag(MiddleOf(4), Below(1));
    EXPECT_EQ(GetOpened(), "A B .C .D F");
    EXPECT_TRUE(tree->IsRowSelected(a));
}

TEST_F(TreeDragTest, AClickThatScrollsIsNoDrag)
{
    for (int i = 0; i < 20; ++i)
        Append(std::to_string(i));
    tree->LayoutAfterInsertRow(nullptr, true);
    tree->SetRowsSelectionChangedCallback(Callback([this](TreeRowList const&) {
        tree->ScrollRowIntoView(tree->GetLastSelectedRow(), /*alignTop=*/true, 0);
    }));
    tree->SetSelectedRowsBeingDraggedCallback(Callback([this](auto const&) {
        heard.push_back("drag");
        return true;
    }));
    // The points are taken from the tree and not from its content, because the content scrolls
    // away under the pointer. The press lands on row 5 and brings it to the top, a jump of 95 in
    // the content, while the hand moves by only 1. The length of a drag must be measured by the
    // hand.
    desk.MoveTo(OnScreen(*tree, {60, 100}));
    desk.Hold(VK_LBUTTON);
    desk.MoveTo(OnScreen(*tree, {61, 100}));
    desk.Release(VK_LBUTTON);
    EXPECT_THAT(PopHeard(), ::testing::IsEmpty());
}

TEST_F(TreeDragTest, RowsThatAreDraggedTogetherKeepTheirOrder)
{
    // The rows are named in the order E, A, C but land as A, C, E: their order in the tree counts,
    // not that of the selection. C also leaves B, as the goal is the top level.
    tree->SelectRows(
        {tree->GetOpenedRow(4), tree->GetOpenedRow(0), tree->GetOpenedRow(2)}, true, true, true);
    Drag(MiddleOf(2), 180);
    EXPECT_EQ(GetOpened(), "B .D F A C E");
}

// C is selected as well as its parent B. It travels inside B and must not be placed beside it in
// A. D comes along unselected, and E becomes a child of A behind B.
TEST_F(TreeDragTest, ARowTakesSelectedRowsInItAlong)
{
    tree->SelectRows(
        {tree->GetOpenedRow(2), tree->GetOpenedRow(1), tree->GetOpenedRow(4)}, true, true, true);
    Drag(MiddleOf(1), MiddleOf(0));
    EXPECT_EQ(GetOpened(), "A .B ..C ..D .E F");
}

TEST_F(TreeDragTest, DroppedRowsStaySelectedWhereTheyCanBeSeen)
{
    TreeRowP const a = tree->GetOpenedRow(0);
    TreeRowP const e = tree->GetOpenedRow(4);
    tree->SelectRows({a, e}, true, true, true);
    Drag(MiddleOf(0), Below(2));
    EXPECT_EQ(GetOpened(), "B .C .A .E .D F");
    TreeRowList selected;
    tree->GetSelectedRows(selected);
    EXPECT_THAT(selected, ElementsAre(a, e));

    // A is now row 2, and pressing it keeps E selected too, so both go into F. As F is closed they
    // are out of sight, and no selection may remain on hidden rows.
    Drag(MiddleOf(2), MiddleOf(5));
    EXPECT_EQ(GetOpened(), "B .C .D F") << "into a closed row";
    EXPECT_FALSE(tree->IsAnyRowSelected());
}

TEST_F(TreeDragTest, TheEmptySpaceBelowIsBehindAll)
{
    // The columns now need 201 + 71 + 71 = 343, so the content can scroll sideways. The goal x =
    // 290 is beyond the tree's width of 200 and is only in view because of the scrolling by 100.
    tree->SetColumnWidth(0, 200);
    tree->GetScrollView()->OffsetScroll({-100, 0}, nullptr, nullptr, false);
    desk.Drag(OnScreen(*tree->GetContentView(), {150, MiddleOf(0)}),
        OnScreen(*tree->GetContentView(), {290, 150}));
    EXPECT_EQ(GetOpened(), "B .C .D E F A") << "scrolled sideways";

    tree->SetColumnWidth(0, 40);
    tree->SetShowExtraEmptyLastRow(true);
    for (int i = 0; i < 20; ++i)
        Append(std::to_string(i));
    tree->LayoutAfterAppendRow(nullptr);
    // There are 26 rows, 0 to 25, and the extra empty one has the place of row 26. The row named
    // 18 is row 24, and a drop on the empty one makes it the last, at 25.
    Drag(MiddleOf(24), MiddleOf(26));
    EXPECT_EQ(names[tree->GetOpenedRow(25).get()], "18") << "in a long tree";
}

TEST_F(TreeDragTest, ARowThatIsPartlyInViewComesIntoIt)
{
    for (int i = 0; i < 20; ++i)
        Append(std::to_string(i));
    tree->LayoutAfterInsertRow(nullptr, true);
    // The view is 190 high and now shows 9 to 199, which cuts row 10, at 190 to 208. The goal 195
    // is in its visible part. To show it whole, the top has to move to 208 - 190 = 18.
    tree->GetScrollView()->OffsetScroll({0, -9}, nullptr, nullptr, false);
    Drag(MiddleOf(4), MiddleOf(10) - 4);
    EXPECT_EQ(tree->GetScrollView()->GetViewedContentRectF().Top(), 18);
}

TEST_F(TreeDragTest, AQuickHandMovesOnce)
{
    desk.MoveTo(OnScreen(*tree->GetContentView(), {60, MiddleOf(0)}));
    desk.Hold(VK_LBUTTON);
    // The release is queued before the pointer moves, so the move that starts the drag is also the
    // only one that can tell it the goal.
    desk.Later([this] { desk.Release(VK_LBUTTON); });
    desk.MoveTo(OnScreen(*tree->GetContentView(), {60, MiddleOf(1)}));
    EXPECT_EQ(GetOpened(), "B .A .C .D E F");
}

// As during an import
TEST_F(TreeDragTest, ADropFindsItsPlaceWhenOtherRowsComeAndGo)
{
    // Drags the first visible row and runs the change after the drag has begun but before the
    // button is released. The goal is therefore chosen among the old rows and used among the new
    // ones.
    auto const dropAfter = [this](float y, std::function<void()> const& change) {
        desk.Advance(1000);
        desk.MoveTo(OnScreen(*tree->GetContentView(), {60, MiddleOf(0)}));
        desk.Hold(VK_LBUTTON);
        // The queued function holds its own copy of the change, as the parameter only refers to
        // it.
        desk.Later([=] {
            change();
            desk.Release(VK_LBUTTON);
        });
        desk.MoveTo(OnScreen(*tree->GetContentView(), {60, y}));
    };
    TreeRowP const e = tree->GetOpenedRow(4);
    TreeRowP const added(new UI_MultiColumnTreeRow(/*isOpen=*/false, tree.get()));
    names[added.get()] = "new";
    // The new row pushes the others down by one, so D is now at the height of the goal. A must
    // still go behind E, which was there when the goal was chosen.
    dropAfter(Below(4), [&] { tree->InsertRow(added, nullptr, nullptr, true, true); });
    EXPECT_EQ(GetOpened(), "new B .C .D E A F");
    tree->RemoveRow(added, true, false);
    // The dragged row is B this time, now the first, and its goal E goes away under it. B then
    // stays where it was, with its children.
    dropAfter(MiddleOf(3), [&] { tree->RemoveRow(e, true, false); });
    EXPECT_EQ(GetOpened(), "B .C .D A F") << "nothing is lost";

    tree->CloseRow(tree->GetRow(0));
    tree->AppendRow(added, nullptr, false);
    TreeRowP const f = tree->GetRow(2);
    // The rows are B, A, F and new, with B closed. B was to go behind F, and when F is gone it
    // takes the place between A and new.
    dropAfter(Below(2), [&] { tree->RemoveRow(f, true, false); });
    EXPECT_EQ(GetOpened(), "A B new") << "between two, of which the upper one has gone";
}

TEST_F(TreeDragTest, OwnersHearOfADropWhenItIsDone)
{
    // Selecting A beforehand keeps the press from changing the selection, so the callback is heard
    // for the drop alone. At that time A is already behind D. The callback then removes D, the row
    // beside the goal, which the tree has to survive.
    Drag(MiddleOf(0), MiddleOf(0)); // only selects
    TreeRowP const goal = tree->GetOpenedRow(3);
    tree->SetRowsSelectionChangedCallback(Callback([this, goal](TreeRowList const&) {
        heard.push_back(GetOpened());
        tree->RemoveRow(goal, /*topLevelOnly=*/false, /*noLayout=*/false);
    }));
    Drag(MiddleOf(0), Below(3));
    EXPECT_THAT(PopHeard(), ElementsAre("B .C .D .A E F"));
    EXPECT_EQ(GetOpened(), "B .C .A E F");
}

TEST_F(TreeDragTest, TheMarkFollowsTheHost)
{
    // The color callback serves as a probe: it is called when the mark is painted, so its calls
    // show whether there is one. Nothing is heard while the host refuses, and one row is heard
    // once it accepts. The 1 added to each height is the frame above the content.
    bool accepts = false;
    tree->SetDropSupportCallback(Callback([&accepts](auto, auto* support) {
        support->accepted = accepts;
        return true;
    }));
    tree->SetRowDragOverColorCallback(Callback([this](TreeRowP row, float&) {
        heard.push_back(names[row.get()]);
        return 335;
    }));
    datatransfer::OS_ReceiveData data;
    Long32 effect = 0;
    tree->UI_HandleDragEnter({60, 1 + MiddleOf(1)}, data, effect);
    for (bool const answer : {false, true}) {
        accepts = answer;
        tree->UI_HandleDragOver({60, 1 + MiddleOf(1)}, data, effect);
        Paint();
        EXPECT_EQ(PopHeard().size(), answer ? 1u : 0u);
    }

    // The mark behind D begins further to the right than that before E.
    auto const getPixelAtLeft = [&](float y) {
        tree->UI_HandleDragOver({60, 1 + y}, data, effect);
        Paint();
        // The pixel is 5 from the tree's left edge and 2 above the top of E. Both goals mark the
        // same gap between D and E, so only the depth of the mark can make a difference here.
        return desk.GetScreenshot(window.GetPlatformWindow()).At(15, 10 + 1 + 4 * 19 - 2);
    };
    EXPECT_NE(getPixelAtLeft(Below(3)), getPixelAtLeft(Above(4)));
}

// Owners who take a drop themselves answer each step of the drag in the same way.
TEST_F(TreeDragTest, TheMarkEndsWithTheDrop)
{
    // A is selected before the first picture is taken, so that the selection cannot be what
    // differs. The host accepts the drop but moves nothing, and any difference left would be a
    // remainder of the mark.
    Drag(MiddleOf(0), MiddleOf(0)); // only selects
    tree->SetDropSupportCallback(Callback([this](auto, auto* support) {
        // The support can be null, so it is checked before it is filled in.
        if (support) {
            support->accepted = true;
            *support->dropEffect = datatransfer::kDropEffectCopy;
            tree->ShowDragFeedback(true);
        }
        return true;
    }));
    auto const before = GetPicture();
    Drag(MiddleOf(0), MiddleOf(4));
    EXPECT_TRUE(before == GetPicture());
}

// The custom child takes the place of C and D, which are no longer visible. A drop behind B would
// otherwise go into it as its first child and out of sight, so A goes beside B.
TEST_F(TreeDragTest, ACustomChildHidesNoDrop)
{
    tree->SetRowHasCustomChild(tree->GetOpenedRow(1), true, 20);
    Drag(MiddleOf(0), Below(1));
    EXPECT_EQ(GetOpened(), "B A E F");
}

// Both trees move their own rows, but a drop from one on the other must change neither.
TEST_F(TreeDragTest, OtherTreesKeepTheirRows)
{
    auto const other = Show(new UI_MultiColumnTree, {220, 10, 150, 100});
    other->Init(Flags<ULong32>());
    LetDrag(*other);
    Drag(MiddleOf(0), MiddleOf(0)); // only selects
    desk.Drag(OnScreen(*tree->GetContentView(), {60, MiddleOf(0)}), OnScreen(*other, {60, 50}));
    EXPECT_EQ(GetOpened(), "A B .C .D E F");
    EXPECT_TRUE(other->GetOpenedRows().empty());
}

// The callback is asked for the area of a cell while the tree looks for the row under the pointer.
// It empties the tree at that moment, and the handler has to notice this and refuse the drag.
TEST_F(TreeDragTest, RowsMayGoWhileTheirPlaceIsAskedFor)
{
    tree->SetConstrainHitDetectAreaOfCellCallback(
        Callback([this](auto&&...) { tree->RemoveAllRows(false); }));
    datatransfer::OS_ReceiveData data;
    Long32 effect = 0;
    EXPECT_FALSE(tree->UI_HandleDragEnter({60, 1 + Above(1)}, data, effect));
}

// Whatever a host does in its functions, no one touches what is gone.
TEST_F(TreeDragTest, TreesMayEndInAnyCallback)
{
    using Tree = UI_MultiColumnTree;

    std::function<void()> act;
    int calls = 0;
    // Later calls are counted but do nothing, since the action must not run again on a tree that
    // is already gone.
    auto const actOnce = [&] {
        if (calls++ == 0)
            act();
    };
    // The hook is an empty pointer that is passed for its type alone. The answer is read from the
    // function after the action has run, so whoever calls it must keep it alive even when the tree
    // that held it has ended.
    auto const make = [&](auto hook, auto answer) {
        using Function = typename decltype(hook)::element_type;
        return boost::make_shared<Function>([&actOnce, answer](auto&&...) {
            actOnce();
            return answer;
        });
    };
    UTF16String const text = L"a";
    std::pair<char const*, std::function<void()>> const hooks[] = {
        {"selection",
            [&] {
                tree->SetRowsSelectionChangedCallback(
                    make(Tree::RowsSelectionChangedCallback(), 0));
            }},
        {"cell",
            [&] {
                tree->SetCellSelectionChangedCallback(
                    make(Tree::CellSelectionChangedCallback(), 0));
            }},
        {"press", [&] { tree->SetRowSingleClickDownCallback(make(Tree::RowClickCallback(), 0)); }},
        {"pressed",
            [&] { tree->SetRowSingleClickDownCallback2(make(Tree::RowClickCallback(), 0)); }},
        {"release", [&] { tree->SetRowSingleClickUpCallback(make(Tree::RowClickCallback(), 0)); }},
        {"double click",
            [&] { tree->SetRowDoubleClickedCallback(make(Tree::RowClickCallback(), 0)); }},
        {"menu",
            [&] { tree->SetRowContextMenuCallback(make(Tree::RowContextMenuCallback(), false)); }},
        {"triangle",
            [&] { tree->SetRowDisclosureChangedCallback(make(Tree::RowOpenCallback(), 0)); }},
        {"open", [&] { tree->SetRowOpenStateChangedCallback(make(Tree::RowOpenCallback(), 0)); }},
        {"column moved",
            [&] { tree->SetColumnMovedCallback(make(Tree::ColumnMovedCallback(), 0)); }},
        {"column resized",
            [&] { tree->SetColumnResizedCallback(make(Tree::ColumnResizedCallback(), 0)); }},
        {"sort text", [&] { tree->SetCellSortDataFunction(make(Tree::CellDataFunction(), text)); }},
        {"hit area",
            [&] {
                tree->SetConstrainHitDetectAreaOfCellCallback(
                    make(Tree::ConstrainHitDetectAreaOfCellCallback(), 0));
            }},
        {"cursor", [&] { tree->SetCursorOverride(make(Tree::CursorOverride(), false)); }},
        {"drag",
            [&] {
                tree->SetSelectedRowsBeingDraggedCallback(
                    make(Tree::SelectedRowsBeingDraggedCallback(), false));
            }},
        {"drop", [&] { tree->SetDropSupportCallback(make(Tree::DropSupportCallback(), false)); }},
    };
    std::pair<char const*, std::function<void()>> const actions[] = {
        {"remove all rows", [&] { tree->RemoveAllRows(false); }},
        {"remove the columns", [&] { tree->SetNumberOfColumns(0); }},
        {"remove the tree",
            [&] {
                // The test gives up its own reference as well, so that only those the running code
                // still holds can keep the tree alive.
                content->ChildRemove(tree);
                tree = nullptr;
            }},
    };
    // The fixture's tree makes room for the ones made here, which stand in the same place.
    content->ChildRemove(tree);
    for (auto const& [hook, install] : hooks) {
        for (auto const& [action, run] : actions) {
            SCOPED_TRACE(std::string(hook) + ": " + action);
            tree = Show(new Tree(3), {10, 10, 200, 191});
            tree->Init(Flags<ULong32>());
            new UI_MultiColumnTreeHeaderRow(tree.get());
            LetDrag(*tree);
            tree->SetWantsKeyboardFocus(true);
            tree->SetSupportUserSelectableCells(true);
            Append("X", Append("A", nullptr, /*isOpen=*/false));
            Append("B");
            Append("C");
            tree->LayoutAfterInsertRow(nullptr, true);
            act = run;
            calls = 0;
            // The hook comes last, so that building the rows cannot use up its one action, and so
            // that it replaces the callbacks from LetDrag.
            install();

            auto const at = [](LONG x, LONG y) { return POINT{10 + x, 10 + y}; };
            desk.Advance(1000);
            desk.Click(at(60, 30), 2);
            desk.Click(at(60, 50), 1, VK_RBUTTON);
            desk.Advance(1000);
            // A is closed and has a child, which gives it a triangle to click.
            desk.Click(at(10, 30)); // the triangle
            desk.Advance(1000);
            desk.Press(VK_DOWN);
            desk.Press('B');
            desk.Drag(at(60, 30), at(60, 68));
            desk.Advance(1000);
            desk.Drag(at(40, 10), at(60, 10)); // a column's width
            desk.Advance(1000);
            desk.Drag(at(100, 10), at(10, 10)); // and its place
            desk.Advance(1000);
            desk.Click(at(100, 10)); // sorts
            // If the hook was never called, the run has tested nothing, so this guards the series
            // of inputs above.
            EXPECT_GT(calls, 0);
            if (tree)
                content->ChildRemove(tree);
        }
    }
}

} // namespace zylui::controls
