/*
 * These tests check the geometry of a tree: column widths, cell rectangles, content size and
 * scroll position. They change columns, rows or the tree's size and compare the result with exact
 * numbers, in which each column is followed by a gap of 1 and each row as well. Column callbacks
 * write into heard, which shows what an owner is told and in which order. Other tests remove the
 * tree from a callback, couple two trees, override the layout of rows or compare painted pixels.
 */
#include "support/TreeTest.h"
#include "zylui/lists/UI_MultiColumnTreeHeaderRow.h"
#include "zylui/sliders/UI_ScrollBar.h"

namespace zylui::controls {

using ::testing::ElementsAre;
using ::testing::FloatEq;

namespace {

class TreeLayoutTest : public TreeTest {
protected:
    std::vector<float> GetWidths() const
    {
        std::vector<float> widths;
        for (ULong32 column = 0; column < tree->GetNumberOfColumns(); ++column)
            widths.push_back(tree->GetColumnWidth(column));
        return widths;
    }
    PointT<float> GetContentSize() const
    {
        return tree->GetScrollView()->GetContentRectF().GetSize();
    }

    // Notes each report as text. The old width loses its fraction, and a goal at the end, which is
    // the largest unsigned number, is cast so that it reads as -1.
    void ListenToColumns()
    {
        tree->SetColumnResizedCallback(Callback([this](ULong32 column, float oldWidth) {
            heard.push_back(std::to_string(column) + " was " + std::to_string(int(oldWidth)));
        }));
        tree->SetColumnMovedCallback(Callback([this](ULong32 from, ULong32 to) {
            heard.push_back(
                std::to_string(from) + " to " + std::to_string(static_cast<Long32>(to)));
        }));
    }
};

} // namespace

TEST_F(TreeLayoutTest, ColumnsChange)
{
    // A move goes in front of the column that has the goal's number before the move: 0 to 2 puts
    // the 10 before the 30 and gives 20, 10, 30, 40. Goals at or past the end are all reported as
    // -1. Removing a column other than the last is reported as a move to -1, while removing the
    // last is silent. Widths that are negative or no number are ignored, and a new column is 70
    // wide.
    struct {
        char const* name;
        std::function<void()> change;
        std::vector<float> widths;
        std::vector<std::string> heard;
    } const cases[] = {
        {"move right", [&] { tree->MoveColumn(0, 2, false); }, {20, 10, 30, 40}, {"0 to 2"}},
        {"move left", [&] { tree->MoveColumn(2, 0, false); }, {30, 10, 20, 40}, {"2 to 0"}},
        {"move to the end", [&] { tree->MoveColumn(1, -1, false); }, {10, 30, 40, 20}, {"1 to -1"}},
        {"move past the end", [&] { tree->MoveColumn(1, 4, false); }, {10, 30, 40, 20},
            {"1 to -1"}},
        {"move silently", [&] { tree->MoveColumn(1, 9, true); }, {10, 30, 40, 20}, {}},
        {"move nothing", [&] { tree->MoveColumn(9, 0, false); }, {10, 20, 30, 40}, {}},
        {"stay", [&] { tree->MoveColumn(2, 2, false); }, {10, 20, 30, 40}, {}},
        {"resize", [&] { tree->SetColumnWidth(1, 25); }, {10, 25, 30, 40}, {"1 was 20"}},
        {"no width", [&] { tree->SetColumnWidth(1, -5); }, {10, 20, 30, 40}, {}},
        {"no number", [&] { tree->SetColumnWidth(1, std::nanf("")); }, {10, 20, 30, 40}, {}},
        {"remove the last", [&] { tree->RemoveColumn(3); }, {10, 20, 30}, {}},
        {"remove another", [&] { tree->RemoveColumn(0); }, {20, 30, 40}, {"0 to -1"}},
        {"fewer", [&] { tree->SetNumberOfColumns(1); }, {10}, {}},
        {"more", [&] { tree->SetNumberOfColumns(5); }, {10, 20, 30, 40, 70}, {}},
    };
    ListenToColumns();
    tree->SetAllowChildren(false); // no indent
    TreeRowP const row = Append("A");
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        // Each case starts with four columns of 10, 20, 30 and 40, whatever the one before has
        // left. The reports this causes are cleared before the change.
        tree->SetNumberOfColumns(4);
        for (ULong32 column = 0; column < 4; ++column)
            tree->SetColumnWidth(column, 10 + 10 * static_cast<float>(column));
        Paint();
        heard.clear();
        c.change();
        Paint();
        EXPECT_EQ(GetWidths(), c.widths);
        EXPECT_EQ(PopHeard(), c.heard);
        ULong32 const last = tree->GetNumberOfColumns() - 1;
        // The views in the row must keep up with the columns: the last one fills its cell, and
        // there is none beyond it.
        EXPECT_EQ(row->GetCellView(last)->UI_GetLocalRectF(true), row->GetCellRect(last));
        EXPECT_EQ(row->GetCellView(last + 1), nullptr);
    }
}

