#include "zylui/lists/UI_GridControl.h"

#include "KnownPlace.h"
#include "MoveElement.h"
#include "ui/NameFromNodeID.h"
#include "ui/PressedRow.h"
#include "ui/Presses.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/containers/UI_ScrollView.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/PaintedArea.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/WeakNode.h"

#include <boost/functional/hash.hpp>

#include <algorithm>
#include <cmath>
#include <unordered_map>

namespace zylui::controls {

using ui::PointerEvent;
using zylcore::geom::RoundToInt;
using zylcore::utility::HoldIfCounted;

// Where people are while the host takes items out and puts them in again
struct UI_GridControl::Places_ {
    KnownPlace dragged;
    std::size_t fillings = 0; // after which the data of an item may lie where that of another was

    void KeepFirst(int position)
    {
        first = position;
        count = again = 0;
        before = {};
    }
    // The position of what people saw first, or else of the next one in view that is there again.
    // Where data says nothing, one may have come or gone. Another folder begins at its top.
    int GetFirst(int countNow) const
    {
        if (again > 0)
            return again;
        return count == 0 || std::abs(count - countNow) <= 1 ? first : 1;
    }
    void RemoveAll(std::vector<Item_> const& items, int inView)
    {
        if (items.empty())
            return;
        KeepFirst(GetFirst(static_cast<int>(items.size())));
        for (Item_ const& item : items)
            before.emplace(item.data, ++count);
        last = timesBack = timesNew = 0;
        wayToAgain = inView + 1; // no further than the one below these
    }
    void Add(void* data, int position)
    {
        if (before.empty())
            return;
        auto const found = before.find(data);
        bool const isNew = found == before.end();
        int const place = isNew ? last : found->second;
        timesNew += isNew;
        timesBack += place < std::exchange(last, place);
        // Hosts who free their records and make others get the same addresses, but in another
        // order. Where they keep them, one may have a new name, and so another place.
        if (timesBack > 0 && timesBack + timesNew > 1)
            return ForgetData();
        if (!isNew && place >= first && place - first < wayToAgain) {
            again = position;
            wayToAgain = place - first;
        }
    }
    void ForgetData()
    {
        ++fillings;
        before = {};
        again = 0;
    }

private:
    int first = 0; // in view, in the first row that is whole

    // Since all items went
    int count = 0; // of them; 0 while none have gone
    std::unordered_map<void*, int> before; // their positions
    int last = 0; // of those, that of the item added last
    int timesBack = 0; // that the next one had been before the last one
    int timesNew = 0; // that it had not been there
    int again = 0; // where the nearest to the first one is now
    int wayToAgain = 0;
};

// The content of the scroll view, which may outlive the grid. It is no control, or those that a
// host puts into the cells would be parts of one.
class UI_GridControl::Content_ : public ui::UI_SubView {
public:
    explicit Content_(UI_GridControl* grid)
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
        UI_SubView::UI_Draw(drawbot); // what the host has put there, such as a check box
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
        grid->Press_(event);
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

// Shows the pressed item in each cell that the mouse comes to. The host hears of it in the end.
class UI_GridControl::Drag_ : public ui::InputCapture {
public:
    Drag_(UI_GridControl* grid, ui::MouseEvent const& press, PointT<float> const& start)
        : InputCapture(grid->mContent, press)
        , mGrid(grid)
        , mCell(grid->Find_(grid->mPlaces->dragged))
        , mStart(start)
        , mWay(ui::PressedRow::Get().GetWay(*grid->mContent))
    {
    }

    void Begin() override { GetNode()->UI_InstallTimer(/*seconds=*/0.15f, mTimerID); }

    bool DoMouseEvent(ui::MouseEvent const& event) override
    {
        auto const grid = HoldIfCounted(mGrid.Get());
        if (!event.IsAction(PointerEvent::kActionMove) || !grid)
            return false;
        mMouse = event.GetPosition() - grid->GetScrolled_();
        mDragging = mDragging || ui::IsDrag(mMouse - mStart);
        Follow(*grid);
        return true;
    }

    bool DoTimerNotify(Long32 id) override
    {
        auto const grid = HoldIfCounted(mGrid.Get());
        if (id != mTimerID)
            return false;
        // The grid scrolls on while the mouse rests beyond its edge.
        if (grid && !grid->mScrollView->GetViewableRectF().Contains(mMouse))
            Follow(*grid);
        return true;
    }

