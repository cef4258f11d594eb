#include "ColumnCaptures.h"

#include "zylui/lists/UI_MultiColumnTree.h"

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
    , mHeader(header)
    , mColumnID(columnID)
{
}

bool ColumnCapture::DoMouseEvent(ui::MouseEvent const& event)
{
    if (event.IsAction(PointerEvent::kActionMove) && mHeader->IsMovable(mColumnID))
        Drag(event.GetPosition().x);
    else if (event.IsAction(PointerEvent::kActionUp) && mDragging)
        Drop(event.GetPosition().x);
    else if (event.IsAction(PointerEvent::kActionUp))
        Click(event.GetPosition());
    return false;
}

void ColumnCapture::Drag(float x)
{
    float const start = GetInitialMouseEvent().GetPosition().x;
    if (!mDragging && std::abs(x - start) <= kDragDistance)
        return;
    if (!std::exchange(mDragging, true))
        mHeader->SetColumnBeingDraggedOffset(x - mHeader->GetColumnRect(mColumnID).Left());
    mHeader->SetColumnBeingDragged(mColumnID, x);
}

void ColumnCapture::Click(PointT<float> const& point)
{
    PointT<float> const way = point - GetInitialMouseEvent().GetPosition();
    if (std::abs(way.x) >= kDragDistance || std::abs(way.y) >= kDragDistance
        || mHeader->GetColumnAtPosition(point) != mColumnID)
        return;
    mHeader->SortByTitle(mColumnID);
}

void ColumnCapture::Drop(float x)
{
    Long32 const place = mHeader->GetDropPlace(mColumnID, x);
    if (place != UI_MultiColumnTreeHeaderRow::kStay)
        mHeader->MoveColumn(mColumnID, place, /*silently=*/false);
}

bool ColumnCapture::DoCursor(PointT<float> const&, Flags<unsigned char>)
{
    if (!mHeader->IsMovable(mColumnID))
        return false;
    mHeader->SetColumnMoveCursor();
    return true;
}

void ColumnCapture::End()
{
    if (std::exchange(mDragging, false))
        mHeader->SetColumnBeingDragged(UI_MultiColumnTreeHeaderRow::kInvalidColumnID, 0);
}

// Resizing

ColumnSeparatorCapture::ColumnSeparatorCapture(
    UI_MultiColumnTreeHeaderRow* header, ui::MouseEvent const& press, ULong32 columnID)
    : InputCapture(header, press)
    , mHeader(header)
    , mColumnID(columnID)
{
    for (ULong32 i = 0; i < header->GetCountOfColumns(); ++i) {
        ULong32 const column = header->GetColumnAt(i);
        mStartWidths[column] = header->GetColumnWidth(column);
    }
}

bool ColumnSeparatorCapture::DoMouseEvent(ui::MouseEvent const& event)
{
    if (!event.IsAction(PointerEvent::kActionMove))
        return false;
    float const way = event.GetPosition().x - GetInitialMouseEvent().GetPosition().x;
    mHeader->SetColumnWidth(mColumnID,
        std::max(mHeader->GetColumnAllowedMinimumWidth(mColumnID), mStartWidths[mColumnID] + way));
    return true;
}

bool ColumnSeparatorCapture::DoCursor(PointT<float> const&, Flags<unsigned char>)
{
    mHeader->SetColumnResizeCursor();
    return true;
}

void ColumnSeparatorCapture::End()
{
    UI_MultiColumnTree* const tree = mHeader->GetParentTree();
    if (!HasBeenCancelled() || !tree)
        return;
    std::vector<float> widths = tree->mColumns.GetWidths();
    for (ULong32 i = 0; i < widths.size(); ++i) {
        auto const start = mStartWidths.find(mHeader->GetColumnAt(i));
        if (start != mStartWidths.end()) // or it came meanwhile
            widths[i] = start->second;
    }
    tree->SetColumnWidths(widths);
}

} // namespace zylui::controls
