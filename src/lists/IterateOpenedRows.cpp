#include "zylui/lists/IterateOpenedRows.h"

#include "TreeParts.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/lists/UI_MultiColumnTreeInnerView.h"

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

namespace {

TreeRowList Without(TreeRowList rows, TreeRowList const& others)
{
    rows.remove_if([&others](TreeRowP const& row) {
        return std::find(others.begin(), others.end(), row) != others.end();
    });
    return rows;
}

} // namespace

IterateOpenedRows::IterateOpenedRows(InnerView innerView, drawbot::Drawbot* drawbot)
    : mMode(kIterateDraw)
    , mInnerView(innerView)
    , mTree(HoldIfCounted(innerView->GetColumnTree()))
    , mDrawbot(drawbot)
{
    if (mTree)
        PrepareDrawing();
    Iterate();
}

IterateOpenedRows::IterateOpenedRows(InnerView innerView, PointT<float> point, bool)
    : mMode(kIterateHitPoint)
    , mInnerView(innerView)
    , mTree(HoldIfCounted(innerView->GetColumnTree()))
    , mMousePoint(point)
{
    Iterate();
}

IterateOpenedRows::IterateOpenedRows(InnerView innerView, RectT<float> region, bool)
    : mMode(kIterateRegion)
    , mInnerView(innerView)
    , mTree(HoldIfCounted(innerView->GetColumnTree()))
    , mRegion(region)
{
    Iterate();
}

IterateOpenedRows::IterateOpenedRows(InnerView innerView)
    : mMode(kIterateVisibility)
    , mInnerView(innerView)
    , mTree(HoldIfCounted(innerView->GetColumnTree()))
{
    Iterate();
}

IterateOpenedRows::IterateOpenedRows(InnerView innerView, TreeRowP row)
    : mMode(kIterateRowLayout)
    , mInnerView(innerView)
    , mTree(HoldIfCounted(innerView->GetColumnTree()))
    , mRowToPlace(row)
{
    Iterate();
}

IterateOpenedRows::~IterateOpenedRows() = default;

// The walk

IterateOpenedRows::Range IterateOpenedRows::GetRange() const
{
    OpenedRows const& rows = mTree->mOpenedRows;
    if (rows.empty() || mMode == kIterateVisibility)
        return {0, 0};
    auto const between = [&](float top, float bottom) {
        float const step = mTree->GetRowStep();
        return Range{rows.FindAt(top, step), rows.FindAt(bottom, step) + 1};
    };
    if (mMode == kIterateDraw)
        return between(mViewedRect.Top(), mViewedRect.Bottom());
    if (mMode == kIterateHitPoint)
        return between(mMousePoint.y, mMousePoint.y);
    if (mMode == kIterateRegion)
        return between(mRegion.Top(), mRegion.Bottom());
    std::size_t const place = rows.Find(mRowToPlace.get());
    return place == OpenedRows::kNone ? Range{0, 0} : Range{place, place + 1};
}

void IterateOpenedRows::Iterate()
{
    if (!mTree || !mTree->mScrollView)
        return;
    mViewedRect = mTree->mScrollView->GetViewedContentRectF();
    OpenedRows const& rows = mTree->mOpenedRows;
    TreeRowList rowsInView;
    auto const [first, end] = GetRange();
    if (first < end)
        mHierIndent = mTree->GetRowHierarchyIndent(rows[first]);
    for (std::size_t place = first; place < end && place < rows.size() && !mDone; ++place) {
        mRow = rows[place];
        mRowIndex = static_cast<ULong32>(place);
        VisitRow();
        if (rows.Contains(mRow.get()))
            rowsInView.push_back(mRow);
        if (place < rows.size())
            ComputeHierIndentForNextRow(rows.GetIterator(place), rows.end());
    }
    UpdateDragOverAfterFinalRow();
    DrawFinalRowLineIfNeeded();
    if (mMode == kIterateDraw)
        KeepRowInUse(rowsInView);
    UpdateRowVisibility(rowsInView);
}

void IterateOpenedRows::ComputeHierIndentForNextRow(RowIterator current, RowIterator end)
{
    if (++current != end)
        mHierIndent = mTree->GetRowHierarchyIndent(*current);
}

void IterateOpenedRows::VisitRow()
{
    mY = mTree->mOpenedRows.GetTop(mRowIndex, mTree->GetRowStep());
    if (mMode == kIterateDraw) {
        RowDrop const& drop = mTree->mParts->drop;
        Long32 const between = drop.GetGap(mTree->mOpenedRows).behind;
        bool const showsDrop = drop.isInside && drop.isAccepted;
        mRowSelected = mTree->IsRowSelected(mRow);
        mRowDragOver = showsDrop && mRow == drop.row;
        mRowDragOverBetween = showsDrop && !mRowDragOver
            && (between == static_cast<Long32>(mRowIndex)
                || (mRowIndex == 0 && between == UI_MultiColumnTree::kBeforeFirstRow));
    }
    if (mMode == kIterateDraw || mMode == kIterateRowLayout)
        mInnerView->PlaceViews(*mRow);
    BeginRow();
    for (mColumnIndex = 0; mColumnIndex < mTree->GetNumberOfColumns() && !mDone; ++mColumnIndex)
        VisitCell();
    DrawRowGridLine();
    if (mRowDragOverBetween)
        DrawDragOverBetweenRowLine();
}

