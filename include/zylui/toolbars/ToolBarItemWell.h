#pragma once

#include "zylui/toolbars/CustomToolBarItem.h"

#include <map>
#include <optional>

namespace zylui::controls {

class UI_PicturePopup;

// The part of a tool bar that shows the tools. It lays them out from the bar's records, and offers
// what does not fit in the menu of the chevron. In editing mode people drag tools about in it, off
// it, and onto it from the palette; the records follow.
//
// Hosts use UI_ToolBar, which hands their settings on.
class ZYLUI_API ToolBarItemWell : public ui::UI_SubView {
public:
    using ChevronMenuMap = std::map<Long32, ULong32>; // the tool of each row of the menu

    // The records, the map and the popup are the tool bar's.
    ToolBarItemWell(UTF16String const& toolBarID, ui::MessageCallback notify,
        boost::intrusive_ptr<UI_PicturePopup> chevronPopup, ChevronMenuMap& chevronMenuMap,
        ToolBarItemsInfo& itemsInfo);
    ~ToolBarItemWell() override;

    // These count from the next layout on, which UpdatedToolBarItems() is.
    void SetResourceManagerImageCache(
        utility::ResourceManager const* resources, utility::DrawbotImageResourceCache* images)
    {
        mSource.resources = resources;
        mSource.images = images;
    }
    void SetGetImageFunction(PictureToolBarItem::GetImageFunction const& function)
    {
        mSource.getImage = function;
    }
    void SetGetTooltipFunction(PictureToolBarItem::GetTooltipFunction const& function)
    {
        mSource.getTooltip = function;
    }
    void SetCreateCustomControlFunction(CustomToolBarItem::CreateFunction const& function)
    {
        mCreateCustomControlFunction = function;
    }
    void SetGetControlHeightFunction(CustomToolBarItem::GetControlHeightFunction const& function)
    {
        mGetControlHeightFunction = function;
    }
    void SetLeftJustify(bool leftJustify) { mLeftJustify = leftJustify; }
    void AllowChevronButton(bool allow) { mAllowChevronButton = allow; }
    void ShowMaxRows(bool show); // the empty ones too

    void SetDrawPictureButtonsPlain(bool plain); // takes away the space around the rows for good
    // The records keep the rows and sizes that they came with, for another time.
    void SetMaxRows(ULong32 rows); // tools from further down show at the ends of row 0
    void SetGridSize(float height, float width); // 0 for none
    void SetReservedRightSpaceInFirstRow(float width, ULong32 toolID); // whose tip shows there
    void SetInactiveEdges(float top, float bottom, float left, float right);
    void SetEditingMode(bool editing);
    void SetNoDropCursorID(int id) { mNoDropCursorID = id; }
    void SetWantsDrops(bool wants) { mWantsDrops = wants; }

    void UpdatedToolBarItems(); // after any change of the records
    void PrepareForDeletion(); // drops all tools

    // A single tool. Questions about one that does not show are answered with no.
    bool IsToolEnabled(ULong32 toolID) const;
    void EnableTool(ULong32 toolID, bool enable);
    bool GetDownState(ULong32 toolID) const;
    void SetDownState(ULong32 toolID, bool down);
    void ToggleDownState(ULong32 toolID);
    void SetSpringLoaded(ULong32 toolID, bool springLoaded);
    void SetDownColor(ULong32 toolID, drawbot::ColorRGBA color);
    void SetCycleIndex(ULong32 toolID, ULong32 index);
    void SetColorChangeMap(ULong32 toolID, ColorChangeMap const& map, bool setDownColor);
    void ResetColors(ULong32 toolID);
    boost::intrusive_ptr<ToolBarItem> FindToolByID(ULong32 toolID) const; // null when none shows it

    // Rows. There is nothing in those that do not show.
    ULong32 GetNumRows() const { return static_cast<ULong32>(mRows.size()); }
    float GetRowHeight(ULong32 row, bool withGap) const;
    float GetRowNeededWidth(ULong32 row) const { return FindRow_(row).neededWidth; }
    Long32 GetMaxColumnIndex(ULong32 row) const { return FindRow_(row).maxColumn; } // -1: none
    bool GetRowHasVariableWidth(ULong32 row) const { return FindRow_(row).hasVariableWidth; }
    float GetWellHeight() const;

    // A tool was dragged off and let go.
    void ToolBarItemDraggedOut(boost::intrusive_ptr<ToolBarItemInfo> tool);

    // UI_Node
    UTF16String UI_GetToolTip() override;

    // UI_DragDropHandler
    bool UI_WantsDragDropEvents() const override { return mWantsDrops; }
    bool UI_HandleDragEnter(
        PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect) override;
    bool UI_HandleDragOver(
        PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect) override;
    void UI_HandleDragLeave(datatransfer::OS_ReceiveData& data) override;
    bool UI_HandleDrop(
        PointT<float> point, datatransfer::OS_ReceiveData& data, Long32& effect) override;

protected:
    // UI_Node
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    void UI_SizeChanged(RectT<float> const& bounds) override;

private:
    friend class UI_ToolBar;

