#include "ui/Cursor.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/lists/UI_MultiColumnTreeHeaderRow.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/UI_NodeManager.h"

#include <cmath>

namespace zylui::controls {

using ui::PointerEvent;

// A press on a title: a click sorts, a drag moves the column when it ends.
class UI_MultiColumnTreeHeaderRow::ColumnCapture : public ui::InputCapture {
public:
    ColumnCapture(
        UI_MultiColumnTreeHeaderRow* header, ui::MouseEvent const& press, ULong32 columnID)
        : InputCapture(header, press)
        , mHeader(header)
        , mColumnID(columnID)
    {
    }

    bool DoMouseEvent(ui::MouseEvent const& event) override
    {
        if (event.IsAction(PointerEvent::kActionMove) && mHeader->IsMovable_(mColumnID))
            Drag(event.GetPosition().x);
        else if (event.IsAction(PointerEvent::kActionUp) && mDragging)
            Drop(event.GetPosition().x);
        else if (event.IsAction(PointerEvent::kActionUp))
            Click(event.GetPosition());
        return false;
    }

    bool DoCursor(PointT<float> const&, Flags<unsigned char>) override
    {
        if (!mHeader->IsMovable_(mColumnID))
            return false;
        mHeader->SetColumnMoveCursor();
        return true;
    }

    void End() override
    {
        if (std::exchange(mDragging, false))
            mHeader->SetColumnBeingDragged(kInvalidColumnID, 0);
    }

private:
    static constexpr float kDragDistance = 10;

    void Drag(float x)
    {
        float const start = GetInitialMouseEvent().GetPosition().x;
        if (!mDragging && std::abs(x - start) <= kDragDistance)
            return;
        if (!std::exchange(mDragging, true))
            mHeader->SetColumnBeingDraggedOffset(x - mHeader->GetColumnRect(mColumnID).Left());
        mHeader->SetColumnBeingDragged(mColumnID, x);
    }

    void Click(PointT<float> const& point)
    {
        PointT<float> const way = point - GetInitialMouseEvent().GetPosition();
        if (std::abs(way.x) < kDragDistance && std::abs(way.y) < kDragDistance
            && mHeader->GetColumnAtPosition(point) == mColumnID)
            mHeader->SortByTitle_(mColumnID);
    }

    void Drop(float x)
    {
        Long32 const place = mHeader->GetDropPlace_(mColumnID, x);
        if (place != kStay_)
            mHeader->MoveColumn(mColumnID, place, /*silently=*/false);
    }

    UI_MultiColumnTreeHeaderRow* mHeader; // the capture's node
    ULong32 mColumnID;
    bool mDragging = false;
};

// A press on the line behind a title, which resizes the column. Each step counts from the press, so
// it does not matter by which way people come to a place. Cancelling gives the widths back.
class UI_MultiColumnTreeHeaderRow::ColumnSeparatorCapture : public ui::InputCapture {
public:
    ColumnSeparatorCapture(
        UI_MultiColumnTreeHeaderRow* header, ui::MouseEvent const& press, ULong32 columnID)
        : InputCapture(header, press)
        , mHeader(header)
        , mColumnID(columnID)
    {
        SetEndsInPlace_(true); // the owner may make its tree anew for each step that it hears
        UI_MultiColumnTree const* const tree = header->GetParentTree();
        bool const othersMakeRoom = tree && !tree->GetAutoResizableColumns().empty();
        for (ULong32 const column : header->mColumnOrder) {
            if (othersMakeRoom || column == columnID)
                mStartWidths[column] = header->GetColumnWidth(column);
        }
    }

    bool DoMouseEvent(ui::MouseEvent const& event) override
    {
        if (!event.IsAction(PointerEvent::kActionMove))
            return false;
        UI_MultiColumnTree* const tree = mHeader->GetParentTree();
        auto const column = static_cast<ULong32>(mHeader->GetIndexOfColumn(mColumnID));
        if (!tree || column >= tree->GetNumberOfColumns())
            return true; // someone has removed it
        float const way = event.GetPosition().x - GetInitialMouseEvent().GetPosition().x;
        std::vector<float> widths = GetStartWidths(*tree);
        widths[column] =
            std::max({0.f, mHeader->GetColumnAllowedMinimumWidth(mColumnID), widths[column] + way});
        tree->SetColumnWidths_(tree->FitColumns_(widths, column));
        return true;
    }

    bool DoCursor(PointT<float> const&, Flags<unsigned char>) override
    {
        mHeader->SetColumnResizeCursor();
        return true;
    }

    void End() override
    {
        UI_MultiColumnTree* const tree = mHeader->GetParentTree();
        if (HasBeenCancelled() && tree)
            tree->SetColumnWidths_(GetStartWidths(*tree));
    }

private:
    std::vector<float> GetStartWidths(UI_MultiColumnTree const& tree) const
    {
        std::vector<float> widths = tree.mColumns.GetWidths();
        for (ULong32 i = 0; i < widths.size(); ++i) {
            auto const start = mStartWidths.find(mHeader->GetColumnAt(i));
            if (start != mStartWidths.end()) // or it is as its owner wants it
                widths[i] = start->second;
        }
        return widths;
    }

