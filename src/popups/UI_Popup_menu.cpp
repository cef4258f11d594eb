#include "DropDownList.h"
#include "ui/GetNativeWindow.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/controls/ColorMenuItem.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/IconMenuItem.h"
#include "zylui/controls/OS_Menu.h"
#include "zylui/platform/platform.h"
#include "zylui/popups/ColorFlyoutMenuItem.h"
#include "zylui/popups/IconFlyoutMenuChangedMessage.h"
#include "zylui/popups/IconFlyoutMenuItem.h"
#include "zylui/popups/TextFlyoutMenuItem.h"
#include "zylui/popups/UI_IconFlyoutMenu.h"
#include "zylui/popups/UI_Popup.h"
#include "zylui/ui/NativeMenus.h"
#include "zylui/ui/UI_ToolTipManager.h"

namespace zylui::controls {

using utility::OS_Menu;
using zylcore::utility::HoldIfCounted;

void UI_Popup::SetIconMenuParameter(PopupIconMenuParameter parameter, void const* value)
{
    auto const read = [&](auto& member) {
        SetLook(*static_cast<std::decay_t<decltype(member)> const*>(value), member);
    };
    switch (parameter) {
    case kPopupIconMenuParameter_SelectionColumnWidth:
        return read(mIconMenu.selectionColumnWidth);
    case kPopupIconMenuParameter_IconColumnWidth:
        return read(mIconMenu.iconColumnWidth);
    case kPopupIconMenuParameter_ItemHeight:
        return read(mIconMenu.itemHeight);
    case kPopupIconMenuParameter_StoredValue:
        return;
    case kPopupIconMenuParameter_CheckMarkIconName:
        return read(mIconMenu.checkMarkIconName);
    case kPopupIconMenuParameter_CheckMarkIconNameDark:
        return read(mIconMenu.checkMarkIconNameDark);
    case kPopupIconMenuParameter_VerticalSeparator:
        return read(mIconMenu.verticalSeparator);
    }
}

void UI_Popup::DoPopupMenu(Flags<unsigned char> modifiers)
{
    auto const keepAlive = HoldIfCounted(this);
    CallFunction(mPreShowMenu, *this);
    if (mFlyoutMenu && mFlyoutMenu->UI_IsShown())
        return;
    if (mItems.empty() || !CanOpen() || IsClickThatClosed()) {
        CallFunction(mPostShowMenu, *this);
        return;
    }
    if (UsesCustomDrawnMenu()) {
        DoCustomDrawnFlyoutMenu();
        return;
    }
    DoNativeMenu(modifiers);
    CallFunction(mPostShowMenu, *this);
}

// The menu of the system

boost::intrusive_ptr<OS_Menu> UI_Popup::MakeMenu(std::vector<UTF16String> const& texts)
{
    boost::intrusive_ptr<OS_Menu> const menu = utility::CreateOSMenu();
    ULong32 id = 0;
    for (UTF16String const& text : texts) {
        ++id;
        if (text.empty())
            menu->AppendSeparator(id);
        else
            menu->AppendItem(text, id, nullptr);
    }
    return menu;
}

void UI_Popup::DoNativeMenu(Flags<unsigned char> modifiers)
{
    ULong32 chosen = 0;
    SetDownState(true);
    zylcore::config::ErrorManager::Get().Run([&] {
        if (!IsEditingInPlace())
            BeginInteractiveChange();
        if (!CanOpen())
            return;
        KeepShownItems();
        auto const menu = MakeMenu(mShownTexts);
        for (Long32 i = 0; FindItem(i); ++i) {
            menu->SetItemEnabled(i, !IsItemDisabled(i));
            if (IsItemChecked(i) || IsCurrent(i))
                menu->SetItemMark(
                    i, mItemCheckStyleIsRadio ? OS_Menu::kItemMarkRadio : OS_Menu::kItemMarkCheck);
        }
        chosen = ui::UI_DoPopupMenu(*menu, *this, UI_GetLocalRectF(false), /*beside=*/false);
    });
    EndMenu(/*takesFocus=*/false,
        [&] { TakeChoiceFromMenu(static_cast<long long>(chosen) - 1, modifiers); });
}

// The custom-drawn menu. It stays open when these functions return.

boost::intrusive_ptr<BasicFlyoutMenuItem> UI_Popup::MakeRow(Long32 index) const
{
    PopupItemDescriptor const& item = *FindItem(index);
    UTF16String const& text = item.text;
    bool const isChecked = IsItemChecked(index) || IsCurrent(index);
    auto const& resources = *mResourceManager;
    auto const& images = *mImageCache;

    boost::intrusive_ptr<BasicFlyoutMenuItem> row;
    boost::intrusive_ptr<IconColumnMenuItem> iconRow;
    if (item.IsSeparator()) {
        row = new TextFlyoutMenuItem(resources, images);
    } else if (item.hasColor) {
        iconRow = new ColorFlyoutMenuItem(
            new ColorMenuItem(index, text, item.color, text), isChecked, resources, images);
    } else if (item.hasCustomIcon && mCustomIconFunction) {
        iconRow =
            new IconFlyoutMenuItem(new CustomIconMenuItem(index, text, mCustomIconFunction, text),
                isChecked, resources, images);
    } else if (!item.iconName.empty()) {
        boost::intrusive_ptr<IconMenuItem> const record(
            new IconMenuItem(index, text, item.iconName, text));
        record->SetImageDarkNormal(item.iconName + L"_D");
        record->SetImageDarkRoolover(item.iconName + L"_D");
        iconRow = new IconFlyoutMenuItem(record, isChecked, resources, images);
    } else {
        row = new TextFlyoutMenuItem(
            new BasicMenuItem(index, text, text), isChecked, resources, images);
        if (!item.fontStyle.empty())
            row->SetItemTextFont(item.fontStyle);
    }
    if (iconRow) {
        iconRow->SetIconColumnWidth(mIconMenu.iconColumnWidth);
        row = iconRow;
    }
    row->SetItemEnabled(item.IsSeparator() || !IsItemDisabled(index));
    row->SetSelectionColumnWidth(mIconMenu.selectionColumnWidth);
    row->SetItemHeight(mIconMenu.itemHeight);
    row->SetCheckMarkIconNameNormal(mIconMenu.checkMarkIconName);
    row->SetCheckMarkIconNameDark(mIconMenu.checkMarkIconNameDark);
    return row;
}

void UI_Popup::DoCustomDrawnFlyoutMenu()
try {
    ReleaseFlyoutMenu();
    SetDownState(true);
    mFlyoutMenu = new UI_IconFlyoutMenu(
        mFlyoutFunctions.Add(
            [this](IconFlyoutMenuChangedMessage* message) { FlyoutMenuChanged(message); }),
        UI_GetDrawSupplier(), this, mUseScrollBars);
    auto const menu = mFlyoutMenu; // a listener may close it
    menu->SetAdjustPositionOfSelectedItem(mSelectedItemOnPopup);
    menu->SetFlyoutMenuMinWidth(static_cast<Long32>(UI_GetLocalRectF(false).Width()));
    menu->SetMaxFlyoutHeight(mMaxFlyoutMenuHeight);
    menu->EnableVerticalSeparator(mIconMenu.verticalSeparator);
    UI_IconFlyoutMenu::Rows rows;
    rows.reserve(mItems.size());
    for (Long32 i = 0; FindItem(i); ++i)
        rows.push_back(MakeRow(i));
    menu->AddButtons(rows);
    KeepShownItems();

    ui::UI_NodeManager::Get()->GetToolTipManager()->DisposeTip();
    menu->DoFlyout(UI_LocalToGlobalF(UI_GetLocalRectF(false))); // which takes the focus
    if (menu->UI_IsShown() && !IsEditingInPlace()) // who lost it may have closed the menu
        BeginInteractiveChange();
} catch (...) {
    ReleaseFlyoutMenu();
    EndFlyoutMenu(-1);
    throw;
}

void UI_Popup::FlyoutMenuChanged(IconFlyoutMenuChangedMessage* message)
{
    constexpr float kSoon = 0;

    auto const keepAlive = HoldIfCounted(this);
    if (IsInWindow())
        UI_InstallTimer(kSoon, mMenuReleaseTimerID); // the menu is still at work
    EndFlyoutMenu(message->GetItemIndex());
}

void UI_Popup::EndFlyoutMenu(long long chosen)
{
    EndMenu(/*takesFocus=*/true, [=] { TakeChoiceFromMenu(chosen, Flags<unsigned char>()); });
}

void UI_Popup::ReleaseFlyoutMenu()
{
    UI_RemoveTimer(mMenuReleaseTimerID, true);
    mFlyoutFunctions.Clear();
    mFlyoutMenu.reset();
}

// Windows of subclasses

void UI_Popup::SetDropDown(boost::intrusive_ptr<DropDownWindow> dropDown)
{
    mDropDown = dropDown;
}

bool UI_Popup::IsDropDownOpen() const
{
    return mDropDown && mDropDown->IsOpen();
}

void UI_Popup::OpenDropDown(DropDownPlace const& place, ui::UI_Node& focus)
{
    auto const window = mDropDown;
    SetDownState(true);
    {
        auto const opening = window->StayOpen();
        window->Open(FindDropDownPlace(*this, place));
        window->UI_Activate();
        focus.UI_GainKeyboardFocus(ui::kFocusRestored);
    }
    if (IsDropDownOpen()) // who lost the focus may have closed it
        BeginInteractiveChange();
}

void UI_Popup::CloseDropDown(bool cancelled, bool takesFocus)
{
    auto const keepAlive = HoldIfCounted(this);
    if (!mDropDown || !mDropDown->Close())
        return;
    ShowValueInList(); // the owner may have set it meanwhile
    bool const hasChange = IsChangePending(); // else it closed while it opened
    EndMenu(takesFocus && hasChange, [=] {
        if (!hasChange)
            return;
        if (cancelled)
            return CancelInteractiveChange();
        zylcore::config::ErrorManager::Get().Run([this] { FinishedUserChange(); });
        FinishInteractiveChange();
    });
}

void UI_Popup::TakeChoiceFromList(long long index)
{
    auto const keepAlive = HoldIfCounted(this);
    ShowItem(index);
    if (!IsDropDownOpen())
        KeepChoice();
}

void UI_Popup::CloseDropDownList(UI_ListBox& list, bool cancelled, bool takesFocus)
{
    if (!IsDropDownOpen())
        return;
    auto const keepAlive = HoldIfCounted(this);
    Choice const before = mDraft.GetKnown();
    if (cancelled && !(GetChoice() == before)) {
        // Which is told as any other selection
        SelectInDropDownList(list, before.isKnown ? before.index : -1);
        GoBackTo(before);
    }
    CloseDropDown(cancelled || (GetChoice() == before && !mAlwaysNotify), takesFocus);
}

// The end of all

// The list may have changed under the menu, which also closes without a choice. While people edit,
// the choice is a part of that change.
void UI_Popup::TakeChoiceFromMenu(long long row, Flags<unsigned char> modifiers)
{
    auto const choose = [&] {
        long long const chosen = FindShownItem(row);
        bool const isNew = CanOpen() && !IsItemDisabled(chosen) && ChooseItem(chosen);
        if (isNew)
            ContinueInteractiveChange(modifiers);
        return isNew;
    };
    if (IsChangePending() && IsEditingInPlace()) {
        if (choose() && IsEditingInPlace())
            SelectText();
    } else if (row >= 0 || IsChangePending()) { // else the editing has ended under the menu
        ScBeginAndEndInteractiveChange change(this);
        if (choose())
            change.Finish();
    }
}

// Whatever the owner does when it hears of it, the popup comes up and its change is over. It has
// the focus, unless people went to another window or the owner gave that to someone else.
template <class Tell> void UI_Popup::EndMenu(bool takesFocus, Tell const& tell)
{
    SetDownState(false);
    takesFocus = takesFocus && CanOpen() && GetActiveWindow() == ui::GetRootWindow(*this)
        && UI_WantsKeyboardFocus();
    if (takesFocus && !IsEditable())
        TakeFocusFromMenu();
    UI_Node const* const focus = UI_GetKeyboardFocusLeafNode();
    zylcore::config::ErrorManager::Get().Run(tell);
    StayClosed(); // from now on, as the owner may have taken its time or opened the next menu
    // An edit begins with the focus, so the change of the menu comes to its end before.
    if (takesFocus && IsEditable() && CanOpen() && focus == UI_GetKeyboardFocusLeafNode())
        TakeFocusFromMenu();
}

void UI_Popup::TakeFocusFromMenu()
{
    if (IsEditable() && mWantsFocusOnFlyoutDismiss)
        BeginInPlaceEdit(ui::kFocusRestored);
    else
        UI_GainKeyboardFocus(mWantsFocusOnFlyoutDismiss ? ui::kFocusRestored : ui::kFocusFromChild);
}

} // namespace zylui::controls
