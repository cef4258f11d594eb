#pragma once

#include "zylui/controls/Draft.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/ui/WeakNode.h"

#include <boost/noncopyable.hpp>

#include <functional>
#include <optional>
#include <vector>

namespace zylui::controls {

class UI_ListBox;
class UI_ListBoxItem;

// What is chosen in a UI_Popup: an item, or a text that people typed in place of one. This is all
// that the parts in which they choose (PopupMenu, PopupEdit and DropDown) know of their popup
// beside its public functions.
//
// To show a choice makes it the popup's value and tells no owner. To choose one is what people do:
// it also takes the place of what they have typed. The owner hears of it when it is told, within a
// change that begins and ends, or as a result alone when people searched by letter.
//
// A choice is known by what it says, wherever it lies by now. The items are those of the popup, or
// the rows that its owner has put into the list. Then the value is where the chosen row lies.
class PopupChoice : private boost::noncopyable {
public:
    using Row = ui::WeakNode<UI_ListBoxItem>; // of the owner's

    struct Value {
        long long index = -1;
        UTF16String text; // in place of an item
        bool isKnown = false;
        UTF16String shown; // by which it is found again in a list that has changed
        UTF16String textInField; // where numbers have fewer digits
        Row row;

        bool operator==(Value const& other) const;
    };

    explicit PopupChoice(UI_Popup& popup)
        : mPopup(popup)
    {
    }
    static PopupChoice& Of(UI_Popup& popup);

    // The items. A row of a menu is the item that people see there, whatever the owner does with
    // the list meanwhile.
    void KeepRows() { mRows = mPopup.GetTextItems(); } // of the menu that opens
    long long FindRow(long long row) const; // its item, -1 when that is gone
    long long FindRowOfValue() const; // -1 also while people have chosen another one in the list
    bool IsMarked(long long index) const; // in a menu
    bool HaveIcons() const { return mPopup.mHasIcons; }
    void SetList(UI_ListBox const* list) { mList = list; } // which the popup opens; null for none

    // The present choice
    long long GetIndex() const; // -1 for none
    UTF16String const& GetText() const { return mText; } // in place of an item
    UTF16String GetShownText() const; // empty while it is unknown
    Value Get() const
    {
        return {GetIndex(), mText, mPopup.IsValueKnown(), GetShownText(), {}, mRow};
    }

    // The one that the owner knows, which Escape brings back
    Value const& GetKnown() const { return mDraft.GetKnown(); }
    Value FindKnown() const { return FindNow(GetKnown()); } // wherever that lies by now
    void KeepAsKnown(); // the present one
    void KeepUnlessChosen(); // by people in the open list, and the owner has not taken that out
    bool HasChosenInList() const { return mInList.has_value(); } // since it opened
    bool IsNew() const { return !(Get() == GetKnown()); }

    // Show
    void ShowItem(long long index);
    void ShowText(UTF16String const& text); // the item that says this, else the text itself
    void Show(Value const& choice); // whose item may lie elsewhere by now
    bool IsShowing() const { return mShowing > 0; } // which is no news to it

    // Choose
    void Choose(long long index);
    void ChooseInOpenList(long long index); // which tells the owner when it closes
    bool ChooseAndTell(long long index); // false: nothing new, and the owner hears nothing

    // Tell, as the popup's interactive change
    bool IsChanging() const { return mPopup.IsChanging_(); }
    void BeginChange() { mPopup.BeginInteractiveChange(); }
    void ContinueChange(Flags<unsigned char> modifiers)
    {
        mPopup.ContinueInteractiveChange(modifiers);
    }
    void FinishChange() { mPopup.FinishInteractiveChange(); }
    void CancelChange() { mPopup.CancelInteractiveChange(); }
    void TellResult() { mPopup.FinishedUserChange(); }
    void KeepBeforeResult(); // until the owner accepts that
    void HandleRefused() { mDraft.Refuse(); }

    // For what opens beside the popup. It also opens where people could open nothing, such as for a
    // hidden popup, when the owner or a subclass asks for that. When it is at its end, the popup
    // comes up and tells of it.
    void BeginToOpen() { mOpensAnyway = !mPopup.CanOpen_(); }
    bool CanOpen() const { return mOpensAnyway ? mPopup.IsInWindow_() : mPopup.CanOpen_(); }
    void HandleMenuEnd(
        long long row, Flags<unsigned char> modifiers, bool takesFocus); // -1: dismissed
    void HandleDropDownEnd(bool cancelled, bool takesFocus);

    // For the popup, when its owner sets a choice or other items. What people have typed gives way
    // to a choice that is new to him (Draft.h), or when the new items no longer allow it.
    void SetText(UTF16String const& text) { mText = text; } // over the present item
    void HandleSetByOwner(Value const& before); // the present choice, in place of that one
    void HandleNewItems(); // in which it may say something else
    bool KeepTyping(); // among them; false when nothing was typed

private:
    bool HasOnlyRows() const { return mList && mPopup.Empty(); } // of its owner
    Row GetRow(long long index) const; // null for an item of the popup
    long long FindPlace(Row const& row) const; // -1 when it is not in the list
    void ShowUnknown();
    UTF16String GetItemText(long long index) const;
    Value FindNow(Value choice) const; // at its old place when nothing says that any more
    bool IsCurrent(long long index) const;
    bool IsKnown(Value const& choice) const; // to the owner, wherever it lies in the list by now
    void ShowInField(SetBy by);
    static bool IsNone(Value const& choice);
    void WaitForValue(Value const& typed, SetBy by);
    void HandleSetBehindList(SetBy by);
    void GoOnInList();
    bool ChooseRow(long long row, Flags<unsigned char> modifiers); // false: nothing new
    void ComeUp(bool takesFocus, std::function<void()> const& tell);
    void FocusPopup();

    UI_Popup& mPopup;
    UI_ListBox const* mList = nullptr;
    long long mIndex = -1; // when it was shown
    Row mRow;
    UTF16String mText;
    int mShowing = 0;
    bool mOpensAnyway = false;
    Draft<Value> mDraft; // in the field, or in a list that is open
    std::optional<Value> mTyped; // while the owner has set none, until the program goes on
    std::optional<Value> mInList; // what people have chosen since it opened
    std::vector<UTF16String> mRows; // as their texts
};

} // namespace zylui::controls
