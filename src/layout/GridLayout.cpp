/*
 * Places layouts in a grid whose columns are as wide as their widest cell and whose rows are as
 * high as their highest. GetInitialSize measures the cells and fills the row and column sizes,
 * which SetLocation then uses to hand out rectangles from the top left.
 */
#include "zylui/layout/GridLayout.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace zylui::layout {
namespace {

// Spacing goes between parts only: 10, 20 and 30 with a spacing of 4 give 2 * 4 + 60 = 68. The
// parts must not be empty, which the constructor ensures with at least one row and one column.
float GetLength(std::vector<float> const& parts, float spacing)
{
    return std::accumulate(
        parts.begin(), parts.end(), spacing * static_cast<float>(parts.size() - 1));
}

} // namespace

GridLayout::GridLayout(ULong32 rows, ULong32 columns, float rowSpacing, float columnSpacing)
    : SmartLayout({0, 0})
    , mRowSpacing(rowSpacing)
    , mColumnSpacing(columnSpacing)
    , mRowHeights(std::max<std::size_t>(rows, 1))
    , mColumnWidths(std::max<std::size_t>(columns, 1))
    , mCells(mRowHeights.size() * mColumnWidths.size())
{
}

void GridLayout::SetCellLayout(
    ULong32 row, ULong32 column, boost::intrusive_ptr<SmartLayout> layout)
{
    if (row < mRowHeights.size() && column < mColumnWidths.size())
        mCells[row * mColumnWidths.size() + column] = std::move(layout);
}

PointT<float> GridLayout::GetInitialSize()
{
    std::fill(mRowHeights.begin(), mRowHeights.end(), 0.0f);
    std::fill(mColumnWidths.begin(), mColumnWidths.end(), 0.0f);
    for (std::size_t i = 0; i < mCells.size(); ++i) {
        if (!mCells[i])
            continue;
        PointT<float> const size = mCells[i]->GetInitialSize();
        // Cells are stored row by row: with 3 columns, index 5 is column 2 of row 1.
        float& width = mColumnWidths[i % mColumnWidths.size()];
        float& height = mRowHeights[i / mColumnWidths.size()];
        width = std::max(width, size.x);
        height = std::max(height, size.y);
    }
    mInitialSize = {std::ceil(GetLength(mColumnWidths, mColumnSpacing)),
        std::ceil(GetLength(mRowHeights, mRowSpacing))};
    return mInitialSize;
}

void GridLayout::SetLocation(RectT<float> const& bounds)
{
    Placing_ const placing(this);
    // Measured afresh, for the cells may have changed since the sizes were last filled in.
    GetInitialSize();
    // Cells begin at whole units, also when the bounds do not.
    RectT<float> room;
    // With bounds from 0.5 to 10.5 a column of width 10 runs from 1 to 11, which fits only because
    // the room is widened to 0 to 11.
    room.SetEdges(std::floor(bounds.Left()), std::floor(bounds.Top()), std::ceil(bounds.Right()),
        std::ceil(bounds.Bottom()));

    float y = bounds.Top();
    for (std::size_t row = 0; row < mRowHeights.size(); ++row) {
        float x = bounds.Left();
        for (std::size_t column = 0; column < mColumnWidths.size(); ++column) {
            RectT<float> cell(std::ceil(x), std::ceil(y), std::floor(mColumnWidths[column]),
                std::floor(mRowHeights[row]));
            // A cell that is not wholly inside gets an empty rectangle instead of a clipped one.
            if (cell.Intersection(room) != cell)
                cell = {};
            x += mColumnWidths[column] + mColumnSpacing;
            // Held by a copy, since placing it may put another layout into this cell.
            boost::intrusive_ptr<SmartLayout> const layout =
                mCells[row * mColumnWidths.size() + column];
            if (layout)
                layout->SetLocation(cell);
            if (!placing.IsLatest())
                return;
        }
        y += mRowHeights[row] + mRowSpacing;
    }
}

} // namespace zylui::layout
