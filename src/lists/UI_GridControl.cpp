#include "zylui/lists/UI_GridControl.h"

#include "MoveElement.h"
#include "Presses.h"
#include "ui/NameFromNodeID.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/containers/UI_ScrollView.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/PaintedArea.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/WeakNode.h"

#include <algorithm>
#include <cmath>

namespace zylui::controls {

using ui::PointerEvent;
using zylcore::geom::RoundToInt;
using zylcore::utility::HoldIfCounted;

// The content of the scroll view, which may outlive the grid
class UI_GridControl::Content : public UI_ControlView {
public:
    explicit Content(UI_GridControl* grid)
        : mGrid(grid)
    {
        UI_SetNodeID("UI_GridControlInnerView");
    }

    void UI_Draw(drawbot::Drawbot* drawbot) const override
    {
        drawbot::ScSaveSurfaceState const saved(drawbot->GetSurface());
        UI_ClipToSelf(drawbot);
        if (auto const grid = HoldIfCounted(mGrid.Get()))
            grid->DrawCells(drawbot);
    }

    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override
    {
        auto const grid = HoldIfCounted(mGrid.Get());
        if (!grid)
            return false;
        grid->SendHover(event);
        if (event.IsAction(PointerEvent::kActionMove))
            FollowToolTip(*grid);
        if (target != this || !event.IsAction(PointerEvent::kActionDown))
            return false;
        grid->Press(event);
        return true;
    }

private:
    // Hosts give each cell a tip of its own by changing that of the grid.
    void FollowToolTip(UI_GridControl const& grid)
    {
        UTF16String const tip = ui::GetToolTip(grid);
        UTF16String const last = UI_GetToolTip();
        if (tip == last)
            return;
        UI_SetToolTip(tip);
        if (!last.empty())
            UI_DisplayToolTip(/*immediately=*/true);
    }

    ui::WeakNode<UI_GridControl> mGrid;
};

// Moves the pressed item to each cell that the mouse comes to. Hosts may remove items meanwhile.
class UI_GridControl::Drag : public ui::InputCapture {
public:
    Drag(
        UI_GridControl* grid, ui::MouseEvent const& press, int position, PointT<float> const& start)
        : InputCapture(grid->mContent, press)
        , mGrid(grid)
        , mStartCell(position)
        , mCurrentCell(mStartCell)
        , mStart(start)
    {
        grid->mDrag = this;
    }
    ~Drag() override
    {
        if (mGrid && mGrid->mDrag == this)
            mGrid->mDrag = nullptr;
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
        auto const grid = HoldIfCounted(mGrid.Get());
        if (!event.IsAction(PointerEvent::kActionMove) || !grid)
            return false;
        mDragging = mDragging || IsDrag(event.GetPosition() - grid->GetScrolled() - mStart);
        int const cell = grid->GetCellIndexFromPoint(event.GetPosition(), false);
        if (!mDragging || cell == 0 || cell == mCurrentCell || mCurrentCell == 0)
            return true;
        grid->MoveItem(std::exchange(mCurrentCell, cell), cell);
        grid->MakeCellVisible(cell);
        return true;
    }

