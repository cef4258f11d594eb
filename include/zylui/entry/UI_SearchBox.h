#pragma once

#include "zylui/entry/UI_ClearButtonTextEdit.h"
#include "zylui/popups/UI_PicturePopupListBox.h"

#include <list>
#include <set>

namespace zylui::controls {

// A field to search with: a magnifying glass, the text, and a button that empties it. Owners hear
// of it as of any UI_TextEdit: they search while people type, or when they press Enter. A term that
// is picked from the list counts as entered, and so does the empty one of the button. Who searches
// while people type therefore listens to both:
//
//     box->NotifyWhenChangedInteractively(Callback([this] { Search(mBox->GetValue()); }));
//     box->NotifyWhenChanged(Callback([this] { Search(mBox->GetValue()); }));
//
//     auto const recent = boost::make_shared<std::list<UTF16String>>();
//     boost::intrusive_ptr<UI_SearchBox> const box(
//         new UI_SearchBox(/*isDropDown=*/true, /*hasHistory=*/true));
//     box->SetSearchHistory(recent);
//
// The list under the field holds the recent terms with the typed text in them, and the saved ones.
// With Shift a click saves a recent term, with Alt it forgets a saved one. So does Shift+Delete
// with the term under the mouse.
class ZYLUI_API UI_SearchBox : public UI_ClearButtonTextEdit {
public:
    using SearchHistory = boost::shared_ptr<std::list<UTF16String>>; // the newest first
    using SavedSearches = boost::shared_ptr<std::set<UTF16String>>;

    UI_SearchBox(
        Flags<ULong32> editFlags, EditTextAlignment alignment, bool isDropDown, bool hasHistory);
    UI_SearchBox(bool isDropDown, bool hasHistory);

    boost::intrusive_ptr<UI_PicturePopupListBox> const& GetPopup() const { return mPopup; }

    // Shared with the owner, who stores them. Several fields may have the same ones.
    SearchHistory GetSearchHistory() const { return mHistory; }
    void SetSearchHistory(SearchHistory history) { mHistory = history; }
    SavedSearches GetSavedSearch() const { return mSaved; }
    void SetSavedSearch(SavedSearches saved) { mSaved = saved; }

    Long32 GetSearchHistoryMaxSize() const { return mHistoryMaxSize; }
    void SetSearchHistoryMaxSize(Long32 size);
    Long32 GetSavedSearchMaxSize() const { return mSavedMaxSize; }
    void SetSavedSearchMaxSize(Long32 size);
    Long32 GetSearchHistoryDisplayMaxSize() const { return mShownMaxSize; }
    void SetSearchHistoryDisplayMaxSize(Long32 size); // of the recent terms in the list

    // These count from the next list on.
    bool GetAllowDeleteSearches() const { return mAllowDelete; } // with Alt
    void SetAllowDeleteSearches(bool allow) { mAllowDelete = allow; }
    bool GetShowAddDeleteInfoAlways() const { return mShowInfoAlways; } // how to save and forget
    void SetShowAddDeleteInfoAlways(bool always) { mShowInfoAlways = always; }

    // Of the list, in node units. The width counts from the next layout on.
    int GetPopupWidth() const { return mPopupWidth; } // -1 for that of the field
    void SetPopupWidth(int width) { mPopupWidth = width; }
    int GetPopupHeight() const { return mPopup->GetPopupHeight(); }
    void SetPopupHeight(int height) { mPopup->SetPopupHeight(height); }

    void SetMagnifyingGlassToolTip(char const* key); // to be localised

    // UI_Node
    void UI_SetLocalRectF(RectT<float> const& frame) override; // always a new layout
    bool UI_DoPreMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event) override;
    bool UI_DoKeyboardEvent(ui::UI_Node* target, ui::KeyboardEvent const& event) override;
    void UI_ThemeUpdated(Flags<ULong32> flags) override;

    // UI_ClearButtonTextEdit
    void ButtonChanged(UI_ButtonChangedMessage* message) override;
    void GetClearButtonImage(UI_PictureSupplyMessage* message) override;

    virtual void SetGhostText(UTF16String const&) { UI_InvalidateAll(); } // kept for hosts

protected:
    void SetSearchToolTip() { } // kept for hosts

    // UI_Node
    void UI_SizeChanged(RectT<float> const& bounds) override;
    void UI_FocusChanged(ui::FocusChangeReason reason) override;

    void GetMagnifyingGlassImage(UI_PictureSupplyMessage* message);
    void ManageHistoryList(); // drops what is over the limits
    bool ItemInMRU(unsigned long long row) const; // among the recent terms of the list

    // What the list tells
    void CB_SearchPopupClicked(Flags<unsigned char> modifiers);
    void CB_SearchPopupMouseEvent(ui::MouseEvent const& event);

private:
    enum class PickBy_ { kNone, kMouse, kKey };

    void UpdateArrow_();
    void GetSearchImage(UTF8String const& name, UI_PictureSupplyMessage* message) const;
    void EditTextChangedInteractively(UI_InteractiveControlChangedMessage* message);

    bool DoTab_(ui::KeyboardEvent const& event);
    bool DoArrow_(ui::KeyboardEvent const& event);
    void ShowListFor_(ui::KeyboardEvent const& event, bool wasUsed);

    UTF16String GetTypedText_() const;
    void PopulateMRUPopup();
    bool HasNothingToList_() const;
    UTF16String GetRowText_(unsigned long long row) const; // empty for a divider
    bool IsTerm_(unsigned long long row) const; // rather than a hint
    void PickTerm_(UTF16String const& term, bool isRecent, bool hides);
    bool SaveOrForget_(UTF16String const& term, bool saves);
    void ForgetHighlightedTerm_();

    boost::intrusive_ptr<UI_PicturePopupListBox> const mPopup{new UI_PicturePopupListBox};
    bool const mIsDropDown;
    int mPopupWidth = -1;
    SearchHistory mHistory;
    SavedSearches mSaved;
    bool const mHasHistory;
    bool mRepopulatePending = false;
    Long32 mHistoryMaxSize = 300;
    Long32 mSavedMaxSize = 10;
    Long32 mShownMaxSize = 6;
    PickBy_ mPickBy = PickBy_::kNone; // else a selection is no pick
    bool mAllowDelete = false;
    bool mShowInfoAlways = false;

    Connections mHeard;
};

} // namespace zylui::controls
