#include "zylui/lists/IterateOpenedRows.h"

#include "zylcore/errors/ErrorManager.h"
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

// A subclass that fails at one row leaves the others their cells.
template <class Function> void ForEach(TreeRowList const& rows, Function const& function)
{
    for (auto const& row : rows)
        zylcore::config::ErrorManager::Get().Run([&] { function(row); });
}

} // namespace

IterateOpenedRows::IterateOpenedRows(
    InnerView innerView, IterationMode mode, RectT<float> const& region)
    : mMode(mode)
    , mInnerView(innerView)
    , mTree(HoldIfCounted(innerView->GetColumnTree()))
    , mRegion(region)
{
}

IterateOpenedRows::IterateOpenedRows(InnerView innerView, drawbot::Drawbot* drawbot)
    : IterateOpenedRows(innerView, kIterateDraw, {})
{
    mDrawbot = drawbot;
    if (mTree)
        PrepareDrawing_();
    Iterate();
}

IterateOpenedRows::IterateOpenedRows(InnerView innerView, PointT<float> point, bool)
    : IterateOpenedRows(innerView, kIterateHitPoint, {point, {}})
{
    Iterate();
}

IterateOpenedRows::IterateOpenedRows(InnerView innerView, RectT<float> region, bool)
    : IterateOpenedRows(innerView, kIterateRegion, region)
{
    Iterate();
}

IterateOpenedRows::IterateOpenedRows(InnerView innerView, TreeRowList rowsInView)
    : IterateOpenedRows(innerView, kIterateVisibility, RectT<float>())
{
    if (!mTree)
        return;
    if (!rowsInView.empty())
        KeepRowInUse_(rowsInView);
    UpdateRowVisibility(rowsInView);
}

IterateOpenedRows::IterateOpenedRows(InnerView innerView, TreeRowP row)
    : IterateOpenedRows(innerView, kIterateRowLayout, {})
{
    if (mTree && row)
        mInnerView->PlaceViews_(*row);
}

IterateOpenedRows::~IterateOpenedRows() = default;

// The walk

void IterateOpenedRows::Iterate()
{
    if (!mTree || !mTree->mScrollView)
        return;
    mMouseHitRow = nullptr; // subclasses walk once more, so that their overrides are called
    mMouseHitGap = {};
    mDetectedRows.clear();
    mDone = false;
    mViewedRect = mTree->mScrollView->GetViewedContentRectF();
    if (mMode == kIterateDraw)
        mRegion = mViewedRect;
    OpenedRows const& rows = mTree->mOpenedRows;
    TreeRowList rowsInView;
    std::size_t place = rows.FindAt(mRegion.Top(), mTree->GetRowStep_());
    std::size_t const last = rows.FindAt(mRegion.Bottom(), mTree->GetRowStep_());
    if (place < rows.size())
        mHierIndent = mTree->GetRowHierarchyIndent(rows[place]);
    for (; place <= last && place < rows.size() && !mDone; ++place) {
        mRow = rows[place];
        mRowIndex = static_cast<ULong32>(place);
        VisitRow_();
        if (rows.Contains(mRow.get()))
            rowsInView.push_back(mRow);
        if (place < rows.size())
            ComputeHierIndentForNextRow(rows.GetIterator(place), rows.end());
    }
    UpdateDragOverAfterFinalRow();
    if (mMode != kIterateDraw)
        return;
    DrawFinalRowLineIfNeeded();
    KeepRowInUse_(rowsInView);
    UpdateRowVisibility(rowsInView);
}

void IterateOpenedRows::ComputeHierIndentForNextRow(RowIterator_ current, RowIterator_ end)
{
    if (++current != end)
        mHierIndent = mTree->GetRowHierarchyIndent(*current);
}

void IterateOpenedRows::VisitRow_()
{
    mY = mTree->mOpenedRows.GetTop(mRowIndex, mTree->GetRowStep_());
    if (mMode == kIterateDraw)
        BeginRow_();
    for (mColumnIndex = 0; mColumnIndex < mTree->GetNumberOfColumns() && !mDone; ++mColumnIndex)
        VisitCell_();
    DrawRowGridLine();
    if (mRowDragOverBetween)
        DrawDragOverBetweenRowLine();
}

void IterateOpenedRows::VisitCell_()
{
    mCellArea = mTree->GetCellArea_(mColumnIndex, mY);
    mCellRect = mTree->WithoutIndent_(mCellArea, mColumnIndex, mHierIndent);
    bool const isInView = mCellArea.Right() > mViewedRect.Left()
        && mCellArea.Left() < mViewedRect.Right() && mCellArea.Bottom() >= mViewedRect.Top()
        && mCellArea.Top() <= mViewedRect.Bottom();
    if (mCellArea.Width() > 0 && (isInView || mMode == kIterateRegion))
        HandleCellInView();
    else if (mCellArea.Width() <= 0)
        DrawColumnGridLine(/*atLeft=*/true);
}

