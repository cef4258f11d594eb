#pragma once

#include "zylui/containers/UI_ScrollView.h"
#include "zylui/lists/ScrolledPlace.h"
#include "zylui/lists/UI_ListBoxItem.h"
#include "zylui/ui/UI_RowsView.h"
#include "zylui/utility/GapVector.h"

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <utility>
#include <vector>

namespace zylui::controls {

class UI_ScrollBar;
struct KnownPlace;

// Items to choose from, one below the other or side by side, which scroll where they do not fit.
// Init() comes first. Items are known by their place, and the places of selected ones follow when
// others come or go.
//
// The anchor is the item that was last selected by itself: keys go on from there, and Shift selects
// everything up to there. When it is removed, keys go on at its place.
//
// Owners hear of choices in the function of SetItemSelectedCallback(). NotifyWhenChanged() gets no
// message.
//
// Items are placed when people look, so they may come and go one by one. Each knows before where it
// will lie in the list, but for a scroll bar that is yet to come or go. Where that shows it, after
// it has scrolled, or where a subclass puts it, is known once GetScrollView() was asked. Out of
// sight items keep their width, and views in them do not hear that they moved
// (kNodeChangeGeometry).
class ZYLUI_API UI_ListBox : public UI_ControlView, public ui::UI_RowsView {
public:
    using ItemSelectedCallback =
        boost::shared_ptr<boost::function<void(Flags<unsigned char> modifiers)>>;
    using ItemHighlightedCallback = boost::shared_ptr<boost::function<void()>>;
    using ItemHandledMouseEventCallback =
        boost::shared_ptr<boost::function<void(ui::MouseEvent const&)>>;
    using ItemP = boost::intrusive_ptr<UI_ListBoxItem>;
    using ItemSet = std::vector<ItemP>;

    UI_ListBox(bool horizontal, bool showCheckbox, bool trackHighlight, bool wrap);
    ~UI_ListBox() override;

    static ItemP CreateDivider();
    ItemP CreateItem(UTF16String const& text) const; // for this list

    // Items. Without a text an item is a divider. Any place past the end is the end; the answer is
    // the place taken, and false before Init(). A new item scrolls into view, of a set the first
    // one, and so does any that is selected. So a list that is filled by AppendItemSet() opens at
    // its top, and one that is filled item by item at its end. But where the list is emptied and
    // filled again with what people saw there, they stay at it, also when the same items are
    // selected again. So they do when items are removed above, and when a single one comes in the
    // place of one that was just removed.
    std::pair<bool, unsigned long long> InsertItem(
        unsigned long long index, UTF16String const& text);
    std::pair<bool, unsigned long long> InsertItem(unsigned long long index, ItemP item);
    std::pair<bool, unsigned long long> AppendItem(UTF16String const& text);
    std::pair<bool, unsigned long long> AppendItem(ItemP item);
    void InsertItemSet(ULong32 index, ItemSet const& items);
    void AppendItemSet(ItemSet const& items);
    void RemoveItem(unsigned long long index);
    unsigned long long CountItems() const { return mItems.size(); }
    ItemP GetItem(unsigned long long index) const; // or null
    CheckboxValue GetCheckboxState(unsigned long long index) const
    {
        return mItems.at(index)->GetCheckboxState();
    }
    void SetCheckboxState(unsigned long long index, CheckboxValue value)
    {
        ItemP const item = mItems.at(index); // a subclass may tell an owner who takes it out
        item->SetCheckboxState(value);
    }

    // Selection. Every request that finds its item tells the owner, even when nothing changed; but
    // not when that is how the owner answers, who may also fill the list again and select the same.
    // Several items are selected one by one, without `replace`, in a list that supports multiple
    // selections; the owner is told each time. To select what is selected moves nobody: "Show the
    // current song" calls GetScrollView()->ScrollIntoView(item->UI_GetLocalRectF(true), true).
    std::set<unsigned long long> const& GetSelectedItems() const { return mSelectedItems; }
    void SelectItem(unsigned long long index, bool replace, bool select);
    void SelectItem(ItemP item, bool replace, bool select);
    void DeselectItem(unsigned long long index, bool replace);
    void DeselectAllItems(); // tells the owner once for each item
    void HighlightItem(unsigned long long index);

