#pragma once

#include "zylcore/objects/SharedFunctions.h"
#include "zylcore/values/RectCorner.h"
#include "zylui/popups/BasicFlyoutMenuItem.h"
#include "zylui/ui/OS_PopupWindow.h"
#include "zylui/ui/UI_NodeManager.h"

#include <memory>
#include <utility>
#include <vector>

namespace zylui::ui {
class OS_ViewContainer;
}

namespace zylui::controls {

class Dismissal;
class IconFlyoutMenuItemContainer;
class UI_InteractiveControlChangedMessage;
class UI_PopupScrollerButton;
class UI_ScrollView;

// A menu of rows with icons, colours, check marks and shortcuts, in a window of its own. It opens
// beside the control that asked for it and closes with each choice, which the callback hears as an
// IconFlyoutMenuChangedMessage. It may open again and again. With popups/TextFlyoutMenuItem.h and
// controls/BasicMenuItem.h:
//
//     auto const& manager = *ui::UI_NodeManager::GetConst();
//     UI_IconFlyoutMenu::Rows rows{new TextFlyoutMenuItem(new BasicMenuItem(kCut, L"Cut", L""),
//         /*selected=*/false, *manager.GetResourceManager(),
//         *manager.GetDrawbotImageResourceCache())};
//     mMenu = new UI_IconFlyoutMenu(callback, supplier, button, /*useScrollBars=*/false);
//     mMenu->AddButtons(rows);
//     mMenu->DoFlyout(button->UI_LocalToGlobalF(button->UI_GetLocalRectF(false)));
//
// DoFlyout() returns while the menu is open. It closes without a word when its last owner lets go
// of it, so hold it in a member until the callback was called.
//
// While it is open it takes every key but Tab, wherever the focus is.
class ZYLUI_API UI_IconFlyoutMenu : public ui::OS_PopupWindow {
public:
    using Rows = std::vector<boost::intrusive_ptr<BasicFlyoutMenuItem>>;

    // The menu belongs to the window of the owner. Without scroll bars a long menu scrolls while
    // the mouse rests on its first or last line.
    UI_IconFlyoutMenu(ui::MessageCallback callback, drawbot::SupplierInterface const* drawSupplier,
        boost::intrusive_ptr<ui::UI_Node> owner, bool useScrollBars);
    ~UI_IconFlyoutMenu() override;

    // In place of the last rows. They stay where their owner puts them afterwards, such as side by
    // side, and what else he has put into the list stays there, too.
    void AddButtons(Rows& rows);
    void DoFlyout(RectT<float> const& anchor); // in pixels of the screen
    void ReSetMenuItems(Long32 index); // moves the check mark there

    // These options count from the next AddButtons() on.
    Long32 GetFlyoutMenuMinWidth() const { return mMinWidth; }
    void SetFlyoutMenuMinWidth(Long32 width) { mMinWidth = width; }
    void EnableVerticalSeparator(bool enable) { mHasVerticalSeparator = enable; }

    short GeMaxFlyoutHeight() const { return mMaxHeight; }
    void SetMaxFlyoutHeight(short height) { mMaxHeight = height; } // 0 for no limit
    float GetScrollSize() const { return mScrollSize; }
    void SetScrollSize(float size) { mScrollSize = size; } // of one step

    // Whether the press that closes the menu stops there or also reaches what it hits.
    void ShouldIgnoreFirstOutsideClick(bool ignore);

    // Opens with the selected row over the anchor. The release of the press that opened the menu
    // then chooses nothing.
    bool GetAdjustPositionOfSelectedItem() const { return mAdjustsPosition; }
    void SetAdjustPositionOfSelectedItem(bool adjust) { mAdjustsPosition = adjust; }

    boost::intrusive_ptr<ui::OS_ViewContainer> GetViewContainer() const;

    // UI_Node. The first one sees the mouse wherever it is, also before the menu opens, and closes
    // it when people press elsewhere.
    bool UI_DoPreMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoPreKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;
    bool UI_DoKeyboardEvent(ui::UI_Node*, ui::KeyboardEvent const&) override { return false; }
    bool UI_WantsKeyboardFocus() const override { return true; }

    // AccessibleObject. Its items are those in the scroll view, without the scroll bars.
    bool Acc_GetChildCount(ULong32& count) const override;
    bool Acc_GetChildFromIndex(ULong32 index, AccessibleObject** child) override;
    bool Acc_GetRole(accessibility::Role& role) const override;

    virtual void Draw(drawbot::Drawbot*) const { } // over the menu
    virtual void SetContentSize(PointT<float> const& size); // of the window, in node units

protected:
    using RectCorner = zylcore::geom::RectCorner;
    using Placement_ = std::pair<RectCorner, RectCorner>; // of the anchor, and of the menu on it

