#pragma once

#include "lists/CallHook.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/controls/IconMenuItem.h"
#include "zylui/dialogs/UI_TearOffDialog.h"
#include "zylui/popups/IconFlyoutMenuChangedMessage.h"
#include "zylui/popups/IconFlyoutMenuItem.h"
#include "zylui/popups/UI_IconFlyoutMenuWithTearOff.h"
#include "zylui/themes/Theme.h"
#include "zylui/toolbars/UI_ToolBoxItemT.h"
#include "zylui/toolbars/UI_ToolBoxT.h"
#include "zylui/ui/KeyState.h"
#include "zylui/ui/OS_MonitorInfo.h"
#include "zylui/ui/UI_ToolTipManager.h"

// Where people find the tools of an item that has several: its menu, and the palette torn off that.
namespace zylui::controls {

// The menu

template <class Value> void UI_ToolBoxItemT<Value>::DoFlyoutMenu()
{
    if (!HasSubTools())
        return;
    ReleaseFlyoutMenu();
    mFlyoutMenu = new UI_IconFlyoutMenuWithTearOff(
        mFlyoutFunctions.Add(
            [this](IconFlyoutMenuChangedMessage* message) { FlyoutMenuChanged(message); }),
        mFlyoutFunctions.Add([this] { TearOffButtonClicked(); }), UI_GetDrawSupplier(), this);
    FillFlyoutMenu();
    mSuspendedToolTips.Reset(new ui::UI_SuspendToolTips);
    mFlyoutMenu->DoFlyout(UI_LocalToGlobalF(UI_GetLocalRectF(false)));
}

template <class Value> void UI_ToolBoxItemT<Value>::FillFlyoutMenu()
{
    UI_IconFlyoutMenu::Rows rows;
    for (std::size_t i = 0; i < mTools.size(); ++i) {
        Info const& tool = mTools[i];
        boost::intrusive_ptr<IconMenuItem> const record(new IconMenuItem(
            static_cast<Long32>(i), tool.mDescription, tool.mImageNormal, tool.mToolTip));
        record->SetImageRollover(tool.mImageRollover);
        record->SetImageDarkNormal(tool.mImageDarkNormal);
        record->SetImageDarkRoolover(tool.mImageDarkRollover);
        record->SetShortcutString(tool.mShortcut);
        boost::intrusive_ptr<IconFlyoutMenuItem> const row(new IconFlyoutMenuItem(
            record, i == mSelectedIndex, GetResources(tool), GetImages(tool)));
        row->SetRectAsCheckStyle(true);
        rows.push_back(row);
    }
    mFlyoutMenu->AddButtons(rows);
}

template <class Value>
void UI_ToolBoxItemT<Value>::FlyoutMenuChanged(IconFlyoutMenuChangedMessage* message)
{
    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    FinishedFlyoutMenu();
    ChooseTool(message->GetItemIndex());
}

// In the menu, which answers -1 for none, or in the palette
template <class Value> void UI_ToolBoxItemT<Value>::ChooseTool(Long32 index)
{
    auto const chosen = static_cast<std::size_t>(index);
    if (index >= 0 && chosen < mTools.size())
        SetSelectedTool(chosen, utility::GetRecentEventModKeys(), /*notify=*/true);
}

template <class Value> void UI_ToolBoxItemT<Value>::FinishedFlyoutMenu()
{
    mSuspendedToolTips.Reset(nullptr);
    UI_InstallTimer(0, mReleaseTimerID);
}

template <class Value> void UI_ToolBoxItemT<Value>::ReleaseFlyoutMenu()
{
    UI_RemoveTimer(mReleaseTimerID);
    mSuspendedToolTips.Reset(nullptr);
    mFlyoutFunctions.Clear();
    mFlyoutMenu = nullptr;
}

template <class Value> bool UI_ToolBoxItemT<Value>::UI_DoTimerNotify(Long32 id)
{
    if (id != mReleaseTimerID)
        return UI_PictureButton::UI_DoTimerNotify(id);
    ReleaseFlyoutMenu();
    return true;
}

template <class Value> void UI_ToolBoxItemT<Value>::UI_DisabledStateChanged()
{
    UI_PictureButton::UI_DisabledStateChanged();
    for (auto const& button : mPaletteButtons)
        button->SetDisabled(IsDisabled());
}

// The palette

template <class Value> void UI_ToolBoxItemT<Value>::TearOffButtonClicked()
{
    constexpr float kOverlap = 5;

    auto const keepAlive = zylcore::utility::HoldIfCounted(this);
    RectT<float> const place = UI_LocalToGlobalF(UI_GetLocalRectF(false));
    FinishedFlyoutMenu();
    if (mTearOffNotifier && *mTearOffNotifier)
        CallHook(mTearOffNotifier, mGroupId, place);
    else
        ShowPalette(place.GetBottomRight() - PointT<float>(kOverlap, kOverlap));
}

template <class Value> void UI_ToolBoxItemT<Value>::ShowPalette(PointT<float> const& position)
{
    if (mPalette && mPalette->IsClosed()) // with the window that it belonged to
        DiscardPalette();
    if (!mPalette) {
        MakePaletteButtons();
        Box const* const box = GetBox();
        ui::UI_Node* parent = box ? box->GetTopLevelParentWindow() : nullptr;
        if (!parent) // else the window would hide it
            parent = dynamic_cast<ui::OS_Window*>(UI_GetRootNode());
        mPalette =
            new UI_TearOffDialog(mPaletteFunctions.Add([this](TearOffDialogCloseMessage* message) {
                if (message->IsClosing())
                    DiscardPalette();
            }),
                mPaletteFunctions.Add([this](UI_ControlChangedMessage* message) {
                    ChooseTool(message->GetSubject()->UI_GetIndex());
                }),
                position, UI_GetDrawSupplier(), L"", mPaletteButtons, parent, /*center=*/false,
                /*resizable=*/false, /*frameless=*/false);
    }
    mPalette->SetThemeName(ui::Theme::GetThemeName(UI_GetCurrentTheme()), /*updateChildren=*/true);
    RectT<Long32> const place(
        PointToWholePixels(position), mPalette->UI_GetGlobalStructureRect().GetSize());
    utility::OS_MonitorInfo const monitors(/*useFullMonitorArea=*/false);
    mPalette->UI_Move(utility::MoveInto(place, monitors.GetMonitorRectFromRect(place)).GetOrigin());
    mPalette->UI_Show(true);
}

template <class Value> void UI_ToolBoxItemT<Value>::MakePaletteButtons()
{
    mPaletteButtons.clear();
    for (std::size_t i = 0; i < mTools.size(); ++i) {
        boost::intrusive_ptr<UI_ImageRadioButton> const button(new UI_ImageRadioButton);
        button->SetImageSupplyFunction(
            mPaletteFunctions.Add([this, i](UI_PictureSupplyMessage* message) {
                DrawTool(message, i, /*rollover=*/false);
            }));
        button->SetDrawsLikeAButton(true);
        button->SetDisabled(IsDisabled());
        button->UI_SetToolTip(mTools[i].mToolTip);
        button->SetWantsKeyboardFocus(true);
        button->SetChangeFocusOnClick(false); // people go on where they were
        mPaletteButtons.push_back(button);
    }
    ShowSelectionInPalette();
}

template <class Value> void UI_ToolBoxItemT<Value>::UpdatePalette()
{
    if (!mPalette)
        return;
    if (mTools.empty()) {
        DiscardPalette();
        return;
    }
    MakePaletteButtons();
    mPalette->SetTools(mPaletteButtons);
}

template <class Value> void UI_ToolBoxItemT<Value>::ShowSelectionInPalette() const
{
    for (std::size_t i = 0; i < mPaletteButtons.size(); ++i)
        mPaletteButtons[i]->SetValue(i == mSelectedIndex && IsValueKnown() ? kRadioOn : kRadioOff);
}

template <class Value> void UI_ToolBoxItemT<Value>::DiscardPalette()
{
    mPaletteFunctions.Clear();
    mPaletteButtons.clear();
    mPalette = nullptr;
}

} // namespace zylui::controls
