#pragma once

#include "zylui/ui/UI_Node.h"

#include <cstddef>
#include <vector>

namespace zylui::ui {

class UI_SubView;

// The nodes in one cell of a grid view, with their places relative to the cell
class ZYLUI_API UI_Cell : public zylcore::utility::RefCountedObject {
public:
    RectT<float> const& GetLocalRectF() const { return mRect; }
    void SetLocalRectF(RectT<float> const& rect) { mRect = rect; }
    bool IsVisible() const { return mVisible; }
    void SetVisible(bool visible) { mVisible = visible; }
    bool IsSelected() const { return mSelected; }
    void SetSelected(bool selected) { mSelected = selected; }

    bool IsEmpty() const { return mNodes.empty(); }
    void AddNode(boost::intrusive_ptr<UI_Node> node);
    void RemoveNode(boost::intrusive_ptr<UI_Node> node);
    boost::intrusive_ptr<UI_Node> GetNode(Long32 index) const;
    PointT<float> GetNodeOffset(Long32 index) const;

    // The room that its nodes need, after they grew to the size that they recommend
    PointT<float> RecalcCellSize(drawbot::Drawbot* drawbot);

    virtual void FetchNodes(UI_SubView& view); // the children that begin in the cell
    virtual void UpdateNodesPosition();

private:
    struct Item_ {
        boost::intrusive_ptr<UI_Node> node;
        PointT<float> offset;
    };
    std::vector<Item_>::const_iterator Find_(UI_Node const* node) const;

    bool mVisible = true;
    bool mSelected = false;
    RectT<float> mRect;
    std::vector<Item_> mNodes;
};

// Rows and columns of cells. A grid has at least one cell once it has a size, and no more than a
// view can show.
class ZYLUI_API UI_Grid : public zylcore::utility::RefCountedObject {
public:
    using CellPointer = boost::intrusive_ptr<UI_Cell>;

    static constexpr float kRowHeight = 32; // of new rows
    static constexpr float kColumnWidth = 90;

    UI_Grid() = default;
    UI_Grid(std::size_t rows, std::size_t columns) { SetGridSize(rows, columns); }

    std::size_t GetNumberOfRows() const { return mRowHeights.size(); }
    std::size_t GetNumberOfColumns() const { return mColumnWidths.size(); }
    void GetGridSize(std::size_t& rows, std::size_t& columns) const;
    void SetGridSize(std::size_t rows, std::size_t columns); // what remains keeps its size

    CellPointer GetCell(std::size_t row, std::size_t column) const; // null outside the grid
    float GetRowHeight(std::size_t row) const { return GetLength_(mRowHeights, row); }
    float GetColumnWidth(std::size_t column) const { return GetLength_(mColumnWidths, column); }
    void SetRowHeight(std::size_t row, float height) { SetLength_(mRowHeights, row, height); }
    void SetColumnWidth(std::size_t column, float width)
    {
        SetLength_(mColumnWidths, column, width);
    }

    int GetChangeCount_() const { return mChanges; } // of the number of rows and columns

    CellPointer GetSelectedCell() const { return mSelectedCell; }
    void SelectCell(PointT<float> const& point, bool);
    // Beside the cells the row or the column is one behind the last.
    CellPointer GetCellForPoint(
        PointT<float> const& point, std::size_t& row, std::size_t& column) const;

    // Visits each cell as long as it is in the grid, row by row.
    template <class Visitor> void ForEachCell_(Visitor visit) const
    {
        for (std::size_t row = 0; row < GetNumberOfRows(); ++row) {
            for (std::size_t column = 0; column < GetNumberOfColumns(); ++column) {
                if (CellPointer const cell = GetCell(row, column))
                    visit(*cell);
            }
        }
    }

private:
    static float GetLength_(std::vector<float> const& lengths, std::size_t index) // 0 outside
    {
        return index < lengths.size() ? lengths[index] : 0;
    }
    void SetLength_(std::vector<float>& lengths, std::size_t index, float length);

    int mChanges = 0;
    std::vector<float> mRowHeights;
    std::vector<float> mColumnWidths;
    CellPointer mSelectedCell;
    std::vector<std::vector<CellPointer>> mCells; // by row and column
};

} // namespace zylui::ui
