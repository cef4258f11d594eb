#include "zylui/lists/UI_MultiColumnTree.h"

#include "IsInTextEdit.h"
#include "MoveElement.h"
#include "zylcore/objects/ScIncDec.h"
#include "zylui/lists/IterateOpenedRows.h"
#include "zylui/lists/UI_MultiColumnTreeHeaderRow.h"
#include "zylui/lists/UI_MultiColumnTreeInnerView.h"
#include "zylui/sliders/UI_ScrollBar.h"
#include "zylui/ui/DataTypes.h"
#include "zylui/ui/MouseEvent.h"

#include <cmath>
#include <numeric>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

namespace {

constexpr float kNewColumnWidth = 70;

} // namespace

UI_MultiColumnTree::UI_MultiColumnTree(ULong32 numColumns, float rowHeight)
    : mRowHeight(std::max(0.f, rowHeight))
    , mColumnWidths(numColumns, kNewColumnWidth)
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
    mScrollView->GetScrollBarY()->SetLineSize(GetRowStep());
    mScrollView->GetScrollBarY()->SetSnapLinesOnThumbScroll(mSnapRowsOnThumbScroll);
    mScrollView->UI_Show(true);
    ChildPushBack(mScrollView);
    LayoutRows();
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
    TakeRowsOutOfView();
    mColumnWidths.resize(count, kNewColumnWidth);
    if (mSelectedCell >= static_cast<Long32>(count))
        mSelectedCell = -1;
    LayoutRows();
}

// Their cells come back with the next paint.
void UI_MultiColumnTree::TakeRowsOutOfView()
{
    if (mInnerView)
        IterateOpenedRows{mInnerView};
}

float UI_MultiColumnTree::GetColumnWidth(ULong32 column) const
{
    return column < mColumnWidths.size() ? mColumnWidths[column] : 0;
}

float UI_MultiColumnTree::GetColumnsWidth() const
{
    constexpr float kLine = 1;
    return std::accumulate(mColumnWidths.begin(), mColumnWidths.end(),
        kLine * static_cast<float>(mColumnWidths.size()));
}

void UI_MultiColumnTree::SetColumnWidth(ULong32 column, float width)
{
    if (column >= mColumnWidths.size() || !(width >= 0) || std::isinf(width))
        return;
    std::vector<float> widths = mColumnWidths;
    widths[column] = width;
    SetColumnWidths(widths);
}

void UI_MultiColumnTree::SetColumnWidths(std::vector<float> const& widths)
{
    if (widths == mColumnWidths || widths.size() != mColumnWidths.size())
        return; // owners may have added or removed columns
    auto const keepAlive = HoldIfCounted(this);
    std::vector<float> const before = std::exchange(mColumnWidths, widths);
    if (mHeaderRow)
        mHeaderRow->UI_InvalidateAll();
    LayoutRows();
    for (ULong32 column = 0; column < before.size(); ++column) {
        if (before[column] != widths[column])
            NotifyOfColumnResized(column, before[column]);
    }
}

float UI_MultiColumnTree::GetColumnMinimumWidth(ULong32 column) const
{
    return mHeaderRow
        ? std::max(0.f, mHeaderRow->GetColumnAllowedMinimumWidth(mHeaderRow->GetColumnAt(column)))
        : 0;
}

void UI_MultiColumnTree::MoveColumn(ULong32 from, Long32 to, bool suppressNotification)
{
    if (from >= mColumnWidths.size() || static_cast<Long32>(from) == to)
        return;
    auto const keepAlive = HoldIfCounted(this);
    constexpr auto kEnd = static_cast<ULong32>(-1); // for owners, too, whatever lies past it
    ULong32 const target =
        static_cast<ULong32>(to) < GetNumberOfColumns() ? static_cast<ULong32>(to) : kEnd;
    MoveElement(mColumnWidths, from, target);
    if (mSelectedCell >= 0)
        mSelectedCell = static_cast<Long32>(FindAfterMove(
            static_cast<std::size_t>(mSelectedCell), from, std::min(target, GetNumberOfColumns())));
    for (auto const& row : mVisibleRows)
        row->MoveCell(from, target);
    LayoutRows();
    if (!suppressNotification)
        NotifyOfColumnMoved(from, target);
}

void UI_MultiColumnTree::RemoveColumn(ULong32 column)
{
    if (column >= mColumnWidths.size())
        return;
    auto const keepAlive = HoldIfCounted(this);
    bool const isLast = column + 1 == mColumnWidths.size();
    if (!isLast)
        MoveColumn(column, -1, /*suppressNotification=*/true);
    SetNumberOfColumns(GetNumberOfColumns() - 1);
    if (!isLast)
        NotifyOfColumnMoved(column, static_cast<ULong32>(-1));
}

void UI_MultiColumnTree::SetAutoResizableColumns(std::vector<ULong32> const& columns)
{
    mAutoResizableColumns = columns;
    ResizeColumnsIfNeeded();
    UI_InvalidateAll();
}

