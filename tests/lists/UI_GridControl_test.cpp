/*
 * Drives a grid of 50 by 40 cells through a simulated desk and mouse, and compares the order of
 * its items, the row in view and the calls its host gets. The items are pointers to letters, so
 * that an order reads as a text such as "ACBDEF". Much of it is about hosts who empty and fill the
 * grid again in the middle of something: a press, a drag, typing or drawing. The grid must then
 * find the item or the place people were at, whether the new items have the old addresses, new
 * ones or each other's. Presses, order reports and removals end up in one list, which tests take
 * out and so empty before the next step.
 */
#include "zylui/lists/UI_GridControl.h"

#include "support/ControlTest.h"
#include "zylui/containers/UI_ScrollView.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/entry/UI_TextEdit.h"

namespace zylui::controls {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

std::vector<std::string>* removedItems; // where the plain function below writes

// The items are the letters of a text.
class LetterGrid : public UI_GridControl {
public:
    LetterGrid(std::vector<std::string>& heard, bool dragReorder)
        : UI_GridControl(50, 40, dragReorder)
        , mHeard(heard)
    {
    }

    // Adds to what is there, always from A on and 26 at most. The addresses are those of static
    // letters, so a second fill brings the same pointers for the same letters.
    void Fill(int count)
    {
        for (int i = 0; i < count; ++i)
            AddItem(&sLetters[i]);
    }

    // As a host who reads a folder, makes a record for each file and frees the last ones
    void Read(int count)
    {
        // Set before RemoveAllItems, which frees the last records through it. It stays set, so a
        // grid that has used Read must not get items from Fill: those are static and must not be
        // deleted.
        RegisterRemoveItemFn([](void* data, int) { delete static_cast<char*>(data); });
        RemoveAllItems();
        for (int i = 0; i < count; ++i)
            AddItem(new char(sLetters[i]));
    }

    std::string GetLetters() const
    {
        std::string letters;
        for (int position = 1; position <= GetNumItems(); ++position)
            letters += *static_cast<char const*>(GetCellData(position));
        return letters;
    }

    UI_ScrollView const& GetScrollView() const
    {
        return *ChildGetAs<UI_ScrollView>(0, /*plain=*/false);
    }
    // With inVisible the point counts from the corner of the view, otherwise from that of the
    // whole content. Scrolled down by 80, {10, 50} in view is {10, 130} in the content.
    int GetCellAt(PointT<float> point, bool inVisible = false) const
    {
        return GetCellIndexFromPoint(point, inVisible);
    }

    // There must be a cell at the left edge at this y: position 0 would make a start far past the
    // end, and substr would throw. A last row that is not full comes out shorter.
    std::string GetRowInView(float y = 0) const
    {
        int const first = GetCellAt({0, y}, /*inVisible=*/true);
        return GetLetters().substr(std::size_t(first - 1), std::size_t(GetNumCols()));
    }

    std::function<void(int)> onPress;
    std::function<void()> onOrder;
    std::function<void(int)> onDraw;
    mutable std::vector<int> drawn;

private:
    void DrawCell(drawbot::Drawbot*, RectT<float>, int position) const override
    {
        drawn.push_back(position);
        if (onDraw)
            onDraw(position);
    }
    void OnLButtonDown(int position, PointT<float> const& point) override
    {
        Write("left", position, point);
        if (onPress)
            onPress(position);
    }
    void OnRButtonDown(int position, PointT<float> const& point) override
    {
        Write("right", position, point);
    }
    void GridOrderChanged() override
    {
        mHeard.push_back(GetLetters());
        if (onOrder)
            onOrder();
    }

    void Write(std::string const& button, int position, PointT<float> const& point)
    {
        mHeard.push_back(button + " " + std::to_string(position) + " at "
            + std::to_string(static_cast<int>(point.x)) + ","
            + std::to_string(static_cast<int>(point.y)));
    }

    static inline char sLetters[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZ";

    // Belongs to the test, so what was written can still be read when the grid has gone.
    std::vector<std::string>& mHeard;
};

class UI_GridControlTest : public ControlTest {
protected:
    // Each test gets a fixture of its own, so the global must be set to the list of the one that
    // runs.
    UI_GridControlTest() { removedItems = &heard; }

