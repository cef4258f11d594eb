#include "zylui/popups/PopupMenu.h"

#include "zylcore/errors/ErrorManager.h"
#include "zylui/controls/ColorMenuItem.h"
#include "zylui/controls/IconMenuItem.h"
#include "zylui/controls/OS_Menu.h"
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

PopupMenu::PopupMenu(UI_Popup& popup)
    : mPopup(popup)
{
}

PopupMenu::~PopupMenu() = default;

void PopupMenu::Open(Flags<unsigned char> modifiers)
{
    auto const keepAlive = HoldIfCounted(&mPopup);
    UI_Popup::CallFunction(beforeOpening, mPopup);
    if (mDrawnMenu && mDrawnMenu->UI_IsShown())
        return;
    bool const opens = !mPopup.Empty() && mPopup.CanOpen();
    if (opens && mPopup.IsClickThatClosed())
        return;
    if (opens && mPopup.UsesCustomDrawnMenu())
        return OpenDrawnMenu();
    if (opens)
        OpenSystemMenu(modifiers);
    UI_Popup::CallFunction(afterClosing, mPopup);
}

// The menu of the system

boost::intrusive_ptr<OS_Menu> PopupMenu::Make(std::vector<UTF16String> const& texts)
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

void PopupMenu::OpenSystemMenu(Flags<unsigned char> modifiers)
{
    ULong32 chosen = 0;
    mPopup.SetDownState(true);
    zylcore::config::ErrorManager::Get().Run([&] {
        if (!mPopup.IsEditingInPlace())
            mPopup.BeginInteractiveChange();
        if (!mPopup.CanOpen())
            return;
        mPopup.KeepShownItems();
        auto const menu = Make(mPopup.GetTextItems());
        for (Long32 i = 0; mPopup.FindItem(i); ++i) {
            menu->SetItemEnabled(i, !mPopup.IsItemDisabled(i));
            if (mPopup.IsMarked(i))
                menu->SetItemMark(
                    i, marksWithRadio ? OS_Menu::kItemMarkRadio : OS_Menu::kItemMarkCheck);
        }
        chosen =
            ui::UI_DoPopupMenu(*menu, mPopup, mPopup.UI_GetLocalRectF(false), /*beside=*/false);
    });
    End(static_cast<long long>(chosen) - 1, modifiers, /*takesFocus=*/false);
}

// The custom-drawn menu

boost::intrusive_ptr<BasicFlyoutMenuItem> PopupMenu::MakeRow(Long32 index) const
{
    PopupItemDescriptor const& item = *mPopup.FindItem(index);
    UTF16String const& text = item.text;
    bool const isMarked = mPopup.IsMarked(index);

    boost::intrusive_ptr<BasicFlyoutMenuItem> row;
    boost::intrusive_ptr<IconColumnMenuItem> iconRow;
    if (item.IsSeparator()) {
        row = new TextFlyoutMenuItem(*resources, *images);
    } else if (item.hasColor) {
        iconRow = new ColorFlyoutMenuItem(
            new ColorMenuItem(index, text, item.color, text), isMarked, *resources, *images);
    } else if (item.hasCustomIcon && customIconFunction) {
        iconRow =
            new IconFlyoutMenuItem(new CustomIconMenuItem(index, text, customIconFunction, text),
                isMarked, *resources, *images);
    } else if (!item.iconName.empty()) {
        boost::intrusive_ptr<IconMenuItem> const record(
            new IconMenuItem(index, text, item.iconName, text));
        record->SetImageDarkNormal(item.iconName + L"_D");
        record->SetImageDarkRoolover(item.iconName + L"_D");
        iconRow = new IconFlyoutMenuItem(record, isMarked, *resources, *images);
    } else {
        row = new TextFlyoutMenuItem(
            new BasicMenuItem(index, text, text), isMarked, *resources, *images);
        if (!item.fontStyle.empty())
            row->SetItemTextFont(item.fontStyle);
    }
    if (iconRow) {
        iconRow->SetIconColumnWidth(iconColumnWidth);
        row = iconRow;
    }
    row->SetItemEnabled(item.IsSeparator() || !mPopup.IsItemDisabled(index));
    row->SetSelectionColumnWidth(selectionColumnWidth);
    row->SetItemHeight(itemHeight);
    row->SetCheckMarkIconNameNormal(checkMarkIconName);
    row->SetCheckMarkIconNameDark(checkMarkIconNameDark);
    return row;
}

