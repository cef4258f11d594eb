/*
 * Derives from trees, rows and the walk over rows as a host would, and checks that the overrides
 * are called at the right time and that their answers count. A fixture template swaps the tree of
 * the base fixture for one of the derived type, and the tests fill it, let the desk press keys or
 * drag, and compare the rows afterwards. Rows are named by their places, so a text such as 1 2 0
 * shows where each one went. Overrides mostly call their base and add a rule or a note of what
 * they heard.
 */
#include "support/DropArea.h"
#include "support/TreeTest.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/lists/IterateOpenedRows.h"
#include "zylui/lists/UI_MultiColumnTreeHeaderRow.h"
#include "zylui/lists/UI_MultiColumnTreeInnerView.h"
#include "zylui/sliders/UI_ScrollBar.h"
#include "zylui/ui/KeyboardEvent.h"
#include "zylui/ui/OS_ReceiveData.h"

#include <stdexcept>

// What hosts do who derive from trees and their rows
namespace zylui::controls {

using ::testing::ElementsAre;

namespace {

struct HostTree : UI_MultiColumnTree {
    HostTree()
        : UI_MultiColumnTree(3)
    {
    }
    // Names that hosts have for things of their own
    struct Row {
        int clip;
    };
    enum class Color { kRed };
};

// In narrow columns, with rows that are named by their places
template <class Tree> class HostTreeTest : public TreeTest {
protected:
    // Takes out the tree that is there and puts one of the derived type in its place. Both
    // pointers lead to the same object, and own also gives access to what the subclass adds. Init
    // comes before the columns are set, and through it a subclass builds its own parts.
    HostTreeTest()
    {
        content->ChildRemove(tree);
        tree = own = Show(new Tree, {10, 10, 200, 191});
        tree->Init(Flags<ULong32>());
        for (ULong32 column = 0; column < 3; ++column)
            tree->SetColumnWidth(column, 40);
        tree->SetWantsKeyboardFocus(true);
        tree->SetSupportMultipleSelections(true);
        tree->SetSupportUserSelectableCells(true);
    }
    void Fill(int count)
    {
        for (int i = 0; i < count; ++i)
            Append(std::to_string(i));
        tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
        Paint();
    }
    // Rows follow each other every 19, and 60 lies in the second column, which goes from 41 to 81.
    // The default of 9 hits the middle of a row, and 17 its lower edge, where a drop goes between
    // rows.
    POINT At(int row, float inRow = 9) const
    {
        return OnScreen(*tree->GetContentView(), {60, 19 * static_cast<float>(row) + inRow});
    }
    // The row goes first, because selecting it clears the selected cell.
    void SelectCell(ULong32 row, ULong32 column)
    {
        tree->SelectRow(tree->GetRow(row), /*exclusive=*/true, /*silent=*/true, true);
        tree->SelectCell(column, /*silent=*/true, nullptr);
    }
    std::string GetSelectedCell() const
    {
        return GetSelected() + "/" + std::to_string(tree->GetSelectedCellOfSelectedRow());
    }

    boost::intrusive_ptr<Tree> own;
};

// Has a search field above the rows, and hears of each layout.
struct SearchTree : HostTree {
    void Init(Flags<ULong32> options) override
    {
        HostTree::Init(options);
        search = new ui::UI_SubView;
        ChildPushBack(search);
    }
    // Places the scroll view without the base, 30 lower and 30 less high, to leave room for the
    // field. The check is for a call that comes before there is a scroll view.
    void UpdateSize(RectT<float> const& bounds) override
    {
        if (GetScrollView())
            GetScrollView()->UI_SetLocalRectF(
                {bounds.Left(), bounds.Top() + 30, bounds.Width(), bounds.Height() - 30});
    }
    // The field is made after the base's Init, so a layout from within that Init would fail here.
    void LayoutRows() override
    {
        EXPECT_TRUE(search);
        HostTree::LayoutRows();
    }
    boost::intrusive_ptr<ui::UI_SubView> search;
};
using SearchTreeTest = HostTreeTest<SearchTree>;

} // namespace

TEST_F(SearchTreeTest, PeopleScrollToTheRowsWhereverASubclassPutsThem)
{
    Fill(50);
    EXPECT_EQ(tree->GetScrollView()->GetScrollBarY()->GetExtent().second, 50 * 19);
    tree->SetRowHasCustomChild(tree->GetRow(0), /*hasCustomChild=*/true, 40);
    tree->SetColumnWidth(0, 300);
    Paint();
    // The child of a row spans all columns and their three lines, 383, although the tree is just
    // 200 wide.
    EXPECT_EQ(tree->GetRow(0)->GetCustomChild()->UI_GetLocalRectF(true).Width(), 300 + 2 * 40 + 3);
}

// Drags

namespace {

struct DraggedTree : HostTree {
    void GetRowsBeingDragged(
        std::vector<unsigned char> const& bytes, std::vector<UI_MultiColumnTreeRow*>& rows) override
    {
        // The base finds the rows first, and the locked one is then taken out of its answer. If
        // none is left, nothing moves.
        HostTree::GetRowsBeingDragged(bytes, rows);
        rows.erase(std::remove(rows.begin(), rows.end(), locked.get()), rows.end());
    }
    bool IsDropValid(DropSupportData const&, std::vector<UI_MultiColumnTreeRow*> const&) override
    {
        ++asked;
        return true; // a rule of its own, which leaves it to the tree that no row can lie in itself
    }
    TreeRowP locked;
    int asked = 0;
};

class DraggedTreeTest : public HostTreeTest<DraggedTree> {
protected:
    DraggedTreeTest()
    {
        tree->SetSupportDragOverRow(true);
        // Both callbacks answer false, which leaves the moving of rows to the tree itself.
        tree->SetSelectedRowsBeingDraggedCallback(Callback([](auto const&) { return false; }));
        tree->SetDropSupportCallback(Callback([](auto, auto*) { return false; }));
        Fill(4);
    }
    DropArea const dropArea{window};
};

} // namespace

TEST_F(DraggedTreeTest, ASubclassSaysWhichRowsGoAndNoneIsLost)
{
    Append("in it", tree->GetRow(0));
    tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
    Paint();
    desk.Drag(At(0), At(1));
    EXPECT_EQ(GetOpened(), "0 .in it 1 2 3");
    own->locked = tree->GetRow(0);
    desk.Advance(1000);
    desk.Drag(At(0), At(3, 17));
    EXPECT_EQ(GetOpened(), "0 .in it 1 2 3");
    own->locked = nullptr;
    desk.Advance(1000);
    desk.Drag(At(0), At(3, 17));
    EXPECT_EQ(GetOpened(), "1 2 0 .in it 3");
}

// Such as a file, of which a subclass knows no row
TEST_F(DraggedTreeTest, NobodyIsAskedWhereRowsMayGoWhenNoneAreDragged)
{
    datatransfer::OS_ReceiveData file;
    // The data holds no rows, so the drop is refused before the subclass is asked.
    Long32 effect = 0;
    tree->UI_HandleDragEnter({60, 10}, file, effect);
    tree->UI_HandleDragOver({60, 10}, file, effect);
    EXPECT_FALSE(tree->UI_HandleDrop({60, 10}, file, effect));
    EXPECT_EQ(own->asked, 0);
}

// Who puts a clip into another one, in a list without levels
TEST_F(DraggedTreeTest, OwnersHearAtTheDropWhichRowItIsOn)
{
    tree->SetAllowChildren(false);
    tree->SetDropSupportCallback(Callback([this](auto action, auto* data) {
        // The callback is also asked while the mouse moves. It notes and accepts just the drop
        // itself, so one entry is expected.
        if (action == UI_MultiColumnTree::Drop)
            heard.push_back(data->overRow ? names[data->overRow.get()] : "none");
        return action == UI_MultiColumnTree::Drop;
    }));
    desk.Drag(At(0), At(2));
    EXPECT_THAT(PopHeard(), ElementsAre("2"));
}

// Keys

namespace {

// Return leads from an editor to the last cell, and no key leads out of a group of rows.
struct KeyTree : HostTree {
    bool UI_DoKeyboardEvent(UI_Node* target, ui::KeyboardEvent const& event) override
    {
        // The target is where the key went, so its parents tell whether it came from an editor.
        // Any other key, and the release of Return, goes on to the base.
        bool const isInEditor = ui::FindParentNodeOfType<UI_TextEdit>(target, /*allowNull=*/true);
        if (!isInEditor || !event.IsActionKeyDown() || !event.CompareCode(ui::kKeyCodeEnter))
            return HostTree::UI_DoKeyboardEvent(target, event);
        SelectCell(2, /*silent=*/false, nullptr);
        return true;
    }
    // Answering null makes a row look like the last one, though more rows follow.
    TreeRowP GetNextOpenedRow(TreeRowP row) override
    {
        return row == lastOfGroup ? nullptr : HostTree::GetNextOpenedRow(row);
    }
    TreeRowP lastOfGroup;
};
using KeyTreeTest = HostTreeTest<KeyTree>;

} // namespace

TEST_F(KeyTreeTest, ASubclassSaysWhereKeysLead)
{
    Fill(4);
    SelectCell(0, 1);
    Add<UI_TextEdit>(*tree->GetRow(0)->GetCellView(1), {0, 0, 40, 18})
        ->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Press(VK_RETURN);
    EXPECT_EQ(GetSelectedCell(), "0/2");

    // Row 1 now ends its group. Return has no row to go down to and stays, and Tab goes around
    // within the row, from cell 2 to cell 0.
    own->lastOfGroup = tree->GetRow(1);
    SelectCell(1, 2);
    tree->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Press(VK_RETURN);
    EXPECT_EQ(GetSelectedCell(), "1/2");
    desk.Press(VK_TAB);
    EXPECT_EQ(GetSelectedCell(), "1/0");
    own->lastOfGroup = nullptr;
    SelectCell(3, 2);
    desk.Press(VK_TAB); // around
    EXPECT_EQ(GetSelectedCell(), "0/0");
}

// Such as that which leads to the next open film
TEST_F(TreeTest, ThePageAroundHearsControlAndTab)
{
    struct Page : ui::UI_SubView {
        bool UI_DoKeyboardEvent(UI_Node*, ui::KeyboardEvent const& event) override
        {
            // Answers true for the press alone. The release comes when the focus is already in the
            // other tree, and must not count as a second shortcut.
            bool const isMeant = event.IsActionKeyDown()
                && event.CompareShortcut(ui::kKeyCodeTab, Flags<unsigned char>(ui::kModKeyControl));
            if (isMeant)
                next->UI_GainKeyboardFocus(ui::kFocusRestored);
            return isMeant;
        }
        boost::intrusive_ptr<UI_MultiColumnTree> next;
    };
    Append("A");
    tree->SetWantsKeyboardFocus(true);
    auto const page = Show(new Page, {0, 0, 220, 210});
    // The tree moves into the page so that keys it does not use go up to the page.
    content->ChildRemove(tree);
    page->ChildPushBack(tree);
    page->next = Show(new UI_MultiColumnTree, {250, 10, 50, 50});
    page->next->SetWantsKeyboardFocus(true);
    for (int times = 0; times < 2; ++times) { // letting go of the key leads nowhere
        tree->UI_GainKeyboardFocus(ui::kFocusRestored);
        desk.Press(VK_TAB, {VK_CONTROL});
        EXPECT_TRUE(page->next->UI_HasKeyboardFocus(true));
    }
}

// Rows

namespace {

using MoreTreeTest = HostTreeTest<HostTree>;

} // namespace

TEST_F(MoreTreeTest, ASubclassMakesItsColumnsAndRowsInItsConstructor)
{
    struct ClipTree : UI_MultiColumnTree {
        ClipTree()
            : UI_MultiColumnTree(0)
        {
            // All this runs before Show has the pointer, so nobody outside holds the tree yet.
            // Init comes first, as the header and the row need a tree that is set up.
            Init(Flags<ULong32>());
            auto* const header = new UI_MultiColumnTreeHeaderRow(this); // which the tree keeps
            for (wchar_t const* const name : {L"Name", L"Size"})
                header->AppendColumn(name, 0);
            SelectRow(CreateAndAppendRow(nullptr, /*noLayout=*/false, /*isOpen=*/true),
                /*exclusive=*/true, /*silent=*/false, /*clearCellSelection=*/true);
        }
    };
    auto const clips = Show(new ClipTree, {10, 10, 200, 191});
    EXPECT_EQ(clips->GetNumberOfColumns(), 2u);
    EXPECT_TRUE(clips->IsRowSelected(clips->GetRow(0)));
}

TEST_F(MoreTreeTest, HostsGoThroughACopyOfTheRows)
{
    TreeRowP const a = Append("A");
    Append("B", a);
    Append("C", a);
    Append("D");
    // Both lists are copies. Removing rows while going through the live children would change the
    // list under the loop, whereas these keep their two and four entries, with C still at index 2.
    auto const opened = tree->GetOpenedRows();
    auto const inside = a->GetChildRows();
    for (TreeRowP const& row : inside)
        tree->RemoveRow(row, /*topLevelOnly=*/false, /*noLayout=*/true);
    EXPECT_EQ(GetOpened(), "A D");
    EXPECT_EQ(inside.size(), 2u);
    EXPECT_EQ(opened.Find(inside[1].get()), 2u);
    EXPECT_EQ(names[opened.back().get()] + names[opened.rbegin()->get()], "DD");
}

// Such as from the available columns to those that are shown
TEST_F(MoreTreeTest, ARowGoesFromOneTreeToAnother)
{
    std::string meters; // of the rows in view, which a host keeps beside them
    // A row that leaves must have been reported before, since erasing a name that is not found
    // would throw. Names end with a comma, hence the 1 added to the size.
    tree->SetRowVisibilityChangedCallback(Callback([&](TreeRowP const& row) {
        if (row->HasCellViews())
            meters += names[row.get()] + ",";
        else
            meters.erase(meters.find(names[row.get()] + ","), names[row.get()].size() + 1);
    }));
    Fill(2);
    TreeRowP const row = tree->GetRow(0);
    Append("in it", row);
    tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
    Paint();
    EXPECT_EQ(meters, "0,1,in it,");
    auto const other = Show(new HostTree, {220, 10, 150, 191});
    other->Init(Flags<ULong32>());
    // A row lies in one tree at a time, so appending answers -1 until the first tree has let go of
    // it. After that the answer is its index, 0.
    EXPECT_EQ(other->AppendRow(row, nullptr, /*noLayout=*/false), -1) << "it still lies here";
    tree->RemoveRow(row, /*topLevelOnly=*/true, /*noLayout=*/false);
    EXPECT_EQ(other->AppendRow(row, nullptr, /*noLayout=*/false), 0);
    EXPECT_EQ(meters, "1,");
    Paint();
    EXPECT_EQ(AsText(other->GetVisibleRows()), "0 .in it");
    // The child comes along without a call of its own, and the cells of both must now belong to
    // the other tree.
    for (TreeRowP const& each : {row, row->GetChildRow(0)}) {
        ASSERT_TRUE(each->GetCellView(0));
        EXPECT_TRUE(each->GetCellView(0)->UI_IsChildOf(*other));
    }
    EXPECT_EQ(GetVisible(), "1");
}

namespace {

// Puts a picture of each clip into its row, of which one is missing.
struct PictureTree : HostTree {
    void NotifyOfRowVisibilityChanged(TreeRowP row) override
    {
        // Leaves before the count is raised, so four rows give three pictures. The tree has to go
        // on with rows 2 and 3 after the exception.
        if (row == GetRow(1))
            throw std::runtime_error("no such clip");
        ++pictures;
    }
    int pictures = 0;
};
using PictureTreeTest = HostTreeTest<PictureTree>;

} // namespace

TEST_F(PictureTreeTest, ASubclassThatFailsAtOneRowShowsTheOthers)
{
    Fill(4);
    EXPECT_EQ(own->pictures, 3);
    EXPECT_TRUE(tree->GetRow(3)->GetCellView(0));
}

// Its owner has no text for it before he gets it.
TEST_F(MoreTreeTest, NobodyIsAskedAboutARowThatIsJustBeingMade)
{
    int unknown = 0;
    auto const getText = Callback([&](TreeRowP const& row, ULong32) {
        unknown += names.count(row.get()) == 0;
        return UTF16String(L"text");
    });
    tree->SetCellSortDataFunction(getText);
    tree->SetAccessibleCellDataFunction(getText);
    tree->SetSupportNoneSelected(false);
    // The name is stored after the call returns. Sorting, or the selection that a tree without the
    // choice of none makes at once, would ask for a text during the call and be counted as
    // unknown.
    names[tree->CreateAndAppendRow(nullptr, /*noLayout=*/false, /*isOpen=*/true).get()] = "0";
    EXPECT_EQ(GetSelected(), "0");
    EXPECT_EQ(unknown, 0);
}

TEST_F(MoreTreeTest, ReadersHearWhereShiftLeads)
{
    Fill(9);
    std::map<LONG, std::string> rows;
    // Events carry a number and no row, so the unique IDs are gathered first to turn it back into
    // a name.
    for (auto const& row : tree->GetOpenedRows())
        rows[static_cast<LONG>(row->Acc_GetUniqueID())] = names[row.get()];
    std::string last;
    platform::SetWinEventListener([&](DWORD event, HWND, LONG object, LONG) {
        if (event == EVENT_OBJECT_FOCUS)
            last = rows[object];
    });
    desk.Click(At(1));
    for (int const row : {5, 3}) {
        desk.Advance(1000);
        desk.Hold(VK_SHIFT);
        desk.Click(At(row));
        desk.Release(VK_SHIFT);
        EXPECT_EQ(last, std::to_string(row));
    }
    for (auto const& [key, row] : {std::pair(VK_UP, "2"), {VK_END, "8"}, {VK_HOME, "0"}}) {
        desk.Press(key, {VK_SHIFT});
        EXPECT_EQ(last, row);
    }
    // The listener refers to local variables and has to go before the test ends.
    platform::SetWinEventListener(nullptr);
}

// Such as the next page of results
TEST_F(MoreTreeTest, KeysBeginAtTheFirstOfOtherRows)
{
    tree->SetAccessibleCellDataFunction(Callback([this](TreeRowP const& row, ULong32) {
        return UTF16String(1, static_cast<wchar_t>(names.at(row.get())[0]));
    }));
    Fill(9);
    desk.Click(At(5));
    // The keyboard was at row 5. Once its rows are gone, this place must be forgotten, or Down
    // would go on from there instead of going to row 0.
    tree->DeselectAllRows(/*silent=*/false);
    tree->RemoveAllRows(/*silent=*/false);
    Fill(9);
    desk.Press(VK_DOWN);
    EXPECT_EQ(GetSelected(), "0");
}

// Whoever keeps the same columns elsewhere moves that one, too.
TEST_F(MoreTreeTest, AColumnIsThereWhenOwnersHearThatItMovesToTheEnd)
{
    // The width of 10 marks the column. Removing it first moves it from place 0 to the last place,
    // 2, and it must still be there when the callback asks.
    tree->SetColumnWidth(0, 10);
    tree->SetColumnMovedCallback(Callback([this](ULong32, ULong32) {
        heard.push_back(std::to_string(int(tree->GetColumnWidth(2))));
    }));
    tree->RemoveColumn(0);
    EXPECT_THAT(PopHeard(), ElementsAre("10"));
}

namespace {

// A folder, whose files go with it and are found by the path
class FolderRow : public UI_MultiColumnTreeRow {
public:
    FolderRow(UI_MultiColumnTree* tree, std::string const& name, std::vector<std::string>& emptied)
        : UI_MultiColumnTreeRow(/*isOpen=*/true, tree)
        , mName(name)
        , mEmptied(emptied)
    {
    }

protected:
    // Writes down the path before the base empties the row. A parent is thus heard before its
    // children, and each child still has its parents when its turn comes.
    void RemoveAllChildRows() override
    {
        mEmptied.push_back(GetPath());
        UI_MultiColumnTreeRow::RemoveAllChildRows();
    }

private:
    std::string GetPath()
    {
        // Goes up to the top row and puts the names together on the way back. The cast holds as
        // long as all parents are folders, too.
        TreeRowP const parent = GetParentRow();
        return (parent ? static_cast<FolderRow&>(*parent).GetPath() + "/" : "") + mName;
    }

