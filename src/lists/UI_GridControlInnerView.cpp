#include "UI_GridControlInnerView.h"

#include "MoveElement.h"
#include "Presses.h"
#include "ui/NameFromNodeID.h"
#include "zylui/containers/UI_ScrollView.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/ui/InputCapture.h"

#include <cmath>

namespace zylui::controls {

using ui::PointerEvent;
using zylcore::geom::RoundToInt;
using zylcore::utility::HoldIfCounted;

// Moves the pressed item to each cell that the mouse comes to. Hosts may remove items meanwhile, so
// it is there as soon as they hear of the press.
class UI_GridControlInnerView::GridInputCapture : public ui::InputCapture {
public:
    GridInputCapture(UI_GridControlInnerView* view, ui::MouseEvent const& press)
        : InputCapture(view, press)
        , mStartCell(view->GetPosition(press.GetPosition()))
        , mCurrentCell(mStartCell)
        , mStart(view->GetVisiblePoint(press))
        , mInnerView(view)
    {
        view->mDrag = this;
    }
    ~GridInputCapture() override
    {
        if (mInnerView->mDrag == this)
            mInnerView->mDrag = nullptr;
    }

    void ItemRemoved(int position)
    {
        if (position == mCurrentCell) {
            Forget();
            return;
        }
        int const placeAmongOthers = position < mCurrentCell ? position : position - 1;
        if (placeAmongOthers < mStartCell)
            --mStartCell;
        if (position < mCurrentCell)
            --mCurrentCell;
    }
    void Forget() { mStartCell = mCurrentCell = 0; } // the item has gone

    bool DoMouseEvent(ui::MouseEvent const& event) override
    {
        if (!event.IsAction(PointerEvent::kActionMove))
            return false;
        mDragging = mDragging || IsDrag(mInnerView->GetVisiblePoint(event) - mStart);
        int const cell = mInnerView->GetPosition(event.GetPosition());
        if (!mDragging || cell == 0 || cell == mCurrentCell || mCurrentCell == 0)
            return true;
        mInnerView->MoveItem(std::exchange(mCurrentCell, cell), cell);
        if (auto const grid = HoldIfCounted(mInnerView->mGrid))
            grid->MakeCellVisible(cell);
        return true;
    }

