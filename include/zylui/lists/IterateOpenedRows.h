#pragma once

#include "zylui/drawbot/BrushP.h"
#include "zylui/drawbot/PaintedArea.h"
#include "zylui/drawbot/PathP.h"
#include "zylui/drawbot/PenP.h"
#include "zylui/lists/UI_MultiColumnTreeRow.h"

#include <optional>

namespace zylui::controls {

class UI_MultiColumnTree;
class UI_MultiColumnTreeInnerView;

// One walk over the opened rows of a tree, for one purpose: to paint them, or to find what lies at
// a point or in a rect. The constructor does it all. Only the rows that can matter are visited.
//
// Whatever is called on the way may remove rows and columns, the tree and its window.
class ZYLUI_API IterateOpenedRows {
public:
    enum IterationMode : int {
        kIterateDraw = 0,
        kIterateHitPoint = 1,
        kIterateRegion = 2,
        kIterateVisibility = 3,
        kIterateRowLayout = 4,
    };
    using InnerView = boost::intrusive_ptr<UI_MultiColumnTreeInnerView>;

    IterateOpenedRows(InnerView innerView, drawbot::Drawbot* drawbot);
    IterateOpenedRows(InnerView innerView, PointT<float> point, bool = false);
    IterateOpenedRows(InnerView innerView, RectT<float> region, bool = false);
    // Gives these their cell views without painting them, and takes all others out of view.
    explicit IterateOpenedRows(InnerView innerView, TreeRowList rowsInView = {});
    IterateOpenedRows(InnerView innerView, TreeRowP row); // places its cells
    virtual ~IterateOpenedRows();

    // At the point. While something is dragged no row is hit near its edges, but a place between
    // two.
    TreeRowP GetMouseHitRow() const { return mMouseHitRow; }
    ULong32 GetMouseHitCellIdx() const { return mMouseHitCellIdx; }
    RowGap GetMouseHitGap() const { return mMouseHitGap; }

    // In the region, from top to bottom
    TreeRowList GetDetectedRowsInRegion() const { return mDetectedRows; }

protected:
    using RowIterator_ = OpenedRows::const_iterator;

    virtual void Iterate();
    virtual void ComputeHierIndentForNextRow(RowIterator_ current, RowIterator_ end);

    // Painting. These do nothing in the other modes.
    virtual void DrawRowSelectionState();
    virtual void DrawRowDragOverState();
    virtual void DrawCellSelectionState(RectT<float> rect);
    virtual void DrawColumnGridLine(bool atLeft);
    virtual void DrawRowGridLine(); // above the row
    virtual void DrawDragOverBetweenRowLine();
    virtual void UpdateDragOverAfterFinalRow();
    virtual void DrawFinalRowLineIfNeeded();

    virtual void HandleCellInView();
    virtual void UpdateRowVisibility(TreeRowList& rows); // all that are in view now
    virtual void HandleShowRow(TreeRowP row);
    virtual void HandleHideRow(TreeRowP row);
    virtual void DrawRowBackground(drawbot::ColorRGBA& color);

private:
    IterateOpenedRows(InnerView innerView, IterationMode mode, RectT<float> const& region);

    void KeepRowInUse_(TreeRowList& rowsInView) const;
    void PrepareDrawing_();
    void VisitRow_();
    void VisitCell_();
    void BeginRow_();
    void DrawCell_();
    void HitCell_();
    RectT<float> GetHitArea_() const;
    RectT<float> GetRowBand_() const;
    void FillRowBand_(drawbot::BrushP const& brush);
    void StrokeLine_(drawbot::PenP const& pen, PointT<float> const& from, PointT<float> const& to);
    void StrokeRowLine_( // across all columns
        drawbot::PenP const& pen, float y, float offset, float indent = 0);

    TreeRowP mMouseHitRow;
    ULong32 mMouseHitCellIdx = 0;
    RowGap mMouseHitGap;
    IterationMode mMode;
    InnerView mInnerView;
    boost::intrusive_ptr<UI_MultiColumnTree> mTree;
    drawbot::Drawbot* mDrawbot = nullptr;
    RectT<float> mRegion; // to paint or to search; a point has no size
    TreeRowList mDetectedRows;
    bool mDone = false;

    RectT<float> mViewedRect;
    std::optional<drawbot::PaintedArea> mPainted; // in the mode that paints
    drawbot::PenP mColumnGridPen;
    drawbot::PenP mRowGridPen;
    drawbot::BrushP mSelectionBrush;
    drawbot::BrushP mDragOverBrush;
    drawbot::PenP mBetweenRowsPen;
    drawbot::PenP mCellSelectionPen;

    // Where the walk is
    TreeRowP mRow;
    ULong32 mRowIndex = 0;
    ULong32 mColumnIndex = 0;
    float mY = 0;
    float mHierIndent = 0;
    RectT<float> mCellArea; // with the indent
    RectT<float> mCellRect;
    bool mRowSelected = false;
    bool mRowDragOverBetween = false;
};

} // namespace zylui::controls
