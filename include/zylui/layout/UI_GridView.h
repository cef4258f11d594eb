#pragma once

#include "zylui/layout/UI_Grid.h"
#include "zylui/layout/UI_LayoutFormatter.h"
#include "zylui/ui/UI_SubView.h"

#include <boost/shared_ptr.hpp>

namespace zylui::ui {

// Keeps its children in the cells of a table. Take it for layouts that people edit themselves. A
// child belongs to the cell in which it begins when the grid is updated, and moves with that cell.
// Cells have places once the layout was calculated.
class ZYLUI_API UI_GridView : public UI_SubView {
public:
    explicit UI_GridView(PointT<float> const& size); // for as many cells as fit into it

    // Until its first size a view makes the grid fit it, unless somebody else has given the grid
    // its rows and columns.
    bool IsInitialized() const { return mInitialized; }
    void SetIsInitialzed(bool initialized) { mInitialized = initialized; }

    // While it is edited, a new size changes the grid instead of moving the children.
    bool IsEditMode() const { return mEditMode; }
    void SetEditMode(bool edit) { mEditMode = edit; }
    bool GetAddNodeToSelectedCell() const { return mAddNodeToSelectedCell; } // for archives
    void SetAddNodeToSelectedCellState(bool add) { mAddNodeToSelectedCell = add; }

    void GetMargins(Long32& horizontal, Long32& vertical) const;
    void SetMargins(Long32 horizontal, Long32 vertical);
    layout::UI_LayoutFormatter* GetLayoutFormatter() const { return mFormatter.get(); }
    void SetLayoutFormatter(layout::UI_LayoutFormatter* formatter); // takes it over, may be null

    UI_Grid& GetGrid() { return mGrid; }
    UI_Grid const& GetGrid() const { return mGrid; }
    RectT<float> GetGridRectF() const;

    // Finds the cells' nodes anew, then lays out.
    virtual void UpdateGrid(drawbot::SupplierInterface const* supplier);
    virtual void RecalcLayout(drawbot::SupplierInterface const* supplier);

    // Numbers with commas in between. Those that are missing or make no sense change nothing.
    UTF16String GetRowHeightsAsString() const;
    UTF16String GetColumnWidthsAsString() const;
    void SetRowHeightsFromString(UTF16String const& text);
    void SetColumnWidthsFromString(UTF16String const& text);

    void AddNodeToSelectedCell(boost::intrusive_ptr<UI_Node> node); // which is a child already
    void MoveNode(boost::intrusive_ptr<UI_Cell> from, boost::intrusive_ptr<UI_Cell> to,
        boost::intrusive_ptr<UI_Node> node);

    // The row that ends, or the column, at the position, or -1
    int GetRowGuideForPosition(PointT<float> const& position) const;
    int GetColumnGuideForPosition(PointT<float> const& position) const;

    // The borders of cells, in all grid views
    static void SetDrawCellBordersState(bool draw) { S_DrawCellBorders = draw; }
    static bool CanDrawCellBorders() { return S_DrawCellBorders; }
    static void Draw(RectT<float> const& gridRect, UI_Grid const& grid, drawbot::Drawbot* drawbot);

    // UI_Node
    void UI_SetLocalRectF(RectT<float> const& frame) override;
    void UI_Draw(drawbot::Drawbot* drawbot) const override;

protected:
    void UI_SizeChanged(RectT<float> const& bounds) override;
    void ChildRemoved(boost::intrusive_ptr<UI_Node> child) override;

private:
    void FitGrid_(PointT<float> const& size);

    static bool S_DrawCellBorders;

    bool mAddNodeToSelectedCell = false;
    bool mInitialized = false;
    bool mEditMode = false;
    Long32 mHorizontalMargin = 4;
    Long32 mVerticalMargin = 4;
    boost::shared_ptr<layout::UI_LayoutFormatter> mFormatter;
    UI_Grid mGrid;
    int mFittedGrid = 0; // its change count since the view made it fit
};

} // namespace zylui::ui
