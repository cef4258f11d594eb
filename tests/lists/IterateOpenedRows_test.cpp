/*
 * Checks the walk over the opened rows of a tree in its three uses: painting, finding the cell
 * under a point and collecting the rows in a region. The fixture has twenty rows, 19 apart, of
 * which eleven are in view at first; HitAt and FindIn build a walk and turn its result into text.
 * Cell views, disclosure triangles and custom children come and go with their rows, so many tests
 * scroll, change or paint the tree and then compare what exists, or what the callbacks wrote to
 * heard.
 */
#include "zylui/lists/IterateOpenedRows.h"

#include "support/TreeTest.h"
#include "zylui/drawbot/DrawingUtils.h"
#include "zylui/lists/UI_MCTTestingSupport.h"

namespace zylui::controls {

using ::testing::ElementsAre;
using ::testing::IsEmpty;

namespace {

class IterateOpenedRowsTest : public TreeTest {
protected:
    IterateOpenedRowsTest()
    {
        tree->SetColumnWidth(0, 40); // no scroll bar below
        for (int i = 0; i < 20; ++i)
            rows.push_back(Append(std::to_string(i)));
        tree->LayoutAfterInsertRow(nullptr, true);
    }

    boost::intrusive_ptr<UI_MultiColumnTreeInnerView> GetInnerView() const
    {
        return static_cast<UI_MultiColumnTreeInnerView*>(tree->GetContentView().get());
    }
    // Given a point, the walk searches and does not paint. The cell index has a meaning only if a
    // row was hit, so the row is asked for first.
    std::string HitAt(PointT<float> const& point) const
    {
        IterateOpenedRows const hit(GetInnerView(), point);
        TreeRowP const row = hit.GetMouseHitRow();
        return row ? names.at(row.get()) + "/" + std::to_string(hit.GetMouseHitCellIdx()) : "none";
    }
    std::string FindIn(RectT<float> const& region) const
    {
        return AsText(IterateOpenedRows(GetInnerView(), region).GetDetectedRowsInRegion());
    }
    void ScrollTo(std::size_t row) { tree->ScrollRowIntoView(rows[row], /*alignTop=*/true, 0); }

