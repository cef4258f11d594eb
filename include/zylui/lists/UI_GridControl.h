#pragma once

#include "zylui/controls/UI_ControlView.h"
#include "zylui/lists/ScrolledPlace.h"
#include "zylui/ui/UI_RowsView.h"

#include <memory>
#include <vector>

namespace zylui::controls {

class UI_ScrollView;
struct KnownPlace;

// Items of the host in equal cells, which fill the width row by row and scroll vertically. Hosts
// derive from it to draw the cells and to hear of clicks, in OnLButtonDown(). Users may drag the
// items into another order, which GridOrderChanged() tells.
//
// Positions, rows and columns are counted from 1; position 0 is no cell.
class ZYLUI_API UI_GridControl : public UI_ControlView, public ui::UI_RowsView {
public:
    struct DisplayPos {
        enum Value { kAutomatic };
    };
    using RemoveItemFn = void (*)(void* data, int position);

    UI_GridControl(int cellWidth, int cellHeight, bool dragReorder);
    ~UI_GridControl() override;

    // Hears of each item that has gone, also when the grid goes, and may free its data.
    bool RegisterRemoveItemFn(RemoveItemFn function);

    bool AddItem(void* data);
    bool RemoveItem(int position);
    bool RemoveAllItems();
    int GetNumItems() const { return static_cast<int>(mItems.size()); }
    void* GetCellData(int position) const; // null where there is no item
    void* GetCellData(int row, int column) const { return GetCellData(GetPosition_(row, column)); }

    int GetNumRows() const { return mRows; }
    int GetNumCols() const { return mColumns; }

    // The setters answer false for less than 1.
    int GetCellWidth() const { return mCellWidth; }
    bool SetCellWidth(int width) { return SetCellSize_(width, mCellHeight); }
    int GetCellHeight() const { return mCellHeight; }
    bool SetCellHeight(int height) { return SetCellSize_(mCellWidth, height); }

    // Scrolls no further than needed, whatever display positions are asked for.
    bool MakeCellVisible(int position, DisplayPos::Value horizontal = DisplayPos::kAutomatic,
        DisplayPos::Value vertical = DisplayPos::kAutomatic);

    // UI_RowsView
    std::unique_ptr<Row_> KnowRow_(PointT<float> const& point) override;

protected:
    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;

    // The point is one of the whole content, or of what is visible of it.
    int GetCellIndexFromPoint(PointT<float> point, bool inVisibleCoordinates) const;

    virtual bool RecalcGridInfo(); // arranges the cells anew
    virtual void DrawCell(drawbot::Drawbot* drawbot, RectT<float> cell, int position) const = 0;

private:
    class Content_;
    class Drag_;
    struct Item_ {
        void* data;
        std::size_t number; // rising in the order that the host knows

        bool operator<(Item_ const& other) const { return number < other.number; }
    };
    struct Places_;
    class PeoplesItem_;

    // Presses, also beside the cells. The point is one of what is visible.
    virtual void OnLButtonDown(int position, PointT<float> const& point);
    virtual void OnRButtonDown(int position, PointT<float> const& point);
    virtual void GridOrderChanged(); // by a drag

    bool HasItem_(int position) const { return position >= 1 && position <= GetNumItems(); }
    std::size_t GetMark_(std::size_t place) const; // of an item, 0 where there is none
    KnownPlace Know_(int position) const;
    int Find_(KnownPlace const& known) const; // its position, or 0
    bool ShowDragged_(int cell); // 0 puts it back; false when it has gone
    void TellOfRemoved_(std::vector<Item_> const& items) const;

    bool SetCellSize_(int width, int height);
    void ArrangeCells_();
    void KeepScrolledPlace_();
    void SetColumnsAndRows_(float width);
    int GetPosition_(long long row, long long column) const; // 0 where there is no item
    RectT<float> GetCellRect_(int position) const; // of an item
    PointT<float> GetScrolled_() const; // where in the content the visible part begins

    void DrawCells(drawbot::Drawbot* drawbot) const;
    void Press_(ui::MouseEvent const& event);

    boost::intrusive_ptr<Content_> mContent;
    boost::intrusive_ptr<UI_ScrollView> mScrollView;
    std::vector<Item_> mItems;
    std::size_t mLastNumber = 0;
    RemoveItemFn mRemoveItem = nullptr;
    int mCellWidth;
    int mCellHeight;
    int mRows = 0;
    int mColumns = 0;
    bool mDragReorder;
    mutable ScrolledPlace mScrolledPlace; // until the next paint
    std::unique_ptr<Places_> mPlaces;
};

} // namespace zylui::controls