    // Fills the grid after it is shown, so the items come to one that has its size. A width of 175
    // gives three columns, with or without a scroll bar.
    boost::intrusive_ptr<LetterGrid> ShowGrid(
        int count, PointT<float> size = {175, 200}, bool dragReorder = true)
    {
        auto const grid = Show(new LetterGrid(heard, dragReorder), {{10, 10}, size});
        grid->Fill(count);
        return grid;
    }

    static void WriteRemoved(void* data, int position)
    {
        removedItems->push_back(*static_cast<char const*>(data) + std::to_string(position));
    }

    static std::string GetLayout(LetterGrid const& grid)
    {
        RectT<float> const content = grid.GetScrollView().GetContentRectF();
        auto const pair = [](auto a, auto b) {
            return std::to_string(static_cast<int>(a)) + "x" + std::to_string(static_cast<int>(b));
        };
        return pair(grid.GetNumCols(), grid.GetNumRows()) + " in "
            + pair(content.Width(), content.Height());
    }

    // From the middle of one cell to those of others
    void DragOver(LetterGrid const& grid, std::initializer_list<PointT<float>> points)
    {
        // Takes one point at least; one alone is just a press. The button stays down, so the test
        // has to release it.
        MoveTo(grid, *points.begin());
        desk.Hold(VK_LBUTTON);
        for (auto point = points.begin() + 1; point != points.end(); ++point)
            MoveTo(grid, *point);
    }
};

} // namespace

TEST_F(UI_GridControlTest, CellsFillTheWidthRowByRow)
{
    auto const grid = ShowGrid(10);
    EXPECT_EQ(GetLayout(*grid), "3x4 in 150x160");

    struct {
        PointT<float> point;
        int cell;
    } const cases[] = {
        {{0, 0}, 1},
        {{120, 45}, 6},
        {{20, 100}, 7},
        {{160, 10}, 0}, // beside the last column
        {{60, 130}, 0}, // beside the last item
        {{-10, 10}, 0},
        {{10, -10}, 0},
        {{10, 1e30f}, 0},
    };
    // {120, 45} is the third column of the second row: 3 + 3 = 6. {60, 130} would be 11, one more
    // than there are items, and 1e30 is beyond the range of an int.
    for (auto const& c : cases)
        EXPECT_EQ(grid->GetCellAt(c.point), c.cell) << c.point.x << ", " << c.point.y;
    EXPECT_EQ(grid->GetCellData(3, 1), grid->GetCellData(7));
    EXPECT_TRUE(grid->GetCellData(7));
    // Row and column have to be in range each for itself. {-1, 9} would otherwise give (-1 - 1) *
    // 3 + 9 = 3, an item that exists, and the largest row would overflow.
    for (auto const& [row, column] : {std::pair(0, 1), {1, 0}, {-1, 9}, {4, 2}, {2147483647, 3}})
        EXPECT_FALSE(grid->GetCellData(row, column)) << row << ", " << column;

    EXPECT_FALSE(grid->SetCellWidth(0));
    EXPECT_FALSE(grid->SetCellHeight(-1));
    EXPECT_EQ(GetLayout(*grid), "3x4 in 150x160");
    EXPECT_TRUE(grid->SetCellWidth(500)); // one column at least
    EXPECT_TRUE(grid->SetCellHeight(10));
    EXPECT_EQ(GetLayout(*grid), "1x10 in 500x100");
}

TEST_F(UI_GridControlTest, ColumnsMakeRoomForTheScrollBar)
{
    auto const grid = ShowGrid(6, {152, 80});
    EXPECT_EQ(GetLayout(*grid), "3x2 in 150x80");
    // Seven items need three rows, 120 in a height of 80. The scroll bar leaves less than 150 of
    // the 152, so there are two columns and four rows. The same pointer may be in the grid twice.
    grid->AddItem(grid->GetCellData(1));
    EXPECT_EQ(GetLayout(*grid), "2x4 in 100x160");
    EXPECT_TRUE(grid->MakeCellVisible(7));
    EXPECT_EQ(grid->GetCellAt({10, 50}, /*inVisible=*/true), 7);
    EXPECT_FALSE(grid->MakeCellVisible(8));

    // Goes by position, so the first item stays though it has the same data. Without the bar three
    // columns fit again.
    EXPECT_TRUE(grid->RemoveItem(7)); // and take it again
    EXPECT_EQ(GetLayout(*grid), "3x2 in 150x80");
    grid->UI_SetLocalRectF({0, 0, 300, 80});
    EXPECT_EQ(GetLayout(*grid), "6x1 in 300x40");
    grid->RemoveAllItems();
    EXPECT_EQ(GetLayout(*grid), "0x0 in 0x0");
}

TEST_F(UI_GridControlTest, TheHostHearsOfEachItemThatHasGone)
{
    auto grid = ShowGrid(5);
    grid->RegisterRemoveItemFn(WriteRemoved);
    EXPECT_FALSE(grid->RemoveItem(0));
    EXPECT_FALSE(grid->RemoveItem(6));
    EXPECT_THAT(PopHeard(), IsEmpty());
    EXPECT_TRUE(grid->RemoveItem(2));
    EXPECT_THAT(PopHeard(), ElementsAre("B2"));
    // The positions are those at the time of the call: C is 2 because B went before, and E is 4
    // though the others go with it.
    EXPECT_TRUE(grid->RemoveAllItems());
    EXPECT_THAT(PopHeard(), ElementsAre("A1", "C2", "D3", "E4"));

    grid->Fill(2);
    // The panel and the test both hold the grid. Once both have let go it ends, and reports its
    // items then, too.
    content->ChildRemove(grid);
    grid = nullptr;
    EXPECT_THAT(PopHeard(), ElementsAre("A1", "B2"));
}

TEST_F(UI_GridControlTest, OnlyCellsInViewAreDrawnAndAgainAfterEachChange)
{
    auto const grid = ShowGrid(26, {175, 80});
    auto const draw = [&] {
        grid->drawn.clear();
        desk.Run();
        return grid->drawn;
    };
    EXPECT_THAT(draw(), ElementsAre(1, 2, 3, 4, 5, 6));
    EXPECT_THAT(draw(), IsEmpty());
    // 26 items make nine rows, 360 high. The view of 80 goes down to 280 and shows the last two,
    // from 22 on.
    grid->MakeCellVisible(26);
    grid->UI_InvalidateAll();
    EXPECT_THAT(draw(), ElementsAre(22, 23, 24, 25, 26));
    grid->RemoveItem(1); // no row less
    EXPECT_THAT(draw(), ElementsAre(22, 23, 24, 25));

    // The grid is emptied while it draws, and must stop after 22 instead of asking for cells that
    // have gone.
    grid->onDraw = [&](int) { grid->RemoveAllItems(); };
    grid->UI_InvalidateAll();
    EXPECT_THAT(draw(), ElementsAre(22));
}

TEST_F(UI_GridControlTest, PressesTellTheCellAndThePlaceInView)
{
    auto const grid = ShowGrid(26, {175, 80});
    grid->MakeCellVisible(26);
    // In the content this is y = 280 + 50 = 330, in the ninth row: 8 * 3 + 2 = 26. The host gets
    // the point as it is in view.
    Click(*grid, {60, 50});
    desk.Click(OnScreen(*grid, {120, 50}), 1, VK_RBUTTON);
    EXPECT_THAT(PopHeard(), ElementsAre("left 26 at 60,50", "right 0 at 120,50"));
    grid->SetDisabled(true);
    Click(*grid, {60, 50});
    EXPECT_THAT(PopHeard(), IsEmpty());
}

TEST_F(UI_GridControlTest, PartsThatAHostPutsIntoCellsShowAndTakeTheirPresses)
{
    auto const grid = ShowGrid(6);
    boost::intrusive_ptr<UI_Checkbox> const box(new UI_Checkbox);
    grid->ChildGetAs<UI_ScrollView>(0, /*plain=*/false)->GetContentView()->ChildPushBack(box);
    // Lies within the second cell. A press on it must go to the box alone, so the grid has nothing
    // to tell.
    box->UI_SetLocalRectF({55, 5, 40, 20});
    auto const before = GetPicture();
    box->UI_Show(true);
    EXPECT_NE(GetPicture(), before);
    Click(*box, {8, 8});
    EXPECT_EQ(box->GetValue(), kCheckboxOn);
    EXPECT_THAT(PopHeard(), IsEmpty());
}

// The host has a field for a caption in each cell, and shows all anew when he hears of one.
TEST_F(UI_GridControlTest, PeopleGoOnTypingInTheCellsThoughAllAreMadeAnew)
{
    auto const grid = ShowGrid(0);
    auto& cells = *grid->ChildGetAs<UI_ScrollView>(0, /*plain=*/false)->GetContentView();
    std::vector<UTF16String> captions(6);
    std::function<void()> const fill = [&] {
        cells.DeleteChildren();
        grid->RemoveAllItems();
        grid->Fill(6);
        for (std::size_t i = 0; i < captions.size(); ++i) {
            auto const column = static_cast<float>(i % 3), row = static_cast<float>(i / 3);
            auto const field = Add<UI_TextEdit>(cells, {50 * column, 40 * row + 18, 48, 20});
            field->SetValue(captions[i]);
            // The field is a plain pointer here, as a counted one in its own callback would keep
            // it alive. The index is a copy, since the callback runs after the loop.
            field->NotifyWhenChanged(Callback([&, i, field = field.get()] {
                // Has to be read first, as fill deletes this very field.
                captions[i] = field->GetValue();
                fill();
            }));
        }
    };
    fill();
    // Field 1, in the second cell. Each Tab must lead on to the next field though all are
    // replaced, so that A, B and C come into 1, 2 and 3.
    Click(cells, {75, 28});
    for (auto const* const caption : {L"A", L"B", L"C"}) {
        desk.Type(caption);
        desk.Press(VK_TAB);
    }
    desk.Type(L"D");
    // Replaces field 4 in the middle of its text. The new one must take over both the text and the
    // keys, so that E makes it DE.
    fill(); // as by a timer
    desk.Run();
    desk.Type(L"E");
    Click(cells, {25, 28});
    EXPECT_THAT(captions, ElementsAre(L"", L"A", L"B", L"C", L"DE", L""));
}

// As with any control that takes them
TEST_F(UI_GridControlTest, APressGivesItTheKeysIfItWantsThem)
{
    auto const grid = ShowGrid(6);
    auto const name = Show(new UI_TextEdit, {200, 10, 100, 22});
    for (bool const wants : {false, true}) {
        grid->SetWantsKeyboardFocus(wants);
        // Takes the keys away first, so that only the press can have given them to the grid.
        Click(*name, {10, 10});
        Click(*grid, {75, 20});
        EXPECT_EQ(grid->UI_HasKeyboardFocus(/*leafOnly=*/true), wants);
    }
    EXPECT_THAT(PopHeard(), ElementsAre("left 2 at 75,20", "left 2 at 75,20"));
}

TEST_F(UI_GridControlTest, ADragMovesTheItemFromCellToCell)
{
    struct {
        char const* name;
        std::initializer_list<PointT<float>> way;
        char const* order;
        bool reports;
    } const cases[] = {
        {"forward", {{75, 20}, {125, 20}, {25, 60}}, "ACDBEF", true},
        {"back again", {{25, 60}, {75, 20}}, "ABCDEF", true},
        {"there and back", {{75, 20}, {125, 20}, {75, 20}}, "ABCDEF", false},
        {"past the cells", {{25, 20}, {-20, 20}, {25, 150}}, "ABCDEF", false},
        {"from empty space", {{25, 150}, {25, 20}}, "ABCDEF", false},
    };
    // One grid for all cases: "back again" starts from the order that "forward" leaves. Items move
    // while the button is still down, but the host hears of it once, on release, and only if the
    // order is another than at the press.
    auto const grid = ShowGrid(6);
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        DragOver(*grid, c.way);
        EXPECT_EQ(grid->GetLetters(), c.order);
        // Drops what the press wrote, so that only a report of the release can remain.
        heard.clear();
        desk.Release(VK_LBUTTON);
        EXPECT_EQ(PopHeard(), std::vector<std::string>(c.reports ? 1 : 0, c.order));
    }