    UI_MultiColumnTreeHeaderRow* mHeader; // the capture's node
    ULong32 mColumnID;
    std::map<ULong32, float> mStartWidths; // by column ID, of those that the tree resizes
};

// What lies where

ULong32 UI_MultiColumnTreeHeaderRow::FindColumn_(ColumnTest_ const& suits) const
{
    UI_MultiColumnTree const* const tree = GetParentTree();
    if (!tree)
        return kInvalidColumnID;
    auto const view = tree->GetScrollView();
    float left = view ? -view->GetViewedContentRectF().Left() : 0;
    for (ULong32 const columnID : mColumnOrder) {
        float const right = left + GetColumnWidth(columnID) + kTreeLine;
        if (suits(columnID, left, right))
            return columnID;
        left = right;
    }
    return kInvalidColumnID;
}

ULong32 UI_MultiColumnTreeHeaderRow::GetColumnAtPosition(PointT<float> const& point) const
{
    return FindColumn_(
        [&point](ULong32, float left, float right) { return left <= point.x && point.x < right; });
}

ULong32 UI_MultiColumnTreeHeaderRow::GetColumnSeparatorAtPosition(PointT<float> const& point) const
{
    constexpr float kBefore = 8, kBehind = 2; // how near is near enough

    ULong32 found = kInvalidColumnID;
    FindColumn_([&](ULong32 columnID, float left, float right) {
        bool const isNear = right - kBefore <= point.x && point.x <= right + kBehind
            && std::count(mHiddenSeparators.begin(), mHiddenSeparators.end(), columnID) == 0;
        // Behind its line begins the next column, which may have been dragged to nothing.
        if (isNear && (found == kInvalidColumnID || left <= point.x))
            found = columnID;
        return false;
    });
    return found;
}

RectT<float> UI_MultiColumnTreeHeaderRow::GetColumnRect(ULong32 wantedID) const
{
    RectT<float> rect;
    FindColumn_([&](ULong32 columnID, float left, float right) {
        if (columnID == wantedID)
            rect = {left, 0, right - left, UI_GetLocalRectF(false).Height()};
        return columnID == wantedID;
    });
    return rect;
}

// Events

bool UI_MultiColumnTreeHeaderRow::UI_DoMouseEvent(UI_Node* target, ui::MouseEvent const& event)
{
    if (!event.IsAction(ui::PointerEvent::kActionDown))
        return UI_SubView::UI_DoMouseEvent(target, event);
    UI_MultiColumnTree* const tree = GetParentTree();
    bool handled = tree && !UI_HasKeyboardFocus(true);
    if (handled)
        tree->UI_GainKeyboardFocus(ui::kFocusMouse);

    ULong32 const separator = GetColumnSeparatorAtPosition(event.GetPosition());
    ULong32 const title = GetColumnAtPosition(event.GetPosition());
    if (event.IsLeftButtonDoubleClick() && separator) {
        if (IsResizable_(separator))
            ResizeColumnToFitContents(separator);
    } else if (event.IsButton(ui::kLeftButton)) {
        boost::intrusive_ptr<ui::InputCapture> capture;
        if (separator && IsResizable_(separator))
            capture = new ColumnSeparatorCapture(this, event, separator);
        else if (!separator && title)
            capture = new ColumnCapture(this, event, title);
        if (capture)
            ui::UI_NodeManager::Get()->BeginInputCapture(capture);
        handled = handled || capture;
    }
    return handled || UI_SubView::UI_DoMouseEvent(target, event);
}

bool UI_MultiColumnTreeHeaderRow::UI_DoCursor(
    UI_Node*, PointT<float> const& point, Flags<unsigned char>)
{
    ULong32 const separator = GetColumnSeparatorAtPosition(point);
    if (UI_IsDisabled() || !separator || !IsResizable_(separator))
        return false;
    SetColumnResizeCursor();
    return true;
}

void UI_MultiColumnTreeHeaderRow::SetColumnMoveCursor()
{
    ui::DisplayCursor(ui::kClosedHandCursor);
}

void UI_MultiColumnTreeHeaderRow::SetColumnResizeCursor()
{
    ui::DisplayCursor(ui::kLeftRightCursor);
}

void UI_MultiColumnTreeHeaderRow::SetColumnBeingDragged(ULong32 columnID, float x)
{
    mColumnBeingDragged = columnID;
    mDragPosition = x;
    UI_InvalidateAll();
}

// Before which column the dragged one lands. On its right neighbour it stays, as on itself.
Long32 UI_MultiColumnTreeHeaderRow::GetDropPlace_(ULong32 columnID, float x) const
{
    Long32 const first = mAllowFirstColumnMove ? 0 : 1;
    Long32 const current = GetIndexOfColumn(columnID);
    ULong32 const under = GetColumnAtPosition({x, 0});
    Long32 place = static_cast<Long32>(GetCountOfColumns());
    if (x < 0)
        place = first == 0 ? 0 : current;
    else if (under != kInvalidColumnID)
        place = std::max(first, GetIndexOfColumn(under));
    return place == current || place == current + 1 ? kStay_ : place;
}

} // namespace zylui::controls
