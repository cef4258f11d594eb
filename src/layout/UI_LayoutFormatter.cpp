#include "zylui/layout/UI_LayoutFormatter.h"

#include "ui/KeepChildrenInPlace.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/SurfaceP.h"
#include "zylui/layout/UI_GridView.h"

#include <algorithm>

namespace zylui::layout {

using ui::UI_Cell;
using ui::UI_Grid;
using ui::UI_GridView;

void UI_LayoutFormatter::CalculateCellSizes(
    drawbot::SupplierInterface const* supplier, UI_GridView& view)
{
    constexpr float kPadding = 4; // behind nodes that make their row or column grow
    drawbot::SurfaceP surface(supplier, 1, 1, false);
    if (!surface.GetImpl())
        return;
    drawbot::Drawbot drawbot(supplier, surface.GetMutableImpl());

    UI_Grid& grid = view.GetGrid();
    for (std::size_t row = 0; row < grid.GetNumberOfRows(); ++row) {
        float height = grid.GetRowHeight(row);
        for (std::size_t column = 0; column < grid.GetNumberOfColumns(); ++column) {
            UI_Grid::CellPointer const cell = grid.GetCell(row, column);
            PointT<float> const needed = cell ? cell->RecalcCellSize(&drawbot) : PointT<float>();
            if (needed.x > grid.GetColumnWidth(column))
                grid.SetColumnWidth(column, needed.x + kPadding);
            height = std::max(height, needed.y);
        }
        if (height > grid.GetRowHeight(row))
            grid.SetRowHeight(row, height + kPadding);
    }
}

void UI_LayoutFormatter::RecalcLayout(drawbot::SupplierInterface const* supplier, UI_GridView& view)
{
    if (IsFormatterInProgress())
        return;
    RectT<float> const bounds = view.UI_GetLocalRectF(false);
    RectT<float> content = bounds;
    view.GetGrid().ForEachCell_([&content](UI_Cell const& cell) {
        if (!cell.IsEmpty())
            content.Union(cell.GetLocalRectF());
    });
    if (content.Width() <= bounds.Width() && content.Height() <= bounds.Height())
        return;
    mInProgress = true;
    zylcore::utility::ScAtEnd const finished([this] { mInProgress = false; });
    ResizeGridView(supplier, content, view);
}

void UI_LayoutFormatter::ResizeGridView(
    drawbot::SupplierInterface const* supplier, RectT<float> const& contentRect, UI_GridView& view)
{
    Long32 horizontal = 0;
    Long32 vertical = 0;
    view.GetMargins(horizontal, vertical);
    RectT<float> frame = view.UI_GetLocalRectF(true);
    if (contentRect.Width() != frame.Width())
        frame.SetWidth(contentRect.Width() + static_cast<float>(2 * horizontal));
    if (contentRect.Height() != frame.Height())
        frame.SetHeight(contentRect.Height() + static_cast<float>(2 * vertical));
    {
        auto const keepChildren = ui::KeepChildrenInPlace(&view);
        view.UI_SetLocalRectF(frame);
    }
    ui::UI_Node* node = view.UI_GetParentNode();
    while (node) {
        auto const keepAlive = zylcore::utility::HoldIfCounted(node);
        if (auto* const outer = dynamic_cast<UI_GridView*>(node))
            outer->RecalcLayout(supplier);
        node = node->UI_GetParentNode();
    }
}

void UI_SimpleLayoutFormatter::RecalcLayout(
    drawbot::SupplierInterface const* supplier, UI_GridView& view)
{
    if (IsFormatterInProgress())
        return;
    CalculateCellSizes(supplier, view);

    RectT<float> const room = view.GetGridRectF();
    UI_Grid& grid = view.GetGrid();
    float y = room.Top();
    for (std::size_t row = 0; row < grid.GetNumberOfRows(); ++row) {
        float const height = grid.GetRowHeight(row);
        float x = room.Left();
        for (std::size_t column = 0; column < grid.GetNumberOfColumns(); ++column) {
            float const width = grid.GetColumnWidth(column);
            if (UI_Grid::CellPointer const cell = grid.GetCell(row, column)) {
                cell->SetLocalRectF({x, y, width, height});
                cell->SetVisible(!cell->GetLocalRectF().Intersection(room).IsEmpty());
                cell->UpdateNodesPosition();
            }
            x += width;
        }
        y += height;
    }
    UI_LayoutFormatter::RecalcLayout(supplier, view);
}

} // namespace zylui::layout