    // The first one that people can select, from there on in steps of 1 or -1. Else no item.
    std::size_t FindSelectable_(std::size_t first, int step) const;

    // What users may do
    bool GetSupportMultipleSelections() const { return mSupportMultipleSelections; }
    void SetSupportMultipleSelections(bool support) { mSupportMultipleSelections = support; }
    void SetSupportNoneSelected(bool support) { mSupportNoneSelected = support; }
    void SetSupportDeselectAllOnEmptyListClick(bool support)
    {
        mSupportDeselectAllOnEmptyListClick = support;
    }
    void SetSelectWithKeyboard(bool select) { mSelectWithKeyboard = select; } // by first letters
    bool GetSelectableOnMouseUp() const { return mSelectableOnMouseUp; } // as well as on the press
    void SetSelectableOnMouseUp(bool selectable) { mSelectableOnMouseUp = selectable; }

    // Looks
    bool IsVertical() const { return !mHorizontal; }
    bool GetShowCheckbox() const { return mShowCheckbox; } // of texts that are added later
    void SetShowCheckbox(bool show) { mShowCheckbox = show; }
    bool GetDisplaysDivider() const { return mDisplaysDivider && IsVertical(); } // between items
    void SetDisplaysDivider(bool show) { SetLook_(show, mDisplaysDivider); }
    void SetDisplayBorder(bool show) { SetLook_(show, mDisplayBorder); }
    void SetIndicateFocus(bool show) { SetLook_(show, mIndicateFocus); }
    void SetSelectionColor(ui::UI_Color id);
    void SetHighlightColor(ui::UI_Color id);
    bool ShouldSnapRowsOnThumbScroll() const { return mSnapRowsOnThumbScroll; }
    void SetSnapRowsOnThumbScroll(bool snap);

    void SetItemSelectedCallback(ItemSelectedCallback const& hook) { mItemSelectedCallback = hook; }
    void SetItemHighlightedCallback(ItemHighlightedCallback const& hook)
    {
        mItemHighlightedCallback = hook;
    }
    void SetItemHandledMouseEventCallback(ItemHandledMouseEventCallback const& hook)
    {
        mItemHandledMouseEventCallback = hook;
    }

    boost::intrusive_ptr<UI_ScrollView> GetScrollView() const;
    RectT<float> GetMaxSize() const; // that shows all items

    // UI_Node
    bool UI_HitTest(PointT<float> const& point) const override;
    void UI_Draw(drawbot::Drawbot* drawbot) const override;
    bool UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoPreKeyboardEvent(ui::UI_Node*, ui::KeyboardEvent const&) override { return false; }
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;
    bool UI_GainKeyboardFocus(ui::FocusChangeReason reason) override;
    PointT<float> UI_GetRecommendedSize(drawbot::Drawbot* drawbot) const override;

    // UI_ControlView
    bool UI_AllowsSingleKeyMnemonic() const override { return !mSelectWithKeyboard; }

    // UI_RowsView
    std::unique_ptr<Row_> KnowRow_(PointT<float> const& point) override;

    // AccessibleObject
    bool Acc_GetChildCount(ULong32& count) const override;
    bool Acc_GetChildFromIndex(ULong32 index, accessibility::AccessibleObject** child) override;
    bool Acc_GetRole(accessibility::Role& role) const override;
    bool Acc_GetState(Flags<ULong32>& state) const override;

    virtual void Init();
    virtual void ClearItems();
    virtual void SetRowHeight(float height); // of all items
    virtual void UpdateSize(RectT<float> const& bounds); // places the items

protected:
    virtual void DrawBackground(
        drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme) const;
    virtual void DrawFrame(drawbot::Drawbot* drawbot, boost::intrusive_ptr<ui::Theme> theme) const;