    DragOver(*grid, {{75, 20}, {125, 20}});
    EXPECT_EQ(grid->GetLetters(), "ACBDEF");
    heard.clear();
    // Puts B back at once, and the release after it has no drag to report.
    manager.EndInputCapture(/*cancel=*/true);
    EXPECT_EQ(grid->GetLetters(), "ABCDEF");
    desk.Release(VK_LBUTTON);
    EXPECT_THAT(PopHeard(), IsEmpty());

    auto const fixed = ShowGrid(6, {175, 200}, /*dragReorder=*/false);
    DragOver(*fixed, {{75, 20}, {125, 20}});
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(fixed->GetLetters(), "ABCDEF");
}

// As for a frame around the items to select
TEST_F(UI_GridControlTest, HostsMayFollowTheMouseFromAPressBesideTheItems)
{
    struct Frame : ui::InputCapture {
        Frame(ui::UI_Node* node, std::vector<std::string>& heard)
            : InputCapture(node, ui::MakePress())
            , mHeard(heard)
        {
        }
        bool DoMouseEvent(ui::MouseEvent const& event) override
        {
            return event.IsAction(ui::PointerEvent::kActionMove);
        }
        void End() override { mHeard.push_back(HasBeenCancelled() ? "cancelled" : "selected"); }

        std::vector<std::string>& mHeard;
    };
    auto const grid = ShowGrid(6);
    // The capture begins within the call for the press, so the grid must leave it alone and start
    // no drag of its own.
    grid->onPress = [&](int position) {
        if (position == 0)
            manager.BeginInputCapture(new Frame(grid.get(), heard));
    };
    DragOver(*grid, {{125, 150}, {25, 20}});
    desk.Release(VK_LBUTTON);
    EXPECT_THAT(PopHeard(), ElementsAre("left 0 at 125,150", "selected"));
}

