#include "platform/platform.h"
#include "zylui/controls/OS_Menu.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/ui/NativeMenus.h"

namespace zylui::controls {

using utility::OS_Menu;
using zylcore::utility::HoldIfCounted;

void UI_Popup::SetIconMenuParameter(PopupIconMenuParameter parameter, void const* value)
{
    switch (parameter) {
    case kPopupIconMenuParameter_SelectionColumnWidth:
        mIconMenu.selectionColumnWidth = *static_cast<Long32 const*>(value);
        break;
    case kPopupIconMenuParameter_IconColumnWidth:
        mIconMenu.iconColumnWidth = *static_cast<Long32 const*>(value);
        break;
    case kPopupIconMenuParameter_ItemHeight:
        mIconMenu.itemHeight = *static_cast<Long32 const*>(value);
        break;
    case kPopupIconMenuParameter_StoredValue:
        mIconMenu.storedValue = *static_cast<Long32 const*>(value);
        break;
    case kPopupIconMenuParameter_CheckMarkIconName:
        mIconMenu.checkMarkIconName = *static_cast<UTF16String const*>(value);
        break;
    case kPopupIconMenuParameter_CheckMarkIconNameDark:
        mIconMenu.checkMarkIconNameDark = *static_cast<UTF16String const*>(value);
        break;
    case kPopupIconMenuParameter_VerticalSeparator:
        mIconMenu.verticalSeparator = *static_cast<bool const*>(value);
        break;
    }
}

void UI_Popup::CallMenuFunction(MenuFunction const& function)
{
    if (MenuFunction const held = function) // it may be replaced meanwhile
        held(*this);
}

void UI_Popup::DoPopupMenu(Flags<unsigned char> modifiers)
{
    auto const keepAlive = HoldIfCounted(this);
    CallMenuFunction(mPreShowMenu);
    if (mItems.empty()) {
        CallMenuFunction(mPostShowMenu);
        return;
    }
    if (!CanOpen() || !mToggler.DoPopup())
        return;
    DoNativeMenu(modifiers);
    CallMenuFunction(mPostShowMenu);
}

boost::intrusive_ptr<OS_Menu> UI_Popup::MakeNativeMenu() const
{
    boost::intrusive_ptr<OS_Menu> const menu = utility::CreateOSMenu();
    auto const mark = mItemCheckStyleIsRadio ? OS_Menu::kItemMarkRadio : OS_Menu::kItemMarkCheck;
    for (Long32 i = 0; FindItem(i); ++i) {
        auto const id = static_cast<ULong32>(i + 1); // 0 is no choice
        UTF16String const text = GetItemString(i);
        if (text.empty())
            menu->AppendSeparator(id);
        else
            menu->AppendItem(text, id, nullptr);
        menu->SetItemEnabled(i, !IsItemDisabled(i));
        if (IsItemShownChecked(i))
            menu->SetItemMark(i, mark);
    }
    return menu;
}

void UI_Popup::DoNativeMenu(Flags<unsigned char> modifiers)
{
    struct ScMenuOpen {
        explicit ScMenuOpen(UI_Popup& owner)
            : popup(owner)
        {
            popup.mNativeMenuIsOpen = true;
            popup.SetDownState(true);
        }
        ~ScMenuOpen()
        {
            popup.mNativeMenuIsOpen = false;
            popup.mToggler.EndPopup();
            popup.SetDownState(false);
        }
        UI_Popup& popup;
    };

    std::optional<ScBeginAndEndInteractiveChange> change;
    ScMenuOpen const open(*this);
    if (!IsEditingInPlace())
        change.emplace(this);
    if (!CanOpen())
        return;
    ULong32 const chosen =
        ui::UI_DoPopupMenu(*MakeNativeMenu(), *this, UI_GetLocalRectF(false), /*beside=*/false);
    // The list may have changed under the menu, which answers 0 or a number without meaning when
    // nothing was chosen.
    long long const index = static_cast<long long>(chosen) - 1;
    if (!CanOpen() || IsItemDisabled(index) || !ChooseItem(index))
        return;
    ContinueInteractiveChange(modifiers);
    if (change)
        change->Finish();
    else if (IsEditingInPlace()) {
        ShowChoiceInEdit();
        SelectText();
    }
}

// Whoever removes, hides or disables the popup under its menu leaves nothing to choose for.
void UI_Popup::CloseMenuUnlessInUse()
{
    if (mNativeMenuIsOpen && !CanOpen())
        EndMenu();
}

} // namespace zylui::controls