    using Tool_ = ToolBarItemInfo::Pointer_;
    using View_ = boost::intrusive_ptr<ToolBarItem>;
    using ViewsByTool_ = std::multimap<ULong32, View_>;

    // What hosts say of a tool beside its record, for as long as it has that
    struct Look_ {
        std::optional<bool> isSpringLoaded; // else as the record says
        std::optional<drawbot::ColorRGBA> downColor;
        ColorChangeMap colors;
    };
    struct Row_ {
        float height = 0;
        float neededWidth = 0;
        Long32 maxColumn = -1;
        bool hasVariableWidth = false;
    };
    struct Place_ {
        Tool_ tool; // null for a gap
        ULong32 row;
        Long32 column;
        RectT<float> bounds;
    };
    struct DraggedTool_ {
        Tool_ tool;
        Long32 effect;
    };

    // For the tool bar
    void ForgetToolBar_(); // which is about to go
    void SuspendTools_(bool suspend);
    void FillChevronMenu_(); // as it opens
    void EmptyChevronMenu_();

    // Views
    void RefreshToolBarItems();
    View_ PopView_(ViewsByTool_& views, ToolBarItemInfo const& tool) const;
    View_ MakeView_(Tool_ const& tool);
    void MakeViewsTheChildren_();
    View_ CreateToolBarItem(Tool_ const& tool) const;
    bool CanShow_(ToolBarItem const& view, ToolBarItemInfo const& tool) const;
    void Equip_(ToolBarItem& view, Tool_ const& tool) const;
    void RemoveAllItems();
    template <class Change> void ChangeTool_(ULong32 toolID, Change const& change) const;
    template <class Change> void ChangeLook_(ULong32 toolID, Change const& change);

    // Layout
    Row_ FindRow_(ULong32 row) const { return row < GetNumRows() ? mRows[row] : Row_(); }
    ULong32 GetRow_(ToolBarItemInfo const& tool) const; // where it shows
    ToolBarItemsInfo GetShownTools_() const; // in the order of the eye
    ToolBarItemsInfo GetShownTools_(ULong32 row) const;
    void UpdateRowProperties();
    void ResizeVariableWidthItems(ULong32 row);
    void RepositionToolBarItems();
    void PlaceView_(ToolBarItem& view, RectT<float> const& bounds);
    float GetNextHorizontalGridPosition(float x, bool roundUp) const;
    float GetRowTop(ULong32 row) const;
    bool IsCentred_(ULong32 row) const { return !mLeftJustify && !GetRowHasVariableWidth(row); }
    PointT<float> GetDefaultToolSize_() const;
    PointT<float> GetToolSize_(ToolBarItemInfo const& tool, bool useCalculated) const;
    float GetLeastWidth_(ToolBarItemInfo const& tool) const;
    std::vector<Place_> GetPlaces_(std::optional<Place_> const& gap) const;
    void ArrangeRow_(Place_* first, Place_* last) const;

    // Drops
    std::optional<DraggedTool_> ReadDraggedTool_(datatransfer::OS_ReceiveData& data) const;
    Place_ CalculateGridPosition(PointT<float> const& point) const;
    void ShowGap_(std::optional<Place_> const& gap);

    void DrawSeparators_(drawbot::Drawbot* drawbot) const;

    UTF16String const mToolBarID;
    boost::intrusive_ptr<UI_PicturePopup> const mChevronPopup;
    ChevronMenuMap mNoChevronMenuMap; // these take the place of the bar's when it has gone
    ToolBarItemsInfo mNoItemsInfo;
    ChevronMenuMap* mChevronMenuMap;
    ToolBarItemsInfo* mItemsInfo;
    ui::MessageCallback mNotifyFunction;
    std::vector<View_> mViews; // in the order of the eye
    std::vector<View_> mSpareViews; // of tools off the bar, for what people typed there
    std::map<Tool_, Look_> mLooks;
    std::vector<View_> mViewsWithoutRoom; // for the menu of the chevron
    unsigned mRefreshes = 0; // of the views, which a callback may begin anew
    unsigned mPass = 0; // of the layout, the same
    int mMaking = 0; // a control of the host, who may change the bar meanwhile

    ULong32 mMaxRows = 1;
    bool mShowsMaxRows = false;
    std::vector<Row_> mRows{Row_{ToolBarItemInfo::kUsualSize.y}};
    std::optional<Place_> mGap; // where a dragged tool would go

    PictureToolBarItem::Source_ mSource;
    CustomToolBarItem::GetControlHeightFunction mGetControlHeightFunction;
    CustomToolBarItem::CreateFunction mCreateCustomControlFunction;
    bool mEditingMode = false;
    bool mAllowChevronButton = true;
    bool mLeftJustify = false;
    bool mDrawPictureButtonsPlain = false;
    float mMargin = 2; // above, between and below the rows
    float mGridHeight = 0;
    float mGridWidth = 0;
    float mReservedRightSpace = 0;
    ULong32 mReservedSpaceToolID = 0;
    InactiveEdges mInactiveEdges;
    int mNoDropCursorID = 4;
    bool mWantsDrops = true;
};

} // namespace zylui::controls