void IterateOpenedRows::VisitCell()
{
    mCellArea = mTree->GetCellArea(mColumnIndex, mY);
    mCellRect = mTree->WithoutIndent(mCellArea, mColumnIndex, mHierIndent);
    if (mCellArea.Width() <= 0) {
        DrawColumnGridLine(/*atLeft=*/true);
        return;
    }
    bool const isInView =
        mCellArea.Right() > mViewedRect.Left() && mCellArea.Left() < mViewedRect.Right();
    if (isInView || mMode == kIterateRegion)
        HandleCellInView();
}

void IterateOpenedRows::HandleCellInView()
{
    if (mMode == kIterateDraw)
        DrawCell();
    else if (mMode == kIterateHitPoint)
        HitCell();
    else if (mMode == kIterateRegion && (mDetectedRows.empty() || mDetectedRows.back() != mRow)
        && !GetHitArea().Intersection(mRegion).IsEmpty())
        mDetectedRows.push_back(mRow);
}

// Finding

// The indent belongs to the cell unless the host says what does.
RectT<float> IterateOpenedRows::GetHitArea() const
{
    RectT<float> area = mCellRect;
    mTree->RequestConstrainedHitDetectAreaOfCell(mRow, mColumnIndex, area);
    return area == mCellRect ? mCellArea : area;
}

void IterateOpenedRows::HitCell()
{
    RectT<float> const area = GetHitArea();
    // The lines behind a cell belong to it, however many pixels they have.
    RectT<float> const withLines(
        area.GetOrigin(), area.GetSize() + PointT<float>(kTreeLine, kTreeLine));
    bool const isGone = !mTree->mOpenedRows.Contains(mRow.get()); // since the host was asked
    if (isGone || area.IsEmpty() || !withLines.ContainsHalfOpen(mMousePoint))
        return;
    mMouseHitRow = mRow;
    mMouseHitCellIdx = mColumnIndex;
    mDone = true;
    if (!mTree->mParts->drop.isInside)
        return;

    float const margin = mTree->mAllowDropOverRows ? mTree->mDragBetweenRowsEdgeTolerance
                                                   : mCellRect.Height() / 2 + 1;
    bool const isAbove = mCellRect.Top() >= mMousePoint.y - margin;
    if (!isAbove && mMousePoint.y + margin < mCellRect.Bottom())
        return;
    mMouseHitRow = nullptr;
    OpenedRows const& rows = mTree->mOpenedRows;
    mMouseHitGap = rows.GetGapBeside(rows.Find(mRow.get()), isAbove);
}

// A drop into the empty space goes behind all rows, whatever is open in the last one.
void IterateOpenedRows::UpdateDragOverAfterFinalRow()
{
    if (mMode != kIterateHitPoint || !mTree->mParts->drop.isInside)
        return;
    if (mMousePoint.y >= mTree->GetRowsEnd() && mViewedRect.ContainsHalfOpen(mMousePoint))
        mMouseHitGap = {static_cast<Long32>(mTree->mOpenedRows.size()) - 1, /*level=*/0};
}

// Rows that come into view and leave it

// People go on typing in a row that they scroll out of view, or that new ones push out of it.
void IterateOpenedRows::KeepRowInUse(TreeRowList& rowsInView) const
{
    for (auto const& row : Without(mTree->mVisibleRows, rowsInView)) {
        if (mTree->mOpenedRows.Contains(row.get()) && mInnerView->HasFocusIn(*row))
            rowsInView.push_back(row);
    }
}

void IterateOpenedRows::UpdateRowVisibility(TreeRowList const& rows)
{
    if (mMode != kIterateDraw && mMode != kIterateVisibility)
        return;
    if (rows == mTree->mVisibleRows)
        return;
    TreeRowList const visible = mTree->mVisibleRows;
    for (auto const& row : Without(visible, rows))
        mTree->NotifyOfRowVisibilityAboutToChange(row);
    for (auto const& row : Without(rows, visible))
        mTree->NotifyOfRowVisibilityAboutToChange(row);

    // Whoever hears of it may scroll, which paints other rows meanwhile.
    TreeRowList const before = std::exchange(mTree->mVisibleRows, rows);
    for (auto const& row : Without(before, rows)) {
        if (!mTree->IsRowVisible(row))
            HandleHideRow(row);
    }
    for (auto const& row : Without(rows, before)) {
        if (mTree->IsRowVisible(row))
            HandleShowRow(row);
    }
}

void IterateOpenedRows::HandleShowRow(TreeRowP row)
{
    mInnerView->RemoveViews(*row); // it may come back before it has quite gone
    if (!mTree->mOpenedRows.Contains(row.get())) { // someone who heard of it removed it
        mTree->mVisibleRows.remove(row);
        return;
    }
    mInnerView->AddCellViews(*row);
    if (row->HasCustomChild() && row->HasCellViews()) // it is still in view
        mInnerView->AddCustomChild(*row);
    mTree->NotifyOfRowVisibilityChanged(row);
}

void IterateOpenedRows::HandleHideRow(TreeRowP row)
{
    mInnerView->RemoveViews(*row);
    mTree->NotifyOfRowVisibilityChanged(row);
}

} // namespace zylui::controls
