#include "PopupMenu.h"

#include "PopupChoice.h"
#include "ui/GetNativeWindow.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/controls/ColorMenuItem.h"
#include "zylui/controls/IconMenuItem.h"
#include "zylui/controls/OS_Menu.h"
#include "zylui/popups/ColorFlyoutMenuItem.h"
#include "zylui/popups/IconFlyoutMenuChangedMessage.h"
#include "zylui/popups/IconFlyoutMenuItem.h"
#include "zylui/popups/TextFlyoutMenuItem.h"
#include "zylui/popups/UI_IconFlyoutMenu.h"
#include "zylui/ui/NativeMenus.h"
#include "zylui/ui/UI_ToolTipManager.h"

namespace zylui::controls {

using utility::OS_Menu;
using zylcore::utility::HoldIfCounted;

PopupMenu::PopupMenu(UI_Popup& popup, PopupChoice& choice)
    : mPopup(popup)
    , mChoice(choice)
{
}

PopupMenu::~PopupMenu() = default;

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
            mChoice.BeginChange();
        if (!mChoice.CanOpen())
            return;
        mChoice.KeepRows();
        auto const menu = Make(mPopup.GetTextItems());
        auto const mark =
            mOptions.marksWithRadio ? OS_Menu::kItemMarkRadio : OS_Menu::kItemMarkCheck;
        for (Long32 i = 0; i < static_cast<Long32>(mPopup.Size()); ++i) {
            menu->SetItemEnabled(i, !mPopup.IsItemDisabled(i));
            if (mChoice.IsMarked(i))
                menu->SetItemMark(i, mark);
        }
        HiliteMenuItem(ui::GetNativeWindow(mPopup), GetPlatformMenu(*menu),
            static_cast<UINT>(mChoice.GetIndex()), // from which keys go on
            MF_BYPOSITION | MF_HILITE);
        chosen =
            ui::UI_DoPopupMenu(*menu, mPopup, mPopup.UI_GetLocalRectF(false), /*beside=*/false);
    });
    mChoice.HandleMenuEnd(static_cast<long long>(chosen) - 1, modifiers, /*takesFocus=*/false);
}

// The custom-drawn menu

boost::intrusive_ptr<BasicFlyoutMenuItem> PopupMenu::MakeRow(Long32 index) const
{
    PopupItemDescriptor const& item = mPopup.GetItems()[static_cast<std::size_t>(index)];
    UTF16String const& text = item.text;
    bool const isMarked = mChoice.IsMarked(index);
    auto const& resources = *mOptions.resources;
    auto const& images = *mOptions.images;

    boost::intrusive_ptr<BasicFlyoutMenuItem> row;
    boost::intrusive_ptr<IconColumnMenuItem> iconRow;
    if (item.IsSeparator()) {
        row = new TextFlyoutMenuItem(resources, images);
    } else if (item.hasColor) {
        iconRow = new ColorFlyoutMenuItem(
            new ColorMenuItem(index, text, item.color, text), isMarked, resources, images);
    } else if (item.hasCustomIcon && mOptions.customIconFunction) {
        iconRow = new IconFlyoutMenuItem(
            new CustomIconMenuItem(index, text, mOptions.customIconFunction, text), isMarked,
            resources, images);
    } else if (!item.iconName.empty()) {
        boost::intrusive_ptr<IconMenuItem> const record(
            new IconMenuItem(index, text, item.iconName, text));
        record->SetImageDarkNormal(item.iconName + L"_D");
        record->SetImageDarkRoolover(item.iconName + L"_D");
        iconRow = new IconFlyoutMenuItem(record, isMarked, resources, images);
    } else {
        row = new TextFlyoutMenuItem(
            new BasicMenuItem(index, text, text), isMarked, resources, images);
        if (!item.fontStyle.empty())
            row->SetItemTextFont(item.fontStyle);
    }
    if (iconRow) {
        iconRow->SetIconColumnWidth(mOptions.iconColumnWidth);
        row = iconRow;
    }
    row->SetItemEnabled(item.IsSeparator() || !mPopup.IsItemDisabled(index));
    row->SetSelectionColumnWidth(mOptions.selectionColumnWidth);
    row->SetItemHeight(mOptions.itemHeight);
    row->SetCheckMarkIconNameNormal(mOptions.checkMarkIconName);
    row->SetCheckMarkIconNameDark(mOptions.checkMarkIconNameDark);
    return row;
}

void PopupMenu::OpenDrawnMenu()
try {
    Release();
    mPopup.SetDownState(true);
    mDrawnMenu = new UI_IconFlyoutMenu(
        mHeard.Add([this](IconFlyoutMenuChangedMessage* message) { HandleChange(message); }),
        mPopup.UI_GetDrawSupplier(), &mPopup, mOptions.hasScrollBars);
    auto const menu = mDrawnMenu; // a listener may close it
    menu->SetAdjustPositionOfSelectedItem(mOptions.liesOnPopup);
    menu->SetFlyoutMenuMinWidth(static_cast<Long32>(mPopup.UI_GetLocalRectF(false).Width()));
    menu->SetMaxFlyoutHeight(mOptions.maxHeight);
    menu->EnableVerticalSeparator(mOptions.hasVerticalSeparator);
    UI_IconFlyoutMenu::Rows rows;
    rows.reserve(mPopup.Size());
    for (Long32 i = 0; i < static_cast<Long32>(mPopup.Size()); ++i)
        rows.push_back(MakeRow(i));
    menu->AddButtons(rows);
    mChoice.KeepRows();

    auto const begin = [this] {
        if (!mPopup.IsEditingInPlace())
            mChoice.BeginChange();
    };
    begin();
    if (!mChoice.CanOpen()) // any more
        return mChoice.HandleMenuEnd(-1, Flags<unsigned char>(), /*takesFocus=*/true);
    ui::UI_NodeManager::Get()->GetToolTipManager()->DisposeTip();
    menu->DoFlyout(mPopup.UI_LocalToGlobalF(mPopup.UI_GetLocalRectF(false)));
    if (menu->UI_IsShown())
        begin(); // which took the focus, and so may have ended the typing
} catch (...) {
    Release();
    mChoice.HandleMenuEnd(-1, Flags<unsigned char>(), /*takesFocus=*/true);
    throw;
}

void PopupMenu::HandleChange(IconFlyoutMenuChangedMessage* message)
{
    constexpr float kSoon = 0;

    auto const keepAlive = HoldIfCounted(&mPopup);
    mPopup.UI_InstallTimer(kSoon, mReleaseTimerID);
    mChoice.HandleMenuEnd(message->GetItemIndex(), Flags<unsigned char>(), /*takesFocus=*/true);
}

bool PopupMenu::IsDrawnMenuOpen() const
{
    return mDrawnMenu && mDrawnMenu->UI_IsShown();
}

void PopupMenu::Release()
{
    mPopup.UI_RemoveTimer(mReleaseTimerID, true);
    mHeard.Clear();
    mDrawnMenu.reset();
}

} // namespace zylui::controls
