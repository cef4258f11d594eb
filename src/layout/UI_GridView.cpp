#include "zylui/layout/UI_GridView.h"

#include "ui/KeepChildrenInPlace.h"
#include "zylcore/text/Streams.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/ScSaveSurfaceState.h"
#include "zylui/drawbot/ShapeHelpers.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/themes/Theme.h"

#include <algorithm>

namespace zylui::ui {

using boost::intrusive_ptr;
using zylcore::utility::HoldIfCounted;

namespace {

// Rows or columns of the usual length that a view of this length has room for, with the last cut
// off
std::size_t CountParts(float length, float partLength)
{
    constexpr float kLongestView = 16384;
    if (!(length > 0))
        return 1;
    return static_cast<std::size_t>(std::min(length, kLongestView) / partLength + 1);
}

template <class GetLength> UTF16String WriteLengths(std::size_t count, GetLength getLength)
{
    zylcore::oUTF16StringStream text;
    for (std::size_t i = 0; i < count; ++i)
        text << (i > 0 ? L"," : L"") << getLength(i);
    return text.str();
}

template <class SetLength>
void ReadLengths(UTF16String const& text, std::size_t count, SetLength setLength)
{
    std::size_t start = 0;
    for (std::size_t i = 0; i < count && start <= text.size(); ++i) {
        std::size_t const end = std::min(text.find(L',', start), text.size());
        zylcore::iUTF16StringStream part(text.substr(start, end - start));
        float length = 0;
        if (part >> length)
            setLength(i, length);
        start = end + 1;
    }
}

} // namespace

bool UI_GridView::S_DrawCellBorders = false;

UI_GridView::UI_GridView(PointT<float> const& size)
    : mFormatter(new layout::UI_SimpleLayoutFormatter)
{
    UI_SetNodeID("UI_GridView");
    FitGrid_(size);
}

void UI_GridView::FitGrid_(PointT<float> const& size)
{
    mGrid.SetGridSize(
        CountParts(size.y, UI_Grid::kRowHeight), CountParts(size.x, UI_Grid::kColumnWidth));
    mFittedGrid = mGrid.GetChangeCount_();
}

void UI_GridView::GetMargins(Long32& horizontal, Long32& vertical) const
{
    horizontal = mHorizontalMargin;
    vertical = mVerticalMargin;
}

void UI_GridView::SetMargins(Long32 horizontal, Long32 vertical)
{
    mHorizontalMargin = horizontal;
    mVerticalMargin = vertical;
}

void UI_GridView::SetLayoutFormatter(layout::UI_LayoutFormatter* formatter)
{
    if (formatter != mFormatter.get())
        mFormatter.reset(formatter);
}

RectT<float> UI_GridView::GetGridRectF() const
{
    return UI_GetLocalRectF(false).Inset(
        static_cast<float>(mHorizontalMargin), static_cast<float>(mVerticalMargin));
}

// Layout

void UI_GridView::UpdateGrid(drawbot::SupplierInterface const* supplier)
{
    mGrid.ForEachCell_([this](UI_Cell& cell) { cell.FetchNodes(*this); });
    RecalcLayout(supplier);
}

void UI_GridView::RecalcLayout(drawbot::SupplierInterface const* supplier)
{
    auto const keepAlive = HoldIfCounted(this);
    auto const formatter = mFormatter; // a node may replace it
    if (formatter)
        formatter->RecalcLayout(supplier, *this);
    if (S_DrawCellBorders)
        UI_InvalidateAll(); // cells without nodes may have moved too
}

void UI_GridView::UI_SetLocalRectF(RectT<float> const& frame)
{
    if (!mEditMode)
        return UI_SubView::UI_SetLocalRectF(frame);
    auto const keepChildren = KeepChildrenInPlace(this);
    UI_SubView::UI_SetLocalRectF(frame);
}

void UI_GridView::UI_SizeChanged(RectT<float> const& bounds)
{
    UI_SubView::UI_SizeChanged(bounds);
    bool const waits = !mInitialized && bounds.IsEmpty();
    if (waits || (mInitialized && !mEditMode))
        return;
    if (mEditMode || mGrid.GetChangeCount_() == mFittedGrid)
        FitGrid_(bounds.GetSize());
    RecalcLayout(UI_GetDrawSupplier());
    mInitialized = true;
}

// Nodes

void UI_GridView::ChildRemoved(intrusive_ptr<UI_Node> child)
{
    mGrid.ForEachCell_([&child](UI_Cell& cell) { cell.RemoveNode(child); });
    UI_SubView::ChildRemoved(child);
}

void UI_GridView::AddNodeToSelectedCell(intrusive_ptr<UI_Node> node)
{
    constexpr float kDistance = 4;
    UI_Grid::CellPointer const cell = mGrid.GetSelectedCell();
    if (!cell)
        return;
    PointT<float> corner = cell->GetLocalRectF().GetOrigin();
    corner += kDistance;
    node->UI_SetLocalRectF({corner, node->UI_GetLocalRectF(true).GetSize()});
    cell->AddNode(node);
}

void UI_GridView::MoveNode(
    intrusive_ptr<UI_Cell> from, intrusive_ptr<UI_Cell> to, intrusive_ptr<UI_Node> node)
{
    constexpr float kDistance = 4; // of nodes that lay left of the cell, or above
    RectT<float> const frame = node->UI_GetLocalRectF(true);
    PointT<float> const corner = to->GetLocalRectF().GetOrigin();
    PointT<float> offset = frame.GetOrigin() - corner;
    offset = {offset.x < 0 ? kDistance : offset.x, offset.y < 0 ? kDistance : offset.y};
    node->UI_SetLocalRectF({corner + offset, frame.GetSize()});
    if (from)
        from->RemoveNode(node);
    to->AddNode(node);
}

// Sizes as text

UTF16String UI_GridView::GetRowHeightsAsString() const
{
    return WriteLengths(
        mGrid.GetNumberOfRows(), [this](std::size_t row) { return mGrid.GetRowHeight(row); });
}

UTF16String UI_GridView::GetColumnWidthsAsString() const
{
    return WriteLengths(mGrid.GetNumberOfColumns(),
        [this](std::size_t column) { return mGrid.GetColumnWidth(column); });
}

void UI_GridView::SetRowHeightsFromString(UTF16String const& text)
{
    ReadLengths(text, mGrid.GetNumberOfRows(),
        [this](std::size_t row, float height) { mGrid.SetRowHeight(row, height); });
}

void UI_GridView::SetColumnWidthsFromString(UTF16String const& text)
{
    ReadLengths(text, mGrid.GetNumberOfColumns(),
        [this](std::size_t column, float width) { mGrid.SetColumnWidth(column, width); });
}

// Guides: the strips along the borders between rows or columns, by which an editor moves these

int UI_GridView::GetRowGuideForPosition(PointT<float> const& position) const
{
    RectT<float> const grid = GetGridRectF();
    RectT<float> strip(grid.Left() - 2, grid.Top(), grid.Width(), 4);
    for (std::size_t row = 0; row < mGrid.GetNumberOfRows(); ++row) {
        strip.Offset(0, mGrid.GetRowHeight(row));
        if (strip.ContainsHalfOpen(position))
            return static_cast<int>(row);
    }
    return -1;
}

int UI_GridView::GetColumnGuideForPosition(PointT<float> const& position) const
{
    RectT<float> const grid = GetGridRectF();
    RectT<float> strip(grid.Left() - 2, grid.Top(), 4, grid.Height());
    for (std::size_t column = 0; column < mGrid.GetNumberOfColumns(); ++column) {
        strip.Offset(mGrid.GetColumnWidth(column), 0);
        if (strip.ContainsHalfOpen(position))
            return static_cast<int>(column);
    }
    return -1;
}

// Borders

void UI_GridView::UI_Draw(drawbot::Drawbot* drawbot) const
{
    if (S_DrawCellBorders) {
        RectT<float> const grid = GetGridRectF();
        UI_ClipToRect(RectT<float>(grid).Inset(-1, -1), drawbot);
        Draw(grid, mGrid, drawbot);
    }
    UI_Node::UI_Draw(drawbot);
}

void UI_GridView::Draw(RectT<float> const& gridRect, UI_Grid const& grid, drawbot::Drawbot* drawbot)
{
    drawbot::ColorRGBA const color = GetIconType() == kIconsForDarkTheme
        ? drawbot::ColorRGBA(0.5f, 0.5f, 0.9f, 1)
        : drawbot::ColorRGBA(0.2f, 0.2f, 0.5f, 1);
    auto const stroke = [&](RectT<float> const& rect, float width) {
        StrokeRect(
            drawbot, RectToWholePixels(rect, zylcore::geom::PixelRounding::kNearest), color, width);
    };
    drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
    drawbot->GetSurface()->SetAntiAliasPolicy(drawbot::kAntiAliasNone);
    grid.ForEachCell_([&](UI_Cell const& cell) {
        if (cell.IsVisible())
            stroke(cell.GetLocalRectF(), cell.IsSelected() ? 3.0f : 1.0f);
    });
    stroke(gridRect, 1);
}

} // namespace zylui::ui