void IterateOpenedRows::HandleCellInView()
{
    if (mMode == kIterateDraw)
        DrawCell_();
    else if (mMode == kIterateHitPoint)
        HitCell_();
    else if ((mDetectedRows.empty() || mDetectedRows.back() != mRow)
        && !GetHitArea_().Intersection(mRegion).IsEmpty())
        mDetectedRows.push_back(mRow);
}

// Finding

// The indent belongs to the cell unless the host says what does.
RectT<float> IterateOpenedRows::GetHitArea_() const
{
    RectT<float> area = mCellRect;
    mTree->RequestConstrainedHitDetectAreaOfCell(mRow, mColumnIndex, area);
    return area == mCellRect ? mCellArea : area;
}

void IterateOpenedRows::HitCell_()
{
    RectT<float> const area = GetHitArea_();
    // The lines behind a cell belong to it, however many pixels they have.
    RectT<float> const withLines(
        area.GetOrigin(), area.GetSize() + PointT<float>(kTreeLine, kTreeLine));
    bool const isGone = !mTree->mOpenedRows.Contains(mRow.get()); // since the host was asked
    if (isGone || area.IsEmpty() || !withLines.ContainsHalfOpen(mRegion.GetOrigin()))
        return;
    mMouseHitRow = mRow;
    mMouseHitCellIdx = mColumnIndex;
    mDone = true;
    if (!mTree->mDrop.isInside)
        return;

    float const margin = mTree->mAllowDropOverRows ? mTree->mDragBetweenRowsEdgeTolerance
                                                   : mCellRect.Height() / 2 + 1;
    bool const isAbove = mCellRect.Top() >= mRegion.Top() - margin;
    if (!isAbove && mRegion.Top() + margin < mCellRect.Bottom())
        return;
    mMouseHitRow = nullptr;
    OpenedRows const& rows = mTree->mOpenedRows;
    mMouseHitGap = rows.GetGapBeside(rows.Find(mRow.get()), isAbove);
}

// A drop into the empty space goes behind all rows, whatever is open in the last one.
void IterateOpenedRows::UpdateDragOverAfterFinalRow()
{
    if (mMode == kIterateHitPoint && mTree->mDrop.isInside && mRegion.Top() >= mTree->GetRowsEnd_()
        && mViewedRect.ContainsHalfOpen(mRegion.GetOrigin()))
        mMouseHitGap = {static_cast<Long32>(mTree->mOpenedRows.size()) - 1, /*level=*/0};
}

// Rows that come into view and leave it

// People go on typing in a row that they scroll out of view, or that new ones push out of it.
void IterateOpenedRows::KeepRowInUse_(TreeRowList& rowsInView) const
{
    for (auto const& row : Without(mTree->mVisibleRows, rowsInView)) {
        if (mTree->mOpenedRows.Contains(row.get()) && mInnerView->HasFocusIn_(*row))
            rowsInView.push_back(row);
    }
}

void IterateOpenedRows::UpdateRowVisibility(TreeRowList& rows)
{
    bool const changesViews = mMode == kIterateDraw || mMode == kIterateVisibility;
    if (!changesViews || rows == mTree->mVisibleRows)
        return;
    TreeRowList const visible = mTree->mVisibleRows;
    auto const announce = [this](TreeRowP const& row) {
        mTree->NotifyOfRowVisibilityAboutToChange(row);
    };
    ForEach(Without(visible, rows), announce);
    ForEach(Without(rows, visible), announce);

    // Whoever hears of it may scroll, which paints other rows meanwhile.
    TreeRowList const before = std::exchange(mTree->mVisibleRows, rows);
    ForEach(Without(before, rows), [this](TreeRowP const& row) {
        if (!mTree->ShowsRow_(row))
            HandleHideRow(row);
    });
    ForEach(Without(rows, before), [this](TreeRowP const& row) {
        if (mTree->ShowsRow_(row))
            HandleShowRow(row);
    });
}

void IterateOpenedRows::HandleShowRow(TreeRowP row)
{
    mInnerView->RemoveViews_(*row); // it may come back before it has quite gone
    if (!mTree->mOpenedRows.Contains(row.get())) { // someone who heard of it removed it
        mTree->mVisibleRows.remove(row);
        return;
    }
    mInnerView->AddCellViews_(*row);
    mInnerView->UpdateCustomChild_(*row);
    mTree->NotifyOfRowVisibilityChanged(row);
}

void IterateOpenedRows::HandleHideRow(TreeRowP row)
{
    mInnerView->RemoveViews_(*row);
    mTree->NotifyOfRowVisibilityChanged(row);
}

} // namespace zylui::controls