    // What holds the rows
    virtual ui::UI_Container const* GetIconFlyoutMenuItemContainer() const;
    virtual ui::UI_Container* GetIconFlyoutMenuItemContainer() { return mContentView.get(); }

    // For subclasses with something beside the rows. The sizes are node units.
    PointT<float> GetListSize_() const; // with the room around it
    void Widen_(float width); // by what lies there
    void SetPlacements_(std::vector<Placement_> placements) { mPlacements = std::move(placements); }
    void AdjustPosition(
        RectCorner const& anchorCorner, RectCorner const& menuCorner, RectT<Long32>& anchor) const;

    void SelectItem(Long32 index); // closes the menu; -1 for no choice
    ChildList::iterator ClearHighlight(bool repaint);
    Long32 FindHighlightedItemIndex() const;
    Long32 FindPreviousSelectedItem() const;
    void MoveHighlight(ULong32 const& keyCode);

    void ScrollIntoView(RectT<float> const& rect, bool updateNow, bool alignTop);
    void UpdateButtonsVisibility();
    void UpButtonPressed(UI_InteractiveControlChangedMessage* message);
    void DownButtonPressed(UI_InteractiveControlChangedMessage* message);

    // UI_Node. The first one closes the menu when people go to another window of the program, the
    // second one lays it out, each time that it opens.
    void UI_ActivationChanged(WindowActivation activation) override;
    void UI_SizeChanged(RectT<float> const& bounds) override;

private:
    friend class BasicFlyoutMenuItem;

    using MessageCallbacks_ = zylcore::utility::SharedFunctions<ui::MessageCallback>;
    using KeyboardFilter_ = ui::UI_NodeManager::AddAndRemoveKeyboardEventFilterNode;

    BasicFlyoutMenuItem* FindRow_(Long32 index) const; // null for none
    void RemoveRows_();
    void FitRows_(float width); // those that are as wide as the list was
    BasicFlyoutMenuItem* FindSelectedRow_() const; // the first one, or null
    PointT<Long32> GetFullSize_() const; // of the window, in pixels, before it was fitted
    PointT<float> GetWindowSize_() const; // likewise, in node units
    void SetWindowSize_(PointT<float> const& size);
    void SetSize_(PointT<Long32> const& size); // of the window, in pixels
    void Highlight_(BasicFlyoutMenuItem* row);
    void HighlightRowAt_(PointT<float> mouse);
    void ScrollFirstSelectedItemIntoView(bool alignTop, bool updateNow);
    void ScrollOnce_(UI_InteractiveControlChangedMessage const& message, float distance);

    struct Place_ {
        RectT<Long32> rect;
        RectT<Long32> monitor;
        bool isAtRight; // its right edge is what the anchor determines
    };
    struct Position_ {
        RectT<Long32> window;
        bool isCut; // by the edge of the screen
        Long32 hiddenAbove; // pixels of the list, so that the selected row lies over the anchor
    };
    Place_ FindPlace_(RectT<Long32> const& anchor, PointT<Long32> const& size) const;
    Position_ FindPosition_(RectT<Long32> const& anchor) const;
    void PlaceWindow_(); // beside the last anchor
    void ScrollToSelectedItem_(Position_ const& position);

    std::vector<Placement_> mPlacements;
    MessageCallbacks_ mCallbacks;
    KeyboardFilter_ mKeyboardFilter;
    bool mHasVerticalSeparator = false;
    Long32 mMinWidth = 0;
    std::unique_ptr<Dismissal> const mDismissal;
    boost::intrusive_ptr<UI_ScrollView> mScrollView;
    boost::intrusive_ptr<IconFlyoutMenuItemContainer> mItemContainer;
    boost::intrusive_ptr<ui::UI_SubView> mContentView;
    float mRowWidth = 0;
    float mFittedRowWidth = 0;
    PointT<Long32> mFullSize; // as the window was fitted to the screen last
    PointT<Long32> mFittedSize; // since then, unless a host has set another one
    RectT<Long32> mAnchor;
    bool mScrolling = false; // cut to the screen
    bool mAdjustsPosition = false;
    bool mPressSeen = false; // on a row, since the menu opened
    boost::intrusive_ptr<BasicFlyoutMenuItem> mHighlighted;
    Connections mHeard;
    boost::intrusive_ptr<UI_PopupScrollerButton> mUpScroller; // both are null with scroll bars
    boost::intrusive_ptr<UI_PopupScrollerButton> mDownScroller;
    float mScrollSize = 15;
    bool mUseScrollBars;
    short mMaxHeight = 0;
};

} // namespace zylui::controls
