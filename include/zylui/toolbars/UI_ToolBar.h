#pragma once

#include "zylui/toolbars/ToolBarItemWell.h"
#include "zylui/toolbars/UI_ToolBarBase.h"
#include "zylui/ui/WeakNode.h"

#include <list>

namespace zylui::controls {

class ToolBarCustomPopupWindow;
class ToolBarPopupWindow;
class UI_ButtonChangedMessage;
class UI_ControlChangedMessage;

// A bar of tools that people arrange themselves. The plus button opens an editor with all tools to
// drag onto the bar; what does not fit is in the menu of the chevron.
//
//     boost::intrusive_ptr<UI_ToolBar> const bar(new UI_ToolBar(L"Main"));
//     bar->SetGetImageFunction(getPicture); // or SetResourceManagerImageCache()
//     bar->SetButtonClickNotifier(useTool); // hears of each tool that is used
//     bar->SetMaxRows(2);
//     bar->AddDefaultToolBarItems(tools); // for "Reset Layout"
//     bar->AddToolBarItems(tools, /*replace=*/true);
//     if (!saved.empty())
//         bar->SerializeInFromString(saved, /*replace=*/true);
//     bar->SetButtonEditorClosedNotifier(save); // time to SerializeOutToString()
//
// Its window needs an OS_DropTarget. Hosts ask the bar for its height and resize it when they are
// told to. Tools act on the press. They begin and end 50 units inside the bar: the right side has
// the chevron and the plus button, and the left side as much, so that the tools are in the middle.
class ZYLUI_API UI_ToolBar : public UI_ToolBarBase, public ui::UI_SubView {
public:
    using ToolFunction = boost::shared_ptr<boost::function<void(ULong32 toolID)>>;
    using NotifyFunction = boost::shared_ptr<boost::function<void()>>;

    explicit UI_ToolBar(UTF16String toolBarID);
    ~UI_ToolBar() override;

    UTF16String GetToolBarID() const { return mToolBarID; }
    void PrepareForDeletion(); // calls the host no more, and drops all tools

    // The tools. The bar shares the records that it is given, and hands out copies.
    void AddToolBarItems(ToolBarItemsInfo const& items, bool replace);
    void AddDefaultToolBarItems(ToolBarItemsInfo const& items) // in place of the last ones
    {
        mDefaultToolBarItemsInfo = CopyTools_(items);
    }
    boost::intrusive_ptr<ToolBarItemInfo> GetToolBarItem(ULong32 toolID) const; // null without one
    void DeleteToolBarItem(ULong32 toolID);
    void UpdatedToolBarItems(); // after the host changed records

    // The arrangement as a text, which the host keeps from one start to the next. Tools that are
    // new since then join it. They all come back enabled, up and spring-loaded; the rest is for the
    // host to set. A text that is none raises an error and changes nothing.
    void SerializeOutToString(UTF8String& text) const;
    void SerializeInFromString(UTF8String const& text, bool replace);

    // What the host is told and asked
    void SetButtonClickNotifier(ToolFunction const& function) { mButtonClickNotifier = function; }
    void SetResizeNotifier(NotifyFunction const& function) { mResizeNotifier = function; }
    void SetButtonEditorClosedNotifier(NotifyFunction const& function)
    {
        mButtonEditorClosedNotifier = function;
    }
    void SetGetImageFunction(PictureToolBarItem::GetImageFunction const& function)
    {
        mItemWell->SetGetImageFunction(function);
    }
    void SetGetTooltipFunction(PictureToolBarItem::GetTooltipFunction const& function)
    {
        mItemWell->SetGetTooltipFunction(function);
    }
    void SetCreateCustomControlFunction(CustomToolBarItem::CreateFunction const& function)
    {
        mItemWell->SetCreateCustomControlFunction(function);
    }
    void SetGetControlHeightFunction(CustomToolBarItem::GetControlHeightFunction const& function)
    {
        mItemWell->SetGetControlHeightFunction(function);
    }
    void SetResourceManagerImageCache(
        utility::ResourceManager const* resources, utility::DrawbotImageResourceCache* images)
    {
        mItemWell->SetResourceManagerImageCache(resources, images);
    }

    // Single tools
    bool IsToolEnabled(ULong32 toolID) const { return mItemWell->IsToolEnabled(toolID); }
    void EnableTool(ULong32 toolID, bool enable) { mItemWell->EnableTool(toolID, enable); }
    void DisableAllTools(bool disable); // new ones too; false enables those that true disabled
    bool GetDownState(ULong32 toolID) const { return mItemWell->GetDownState(toolID); }
    void SetDownState(ULong32 toolID, bool down) { mItemWell->SetDownState(toolID, down); }
    void ToggleDownState(ULong32 toolID) { mItemWell->ToggleDownState(toolID); }
    void SetSpringLoaded(ULong32 toolID, bool springLoaded)
    {
        mItemWell->SetSpringLoaded(toolID, springLoaded);
    }
    void SetDownColor(ULong32 toolID, drawbot::ColorRGBA color)
    {
        mItemWell->SetDownColor(toolID, color);
    }
    void SetCycleIndex(ULong32 toolID, ULong32 index) { mItemWell->SetCycleIndex(toolID, index); }
    void SetColorChangeMap(ULong32 toolID, ColorChangeMap const& map, bool setDownColor)
    {
        mItemWell->SetColorChangeMap(toolID, map, setDownColor);
    }
    void ResetColors(ULong32 toolID) { mItemWell->ResetColors(toolID); }

