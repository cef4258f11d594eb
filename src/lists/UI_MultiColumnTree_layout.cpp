#include "KnownRow.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/lists/UI_MultiColumnTreeHeaderRow.h"
#include "zylui/lists/UI_MultiColumnTreeInnerView.h"
#include "zylui/ui/MouseEvent.h"

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

void UI_MultiColumnTree::LayoutRows()
{
    constexpr float kEmptyHeight = 10;

    if (!mScrollView)
        return;
    auto const keepAlive = HoldIfCounted(this);
    mPlaces->LayOut(mOpenedRows.size());
    float height = mOpenedRows.empty() ? kEmptyHeight : GetRowsEnd_();
    if (mShowExtraEmptyLastRow)
        height += GetExtraEmptyLastRowHeight();
    mScrolledPlace.LayOut(
        *mScrollView, [this] { return FindFirstRow_(); },
        [&] {
            mScrollView->SetContentRectF({0, 0, mColumns.GetWidthOfAll(), height});
            PlaceParts_(UI_GetLocalRectF(false));
        });
    ResizeColumnsIfNeeded();
    TreeRowList const visible = mVisibleRows; // hosts may hear of the new sizes
    for (auto const& row : visible)
        mInnerView->PlaceViews_(*row);
    mScrollView->UI_InvalidateAll();
    mInnerView->UI_InvalidateAll();
}

void UI_MultiColumnTree::UI_SizeChanged(RectT<float> const& bounds)
{
    UI_SubView::UI_SizeChanged(bounds);
    PlaceParts_(bounds);
    ResizeColumnsIfNeeded();
}

void UI_MultiColumnTree::PlaceParts_(RectT<float> const& bounds)
{
    UpdateSize(bounds);
    if (!mScrollView)
        return;
    mScrollView->Update();
    SetRowCustomChildWidths(mInnerView->UI_GetLocalRectF(false).Width());
}

void UI_MultiColumnTree::UpdateSize(RectT<float> const& bounds)
{
    constexpr float kFrame = 1;

    float top = kFrame;
    if (mHeaderRow) {
        top = mHeaderRow->GetDesiredHeight();
        mHeaderRow->UI_SetLocalRectF({bounds.GetOrigin(), {bounds.Width(), top}});
    }
    if (!mScrollView)
        return;
    mScrollView->UI_SetLocalRectF(
        {bounds.Left(), bounds.Top() + top, bounds.Width(), std::max(0.f, bounds.Height() - top)});
}

void UI_MultiColumnTree::SetRowCustomChildWidths(float width)
{
    TreeRowList const visible = mVisibleRows; // hosts may hear of the new sizes
    for (auto const& row : visible) {
        if (auto const view = row->mCustomChild)
            view->UI_SetLocalRectF(view->UI_GetLocalRectF(true).SetWidth(width));
    }
}

float UI_MultiColumnTree::GetOpenedRowsHeight(bool& hasOpenCustomChild) const
{
    float const customChildren = mOpenedRows.GetCustomChildHeights();
    hasOpenCustomChild = customChildren > 0;
    return static_cast<float>(mOpenedRows.size()) * mRowHeight + customChildren;
}

float UI_MultiColumnTree::GetRowHierarchyIndent(TreeRowP const& row) const
{
    ULong32 const levels = row->GetLevel() + (mAllowChildren ? 1 : 0);
    return static_cast<float>(levels) * mDefaultHierarchyIndent;
}

float UI_MultiColumnTree::GetOpenedRowsSpinnerColumnMinWidth() const
{
    float width = 0;
    for (auto const& row : mOpenedRows)
        width = std::max(width, GetRowHierarchyIndent(row));
    return width;
}

RectT<float> UI_MultiColumnTree::GetCellArea_(ULong32 column, float top) const
{
    return {mColumns.GetLeft(column), top, GetColumnWidth(column), mRowHeight};
}

// The indent takes its room from the column with the triangles.
RectT<float> UI_MultiColumnTree::WithoutIndent_(
    RectT<float> area, ULong32 column, float indent) const
{
    if (column == mDrawSpinnerBeforeColumn)
        area.InsetByEdges(std::min(area.Width(), indent), 0, 0, 0);
    return area;
}

RectT<float> UI_MultiColumnTree::GetCellRect(UI_MultiColumnTreeRow const& row, ULong32 column) const
{
    auto const top = mOpenedRows.GetTop(row, GetRowStep_());
    if (!top || column >= GetNumberOfColumns())
        return {};
    return WithoutIndent_(GetCellArea_(column, *top), column, GetRowHierarchyIndent(row.mNode.row));
}

// Scrolling

PointT<float> UI_MultiColumnTree::GetPositionInView_(ui::MouseEvent const& event) const
{
    return event.GetPosition() - mScrollView->GetViewedContentRectF().GetOrigin();
}

// What is asked for here counts, and no longer what people saw before the owner changed the rows.
void UI_MultiColumnTree::ScrollTo_(
    RectT<float> const& rect, bool horizontal, bool alignTop, Painting_ painting)
{
    auto const keepAlive = HoldIfCounted(this);
    // Or the tree would begin behind it when it gets its first size.
    bool const fits = rect.Height() <= mScrollView->GetViewedContentRectF().Height();
    mScrollView->ScrollRectIntoView(
        rect, painting == Painting_::kNow, horizontal, alignTop || !fits);
    mScrolledPlace.Forget();
}

void UI_MultiColumnTree::ScrollRowIntoView(TreeRowP row, bool alignTop, int column)
{
    auto const cell = static_cast<ULong32>(std::max(column, 0)); // for none any shows the row
    RectT<float> const rect = row ? GetCellRect(*row, cell) : RectT<float>();
    if (rect.Height() <= 0) // it may well be narrow
        return;
    ScrollTo_(rect, /*horizontal=*/false, alignTop);
    if (row->mCellViews.empty()) // they come with the first paint, though nothing may have scrolled
        UI_UpdateNow(Flags<ULong32>(kUpdateWindowNow));
}

// Owners add one row after the other, and people see them together.
void UI_MultiColumnTree::ScrollToNewRow_(TreeRowP const& row)
{
    RectT<float> const end(0, mInnerView->UI_GetLocalRectF(false).Bottom(), 0, 0);
    RectT<float> const rect = row ? row->GetCellRect(0) : end;
    if (!row || rect.Height() > 0)
        ScrollTo_(rect, /*horizontal=*/false, /*alignTop=*/false, Painting_::kLater);
}

void UI_MultiColumnTree::ScrollCellIntoView(ULong32 column, bool alignTop)
{
    if (!IsSingleRowSelected())
        return;
    RectT<float> rect = mSelection.GetRows().front()->GetCellRect(column);
    if (rect.Height() <= 0)
        return;
    if (column == 0)
        rect.SetLeft(0); // with the triangle
    ScrollTo_(rect, /*horizontal=*/true, alignTop);
}

void UI_MultiColumnTree::ScrollToTop()
{
    if (mScrollView)
        ScrollTo_({0, 0, 0, 0}, /*horizontal=*/false, /*alignTop=*/false);
}

void UI_MultiColumnTree::ScrollToBottom()
{
    if (mScrollView)
        ScrollTo_({0, mInnerView->UI_GetLocalRectF(false).Bottom(), 0, 0}, /*horizontal=*/false,
            /*alignTop=*/false);
}

} // namespace zylui::controls
