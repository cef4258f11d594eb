#include "zylui/lists/UI_GridControl.h"

#include "KnownPlace.h"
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

// An item at which people are. Its text is the data.
struct UI_GridControl::KnownItem : KnownPlace {
    std::size_t number = 0;
};

struct UI_GridControl::Places {
    KnownItem first; // in view; once it has gone, its number is that of the next one, or 0
    float hidden = 0; // of its height, above the view
    KnownItem pressed;
    PointT<float> pressedOrigin; // in the view
};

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

// Moves the pressed item to each cell that the mouse comes to. Until the host hears of it in the
// end, the numbers of the items tell his order.
class UI_GridControl::Drag : public ui::InputCapture {
public:
    Drag(UI_GridControl* grid, ui::MouseEvent const& press, KnownItem const& item,
        PointT<float> const& start)
        : InputCapture(grid->mContent, press)
        , mGrid(grid)
        , mItem(item)
        , mCell(grid->Find(item))
        , mStart(start)
    {
    }

    bool DoMouseEvent(ui::MouseEvent const& event) override
    {
        auto const grid = HoldIfCounted(mGrid.Get());
        if (!event.IsAction(PointerEvent::kActionMove) || !grid)
            return false;
        mDragging = mDragging || IsDrag(event.GetPosition() - grid->GetScrolled() - mStart);
        int const cell = grid->GetCellIndexFromPoint(event.GetPosition(), false);
        int const current = grid->Find(mItem);
        if (!mDragging || cell == 0 || current == 0)
            return true;
        mItem.number = grid->Know(current).number;
        grid->MoveItem(current, cell);
        if (std::exchange(mCell, cell) != cell)
            grid->MakeCellVisible(cell);
        return true;
    }

    void End() override
    {
        auto const grid = HoldIfCounted(mGrid.Get());
        if (!grid)
            return;
        if (mDragging) // the host may have filled the grid anew since the last move
            grid->MoveItem(grid->Find(mItem), mCell);
        auto& items = grid->mItems;
        auto const isBefore = [](Item const& a, Item const& b) { return a.number < b.number; };
        if (std::is_sorted(items.begin(), items.end(), isBefore))
            return;
        if (HasBeenCancelled()) {
            std::sort(items.begin(), items.end(), isBefore);
            return grid->mContent->UI_InvalidateAll();
        }
        for (Item& item : items)
            item.number = ++grid->mLastNumber;
        grid->GridOrderChanged();
    }

private:
    ui::WeakNode<UI_GridControl> mGrid;
    KnownItem mItem;
    int mCell; // where the mouse is
    PointT<float> mStart; // in the visible part
    bool mDragging = false;
};

UI_GridControl::UI_GridControl(int cellWidth, int cellHeight, bool dragReorder)
    : mContent(new Content(this))
    , mScrollView(new UI_ScrollView(Flags<ULong32>(kScrollViewNoHorizontalScrollBar), mContent))
    , mCellWidth(std::max(cellWidth, 1))
    , mCellHeight(std::max(cellHeight, 1))
    , mDragReorder(dragReorder)
    , mPlaces(std::make_unique<Places>())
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
    mItems.push_back({data, ++mLastNumber});
    ArrangeCells();
    return true;
}

bool UI_GridControl::RemoveItem(int position)
{
    if (!HasItem(position))
        return false;
    auto const removeItem = mRemoveItem;
    KeepScrolledPlace();
    auto const [data, number] = mItems[static_cast<std::size_t>(position - 1)];
    if (number == mPlaces->first.number)
        mPlaces->first.number = Know(HasItem(position + 1) ? position + 1 : position - 1).number;
    mItems.erase(mItems.begin() + position - 1);
    ArrangeCells();
    if (removeItem)
        removeItem(data, position);
    return true;
}

bool UI_GridControl::RemoveAllItems()
{
    KeepScrolledPlace();
    auto const removed = std::exchange(mItems, {});
    mPlaces->first.number = 0;
    ArrangeCells();
    TellOfRemoved(removed);
    return true;
}

void UI_GridControl::TellOfRemoved(std::vector<Item> const& items) const
{
    auto const removeItem = mRemoveItem;
    int position = 0;
    for (Item const& item : items) {
        if (removeItem)
            removeItem(item.data, ++position);
    }
}

void UI_GridControl::MoveItem(int from, int to)
{
    if (from == to || !HasItem(from) || !HasItem(to))
        return;
    MoveElement(mItems, static_cast<std::size_t>(from - 1),
        static_cast<std::size_t>(from < to ? to : to - 1));
    mContent->UI_InvalidateAll();
}

void* UI_GridControl::GetCellData(int position) const
{
    return HasItem(position) ? mItems[static_cast<std::size_t>(position - 1)].data : nullptr;
}

// Items that people are at

UI_GridControl::KnownItem UI_GridControl::Know(int position) const
{
    if (!HasItem(position))
        return {};
    auto const place = static_cast<std::size_t>(position - 1);
    auto const& [data, number] = mItems[place];
    return {{reinterpret_cast<std::size_t>(data), place, mItems.size()}, number};
}

