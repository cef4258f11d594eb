#include "zylui/layout/UI_Grid.h"

#include "zylcore/errors/Contract.h"
#include "zylui/ui/UI_SubView.h"

#include <algorithm>
#include <cmath>

namespace zylui::ui {

using boost::intrusive_ptr;

std::vector<UI_Cell::Item_>::const_iterator UI_Cell::Find_(UI_Node const* node) const
{
    return std::find_if(
        mNodes.begin(), mNodes.end(), [node](Item_ const& item) { return item.node == node; });
}

void UI_Cell::AddNode(intrusive_ptr<UI_Node> node)
{
    if (Find_(node.get()) == mNodes.end())
        mNodes.push_back({node, node->UI_GetLocalRectF(true).GetOrigin() - mRect.GetOrigin()});
}

void UI_Cell::RemoveNode(intrusive_ptr<UI_Node> node)
{
    auto const item = Find_(node.get());
    if (item != mNodes.end())
        mNodes.erase(item);
}

intrusive_ptr<UI_Node> UI_Cell::GetNode(Long32 index) const
{
    return mNodes.at(static_cast<std::size_t>(index)).node;
}

PointT<float> UI_Cell::GetNodeOffset(Long32 index) const
{
    return mNodes.at(static_cast<std::size_t>(index)).offset;
}

void UI_Cell::FetchNodes(UI_SubView& view)
{
    mNodes.clear();
    for (auto child = view.ChildBegin(); child != view.ChildEnd(); ++child) {
        if (mRect.ContainsHalfOpen((*child)->UI_GetLocalRectF(true).GetOrigin()))
            AddNode(*child);
    }
}

PointT<float> UI_Cell::RecalcCellSize(drawbot::Drawbot* drawbot)
{
    PointT<float> needed;
    for (auto const& [node, offset] : std::vector<Item_>(mNodes)) {
        RectT<float> frame = node->UI_GetLocalRectF(true);
        PointT<float> const wanted = node->UI_GetRecommendedSize(drawbot);
        if (wanted.x > frame.Width() || wanted.y > frame.Height())
            node->UI_SetLocalRectF({frame.GetOrigin(), wanted});
        PointT<float> const end = node->UI_GetLocalRectF(false).GetSize() + offset;
        needed = {std::max(needed.x, end.x), std::max(needed.y, end.y)};
    }
    return needed;
}

void UI_Cell::UpdateNodesPosition()
{
    for (auto const& [node, offset] : std::vector<Item_>(mNodes))
        node->UI_SetLocalRectF(
            {mRect.GetOrigin() + offset, node->UI_GetLocalRectF(false).GetSize()});
}

// The grid

namespace {

// Sizes computed from negative numbers arrive as huge unsigned ones.
std::size_t AtLeastOne(std::size_t count)
{
    return static_cast<std::ptrdiff_t>(count) < 1 ? 1 : count;
}

} // namespace

void UI_Grid::GetGridSize(std::size_t& rows, std::size_t& columns) const
{
    rows = GetNumberOfRows();
    columns = GetNumberOfColumns();
}

void UI_Grid::SetGridSize(std::size_t rows, std::size_t columns)
{
    constexpr std::size_t kMostCells = 1 << 18;
    rows = AtLeastOne(rows);
    columns = AtLeastOne(columns);
    ZYL_REQUIRE(rows <= kMostCells && columns <= kMostCells && rows * columns <= kMostCells);

    ++mChanges;
    mRowHeights.resize(rows, kRowHeight);
    mColumnWidths.resize(columns, kColumnWidth);
    mCells.resize(rows);
    for (auto& row : mCells) {
        std::size_t const before = row.size();
        row.resize(columns);
        for (std::size_t column = before; column < columns; ++column)
            row[column] = new UI_Cell;
    }
    if (auto const selected = std::exchange(mSelectedCell, nullptr))
        selected->SetSelected(false);
}

UI_Grid::CellPointer UI_Grid::GetCell(std::size_t row, std::size_t column) const
{
    return row < GetNumberOfRows() && column < GetNumberOfColumns() ? mCells[row][column] : nullptr;
}

void UI_Grid::SetLength_(std::vector<float>& lengths, std::size_t index, float length)
{
    if (index >= lengths.size() || !std::isfinite(length) || length < 0)
        return;
    lengths[index] = length;
}

void UI_Grid::SelectCell(PointT<float> const& point, bool)
{
    std::size_t row = 0;
    std::size_t column = 0;
    CellPointer const cell = GetCellForPoint(point, row, column);
    if (cell != mSelectedCell && mSelectedCell)
        mSelectedCell->SetSelected(false);
    mSelectedCell = cell;
    if (cell)
        cell->SetSelected(true);
}

UI_Grid::CellPointer UI_Grid::GetCellForPoint(
    PointT<float> const& point, std::size_t& row, std::size_t& column) const
{
    if (point.x < 0 || point.y < 0 || mCells.empty())
        return nullptr;
    row = column = 0;
    while (row < GetNumberOfRows() && mCells[row][0]->GetLocalRectF().Bottom() <= point.y)
        ++row;
    while (column < GetNumberOfColumns() && mCells[0][column]->GetLocalRectF().Right() <= point.x)
        ++column;
    return GetCell(row, column);
}

} // namespace zylui::ui