TEST_F(TreeLayoutTest, RowsAndColumnsMakeTheContent)
{
    // Three columns of 70 with a gap of 1 each make 213, and an empty tree still has a height of
    // 10. Three rows make 3 * 19 = 57.
    EXPECT_EQ(GetContentSize(), PointT<float>(213, 10));
    TreeRowP const a = Append("A");
    TreeRowP const b = Append("B", a);
    TreeRowP const c = Append("C", b);
    tree->LayoutAfterAppendRow(nullptr);
    EXPECT_EQ(GetContentSize(), PointT<float>(213, 57));
    // The indent begins at 21 and grows by 20 for each level, while the right edge of the cell
    // stays at 71. A therefore has 50 left for its content, and C, two levels down, has 71 - 61 =
    // 10.
    EXPECT_EQ(a->GetCellRect(0), RectT<float>(21, 0, 50, 18));
    EXPECT_EQ(c->GetCellRect(0), RectT<float>(61, 38, 10, 18));
    EXPECT_EQ(c->GetCellRect(1), RectT<float>(72, 38, 70, 18));
    EXPECT_EQ(c->GetCellRect(3), RectT<float>());
    EXPECT_EQ(tree->GetOpenedRowsSpinnerColumnMinWidth(), 60);

    // A custom child takes the place of the rows in A, which come back when it is removed.
    tree->SetRowHasCustomChild(a, true, 40);
    EXPECT_EQ(GetOpened(), "A");
    EXPECT_EQ(GetContentSize().y, 60);
    tree->SetRowHasCustomChild(a, false, 0);
    EXPECT_EQ(GetOpened(), "A .B ..C");
    tree->SetShowExtraEmptyLastRow(true);
    // The empty row adds its 18 without a gap: 57 + 18 = 75. With rows of 30 this becomes 3 * 31 +
    // 30 = 123.
    EXPECT_EQ(GetContentSize().y, 75);
    tree->SetRowHeight(30);
    EXPECT_EQ(GetContentSize().y, 123);
    tree->SetAllowChildren(false);
    // The indent moves to column 1, which begins at 72. Without the space for a triangle, C is
    // indented by two levels of 20, so its cell begins at 112 and keeps 30 of the 70.
    tree->SetDrawSpinnerBeforeColumn(1);
    EXPECT_EQ(c->GetCellRect(0), RectT<float>(1, 62, 70, 30));
    EXPECT_EQ(c->GetCellRect(1), RectT<float>(112, 62, 30, 30));
    // Column 1 now ends at 72 + 15 = 87, before the indent does. The cell stops at that edge with
    // no width instead of a negative one.
    tree->SetColumnWidth(1, 15);
    EXPECT_EQ(c->GetCellRect(1), RectT<float>(87, 62, 0, 30)); // narrower than its indent
}

