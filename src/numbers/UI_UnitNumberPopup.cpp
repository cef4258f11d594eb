/*
 * Runs a button that opens a popup menu of mListItems and passes the choice on. DoPopupMenu calls
 * the host's functions in a fixed order: one before the list is looked at, one that gives the node
 * and rectangle to open at, and one that receives the chosen value. The button shows as pressed
 * while the menu is placed and open.
 */
#include "zylui/numbers/UI_UnitNumberPopup.h"

#include "popups/PopupMenu.h"
#include "zylcore/objects/ScAtEnd.h"
#include "zylui/controls/OS_Menu.h"
#include "zylui/ui/NativeMenus.h"

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

UI_UnitNumberPopup::UI_UnitNumberPopup(int popupWidth, int popupHeight)
    : mPopupWidth(popupWidth)
    , mPopupHeight(popupHeight)
{
    bool const hasSeparator = false;
    UI_SetNodeID("UI_UnitNumberPopup");
    SetIconMenuParameter(kPopupIconMenuParameter_VerticalSeparator, &hasSeparator);
    SetShouldUseCustomDrawnMenu(true);
    SetAllowMouseScroll(false); // the wheel is for what is around the button
}

// Any of the functions, and whoever acts while the menu is open, may remove the button.
void UI_UnitNumberPopup::DoPopupMenu(Flags<unsigned char>)
{
    auto const keepAlive = HoldIfCounted(this);
    if (IsClickThatClosed_())
        return;
    CallFunction(mPrePopupFunction);
    // Tested after the call above, which may change the list or remove the button.
    if (mListItems.empty() || !mMenuPlaceFunction || !IsInWindow_())
        return;

    unsigned long chosen = 0;
    {
        SetDownState(true);
        zylcore::utility::ScAtEnd const closed([&] {
            StayClosed_();
            SetDownState(false);
        });
        ui::UI_Node* anchor = nullptr;
        RectT<float> rect;
        CallFunction(mMenuPlaceFunction, anchor, rect);
        if (!anchor)
            return;
        auto const keepAnchor = HoldIfCounted(anchor);
        chosen = ui::UI_DoPopupMenu(*PopupMenu::Make(mListItems), *anchor, rect, /*beside=*/false);
    }
    // The inner scope has ended, so the button is up again before this function runs.
    if (IsInWindow_())
        CallFunction(mPopupFunction, chosen);
}

} // namespace zylui::controls
