/*
 * Drives the header of a tree with three columns by mouse, keys and direct calls, and checks
 * places, widths and sorting. The header knows a column by an ID that begins at 1 and stays with
 * it, the tree by a place that begins at 0 and shifts when columns move. Tests turn positions in
 * the header into screen positions, let the desk act there, and then read back widths or the order
 * of columns and rows. Column moves go through a callback into a list that PopHeard empties.
 */
#include "zylui/lists/UI_MultiColumnTreeHeaderRow.h"

#include "support/TreeTest.h"
#include "zylui/controls/UI_TextButton.h"

namespace zylui::controls {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

// Columns A, B and C, 60 wide each
class HeaderRowTest : public TreeTest {
protected:
    HeaderRowTest()
        : header(new UI_MultiColumnTreeHeaderRow(tree.get()))
    {
        ULong32 id = 0;
        for (wchar_t const* const name : {L"A", L"B", L"C"}) {
            header->SetColumnName(++id, name);
            // The line behind a column takes one more, 59 + 1 = 60, so A, B and C begin at 0, 60
            // and 120, and their lines lie at 59, 119 and 179.
            header->SetColumnWidth(id, 59);
        }
        // A cell says one character of its row's name, picked by place: 1bx says 1 under A, b
        // under B and x under C. A shorter name makes at throw.
        tree->SetCellSortDataFunction(Callback([this](TreeRowP row, ULong32 column) {
            std::string const& name = names[row.get()];
            return UTF16String(1, static_cast<wchar_t>(name.at(column)));
        }));
        tree->SetColumnMovedCallback(Callback([this](auto...) { heard.push_back(GetColumns()); }));
    }

    std::string GetColumns() const
    {
        std::string text;
        for (ULong32 i = 0; i < header->GetCountOfColumns(); ++i)
            text += static_cast<char>(header->GetColumnName(header->GetColumnAt(i)).at(0));
        return text;
    }
    void Drag(float from, float to)
    {
        desk.Advance(1000); // or it would be a double click
        desk.Drag(OnScreen(*header, {from, 10}), OnScreen(*header, {to, 10}));
    }

    // Keeps the header alive when a test takes it off the tree or lets the tree go.
    boost::intrusive_ptr<UI_MultiColumnTreeHeaderRow> header;
};

} // namespace

// An ID of 0 asks for the lowest free one, and inserting behind column 0 means the front. D gets
// 4; once E has asked for 6, F gets 5 and G skips to 7. A call that fails answers 0, which is no
// column's ID.
TEST_F(HeaderRowTest, ColumnsComeAndGo)
{
    EXPECT_EQ(header->InsertColumn(L"D", 0, 0), 4u);
    EXPECT_EQ(tree->GetColumnWidth(0), 70);
    EXPECT_EQ(tree->GetColumnWidth(3), 59);
    EXPECT_EQ(header->InsertColumn(L"E", 1, 6), 6u);
    EXPECT_EQ(header->AppendColumn(L"F", 0), 5u);
    EXPECT_EQ(header->AppendColumn(L"G", 0), 7u);
    EXPECT_EQ(header->AppendColumn(L"H", 6), 0u) << "taken";
    EXPECT_EQ(header->InsertColumn(L"H", 99, 0), 0u) << "behind no column";
    EXPECT_EQ(GetColumns(), "DAEBCFG");
    header->RemoveColumn(1);
    header->RemoveColumn(99);
    EXPECT_EQ(GetColumns(), "DEBCFG");
    EXPECT_EQ(header->GetSortColumn(), 4u);
    EXPECT_EQ(tree->GetNumberOfColumns(), 6u);
    // A place beyond the last means the end: DEBCFG becomes DGEBCF, then D goes behind F and takes
    // its width of 70 along.
    header->MoveColumn(7, 1, true);
    header->MoveColumn(4, 99, true);
    EXPECT_EQ(GetColumns(), "GEBCFD");
    EXPECT_EQ(tree->GetColumnWidth(5), 70);
    while (header->GetCountOfColumns() > 0)
        header->RemoveColumn(header->GetColumnAt(0));
    EXPECT_EQ(header->GetSortColumn(), 0u);
    ULong32 const only = header->AppendColumn(L"Z", 0);
    EXPECT_EQ(header->GetSortColumn(), only);
}