TEST_F(TreeLayoutTest, SomeColumnsFillTheView)
{
    ListenToColumns();
    tree->SetAutoResizableColumns({0, 2});
    // Of the 200, 3 go to the gaps and 70 to the fixed column, and the other 127 are shared as
    // 63.5 each. With column 1 at 60 they get 68.5.
    EXPECT_THAT(GetWidths(), ElementsAre(63.5f, 70, 63.5f));
    EXPECT_THAT(PopHeard(), ElementsAre("0 was 70", "2 was 70"));
    tree->SetColumnWidth(1, 60);
    EXPECT_THAT(GetWidths(), ElementsAre(68.5f, 60, 68.5f));
    tree->UI_SetLocalRectF({10, 10, 0, 0});
    // The fixed column and the gaps need 63, more than the 50 there are, so the columns that fill
    // the view end at 0 and not below it.
    tree->UI_SetLocalRectF({10, 10, 50, 100});
    EXPECT_THAT(GetWidths(), ElementsAre(0, 60, 0));
}

TEST_F(TreeLayoutTest, ColumnsThatFillTheViewKeepTheirLeastWidths)
{
    auto const header = new UI_MultiColumnTreeHeaderRow(tree.get());
    // The header counts columns from one, so 3 is the last of the three columns, the one that
    // keeps 50 below.
    header->SetColumnAllowedMinimumWidth(3, 50);
    tree->SetAutoResizableColumns({0, 1, 2});
    tree->UI_SetLocalRectF({10, 10, 113, 100});
    // An equal share of 110 would be less than 50, so the last column takes its 50 and the others
    // share 60. At a width of 40 they stop at 10, which is their least width under a header even
    // though none was set.
    EXPECT_THAT(GetWidths(), ElementsAre(FloatEq(30), FloatEq(30), 50));
    tree->UI_SetLocalRectF({10, 10, 40, 100});
    EXPECT_THAT(GetWidths(), ElementsAre(10, 10, 50));
}

// Some rows only need a scroll bar as long as the columns need one.
TEST_F(TreeLayoutTest, ColumnsFillTheViewAgainWhenItHasBeenWider)
{
    tree->SetAutoResizableColumns({1});
    for (int i = 0; i < 10; ++i)
        Append(std::to_string(i));
    tree->LayoutAfterAppendRow(nullptr);
    auto const before = GetWidths();
    // The ten rows need 190 and fit into the height of 195 only without a scroll bar at the
    // bottom. Coming back from 300, the columns are too wide at first, and the two bars could each
    // become the reason for the other. The widths must not depend on that passing state.
    for (float const width : {300.f, 200.f})
        tree->UI_SetLocalRectF({10, 10, width, 195});
    EXPECT_EQ(GetWidths(), before);
}

TEST_F(TreeLayoutTest, OwnersMayRemoveATreeWhoseColumnsFillIt)
{
    // The member is emptied before the tree is removed, so a further call finds nothing to remove.
    tree->SetColumnResizedCallback(Callback([this](ULong32, float) {
        if (auto const removed = std::exchange(tree, nullptr))
            content->ChildRemove(removed);
    }));
    tree.get()->SetAutoResizableColumns({0});
    EXPECT_FALSE(tree);
}

