#pragma once

#include "zylcore/threads/Threads.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/IconMenuItem.h"
#include "zylui/dialogs/UI_TearOffDialog.h"
#include "zylui/popups/IconFlyoutMenuChangedMessage.h"
#include "zylui/popups/IconFlyoutMenuItem.h"
#include "zylui/popups/UI_IconFlyoutMenuWithTearOff.h"
#include "zylui/themes/Theme.h"
#include "zylui/toolbars/UI_ToolBoxItemT.h"
#include "zylui/toolbars/UI_ToolBoxT.h"
#include "zylui/ui/OS_MonitorInfo.h"
#include "zylui/ui/UI_ToolTipManager.h"

#include <optional>

namespace zylui::controls {

// The picture of a tool. A host need not give one for each state and theme.
template <class Value>
UTF16String const& GetImageName(ToolBoxItemInfoT<Value> const& tool, bool isDark, bool isRollover)
{
    UTF16String const& light =
        isRollover && !tool.mImageRollover.empty() ? tool.mImageRollover : tool.mImageNormal;
    UTF16String const& dark = isRollover && !tool.mImageDarkRollover.empty()
        ? tool.mImageDarkRollover
        : tool.mImageDarkNormal;
    return isDark && !dark.empty() ? dark : light;
}

// Where people find the tools of an item that has several: its menu, and the palette torn off that.
template <class Value> class ToolPopups {
public:
    using Item = UI_ToolBoxItemT<Value>;

    explicit ToolPopups(Item& item)
        : mItem(&item)
    {
    }

    void OpenMenu();
    void ReleaseMenu();

    void UpdatePalette(); // after a change of the list
    void UpdateTool(std::size_t index);
    void ShowSelection() const;
    void ShowDisabledState() const;

private:
    void FillMenu();
    void ChooseInMenu(IconFlyoutMenuChangedMessage* message);
    void FinishMenu(); // lets go of it when its callbacks have returned

    void TearOff();
    void ShowPalette(PointT<float> const& position);
    void MakeButtons();
    void DiscardPalette();

    Item* mItem;
    Connections mMenuFunctions;
    std::optional<ui::UI_SuspendToolTips> mNoToolTips; // while the menu is open
    boost::intrusive_ptr<UI_IconFlyoutMenuWithTearOff> mMenu; // null while it is closed
    Connections mPaletteFunctions;
    std::vector<boost::intrusive_ptr<UI_ImageRadioButton>> mButtons; // of the palette
    boost::intrusive_ptr<UI_TearOffDialog> mPalette; // null until the tools are torn off
};

// Changes of the tools

template <class Value> void ToolPopups<Value>::UpdatePalette()
{
    if (!mPalette)
        return;
    if (mItem->mTools.empty()) {
        DiscardPalette();
        return;
    }
    MakeButtons();
    mPalette->SetTools(mButtons);
}

template <class Value> void ToolPopups<Value>::UpdateTool(std::size_t index)
{
    if (index < mButtons.size()) {
        mButtons[index]->UI_SetToolTip(mItem->mTools[index].mToolTip);
        mButtons[index]->UI_InvalidateAll();
    }
    if (!mItem->HasSubTools())
        ReleaseMenu(); // there is none for a single tool
    else if (mMenu)
        FillMenu();
}

template <class Value> void ToolPopups<Value>::ShowSelection() const
{
    if (mMenu)
        mMenu->ReSetMenuItems(static_cast<Long32>(mItem->mSelectedIndex));
    for (std::size_t i = 0; i < mButtons.size(); ++i)
        mButtons[i]->SetValue(
            i == mItem->mSelectedIndex && mItem->IsValueKnown() ? kRadioOn : kRadioOff);
}

template <class Value> void ToolPopups<Value>::ShowDisabledState() const
{
    for (auto const& button : mButtons)
        button->SetDisabled(mItem->IsDisabled());
}

// The menu

template <class Value> void ToolPopups<Value>::OpenMenu()
{
    if (!mItem->HasSubTools())
        return;
    ReleaseMenu();
    mMenu = new UI_IconFlyoutMenuWithTearOff(
        mMenuFunctions.Add(
            [this](IconFlyoutMenuChangedMessage* message) { ChooseInMenu(message); }),
        mMenuFunctions.Add([this] { TearOff(); }), mItem->UI_GetDrawSupplier(), mItem);
    FillMenu();
    mNoToolTips.emplace();
    mMenu->DoFlyout(mItem->UI_LocalToGlobalF(mItem->UI_GetLocalRectF(false)));
}

template <class Value> void ToolPopups<Value>::FillMenu()
{
    UI_IconFlyoutMenu::Rows rows;
    for (std::size_t i = 0; i < mItem->mTools.size(); ++i) {
        auto const& tool = mItem->mTools[i];
        boost::intrusive_ptr<IconMenuItem> const record(new IconMenuItem(
            static_cast<Long32>(i), tool.mDescription, tool.mImageNormal, tool.mToolTip));
        record->SetImageRollover(GetImageName(tool, /*isDark=*/false, /*isRollover=*/true));
        record->SetImageDarkNormal(GetImageName(tool, /*isDark=*/true, /*isRollover=*/false));
        record->SetImageDarkRoolover(GetImageName(tool, /*isDark=*/true, /*isRollover=*/true));
        record->SetShortcutString(tool.mShortcut);
        boost::intrusive_ptr<IconFlyoutMenuItem> const row(new IconFlyoutMenuItem(
            record, i == mItem->mSelectedIndex, Item::GetResources_(tool), Item::GetImages_(tool)));
        row->SetRectAsCheckStyle(true);
        rows.push_back(row);
    }
    mMenu->AddButtons(rows);
}

template <class Value> void ToolPopups<Value>::ChooseInMenu(IconFlyoutMenuChangedMessage* message)
{
    boost::intrusive_ptr<Item> const item(mItem);
    FinishMenu();
    item->ChooseTool_(message->GetItemIndex());
}

template <class Value> void ToolPopups<Value>::FinishMenu()
{
    mNoToolTips.reset();
    boost::shared_ptr<boost::function<void()>> const release =
        mMenuFunctions.Add([this] { ReleaseMenu(); }); // unless it is closed by then
    zylcore::threads::AsyncCallFromMainThread([release] { CallFunction(release); });
}

template <class Value> void ToolPopups<Value>::ReleaseMenu()
{
    mNoToolTips.reset();
    mMenuFunctions.Clear();
    mMenu = nullptr;
}

// The palette

template <class Value> void ToolPopups<Value>::TearOff()
{
    constexpr float kOverlap = 5;

    boost::intrusive_ptr<Item> const item(mItem);
    RectT<float> const place = item->UI_LocalToGlobalF(item->UI_GetLocalRectF(false));
    FinishMenu();
    if (auto const notifier = item->mTearOffNotifier; notifier && *notifier)
        CallFunction(notifier, item->mGroupId, place);
    else
        ShowPalette(place.GetBottomRight() - PointT<float>(kOverlap, kOverlap));
}

template <class Value> void ToolPopups<Value>::ShowPalette(PointT<float> const& position)
{
    if (mPalette && mPalette->IsClosed()) // with the window that it belonged to
        DiscardPalette();
    if (!mPalette) {
        MakeButtons();
        auto const* const box = mItem->GetBox_();
        ui::UI_Node* parent = box ? box->GetTopLevelParentWindow() : nullptr;
        if (!parent) // else the window would hide it
            parent = dynamic_cast<ui::OS_Window*>(mItem->UI_GetRootNode());
        mPalette =
            new UI_TearOffDialog(mPaletteFunctions.Add([this](TearOffDialogCloseMessage* message) {
                if (message->IsClosing_())
                    DiscardPalette();
            }),
                mPaletteFunctions.Add([this](UI_ControlChangedMessage* message) {
                    mItem->ChooseTool_(message->GetSubject()->UI_GetIndex());
                }),
                position, mItem->UI_GetDrawSupplier(), L"", mButtons, parent, /*center=*/false,
                /*resizable=*/false, /*frameless=*/false);
    }
    mPalette->SetThemeName(
        ui::Theme::GetThemeName(mItem->UI_GetCurrentTheme()), /*updateChildren=*/true);
    RectT<Long32> const place(
        PointToWholePixels(position), mPalette->UI_GetGlobalStructureRect().GetSize());
    utility::OS_MonitorInfo const monitors(/*useFullMonitorArea=*/false);
    mPalette->UI_Move(utility::MoveInto(place, monitors.GetMonitorRectFromRect(place)).GetOrigin());
    mPalette->UI_Show(true);
}

template <class Value> void ToolPopups<Value>::MakeButtons()
{
    mButtons.clear();
    for (std::size_t i = 0; i < mItem->mTools.size(); ++i) {
        boost::intrusive_ptr<UI_ImageRadioButton> const button(new UI_ImageRadioButton);
        button->SetImageSupplyFunction(
            mPaletteFunctions.Add([this, i](UI_PictureSupplyMessage* message) {
                mItem->DrawTool_(message, i, /*rollover=*/false);
            }));
        button->SetDrawsLikeAButton(true);
        button->UI_SetToolTip(mItem->mTools[i].mToolTip);
        button->SetWantsKeyboardFocus(true);
        button->SetChangeFocusOnClick(false); // people go on where they were
        mButtons.push_back(button);
    }
    ShowSelection();
    ShowDisabledState();
}

template <class Value> void ToolPopups<Value>::DiscardPalette()
{
    mPaletteFunctions.Clear();
    mButtons.clear();
    mPalette = nullptr;
}

} // namespace zylui::controls
