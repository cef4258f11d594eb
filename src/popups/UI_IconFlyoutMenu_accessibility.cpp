#include "zylcore/localization/Localizer.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/popups/UI_IconFlyoutMenu.h"

// People hear a drawn menu like one of the system.
namespace zylui::controls {

using accessibility::AccessibleObject;

bool UI_IconFlyoutMenu::Acc_GetChildCount(ULong32& count) const
{
    return mContentView->Acc_GetChildCount(count);
}

bool UI_IconFlyoutMenu::Acc_GetChildFromIndex(ULong32 index, AccessibleObject** child)
{
    return mContentView->Acc_GetChildFromIndex(index, child);
}

bool UI_IconFlyoutMenu::Acc_GetRole(accessibility::Role& role) const
{
    role = accessibility::kRoleMenu;
    return true;
}

// Items

bool BasicFlyoutMenuItem::Acc_GetChildCount(ULong32& count) const
{
    count = 0;
    return true;
}

bool BasicFlyoutMenuItem::Acc_GetChildFromIndex(ULong32 index, AccessibleObject** child)
{
    return AccessibleObject::Acc_GetChildFromIndex(index, child);
}

bool BasicFlyoutMenuItem::Acc_GetName(UTF16String& name) const
{
    name = mTextLabel ? mTextLabel->GetValue() : UTF16String();
    return true;
}

bool BasicFlyoutMenuItem::Acc_GetKeyboardShortcut(UTF16String& shortcut) const
{
    shortcut = mShortcutLabel ? mShortcutLabel->GetValue() : UTF16String();
    return true;
}

bool BasicFlyoutMenuItem::Acc_GetRole(accessibility::Role& role) const
{
    role = IsItemASeparator() ? accessibility::kRoleSeparator : accessibility::kRoleMenuItem;
    return true;
}

bool BasicFlyoutMenuItem::Acc_GetState(Flags<ULong32>& state) const
{
    bool const answered = UI_SubView::Acc_GetState(state);
    bool focused = false;
    Acc_IsFocused(focused);
    state.Set(accessibility::kAccStateFocused, focused)
        .Set(accessibility::kAccStateFocusable, IsItemHighlightable())
        .Set(accessibility::kAccStateChecked, mSelected);
    return answered;
}

bool BasicFlyoutMenuItem::Acc_IsFocused(bool& focused) const
{
    focused = mHighlighted && UI_AreAllParentsVisible();
    return true;
}

bool BasicFlyoutMenuItem::Acc_GetDefaultActionDescription(UTF16String& description) const
{
    if (!IsItemHighlightable())
        return false;
    description = zylcore::config::Localizer::Get().Localize(
        "$$$/zylui/accessibility/defaultActionForButton/Press=Press");
    return true;
}

bool BasicFlyoutMenuItem::Acc_DoDefaultAction()
{
    if (!IsItemHighlightable())
        return false;
    GetIconFlyoutMenu()->SelectItem(mIndex);
    return true;
}

} // namespace zylui::controls