    std::string const mName;
    std::vector<std::string>& mEmptied;
};

} // namespace

TEST_F(TreeTest, ARowThatIsEmptiedStillLiesInItsParent)
{
    std::vector<std::string> emptied;
    auto const add = [&](std::string const& name, TreeRowP const& parent) {
        TreeRowP const row(new FolderRow(tree.get(), name, emptied));
        tree->AppendRow(row, parent, /*noLayout=*/true);
        return row;
    };
    TreeRowP const films = add("films", nullptr);
    TreeRowP const summer = add("summer", films);
    TreeRowP const raw = add("raw", summer);
    // The pointers of the test keep the rows alive, so it can check afterwards that they no longer
    // have a parent.
    tree->RemoveChildRows(films, /*silent=*/true);
    EXPECT_THAT(emptied, ElementsAre("films", "films/summer", "films/summer/raw"));
    EXPECT_FALSE(summer->GetParentRow());
    EXPECT_FALSE(raw->GetParentRow());
}

// Walks and frames

namespace {

// Walks over the rows once more, and writes down what it paints.
class HostWalk : public IterateOpenedRows {
public:
    HostWalk(InnerView view, drawbot::Drawbot* drawbot, std::vector<std::string>& heard)
        : IterateOpenedRows(view, drawbot)
        , mHeard(heard)
    {
        // The walk begins here and not in the base's constructor, where calls would not yet reach
        // the overrides below.
        Iterate();
    }

protected:
    void DrawRowBackground(drawbot::ColorRGBA& color) override
    {
        mHeard.push_back("background");
        IterateOpenedRows::DrawRowBackground(color);
    }
    void UpdateRowVisibility(TreeRowList& rows) override
    {
        mHeard.push_back(std::to_string(rows.size()) + " in view");
        IterateOpenedRows::UpdateRowVisibility(rows);
    }

private:
    std::vector<std::string>& mHeard;
};

} // namespace

TEST_F(MoreTreeTest, ASubclassOfTheWalkHearsWhatItPaints)
{
    Append("A")->SetBackgroundColor(ui::GetColor(ui::kColorTree));
    tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
    // The second walk runs in the midst of a paint. The row has a color of its own, so its
    // background is drawn, and the count of rows in view comes after that.
    tree->SetDrawTreeBackgroundCallback(Callback([this](drawbot::Drawbot* drawbot, auto const&) {
        HostWalk(static_cast<UI_MultiColumnTreeInnerView*>(tree->GetContentView().get()), drawbot,
            heard);
    }));
    Paint();
    EXPECT_THAT(PopHeard(), ElementsAre("background", "1 in view"));
}

namespace {

// Finds only what lies in the last column.
class LastColumnWalk : public IterateOpenedRows {
public:
    template <class Where>
    LastColumnWalk(InnerView view, Where const& where)
        : IterateOpenedRows(view, where)
    {
        Iterate();
    }

protected:
    void HandleCellInView() override
    {
        // Counts cells across rows of three: the 3rd, 6th and 9th are the last ones of their rows,
        // and the base never hears of the others.
        if (++mCells % 3 == 0)
            IterateOpenedRows::HandleCellInView();
    }

private:
    int mCells = 0;
};

} // namespace

TEST_F(MoreTreeTest, ASubclassOfTheWalkSaysWhatItFinds)
{
    Fill(5);
    auto* const view = static_cast<UI_MultiColumnTreeInnerView*>(tree->GetContentView().get());
    // Both points are at 30, in row 1, which goes from 19 to 38. At 60 lies the second column,
    // which the subclass leaves out, and at 100 the last one. The region goes from 20 to 50 and so
    // touches rows 1 and 2.
    EXPECT_FALSE(LastColumnWalk(view, PointT<float>(60, 30)).GetMouseHitRow());
    EXPECT_EQ(LastColumnWalk(view, PointT<float>(100, 30)).GetMouseHitRow(), tree->GetRow(1));
    LastColumnWalk const walk(view, RectT<float>(0, 20, 150, 30));
    EXPECT_EQ(AsText(walk.GetDetectedRowsInRegion()), "1 2");
}

// As from a press with Alt on a row
TEST_F(MoreTreeTest, HostsBeginTheFrameThatSelectsRows)
{
    Fill(5);
    // The press has already been handed to the callback, so a new one is made from its point for
    // the frame to begin at. The rest of the drag then stretches it from row 1 to row 3.
    tree->SetRowSingleClickDownCallback2(
        Callback([this](TreeRowP, PointT<float> const& point, auto, ULong32) {
            auto* const view =
                static_cast<UI_MultiColumnTreeInnerView*>(tree->GetContentView().get());
            ui::MouseEvent const press(ui::PointerEvent::kActionDown, ui::kLeftButton,
                /*clickCount=*/1, point, Flags<unsigned char>(), ui::OS_Event(), {},
                ui::MouseEvent::SubType());
            manager.BeginInputCapture(new MarqueeSelectCapture(view, press));
        }));
    desk.Drag(At(1), At(3));
    EXPECT_EQ(GetSelected(), "1 2 3");
}

} // namespace zylui::controls