    void End() override
    {
        auto const grid = HoldIfCounted(mGrid.Get());
        GetNode()->UI_RemoveTimer(mTimerID);
        if (!grid || !mDragging)
            return;
        grid->ShowDragged_(HasBeenCancelled() ? 0 : mCell);
        auto& items = grid->mItems;
        if (std::is_sorted(items.begin(), items.end()))
            return;
        for (Item_& item : items)
            item.number = ++grid->mLastNumber;
        grid->GridOrderChanged();
    }

private:
    void Follow(UI_GridControl& grid)
    {
        // A mouse far beyond the edge is as good as one at the next row there.
        auto const view = grid.mScrollView->GetViewableRectF();
        float const beyond = static_cast<float>(grid.mCellHeight) / 2;
        PointT<float> const mouse(
            mMouse.x, std::clamp(mMouse.y, view.Top() - beyond, view.Bottom() + beyond));
        int const cell = grid.GetCellIndexFromPoint(mouse + grid.GetScrolled_() - mWay, false);
        if (!mDragging || cell == 0 || !grid.ShowDragged_(cell))
            return;
        if (std::exchange(mCell, cell) != cell)
            grid.MakeCellVisible(cell);
    }

    ui::WeakNode<UI_GridControl> mGrid;
    int mCell; // where the mouse is
    PointT<float> mStart; // in the visible part
    PointT<float> mWay; // from the mouse to the item, which had moved as people pressed it
    PointT<float> mMouse; // likewise
    bool mDragging = false;
    Long32 const mTimerID = ui::UI_NodeManager::Get()->GetUniqueTimerID();
};

UI_GridControl::UI_GridControl(int cellWidth, int cellHeight, bool dragReorder)
    : mContent(new Content_(this))
    , mScrollView(new UI_ScrollView(Flags<ULong32>(kScrollViewNoHorizontalScrollBar), mContent))
    , mCellWidth(std::max(cellWidth, 1))
    , mCellHeight(std::max(cellHeight, 1))
    , mDragReorder(dragReorder)
    , mPlaces(std::make_unique<Places_>())
{
    UI_SetNodeID("UI_GridControl");
    mScrollView->UI_Show(true);
    ChildPushBack(mScrollView);
}

UI_GridControl::~UI_GridControl()
{
    zylcore::config::ErrorManager::Get().Run([this] { TellOfRemoved_(std::exchange(mItems, {})); });
}

// Items. Whoever hears that one has gone may change the grid or end it, so that comes last.

bool UI_GridControl::RegisterRemoveItemFn(RemoveItemFn function)
{
    mRemoveItem = function;
    return true;
}

bool UI_GridControl::AddItem(void* data)
{
    if (mItems.empty() && mRemoveItem)
        mPlaces->ForgetData();
    mItems.push_back({data, ++mLastNumber});
    mPlaces->Add(data, GetNumItems());
    ArrangeCells_();
    return true;
}

bool UI_GridControl::RemoveItem(int position)
{
    if (!HasItem_(position))
        return false;
    auto const removeItem = mRemoveItem;
    void* const data = GetCellData(position);
    mItems.erase(mItems.begin() + position - 1);
    mScrolledPlace.Forget(); // the others close up
    ArrangeCells_();
    if (removeItem)
        removeItem(data, position);
    return true;
}

bool UI_GridControl::RemoveAllItems()
{
    ShowDragged_(0); // the host fills the grid in the order that he knows
    KeepScrolledPlace_();
    float const rowsInView =
        mScrollView->GetViewedContentRectF().Height() / static_cast<float>(mCellHeight);
    int const inView = mColumns * RoundToInt(rowsInView, zylcore::geom::Rounding::kUp);
    auto const removed = std::exchange(mItems, {});
    mPlaces->RemoveAll(removed, inView);
    ArrangeCells_();
    TellOfRemoved_(removed);
    return true;
}

void UI_GridControl::TellOfRemoved_(std::vector<Item_> const& items) const
{
    auto const removeItem = mRemoveItem;
    int position = 0;
    for (Item_ const& item : items) {
        if (removeItem)
            removeItem(item.data, ++position);
    }
}

bool UI_GridControl::ShowDragged_(int cell)
{
    std::sort(mItems.begin(), mItems.end());
    mContent->UI_InvalidateAll();
    int const position = Find_(mPlaces->dragged);
    if (position == 0 || !HasItem_(cell))
        return false;
    MoveElement(mItems, static_cast<std::size_t>(position - 1),
        static_cast<std::size_t>(position < cell ? cell : cell - 1));
    return true;
}

void* UI_GridControl::GetCellData(int position) const
{
    return HasItem_(position) ? mItems[static_cast<std::size_t>(position - 1)].data : nullptr;
}

// Items that people are at

std::size_t UI_GridControl::GetMark_(std::size_t place) const
{
    if (place >= mItems.size())
        return 0;
    std::size_t mark = mPlaces->fillings;
    boost::hash_combine(mark, mItems[place].data);
    return mark;
}

KnownPlace UI_GridControl::Know_(int position) const
{
    auto const getMark = [this](std::size_t place) { return GetMark_(place); };
    auto const place = static_cast<std::size_t>(position - 1);
    KnownPlace known{getMark(place), place, mItems.size()};
    known.KnowNeighbours(getMark);
    return known;
}

int UI_GridControl::Find_(KnownPlace const& known) const
{
    std::size_t const place = known.Find(
        mItems.size(), mItems.size(), [this](std::size_t each) { return GetMark_(each); });
    return place == KnownPlace::kNone ? 0 : static_cast<int>(place) + 1;
}

class UI_GridControl::PeoplesItem_ : public ui::UI_RowsView::Row_ {
public:
    PeoplesItem_(UI_GridControl& grid, int position)
        : mGrid(grid)
        , mKnown(grid.Know_(position))
    {
    }

