#include "ColumnCaptures.h"

#include "TreeParts.h"

#include <cmath>

namespace zylui::controls {

using ui::PointerEvent;

namespace {

constexpr float kDragDistance = 10;

} // namespace

// Moving

ColumnCapture::ColumnCapture(
    UI_MultiColumnTreeHeaderRow* header, ui::MouseEvent const& press, ULong32 columnID)
    : InputCapture(header, press)
    , mColumnID(columnID)
{
}

boost::intrusive_ptr<UI_MultiColumnTreeHeaderRow> ColumnCapture::GetCapturedHeaderRow() const
{
    return zylcore::utility::CheckedDynamicCast<UI_MultiColumnTreeHeaderRow>(GetNode().get());
}

bool ColumnCapture::DoMouseEvent(ui::MouseEvent const& event)
{
    auto const header = GetCapturedHeaderRow();
    if (event.IsAction(PointerEvent::kActionMove) && header->IsMovable(mColumnID))
        Drag(*header, event.GetPosition().x);
    else if (event.IsAction(PointerEvent::kActionUp) && mDragging)
        Drop(*header, event.GetPosition().x);
    else if (event.IsAction(PointerEvent::kActionUp))
        Click(*header, event.GetPosition());
    return false;
}

void ColumnCapture::Drag(UI_MultiColumnTreeHeaderRow& header, float x)
{
    float const start = GetInitialMouseEvent().GetPosition().x;
    if (!mDragging && std::abs(x - start) <= kDragDistance)
        return;
    if (!std::exchange(mDragging, true))
        header.SetColumnBeingDraggedOffset(x - header.GetColumnRect(mColumnID).Left());
    header.SetColumnBeingDragged(mColumnID, x);
}

void ColumnCapture::Click(UI_MultiColumnTreeHeaderRow& header, PointT<float> const& point)
{
    PointT<float> const way = point - GetInitialMouseEvent().GetPosition();
    if (std::abs(way.x) >= kDragDistance || std::abs(way.y) >= kDragDistance
        || header.GetColumnAtPosition(point) != mColumnID)
        return;
    header.SortByTitle(mColumnID);
}

void ColumnCapture::Drop(UI_MultiColumnTreeHeaderRow& header, float x)
{
    Long32 const place = header.GetDropPlace(mColumnID, x);
    if (place != UI_MultiColumnTreeHeaderRow::kStay)
        header.MoveColumn(mColumnID, place, /*silently=*/false);
}

bool ColumnCapture::DoCursor(PointT<float> const&, Flags<unsigned char>)
{
    auto const header = GetCapturedHeaderRow();
    if (!header->IsMovable(mColumnID))
        return false;
    header->SetColumnMoveCursor();
    return true;
}

void ColumnCapture::End()
{
    if (std::exchange(mDragging, false))
        GetCapturedHeaderRow()->SetColumnBeingDragged(
            UI_MultiColumnTreeHeaderRow::kInvalidColumnID, 0);
}

// Resizing

ColumnSeparatorCapture::ColumnSeparatorCapture(
    UI_MultiColumnTreeHeaderRow* header, ui::MouseEvent const& press, ULong32 columnID)
    : InputCapture(header, press)
    , mColumnID(columnID)
    , mStartWidth(header->GetColumnWidth(columnID))
{
    for (ULong32 i = 0; i < header->GetCountOfColumns(); ++i) {
        ULong32 const column = header->GetColumnAt(i);
        mAllStartWidths[column] = header->GetColumnWidth(column);
    }
}

boost::intrusive_ptr<UI_MultiColumnTreeHeaderRow>
ColumnSeparatorCapture::GetCapturedHeaderRow() const
{
    return zylcore::utility::CheckedDynamicCast<UI_MultiColumnTreeHeaderRow>(GetNode().get());
}

bool ColumnSeparatorCapture::DoMouseEvent(ui::MouseEvent const& event)
{
    if (!event.IsAction(PointerEvent::kActionMove))
        return false;
    auto const header = GetCapturedHeaderRow();
    float const way = event.GetPosition().x - GetInitialMouseEvent().GetPosition().x;
    header->SetColumnWidth(
        mColumnID, std::max(header->GetColumnAllowedMinimumWidth(mColumnID), mStartWidth + way));
    return true;
}

bool ColumnSeparatorCapture::DoCursor(PointT<float> const&, Flags<unsigned char>)
{
    GetCapturedHeaderRow()->SetColumnResizeCursor();
    return true;
}

void ColumnSeparatorCapture::End()
{
    auto const header = GetCapturedHeaderRow();
    UI_MultiColumnTree* const tree = header->GetParentTree();
    if (!HasBeenCancelled() || !tree)
        return;
    std::vector<float> widths = tree->mParts->columns.GetWidths();
    for (ULong32 i = 0; i < widths.size(); ++i) {
        auto const start = mAllStartWidths.find(header->GetColumnAt(i));
        if (start != mAllStartWidths.end()) // or it came meanwhile
            widths[i] = start->second;
    }
    tree->SetColumnWidths(widths);
}

} // namespace zylui::controls
