#include "zylui/lists/UI_MultiColumnTree.h"

#include "IsInTextEdit.h"
#include "KnownRow.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylui/lists/IterateOpenedRows.h"
#include "zylui/lists/UI_MultiColumnTreeHeaderRow.h"
#include "zylui/lists/UI_MultiColumnTreeInnerView.h"
#include "zylui/sliders/UI_ScrollBar.h"
#include "zylui/ui/DataTypes.h"
#include "zylui/ui/MouseEvent.h"

#include <cmath>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

UI_MultiColumnTree::UI_MultiColumnTree(ULong32 numColumns, float rowHeight)
    : mPlaces(std::make_unique<Places_>())
    , mColumns(numColumns)
    , mRowHeight(std::max(0.f, rowHeight))
{
    UI_SetNodeID("UI_MultiColumnTree");
    datatransfer::RegisterCustomDataType(mRowsDraggedDataType);
}

UI_MultiColumnTree::~UI_MultiColumnTree() = default;

void UI_MultiColumnTree::Init(Flags<ULong32> scrollViewOptions)
{
    mInnerView = new UI_MultiColumnTreeInnerView(this);
    mScrollView = new TreeScrollView(scrollViewOptions, mInnerView);
    mScrollView->SetLinkedHeader(mHeaderRow);
    mScrollView->GetScrollBarY()->SetLineSize(GetRowStep_());
    mScrollView->GetScrollBarY()->SetSnapLinesOnThumbScroll(mSnapRowsOnThumbScroll);
    mScrollView->UI_Show(true);
    ChildPushBack(mScrollView);
    UI_MultiColumnTree::LayoutRows(); // a subclass has its own parts later
}

boost::intrusive_ptr<ui::UI_SubView> UI_MultiColumnTree::GetContentView() const
{
    return mInnerView;
}

// Columns

void UI_MultiColumnTree::SetNumberOfColumns(ULong32 count)
{
    if (count == GetNumberOfColumns())
        return;
    auto const keepAlive = HoldIfCounted(this);
    mColumns.SetCount(count);
    DetachShownRows_();
    LayoutRows();
}

void UI_MultiColumnTree::InsertColumn(ULong32 place, ULong32 count)
{
    auto const keepAlive = HoldIfCounted(this);
    std::vector<float> before = mColumns.GetWidths();
    mColumns.Insert(place);
    before.resize(count, GetColumnWidth(place)); // owners know that of a new one
    mColumns.SetCount(count);
    std::vector<float> const now = mColumns.GetWidths();
    for (auto const& row : mVisibleRows) {
        auto& cells = row->mCellViews;
        if (place < cells.size())
            cells.insert(cells.begin() + static_cast<std::ptrdiff_t>(place), nullptr);
    }
    DetachShownRows_();
    LayoutRows();
    TellOfWidths_(before, now);
}

// Their cells come back with the next paint, and not when owners ask for them as they go.
void UI_MultiColumnTree::DetachShownRows_()
{
    if (!mInnerView)
        return;
    bool const hadNewRows = std::exchange(mHasNewRows, false);
    IterateOpenedRows{mInnerView};
    mHasNewRows = mHasNewRows || hadNewRows;
}

void UI_MultiColumnTree::SetColumnWidth(ULong32 column, float width)
{
    if (column >= GetNumberOfColumns() || !(width >= 0) || std::isinf(width))
        return;
    std::vector<float> widths = mColumns.GetWidths();
    widths[column] = width;
    SetColumnWidths_(widths);
}

void UI_MultiColumnTree::SetColumnWidths_(std::vector<float> const& widths)
{
    if (widths == mColumns.GetWidths() || widths.size() != GetNumberOfColumns())
        return; // owners may have added or removed columns
    auto const keepAlive = HoldIfCounted(this);
    std::vector<float> const before = mColumns.ExchangeWidths(widths);
    if (mHeaderRow)
        mHeaderRow->UI_InvalidateAll();
    LayoutRows();
    TellOfWidths_(before, widths);
}

void UI_MultiColumnTree::TellOfWidths_(
    std::vector<float> const& before, std::vector<float> const& now)
{
    for (ULong32 column = 0; column < before.size(); ++column) {
        if (before[column] != now[column])
            NotifyOfColumnResized(column, before[column]);
    }
}

void UI_MultiColumnTree::MoveColumn(ULong32 from, Long32 to, bool suppressNotification)
{
    if (from >= GetNumberOfColumns() || static_cast<Long32>(from) == to)
        return;
    auto const keepAlive = HoldIfCounted(this);
    ULong32 const target = static_cast<ULong32>(to) < GetNumberOfColumns()
        ? static_cast<ULong32>(to)
        : TreeColumns::kEnd; // for owners, too, whatever lies past it
    mColumns.Move(from, target);
    for (auto const& row : mVisibleRows)
        row->MoveCell(from, target);
    LayoutRows();
    if (!suppressNotification)
        NotifyOfColumnMoved(from, target);
}

void UI_MultiColumnTree::RemoveColumn(ULong32 column)
{
    if (column >= GetNumberOfColumns())
        return;
    auto const keepAlive = HoldIfCounted(this);
    ULong32 const count = GetNumberOfColumns();
    if (column + 1 < count)
        MoveColumn(column, -1, /*suppressNotification=*/false);
    if (GetNumberOfColumns() == count) // or an owner who heard of it has done it
        SetNumberOfColumns(count - 1);
}