void PopupMenu::OpenDrawnMenu()
try {
    Release();
    mPopup.SetDownState(true);
    mDrawnMenu = new UI_IconFlyoutMenu(
        mHeard.Add([this](IconFlyoutMenuChangedMessage* message) { DrawnMenuChanged(message); }),
        mPopup.UI_GetDrawSupplier(), &mPopup, hasScrollBars);
    auto const menu = mDrawnMenu; // a listener may close it
    menu->SetAdjustPositionOfSelectedItem(liesOnPopup);
    menu->SetFlyoutMenuMinWidth(static_cast<Long32>(mPopup.UI_GetLocalRectF(false).Width()));
    menu->SetMaxFlyoutHeight(maxHeight);
    menu->EnableVerticalSeparator(hasVerticalSeparator);
    UI_IconFlyoutMenu::Rows rows;
    rows.reserve(mPopup.Size());
    for (Long32 i = 0; mPopup.FindItem(i); ++i)
        rows.push_back(MakeRow(i));
    menu->AddButtons(rows);
    mPopup.KeepShownItems();

    ui::UI_NodeManager::Get()->GetToolTipManager()->DisposeTip();
    menu->DoFlyout(
        mPopup.UI_LocalToGlobalF(mPopup.UI_GetLocalRectF(false))); // which takes the focus
    if (menu->UI_IsShown() && !mPopup.IsEditingInPlace()) // who lost it may have closed the menu
        mPopup.BeginInteractiveChange();
} catch (...) {
    Release();
    End(-1, Flags<unsigned char>(), /*takesFocus=*/true);
    throw;
}

void PopupMenu::DrawnMenuChanged(IconFlyoutMenuChangedMessage* message)
{
    constexpr float kSoon = 0;

    auto const keepAlive = HoldIfCounted(&mPopup);
    if (mPopup.IsInWindow())
        mPopup.UI_InstallTimer(kSoon, mReleaseTimerID);
    End(message->GetItemIndex(), Flags<unsigned char>(), /*takesFocus=*/true);
}

void PopupMenu::Release()
{
    mPopup.UI_RemoveTimer(mReleaseTimerID, true);
    mHeard.Clear();
    mDrawnMenu.reset();
}

// The end of both

void PopupMenu::End(long long row, Flags<unsigned char> modifiers, bool takesFocus)
{
    mPopup.ComeUp(takesFocus, [=] { TakeChoice(row, modifiers); });
}

// The list may have changed under the menu, which also closes without a choice. While people edit,
// the choice is a part of that change.
void PopupMenu::TakeChoice(long long row, Flags<unsigned char> modifiers)
{
    auto const choose = [&] {
        long long const chosen = mPopup.FindShownItem(row);
        bool const isNew =
            mPopup.CanOpen() && !mPopup.IsItemDisabled(chosen) && mPopup.ChooseItem(chosen);
        if (isNew && mPopup.IsChanging()) // which the owner may have ended
            mPopup.ContinueInteractiveChange(modifiers);
        return isNew;
    };
    if (mPopup.IsChanging() && mPopup.IsEditingInPlace()) {
        if (choose() && mPopup.IsEditingInPlace())
            mPopup.SelectText();
    } else if (row >= 0 || mPopup.IsChangePending()) { // else the editing has ended under the menu
        UI_Popup::ScBeginAndEndInteractiveChange change(&mPopup);
        if (choose())
            change.Finish();
    }
}

} // namespace zylui::controls