TEST_F(UI_GridControlTest, ADragScrollsOnWhileTheMouseRestsBelow)
{
    auto const grid = ShowGrid(26, {175, 80});
    DragOver(*grid, {{25, 20}, {25, 100}});
    desk.Advance(3000);
    desk.Release(VK_LBUTTON);
    // The mouse rests 20 below the view. An index above 20 is position 22 or later, in the last
    // two of nine rows.
    EXPECT_GT(grid->GetLetters().find('A'), 20u);
}

TEST_F(UI_GridControlTest, ADragKeepsItsItemWhenOthersGo)
{
    auto const grid = ShowGrid(6);
    DragOver(*grid, {{75, 20}, {125, 20}});
    EXPECT_EQ(grid->GetLetters(), "ACBDEF");
    // Without A and E the order is C, B, D, F, and the fourth cell then takes B to the end.
    grid->RemoveItem(1);
    grid->RemoveItem(4);
    MoveTo(*grid, {25, 60});
    EXPECT_EQ(grid->GetLetters(), "CDFB");
    // B started at 2, but A before it has gone, so its place is now 1.
    manager.EndInputCapture(/*cancel=*/true);
    EXPECT_EQ(grid->GetLetters(), "BCDF");
    desk.Release(VK_LBUTTON);

    // Pressing C removes B, which brings C to 1 before it is dragged. It must still be C that goes
    // to 3.
    grid->onPress = [&](int) { grid->RemoveItem(1); };
    DragOver(*grid, {{75, 20}, {125, 20}});
    EXPECT_EQ(grid->GetLetters(), "DFC");
    grid->RemoveItem(3); // the item itself
    MoveTo(*grid, {25, 20});
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(grid->GetLetters(), "DF");

    grid->onPress = [&](int) { // as with a host who marks the pressed one
        grid->RemoveAllItems();
        grid->Fill(4);
    };
    Click(*grid, {25, 20});
    desk.Advance(1000); // or the next press would go after the item
    DragOver(*grid, {{25, 20}, {75, 20}});
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(grid->GetLetters(), "BACD") << "dragged though the press filled the grid anew";
}

