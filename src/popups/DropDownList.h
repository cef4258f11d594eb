#pragma once

#include "DropDown.h"
#include "zylui/lists/UI_ListBox.h"

namespace zylui::controls {

// A list that a popup drops down. What is selected there is the value at once. Escape brings back
// the one from before, and who only looked changes nothing.
class DropDownList : public DropDown {
public:
    // The popup hears of each selection, also where its owner has a function of his own for that.
    // It empties the functions when it dies, since hosts may keep the list.
    static boost::intrusive_ptr<UI_ListBox> Make(UI_ListBox::ItemSelectedCallback const& selected,
        UI_ListBox::ItemHandledMouseEventCallback const& handled);

    DropDownList(UI_Popup& popup, UI_ListBox& list, MakeWindow const& makeWindow);
    ~DropDownList();

    // No higher than its items, beside the popup
    RectT<Long32> FindPlace(int width, int height, bool isAbove = false) const;
    void Open(RectT<Long32> const& place, bool takesFocus);
    void Close(bool cancelled, bool takesFocus);

    long long GetSelected() const; // the first one, -1 for none
    bool Select(long long row); // follows the popup's value; answers whether that was another row
    void ShowInPopup(long long index); // of the popup's items, as its value

    // For a list of the popup's own items, as PopupChoice has them for menus
    void KeepRows();
    long long FindRow(long long row) const;
    void Follow(); // what the owner has set
    void TakeOut(unsigned long long row); // whose item has gone: people choose from the others
    static void Disable(UI_ListBoxItem& row);

    // Whether the press or release chose an item, not that it met a divider or a disabled one
    static bool IsChoice(ui::MouseEvent const& event);

private:
    UI_ListBox& mList;
    bool mHadSelection = false; // when it opened; else each choice is news
};

} // namespace zylui::controls
