#pragma once

#include "zylui/lists/UI_ListBox.h"
#include "zylui/popups/DropDownWindow.h"
#include "zylui/popups/UI_PicturePopup.h"

namespace zylui::controls {

class DropDownList;

// A picture that opens a list. The focus stays where it is, so that the list can follow what people
// type elsewhere: the owner shows it with ShowPopup(), and then it may hide by itself.
//
// What is selected is the value at once. Its owner hears of the choice when the list closes.
class ZYLUI_API UI_PicturePopupListBox : public UI_PicturePopup {
public:
    UI_PicturePopupListBox();
    ~UI_PicturePopupListBox() override;

    boost::intrusive_ptr<UI_ListBox> GetPopupList() const { return mList; }

    // Does nothing while the list is empty. An open list is fitted to its rows again. With an
    // update the owner fills it first, in the callback before menus.
    void ShowPopup(bool autoHide, bool forceUpdate);
    void HidePopup() { PopupWindowClosing(false); }
    bool IsPopupUp() const;

    // The list hides after so many seconds in which nobody used it.
    void SetPopupDuration(float seconds) { mPopupDuration = seconds; }
    bool IsTimerInstalled() const { return mTimerInstalled; }

    // Of the open list, in node units. It is no higher than its rows and, if it is to be, as wide.
    int GetPopupWidth() const { return mPopupWidth; } // -1 for 200
    void SetPopupWidth(int width) { mPopupWidth = width; }
    int GetPopupHeight() const { return mPopupHeight; } // -1 for 300
    void SetPopupHeight(int height) { mPopupHeight = height; }
    void SetUseRecommendedPopupSize(bool use) { mUseRecommendedSize = use; }
    void SetShowPopupAbove(bool above) { mShowAbove = above; }

    void ForceUpdateMenuItems() { mForceUpdate = true; } // until the next ShowPopup()
    // Which has closed the list, and does not open it again
    void ClickOutsidePopupWindow() { StayClosed_(); }

    // UI_Node. While the list is open, keys for the popup go to it.
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;
    bool UI_DoTimerNotify(Long32 id) override;

protected:
    // UI_Popup
    void DoPopupMenu(Flags<unsigned char> modifiers) override;
    void ShowValueInList_() override;

    virtual void PopupWindowClosing(bool cancelled);

    RectT<Long32> CalculatePopupRect() const; // on the screen
    void UpdatePopupSize();
    void RefreshTimer();
    void PopupSelChanged(Flags<unsigned char> modifiers);
    void ItemHandledMouseEventFunction(ui::MouseEvent const& event);

private:
    friend class UI_ListBoxPicturePopupWindow;

    bool DoWheel_(Long32 delta);

    Connections mHeard;
    boost::intrusive_ptr<UI_ListBox> const mList;
    int mPopupWidth = -1;
    int mPopupHeight = -1;
    Long32 const mTimerID = ui::UI_NodeManager::Get()->GetUniqueTimerID();
    float mPopupDuration = 3;
    bool mTimerInstalled = false;
    bool mForceUpdate = false;
    bool mShowAbove = false;
    bool mUseRecommendedSize = false;
    unsigned long long mFittedRows = 0; // when it was shown last

    enum class Request_ { kNone, kShow, kShowAndHide };
    Request_ mRequest = Request_::kNone; // by the owner, in ShowPopup()

    std::unique_ptr<DropDownList> const mDropDown;
};

// In which the list opens
class ZYLUI_API UI_ListBoxPicturePopupWindow : public DropDownWindow {
public:
    UI_ListBoxPicturePopupWindow(
        drawbot::SupplierInterface const* drawSupplier, UI_PicturePopupListBox* popup);
};

} // namespace zylui::controls
