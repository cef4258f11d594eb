/*
 * Checks UI_GridView and the UI_Grid that it holds, whose cells grow with the nodes in them and
 * move the nodes of later cells along. The fixture's view is 300 by 100; tests add tiles with a
 * recommended size, update the grid and read back frames, cells and the widths and heights as
 * strings. In these tests columns start 90 wide and rows 32 high. The last tests check that
 * borders are painted anew and what a grid without a view does with odd sizes.
 */
#include "support/ControlTest.h"
#include "support/PaintAgain.h"
#include "zylui/layout/UI_GridView.h"

#include <gmock/gmock.h>

#include <limits>

namespace zylui::ui {
namespace {

using Rect = RectT<float>;
using Size = PointT<float>;

// Recommends a size.
class Tile : public UI_SubView {
public:
    // Tiles left at the empty default ask for nothing; one with a size makes its cell grow, even
    // when its frame is smaller.
    Size UI_GetRecommendedSize(drawbot::Drawbot*) const override { return wanted; }
    Size wanted;
};

class GridViewTest : public NodeTest {
protected:
    GridViewTest()
        : grid(view->GetGrid())
    {
        window.ChildPushBack(view);
        view->UI_Show(true);
        view->UI_SetLocalRectF({0, 0, 300, 100});
    }

    boost::intrusive_ptr<Tile> AddTile(Rect const& frame, Size const& wanted = {})
    {
        auto const tile = Add<Tile>(*view, frame);
        tile->wanted = wanted;
        return tile;
    }
    // Nodes are asked for their sizes with a means of drawing at hand, which the manager supplies.
    void Update() { view->UpdateGrid(manager.GetOSDrawSupplier()); }