// The columns that may change share what is left of the view, or what is missing. One that has come
// to its least width leaves the rest to the others.
void UI_MultiColumnTree::ResizeColumnsIfNeeded()
{
    constexpr float kTolerance = 0.01f;

    float const room = mScrollView ? mScrollView->GetViewedContentRectF().Width() : 0;
    if (mResizingColumns > 0 || mAutoResizableColumns.empty() || room <= 0)
        return;
    float excess = GetColumnsWidth() - room;
    if (std::abs(excess) < kTolerance)
        return;

    auto const keepAlive = HoldIfCounted(this);
    zylcore::utility::ScIncDec<int> const resizing(&mResizingColumns);
    std::vector<float> widths = mColumnWidths;
    std::vector<ULong32> columns = mAutoResizableColumns;
    auto const isMissing = [&widths](ULong32 column) { return column >= widths.size(); };
    columns.erase(std::remove_if(columns.begin(), columns.end(), isMissing), columns.end());
    for (std::size_t count = 0; count != columns.size();) {
        count = columns.size();
        float const share = excess / static_cast<float>(count);
        auto const resize = [&](ULong32 column) {
            float const wanted = widths[column] - share;
            float const width = std::max(wanted, GetColumnMinimumWidth(column));
            excess -= widths[column] - width;
            widths[column] = width;
            return width != wanted;
        };
        columns.erase(std::remove_if(columns.begin(), columns.end(), resize), columns.end());
    }
    SetColumnWidths(widths);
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
    UpdateSize(UI_GetLocalRectF(false));
    UI_InvalidateAll();
}

// Options

void UI_MultiColumnTree::SetRowHeight(float height)
{
    if (height == mRowHeight || !(height >= 0) || std::isinf(height))
        return;
    mRowHeight = height;
    if (mScrollView)
        mScrollView->GetScrollBarY()->SetLineSize(GetRowStep());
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

UI_DisclosureTriangleButton* UI_MultiColumnTree::GetSpinner(UI_MultiColumnTreeRow const& row) const
{
    return mInnerView ? mInnerView->GetSpinner(row) : nullptr;
}

void UI_MultiColumnTree::SetDisclosureTriangleDisabled(TreeRowP row, bool disabled)
{
    if (mInnerView)
        mInnerView->SetDisclosureTriangleDisabled(row, disabled);
}

void UI_MultiColumnTree::SetDrawSpinnerBeforeColumn(ULong32 column)
{
    SetAndInvalidateIfChanged(*this, column, mDrawSpinnerBeforeColumn);
}

void UI_MultiColumnTree::SetSpinnerAlignment(SpinnerAlignment alignment)
{
    SetAndInvalidateIfChanged(*this, alignment, mSpinnerAlignment);
}

void UI_MultiColumnTree::SetIndicateFocus(bool indicate)
{
    SetAndInvalidateIfChanged(*this, indicate, mIndicateFocus);
}

void UI_MultiColumnTree::SetShowBorder(bool show)
{
    SetAndInvalidateIfChanged(*this, show, mShowBorder);
}

void UI_MultiColumnTree::ShowDragFeedback(bool show)
{
    SetAndInvalidateIfChanged(*this, show, mShowDragFeedback);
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

bool UI_MultiColumnTree::GetRowGridLineColor(drawbot::ColorRGBA& color) const
{
    if (mHasCustomRowGridLineColor)
        color = mRowGridLineColor;
    return mHasCustomRowGridLineColor;
}

void UI_MultiColumnTree::SetRowGridLineColor(drawbot::ColorRGBA const& color)
{
    mRowGridLineColor = color;
    mHasCustomRowGridLineColor = true;
    UI_InvalidateAll();
}

void UI_MultiColumnTree::ClearCustomRowGridLineColor()
{
    mHasCustomRowGridLineColor = false;
    UI_InvalidateAll();
}

bool UI_MultiColumnTree::GetColumnGridLineColor(drawbot::ColorRGBA& color) const
{
    if (mHasCustomColumnGridLineColor)
        color = mColumnGridLineColor;
    return mHasCustomColumnGridLineColor;
}

void UI_MultiColumnTree::SetColumnGridLineColor(drawbot::ColorRGBA const& color)
{
    mColumnGridLineColor = color;
    mHasCustomColumnGridLineColor = true;
    UI_InvalidateAll();
}

void UI_MultiColumnTree::ClearCustomColumnGridLineColor()
{
    mHasCustomColumnGridLineColor = false;
    UI_InvalidateAll();
}

void UI_MultiColumnTree::SetGridLineColors(
    drawbot::ColorRGBA const& rows, drawbot::ColorRGBA const& columns)
{
    SetRowGridLineColor(rows);
    SetColumnGridLineColor(columns);
}

// UI_Node

bool UI_MultiColumnTree::UI_WantsKeyboardFocus() const
{
    return mWantsKeyboardFocus && UI_IsEnabled();
}

bool UI_MultiColumnTree::UI_WantsKeyboardFocusFromAdvance() const
{
    return UI_WantsKeyboardFocus();
}

bool UI_MultiColumnTree::UI_InvalidateOnKeyboardFocusChange(bool) const
{
    return true;
}

bool UI_MultiColumnTree::UI_DisplaysToolTipForChild(UI_Node const*) const
{
    return true;
}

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
