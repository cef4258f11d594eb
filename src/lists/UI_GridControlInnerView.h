#pragma once

#include "zylui/lists/UI_GridControl.h"

#include <vector>

namespace zylui::controls {

// The content of a grid's scroll view: keeps the items and arranges them, paints the cells in view
// and takes the mouse.
class UI_GridControlInnerView : public UI_ControlView {
public:
    UI_GridControlInnerView(UI_GridControl* grid, int cellWidth, int cellHeight, bool dragReorder);

    void SetScrollView(UI_ScrollView* view) { mScrollView = view; }
    void SetRemoveItemFn(UI_GridControl::RemoveItemFn function) { mRemoveItem = function; }
    void LeaveGrid(); // which goes

    void AddItem(void* data);
    void RemoveItem(int position);
    void RemoveAllItems();
    void MoveItem(int from, int to);

    bool HasItem(int position) const { return position >= 1 && position <= GetNumItems(); }
    int GetNumItems() const { return static_cast<int>(mItems.size()); }
    void* GetData(int position) const;

    int GetNumRows() const { return mRows; }
    int GetNumCols() const { return mColumns; }
    int GetCellWidth() const { return mCellWidth; }
    int GetCellHeight() const { return mCellHeight; }
    void SetCellSize(int width, int height);

    int GetPosition(long long row, long long column) const; // 0 where there is no item
    int GetPosition(PointT<float> const& point) const;
    RectT<float> GetCellRect(int position) const; // of an item

    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;

    virtual void DrawCells(drawbot::Drawbot* drawbot, RectT<float> const& bounds) const;
    virtual bool RecalcCells();
    virtual bool CalcColumnCount(RectT<float> const& bounds);

private:
    class GridInputCapture;

    void CountCells(RectT<float> const& bounds);
    void FollowToolTip(UI_GridControl const& grid);
    PointT<float> GetVisiblePoint(ui::MouseEvent const& event) const;
    void Press(UI_GridControl& grid, ui::MouseEvent const& event);

    UI_GridControl* mGrid; // null when that is gone, as is the scroll view
    UI_ScrollView* mScrollView = nullptr;
    std::vector<void*> mItems;
    UI_GridControl::RemoveItemFn mRemoveItem = nullptr;
    int mCellWidth;
    int mCellHeight;
    int mRows = 0;
    int mColumns = 0;
    bool mDragReorder;
    GridInputCapture* mDrag = nullptr;
};

} // namespace zylui::controls