// A click on another title keeps the direction, and one on the same title turns it round. So B
// goes up, then down, and A begins downwards. The two quick clicks count one by one: B up, then
// down.
TEST_F(HeaderRowTest, AClickSorts)
{
    for (char const* const name : {"1bx", "2cy", "3Az"})
        Append(name);
    Click(*header, {90, 10});
    EXPECT_EQ(GetOpened(), "3Az 1bx 2cy");
    Click(*header, {90, 10});
    EXPECT_EQ(GetOpened(), "2cy 1bx 3Az");
    Click(*header, {30, 10});
    EXPECT_EQ(GetOpened(), "3Az 2cy 1bx");
    Drag(30, 38); // a shaky click
    EXPECT_EQ(GetOpened(), "1bx 2cy 3Az");
    desk.Click(OnScreen(*header, {90, 10}), 2); // two quick ones
    EXPECT_EQ(GetOpened(), "2cy 1bx 3Az");

    // In a busy program the release is there before the press was seen.
    desk.Advance(1000);
    // Both messages wait in the queue when the press is dispatched by hand. The button is up by
    // then, so a header that asked for its state instead of waiting for the release would miss the
    // click.
    desk.Later([this] {
        desk.Hold(VK_LBUTTON);
        desk.Release(VK_LBUTTON);
    });
    MSG press;
    GetMessageW(&press, nullptr, 0, 0);
    DispatchMessageW(&press);
    desk.Run();
    EXPECT_EQ(GetOpened(), "3Az 1bx 2cy");
}

// Such as one that opens the menu of all columns
TEST_F(HeaderRowTest, AButtonOfTheHostIsSeenBehindTheTitles)
{
    auto const before = GetPicture();
    Add<UI_TextButton>(*header, {182, 2, 16, 16});
    EXPECT_TRUE(GetPicture() != before);
}

// Small and capital letters count the same, so 2bx and 1Bx are equal. Turning the direction moves
// 3ax to the end but must not swap those two, as reversing the whole list would.
TEST_F(HeaderRowTest, RowsThatSayTheSameKeepTheirOrder)
{
    for (char const* const name : {"2bx", "3ax", "1Bx"})
        Append(name);
    Click(*header, {90, 10});
    EXPECT_EQ(GetOpened(), "3ax 2bx 1Bx");
    Click(*header, {90, 10});
    EXPECT_EQ(GetOpened(), "2bx 1Bx 3ax");
}

TEST_F(HeaderRowTest, HostsMayKeepAnOrderOfTheirOwn)
{
    tree->SetRowSortingFunction(nullptr);
    for (char const* const name : {"2cy", "1bx"})
        Append(name);
    tree->LayoutAfterInsertRow(nullptr, /*noSort=*/false);
    Click(*header, {90, 10});
    EXPECT_EQ(GetOpened(), "2cy 1bx");
    header->ShowSortIndicator(false);
    EXPECT_TRUE(IsUpToDate());
}

// A title goes before the column it is dropped on: C on A gives CAB, A on C gives BAC, and A on B
// stays where it is, so nothing is reported. If the first must stay, C dropped on A lands behind
// it instead.
TEST_F(HeaderRowTest, TitlesAreDraggedToTheirPlace)
{
    struct {
        char const* name;
        float from, to;
        char const* columns; // null: none moves
        bool first = true; // may move
    } const cases[] = {
        {"to the front", 150, 10, "CAB"},
        {"beyond the front", 150, -5, "CAB"},
        {"to the end", 30, 190, "BCA"},
        {"onto the right neighbour", 30, 90, nullptr},
        {"onto the column after it", 30, 150, "BAC"},
        {"onto itself", 30, 50, nullptr},
        {"the first, which must stay", 30, 190, nullptr, false},
        {"before the first, which must stay", 150, 10, "ACB", false},
        {"beyond the first, which must stay", 150, -5, nullptr, false},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        header->SetAllowColumnMovingByUser(true, c.first);
        Drag(c.from, c.to);
        if (c.columns)
            EXPECT_THAT(PopHeard(), ElementsAre(c.columns));
        else
            EXPECT_THAT(PopHeard(), IsEmpty());
        // Brings back ABC by putting C, B and A to the front in turn. The last argument keeps
        // these moves from the callback, or the next case would hear them.
        for (ULong32 const id : {3, 2, 1})
            header->MoveColumn(id, 0, true);
    }
    header->SetAllowColumnMovingByUser(false, true);
    Drag(150, 10);
    EXPECT_THAT(PopHeard(), IsEmpty());
}

