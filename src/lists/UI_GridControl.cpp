#include "zylui/lists/UI_GridControl.h"

#include "UI_GridControlInnerView.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/containers/UI_ScrollView.h"

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

UI_GridControl::UI_GridControl(int cellWidth, int cellHeight, bool dragReorder)
    : mInnerView(new UI_GridControlInnerView(this, cellWidth, cellHeight, dragReorder))
    , mScrollView(new UI_ScrollView(Flags<ULong32>(kScrollViewNoHorizontalScrollBar), mInnerView))
{
    UI_SetNodeID("UI_GridControl");
    mInnerView->SetScrollView(mScrollView.get());
    mScrollView->UI_Show(true);
    ChildPushBack(mScrollView);
}

UI_GridControl::~UI_GridControl()
{
    zylcore::config::ErrorManager::Get().Run([this] { mInnerView->LeaveGrid(); });
}

// Items

bool UI_GridControl::RegisterRemoveItemFn(RemoveItemFn function)
{
    mInnerView->SetRemoveItemFn(function);
    return true;
}

bool UI_GridControl::AddItem(void* data)
{
    mInnerView->AddItem(data);
    return true;
}

bool UI_GridControl::RemoveItem(int position)
{
    if (!mInnerView->HasItem(position))
        return false;
    mInnerView->RemoveItem(position);
    return true;
}

bool UI_GridControl::RemoveAllItems()
{
    mInnerView->RemoveAllItems();
    return true;
}

int UI_GridControl::GetNumItems() const
{
    return mInnerView->GetNumItems();
}

void* UI_GridControl::GetCellData(int position) const
{
    return mInnerView->GetData(position);
}

void* UI_GridControl::GetCellData(int row, int column) const
{
    return GetCellData(mInnerView->GetPosition(row, column));
}

// Cells

int UI_GridControl::GetNumRows() const
{
    return mInnerView->GetNumRows();
}

int UI_GridControl::GetNumCols() const
{
    return mInnerView->GetNumCols();
}

int UI_GridControl::GetCellWidth() const
{
    return mInnerView->GetCellWidth();
}

int UI_GridControl::GetCellHeight() const
{
    return mInnerView->GetCellHeight();
}

bool UI_GridControl::SetCellWidth(int width)
{
    if (width < 1)
        return false;
    mInnerView->SetCellSize(width, GetCellHeight());
    return true;
}

bool UI_GridControl::SetCellHeight(int height)
{
    if (height < 1)
        return false;
    mInnerView->SetCellSize(GetCellWidth(), height);
    return true;
}

bool UI_GridControl::MakeCellVisible(int position, DisplayPos::Value, DisplayPos::Value)
{
    if (!mInnerView->HasItem(position))
        return false;
    auto const keepAlive = HoldIfCounted(this);
    mScrollView->ScrollIntoView(mInnerView->GetCellRect(position), /*updateNow=*/true);
    return true;
}

int UI_GridControl::GetCellIndexFromPoint(PointT<float> point, bool inVisibleCoordinates) const
{
    if (inVisibleCoordinates)
        point.y += mScrollView->GetViewedContentRectF().Top();
    return mInnerView->GetPosition(point);
}

bool UI_GridControl::RecalcGridInfo()
{
    return mInnerView->RecalcCells();
}

void UI_GridControl::UI_SizeChanged(RectT<float> const& bounds)
{
    UI_ControlView::UI_SizeChanged(bounds);
    mScrollView->UI_SetLocalRectF(bounds);
    RecalcGridInfo();
}

// For hosts

void UI_GridControl::OnLButtonDown(int, PointT<float> const&) { }

void UI_GridControl::OnRButtonDown(int, PointT<float> const&) { }

void UI_GridControl::GridOrderChanged() { }

} // namespace zylui::controls