TEST_F(TreeLayoutTest, TwoTreesMayBeKeptAlike)
{
    auto const other = Show(new UI_MultiColumnTree(3), {220, 10, 150, 100});
    other->Init(Flags<ULong32>());
    // Each tree passes its changes on to the other, which would go on forever if setting an equal
    // value were reported again. The check for ten entries leaves the callback and so ends such a
    // loop with a failure.
    auto const follow = [this](UI_MultiColumnTree& leader, UI_MultiColumnTree& follower) {
        leader.SetColumnResizedCallback(Callback([&](ULong32 column, float) {
            heard.emplace_back("width");
            ASSERT_LT(heard.size(), 10u);
            follower.SetColumnWidth(column, leader.GetColumnWidth(column));
        }));
        leader.SetRowsSelectionChangedCallback(Callback([&](TreeRowList const&) {
            heard.emplace_back("rows");
            ASSERT_LT(heard.size(), 10u);
            follower.SelectRows({follower.GetRow(0)}, true, false, true);
        }));
        leader.SetCellSelectionChangedCallback(Callback([&](Long32, PointT<float>*) {
            heard.emplace_back("cell");
            ASSERT_LT(heard.size(), 10u);
            auto const cell = static_cast<ULong32>(leader.GetSelectedCellOfSelectedRow());
            follower.SelectCell(cell, false, nullptr);
        }));
    };
    follow(*tree, *other);
    follow(*other, *tree);
    tree->SetColumnWidth(1, 90);
    EXPECT_EQ(other->GetColumnWidth(1), 90);
    // Two reports are right: the first tree tells of its change, the second follows and tells of
    // its own, and the first then has nothing to change. The same holds for rows and cells.
    EXPECT_THAT(PopHeard(), ElementsAre("width", "width"));
    tree->CreateAndAppendRow(nullptr, false, false);
    other->CreateAndAppendRow(nullptr, false, false);
    tree->SelectRow(tree->GetRow(0), true, false, true);
    tree->SelectCell(2, false, nullptr);
    EXPECT_EQ(other->GetSelectedCellOfSelectedRow(), 2);
    EXPECT_THAT(PopHeard(), ElementsAre("rows", "rows", "cell", "cell"));
}

// Hosts that arrange the rows in their own way
TEST_F(TreeLayoutTest, SubclassesPlaceWhatIsInTheRows)
{
    // The 120 is set after the base class has arranged the rows, so it shows which changes go
    // through this function.
    struct Host : UI_MultiColumnTree {
        void LayoutRows() override
        {
            UI_MultiColumnTree::LayoutRows();
            SetRowCustomChildWidths(120);
        }
    };
    auto const host = Show(new Host, {10, 10, 200, 100});
    host->Init(Flags<ULong32>());
    TreeRowP const row = host->CreateAndAppendRow(nullptr, /*noLayout=*/true, /*isOpen=*/true);
    host->SetRowHasCustomChild(row, true, 30);
    Paint();
    EXPECT_EQ(row->GetCustomChild()->UI_GetLocalRectF(true), RectT<float>(0, 18, 200, 30));
    host->SetRowHeight(20);
    Paint();
    // A new row height goes through LayoutRows and so gets the 120, while a new size of the tree
    // below makes the child as wide as the tree again.
    EXPECT_EQ(row->GetCustomChild()->UI_GetLocalRectF(true), RectT<float>(0, 20, 120, 30));
    host->UI_SetLocalRectF({10, 10, 150, 100});
    EXPECT_EQ(row->GetCustomChild()->UI_GetLocalRectF(true).Width(), 150);
}

