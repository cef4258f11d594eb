#pragma once

#include "zylui/lists/UI_ListBox.h"
#include "zylui/popups/DropDownWindow.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/ui/WeakNode.h"

namespace zylui::controls {

class DropDownList;

// A popup that opens a list in place of the menu. What is selected there is its value at once, and
// its owner hears of a new choice when the list closes. Escape brings back the one from before.
//
// It shows its own items, unless its owner puts others into the list, such as rows with pictures.
// Then the closed popup shows the label of the selected row.
class ZYLUI_API UI_PopupListBox : public UI_Popup {
public:
    using FillFunction = boost::shared_ptr<
        boost::function<void(RectT<float> const& area, boost::intrusive_ptr<UI_ListBoxItem>)>>;

    UI_PopupListBox(int popupWidth, int popupHeight);
    ~UI_PopupListBox() override;

    boost::intrusive_ptr<UI_ListBox> GetPopupList() const { return mList; }

    // Of the open list, in node units. It is no higher than its items.
    int GetPopupWidth() const { return mPopupWidth; }
    void SetPopupWidth(int width) { mPopupWidth = width; }
    int GetPopupHeight() const { return mPopupHeight; }
    void SetPopupHeight(int height) { mPopupHeight = height; }

    bool PopupWindowIsUp() const;
    bool IsDebounce() const { return mIsOpening; } // and stays, whichever window is active

    // Shows the selected row on the closed popup, with the function or else its label.
    void RefreshCollapsedItem(bool skipFill);
    void SetFillCollapsedItemSpaceFunction(FillFunction const& function) { mFill = function; }
    void DefaultFillCollapsedItemSpaceBehaviour(
        RectT<float> const& area, boost::intrusive_ptr<UI_ListBoxItem> item);

    // UI_Node
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;

    virtual void FillCollapsedItemSpace(
        RectT<float> const& area, boost::intrusive_ptr<UI_ListBoxItem> item);
    virtual void SyncListBoxFromPopup(); // puts the popup's items into the list

protected:
    // UI_Popup
    void DoPopupMenu(Flags<unsigned char> modifiers) override;
    void ShowValueInList_() override;

    // UI_ControlView
    void KnownValueStateChanged() override;

    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;

    virtual void PopupWindowClosing(bool cancelled); // closes it, too

    void PopupSelChanged(Flags<unsigned char> modifiers);
    void ItemHandledMouseEventFunction(ui::MouseEvent const& event);

    // The label. Without one the answer is null if that is allowed, else an error.
    UI_StaticText* GetStaticTextControl(bool allowNull) const;

private:
    friend class UI_ListBoxPopupWindow;

    bool IsListOfOwner_() const
    {
        return mList->CountItems() > 0 && mList->GetItem(0) != mFirstRow;
    }
    long long GetChoice_(unsigned long long row) const; // -1 when the item is gone
    RectT<float> GetCollapsedItemSpace_() const;
    void PlaceLabel_();

    int mPopupWidth;
    int mPopupHeight;
    FillFunction mFill;
    Connections mHeard;
    boost::intrusive_ptr<UI_ListBox> const mList;
    boost::intrusive_ptr<UI_ListBoxItem> mFirstRow; // of the popup's items
    unsigned long long mFilledRows = 0; // so many, which we put there
    bool mIsOpening = false;
    std::unique_ptr<DropDownList> const mDropDown;
};

// In which the list opens
class ZYLUI_API UI_ListBoxPopupWindow : public DropDownWindow {
public:
    UI_ListBoxPopupWindow(drawbot::SupplierInterface const* drawSupplier, UI_PopupListBox* popup);

protected:
    // UI_Node
    void UI_ActivationChanged(WindowActivation activation) override;

private:
    ui::WeakNode<UI_PopupListBox> const mPopup;
};

} // namespace zylui::controls
