#pragma once

#include "zylcore/objects/SharedFunctions.h"
#include "zylui/controls/UI_ColorChangeSupport.h"
#include "zylui/drawbot/DrawbotTypes.h"
#include "zylui/lists/UI_MultiColumnTreeRow.h"

#include <functional>
#include <map>

namespace zylui::controls {

// The titles above the columns of a tree. People sort by a column with a click, move it by its
// title and resize it by the line behind it. A double click there fits it to its contents, once
// SetColumnBestFitWidthCallback() has a function that knows how wide these are.
//
// Columns have IDs that stay when people move them. The hooks of the tree get places instead: a
// host that paints a cell asks GetColumnAt() whose it is. The widths are the tree's own.
class ZYLUI_API UI_MultiColumnTreeHeaderRow : public ui::UI_SubView, public UI_ColorChangeSupport {
public:
    using ColumnBestFitWidthCallback = boost::shared_ptr<boost::function<float(ULong32 columnID)>>;

    static constexpr ULong32 kInvalidColumnID = 0; // no column

    // The columns that the tree has already get the IDs from 1 on: SetColumnName() gives them their
    // titles.
    explicit UI_MultiColumnTreeHeaderRow(UI_MultiColumnTree* tree); // becomes the tree's header

    UI_MultiColumnTree* GetParentTree() const; // null when that is gone
    float GetDesiredHeight() const { return 20; }

    // Columns. A new one gets the ID, or a free one for 0; the answer is 0 when that is taken.
    ULong32 InsertColumn(UTF16String const& name, ULong32 afterColumnID, ULong32 columnID);
    ULong32 AppendColumn(UTF16String const& name, ULong32 columnID);
    void RemoveColumn(ULong32 columnID);
    void MoveColumn(ULong32 columnID, Long32 newIndex, bool silently); // before that one; -1: last
    ULong32 GetCountOfColumns() const { return static_cast<ULong32>(mColumnOrder.size()); }
    ULong32 GetColumnAt(ULong32 index) const;
    Long32 GetIndexOfColumn(ULong32 columnID) const; // -1: none

    UTF16String GetColumnName(ULong32 columnID) const;
    void SetColumnName(ULong32 columnID, UTF16String const& name);
    void SetColumnAlignment(ULong32 columnID, drawbot::TextAlignment alignment); // as of its cells
    float GetColumnWidth(ULong32 columnID) const;
    void SetColumnWidth(ULong32 columnID, float width);
    float GetColumnAllowedMinimumWidth(ULong32 columnID) const; // for users; -1: no such column
    void SetColumnAllowedMinimumWidth(ULong32 columnID, float width);
    void SetColumnBestFitWidthCallback(ColumnBestFitWidthCallback const& callback)
    {
        mBestFitWidthCallback = callback;
    }
    void ResizeColumnToFitContents(ULong32 columnID);
    void SetHiddenColumnSeparators(std::vector<ULong32> const& columnIDs);

    // Sorting
    ULong32 GetSortColumn() const { return mSortColumn; }
    void SetSortColumn(ULong32 columnID);
    bool IsSortDirectionAscending() const { return mSortAscending; }
    void SetSortDirection(bool ascending);
    void ShowSortIndicator(bool show);

    // What users may do
    bool GetAllowUserColumnMove() const { return mAllowUserColumnMove; }
    void SetAllowUserColumnMove(bool allow) { mAllowUserColumnMove = allow; }
    void SetAllowColumnMovingByUser(bool allow, bool allowFirst);
    void SetAllowColumnResizingByUser(bool allow, bool allowFirst);
    bool GetAllowUserFirstColumnMove() const { return mAllowColumnMoving && mAllowFirstColumnMove; }
    bool GetAllowUserFirstColumnResize() const
    {
        return mAllowColumnResizing && mAllowFirstColumnResize;
    }

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoCursor(
        ui::UI_Node* target, PointT<float> const& point, Flags<unsigned char> modifiers) override;