    // All ways to select end here. Of the modifiers, Shift selects a range and Control adds.
    virtual void ItemRequestsSelectionChange(
        ItemP item, Flags<unsigned char> modifiers, bool select);
    virtual void SelectionChanged(Flags<unsigned char> modifiers);
    virtual void HighlightChanged();
    virtual void LayoutItems() { UpdateSize(UI_GetLocalRectF(false)); } // whatever has changed
    virtual void InitializeItem(ItemP item); // a new one

    void InitializeItemNoInvalidate(ItemP const& item);
    void ItemRequestsHighlightChange(ItemP item, bool highlight);
    void ItemSizeChanged(ItemP const& item = nullptr); // null for any
    void HandledMouseEventChanged(ui::MouseEvent const& event);

    void SelectPointedItem_(); // at which people point just now, if there is one

    void GetScrollBar(boost::intrusive_ptr<UI_ScrollBar>& bar) const; // null before Init()
    void UpdateSliderRowHeight(float height);
    void UpdateSliderSnapRowsOnThumbScrollValue(bool snap);

    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;
    void UI_FocusChanged(ui::FocusChangeReason reason) override;
    void PrepareToDraw_() const override;

private:
    friend class UI_PanelContainer;
    friend class UI_ListBoxItem;

    class KnownItems_;
    struct KnownItem_;
    class PeoplesItem_;

    using Place_ = std::size_t; // kNoPlace or one past the end: no item

    static constexpr Place_ kNoPlace_ = Place_(-1);

    Place_ Find_(ItemP const& item) const;
    Place_ AddItems_(
        Place_ index, ItemSet items, std::function<void(ItemP const&)> const& initialize);
    void Renumber_(Place_ first, Place_ distance); // the selection, after items came or went
    bool HasAnchor_() const { return mSelectedItems.count(mAnchor) > 0; }
    void HighlightOnly_(ItemP const& item); // null for none
    ItemP FindAt_(PointT<float> point) const; // in view, on the screen; null without one
    ItemP FindUnderMouse_() const;
    void HighlightUnderMouse_(); // after people have scrolled
    void MouseLeftItem_();
    void DeselectOthers_(Place_ kept);
    void ItemWasSelected_(UI_ListBoxItem* item); // perhaps by its owner, without the list
    void SelectOne_(ItemP const& item);
    void SelectRange_(Place_ place); // from the anchor on
    ItemP Deselect_(Place_ place); // answers which one is selected instead

    // Items that come again
    std::size_t GetTextMark_(Place_ place) const; // 0 where there is no item, or it says nothing
    KnownItem_ Know_(Place_ place) const;
    KnownItem_ KnowWithNeighbours_(Place_ place) const; // it may get another name
    Place_ Find_(KnownItem_ const& known) const;
    Place_ FindText_(KnownPlace const& known) const;
    void KeepScrolledPlace_(); // before items come or go
    void PointAgain_(); // at what is under the mouse, when another one was there
    PointT<float> GetOrigin_(Place_ place) const { return GetFrame_(mItems[place]).GetOrigin(); }
    static RectT<float> GetFrame_(ItemP const& item) { return item->UI_GetLocalRectF(true); }
    bool IsSelectedSo_(ItemP const& item, bool replace) const; // already
    void TellOfSelection_(Flags<unsigned char> modifiers);
    void GoOn_(); // with the items that are there now, as people do
    void CatchUp_() const; // with the layout, and with what comes into view
    void LayOutLater_(Place_ first); // and those behind it
    void LayOut_();
    void LetPlaceItems_(std::function<void()> const& place); // the items, by a subclass, maybe
    bool IsPlacedBySubclass_() const { return mPlacing > 0 && mUpdatingSize == 0; } // just now
    void TakePlaces_(); // where a subclass puts the items
    void PlaceBySubclass_(UI_ListBoxItem& item, RectT<float> const& frame);
    void ForgetPlaces_(Place_ first);
    void MoveItem_(ItemP const& item, RectT<float> const& frame); // by the list, not by its owner
    bool HasNeedlessScrollBar_();
    PointT<float> PlaceItems_(); // answers how much they take up
    RectT<float> GetFrameToBe_(UI_ListBoxItem const& item) const;
    static RectT<float> GetPlacedFrame_(UI_ListBoxItem const& item)
    {
        return item.UI_SubView::UI_GetLocalRectF(true);
    }
    bool HasPlaced_(UI_ListBoxItem const& item) const;
    bool IsStacked_() const { return !mHorizontal && !mWrap && !mHasOtherPlaces; } // all as wide
    bool IsAsWideAsList_(UI_ListBoxItem const& item) const;
    void FitInWidth_(ItemP item);
    Place_ FindFirstInView_() const;