TEST_F(UI_GridControlTest, ADragGoesOnWhenTheHostFillsTheGridAnew)
{
    // Fill brings the old addresses again and Read makes new records, so the drag can't rely on
    // the address alone. With rests there is no move after the filling, and the release must still
    // give the dragged order.
    for (bool const makesRecords : {false, true}) {
        for (bool const rests : {false, true}) {
            SCOPED_TRACE(testing::Message() << makesRecords << rests);
            auto const grid = ShowGrid(0);
            auto const fill = [&] {
                grid->RemoveAllItems();
                makesRecords ? grid->Read(6) : grid->Fill(6);
            };
            fill();
            DragOver(*grid, {{25, 20}, {75, 20}, {75, 60}});
            fill();
            if (!rests)
                MoveTo(*grid, {76, 60});
            heard.clear();
            desk.Release(VK_LBUTTON);
            EXPECT_THAT(PopHeard(), ElementsAre("BCDEAF"));

            DragOver(*grid, {{25, 20}, {75, 20}});
            // B was dragged from 1 to 2, as the order was BCDEAF. The new list has it at 2 anyway,
            // and the cancel must leave that list as the host made it instead of putting B at 1.
            fill();
            MoveTo(*grid, {125, 20});
            manager.EndInputCapture(/*cancel=*/true);
            desk.Release(VK_LBUTTON);
            EXPECT_EQ(grid->GetLetters(), "ABCDEF");
            content->ChildRemove(grid);
        }
    }
}