    TestWindow window;
    // Declared before grid, because the reference is taken from this view when the fixture is
    // built.
    boost::intrusive_ptr<UI_GridView> view{new UI_GridView({300, 100})};
    UI_Grid& grid;
};

TEST_F(GridViewTest, RowsAndColumnsGrowWithTheirNodes)
{
    auto const a = AddTile({4, 4, 50, 20}, {120, 40});
    auto const b = AddTile({100, 6, 20, 20});
    auto const below = AddTile({4, 70, 50, 20});
    // The first cell needs 4 + 120 by 4 + 40, so the others move by 34 and 12. The second round
    // must find nothing left to grow.
    for (int i = 0; i < 2; ++i) {
        Update();
        EXPECT_EQ(view->GetColumnWidthsAsString(), L"124,90,90,90");
        EXPECT_EQ(view->GetRowHeightsAsString(), L"44,32,32,32");
        EXPECT_EQ(b->UI_GetLocalRectF(true), Rect(134, 6, 20, 20));
        EXPECT_EQ(below->UI_GetLocalRectF(true), Rect(4, 82, 50, 20));
    }
    EXPECT_EQ(view->UI_GetLocalRectF(false).Height(), 120) << "with the last cell in use";
    // Unlike the height, the width stays as given, although the columns add up to 394.
    EXPECT_EQ(view->UI_GetLocalRectF(false).Width(), 300);
    EXPECT_TRUE(grid.GetCell(0, 0)->IsVisible());

    // Values that no cell here has, to show that the call writes both.
    std::size_t row = 9;
    std::size_t column = 9;
    EXPECT_EQ(grid.GetCellForPoint({130, 50}, row, column), grid.GetCell(1, 1));
    EXPECT_EQ(row, 1u);
    EXPECT_EQ(grid.GetCellForPoint({-1, 0}, row, column), nullptr);
    // At 49 the point is just past the gap below the first row of 44 and still catches its guide.
    // In the middle of a cell there is none, hence -1.
    EXPECT_EQ(view->GetRowGuideForPosition({10, 49}), 0);
    EXPECT_EQ(view->GetColumnGuideForPosition({127, 49}), 0);
    EXPECT_EQ(view->GetRowGuideForPosition({10, 10}), -1);

    view->ChildRemove(a);
    EXPECT_TRUE(grid.GetCell(0, 0)->IsEmpty());
}

TEST_F(GridViewTest, NodesMoveBetweenCells)
{
    auto const tile = AddTile({10, 10, 20, 20});
    Update();
    auto const from = grid.GetCell(0, 0);
    auto const to = grid.GetCell(1, 1);
    view->MoveNode(from, to, tile);
    // The node does not keep its former distance of 10 but goes 4 into the new cell: 90 + 4 + 4
    // across and 32 + 4 + 4 down.
    EXPECT_EQ(tile->UI_GetLocalRectF(true), Rect(98, 40, 20, 20));
    EXPECT_TRUE(from->IsEmpty());

    tile->UI_SetLocalRectF({110, 50, 20, 20});
    // Moving within the same cell takes over the place where the node is now, and the next layout
    // has to respect it.
    view->MoveNode(to, to, tile);
    view->RecalcLayout(nullptr);
    EXPECT_EQ(tile->UI_GetLocalRectF(true), Rect(110, 50, 20, 20)) << "it stays where it was put";

    grid.SelectCell({5, 5}, true);
    view->AddNodeToSelectedCell(AddTile({0, 0, 10, 10}));
    EXPECT_EQ(from->GetNodeOffset(0), Size(4, 4));
}

TEST_F(GridViewTest, KeepsTheRowsAndColumnsThatItWasGiven)
{
    boost::intrusive_ptr<UI_GridView> const fresh(new UI_GridView({278, 72}));
    // Two rows of 32 fit into 72 with a part of a third, so there are three.
    EXPECT_EQ(fresh->GetGrid().GetNumberOfRows(), 3u);
    // From here on the grid counts as given, and the 500 by 500 below adds no rows or columns.
    fresh->GetGrid().SetGridSize(3, 4); // as an archive does
    // Entries that are no number leave a row at 32, and those beyond the third row are dropped.
    fresh->SetRowHeightsFromString(L"20,x,,-4,1e99,50");
    fresh->UI_SetLocalRectF({0, 0, 500, 500});
    EXPECT_EQ(fresh->GetRowHeightsAsString(), L"20,32,32");
    fresh->SetColumnWidthsFromString(L"");
    fresh->SetColumnWidthsFromString(L"40.5,30");
    EXPECT_EQ(fresh->GetColumnWidthsAsString(), L"40.5,30,90,90");

    // In edit mode the grid follows the size of the view after all: 100 takes two columns of 90,
    // and 70 takes three rows of 32.
    fresh->SetEditMode(true);
    fresh->UI_SetLocalRectF({0, 0, 100, 70});
    EXPECT_EQ(fresh->GetGrid().GetNumberOfRows(), 3u);
    EXPECT_EQ(fresh->GetGrid().GetNumberOfColumns(), 2u);
}

TEST_F(GridViewTest, WaitsForItsFirstSize)
{
    boost::intrusive_ptr<UI_GridView> const fresh(new UI_GridView({10, 10}));
    window.ChildPushBack(fresh);
    manager.SetScaleMatrix({{0, 0}, {2, 2}}); // as on another screen
    // Setting one height does not fix the number of rows. The first real size still makes four,
    // and the 50 stays.
    fresh->GetGrid().SetRowHeight(0, 50);
    fresh->UI_SetLocalRectF({0, 0, 300, 100});
    EXPECT_EQ(fresh->GetRowHeightsAsString(), L"50,32,32,32");
}

using GridViewOnScreenTest = controls::ControlTest;

TEST_F(GridViewOnScreenTest, TheBordersGoWithTheirCells)
{
    // The setting is static and shared by all grid views, so it is put back however the test ends.
    struct ScBorders {
        ScBorders() { UI_GridView::SetDrawCellBordersState(true); }
        ~ScBorders() { UI_GridView::SetDrawCellBordersState(false); }
    } const borders;
    auto const view = Show(new UI_GridView({300, 200}), {10, 10, 300, 200});
    // Brings the borders onto the screen in their old places first, so that one left behind by the
    // taller row can show.
    GetPicture();
    view->GetGrid().SetRowHeight(0, 50);
    view->RecalcLayout(manager.GetOSDrawSupplier());
    EXPECT_TRUE(ShowsEveryChange(desk, window.GetPlatformWindow()));
}

TEST(Grid, HasReasonableSizes)
{
    UI_Grid grid(2, 2);
    auto const cell = grid.GetCell(1, 1);
    grid.SetRowHeight(1, 50);
    // No view lays out this grid, so the cell gets its place by hand for the point (5, 5) to fall
    // into it.
    cell->SetLocalRectF({0, 0, 10, 10});
    grid.SelectCell({5, 5}, true);
    // Growing keeps the cells with their heights but drops the selection.
    grid.SetGridSize(3, 3);
    EXPECT_FALSE(cell->IsSelected());
    EXPECT_EQ(grid.GetCell(1, 1), cell);
    EXPECT_EQ(grid.GetRowHeight(1), 50);
    EXPECT_EQ(grid.GetColumnWidth(2), 90);
    EXPECT_EQ(grid.GetCell(3, 0), nullptr);
    // Zero and a negative number, which turns into a huge one here, both end as a single row or
    // column. A plainly excessive count throws instead.
    grid.SetGridSize(0, static_cast<std::size_t>(-5));
    EXPECT_EQ(grid.GetNumberOfRows(), 1u);
    EXPECT_EQ(grid.GetNumberOfColumns(), 1u);
    EXPECT_ANY_THROW(grid.SetGridSize(1000000000, 2));
    // NaN is neither less nor greater than any limit, so a check of the range by comparing can
    // miss it. The row has to be 32 high nevertheless.
    grid.SetRowHeight(0, std::numeric_limits<float>::quiet_NaN());
    EXPECT_EQ(grid.GetRowHeight(0), 32);
}

} // namespace
} // namespace zylui::ui