void UI_MultiColumnTree::SetAutoResizableColumns(std::vector<ULong32> const& columns)
{
    auto const keepAlive = HoldIfCounted(this);
    mColumns.SetStretching(columns);
    ResizeColumnsIfNeeded();
    UI_InvalidateAll();
}

void UI_MultiColumnTree::ResizeColumnsIfNeeded()
{
    if (mResizingColumns > 0 || !mScrollView)
        return;
    auto const keepAlive = HoldIfCounted(this);
    zylcore::utility::ScIncDec<int> const resizing(&mResizingColumns);
    // Where they no longer need a scroll bar, its room is theirs, too.
    float room = 0;
    int passes = 0;
    do {
        room = GetRoomForColumns_();
        SetColumnWidths_(FitColumns_(mColumns.GetWidths()));
    } while (++passes < 3 && room != GetRoomForColumns_());
}

float UI_MultiColumnTree::GetRoomForColumns_() const
{
    return mScrollView ? mScrollView->GetViewedContentRectF().Width() : 0;
}

std::vector<float> UI_MultiColumnTree::FitColumns_(
    std::vector<float> const& widths, ULong32 resized) const
{
    float const room = GetRoomForColumns_();
    auto const getMinimum = [header = mHeaderRow](ULong32 column) {
        return header
            ? std::max(0.f, header->GetColumnAllowedMinimumWidth(header->GetColumnAt(column)))
            : 0;
    };
    return room > 0 ? mColumns.FitInto(room, widths, getMinimum, resized) : widths;
}

boost::intrusive_ptr<UI_MultiColumnTreeHeaderRow> UI_MultiColumnTree::GetHeaderRow() const
{
    return mHeaderRow;
}

void UI_MultiColumnTree::SetHeaderRow(boost::intrusive_ptr<UI_MultiColumnTreeHeaderRow> header)
{
    auto const keepAlive = HoldIfCounted(this);
    auto const old = std::exchange(mHeaderRow, header);
    if (old)
        ChildRemove(old);
    if (header) {
        header->UI_Show(true);
        ChildPushBack(header);
    }
    if (mScrollView)
        mScrollView->SetLinkedHeader(header);
    PlaceParts_(UI_GetLocalRectF(false));
    UI_InvalidateAll();
}

// Options

void UI_MultiColumnTree::SetRowHeight(float height)
{
    if (height == mRowHeight || !(height >= 0) || std::isinf(height))
        return;
    KeepScrolledPlace_();
    mRowHeight = height;
    if (mScrollView)
        mScrollView->GetScrollBarY()->SetLineSize(GetRowStep_());
    LayoutRows();
}

void UI_MultiColumnTree::SetSnapRowsOnThumbScroll(bool snap)
{
    mSnapRowsOnThumbScroll = snap;
    if (mScrollView)
        mScrollView->GetScrollBarY()->SetSnapLinesOnThumbScroll(snap);
}

void UI_MultiColumnTree::SetShowExtraEmptyLastRow(bool show)
{
    if (SetAndInvalidateIfChanged(*this, show, mShowExtraEmptyLastRow))
        LayoutRows();
}

void UI_MultiColumnTree::SetDisclosureTrianglesWantsFocus(bool wants)
{
    mDisclosureTrianglesWantFocus = wants;
    if (mInnerView)
        mInnerView->SetDisclosureTrianglesWantsFocus(wants);
}

void UI_MultiColumnTree::SetDisclosureTriangleDisabled(TreeRowP row, bool disabled)
{
    if (mInnerView)
        mInnerView->SetDisclosureTriangleDisabled(row, disabled);
}

void UI_MultiColumnTree::SetRowsDraggedDataType(UTF16String const& type)
{
    mRowsDraggedDataType = type;
    datatransfer::RegisterCustomDataType(type);
}

void UI_MultiColumnTree::SetDrawGridLines(bool rows, bool columns)
{
    mDrawRowGridLines = rows;
    mDrawColumnGridLines = columns;
    UI_InvalidateAll();
}

void UI_MultiColumnTree::SetGridLineColors(
    drawbot::ColorRGBA const& rows, drawbot::ColorRGBA const& columns)
{
    SetRowGridLineColor(rows);
    SetColumnGridLineColor(columns);
}

// UI_Node

bool UI_MultiColumnTree::UI_DoMouseEvent(UI_Node* target, ui::MouseEvent const& event)
{
    if (IsInTextEdit(target))
        return false;
    if (!event.IsAction(ui::PointerEvent::kActionDown) || UI_HasKeyboardFocus(true))
        return UI_SubView::UI_DoMouseEvent(target, event);
    UI_GainKeyboardFocus(ui::kFocusMouse);
    return true;
}

void UI_MultiColumnTree::UI_Invalidate(RectT<Long32> const* rect, Flags<ULong32> flags)
{
    if (mInnerView)
        mInnerView->UI_InvalidateDrawbotCache(false);
    if (mHeaderRow)
        mHeaderRow->UI_InvalidateDrawbotCache(false);
    UI_SubView::UI_Invalidate(rect, flags);
}

} // namespace zylui::controls