    // The layout. Tools from rows that there are not show at the ends of the first one.
    void SetMaxRows(ULong32 rows) { mItemWell->SetMaxRows(rows); }
    void SetLeftJustify(bool leftJustify) { mItemWell->SetLeftJustify(leftJustify); }
    void SetDrawPictureButtonsPlain(bool plain) { mItemWell->SetDrawPictureButtonsPlain(plain); }
    void SetGridSize(float height, float width) { mItemWell->SetGridSize(height, width); }
    void SetReservedRightSpaceInFirstRow(float width, ULong32 toolID)
    {
        mItemWell->SetReservedRightSpaceInFirstRow(width, toolID);
    }
    void SetInactiveEdges(float top, float bottom, float left, float right); // of the bar
    void SetSideGap(float gap) { mSideGap = gap; } // beside the buttons, from the next size on
    void AllowChevronButton(bool allow) { mItemWell->AllowChevronButton(allow); }
    void AllowPlusButton(bool allow);
    void EnableToolbarCustomization(bool enable);
    void SetNoDropCursorID(int id) { mItemWell->SetNoDropCursorID(id); }
    void SetWantsDrops(bool wants) { mItemWell->SetWantsDrops(wants); }

    float GetHeight() const { return mItemWell->GetWellHeight(); } // that all rows need
    float GetMinNeededWidth() const; // of the longest row, without the space beside it
    ULong32 GetNumRows() const { return mItemWell->GetNumRows(); }
    float GetRowHeight(ULong32 row, bool withGap) const
    {
        return mItemWell->GetRowHeight(row, withGap);
    }
    float GetRowNeededWidth(ULong32 row) const { return mItemWell->GetRowNeededWidth(row); }
    bool GetRowHasVariableWidth(ULong32 row) const
    {
        return mItemWell->GetRowHasVariableWidth(row);
    }

    // Popups. While one is open, the rest of the window waits.
    void ShowButtonEditor(); // once more: closes it
    void ShowCustomizationDialog(ui::MessageT<ui::UI_Node>*) { ShowButtonEditor(); }
    void ShowToolSettingsDialog(boost::intrusive_ptr<ToolBarCustomPopupWindow> popup); // the same
    void ClosePopupWindow();
    void RepositionPopupWindow();

    // UI_ToolBarBase
    void PopupWindowClosing() override;

    // UI_Node
    bool UI_DoTimerNotify(Long32 id) override;

protected:
    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;
    void UI_NodeChanged(NodeChange change) override;

private:
    void ButtonClicked(UI_ButtonChangedMessage* message);
    void OnChevronMenu(UI_ControlChangedMessage* message);
    void SetToolBarItems_(ToolBarItemsInfo items);
    void UpdateInactiveEdges_();

    ui::UI_Node const* GetPopup_() const; // null while none is open
    bool ClosesByDoubleClick_(ui::MouseEvent const& event);
    template <class Popup> void PlacePopup_(Popup& popup) const;
    void KeepFocus_();
    template <class Popup> void OpenPopup_(Popup& popup);
    void SetEditingMode(bool editing);
    void DisableRestOfWindow_();
    void EnableRestOfWindow_();
    bool IsSettingsShown_() const;
    void SettingsShownOrHidden_();
    void ResetToolBar() { SetToolBarItems_(CopyWithStates_(mDefaultToolBarItemsInfo)); }
    ToolBarItemsInfo CopyWithStates_(ToolBarItemsInfo const& items) const;
    void KeepRecords_(ToolBarItemsInfo& items) const;

    UTF16String const mToolBarID;
    ToolBarItemsInfo mToolBarItemsInfo;
    ToolBarItemsInfo mDefaultToolBarItemsInfo;
    bool mAllToolsDisabled = false;
    boost::intrusive_ptr<ToolBarItemWell> mItemWell;
    boost::intrusive_ptr<UI_PicturePopup> mChevronPopup;
    std::map<Long32, ULong32> mChevronMenuMap;
    boost::intrusive_ptr<UI_PictureButton> mPlusButton;
    boost::intrusive_ptr<ToolBarPopupWindow> mButtonEditorPopup; // while it is open
    boost::intrusive_ptr<ToolBarCustomPopupWindow> mToolSettingsPopup;
    ui::UI_Node const* mPopupBeforeClick = nullptr; // it may be gone
    Long32 const mTimerID;
    ToolFunction mButtonClickNotifier;
    NotifyFunction mResizeNotifier;
    NotifyFunction mButtonEditorClosedNotifier;
    ToolBarItemsInfo mSavedToolBarItemsInfo; // as they were before people edited them
    std::list<boost::intrusive_ptr<ui::UI_Node>> mNodesDisabledForPopup;
    ui::WeakNode<ui::UI_Node> mFocusBeforePopup;
    bool mAllowPlusButton = true;
    float mSideGap = 12;
    InactiveEdges mInactiveEdges;
    Connections mHeard; // ends with the bar, whoever holds its parts
};

} // namespace zylui::controls