TEST_F(HeaderRowTest, ColumnsAreResizedByTheLineBehindThem)
{
    // The press is one beside the line at 119 and still takes hold of it. The width grows by the
    // way of the mouse, 59 + 20 = 79.
    Drag(118, 138);
    EXPECT_EQ(header->GetColumnWidth(2), 79);
    Drag(138, 0);
    EXPECT_EQ(header->GetColumnWidth(2), 10);
    header->SetColumnAllowedMinimumWidth(2, 0);
    Drag(70, 0);
    EXPECT_EQ(header->GetColumnWidth(2), 0);
    // The line of the closed column lies at 60, right beside that of the first at 59. The press
    // must go to the closed one, or it could not be opened again.
    Drag(60, 119); // and open again
    EXPECT_EQ(header->GetColumnWidth(2), 59);

    MoveTo(*header, {118, 10});
    desk.Hold(VK_LBUTTON);
    MoveTo(*header, {150, 10});
    EXPECT_EQ(header->GetColumnWidth(2), 91);
    desk.Press(VK_ESCAPE);
    desk.Release(VK_LBUTTON);
    EXPECT_EQ(header->GetColumnWidth(2), 59);

    // These are places, not IDs. Escape has to give back the widths of the columns that made room,
    // too, not just that of the dragged one.
    tree->SetAutoResizableColumns({0, 1, 2}); // which make room for the one that is dragged
    float const width = header->GetColumnWidth(1);
    MoveTo(*header, {width, 10});
    desk.Hold(VK_LBUTTON);
    MoveTo(*header, {width + 30, 10});
    EXPECT_LT(header->GetColumnWidth(3), width);
    desk.Press(VK_ESCAPE);
    desk.Release(VK_LBUTTON);
    for (ULong32 const column : {1, 2, 3})
        EXPECT_EQ(header->GetColumnWidth(column), width);
    tree->ClearAutoResizeableColumns();
    for (ULong32 const column : {1, 2, 3})
        header->SetColumnWidth(column, 59);

    header->SetHiddenColumnSeparators({2});
    Drag(118, 138);
    EXPECT_EQ(header->GetColumnWidth(2), 59);
    header->SetAllowColumnResizingByUser(true, false);
    Drag(58, 78);
    EXPECT_EQ(header->GetColumnWidth(1), 59);
}

TEST_F(HeaderRowTest, AWidthStaysForAnOwnerWhoMakesTheTreeAnewForIt)
{
    std::vector<float> widths;
    // The tree leaves the window in the middle of the drag. One entry of 59 + 7 = 66 shows that
    // the width is set before the owner hears of it, and that neither the removal nor the release
    // reports another.
    tree->SetColumnResizedCallback(Callback([&](ULong32 column, float) {
        widths.push_back(tree->GetColumnWidth(column));
        content->ChildRemove(tree);
    }));
    POINT const line = OnScreen(*header, {59, 10});
    desk.MoveTo(line);
    desk.Hold(VK_LBUTTON);
    desk.MoveTo({line.x + 7, line.y});
    desk.Release(VK_LBUTTON);
    EXPECT_THAT(widths, ElementsAre(66));
}

TEST_F(HeaderRowTest, AnOwnerMayLetTheNextColumnMakeRoom)
{
    // The owner gets the width from before the change and hands the difference on: at the first
    // step 59 + 59 - 64 = 54.
    tree->SetColumnResizedCallback(Callback([&](ULong32 column, float before) {
        if (column == 0)
            tree->SetColumnWidth(1, tree->GetColumnWidth(1) + before - tree->GetColumnWidth(0));
    }));
    MoveTo(*header, {59, 10});
    desk.Hold(VK_LBUTTON);
    for (float const way : {5.f, 10.f, 30.f, 20.f}) {
        MoveTo(*header, {59 + way, 10});
        EXPECT_EQ(header->GetColumnWidth(1), 59 + way);
        EXPECT_EQ(header->GetColumnWidth(2), 59 - way);
    }
    desk.Press(VK_ESCAPE);
    desk.Release(VK_LBUTTON);
    for (ULong32 const column : {1, 2, 3})
        EXPECT_EQ(header->GetColumnWidth(column), 59);
}

TEST_F(HeaderRowTest, ItDoesNotMatterByWhichWayALineIsDragged)
{
    auto const getWidths = [this] {
        return std::vector{
            tree->GetColumnWidth(0), tree->GetColumnWidth(1), tree->GetColumnWidth(2)};
    };
    // The columns begin at 59, 59 and 79, which fill the 200 with their three lines. A way of 30
    // comes from the last alone, 79 - 30 = 49, or is halved between two, 59 - 15 = 44 and 79 - 15
    // = 64. The detour to 150 asks for more than they have and must leave no trace.
    for (auto const& [sharing, widths] :
        {std::pair(std::vector<ULong32>{0, 2}, std::vector{89.f, 59.f, 49.f}),
            std::pair(std::vector<ULong32>{1, 2}, std::vector{89.f, 44.f, 64.f})}) {
        tree->ClearAutoResizeableColumns();
        for (ULong32 const column : {1, 2, 3})
            header->SetColumnWidth(column, 59);
        header->SetColumnWidth(3, 79);
        tree->SetAutoResizableColumns(sharing);
        MoveTo(*header, {59, 10});
        desk.Advance(1000);
        desk.Hold(VK_LBUTTON);
        for (float const way : {5.f, 10.f, 150.f, 30.f})
            MoveTo(*header, {59 + way, 10});
        EXPECT_EQ(getWidths(), widths) << "the line stays under the mouse, and the others share";
        MoveTo(*header, {59, 10});
        desk.Release(VK_LBUTTON);
        EXPECT_EQ(getWidths(), std::vector({59.f, 59.f, 79.f}));
    }
}