TEST_F(UI_GridControlTest, AClickThatScrollsIsNoDrag)
{
    auto const grid = ShowGrid(26, {175, 70});
    // The second row goes from 40 to 80 but the view ends at 70, so the press scrolls by 10. The
    // content moves under a mouse that has hardly moved, which must not change the order.
    grid->onPress = [&](int position) { grid->MakeCellVisible(position); };
    DragOver(*grid, {{75, 50}, {76, 50}});
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(grid->GetLetters(), "ABCDEFGHIJKLMNOPQRSTUVWXYZ");
}

// They have typed a name, and the host puts all in order when he hears of it.
TEST_F(UI_GridControlTest, PeoplePressWhatTheySee)
{
    auto const grid = ShowGrid(26, {175, 80});
    auto const name = Show(new UI_TextEdit, {200, 10, 100, 22});
    name->NotifyWhenChanged(Callback([&] {
        void* const first = grid->GetCellData(1);
        grid->RemoveAllItems();
        grid->Fill(26);
        grid->RemoveItem(1);
        grid->AddItem(first);
    }));
    for (auto const* const pressed : {"left 1 at 25,20", "left 26 at 75,60"}) {
        Click(*name, {10, 10});
        desk.Type(L"Z");
        // People see B at 75 and A at 25. Then A goes to the end: B is 1, and its press is told at
        // 75 - 50 = 25. A is 26, in the second column, and the grid scrolls to it, which puts its
        // row at 40 in view and the press at 40 + 20 = 60.
        Click(*grid, {pressed[5] == '1' ? 75.f : 25.f, 20});
        EXPECT_THAT(PopHeard(), ElementsAre(pressed));
        grid->RemoveAllItems();
        grid->Fill(26);
        grid->MakeCellVisible(1);
    }
}

TEST_F(UI_GridControlTest, PeoplePressWhatTheySeeInAPanelThatSortsItAsTheyCome)
{
    auto const grid = ShowGrid(6);
    bool isSorted = false;
    ui::UI_NodeManager::AddAndRemoveMouseEventFilterNode const filter(&manager, content.get());
    content->UI_AddCustomPreMouseEventFunction(
        Callback([&](ui::UI_Node*, ui::MouseEvent const& event, bool&) {
            // Sorts on the first press only, when the press is already on its way but has not
            // reached the grid. B, which people see at 75, is then the first item.
            if (event.IsAction(ui::PointerEvent::kActionDown) && !std::exchange(isSorted, true)) {
                void* const first = grid->GetCellData(1);
                grid->RemoveItem(1);
                grid->AddItem(first);
            }
            return false;
        }));
    Click(*grid, {75, 20});
    EXPECT_THAT(PopHeard(), ElementsAre("left 1 at 25,20"));
}

TEST_F(UI_GridControlTest, PeoplePressWhatTheySeeThoughItIsMadeAnew)
{
    auto const grid = ShowGrid(0, {175, 80});
    grid->Read(26);
    auto const name = Show(new UI_TextEdit, {200, 10, 100, 22});
    // All records are new and in the same order, so no old address helps. The press has to count
    // for the place it was made at.
    name->NotifyWhenChanged(Callback([&] { grid->Read(26); }));
    Click(*name, {10, 10});
    desk.Type(L"Z");
    Click(*grid, {75, 20});
    EXPECT_THAT(PopHeard(), ElementsAre("left 2 at 75,20"));
}

