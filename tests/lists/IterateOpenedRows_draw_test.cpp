#include "support/PainterTest.h"
#include "zylui/lists/IterateOpenedRows.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/lists/UI_MultiColumnTreeInnerView.h"

namespace zylui::controls {

namespace {

class TreePainterTest : public PainterTest {
protected:
    TreePainterTest()
    {
        tree->UI_SetLocalRectF({0, 0, 200, 100});
        tree->Init(Flags<ULong32>());
        tree->UI_SetThemeSupplier(
            boost::make_shared<ui::ThemeSupplier::element_type>([this] { return theme; }));
        tree->SetDrawCellOfRowCallback(
            boost::make_shared<UI_MultiColumnTree::DrawCellOfRowCallback::element_type>(
                [this](auto...) { surface.lines.emplace_back("cell"); }));
        first = tree->CreateAndAppendRow(nullptr, true, true);
        child = tree->CreateAndAppendRow(first, true, true);
        tree->LayoutAfterInsertRow(nullptr, true);
    }

    std::string Draw()
    {
        surface.lines.clear();
        IterateOpenedRows(
            static_cast<UI_MultiColumnTreeInnerView*>(tree->GetContentView().get()), &drawbot);
        return TakeDrawing();
    }

    boost::intrusive_ptr<UI_MultiColumnTree> tree{new UI_MultiColumnTree(2)};
    TreeRowP first, child;
};

} // namespace

TEST_F(TreePainterTest, RowsPaintFromTheirBackgroundUp)
{
    EXPECT_EQ(Draw(),
        "cell | cell | stroke 329 w1 | fill 246 | cell | cell | stroke 329 w1 | stroke 329 w1");

    tree->SelectRow(child, true, true, true);
    tree->SelectCell(1, true, nullptr);
    first->SetBackgroundColor(theme->GetColor(77));
    tree->SetDrawGridLines(false, true);
    EXPECT_EQ(Draw(),
        "fill 77 | cell | stroke 328 w1 | cell | stroke 328 w1"
        " | fill 331 | cell | stroke 328 w1 | cell | stroke 328 w1 | stroke 332 w1");

    tree->SetRowSelectionColorCallback(
        boost::make_shared<UI_MultiColumnTree::RowSelectionColorCallback::element_type>(
            [] { return 88; }));
    tree->SetColumnGridLineColor(theme->GetColor(99));
    tree->SetColumnWidth(0, 0);
    EXPECT_EQ(Draw(),
        "stroke 99 w1 | fill 77 | cell | stroke 99 w1"
        " | stroke 99 w1 | fill 88 | cell | stroke 99 w1 | stroke 332 w1");
}

} // namespace zylui::controls