TEST_F(TreeLayoutTest, RowsScrollIntoView)
{
    auto const getTop = [&] { return tree->GetScrollView()->GetViewedContentRectF().Top(); };
    tree->SetColumnWidth(0, 40); // no scroll bar below
    TreeRows rows;
    for (int i = 0; i < 30; ++i)
        rows.push_back(Append(std::to_string(i), nullptr, /*isOpen=*/false));
    TreeRowP const hidden = Append("hidden", rows[5]);
    tree->LayoutAfterAppendRow(rows.back());
    // All rows make 570, and the view shows 190 of them, so the last row is in view with the top
    // at 380.
    EXPECT_EQ(getTop(), 30 * 19 - 190);
    tree->ScrollRowIntoView(rows[12], /*alignTop=*/false, 0);
    // Without alignTop the view moves only as far as needed. Row 12 is above it and comes to the
    // top edge, at 228. Row 22, at 418 to 436, is then just below and comes to the bottom edge,
    // which puts the top at 436 - 190 = 246.
    EXPECT_EQ(getTop(), 12 * 19);
    tree->ScrollRowIntoView(rows[22], /*alignTop=*/false, 0);
    EXPECT_EQ(getTop(), 23 * 19 - 1 - 190);
    // The row is inside closed row 5 and has no place of its own, so the view stays where it is.
    tree->ScrollRowIntoView(hidden, /*alignTop=*/false, 0);
    EXPECT_EQ(getTop(), 23 * 19 - 1 - 190);
    tree->SetColumnWidth(0, 20); // which the indent fills
    tree->ScrollRowIntoView(rows[15], /*alignTop=*/true, 0);
    EXPECT_EQ(getTop(), 15 * 19);
    tree->ScrollToTop();
    EXPECT_EQ(getTop(), 0);

    // The position is in units of the content, so the scale does not change the expected number.
    tree->GetScrollView()->SetScale({2, 2});
    tree->ScrollRowIntoView(rows[10], /*alignTop=*/true, 0);
    EXPECT_EQ(getTop(), 10 * 19);
}

// The tree has no size when the row is asked for, so the wish has to be kept until Show gives it
// one. Row 25 then stands at the top, at 475.
TEST_F(TreeLayoutTest, TheRowThatAHostNamesIsInViewFromTheFirstSizeOn)
{
    content->ChildRemove(tree);
    tree = new UI_MultiColumnTree;
    tree->Init({});
    for (int i = 0; i < 50; ++i)
        Append(std::to_string(i));
    tree->LayoutAfterInsertRow(nullptr, /*noSort=*/true);
    tree->ScrollRowIntoView(tree->GetRow(25), /*alignTop=*/false, 0);
    Show(tree.get(), {10, 10, 200, 191});
    EXPECT_EQ(tree->GetScrollView()->GetViewedContentRectF().Top(), 25 * 19);
}

TEST_F(TreeLayoutTest, ItsGroundEndsAtItsFrameAtEachScale)
{
    for (float const scale : {1.f, 1.25f, 1.5f, 1.75f, 2.f}) {
        manager.SetScaleMatrix({{0, 0}, {scale, scale}});
        auto const picture = desk.GetScreenshot(window.GetPlatformWindow());
        std::vector<std::uint32_t> colors;
        // Reads a line of pixels from the window's left edge into the tree, which begins at 10.
        // Only equal neighbours are merged, so a blended pixel or a gap beside the frame would
        // count as a further color.
        for (int x = 0; x < 20 * scale; ++x)
            colors.push_back(picture.At(x, int(80 * scale)));
        colors.erase(std::unique(colors.begin(), colors.end()), colors.end());
        EXPECT_EQ(colors.size(), 3u) << scale; // the window, the frame and the tree
    }
}

TEST_F(TreeLayoutTest, ATextOfSeveralLinesIsCutAtItsCell)
{
    UTF16String text = L"A";
    // The text is captured by reference, so the next painting uses whatever it holds by then. Only
    // the first row draws, which leaves the second one blank to show anything that runs over.
    tree->SetDrawCellOfRowCallback(
        Callback([&](drawbot::Drawbot* drawbot, TreeRowP row, ULong32, RectT<float> rect) {
            if (row == tree->GetRow(0))
                UI_MultiColumnTree::DrawCellString(
                    drawbot, tree->UI_GetCurrentTheme(), rect, text, ui::kColorText, L"");
        }));
    Append("first");
    tree->LayoutAfterAppendRow(Append("second"));
    auto const one = GetPicture();
    text = L"A\r\nB";
    // The tree cannot know that the text has changed, so it has to be told to paint again. The
    // picture must stay the same, with the B cut off below the first line.
    tree->UI_InvalidateAll();
    EXPECT_EQ(GetPicture(), one);
}

} // namespace zylui::controls