// The host puts another one in front as he hears what they typed.
TEST_F(UI_GridControlTest, AnItemThatMovesAsPeoplePressItLandsWhereTheyLetGo)
{
    auto const grid = ShowGrid(8, {400, 80});
    auto const name = Show(new UI_TextEdit, {10, 200, 100, 22});
    name->NotifyWhenChanged(Callback([&] {
        void* const last = grid->GetCellData(8);
        grid->RemoveAllItems();
        grid->AddItem(last);
        grid->Fill(7);
    }));
    Click(*name, {10, 10});
    desk.Type(L"Z");
    // C is seen at 125 but lies in the fourth cell once H is in front. The move to 175 therefore
    // changes nothing, and the one to 275 takes C to the sixth cell.
    DragOver(*grid, {{125, 20}, {175, 20}, {275, 20}});
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(grid->GetLetters(), "HABDECFG");
}

TEST_F(UI_GridControlTest, TheItemThatAHostNamesIsInViewFromTheFirstSizeOn)
{
    boost::intrusive_ptr<LetterGrid> const grid(new LetterGrid(heard, /*dragReorder=*/false));
    grid->Fill(26);
    // Asked for before the grid has a size, so it has to be remembered. N is the 14th, in the row
    // from 13 to 15, which then comes to the upper edge.
    grid->MakeCellVisible(14);
    Show(grid.get(), {10, 10, 175, 90});
    desk.Run();
    EXPECT_EQ(grid->GetRowInView(), "MNO");
}

TEST_F(UI_GridControlTest, PeopleStayAtWhatTheySeeInOtherSizes)
{
    struct {
        char const* name;
        int width, height;
        float panel = 175;
    } const cases[] = {
        {"larger cells", 80, 70},
        {"smaller ones", 30, 25},
        {"a wider panel", 50, 40, 300},
        {"a narrow one", 50, 40, 80},
    };
    auto const grid = ShowGrid(26, {175, 90});
    grid->MakeCellVisible(18); // below 10 units of the row before
    // Cell width, cell height and panel change one after another between two runs of the desk. The
    // sizes in between must not make the grid lose its place.
    auto const resize = [&](int width, int height, float panel) {
        desk.Run();
        grid->SetCellWidth(width);
        grid->SetCellHeight(height);
        grid->UI_SetLocalRectF({10, 10, panel, 90});
        desk.Run();
        return grid->GetRowInView(12);
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        EXPECT_EQ(grid->GetRowInView(12), "MNO");
        // Other widths put other items into the row, so only M is sure to be in it. Going back
        // must show MNO again, without drifting from case to case.
        EXPECT_THAT(resize(c.width, c.height, c.panel), testing::HasSubstr("M"));
        resize(50, 40, 175);
    }
    EXPECT_EQ(grid->GetRowInView(12), "MNO");
}

TEST_F(UI_GridControlTest, PeopleStayWhereTheyAreInAFolderThatIsReadAgain)
{
    auto const grid = ShowGrid(0, {175, 90});
    grid->Read(20);
    grid->MakeCellVisible(18);
    for (int times = 0; times < 3; ++times) {
        desk.Run();
        // The view stands at 150, where the last 10 units of the row from J to L show. The records
        // are new each time, so the grid has to keep its place without knowing the items.
        grid->Read(20);
        EXPECT_EQ(grid->GetRowInView(), "JKL");
    }
    grid->RemoveItem(13); // the first in whole
    EXPECT_EQ(grid->GetRowInView(), "JKL");
    desk.Run();
    grid->Read(20); // where a file has come
    EXPECT_EQ(grid->GetRowInView(), "JKL");
    desk.Run();
    // One item more than before still counts as the same folder, but six more start at the top.
    grid->Read(26);
    EXPECT_EQ(grid->GetRowInView(), "ABC") << "another folder";
}

