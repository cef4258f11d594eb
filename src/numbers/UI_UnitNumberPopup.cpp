#include "zylui/numbers/UI_UnitNumberPopup.h"

#include "zylcore/objects/ScAtEnd.h"
#include "zylui/controls/OS_Menu.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/ui/NativeMenus.h"

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

namespace {

// A function may replace itself while it runs.
template <class Function, class... Arguments>
void Call(Function const& function, Arguments&... arguments)
{
    if (Function const held = function)
        held(arguments...);
}

} // namespace

UI_UnitNumberPopup::UI_UnitNumberPopup(int popupWidth, int popupHeight)
    : mPopupWidth(popupWidth)
    , mPopupHeight(popupHeight)
{
    bool const hasSeparator = false;
    UI_SetNodeID("UI_UnitNumberPopup");
    SetIconMenuParameter(kPopupIconMenuParameter_VerticalSeparator, &hasSeparator);
    SetShouldUseCustomDrawnMenu(true);
}

bool UI_UnitNumberPopup::UI_DoMouseEvent(ui::UI_Node* target, ui::MouseEvent const& event)
{
    if (target != this || IsDisabled()
        || (event.IsAction(ui::PointerEvent::kActionWheel) && event.GetMouseWheelDelta() != 0))
        return false;
    return UI_Popup::UI_DoMouseEvent(target, event);
}

boost::intrusive_ptr<utility::OS_Menu> UI_UnitNumberPopup::MakeMenu() const
{
    boost::intrusive_ptr<utility::OS_Menu> const menu = utility::CreateOSMenu();
    ULong32 id = 0;
    for (UTF16String const& item : mListItems) {
        ++id;
        if (item.empty())
            menu->AppendSeparator(id);
        else
            menu->AppendItem(item, id, nullptr);
    }
    return menu;
}

// Any of the functions, and whoever acts while the menu is open, may remove the button.
void UI_UnitNumberPopup::DoPopupMenu(Flags<unsigned char>)
{
    auto const keepAlive = HoldIfCounted(this);
    if (IsClickThatClosed())
        return;
    Call(mPrePopupFunction);
    if (mListItems.empty() || !mMenuPlaceFunction || !IsInWindow())
        return;

    unsigned long chosen = 0;
    {
        SetDownState(true);
        zylcore::utility::ScAtEnd const closed([&] {
            StayClosed();
            SetDownState(false);
        });
        ui::UI_Node* anchor = nullptr;
        RectT<float> rect;
        Call(mMenuPlaceFunction, anchor, rect);
        if (!anchor)
            return;
        auto const keepAnchor = HoldIfCounted(anchor);
        chosen = ui::UI_DoPopupMenu(*MakeMenu(), *anchor, rect, /*beside=*/false);
    }
    if (IsInWindow())
        Call(mPopupFunction, chosen);
}

} // namespace zylui::controls