    TreeRows rows;
};

} // namespace

TEST_F(IterateOpenedRowsTest, OnlyRowsInViewAreThere)
{
    // The sign tells whether the row has cell views at the moment of the call. Before the change
    // row 0 still has them and row 11 has none; afterwards it is the other way round.
    auto const listen = [this](std::string const& what) {
        return Callback([this, what](TreeRowP row) {
            heard.push_back(what + names[row.get()] + (row->HasCellViews() ? "+" : "-"));
        });
    };
    EXPECT_EQ(GetVisible(), "0 1 2 3 4 5 6 7 8 9 10");
    tree->SetRowVisibilityAboutToChangeCallback(listen("soon "));
    tree->SetRowVisibilityChangedCallback(listen("now "));
    ScrollTo(1);
    EXPECT_EQ(GetVisible(), "1 2 3 4 5 6 7 8 9 10 11");
    EXPECT_THAT(PopHeard(), ElementsAre("soon 0+", "soon 11-", "now 0-", "now 11+"));

    std::size_t const children = GetInnerView()->ChildSize();
    tree->UI_InvalidateAll();
    Paint();
    EXPECT_EQ(GetInnerView()->ChildSize(), children);
    EXPECT_THAT(PopHeard(), IsEmpty());

    tree->SetNumberOfColumns(2);
    EXPECT_EQ(GetVisible(), "");
    Paint();
    // The children are cell views here, so going from three columns to two leaves two thirds of
    // them: 22 of 33 for eleven rows.
    EXPECT_EQ(GetInnerView()->ChildSize(), 2 * children / 3);
}

TEST_F(IterateOpenedRowsTest, ARowIsThereWhenItsIndentFillsItsColumn)
{
    tree->SetNumberOfColumns(1); // 40 wide
    TreeRowP const child = Append("child", rows[0]);
    TreeRowP const last = Append("last", child);
    // Gives last something to open, so that it would have a triangle if there were room for one.
    // As last is closed, this row adds nothing to the view.
    Append("hidden", last, /*isOpen=*/false);
    tree->SetRowHasCustomChild(last, true, 30);
    tree->LayoutAfterInsertRow(nullptr, true);
    EXPECT_EQ(GetVisible(), "0 .child ..last 1 2 3 4 5 6");
    EXPECT_TRUE(last->GetCustomChild());
    EXPECT_EQ(HitAt({30, 45}), "last/0");
    auto const triangles = GetInnerView()->GetRowToSpinnerMap();
    EXPECT_EQ(triangles.count(child), 1u);
    EXPECT_EQ(triangles.count(last), 0u) << "its place lies beyond the column";
}

TEST_F(IterateOpenedRowsTest, CellsArePaintedOnceEach)
{
    tree->SetDrawCellOfRowCallback(
        Callback([this](auto*, TreeRowP row, ULong32 column, RectT<float> rect) {
            EXPECT_EQ(rect, row->GetCellRect(column));
            heard.push_back(names[row.get()] + "/" + std::to_string(column));
        }));
    tree->SetColumnWidth(0, 0); // nothing to see
    // Scrolls down before nearly all rows go, so the view has to come back to the two that are
    // left.
    ScrollTo(9);
    while (tree->GetOpenedRows().size() > 2)
        tree->RemoveRow(tree->GetOpenedRow(2), true, true);
    tree->LayoutAfterRemoveRow();
    heard.clear();
    Paint();
    EXPECT_THAT(PopHeard(), ElementsAre("0/1", "0/2", "1/1", "1/2"));
    Paint();
    EXPECT_THAT(PopHeard(), IsEmpty()); // a paint asks for no other
    // Invalidating one cell paints its whole row again, hence 1/2 beside 1/1, while row 0 is left
    // alone.
    tree->GetOpenedRow(1)->GetCellView(1)->UI_InvalidateAll();
    Paint();
    EXPECT_THAT(PopHeard(), ElementsAre("1/1", "1/2"));
}

TEST_F(IterateOpenedRowsTest, OneThatItsOwnerFailsToPaintTakesNoOtherAlong)
{
    auto const getPainted = [this](bool fails) {
        tree->SetDrawCellOfRowCallback(
            Callback([=](auto*, TreeRowP row, ULong32 column, RectT<float>) {
                // Recorded before the throw, so both runs give the same list if the walk goes on
                // after a cell that failed.
                heard.push_back(names[row.get()] + "/" + std::to_string(column));
                if (fails && column == 0)
                    throw std::runtime_error("no such clip");
            }));
        tree->UI_InvalidateAll();
        Paint();
        return PopHeard();
    };
    auto const all = getPainted(/*fails=*/false);
    // Guards the comparison below, which two empty lists would pass too.
    EXPECT_GT(all.size(), 10u);
    EXPECT_EQ(getPainted(/*fails=*/true), all);
}

// Such as a heading, or how much of a clip is rendered
TEST_F(IterateOpenedRowsTest, OneCellMayPaintAcrossItsRow)
{
    // Column 0 is 40 wide, but its cell paints 150 and so covers part of its neighbor. When the
    // neighbor alone is invalidated, column 0 must paint again too, or a piece of the bar would be
    // missing.
    tree->SetDrawCellOfRowCallback(
        Callback([](drawbot::Drawbot* drawbot, TreeRowP, ULong32 column, RectT<float> rect) {
            if (column == 0)
                utils::DrawRect(drawbot, {0, rect.Top(), 150, rect.Height()}, {0, 1, 0, 1});
        }));
    tree->UI_InvalidateAll();
    Paint();
    rows[1]->GetCellView(1)->UI_InvalidateAll();
    EXPECT_TRUE(IsUpToDate());
}

TEST_F(IterateOpenedRowsTest, RowsBetweenOthersThatChangeAreNotPainted)
{
    Paint();
    tree->SetDrawCellOfRowCallback(Callback([this](auto*, TreeRowP row, ULong32 column, auto) {
        if (column == 0)
            heard.push_back(names[row.get()]);
    }));
    Paint();
    heard.clear();
    // These rows lie apart on purpose: painting one rectangle around both would also paint rows 2
    // to 7.
    for (std::size_t const row : {1, 8})
        rows[row]->GetCellView(1)->UI_InvalidateAll();
    Paint();
    EXPECT_THAT(PopHeard(), ElementsAre("1", "8"));
}

TEST_F(IterateOpenedRowsTest, APointHitsACell)
{
    EXPECT_EQ(HitAt({30, 5}), "0/0");
    EXPECT_EQ(HitAt({10, 5}), "0/0"); // the indent
    // The line after a cell belongs to that cell. Row 1 starts at y 19 and column 1 at x 42, so
    // 18.75 is still row 0 and 41.75 still column 0.
    EXPECT_EQ(HitAt({41, 18.75f}), "0/0"); // on the lines between the cells
    EXPECT_EQ(HitAt({41.75f, 19}), "1/0");
    EXPECT_EQ(HitAt({42, 19}), "1/1");
    EXPECT_EQ(HitAt({60, 300}), "none") << "out of view, where something else may lie";
    EXPECT_EQ(HitAt({60, 380}), "none");
    EXPECT_EQ(HitAt({60, -1}), "none");

    // Column 1 starts at 42 and, cut to a width of 20, ends at 62: x 60 hits it and x 90 does not.
    tree->SetConstrainHitDetectAreaOfCellCallback(
        Callback([](TreeRowP, ULong32, RectT<float>& area) { area.SetWidth(20); }));
    EXPECT_EQ(HitAt({60, 5}), "0/1");
    EXPECT_EQ(HitAt({90, 5}), "none");
}

TEST_F(IterateOpenedRowsTest, OnlyAPaintPaintsAndTakesRowsOutOfView)
{
    // Calls the painting steps itself, on a walk that was built from a point and so was given no
    // drawbot. The empty list at the end would take every row out of view if the walk acted on it.
    struct HostWalk : IterateOpenedRows {
        using IterateOpenedRows::IterateOpenedRows;
        void Act()
        {
            drawbot::ColorRGBA black(0, 0, 0, 1);
            DrawRowBackground(black);
            DrawRowSelectionState();
            DrawRowDragOverState();
            DrawCellSelectionState({0, 0, 10, 10});
            DrawColumnGridLine(/*atLeft=*/true);
            DrawRowGridLine();
            DrawDragOverBetweenRowLine();
            DrawFinalRowLineIfNeeded();
            TreeRowList none;
            UpdateRowVisibility(none);
        }
    };
    tree->SetDrawGridLines(true, true);
    std::string const visible = GetVisible();
    HostWalk(GetInnerView(), PointT<float>(5, 5)).Act();
    EXPECT_EQ(GetVisible(), visible);
}

TEST_F(IterateOpenedRowsTest, ARegionHoldsTheRowsThatItTouches)
{
    EXPECT_EQ(FindIn({60, 30, 200, 10}), "1 2");
    // Unlike a point, a region also finds rows out of view: 230 to 260 touches row 12, which
    // reaches from 228 to 247, and row 13, from 247 to 266.
    EXPECT_EQ(FindIn({60, 230, 1, 30}), "12 13"); // out of view
    EXPECT_EQ(FindIn({5, 30, 10, 10}), "1 2"); // in the indent
    EXPECT_EQ(FindIn({190, 30, 5, 10}), ""); // beside the columns
}

TEST_F(IterateOpenedRowsTest, TrianglesStayWhileTheirRowsAreInView)
{
    TreeRowP const child = Append("child", rows[1]);
    tree->SetRowDisclosureChangedCallback(Callback([this](TreeRowP row, bool open) {
        heard.push_back((open ? "+" : "-") + names[row.get()]);
    }));
    tree->LayoutAfterInsertRow(nullptr, true);
    auto const triangle = GetInnerView()->GetRowToSpinnerMap().at(rows[1]);
    EXPECT_EQ(triangle->UI_GetLocalRectF(true), RectT<float>(3, 21, 14, 14));

    MoveTo(*triangle, {5, 5});
    desk.Hold(VK_LBUTTON);
    // The button goes down and up on the same triangle, though its row has moved by 19 in between,
    // from 21 to 2. That works only if the triangle is kept and moved, not made anew.
    tree->RemoveRow(rows[0], true, false); // the row moves up
    Paint();
    MoveTo(*triangle, {5, 5});
    desk.Release(VK_LBUTTON);
    tree->LayoutAfterInsertRow(nullptr, true); // while it turns
    desk.Advance(200);
    EXPECT_THAT(PopHeard(), ElementsAre("-1"));
    EXPECT_FALSE(rows[1]->IsOpen());
    EXPECT_EQ(triangle->UI_GetLocalRectF(true), RectT<float>(3, 2, 14, 14));

    // The disabled state must outlive the triangle: scrolling away drops it, and the one that is
    // there after scrolling back must be disabled too.
    tree->SetDisclosureTriangleDisabled(rows[1], true);
    ScrollTo(19);
    EXPECT_THAT(GetInnerView()->GetRowToSpinnerMap(), IsEmpty());
    tree->ScrollToTop();
    EXPECT_TRUE(GetInnerView()->GetRowToSpinnerMap().at(rows[1])->IsDisabled());
    tree->RemoveRow(child, false, false);
    Paint();
    EXPECT_THAT(GetInnerView()->GetRowToSpinnerMap(), IsEmpty());
}

TEST_F(IterateOpenedRowsTest, ATriangleOpensItsRowOrAll)
{
    for (int const i : {0, 2, 4}) {
        tree->CloseRow(rows[std::size_t(i)]);
        Append("child", rows[std::size_t(i)]);
    }
    tree->SetAllowOpeningAndClosingAllRowsAtOnceViaOptionKey(true);
    tree->SetDisclosureTrianglesWantsFocus(true);
    tree->SetWantsKeyboardFocus(true);
    tree->SetRowDisclosureChangedCallback(Callback([this](TreeRowP row, bool open) {
        heard.push_back((open ? "+" : "-") + names[row.get()]);
    }));
    Paint();
    // Looks the triangle up at each call, because scrolling away drops it; at() throws if the row
    // has none.
    auto const getTriangle = [&](std::size_t row) {
        return GetInnerView()->GetRowToSpinnerMap().at(rows[row]);
    };
    auto const click = [&](std::size_t row) {
        Click(*getTriangle(row));
        desk.Advance(1000); // until it has turned
    };
    click(2);
    EXPECT_TRUE(rows[2]->IsOpen());
    EXPECT_FALSE(rows[4]->IsOpen());
    EXPECT_TRUE(getTriangle(2)->UI_HasKeyboardFocus(true));
    ScrollTo(12);
    EXPECT_TRUE(tree->UI_HasKeyboardFocus(false));
    tree->ScrollToTop();
    EXPECT_TRUE(getTriangle(2)->UI_HasKeyboardFocus(true)); // again

    tree->CloseRow(rows[2]);
    tree->SetDisclosureTriangleDisabled(rows[2], true);
    // With Alt held, a click on one triangle opens the other rows too, except row 2, whose
    // triangle is disabled.
    desk.Hold(VK_MENU);
    click(0);
    desk.Release(VK_MENU);
    EXPECT_TRUE(rows[0]->IsOpen() && rows[4]->IsOpen());
    EXPECT_FALSE(rows[2]->IsOpen());
    UI_MCTTestingSupport::ExpandCollapseRow(
        GetInnerView().get(), rows[4].get(), Flags<unsigned char>(), false);
    UI_MCTTestingSupport::ExpandCollapseRow(
        GetInnerView().get(), rows[5].get(), Flags<unsigned char>(), false); // has none
    // Neither CloseRow nor the opening of all rows with Alt is reported here, and row 5 has no
    // children, so the call for it adds nothing.
    EXPECT_THAT(PopHeard(), ElementsAre("+2", "-4"));
}

TEST_F(IterateOpenedRowsTest, ACustomChildTakesThePlaceOfRows)
{
    tree->SetRowHasCustomChild(rows[1], true, 40);
    auto const view = rows[1]->GetCustomChild();
    ASSERT_TRUE(view);
    EXPECT_EQ(view->UI_GetLocalRectF(true), RectT<float>(0, 37, 187, 40));
    // The child of height 40 moves row 2 down by 41, from 38 to 79.
    EXPECT_EQ(rows[2]->GetCellRect(1).Top(), 79);
    tree->SetRowHasCustomChild(rows[1], true, 50);
    EXPECT_EQ(rows[1]->GetCustomChild(), view);
    EXPECT_EQ(view->UI_GetLocalRectF(true).Height(), 50);
    tree->CloseRow(rows[1]);
    // Closing the row hides the view but keeps it, whereas scrolling the row away makes the row
    // let go of it.
    EXPECT_TRUE(view->UI_IsHidden());
    EXPECT_EQ(rows[2]->GetCellRect(1).Top(), 38);
    ScrollTo(10);
    EXPECT_EQ(rows[1]->GetCustomChild(), nullptr);
    tree->ScrollToTop();
    EXPECT_TRUE(rows[1]->GetCustomChild());
    tree->SetRowHasCustomChild(rows[1], false, 0);
    EXPECT_EQ(rows[1]->GetCustomChild(), nullptr);
}

// Whatever a callback of a paint does, no one touches what is gone.
TEST_F(IterateOpenedRowsTest, PaintsSurviveTheirCallbacks)
{
    std::pair<char const*, std::function<void()>> const cases[] = {
        {"remove rows",
            [&] {
                tree->RemoveRows({rows[0], rows[1], rows[9]}, true);
            }},
        {"remove all rows", [&] { tree->RemoveAllRows(false); }},
        {"remove a column", [&] { tree->RemoveColumn(1); }},
        {"paint", [&] { tree->UI_UpdateNow(Flags<ULong32>(ui::UI_Node::kUpdateWindowNow)); }},
        {"remove the tree", [&] { content->ChildRemove(tree); }},
    };
    for (auto const& [name, act] : cases) {
        for (bool const whilePainting : {true, false}) {
            SCOPED_TRACE(name);
            tree = Show(new UI_MultiColumnTree(3), {10, 10, 200, 191});
            tree->Init(Flags<ULong32>());
            rows.clear();
            for (int i = 0; i < 10; ++i)
                rows.push_back(Append("row"));
            // heard doubles as the flag for the first call. It is filled before act runs, since
            // act may paint and so come back here. The capture act = act is needed because C++17
            // does not let a lambda capture a structured binding directly.
            auto const actOnce = [&act = act, &acted = heard] {
                if (acted.empty()) {
                    acted.emplace_back("acted");
                    act();
                }
            };
            if (whilePainting)
                tree->SetDrawCellOfRowCallback(
                    Callback([=](auto*, TreeRowP, ULong32, RectT<float>) { actOnce(); }));
            else
                tree->SetRowVisibilityAboutToChangeCallback(Callback([=](TreeRowP) { actOnce(); }));
            tree->UI_InvalidateAll();
            Paint();
            EXPECT_THAT(PopHeard(), ElementsAre("acted"));
            Paint();
            // Ten rows of 19 fit into a height of 191, so all opened rows must be visible again. A
            // tree that was taken out of its parent is compared with itself.
            EXPECT_EQ(tree->GetVisibleRows().size(),
                tree->UI_GetParentNode() ? tree->GetOpenedRows().size()
                                         : tree->GetVisibleRows().size());
            content->ChildRemove(tree);
        }
    }
}

} // namespace zylui::controls