    void End() override
    {
        auto const grid = HoldIfCounted(mInnerView->mGrid);
        if (!grid || mCurrentCell == mStartCell)
            return;
        if (HasBeenCancelled())
            mInnerView->MoveItem(mCurrentCell, mStartCell);
        else
            grid->GridOrderChanged();
    }

private:
    int mStartCell;
    int mCurrentCell;
    PointT<float> mStart;
    bool mDragging = false;
    UI_GridControlInnerView* mInnerView; // the capture's node
};

UI_GridControlInnerView::UI_GridControlInnerView(
    UI_GridControl* grid, int cellWidth, int cellHeight, bool dragReorder)
    : mGrid(grid)
    , mCellWidth(std::max(cellWidth, 1))
    , mCellHeight(std::max(cellHeight, 1))
    , mDragReorder(dragReorder)
{
    UI_SetNodeID("UI_GridControlInnerView");
}

void UI_GridControlInnerView::LeaveGrid()
{
    mGrid = nullptr;
    mScrollView = nullptr;
    RemoveAllItems();
}

// Items. Whoever hears that one has gone may change the grid or end it, so that comes last.

void UI_GridControlInnerView::AddItem(void* data)
{
    mItems.push_back(data);
    RecalcCells();
}

void UI_GridControlInnerView::RemoveItem(int position)
{
    auto const removeItem = mRemoveItem;
    void* const data = GetData(position);
    mItems.erase(mItems.begin() + position - 1);
    if (mDrag)
        mDrag->ItemRemoved(position);
    RecalcCells();
    if (removeItem)
        removeItem(data, position);
}

void UI_GridControlInnerView::RemoveAllItems()
{
    auto const removeItem = mRemoveItem;
    auto const removed = std::exchange(mItems, {});
    if (mDrag)
        mDrag->Forget();
    RecalcCells();
    if (!removeItem)
        return;
    int position = 0;
    for (void* const data : removed)
        removeItem(data, ++position);
}

void UI_GridControlInnerView::MoveItem(int from, int to)
{
    if (!HasItem(from) || !HasItem(to))
        return;
    MoveElement(mItems, static_cast<std::size_t>(from - 1),
        static_cast<std::size_t>(from < to ? to : to - 1));
    UI_InvalidateAll();
}

void* UI_GridControlInnerView::GetData(int position) const
{
    return HasItem(position) ? mItems[static_cast<std::size_t>(position - 1)] : nullptr;
}

// Layout

void UI_GridControlInnerView::SetCellSize(int width, int height)
{
    mCellWidth = width;
    mCellHeight = height;
    RecalcCells();
}

bool UI_GridControlInnerView::RecalcCells()
{
    UI_InvalidateAll();
    if (!mScrollView)
        return true;
    RectT<float> room = mScrollView->UI_GetLocalRectF(false);
    CountCells(room);
    if (static_cast<float>(mRows) * static_cast<float>(mCellHeight) > room.Height())
        CountCells(room.SetWidth(room.Width() - mScrollView->GetScrollBarSize()));

    RectT<float> const content(0, 0, static_cast<float>(mColumns) * static_cast<float>(mCellWidth),
        static_cast<float>(mRows) * static_cast<float>(mCellHeight));
    if (content != mScrollView->GetContentRectF()) {
        mScrollView->SetContentRectF(content);
        mScrollView->Update();
    }
    return true;
}

void UI_GridControlInnerView::CountCells(RectT<float> const& bounds)
{
    CalcColumnCount(bounds);
    mRows = mItems.empty() ? 0 : (GetNumItems() - 1) / mColumns + 1;
}

bool UI_GridControlInnerView::CalcColumnCount(RectT<float> const& bounds)
{
    int const width = RoundToInt(bounds.Width(), zylcore::geom::Rounding::kDown);
    mColumns = mItems.empty() ? 0 : std::max(width / mCellWidth, 1);
    return true;
}

int UI_GridControlInnerView::GetPosition(long long row, long long column) const
{
    if (row < 1 || column < 1 || row > GetNumItems())
        return 0;
    long long const position = (row - 1) * mColumns + column;
    return position <= GetNumItems() ? static_cast<int>(position) : 0;
}

int UI_GridControlInnerView::GetPosition(PointT<float> const& point) const
{
    float const column = std::floor(point.x / static_cast<float>(mCellWidth));
    float const row = std::floor(point.y / static_cast<float>(mCellHeight));
    bool const isInside = column >= 0 && column < static_cast<float>(mColumns) && row >= 0
        && row < static_cast<float>(mRows);
    return isInside
        ? GetPosition(static_cast<long long>(row) + 1, static_cast<long long>(column) + 1)
        : 0;
}

RectT<float> UI_GridControlInnerView::GetCellRect(int position) const
{
    int const columns = std::max(mColumns, 1);
    auto const width = static_cast<float>(mCellWidth);
    auto const height = static_cast<float>(mCellHeight);
    return {static_cast<float>((position - 1) % columns) * width,
        static_cast<float>((position - 1) / columns) * height, width, height};
}

// Painting

void UI_GridControlInnerView::UI_Draw(drawbot::Drawbot* drawbot) const
{
    drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
    UI_ClipToSelf(drawbot);
    DrawCells(drawbot, RectT<float>(drawbot->GetSurface()->GetClipBounds()));
}

void UI_GridControlInnerView::DrawCells(drawbot::Drawbot* drawbot, RectT<float> const& bounds) const
{
    auto const grid = HoldIfCounted(mGrid);
    if (!grid || bounds.IsEmpty())
        return;
    float const first = std::floor(bounds.Top() / static_cast<float>(mCellHeight));
    int const start = static_cast<int>(std::max(first, 0.f)) * mColumns + 1;
    for (int position = start; HasItem(position); ++position) { // each may take others away
        RectT<float> const cell = GetCellRect(position);
        if (cell.Top() >= bounds.Bottom())
            return;
        if (cell.Left() < bounds.Right() && cell.Right() > bounds.Left())
            grid->DrawCell(drawbot, cell, position);
    }
}

// Mouse

bool UI_GridControlInnerView::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    auto const grid = HoldIfCounted(mGrid);
    if (!grid)
        return false;
    grid->SendHover(event);
    if (event.IsAction(PointerEvent::kActionMove))
        FollowToolTip(*grid);
    if (target != this || !event.IsAction(PointerEvent::kActionDown))
        return false;
    Press(*grid, event);
    return true;
}

// Hosts give each cell a tip of its own by changing that of the grid.
void UI_GridControlInnerView::FollowToolTip(UI_GridControl const& grid)
{
    constexpr Long32 kWidth = 400;

    UTF16String const tip = ui::GetToolTip(grid);
    UTF16String const last = UI_GetToolTip();
    if (tip == last)
        return;
    UI_SetToolTip(tip, kWidth);
    if (!last.empty())
        UI_DisplayToolTip(/*immediately=*/true);
}

PointT<float> UI_GridControlInnerView::GetVisiblePoint(ui::MouseEvent const& event) const
{
    float const scrolled = mScrollView ? mScrollView->GetViewedContentRectF().Top() : 0;
    return event.GetPosition() - PointT<float>(0, scrolled);
}

void UI_GridControlInnerView::Press(UI_GridControl& grid, ui::MouseEvent const& event)
{
    int const position = GetPosition(event.GetPosition());
    PointT<float> const visible = GetVisiblePoint(event);
    if (event.IsButton(ui::kRightButton))
        grid.OnRButtonDown(position, visible);
    if (!event.IsButton(ui::kLeftButton))
        return;
    boost::intrusive_ptr<GridInputCapture> const drag(
        mDragReorder ? new GridInputCapture(this, event) : nullptr);
    grid.OnLButtonDown(position, visible);
    if (drag)
        ui::UI_NodeManager::Get()->BeginInputCapture(drag);
}

} // namespace zylui::controls