TEST_F(UI_GridControlTest, PeopleStayWhereTheyAreWhenTheyDeleteWhatTheySeeFirst)
{
    auto const grid = ShowGrid(26, {175, 90});
    grid->MakeCellVisible(18);
    desk.Run();
    std::vector<void*> items;
    for (int position = 1; position <= 26; ++position)
        items.push_back(grid->GetCellData(position));
    for (auto const* const left : {"NOP", "OPQ", "PQR"}) {
        // Takes away the first item of the row at y = 12, as if people had deleted it. The next
        // one moves up into its place, so M, N and O go in turn while the view stays.
        items.erase(items.begin() + 12);
        grid->RemoveAllItems();
        for (void* const item : items)
            grid->AddItem(item);
        desk.Run();
        EXPECT_EQ(grid->GetRowInView(12), left);
    }
}

// The host frees his records and makes others, which get the addresses of the last ones backwards.
TEST_F(UI_GridControlTest, PeopleStayAndPressWhereTheyAreThoughRecordsChangePlaces)
{
    auto const grid = ShowGrid(0, {175, 90});
    std::string records(20, ' ');
    bool isBackwards = false;
    auto const read = [&] {
        grid->RemoveAllItems();
        for (std::size_t i = 0; i < records.size(); ++i) {
            // Every second time the addresses run backwards, so M gets the one that H had. A grid
            // that trusts addresses would jump to another row or report another item. The text
            // keeps its length, so the addresses stay valid.
            char& record = records[isBackwards ? records.size() - 1 - i : i];
            record = static_cast<char>('A' + i);
            grid->AddItem(&record);
        }
        isBackwards = !isBackwards;
    };
    read();
    grid->MakeCellVisible(15);
    auto const name = Show(new UI_TextEdit, {200, 10, 100, 22});
    name->NotifyWhenChanged(Callback(read));
    for (int times = 0; times < 3; ++times) {
        Click(*name, {10, 10});
        desk.Type(L"Z");
        Click(*grid, {75, 50});
        EXPECT_EQ(grid->GetRowInView(50), "MNO");
        EXPECT_THAT(PopHeard(), ElementsAre("left 14 at 75,50"));
    }
}

TEST_F(UI_GridControlTest, PeopleStayWhereTheyDragAnItem)
{
    auto const grid = ShowGrid(26, {175, 80});
    grid->MakeCellVisible(18);
    desk.Run();
    // The view stands at 160 with M first. Q goes from 17 to 13, and after the new filling one
    // small move must bring it there again without scrolling.
    DragOver(*grid, {{75, 60}, {25, 20}});
    EXPECT_EQ(grid->GetRowInView(), "QMN");
    grid->RemoveAllItems();
    grid->Fill(26);
    MoveTo(*grid, {26, 20});
    EXPECT_EQ(grid->GetRowInView(), "QMN");
    desk.Release(VK_LBUTTON);
}

TEST_F(UI_GridControlTest, HostsMayEndTheGridFromEachCallback)
{
    // Lets go of both references, so the grid may end while its own callback still runs.
    auto const end = [this](boost::intrusive_ptr<LetterGrid>& grid) {
        content->ChildRemove(grid);
        grid = nullptr;
    };
    auto grid = ShowGrid(6);
    grid->onPress = [&](int) { end(grid); };
    // One point only, as the grid has gone after the press and later moves need another node.
    DragOver(*grid, {{75, 20}});
    MoveTo(*content, {130, 30});
    desk.Release(VK_LBUTTON);
    EXPECT_FALSE(manager.HasInputCapture());

    grid = ShowGrid(6);
    grid->onOrder = [&] { end(grid); };
    DragOver(*grid, {{75, 20}, {125, 20}});
    desk.Release(VK_LBUTTON);
    EXPECT_FALSE(grid);

    grid = ShowGrid(6);
    grid->onDraw = [&](int) {
        // The pointer is null after the first cell, so a further call must not end the grid again.
        if (grid)
            end(grid);
    };
    desk.Run();
    EXPECT_FALSE(grid);

    grid = ShowGrid(6);
    // The button is up before the call for the press returns, so no drag may begin after it: no
    // release would come to end it.
    grid->onPress = [&](int) { desk.Release(VK_LBUTTON); }; // as while a dialog is open
    Click(*grid, {75, 20});
    EXPECT_FALSE(manager.HasInputCapture());
}

} // namespace zylui::controls
