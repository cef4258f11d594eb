/*
 * Draws a small tree onto a recording surface and compares the fills and strokes, in their order,
 * with an expected text. The tree's cell callback adds the word "cell" to the same record, so the
 * text shows what lies below a cell and what above it. Two tests run only the walk over the rows,
 * through Draw; the last one draws a whole tree without rows, with its background and frame.
 */
#include "support/PainterTest.h"
#include "zylui/lists/IterateOpenedRows.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/lists/UI_MultiColumnTreeInnerView.h"
#include "zylui/ui/OS_ReceiveData.h"

namespace zylui::controls {

namespace {

class TreePainterTest : public PainterTest {
protected:
    TreePainterTest()
    {
        tree->UI_SetLocalRectF({0, 0, 200, 100});
        tree->Init(Flags<ULong32>());
        tree->UI_SetThemeSupplier(Callback([this] { return theme; }));
        tree->SetDrawCellOfRowCallback(
            Callback([this](auto...) { surface.lines.emplace_back("cell"); }));
        // The second argument puts off the layout, which LayoutAfterInsertRow then does once for
        // both rows.
        first = tree->CreateAndAppendRow(nullptr, true, true);
        child = tree->CreateAndAppendRow(first, true, true);
        tree->LayoutAfterInsertRow(nullptr, true);
    }

    std::string Draw()
    {
        surface.lines.clear();
        // Building this temporary does the painting: given a drawbot, the constructor walks the
        // rows and draws them.
        IterateOpenedRows(
            static_cast<UI_MultiColumnTreeInnerView*>(tree->GetContentView().get()), &drawbot);
        return PopDrawing();
    }

    boost::intrusive_ptr<UI_MultiColumnTree> tree{new UI_MultiColumnTree(2)};
    TreeRowP first, child;
};

} // namespace

TEST_F(TreePainterTest, RowsPaintFromTheirBackgroundUp)
{
    // Row lines have color 329: one after each of the two rows and one more at the end. The fill
    // 246 lies behind the second row.
    EXPECT_EQ(Draw(),
        "cell | cell | stroke 329 w1 | fill 246 | cell | cell | stroke 329 w1 | stroke 329 w1");

    // SelectRow comes first because its last argument clears the cell selection. The selected row
    // then gets 331 in place of 246, and the stroke 332 comes last, over the cells.
    tree->SelectRow(child, true, true, true);
    tree->SelectCell(1, true, nullptr);
    first->SetBackgroundColor(theme->GetColor(77));
    tree->SetDrawGridLines(false, true);
    EXPECT_EQ(Draw(),
        "fill 77 | cell | stroke 328 w1 | cell | stroke 328 w1"
        " | fill 331 | cell | stroke 328 w1 | cell | stroke 328 w1 | stroke 332 w1");

    tree->SetRowSelectionColorCallback(Callback([] { return 88; }));
    tree->SetColumnGridLineColor(theme->GetColor(99));
    // A column of width 0 keeps its line but paints no cell, so a row now shows one cell between
    // two lines.
    tree->SetColumnWidth(0, 0);
    EXPECT_EQ(Draw(),
        "fill 77 | stroke 99 w1 | cell | stroke 99 w1"
        " | fill 88 | stroke 99 w1 | cell | stroke 99 w1 | stroke 332 w1");
}

TEST_F(TreePainterTest, ADragShowsWhereItGoes)
{
    tree->SetSupportDragOverRow(true);
    tree->SetDrawGridLines(false, false);
    tree->SetDropSupportCallback(Callback([](auto, UI_MultiColumnTree::DropSupportData* data) {
        if (data)
            data->accepted = true;
        return true;
    }));
    datatransfer::OS_ReceiveData data;
    Long32 effect = 0;
    auto const drawDragTo = [&](float y) {
        tree->UI_HandleDragOver({60, y}, data, effect);
        return Draw();
    };
    tree->UI_HandleDragEnter({60, 10}, data, effect);
    EXPECT_EQ(drawDragTo(10), "fill 335 | cell | cell | fill 246 | cell | cell");
    EXPECT_EQ(drawDragTo(1), "cell | cell | stroke 336 w3 | fill 246 | cell | cell");
    EXPECT_EQ(drawDragTo(90), "cell | cell | fill 246 | cell | cell | stroke 336 w3");

    auto const getColor = [](auto const&, float& alpha) {
        alpha = 0.5f;
        return 88;
    };
    tree->SetRowDragOverColorCallback(Callback(getColor));
    tree->SetRowDragOverBetweenColorCallback(Callback(getColor));
    EXPECT_EQ(drawDragTo(10), "fill 88 | cell | cell | fill 246 | cell | cell");
    EXPECT_EQ(drawDragTo(90), "cell | cell | fill 246 | cell | cell | stroke 88 w3");
    tree->UI_HandleDragLeave(data);
    EXPECT_EQ(Draw(), "cell | cell | fill 246 | cell | cell");
}

TEST_F(TreePainterTest, AFrameGoesAroundAll)
{
    boost::intrusive_ptr<UI_MultiColumnTree> const empty(new UI_MultiColumnTree);
    empty->UI_SetLocalRectF({0, 0, 50, 50});
    empty->UI_SetThemeSupplier(Callback([this] { return theme; }));
    auto const draw = [&] {
        empty->UI_Draw(&drawbot);
        return PopDrawing();
    };
    EXPECT_EQ(draw(), "fill 322 | stroke 324 w1");
    empty->ShowDragFeedback(true);
    EXPECT_EQ(draw(), "fill 322 | stroke 244 w1 | stroke 245 w1");
    // Without a border the two strokes of the drag feedback go as well, though the feedback is
    // still on.
    empty->SetShowBorder(false);
    EXPECT_EQ(draw(), "fill 322");
    empty->SetDrawTreeBackgroundCallback(
        Callback([this](auto...) { surface.lines.emplace_back("own"); }));
    EXPECT_EQ(draw(), "own");
}

} // namespace zylui::controls
