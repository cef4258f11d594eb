#pragma once

#include "zylcore/objects/ScopedPtr.h"
#include "zylcore/objects/SharedFunctions.h"
#include "zylui/controls/UI_ColorChangeSupport.h"
#include "zylui/drawbot/DrawbotTypes.h"
#include "zylui/drawbot/ImageP.h"
#include "zylui/lists/RowDrop.h"
#include "zylui/lists/RowSelection.h"
#include "zylui/lists/ScrolledPlace.h"
#include "zylui/lists/TreeColumns.h"
#include "zylui/lists/TreeScrollView.h"
#include "zylui/themes/Theme.h"
#include "zylui/ui/UI_NodeManager.h"
#include "zylui/ui/UI_RowsView.h"

#include <functional>
#include <iosfwd>
#include <memory>
#include <unordered_map>
#include <utility>

namespace zylui::controls {

class UI_MultiColumnTreeHeaderRow;
class UI_MultiColumnTreeInnerView;

// Rows in rows, in columns, with a header if there is one. A tree knows its rows but nothing of
// what they stand for: it asks its host to paint each cell, and for the texts to sort and to search
// by. What people do, it tells with the hooks below, such as SetRowsSelectionChangedCallback().
//
//     boost::intrusive_ptr<UI_MultiColumnTree> const tree(new UI_MultiColumnTree(2));
//     tree->Init({}); // makes the parts; nothing shows before
//     tree->SetWantsKeyboardFocus(true); // for the arrow keys, and to find rows by letters
//     boost::intrusive_ptr<UI_MultiColumnTreeHeaderRow> const header(
//         new UI_MultiColumnTreeHeaderRow(tree.get())); // if it is to have one
//     header->SetAllowUserColumnMove(false); // or paint each cell for the column of GetColumnAt()
//     tree->SetDrawCellOfRowCallback(drawCell); // such as by DrawCellString()
//     tree->SetCellSortDataFunction(getSortText); // numbers with zeros in front: "0042"
//     tree->SetAccessibleCellDataFunction(getText); // for screen readers
//     TreeRowP const row = tree->CreateAndAppendRow(nullptr, /*noLayout=*/false, /*isOpen=*/true);
//
// A tree that wants the keyboard focus is one stop for Tab, which goes on behind it. For people to
// come to the fields or check boxes in its cells by Tab, leave SetWantsKeyboardFocus() out.
//
// With a header, change columns through the header: the tree knows no titles. Columns are counted
// from the left, as they are shown; GetColumnAt() there tells which one that is. The triangles stay
// at the left when people drag the first column away; SetAllowColumnMovingByUser(true, false) of
// the header keeps it there, too.
//
// A header always sorts the rows by one of its columns. A host that keeps an order of its own calls
// SetRowSortingFunction(nullptr) after it has made the header, and ShowSortIndicator(false) there.
// A sorting function of the host's own asks the header for GetSortColumn() and the direction.
//
// A host may fill the tree again at any time, and select the same rows. People then go on clicking,
// dragging and scrolling, since rows are known again by their texts: those of
// SetAccessibleCellDataFunction(), else those to sort by. Rows without texts are known by their
// place, as long as there are as many.
//
// What people see stays where it is while rows come, go, open or close above it. At the top of the
// tree new rows come into view.
//
// Subclasses hear in LayoutRows() that rows were sorted or moved. After people have dropped rows at
// a new place, the owner also hears of the selection, even when that is as before.
//
// People rename a row in a field that is put into its cell, and goes when they have finished, or
// with the row. So a timer that fills the tree again waits meanwhile, or keeps the rows:
//
//     tree->ScrollRowIntoView(row, /*alignTop=*/false, 0); // others have no cell views
//     auto const cell = row->GetCellView(0);
//     boost::intrusive_ptr<UI_TextEdit> const field(new UI_TextEdit);
//     cell->ChildPushBack(field);
//     field->UI_SetLocalRectF(cell->UI_GetLocalRectF(false));
//     field->UI_Show(true);
//     field->SetValue(name);
//     field->NotifyWhenChanged(Callback([=](UI_ControlMessage* message) {
//         SetName(row, message->GetControlAs<UI_TextEdit>()->GetValue());
//     }));
//     field->NotifyWhenEditEnds(Callback([](auto, UI_TextEdit* edit) {
//         // Not at once, since the owner may have sent people back
//         AsyncCallFromMainThread([field = boost::intrusive_ptr<UI_TextEdit>(edit)] {
//             if (field->UI_GetParentNode() && !field->IsEditing())
//                 field->UI_GetParentNode()->ChildRemove(field);
//         });
//     }));
//     field->UI_GainKeyboardFocus(ui::kFocusRestored);
//     field->SelectAll();
//
// In a dialog, Return and Escape answer that, also while people rename a row, and Tab leaves the
// tree. A host that gives the tree these keys first tells the dialog's view container:
//
//     dynamic_cast<ui::UI_DialogViewContainer&>(*dialog->GetViewContainer())
//         .PreventHandlingPreKeyboardEvents(true);
class ZYLUI_API UI_MultiColumnTree : public ui::UI_SubView,
                                     public UI_ColorChangeSupport,
                                     public ui::UI_RowsView {
public:
    enum SpinnerAlignment : int {
        kSpinnerAlignTop = 0,
        kSpinnerAlignCenter = 1,
    };
    enum CursorHint : int {
        HoverHint = 0,
        RowDragHint = 1,
        MarqueeHint = 2,
    };
    enum DropAction : int {
        DragEnter = 0,
        DragOver = 1,
        DragLeave = 2,
        Drop = 3,
    };

    static constexpr Long32 kBeforeFirstRow = -1; // in place of a row's number

    // For the hook of SetDropSupportCallback(). It answers true when the drag is its business, and
    // false to leave it to the tree, which moves its own rows.
    struct DropSupportData {
        PointT<float> point;
        datatransfer::OS_ReceiveData* receiveData;
        Long32* dropEffect; // a datatransfer::DropEffect to set: what the source hears
        TreeRowP overRow; // that the drop goes onto
        Long32 betweenRowIndex; // or the opened row that it goes behind; -2 for nowhere
        bool accepted; // to set when it is taken here; ShowDragFeedback() then marks the place
        ULong32 level = RowGap::kAnyLevel; // and at most how deep in the tree: 0 is the top level
    };

    // Opens and closes many rows, and arranges the tree once at the end.
    class ZYLUI_API ScDeferLayoutForOpenAndCloseRow {
    public:
        explicit ScDeferLayoutForOpenAndCloseRow(boost::intrusive_ptr<UI_MultiColumnTree> tree);
        explicit ScDeferLayoutForOpenAndCloseRow(UI_MultiColumnTree& tree); // in constructors, too
        ~ScDeferLayoutForOpenAndCloseRow();

    private:
        boost::intrusive_ptr<UI_MultiColumnTree> mKeepAlive;
        UI_MultiColumnTree* mTree;
        bool mLayoutOnOpenClose;
    };

    template <class Signature> using Hook = boost::shared_ptr<boost::function<Signature>>;
    using ColumnMovedCallback = Hook<void(ULong32 from, ULong32 to)>;
    using ColumnResizedCallback = Hook<void(ULong32 column, float oldWidth)>;
    using RowSortingFunction = Hook<bool(UI_MultiColumnTreeRow*, UI_MultiColumnTreeRow*)>;
    using CellDataFunction = Hook<UTF16String(TreeRowP, ULong32 column)>;
    using RowDataFunction = Hook<UTF16String(TreeRowP)>;
    using RowsSelectionChangedCallback = Hook<void(TreeRowList const& before)>;
    using CellSelectionChangedCallback = Hook<void(Long32 before, PointT<float>* click)>;
    using RowClickCallback =
        Hook<void(TreeRowP, PointT<float> const&, Flags<unsigned char> modifiers, ULong32 column)>;
    using RowContextMenuCallback =
        Hook<bool(TreeRowP, PointT<float> const&, ui::UI_Node& tree, ULong32 column)>;
    using DrawCellOfRowCallback =
        Hook<void(drawbot::Drawbot*, TreeRowP, ULong32 column, RectT<float>)>;
    using DrawTreeBackgroundCallback = Hook<void(drawbot::Drawbot*, RectT<float>)>;
    using RowCallback = Hook<void(TreeRowP)>;
    using RowOpenCallback = Hook<void(TreeRowP, bool open)>;
    using SelectedRowsBeingDraggedCallback = Hook<bool(ui::MouseEvent const&)>;
    using DropSupportCallback = Hook<bool(DropAction, DropSupportData*)>; // null for DragLeave
    using ConstrainHitDetectAreaOfCellCallback =
        Hook<void(TreeRowP, ULong32 column, RectT<float>& area)>;
    using RowSelectionColorCallback = Hook<ui::UI_Color()>;
    using RowDragOverColorCallback = Hook<ui::UI_Color(TreeRowP, float& alpha)>;
    using RowDragOverBetweenColorCallback = Hook<ui::UI_Color(ULong32 row, float& alpha)>;
    using CursorOverride =
        Hook<bool(PointT<float> const&, Flags<unsigned char> modifiers, CursorHint)>;

    // Columns are 70 wide at first, and a click beside them hits no row: a plain list calls
    // SetAutoResizableColumns({0}).
    explicit UI_MultiColumnTree(ULong32 numColumns = 1, float rowHeight = 18);
    ~UI_MultiColumnTree() override;

    // Rows. Without a parent they lie at the top level, without `after` they come first. New rows
    // are painted together as soon as the program waits, and have their cell views before. The
    // layout scrolls to a new row. Before many changes, or to say first what a row stands for, ask
    // for none and call the matching LayoutAfter...() at the end: then owners also hear, once, that
    // selected rows have gone. A row that is refused answers -1 or null: one that lies somewhere
    // already, or that would lie in itself. What was taken out of another tree may come here.
    TreeRowP CreateAndInsertRow(
        TreeRowP parent, TreeRowP after, bool noLayout, bool noSort, bool isOpen);
    TreeRowP CreateAndAppendRow(TreeRowP parent, bool noLayout, bool isOpen);
    Long32 InsertRow(TreeRowP row, TreeRowP parent, TreeRowP after, bool noLayout, bool noSort);
    Long32 AppendRow(TreeRowP row, TreeRowP parent, bool noLayout); // sorts nothing
    bool RemoveRow(TreeRowP row, bool topLevelOnly, bool noLayout) // with the rows in it
    {
        return RemoveRows(TreeRows{row}, topLevelOnly, noLayout);
    }
    void RemoveRows(TreeRowList rows, bool topLevelOnly);
    void RemoveChildRows(TreeRowP row, bool silent);

    // Without a row, people stay at what they saw, also where the tree is emptied and filled again.
    void LayoutAfterInsertRow(TreeRowP row, bool noSort); // shows the row; null for none
    void LayoutAfterAppendRow(TreeRowP row); // shows it; null for the end
    void LayoutAfterRemoveRow();
    void SetRowHasCustomChild(TreeRowP row, bool hasCustomChild, float height);

    ULong32 CountRows(bool withChildren) const; // with the rows directly in those at the top level
    TreeRowP GetRow(ULong32 index) const { return mRows.GetRow(index); } // at the top level
    Long32 GetRowIndex(TreeRowP row) const { return mRows.GetNumber(row.get()); } // or -1
    OpenedRows const& GetOpenedRows() const { return mOpenedRows; }
    TreeRowP GetOpenedRow(ULong32 index) const { return mOpenedRows.GetRow(index); }
    Long32 GetOpenedRowIndex(TreeRowP row) const { return mOpenedRows.GetNumber(row.get()); }
    // In view, new ones too. A row in which people type stays there, at the end, if it leaves that.
    TreeRowList const& GetVisibleRows() const;
    Long32 GetFirstVisibleOpenedRowIndex() const;
    Long32 GetLastVisibleOpenedRowIndex() const;
    bool IsRowVisible(TreeRowP row) const;
    Long32 GetRowDepth(TreeRowP row) const; // 1 at the top level

    void SortTree(); // after texts have changed; LayoutAfterInsertRow() is quicker for a single one
    UTF16String GetCellSortData(TreeRowP row, ULong32 column);
    UTF16String GetAccessibleCellData(TreeRowP row, ULong32 column) const;
    void DumpDataToStream(std::ostream& out, UTF16String const& separator);

    // Opening and closing
    bool IsRowOpen(TreeRowP row) const { return row && row->IsOpen(); }
    void OpenRow(TreeRowP row) { SetRowOpen_(row, /*open=*/true); }
    // What is selected in it stays.
    void CloseRow(TreeRowP row) { SetRowOpen_(row, /*open=*/false); }
    void OpenAllTopLevelRows() { SetAllTopLevelRowsOpen_(/*open=*/true, /*byUser=*/false); }
    void CloseAllTopLevelRows() { SetAllTopLevelRowsOpen_(/*open=*/false, /*byUser=*/false); }

    // Columns. A move puts one before that at `to`, or at the end for -1.
    ULong32 GetNumberOfColumns() const { return mColumns.GetCount(); }
    void SetNumberOfColumns(ULong32 count);
    float GetColumnWidth(ULong32 column) const { return mColumns.GetWidth(column); } // or 0
    void SetColumnWidth(ULong32 column, float width);
    void MoveColumn(ULong32 from, Long32 to, bool suppressNotification);
    void RemoveColumn(ULong32 column);
    // These take up what is free, wherever they are moved. In a narrow tree they keep the least
    // width that the header has for them, which is 10 until SetColumnAllowedMinimumWidth().
    std::vector<ULong32> const& GetAutoResizableColumns() const { return mColumns.GetStretching(); }
    void SetAutoResizableColumns(std::vector<ULong32> const& columns);
    void ClearAutoResizeableColumns() { mColumns.SetStretching({}); }
    boost::intrusive_ptr<UI_MultiColumnTreeHeaderRow> GetHeaderRow() const;
    void SetHeaderRow(boost::intrusive_ptr<UI_MultiColumnTreeHeaderRow> header); // null for none

    // Sizes
    float GetRowHeight() const { return mRowHeight; }
    void SetRowHeight(float height);
    float GetDefaultHierarchyIndent() const { return mDefaultHierarchyIndent; } // for each level
    void SetDefaultHierarchyIndent(float indent) { mDefaultHierarchyIndent = indent; }
    float GetRowHierarchyIndent(TreeRowP const& row) const;
    RectT<float> GetCellRect(UI_MultiColumnTreeRow const& row, ULong32 column) const;
    float GetOpenedRowsSpinnerColumnMinWidth() const; // for the indents of all opened rows
    float GetOpenedRowsFirstColumnMinWidth() const { return GetOpenedRowsSpinnerColumnMinWidth(); }
    float GetExtraEmptyLastRowHeight() const { return mRowHeight; }

    // Selection, in the order in which the rows were selected. Owners hear of each change unless it
    // is silent, so SelectRows() is the quick way to many; without any it leaves all as it is. One
    // cell of a row that is selected alone may be selected, too.
    void SelectRow(TreeRowP row, bool exclusive, bool silent, bool clearCellSelection);
    void SelectRows(TreeRowList rows, bool exclusive, bool silent, bool clearCellSelection);
    void DeselectRow(TreeRowP row, bool all, bool silent);
    void SelectAllRows(bool silent); // that are opened
    void DeselectAllRows(bool silent);
    bool IsAnyRowSelected() const { return !mSelection.GetRows().empty(); }
    bool IsSingleRowSelected() const { return mSelection.GetRows().size() == 1; }
    bool IsRowSelected(TreeRowP row) const { return mSelection.Contains(row.get()); }
    void GetSelectedRows(TreeRowList& rows) const { rows = mSelection.GetRows(); }
    void GetSelectedRowsSortByRowIndex(TreeRowList& rows) const;
    void GetPreviouslySelectedRows(TreeRowList& rows) const { rows = mSelection.GetPrevious(); }
    void SelectCell(ULong32 column, bool silent, PointT<float>* click);
    void ClearCellSelection();
    Long32 GetSelectedCellOfSelectedRow() const // -1: none
    {
        return IsSingleRowSelected() ? mColumns.GetSelected() : TreeColumns::kNone;
    }
    void SelectRowsLogicallyOnMouseDown(TreeRowP row, Flags<unsigned char> modifiers);
    void SelectRowsLogicallyOnMouseUp(TreeRowP row, Flags<unsigned char> modifiers);
    bool HandleKeysToSelectCell(ui::KeyboardEvent const& event);

    // Scrolling
    boost::intrusive_ptr<UI_ScrollView> GetScrollView() const { return mScrollView; }
    boost::intrusive_ptr<ui::UI_SubView> GetContentView() const;
    void ScrollRowIntoView(TreeRowP row, bool alignTop, int column); // gives it its cell views
    void ScrollCellIntoView(ULong32 column, bool alignTop); // of the selected row
    void ScrollToTop();
    void ScrollToBottom();

    // What users may do
    void SetSupportUserSelectableRows(bool support) { mSupportUserSelectableRows = support; }
    bool GetSupportUserSelectableCells() const { return mSupportUserSelectableCells; }
    void SetSupportUserSelectableCells(bool support);
    bool GetSupportMultipleSelections() const { return mSupportMultipleSelections; }
    void SetSupportMultipleSelections(bool support) { mSupportMultipleSelections = support; }
    void SetSupportNoneSelected(bool support) { mSupportNoneSelected = support; }
    void SetSupportDeselectAllOnEmptyTreeClick(bool support)
    {
        mSupportDeselectAllOnEmptyTreeClick = support;
    }
    void SetSupportNonArrowKeysToSelectRow(bool support) // by first letters
    {
        mSupportNonArrowKeysToSelectRow = support;
    }
    bool GetAllowChildren() const { return mAllowChildren; } // leaves room for triangles
    void SetAllowChildren(bool allow) { mAllowChildren = allow; }
    bool GetAllowOpeningAndClosingAllRowsAtOnceViaOptionKey() const
    {
        return mAllowOpenCloseAllViaOptionKey;
    }
    void SetAllowOpeningAndClosingAllRowsAtOnceViaOptionKey(bool allow)
    {
        mAllowOpenCloseAllViaOptionKey = allow;
    }
    bool GetWantsKeyboardFocus() const { return mWantsKeyboardFocus; }
    void SetDisclosureTrianglesWantsFocus(bool wants);
    void SetDisclosureTriangleDisabled(TreeRowP row, bool disabled);

    // Dragging rows. With SetAllowRowDragging(true) and SetSupportDragOverRow(true) people move
    // them when SetSelectedRowsBeingDraggedCallback() and SetDropSupportCallback() have functions
    // that answer false, which leaves it to the tree. The window needs an OS_DropTarget.
    void SetAllowRowDragging(bool allow) { mAllowRowDragging = allow; }
    void SetSupportDragOverRow(bool support) { mSupportDragOverRow = support; }
    bool GetAllowDropOverRows() const { return mAllowDropOverRows; }
    void SetAllowDropOverRows(bool allow) { mAllowDropOverRows = allow; }
    float GetDragBetweenRowsEdgeTolerance() const { return mDragBetweenRowsEdgeTolerance; }
    void SetDragBetweenRowsEdgeTolerance(float distance)
    {
        mDragBetweenRowsEdgeTolerance = distance;
    }
    void ShowDragFeedback(bool show) { SetAndInvalidateIfChanged(*this, show, mShowDragFeedback); }
    UTF16String GetRowsDraggedDataType() const { return mRowsDraggedDataType; }
    void SetRowsDraggedDataType(UTF16String const& type);
    void SetDragImage(drawbot::ImageP const& image) { mDragImage = image; }

    // Looks
    void SetDrawGridLines(bool rows, bool columns);
    bool GetRowGridLineColor(drawbot::ColorRGBA& color) const // false: that of the theme
    {
        return ReadIfSet(mRowGridLineColor, color);
    }
    void SetRowGridLineColor(drawbot::ColorRGBA const& color)
    {
        SetColor_(mRowGridLineColor, color);
    }
    void ClearCustomRowGridLineColor() { SetColor_(mRowGridLineColor, std::nullopt); }
    bool GetColumnGridLineColor(drawbot::ColorRGBA& color) const
    {
        return ReadIfSet(mColumnGridLineColor, color);
    }
    void SetColumnGridLineColor(drawbot::ColorRGBA const& color)
    {
        SetColor_(mColumnGridLineColor, color);
    }
    void ClearCustomColumnGridLineColor() { SetColor_(mColumnGridLineColor, std::nullopt); }
    void SetGridLineColors(drawbot::ColorRGBA const& rows, drawbot::ColorRGBA const& columns);
    void SetIndicateFocus(bool indicate)
    {
        SetAndInvalidateIfChanged(*this, indicate, mIndicateFocus);
    }
    bool ShouldShowBorder() const { return mShowBorder; }
    void SetShowBorder(bool show) { SetAndInvalidateIfChanged(*this, show, mShowBorder); }
    bool ShouldSnapRowsOnThumbScroll() const { return mSnapRowsOnThumbScroll; }
    void SetSnapRowsOnThumbScroll(bool snap);
    bool GetShowExtraEmptyLastRow() const { return mShowExtraEmptyLastRow; }
    void SetShowExtraEmptyLastRow(bool show);

    // The disclosure triangles
    ULong32 GetDrawSpinnerBeforeColumn() const { return mDrawSpinnerBeforeColumn; }
    void SetDrawSpinnerBeforeColumn(ULong32 column)
    {
        SetAndInvalidateIfChanged(*this, column, mDrawSpinnerBeforeColumn);
    }
    SpinnerAlignment GetSpinnerAlignment() const { return mSpinnerAlignment; }
    void SetSpinnerAlignment(SpinnerAlignment alignment)
    {
        SetAndInvalidateIfChanged(*this, alignment, mSpinnerAlignment);
    }

    // For the hosts that paint cells. A font has the name of its family, or none for that of the
    // theme, and a style such as L"Bold".
    static float GetCellTextFontSize() { return UI_MultiColumnTreeRow::GetDefaultCellTextSize(); }
    static float GetCellTextLeftInset() { return 5; }
    static void DrawCellString(drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme,
        RectT<float> rect, UTF16String const& text, ui::UI_Color colorId,
        UTF16String const& fontStyle);
    static void DrawCellString(drawbot::Drawbot* drawbot, RectT<float> const& rect,
        UTF16String const& text, drawbot::ColorRGBA const& color, float fontSize, float leftInset,
        UTF16String const& fontName, UTF16String const& fontStyle, drawbot::TextAlignment alignment,
        drawbot::TextTruncation truncation);

    // Hooks. Those that take the place of the last one:
    void SetColumnMovedCallback(ColumnMovedCallback const& hook) { mHooks->columnMoved = hook; }
    void SetColumnResizedCallback(ColumnResizedCallback const& hook)
    {
        mHooks->columnResized = hook;
    }
    void SetRowSortingFunction(RowSortingFunction const& hook)
    {
        mHooks->isRowLess = hook;
        mOrder.isSorted = false;
    }
    // People also find rows by typing the first letter of the text in column 0.
    void SetCellSortDataFunction(CellDataFunction const& hook) { mHooks->getSortText = hook; }
    void SetAccessibleCellDataFunction(CellDataFunction const& hook)
    {
        mHooks->getAccessibleText = hook;
    }
    // For a right click: on the row, which need not be selected, or null beside the rows. For the
    // menu key: on the selected row.
    void SetRowContextMenuCallback(RowContextMenuCallback const& hook)
    {
        mHooks->contextMenu = hook;
    }
    // What does not fit goes on over the next cell, unless UI_ClipToRect() cuts it.
    void SetDrawCellOfRowCallback(DrawCellOfRowCallback const& hook) { mHooks->drawCell = hook; }
    void SetRequestDataForCellOfRowCallback(CellDataFunction const& hook) // for the dump
    {
        mHooks->getTextToDump = hook;
    }
    void SetRequestDataForCustomChildOfRowCallback(RowDataFunction const& hook)
    {
        mHooks->getCustomChildTextToDump = hook;
    }
    void SetDrawTreeBackgroundCallback(DrawTreeBackgroundCallback const& hook)
    {
        mHooks->drawBackground = hook;
    }
    void SetSelectedRowsBeingDraggedCallback(SelectedRowsBeingDraggedCallback const& hook)
    {
        mHooks->dragStarted = hook;
        mAllowRowDragging = true;
    }
    void SetDropSupportCallback(DropSupportCallback const& hook) { mHooks->dropped = hook; }
    void SetConstrainHitDetectAreaOfCellCallback(ConstrainHitDetectAreaOfCellCallback const& hook)
    {
        mHooks->constrainHitArea = hook;
    }
    void SetRowDisclosureChangedCallback(RowOpenCallback const& hook) // by its triangle
    {
        mHooks->triangleClicked = hook;
    }
    void SetRowOpenStateChangedCallback(RowOpenCallback const& hook) // by anything
    {
        mHooks->rowOpened = hook;
    }
    void SetRowSelectionColorCallback(RowSelectionColorCallback const& hook)
    {
        mHooks->getSelectionColor = hook;
    }
    void SetRowDragOverColorCallback(RowDragOverColorCallback const& hook)
    {
        mHooks->getDropRowColor = hook;
    }
    void SetRowDragOverBetweenColorCallback(RowDragOverBetweenColorCallback const& hook)
    {
        mHooks->getDropGapColor = hook;
    }
    CursorOverride GetCursorOverrideFxn() const { return mHooks->showCursor; }
    void SetCursorOverride(CursorOverride const& hook) { mHooks->showCursor = hook; }

    // And those that are all called. Empty the function to end its calls.
    void SetRowsSelectionChangedCallback(RowsSelectionChangedCallback hook)
    {
        mHooks->selectionChanged.Add(hook);
    }
    void SetCellSelectionChangedCallback(CellSelectionChangedCallback hook)
    {
        mHooks->cellSelectionChanged.Add(hook);
    }
    void SetRowSingleClickDownCallback(RowClickCallback hook) // before the row is selected
    {
        mHooks->pressed.Add(hook);
    }
    void SetRowSingleClickDownCallback2(RowClickCallback hook) // afterwards
    {
        mHooks->pressedAndSelected.Add(hook);
    }
    void SetRowSingleClickUpCallback(RowClickCallback hook) { mHooks->released.Add(hook); }
    void SetRowDoubleClickedCallback(RowClickCallback hook) { mHooks->doubleClicked.Add(hook); }
    void SetRowVisibilityAboutToChangeCallback(RowCallback hook)
    {
        mHooks->visibilityAboutToChange.Add(hook);
    }
    // For controls in cells: a row that comes into view has new, empty cell views, and one that has
    // left it has none.
    void SetRowVisibilityChangedCallback(RowCallback hook) { mHooks->visibilityChanged.Add(hook); }

    // Lets go of all of them, but empties none, since other trees may share them.
    void ResetAllCallbacks() // of both kinds
    {
        mHooks = std::make_unique<Hooks_>();
        mOrder.isSorted = false;
    }

    // UI_Node
    void UI_Invalidate(RectT<Long32> const* rect, Flags<ULong32> flags) override;
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoPreKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;
    bool UI_GainKeyboardFocus(ui::FocusChangeReason reason) override;
    bool UI_InvalidateOnKeyboardFocusChange(bool) const override { return true; }
    bool UI_WantsKeyboardFocus() const override { return mWantsKeyboardFocus && UI_IsEnabled(); }
    bool UI_WantsKeyboardFocusFromAdvance() const override { return UI_WantsKeyboardFocus(); }
    void UI_PrepareForKeyboardFocusFromAdvance(ui::UI_Node* candidate) override;

    // UI_RowsView
    std::unique_ptr<Row_> KnowRow_(PointT<float> const& point) override;

    // UI_DragDropHandler
    bool UI_WantsDragDropEvents() const override;
    bool UI_HandleDragEnter(
        PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect) override;
    bool UI_HandleDragOver(
        PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect) override;
    void UI_HandleDragLeave(datatransfer::OS_ReceiveData& data) override;
    bool UI_HandleDrop(
        PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect) override;

    // AccessibleObject. The opened rows, then the scroll bars and the header
    bool Acc_IsAccessible() const override { return true; }
    bool Acc_GetChildCount(ULong32& count) const override;
    bool Acc_GetChildByID(long long id, AccessibleObject** child) override;
    bool Acc_GetChildFromIndex(ULong32 index, AccessibleObject** child) override;
    bool Acc_GetIndexOfChild(AccessibleObject* child, ULong32& index) override;
    bool Acc_GetName(UTF16String& name) const override;
    bool Acc_GetRole(accessibility::Role& role) const override;
    bool Acc_GetState(Flags<ULong32>& state) const override;
    bool Acc_GetSelectedChildren(std::vector<AccessibleObject*>& selected) override;

    virtual void Init(Flags<ULong32> scrollViewOptions); // ScrollViewOption
    virtual void RemoveAllRows(bool silent);
    virtual TreeRowP GetNextOpenedRow(TreeRowP row); // that users may select
    virtual TreeRowP GetPreviousOpenedRow(TreeRowP row);
    virtual void SetWantsKeyboardFocus(bool wants) { mWantsKeyboardFocus = wants; }

    // From the bytes of a drag to the rows that are still there
    virtual void GetRowsBeingDragged(
        std::vector<unsigned char> const& bytes, std::vector<UI_MultiColumnTreeRow*>& rows);

protected:
    friend class IterateOpenedRows;
    friend class MarqueeSelectCapture;
    friend class RowDragCapture;
    friend class UI_MultiColumnTreeHeaderRow;
    friend class UI_MultiColumnTreeInnerView;
    friend class UI_MultiColumnTreeRow;

    virtual bool IsDropValid(
        DropSupportData const& data, std::vector<UI_MultiColumnTreeRow*> const& rows);
    virtual void UpdateSize(RectT<float> const& bounds);
    virtual void DrawBackground(drawbot::Drawbot* drawbot) const;
    virtual void DrawFrame(drawbot::Drawbot* drawbot) const;
    virtual void DoRequestDrawCellOfRow(drawbot::Drawbot* drawbot, UI_MultiColumnTreeRow* row,
        ULong32 column, RectT<float> cellRect) const;
    virtual bool DoRequestDrawTreeBackground(drawbot::Drawbot* drawbot, RectT<float> rect) const;
    virtual void LayoutRows(); // after any change of rows, columns or sizes

    // What the hooks are told. Subclasses may listen here instead.
    virtual void NotifyOfColumnMoved(ULong32 from, ULong32 to);
    virtual void NotifyOfColumnResized(ULong32 column, float oldWidth);
    virtual void NotifyOfRowVisibilityAboutToChange(TreeRowP row);
    virtual void NotifyOfRowVisibilityChanged(TreeRowP row);
    virtual void NotifyOfSelectionChanged(TreeRowList before);
    virtual void NotifyOfCellSelectionChanged(ULong32 before, PointT<float>* click);
    virtual void NotifyOfRowSingleClickDown(
        TreeRowP row, PointT<float> const& point, Flags<unsigned char> modifiers, ULong32 column);
    virtual void NotifyOfRowSingleClickDown2(
        TreeRowP row, PointT<float> const& point, Flags<unsigned char> modifiers, ULong32 column);
    virtual void NotifyOfRowSingleClickUp(
        TreeRowP row, PointT<float> const& point, Flags<unsigned char> modifiers, ULong32 column);
    virtual void NotifyOfRowDoubleClicked(
        TreeRowP row, PointT<float> const& point, Flags<unsigned char> modifiers, ULong32 column);
    virtual bool NotifyOfRowContextMenu(
        TreeRowP row, PointT<float> const& point, ui::UI_Node& tree, ULong32 column);
    virtual bool NotifySelectedRowsBeingDragged(ui::MouseEvent const& event);
    virtual bool NotifyDropSupport(DropAction action, DropSupportData* data);
    virtual void RequestConstrainedHitDetectAreaOfCell(
        TreeRowP row, ULong32 column, RectT<float>& area);

public:
    virtual TreeRowP GetLastSelectedRow(); // from which keys go on; null: none

protected:
    // Keys. Each answers whether it used the event.
    bool HandleArrowKeysToSelectRow(ui::KeyboardEvent const& event);
    bool HandleNonArrowKeysToSelectRow(ui::KeyboardEvent const& event);
    bool HandleKeysToAdvanceFocus(ui::KeyboardEvent const& event);
    bool HandleKeysToSelectAllRows(ui::KeyboardEvent const& event);
    bool HandleKeysToClearSelection(ui::KeyboardEvent const& event);

    void OnSelectedRowsBeingDragged(ui::MouseEvent const& event); // starts the drag

    void ComputeOpenedRowsList() { } // kept for hosts: they are always right
    void FillOpenedRows(TreeRowP const&) { }
    float GetOpenedRowsHeight(bool& hasOpenCustomChild) const; // without the lines between them
    void ResizeColumnsIfNeeded();
    void SetRowCustomChildWidths(float width); // of the rows in view
    bool SortTreeOnly(); // false without a sorting function
    void SortOpenedRows(TreeRowP row);
    void RecursivelyDumpDataOfRow(
        std::ostream& out, TreeRowP row, ULong32 depth, UTF16String const& separator);

    // UI_Node
    void UI_NodeChanged(NodeChange change) override;
    void UI_SizeChanged(RectT<float> const& bounds) override;
    void UI_FocusChanged(ui::FocusChangeReason reason) override;
    bool UI_DisplaysToolTipForChild(UI_Node const*) const override { return true; }

private:
    // What the owner has installed here
    struct Hooks_ {
        template <class Hook> using Listeners = zylcore::utility::SharedFunctions<Hook>;

        // Asked
        RowSortingFunction isRowLess;
        CellDataFunction getSortText;
        CellDataFunction getAccessibleText;
        CellDataFunction getTextToDump;
        RowDataFunction getCustomChildTextToDump;
        ConstrainHitDetectAreaOfCellCallback constrainHitArea;
        CursorOverride showCursor;

        // To paint
        DrawTreeBackgroundCallback drawBackground;
        DrawCellOfRowCallback drawCell;
        RowSelectionColorCallback getSelectionColor;
        RowDragOverColorCallback getDropRowColor;
        RowDragOverBetweenColorCallback getDropGapColor;

        // Told, and some may take over
        ColumnMovedCallback columnMoved;
        ColumnResizedCallback columnResized;
        RowOpenCallback triangleClicked;
        RowOpenCallback rowOpened; // or closed
        RowContextMenuCallback contextMenu;
        SelectedRowsBeingDraggedCallback dragStarted;
        DropSupportCallback dropped; // or on the way there

        // Several may listen to these.
        Listeners<RowsSelectionChangedCallback> selectionChanged;
        Listeners<CellSelectionChangedCallback> cellSelectionChanged;
        Listeners<RowClickCallback> pressed; // before the row is selected
        Listeners<RowClickCallback> pressedAndSelected;
        Listeners<RowClickCallback> released;
        Listeners<RowClickCallback> doubleClicked;
        Listeners<RowCallback> visibilityAboutToChange;
        Listeners<RowCallback> visibilityChanged;
    };

    // Whether the rows are in the order of the sorting function, but for one that came since then
    struct RowOrder_ {
        bool isSorted = false;
        TreeRowP newRow;
        bool isToCheck = false; // when the program rests

        void Add(TreeRowP const& row)
        {
            isSorted = isSorted && (!newRow || newRow == row);
            newRow = isSorted ? row : nullptr;
        }
    };

    using Color_ = std::optional<drawbot::ColorRGBA>; // else that of the theme

    void SetColor_(Color_& color, Color_ const& value)
    {
        SetAndInvalidateIfChanged(*this, value, color);
    }
    float GetRowStep_() const { return mRowHeight + kTreeLine; } // with the line below it
    float GetRowsEnd_() const { return mOpenedRows.GetTop(mOpenedRows.size(), GetRowStep_()); }
    drawbot::ColorRGBA const& GetMappedColor_(ui::UI_Color id) const
    {
        return GetThemeColor(UI_GetColorFromChangeMap(id, &GetColorChangeMap()));
    }

    // Columns
    void InsertColumn(ULong32 place, ULong32 count); // that there are then
    void TellOfWidths_(std::vector<float> const& before, std::vector<float> const& now);
    void SetColumnWidths_(std::vector<float> const& widths); // of all columns
    float GetRoomForColumns_() const;
    std::vector<float> FitColumns_( // into that room; one may be resized by people just now
        std::vector<float> const& widths, ULong32 resized = 0xFFFFFFFF) const;

    // Where the column crosses a row with that top, and what the row's indent leaves of it
    RectT<float> GetCellArea_(ULong32 column, float top) const;
    RectT<float> WithoutIndent_(RectT<float> area, ULong32 column, float indent) const;
    void DetachShownRows_();
    void PlaceParts_(RectT<float> const& bounds); // where a subclass wants them

    // Rows
    bool PlaceRow_(TreeRowP const& row, TreeRowP const& parent, TreeRowP const& after);
    void TakeOver_(TreeRowP const& row); // and what is in it, from another tree
    bool IsInTree_(TreeRowP const& row) const; // rather than in a branch that was removed
    bool RemoveRows(TreeRows rows, bool topLevelOnly, bool noLayout);
    SiblingRows& GetRowsIn_(TreeRowP const& parent); // null for the top level
    void DetachRow_(UI_MultiColumnTreeRow& row);
    void LayoutAndTell_(); // of selected rows that have gone
    void SetRowOpen_(TreeRowP const& row, bool open);
    void SetAllTopLevelRowsOpen_(bool open, bool byUser);
    void SortRows_(TreeRowP const& outermost); // that are open in it
    bool SortAsFarAsPossible_(std::function<void()> const& sort);
    void SortAfterInsertRow_(TreeRowP row); // null for whichever came
    void SortLater_();
    bool PutInOrder_(TreeRowP const& row);
    UTF16String AskForSortText_(TreeRowP const& row, ULong32 column) const;

    // Selection
    void DeselectBranches_(TreeRows const& rows, bool silent);
    void ReplaceSelection_(TreeRowList const& rows); // tells of a change
    void ForgetSelection_(); // as it was before: this one is another
    void FinishSelecting_(bool silent); // else owners hear of the change
    void TellOfSelection_();
    static void LeadReadersTo_(TreeRowP const& row);
    void ExtendSelection_(TreeRowP const& row);

    // Where people are, while owners fill the tree anew
    struct KnownRow_;
    struct Places_;
    class PeoplesRow_;
    std::size_t GetTextMark_(TreeRowP const& row);
    std::size_t GetPathMark_(TreeRowP const& row);
    std::size_t GetTextMarkAt_(std::size_t place); // 0 past both ends
    KnownRow_ Know_(TreeRowP const& row); // null for none
    void Keep_(KnownRow_& known, TreeRowP row); // asks for the text of another one only
    TreeRowP Find_(KnownRow_ const& known); // null when it is gone
    TreeRowP Find_(KnownRow_ const& known, std::size_t reach); // within so many rows
    KnownRow_ KnowWithNeighbours_(TreeRowP const& row); // it may say something else later
    std::vector<KnownRow_> KnowSelection_();
    TreeRowList Find_(std::vector<KnownRow_> const& known); // those that are left
    bool IsSame_(KnownRow_ const& known, TreeRowP const& row);
    void KnowPaintedRows_(); // by their texts
    void FollowSelection_();
    void KeepScrolledPlace_(); // before they come, go, open or close
    std::optional<PointT<float>> KeepSeenRows_(); // answers where the view begins
    bool LeaveScrolledPlace_();
    void StayAt_(TreeRowP const& row); // that people click
    bool IsRefilled_() const;
    std::optional<PointT<float>> FindFirstRow_(); // that people saw
    std::optional<PointT<float>> GetOrigin_(TreeRowP const& row) const; // of an opened one
    float GetTopInView_(TreeRowP const& row) const;
    void KeepSelection_();
    bool RecallSelection_(); // false when it is another one
    void KeepDropPlace_();
    void RecallDropPlace_();

    enum class Painting_ { kNow, kLater };
    void ScrollTo_(RectT<float> const& rect, bool horizontal, bool alignTop,
        Painting_ painting = Painting_::kNow);
    void ScrollToNewRow_(TreeRowP const& row); // null for the end
    void ShowNewRows_(); // before they are painted, for hosts that ask
    bool ShowsRow_(TreeRowP const& row) const; // already

    // Drags
    PointT<float> GetPositionInView_(ui::MouseEvent const& event) const; // of the content view
    bool AcceptsRows_(UI_MultiColumnTreeRow const& row) const;
    void PassOverRow_(PointT<float> const& point);
    std::vector<unsigned char> GetDragBytes_(datatransfer::OS_ReceiveData& data);
    float GetDropIndent_() const;
    std::vector<UI_MultiColumnTreeRow*> GetRowsToDrop_(DropSupportData const& data);
    DropSupportData GetDropSupportData_( // for owners
        PointT<float> const& point, datatransfer::OS_ReceiveData& data, Long32& effect) const;
    void FindPlaceToDrop_(DropSupportData& data); // for the tree
    bool AcceptDrag_(DropAction action, DropSupportData data);
    void ForgetDropPlace_();
    PointT<float> FindDropPlace_(PointT<float> const& point);
    void FollowDrag_(PointT<float> const& point);
    void MoveRows_(TreeRows const& rows, DropSupportData const& data);

    // Keys
    bool LeaveByTab_(ui::UI_Node* target, ui::KeyboardEvent const& event);
    bool LeadOn_(ui::UI_Node* target, ui::KeyboardEvent const& event); // to another row or cell
    bool LeadToCell_(ui::UI_Node* target, ui::KeyboardEvent const& event);
    bool IsInPanel_(ui::UI_Node const* node) const; // null for none
    TreeRowP FindRowAround_(ui::UI_Node const& control) const; // null for none
    void SetOutFrom_(ui::UI_Node const& control);
    void LeaveControl_(ui::UI_Node const& control, UI_MultiColumnTreeRow const& row);
    bool AskForRowMenu_();
    TreeRowP GetRowForKeys_(); // the last selected one, or that which hides it
    void SelectByKey_(TreeRowP const& row);
    bool SelectCellBeside_(TreeRowP row, Long32 cell, ui::KeyboardEvent const& event);
    TreeRowP FindRowToBegin_(int step) const; // where none is selected
    void MoveSelection_(int step, bool extend);
    void SelectToEnd_(int step, bool extend);
    std::size_t FindRowAtEdge_(float edge, int step) const;
    void SelectByPage_(int step, bool extend);
    void KeepAnchor_(); // before Shift selects from there
    void SelectRange_(std::size_t to);
    void SelectRowIfNeeded_(TreeRowP const& preferred);

    boost::intrusive_ptr<TreeScrollView> mScrollView;
    boost::intrusive_ptr<UI_MultiColumnTreeInnerView> mInnerView;
    boost::intrusive_ptr<UI_MultiColumnTreeHeaderRow> mHeaderRow;
    std::unique_ptr<Hooks_> mHooks = std::make_unique<Hooks_>();

    SiblingRows mRows;
    OpenedRows mOpenedRows{mRows};
    TreeRowList mVisibleRows;
    RowOrder_ mOrder;
    RowSelection mSelection;
    RowDrop mDrop;
    std::unique_ptr<Places_> const mPlaces;
    ScrolledPlace mScrolledPlace;
    TreeColumns mColumns;

    // While the rows are sorted, the text of each is asked for once.
    using SortTexts_ = std::unordered_map<UI_MultiColumnTreeRow const*, UTF16String>;
    std::map<ULong32, SortTexts_> mSortTexts; // by column
    int mSorting = 0;

    int mTellingOfSelection = 0;
    int mTellingOfCell = 0;
    int mResizingColumns = 0;

    bool mSupportUserSelectableRows = true;
    bool mSupportUserSelectableCells = false;
    bool mSupportMultipleSelections = false;
    bool mSupportNoneSelected = true;
    bool mSupportDeselectAllOnEmptyTreeClick = true;
    bool mSupportNonArrowKeysToSelectRow = true;
    bool mSupportDragOverRow = false;
    bool mShowDragFeedback = false;
    bool mIndicateFocus = true;
    bool mWantsKeyboardFocus = false;
    bool mDisclosureTrianglesWantFocus = false;
    bool mAllowChildren = true;
    bool mAllowOpenCloseAllViaOptionKey = false;
    bool mShowExtraEmptyLastRow = false;
    float mRowHeight;
    bool mDrawRowGridLines = true;
    bool mDrawColumnGridLines = false;
    bool mLayoutOnOpenClose = true;
    float mDefaultHierarchyIndent = 20;
    UTF16String mRowsDraggedDataType = L"ZYL/MCT/RowsDragType";
    drawbot::ImageP mDragImage;
    bool mAllowRowDragging = false;
    ULong32 mDrawSpinnerBeforeColumn = 0;
    Color_ mRowGridLineColor;
    Color_ mColumnGridLineColor;
    bool mShowBorder = true;
    bool mHasNewRows = false; // since it was painted
    bool mSnapRowsOnThumbScroll = false;
    bool mAllowDropOverRows = true;
    float mDragBetweenRowsEdgeTolerance = 4;
    SpinnerAlignment mSpinnerAlignment = kSpinnerAlignTop;

    using KeyboardFilter_ = ui::UI_NodeManager::AddAndRemoveKeyboardEventFilterNode;
    zylcore::utility::ScopedPtr<KeyboardFilter_> mKeyboardFilter; // while cells can be selected
};

} // namespace zylui::controls
