#include "drawbot/ScDrawNear.h"
#include "zylui/drawbot/Drawbot.h"
#include "zylui/drawbot/DrawingErrors.h"
#include "zylui/lists/IterateOpenedRows.h"
#include "zylui/lists/UI_MultiColumnTree.h"
#include "zylui/lists/UI_MultiColumnTreeInnerView.h"

namespace zylui::controls {

using namespace drawbot;

namespace {

constexpr float kDropLine = 3;
constexpr float kHalf = 0.5f; // a pixel's middle

// The colour of the theme that the host's function names, if there is one
template <class Hook, class... Arguments>
std::optional<ColorRGBA> AskForColor(
    Hook const& hook, ui::ThemeClient const& view, Arguments&&... arguments)
{
    if (!hook || !*hook)
        return std::nullopt;
    ui::UI_Color const id = CallFunction(hook, std::forward<Arguments>(arguments)...);
    return view.UI_GetCurrentTheme()->GetColor(id);
}

ColorRGBA& Fade(ColorRGBA& color, float alpha)
{
    color.SetAlpha(color.GetAlpha() * alpha);
    return color;
}

} // namespace

void IterateOpenedRows::PrepareDrawing_()
{
    SupplierInterface const* const supplier = mDrawbot->GetSupplier();
    UI_MultiColumnTree const& tree = *mTree;
    mPainted.emplace(*mDrawbot->GetSurface());
    mColumnGridPen.Init(supplier,
        tree.mColumnGridLineColor.value_or(tree.GetMappedColor_(ui::kColorTreeColumnLine)),
        kTreeLine);
    mRowGridPen.Init(supplier,
        tree.mRowGridLineColor.value_or(tree.GetMappedColor_(ui::kColorTreeRowLine)), kTreeLine);
    mSelectionBrush.Init(supplier, tree.GetMappedColor_(ui::kColorTreeSelection));
    mDragOverBrush.Init(supplier, tree.GetMappedColor_(ui::kColorTreeDropRow));
    mBetweenRowsPen.Init(supplier, tree.GetMappedColor_(ui::kColorTreeDropGap), kDropLine);
    mCellSelectionPen.Init(supplier, tree.GetMappedColor_(ui::kColorTreeCellFrame), kTreeLine);
}

// Shapes

RectT<float> IterateOpenedRows::GetRowBand_() const
{
    return {mViewedRect.Left(), mY, mViewedRect.Width(), mTree->GetRowHeight()};
}

void IterateOpenedRows::FillRowBand_(BrushP const& brush)
{
    PathP path(mDrawbot->GetSupplier());
    path->AddRect(GetRowBand_());
    mDrawbot->GetSurface()->FillPath(brush, path, kFillWinding);
}

void IterateOpenedRows::StrokeLine_(
    PenP const& pen, PointT<float> const& from, PointT<float> const& to)
{
    PathP path(mDrawbot->GetSupplier());
    path->MoveTo(from);
    path->LineTo(to);
    mDrawbot->GetSurface()->StrokePath(pen, path);
}

// The offset is a part of a pixel.
void IterateOpenedRows::StrokeRowLine_(PenP const& pen, float y, float offset, float indent)
{
    RectT<float> line(0, y, mInnerView->UI_GetLocalRectF(false).Width(), 0);
    ScDrawNear const near(mDrawbot->GetSurface(), line);
    y = line.Top() + offset;
    StrokeLine_(pen, {line.Left() + indent + kHalf, y}, {line.Right() - kHalf, y});
}

// A row

void IterateOpenedRows::BeginRow_()
{
    RowDrop const& drop = mTree->mDrop;
    Long32 const between = drop.GetGap(mTree->mOpenedRows).behind;
    bool const showsDrop = drop.isInside && drop.isAccepted;
    bool const isDropRow = showsDrop && mRow == drop.row;
    mRowSelected = mTree->IsRowSelected(mRow);
    mRowDragOverBetween = showsDrop && !isDropRow
        && (between == static_cast<Long32>(mRowIndex)
            || (mRowIndex == 0 && between == UI_MultiColumnTree::kBeforeFirstRow));
    mInnerView->PlaceViews_(*mRow);

    ColorRGBA color = mTree->GetMappedColor_(ui::kColorTreeChildRow);
    if (mRowSelected)
        DrawRowSelectionState();
    else if (mRow->GetBackgroundColor(color) || mRow->GetParentRow())
        DrawRowBackground(color);
    if (isDropRow)
        DrawRowDragOverState();
}

void IterateOpenedRows::DrawRowBackground(ColorRGBA& color)
{
    if (mMode != kIterateDraw)
        return;
    FillRowBand_(BrushP(mDrawbot->GetSupplier(), color));
}

void IterateOpenedRows::DrawRowSelectionState()
{
    if (mMode != kIterateDraw)
        return;
    if (auto color = AskForColor(mTree->mHooks->getSelectionColor, *mInnerView))
        DrawRowBackground(*color);
    else
        FillRowBand_(mSelectionBrush);
}

void IterateOpenedRows::DrawRowDragOverState()
{
    if (mMode != kIterateDraw)
        return;
    float alpha = 1;
    auto color = AskForColor(mTree->mHooks->getDropRowColor, *mInnerView, mRow, alpha);
    if (color)
        DrawRowBackground(Fade(*color, alpha));
    else
        FillRowBand_(mDragOverBrush);
}

void IterateOpenedRows::DrawRowGridLine()
{
    if (mMode == kIterateDraw && mTree->mDrawRowGridLines)
        StrokeRowLine_(mRowGridPen, mY, -kHalf);
}

void IterateOpenedRows::DrawDragOverBetweenRowLine()
{
    if (mMode != kIterateDraw)
        return;
    bool const isAbove = mTree->mDrop.gap.behind == UI_MultiColumnTree::kBeforeFirstRow;
    float const y = isAbove ? mY : mY + mTree->GetRowHeight();
    float const offset = isAbove ? 0 : -kHalf;
    float const indent = mTree->GetDropIndent_();
    float alpha = 1;
    auto color = AskForColor(mTree->mHooks->getDropGapColor, *mInnerView, mRowIndex, alpha);
    if (color)
        StrokeRowLine_(
            PenP(mDrawbot->GetSupplier(), Fade(*color, alpha), kDropLine), y, offset, indent);
    else
        StrokeRowLine_(mBetweenRowsPen, y, offset, indent);
}

void IterateOpenedRows::DrawFinalRowLineIfNeeded()
{
    if (mMode != kIterateDraw || !mTree->mDrawRowGridLines)
        return;
    float const end = mTree->GetRowsEnd_();
    if (mViewedRect.Height() > end || mTree->mShowExtraEmptyLastRow)
        StrokeRowLine_(mRowGridPen, end, -kHalf);
}

// A cell

void IterateOpenedRows::DrawCell_()
{
    RectT<float> const band = GetRowBand_(); // which a host may paint with any of the cells
    if (mPainted->Meets({band.GetOrigin(), band.GetSize() + PointT<float>(0, kTreeLine)})) {
        try {
            if (mCellRect.Width() > 0)
                mTree->DoRequestDrawCellOfRow(mDrawbot, mRow.get(), mColumnIndex, mCellRect);
        } catch (...) {
            ReportCaughtError(); // the others still paint
        }
        DrawColumnGridLine(/*atLeft=*/false);
    }
    if (mRowSelected && static_cast<Long32>(mColumnIndex) == mTree->GetSelectedCellOfSelectedRow())
        DrawCellSelectionState(mCellArea);
}

void IterateOpenedRows::DrawCellSelectionState(RectT<float> rect)
{
    if (mMode != kIterateDraw)
        return;
    ScDrawNear const near(mDrawbot->GetSurface(), rect);
    PathP path(mDrawbot->GetSupplier());
    path->AddRect(InsetRect(rect, kHalf));
    mDrawbot->GetSurface()->StrokePath(mCellSelectionPen, path);
}

void IterateOpenedRows::DrawColumnGridLine(bool atLeft)
{
    if (mMode != kIterateDraw || !mTree->mDrawColumnGridLines)
        return;
    float const x = (atLeft ? mCellRect.Left() : mCellRect.Right()) + kHalf;
    StrokeLine_(mColumnGridPen, {x, mCellRect.Top() - kHalf}, {x, mCellRect.Bottom() + kHalf});
}

} // namespace zylui::controls