    // AccessibleObject
    bool Acc_IsAccessible() const override { return true; }
    bool Acc_GetChildCount(ULong32& count) const override;
    bool Acc_GetChildFromIndex(ULong32 index, accessibility::AccessibleObject** child) override;
    bool Acc_GetRole(accessibility::Role& role) const override;

    virtual void SetColumnMoveCursor();
    virtual void SetColumnResizeCursor();

protected:
    // Points and rects are the header's own.
    ULong32 GetColumnAtPosition(PointT<float> const& point) const;
    ULong32 GetColumnSeparatorAtPosition(PointT<float> const& point) const;
    RectT<float> GetColumnRect(ULong32 columnID) const;

    // The title that the mouse drags along
    ULong32 GetColumnBeingDragged() const { return mColumnBeingDragged; }
    void SetColumnBeingDragged(ULong32 columnID, float x);
    void SetColumnBeingDraggedOffset(float offset) { mDragOffset = offset; }

    bool OnSortIsRowLess(UI_MultiColumnTreeRow* a, UI_MultiColumnTreeRow* b);

private:
    friend class UI_MultiColumnTree;

    class ColumnCapture;
    class ColumnHeaderAccHelper;
    class ColumnSeparatorCapture;
    using ColumnTest_ = std::function<bool(ULong32 columnID, float left, float right)>;

    struct Column_ {
        UTF16String name;
        float minimumWidth = 10; // for users
        drawbot::TextAlignment alignment = drawbot::kTextLeft;
    };

    ULong32 FindColumn_(ColumnTest_ const& suits) const; // the first, with the line behind it
    static constexpr Long32 kStay_ = -1;
    Long32 GetDropPlace_(ULong32 columnID, float x) const;
    bool IsMovable_(ULong32 columnID) const;
    bool IsResizable_(ULong32 columnID) const;
    float GetIndent_(ULong32 columnID) const;
    float MeasureTitle_(UTF16String const& title) const;
    void SortTree();
    void SortByTitle_(ULong32 columnID); // once more: the other way round
    void SortByTexts_(TreeRows& rows) const; // as OnSortIsRowLess() has them

    // Painting
    void DrawFace_(drawbot::Drawbot* drawbot) const;
    void DrawColumn_(ULong32 columnID, RectT<float> const& rect, drawbot::Drawbot* drawbot) const;
    float DrawSortArrow_(RectT<float> const& rect, bool atLeft, drawbot::Drawbot* drawbot) const;
    void DrawSeparator_(float x, drawbot::Drawbot* drawbot) const;
    void DrawDraggedColumn_(drawbot::Drawbot* drawbot) const;
    drawbot::ColorRGBA const& GetMappedColor_(ui::UI_Color id) const
    {
        return GetThemeColor(UI_GetColorFromChangeMap(id, &GetColorChangeMap()));
    }

    ui::WeakNode<UI_MultiColumnTree> mTree;
    ColumnBestFitWidthCallback mBestFitWidthCallback;
    std::map<ULong32, Column_> mColumns; // by ID
    std::vector<ULong32> mColumnOrder; // IDs from left to right
    ULong32 mNextColumnID = 1;
    ULong32 mSortColumn = kInvalidColumnID;
    bool mSortAscending = true;
    bool mShowSortIndicator = true;
    bool mAllowUserColumnMove = true;
    ULong32 mColumnBeingDragged = kInvalidColumnID;
    float mDragPosition = 0; // of the mouse
    float mDragOffset = 0; // of the mouse in the title
    std::vector<ULong32> mHiddenSeparators;
    bool mAllowColumnResizing = true;
    bool mAllowFirstColumnResize = true;
    bool mAllowColumnMoving = true;
    bool mAllowFirstColumnMove = true;
    std::map<ULong32, boost::shared_ptr<ColumnHeaderAccHelper>> mColumnAccHelpers;
    Connections mHeard;

    // By which the tree sorts, unless its owner has given it another one
    using RowSortingFunction_ =
        boost::shared_ptr<boost::function<bool(UI_MultiColumnTreeRow*, UI_MultiColumnTreeRow*)>>;
    RowSortingFunction_ mIsRowLess;
};

} // namespace zylui::controls