// Wherever it lies
TEST_F(HeaderRowTest, AColumnThatTakesUpTheRoomGoesOnWithThat)
{
    struct {
        char const* name;
        std::function<void()> change;
    } const changes[] = {
        {"moved", [&] { Drag(30, 90 + 59); }},
        {"one comes before it", [&] { header->InsertColumn(L"D", 0, 0); }},
        {"one before it goes", [&] { header->RemoveColumn(header->GetColumnAt(0)); }},
    };
    tree->SetAutoResizableColumns({0});
    for (auto const& change : changes) {
        SCOPED_TRACE(change.name);
        tree->UI_SetLocalRectF({10, 10, 500, 191});
        change.change();
        // Widths are kept by ID because places shift. Of all columns, the one with ID 1 must give
        // the whole 50 between 500 and 450.
        std::map<ULong32, float> widths;
        for (ULong32 i = 0; i < header->GetCountOfColumns(); ++i)
            widths[header->GetColumnAt(i)] = header->GetColumnWidth(header->GetColumnAt(i));
        tree->UI_SetLocalRectF({10, 10, 450, 191});
        for (auto const& [columnID, width] : widths)
            EXPECT_EQ(header->GetColumnWidth(columnID), columnID == 1 ? width - 50 : width);
    }
}

TEST_F(HeaderRowTest, ADoubleClickFitsAColumn)
{
    TreeRowP const row = Append("1bx");
    Append("2cy", row);
    header->SetColumnBestFitWidthCallback(Callback([](ULong32) { return 80.f; }));
    desk.Click(OnScreen(*header, {58, 10}), 2);
    EXPECT_EQ(header->GetColumnWidth(1), 80 + 40 + 2); // two levels

    // The tree goes away while the header waits for the answer, so the header cannot count on its
    // tree after the call.
    header->SetColumnBestFitWidthCallback(Callback([this](ULong32) {
        content->ChildRemove(tree);
        tree = nullptr;
        return 80.f;
    }));
    header->ResizeColumnToFitContents(1); // touches nothing that is gone
}

// C and B are left on the screen in this order, yet child 0 is B, since children follow their IDs.
// B lies 60 from the left, behind C and its line.
TEST_F(HeaderRowTest, AssistiveProgramsKnowColumnsByTheirID)
{
    header->RemoveColumn(1);
    header->MoveColumn(3, 0, true);
    accessibility::AccessibleObject* column = nullptr;
    ASSERT_TRUE(header->Acc_GetChildFromIndex(0, &column));
    UTF16String name;
    EXPECT_TRUE(column->Acc_GetName(name));
    EXPECT_EQ(name, L"B");
    RectT<Long32> all, place; // which the mouse goes to when people ask their reader for it
    header->Acc_GetGlobalLocation(all);
    EXPECT_TRUE(column->Acc_GetGlobalLocation(place));
    EXPECT_EQ(place, RectT<Long32>(all.Left() + 60, all.Top(), 60, 20));
    column->Acc_DoDefaultAction();
    column->Acc_DoDefaultAction();
    EXPECT_EQ(header->GetSortColumn(), 2u);
    EXPECT_FALSE(header->Acc_GetChildFromIndex(2, &column));
}

TEST_F(HeaderRowTest, AHeaderComesAndGoes)
{
    auto const getTop = [&] { return tree->GetScrollView()->UI_GetLocalRectF(true).Top(); };
    EXPECT_EQ(getTop(), 20);
    EXPECT_EQ(header->UI_GetLocalRectF(true), RectT<float>(0, 0, 200, 20));
    tree->SetHeaderRow(nullptr);
    EXPECT_EQ(getTop(), 1);
    EXPECT_EQ(header->UI_GetParentNode(), nullptr);
    tree->SetHeaderRow(header);
    content->ChildRemove(tree);
    tree = nullptr;
    EXPECT_EQ(header->GetParentTree(), nullptr);
    header->SetSortDirection(false);
    EXPECT_EQ(header->GetColumnWidth(1), 0);
}

} // namespace zylui::controls