    // Places and sizes are worked out for items below each other. Side by side, x and y change
    // their parts.
    PointT<float> Turn_(PointT<float> const& p) const { return mHorizontal ? PointT(p.y, p.x) : p; }
    RectT<float> Turn_(RectT<float> const& r) const
    {
        return {Turn_(r.GetOrigin()), Turn_(r.GetSize())};
    }
    struct Way_ { // to where the next item lies
        void GoBehind(RectT<float> const& frame);

        Place_ item = 0;
        PointT<float> next;
        float lineEnd = 0; // where the next line begins
    };
    Way_ GetWayBehind_(Place_ count) const; // of the items that are placed
    RectT<float> GetNextFrame_(Way_ const& way, UI_ListBoxItem const& item) const;

    bool IsSelectable(Place_ place) const; // by users
    bool SelectByKey_(Place_ place);
    bool SelectByLetter_(ui::KeyboardEvent const& event);

    boost::intrusive_ptr<UI_ScrollView> mScrollView;
    ItemSelectedCallback mItemSelectedCallback;
    ItemHighlightedCallback mItemHighlightedCallback;
    ItemHandledMouseEventCallback mItemHandledMouseEventCallback;
    std::set<unsigned long long> mSelectedItems;
    ui::UI_Color mSelectionColor = ui::kColorListSelection;
    ui::UI_Color mHighlightColor = ui::kColorListHighlight;
    Place_ mAnchor = kNoPlace_;
    bool mSupportMultipleSelections = false;
    bool mSupportNoneSelected = false;
    bool mSupportDeselectAllOnEmptyListClick = false;
    bool mHorizontal;
    bool mShowCheckbox;
    bool mTrackHighlight;
    bool mWrap;
    float mRowHeight = 14;
    bool mIndicateFocus = true;
    bool mSelectWithKeyboard = true;
    bool mDisplaysDivider = true;
    bool mSelectableOnMouseUp = false;
    int mTelling = 0; // the owner of the selection
    int mUpdatingSize = 0; // items that change their size meanwhile start no other update
    bool mSnapRowsOnThumbScroll = false;
    bool mDisplayBorder = true;
    utility::GapVector<ItemP> mItems;
    bool mIsLayoutDue = false;
    int mPlacing = 0; // the items
    Place_ mPlacedItems = 0; // so many, from the first one on, lie where they belong
    bool mHasOtherPlaces = false; // for them, by a subclass
    bool mHasOtherSizes = false; // by it, since the layout began
    ItemP mMovingItem; // just now
    PointT<float> mRoom; // for which they were placed
    mutable std::vector<Way_> mWays; // to items that are yet to be placed, as far as anybody asked
    bool mHasOtherSelectedItems = false; // than mSelectedItems
    ItemP mItemToShow; // after it: that comes into view
    int mStaying = 0; // people, at what they press, or since the program selects the same again
    bool mIsChosenByKey = false; // what is about to be selected
    ItemP mHighlightedItem;
    bool mHasOtherHighlightedItems = false;
    enum {
        kUnderMouse_,
        kToFind_,
        kGiven_
    } mHighlight = kUnderMouse_; // to find after that layout, too

    std::unique_ptr<KnownItems_> mKnown; // while the owner takes some out and puts others in
    ScrolledPlace mScrolledPlace;

    Connections mHeard;

    // What all items call
    UI_ListBoxItem::RequestSelectionChange mRequestSelectionChange;
    UI_ListBoxItem::RequestHighlightChange mRequestHighlightChange;
    UI_ListBoxItem::SizeChangeNotify mSizeChangeNotify;
    UI_ListBoxItem::HandledMouseEventNotify mHandledMouseEventNotify;
};

} // namespace zylui::controls