    // One that comes again in the same cell gets the press all the same.
    bool IsThere() const override
    {
        int const position = mGrid.Find_(mKnown);
        return position > 0 && position == static_cast<int>(mKnown.place) + 1;
    }

    void FindAgain() override
    {
        int const position = mGrid.Find_(mKnown);
        if (position > 0)
            mKnown = mGrid.Know_(position);
        else
            mKnown.ForgetNeighbours();
    }

    bool Has(ui::UI_Node const&) const override { return false; }
    void HearTyped(UTF16String const&) override { }

    PointT<float> GetOrigin() const override
    {
        int const position = static_cast<int>(mKnown.place) + 1;
        return mGrid.mContent->UI_LocalToGlobalF(mGrid.GetCellRect_(position).GetOrigin());
    }

    void BringIntoView() override
    {
        RectT<float> const cell = mGrid.GetCellRect_(static_cast<int>(mKnown.place) + 1);
        mGrid.mScrollView->ScrollIntoView(cell, /*updateNow=*/false);
    }

private:
    UI_GridControl& mGrid;
    KnownPlace mKnown;
};

std::unique_ptr<ui::UI_RowsView::Row_> UI_GridControl::KnowRow_(PointT<float> const& point)
{
    PointT<float> const place = mContent->UI_GlobalToLocalF(UI_LocalToGlobalF(point));
    bool const isInView = mScrollView->GetViewedContentRectF().Contains(place);
    int const position = isInView ? GetCellIndexFromPoint(place, false) : 0;
    return position > 0 ? std::make_unique<PeoplesItem_>(*this, position) : nullptr;
}

// Layout

bool UI_GridControl::SetCellSize_(int width, int height)
{
    if (width < 1 || height < 1)
        return false;
    KeepScrolledPlace_();
    mCellWidth = width;
    mCellHeight = height;
    ArrangeCells_();
    return true;
}

bool UI_GridControl::RecalcGridInfo()
{
    ArrangeCells_();
    return true;
}

void UI_GridControl::ArrangeCells_()
{
    mContent->UI_InvalidateAll();
    RectT<float> const room = UI_GetLocalRectF(false);
    SetColumnsAndRows_(room.Width());
    if (static_cast<float>(mRows) * static_cast<float>(mCellHeight) > room.Height())
        SetColumnsAndRows_(room.Width() - mScrollView->GetScrollBarSize());

    RectT<float> const content(0, 0, static_cast<float>(mColumns) * static_cast<float>(mCellWidth),
        static_cast<float>(mRows) * static_cast<float>(mCellHeight));
    mScrolledPlace.LayOut(
        *mScrollView,
        [&] { return GetCellRect_(std::max(mPlaces->GetFirst(GetNumItems()), 1)).GetOrigin(); },
        [&] {
            mScrollView->UI_SetLocalRectF(room);
            if (content == mScrollView->GetContentRectF())
                return;
            mScrollView->SetContentRectF(content);
            mScrollView->Update();
        });
}

void UI_GridControl::KeepScrolledPlace_()
{
    mScrolledPlace.Keep(*mScrollView, [this]() -> std::optional<PointT<float>> {
        float const view = mScrollView->GetViewedContentRectF().Height();
        float const endOfWhole = std::max(std::min(static_cast<float>(mCellHeight), view) - 1, 0.f);
        int const first = GetCellIndexFromPoint({0, endOfWhole}, /*inVisibleCoordinates=*/true);
        if (first == 0)
            return std::nullopt;
        // People who change the size, step by step, stay at the same one.
        int const known = mPlaces->GetFirst(GetNumItems());
        bool const isInFirstRow = known >= first && known < first + mColumns;
        mPlaces->KeepFirst(isInFirstRow ? known : first);
        return GetCellRect_(first).GetOrigin();
    });
}

void UI_GridControl::SetColumnsAndRows_(float width)
{
    int const columns = RoundToInt(width, zylcore::geom::Rounding::kDown) / mCellWidth;
    mColumns = mItems.empty() ? 0 : std::max(columns, 1);
    mRows = mItems.empty() ? 0 : (GetNumItems() - 1) / mColumns + 1;
}

void UI_GridControl::UI_SizeChanged(RectT<float> const& bounds)
{
    UI_ControlView::UI_SizeChanged(bounds);
    KeepScrolledPlace_();
    RecalcGridInfo();
}

PointT<float> UI_GridControl::GetScrolled_() const
{
    return {0, mScrollView->GetViewedContentRectF().Top()};
}

bool UI_GridControl::MakeCellVisible(int position, DisplayPos::Value, DisplayPos::Value)
{
    if (!HasItem_(position))
        return false;
    auto const keepAlive = HoldIfCounted(this);
    mScrollView->ScrollIntoView(GetCellRect_(position), /*updateNow=*/true);
    mScrolledPlace.Forget(); // also where the cell was in view, and more are to come
    return true;
}

int UI_GridControl::GetPosition_(long long row, long long column) const
{
    if (row < 1 || column < 1 || row > GetNumItems())
        return 0;
    long long const position = (row - 1) * mColumns + column;
    return position <= GetNumItems() ? static_cast<int>(position) : 0;
}

int UI_GridControl::GetCellIndexFromPoint(PointT<float> point, bool inVisibleCoordinates) const
{
    if (inVisibleCoordinates)
        point += GetScrolled_();
    float const column = std::floor(point.x / static_cast<float>(mCellWidth));
    float const row = std::floor(point.y / static_cast<float>(mCellHeight));
    bool const isInside = column >= 0 && column < static_cast<float>(mColumns) && row >= 0
        && row < static_cast<float>(mRows);
    return isInside
        ? GetPosition_(static_cast<long long>(row) + 1, static_cast<long long>(column) + 1)
        : 0;
}

RectT<float> UI_GridControl::GetCellRect_(int position) const
{
    int const columns = std::max(mColumns, 1);
    auto const width = static_cast<float>(mCellWidth);
    auto const height = static_cast<float>(mCellHeight);
    return {static_cast<float>((position - 1) % columns) * width,
        static_cast<float>((position - 1) / columns) * height, width, height};
}

// Painting

void UI_GridControl::DrawCells(drawbot::Drawbot* drawbot) const
{
    drawbot::PaintedArea const area(*drawbot->GetSurface());
    RectT<float> const& bounds = area.GetBounds();
    if (bounds.IsEmpty())
        return;
    if (!mItems.empty() && mScrolledPlace.Leave(*mScrollView))
        mPlaces->KeepFirst(mPlaces->GetFirst(GetNumItems()));
    ui::RowInUse::FindAllAgain(*this);
    float const first = std::floor(bounds.Top() / static_cast<float>(mCellHeight));
    int const start = static_cast<int>(std::max(first, 0.f)) * mColumns + 1;
    for (int position = start; HasItem_(position); ++position) { // each may take others away
        RectT<float> const cell = GetCellRect_(position);
        if (cell.Top() >= bounds.Bottom())
            return;
        if (area.Meets(cell))
            DrawCell(drawbot, cell, position);
    }
}

// For hosts

void UI_GridControl::Press_(ui::MouseEvent const& event)
{
    KnownPlace const pressed = Know_(GetCellIndexFromPoint(event.GetPosition(), false));
    PointT<float> const visible = event.GetPosition() - GetScrolled_();
    if (UI_WantsKeyboardFocus())
        UI_GainKeyboardFocus(ui::kFocusMouse);
    int const position = Find_(pressed); // whoever heard of that may have filled the grid anew
    if (event.IsButton(ui::kRightButton))
        OnRButtonDown(position, visible);
    if (!event.IsButton(ui::kLeftButton))
        return;
    mPlaces->dragged = Know_(position);
    OnLButtonDown(position, visible); // the host may scroll, or fill the grid anew
    if (mDragReorder && position > 0) // beside the items, he may follow the mouse himself
        ui::UI_NodeManager::Get()->BeginInputCapture(new Drag_(this, event, visible));
}

void UI_GridControl::OnLButtonDown(int, PointT<float> const&) { }

void UI_GridControl::OnRButtonDown(int, PointT<float> const&) { }

void UI_GridControl::GridOrderChanged() { }

} // namespace zylui::controls