    void End() override
    {
        auto const grid = HoldIfCounted(mGrid.Get());
        if (!grid || mCurrentCell == mStartCell)
            return;
        if (HasBeenCancelled())
            grid->MoveItem(mCurrentCell, mStartCell);
        else
            grid->GridOrderChanged();
    }

private:
    ui::WeakNode<UI_GridControl> mGrid;
    int mStartCell;
    int mCurrentCell;
    PointT<float> mStart; // in the visible part
    bool mDragging = false;
};

UI_GridControl::UI_GridControl(int cellWidth, int cellHeight, bool dragReorder)
    : mContent(new Content(this))
    , mScrollView(new UI_ScrollView(Flags<ULong32>(kScrollViewNoHorizontalScrollBar), mContent))
    , mCellWidth(std::max(cellWidth, 1))
    , mCellHeight(std::max(cellHeight, 1))
    , mDragReorder(dragReorder)
{
    UI_SetNodeID("UI_GridControl");
    mScrollView->UI_Show(true);
    ChildPushBack(mScrollView);
}

UI_GridControl::~UI_GridControl()
{
    zylcore::config::ErrorManager::Get().Run([this] { TellOfRemoved(std::exchange(mItems, {})); });
}

// Items. Whoever hears that one has gone may change the grid or end it, so that comes last.

bool UI_GridControl::RegisterRemoveItemFn(RemoveItemFn function)
{
    mRemoveItem = function;
    return true;
}

bool UI_GridControl::AddItem(void* data)
{
    mItems.push_back(data);
    ArrangeCells();
    return true;
}

bool UI_GridControl::RemoveItem(int position)
{
    if (!HasItem(position))
        return false;
    auto const removeItem = mRemoveItem;
    void* const data = GetCellData(position);
    KeepScrolledPlace();
    if (data == mNextInView)
        mNextInView = GetCellData(position + 1);
    mItems.erase(mItems.begin() + position - 1);
    if (mDrag)
        mDrag->ItemRemoved(position);
    ArrangeCells();
    if (removeItem)
        removeItem(data, position);
    return true;
}

bool UI_GridControl::RemoveAllItems()
{
    KeepScrolledPlace();
    auto const removed = std::exchange(mItems, {});
    if (mDrag)
        mDrag->Forget();
    ArrangeCells();
    TellOfRemoved(removed);
    return true;
}

void UI_GridControl::TellOfRemoved(std::vector<void*> const& items) const
{
    auto const removeItem = mRemoveItem;
    int position = 0;
    for (void* const data : items) {
        if (removeItem)
            removeItem(data, ++position);
    }
}

void UI_GridControl::MoveItem(int from, int to)
{
    if (!HasItem(from) || !HasItem(to))
        return;
    MoveElement(mItems, static_cast<std::size_t>(from - 1),
        static_cast<std::size_t>(from < to ? to : to - 1));
    mContent->UI_InvalidateAll();
}

void* UI_GridControl::GetCellData(int position) const
{
    return HasItem(position) ? mItems[static_cast<std::size_t>(position - 1)] : nullptr;
}

int UI_GridControl::FindItem(void const* data) const
{
    auto const found = std::find(mItems.begin(), mItems.end(), data);
    return !data || found == mItems.end() ? 0 : static_cast<int>(found - mItems.begin()) + 1;
}

// Layout

bool UI_GridControl::SetCellSize(int width, int height)
{
    if (width < 1 || height < 1)
        return false;
    mCellWidth = width;
    mCellHeight = height;
    ArrangeCells();
    return true;
}

bool UI_GridControl::RecalcGridInfo()
{
    ArrangeCells();
    return true;
}

void UI_GridControl::ArrangeCells()
{
    mContent->UI_InvalidateAll();
    RectT<float> const room = mScrollView->UI_GetLocalRectF(false);
    SetColumnsAndRows(room.Width());
    if (static_cast<float>(mRows) * static_cast<float>(mCellHeight) > room.Height())
        SetColumnsAndRows(room.Width() - mScrollView->GetScrollBarSize());

    RectT<float> const content(0, 0, static_cast<float>(mColumns) * static_cast<float>(mCellWidth),
        static_cast<float>(mRows) * static_cast<float>(mCellHeight));
    if (content == mScrollView->GetContentRectF())
        return;
    mScrolledPlace.LayOut(
        *mScrollView,
        [this] {
            int const first = FindItem(mFirstInView);
            return GetCellOrigin(first > 0 ? first : FindItem(mNextInView));
        },
        [&] {
            mScrollView->SetContentRectF(content);
            mScrollView->Update();
        });
}

void UI_GridControl::KeepScrolledPlace()
{
    mScrolledPlace.Keep(*mScrollView, [this] {
        int const position =
            GetPosition(static_cast<long long>(GetScrolled().y) / mCellHeight + 1, 1);
        mFirstInView = GetCellData(position);
        mNextInView = mFirstInView;
        return GetCellOrigin(position);
    });
}

void UI_GridControl::SetColumnsAndRows(float width)
{
    int const columns = RoundToInt(width, zylcore::geom::Rounding::kDown) / mCellWidth;
    mColumns = mItems.empty() ? 0 : std::max(columns, 1);
    mRows = mItems.empty() ? 0 : (GetNumItems() - 1) / mColumns + 1;
}

void UI_GridControl::UI_SizeChanged(RectT<float> const& bounds)
{
    UI_ControlView::UI_SizeChanged(bounds);
    mScrollView->UI_SetLocalRectF(bounds);
    RecalcGridInfo();
}

PointT<float> UI_GridControl::GetScrolled() const
{
    return {0, mScrollView->GetViewedContentRectF().Top()};
}

bool UI_GridControl::MakeCellVisible(int position, DisplayPos::Value, DisplayPos::Value)
{
    if (!HasItem(position))
        return false;
    auto const keepAlive = HoldIfCounted(this);
    mScrollView->ScrollIntoView(GetCellRect(position), /*updateNow=*/true);
    mScrolledPlace.Forget(); // also where the cell was in view, and more are to come
    return true;
}

int UI_GridControl::GetPosition(long long row, long long column) const
{
    if (row < 1 || column < 1 || row > GetNumItems())
        return 0;
    long long const position = (row - 1) * mColumns + column;
    return position <= GetNumItems() ? static_cast<int>(position) : 0;
}

int UI_GridControl::GetCellIndexFromPoint(PointT<float> point, bool inVisibleCoordinates) const
{
    if (inVisibleCoordinates)
        point += GetScrolled();
    float const column = std::floor(point.x / static_cast<float>(mCellWidth));
    float const row = std::floor(point.y / static_cast<float>(mCellHeight));
    bool const isInside = column >= 0 && column < static_cast<float>(mColumns) && row >= 0
        && row < static_cast<float>(mRows);
    return isInside
        ? GetPosition(static_cast<long long>(row) + 1, static_cast<long long>(column) + 1)
        : 0;
}

RectT<float> UI_GridControl::GetCellRect(int position) const
{
    int const columns = std::max(mColumns, 1);
    auto const width = static_cast<float>(mCellWidth);
    auto const height = static_cast<float>(mCellHeight);
    return {static_cast<float>((position - 1) % columns) * width,
        static_cast<float>((position - 1) / columns) * height, width, height};
}

std::optional<PointT<float>> UI_GridControl::GetCellOrigin(int position) const
{
    return position > 0 ? std::optional(GetCellRect(position).GetOrigin()) : std::nullopt;
}

// Painting

void UI_GridControl::DrawCells(drawbot::Drawbot* drawbot) const
{
    drawbot::PaintedArea const area(*drawbot->GetSurface());
    RectT<float> const& bounds = area.GetBounds();
    if (bounds.IsEmpty())
        return;
    if (!mItems.empty())
        mScrolledPlace.Leave(*mScrollView);
    float const first = std::floor(bounds.Top() / static_cast<float>(mCellHeight));
    int const start = static_cast<int>(std::max(first, 0.f)) * mColumns + 1;
    for (int position = start; HasItem(position); ++position) { // each may take others away
        RectT<float> const cell = GetCellRect(position);
        if (cell.Top() >= bounds.Bottom())
            return;
        if (area.Meets(cell))
            DrawCell(drawbot, cell, position);
    }
}

// For hosts

void UI_GridControl::Press(ui::MouseEvent const& event)
{
    int const position = GetCellIndexFromPoint(event.GetPosition(), false);
    PointT<float> const visible = event.GetPosition() - GetScrolled();
    if (event.IsButton(ui::kRightButton))
        OnRButtonDown(position, visible);
    if (!event.IsButton(ui::kLeftButton))
        return;
    void const* const item = GetCellData(position);
    OnLButtonDown(position, visible); // the host may scroll, or fill the grid anew
    if (!mDragReorder)
        return;
    bool const isLeft = HasItem(position) && GetCellData(position) == item;
    ui::UI_NodeManager::Get()->BeginInputCapture(
        new Drag(this, event, isLeft ? position : FindItem(item), visible));
}

void UI_GridControl::OnLButtonDown(int, PointT<float> const&) { }

void UI_GridControl::OnRButtonDown(int, PointT<float> const&) { }

void UI_GridControl::GridOrderChanged() { }

} // namespace zylui::controls