// A host who fills the grid anew puts the same data in. Or he makes other data, maybe at the
// address of what he has freed: then the place tells, while there are as many.
int UI_GridControl::Find(KnownItem const& known) const
{
    auto const find = [&](std::size_t mark, auto const& getMark) {
        auto const getMarkAt = [&](std::size_t place) {
            return place < mItems.size() ? getMark(mItems[place]) : 0;
        };
        return KnownPlace{mark, known.place, known.count}.Find(
            mItems.size(), mItems.size(), getMarkAt);
    };
    std::size_t place = find(known.number, [](Item const& item) { return item.number; });
    if (place == KnownPlace::kNone && !mRemoveItem)
        place = find(
            known.text, [](Item const& item) { return reinterpret_cast<std::size_t>(item.data); });
    if (place == KnownPlace::kNone && mRemoveItem)
        place = find(0, [](Item const&) { return std::size_t(0); });
    return place == KnownPlace::kNone ? 0 : static_cast<int>(place) + 1;
}

bool UI_GridControl::KnowPressedRow(PointT<float> const& point)
{
    PointT<float> const place = mContent->UI_GlobalToLocalF(UI_LocalToGlobalF(point));
    bool const isInView = mScrollView->GetViewedContentRectF().Contains(place);
    int const position = isInView ? GetCellIndexFromPoint(place, false) : 0;
    mPlaces->pressed = Know(position);
    mPlaces->pressedOrigin = GetOriginInView(position);
    return position > 0;
}

bool UI_GridControl::HasPressedRowGone() const
{
    auto const isPressed = [this](
                               Item const& item) { return item.number == mPlaces->pressed.number; };
    return std::none_of(mItems.begin(), mItems.end(), isPressed);
}

std::optional<PointT<float>> UI_GridControl::FollowPressedRow()
{
    int const position = Find(mPlaces->pressed);
    if (position == 0)
        return std::nullopt;
    if (GetOriginInView(position) != mPlaces->pressedOrigin) // maybe out of view
        mScrollView->ScrollIntoView(GetCellRect(position), /*updateNow=*/false);
    mPlaces->pressed = Know(position);
    PointT<float> const last = std::exchange(mPlaces->pressedOrigin, GetOriginInView(position));
    PointT<float> way = mPlaces->pressedOrigin - last;
    return way *= mScrollView->GetScale();
}

// Layout

bool UI_GridControl::SetCellSize(int width, int height)
{
    if (width < 1 || height < 1)
        return false;
    KeepScrolledPlace();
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
    RectT<float> const room = UI_GetLocalRectF(false);
    SetColumnsAndRows(room.Width());
    if (static_cast<float>(mRows) * static_cast<float>(mCellHeight) > room.Height())
        SetColumnsAndRows(room.Width() - mScrollView->GetScrollBarSize());

    RectT<float> const content(0, 0, static_cast<float>(mColumns) * static_cast<float>(mCellWidth),
        static_cast<float>(mRows) * static_cast<float>(mCellHeight));
    bool const isSame = content == mScrollView->GetContentRectF();
    mScrolledPlace.LayOut(
        *mScrollView,
        [&] {
            bool const isFilledAnew = mPlaces->first.number == 0;
            bool const haveRowsMoved = !isSame || isFilledAnew; // and not only cells
            return haveRowsMoved ? std::optional(FindFirst()) : std::nullopt;
        },
        [&] {
            mScrollView->UI_SetLocalRectF(room);
            if (isSame)
                return;
            mScrollView->SetContentRectF(content);
            mScrollView->Update();
        });
}

// Who makes the cells larger and small again sees the same as before.
void UI_GridControl::KeepScrolledPlace()
{
    mScrolledPlace.Keep(*mScrollView, [this]() -> std::optional<PointT<float>> {
        PointT<float> const scrolled = GetScrolled();
        int const first = GetPosition(static_cast<long long>(scrolled.y) / mCellHeight + 1, 1);
        int const known = Find(mPlaces->first);
        bool const isInFirstRow = known >= first && known < first + mColumns;
        mPlaces->first = Know(isInFirstRow ? known : first);
        mPlaces->hidden = scrolled.y - GetCellRect(first).Top();
        return first > 0 ? std::optional(scrolled) : std::nullopt;
    });
}

PointT<float> UI_GridControl::FindFirst() const
{
    KnownItem const& first = mPlaces->first;
    // Where as many come again, people may have dragged this one.
    bool const isFilledAgain = mRemoveItem && first.number == 0 && first.count == mItems.size();
    int const position = isFilledAgain ? static_cast<int>(first.place) + 1 : Find(first);
    if (position == 0)
        return {}; // another folder begins at its top
    RectT<float> const cell = GetCellRect(position);
    return {0, cell.Top() + std::min(mPlaces->hidden, cell.Height() - 1)};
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
    KeepScrolledPlace();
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

PointT<float> UI_GridControl::GetOriginInView(int position) const
{
    return GetCellRect(position).GetOrigin() - GetScrolled();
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
    KnownItem const item = Know(position);
    OnLButtonDown(position, visible); // the host may scroll, or fill the grid anew
    if (mDragReorder)
        ui::UI_NodeManager::Get()->BeginInputCapture(new Drag(this, event, item, visible));
}

void UI_GridControl::OnLButtonDown(int, PointT<float> const&) { }

void UI_GridControl::OnRButtonDown(int, PointT<float> const&) { }

void UI_GridControl::GridOrderChanged() { }

} // namespace zylui::controls
