#include "ui/FocusKeeper.h"
#include "ui/GetNativeWindow.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylcore/threads/Threads.h"
#include "zylui/popups/UI_PicturePopup.h"
#include "zylui/themes/Theme.h"
#include "zylui/toolbars/ToolBarCustomPopupWindow.h"
#include "zylui/toolbars/ToolBarItemWell.h"
#include "zylui/toolbars/ToolBarPopupWindow.h"
#include "zylui/toolbars/UI_ToolBar.h"
#include "zylui/ui/OS_MonitorInfo.h"

#include <algorithm>

namespace zylui::controls {

using ui::OS_Window;
using ui::UI_Node;
using zylcore::utility::HoldIfCounted;

// A panel is open until its host has hidden it. The system hides it with a minimised window, too.
ui::UI_Node const* UI_ToolBar::GetPopup_() const
{
    if (mButtonEditorPopup)
        return mButtonEditorPopup.get();
    bool const isOpen = !mNodesDisabledForPopup.empty() || IsSettingsShown_();
    return isOpen ? mToolSettingsPopup.get() : nullptr;
}

bool UI_ToolBar::IsSettingsShown_() const
{
    return mToolSettingsPopup && mToolSettingsPopup->UI_IsShown();
}

// Their place is above the tools, or else below them.
template <class Popup> void UI_ToolBar::PlacePopup_(Popup& popup) const
{
    using zylcore::geom::PixelRounding;

    constexpr Long32 kShift = 12;
    constexpr Long32 kGapBelow = 10;

    RectT<float> content(RectT<Long32>({0, 0}, popup.GetPreferredSize()));
    ui::UI_NodeManager::GetConst()->GetScaleMatrix().Transform(content);
    PointT<Long32> const size = RectToWholePixels(content, PixelRounding::kOutward).GetSize()
        + popup.UI_GetWindowChromeSize();
    RectT<Long32> const tools = RectToWholePixels(
        UI_LocalToGlobalF(mItemWell->UI_GetLocalRectF(false)), PixelRounding::kNearest);
    RectT<Long32> place(
        {tools.Left() + tools.Width() / 2 - size.x / 2 + kShift, tools.Top() - kGapBelow - size.y},
        size);
    utility::OS_MonitorInfo const monitors(/*useFullMonitorArea=*/false);
    RectT<Long32> const monitor = monitors.GetMonitorRectFromRect(tools);
    if (monitor.Top() > place.Top())
        place.Offset(0, tools.Bottom() - place.Top());
    popup.UI_SetGlobalStructureRect(monitor.IsEmpty() ? place : utility::MoveInto(place, monitor));
}

void UI_ToolBar::KeepFocus_()
{
    UI_Node* const focus = UI_GetKeyboardFocusLeafNode();
    if (focus && focus->UI_GetRootNode() == UI_GetRootNode())
        mFocusBeforePopup = focus;
}

template <class Popup> void UI_ToolBar::OpenPopup_(Popup& popup)
{
    KeepFocus_();
    popup.SetThemeName(ui::Theme::GetThemeName(UI_GetCurrentTheme()), /*updateChildren=*/true);
    popup.SetOwner(dynamic_cast<OS_Window*>(UI_GetRootNode()));
    PlacePopup_(popup);
    popup.UI_Show(true);
    popup.UI_Activate();
}

void UI_ToolBar::RepositionPopupWindow()
{
    if (auto const editor = mButtonEditorPopup)
        PlacePopup_(*editor);
    if (auto const settings = mToolSettingsPopup)
        PlacePopup_(*settings);
}

// All but the bar, and what it lies in
void UI_ToolBar::DisableRestOfWindow_()
{
    UI_Node* node = this;
    while (UI_Node* const parent = node->UI_GetParentNode()) {
        std::copy_if(parent->ChildBegin(), parent->ChildEnd(),
            std::back_inserter(mNodesDisabledForPopup),
            [node](auto const& child) { return child != node && !child->UI_GetSuspended(); });
        node = parent;
    }
    for (auto const& other : std::list(mNodesDisabledForPopup))
        other->UI_SetSuspended(true);
}

void UI_ToolBar::EnableRestOfWindow_()
{
    for (auto const& node : std::exchange(mNodesDisabledForPopup, {}))
        node->UI_SetSuspended(false);
}

// Hosts hide a panel themselves, for good or behind a dialog, and show it again.
void UI_ToolBar::SettingsShownOrHidden_()
{
    if (!mButtonEditorPopup && !IsSettingsShown_()) {
        mFocusBeforePopup = nullptr; // which comes back by itself
        EnableRestOfWindow_();
    } else if (mNodesDisabledForPopup.empty()) {
        KeepFocus_();
        DisableRestOfWindow_();
    }
}

void UI_ToolBar::SetEditingMode(bool editing)
{
    mItemWell->ShowMaxRows(editing);
    mItemWell->SetEditingMode(editing);
}

void UI_ToolBar::ShowButtonEditor()
{
    auto const keepAlive = HoldIfCounted(this);
    if (mButtonEditorPopup) {
        ClosePopupWindow();
        return;
    }
    if (!UI_AreAllParentsVisible())
        return;
    if (UI_RemoveTimer(mTimerID)) // a panel is about to close
        ClosePopupWindow();
    mSavedToolBarItemsInfo = CopyTools_(mToolBarItemsInfo);

    auto const& source = mItemWell->mSource;
    mButtonEditorPopup = new ToolBarPopupWindow(mToolBarID, UI_GetDrawSupplier(), this,
        source.resources, source.getImage, source.getTooltip, source.images, mToolBarItemsInfo,
        mHeard.Add([this] { ResetToolBar(); }),
        /*showResetButton=*/!mDefaultToolBarItemsInfo.empty());
    auto const popup = mButtonEditorPopup;
    if (IsSettingsShown_()) // would cover it
        ui::SetSystemOwner(popup->GetPlatformWindow(), mToolSettingsPopup->GetPlatformWindow());
    OpenPopup_(*popup);
    if (mButtonEditorPopup == popup)
        SetEditingMode(true);
    if (mButtonEditorPopup != popup) // whoever lost the focus to it has closed it
        return;
    zylcore::config::ErrorManager::Get().Run(
        [this] { CallFunction(mResizeNotifier); }); // the host may build its panel anew
    if (mButtonEditorPopup == popup)
        DisableRestOfWindow_();
}

void UI_ToolBar::ShowToolSettingsDialog(boost::intrusive_ptr<ToolBarCustomPopupWindow> popup)
{
    auto const keepAlive = HoldIfCounted(this);
    if (!popup || !popup->GetPlatformWindow() || !UI_AreAllParentsVisible())
        return;
    bool const isClosing = UI_RemoveTimer(mTimerID);
    bool const isOpen = popup == mToolSettingsPopup && IsSettingsShown_() && !isClosing;
    if (isClosing || isOpen || mButtonEditorPopup)
        ClosePopupWindow();
    if (isOpen)
        return;
    if (auto const previous = std::exchange(mToolSettingsPopup, popup))
        previous->UI_Show(false);
    popup->mShownOrHidden = Callback([bar = ui::WeakNode<UI_ToolBar>(this)] {
        if (bar)
            bar->SettingsShownOrHidden_();
    });
    OpenPopup_(*popup);
    SetEditingMode(false);
    if (mToolSettingsPopup == popup)
        DisableRestOfWindow_();
}

void UI_ToolBar::ClosePopupWindow()
{
    auto const keepAlive = HoldIfCounted(this);
    UI_RemoveTimer(mTimerID);
    auto const editor = std::exchange(mButtonEditorPopup, nullptr);
    auto const settings = std::exchange(mToolSettingsPopup, nullptr);

    EnableRestOfWindow_();
    if (settings)
        settings->UI_Show(false);
    if (editor)
        editor->UI_Show(false);

    ToolBarItemsInfo const saved = std::exchange(mSavedToolBarItemsInfo, {});
    if (editor && editor->IsCancelled())
        mToolBarItemsInfo = CopyWithStates_(saved);
    // The window gets its focus back, whatever goes wrong with the tools, and one of them may too.
    zylcore::config::ErrorManager::Get().Run([this] { SetEditingMode(false); });
    // People may have moved tools in the window since, or gone on in another one.
    UI_Node* const focus = std::exchange(mFocusBeforePopup, {}).Get();
    HWND const active = GetActiveWindow();
    if (focus && (!active || active == ui::GetOutermostWindow(ui::GetRootWindow(*focus))))
        ui::FocusKeeper::Get().ReturnTo(*focus);
    zylcore::config::ErrorManager::Get().Run(
        [this] { CallFunction(mResizeNotifier); }); // the host saves the layout next
    CallFunction(mButtonEditorClosedNotifier);
}

// The popup is still in the middle of the press that closes it.
void UI_ToolBar::PopupWindowClosing()
{
    constexpr float kSecondsToClose = 0.1f;

    UI_InstallTimer(kSecondsToClose, mTimerID);
}

bool UI_ToolBar::UI_DoTimerNotify(Long32 id)
{
    if (id != mTimerID)
        return UI_SubView::UI_DoTimerNotify(id);
    ClosePopupWindow();
    return true;
}

// Nobody could close the popups of a bar that is gone. An owner may hide it or take it out for a
// moment.
void UI_ToolBar::UI_NodeChanged(NodeChange change)
{
    UI_SubView::UI_NodeChanged(change);
    if (change == kNodeChangeGeometry || !GetPopup_() || UI_AreAllParentsVisible())
        return;
    auto const* const window = dynamic_cast<OS_Window const*>(UI_GetRootNode());
    if (window && !window->GetPlatformWindow()) { // it is closed, and maybe the program with it
        ClosePopupWindow();
        return;
    }
    zylcore::threads::AsyncCallFromMainThread([bar = ui::WeakNode<UI_ToolBar>(this)] {
        if (bar && bar->GetPopup_() && !bar->UI_AreAllParentsVisible())
            bar->ClosePopupWindow();
    });
}

// The defaults, or what was saved. Whether a tool is down, enabled or in which cycle is no matter
// of layout.
ToolBarItemsInfo UI_ToolBar::CopyWithStates_(ToolBarItemsInfo const& items) const
{
    std::map<ULong32, ToolBarItemInfo const*> current;
    for (auto const& item : mToolBarItemsInfo)
        current.emplace(item->GetToolID(), item.get());
    ToolBarItemsInfo copies = CopyTools_(items);
    for (auto const& copy : copies) {
        copy->SetSuspended(mAllToolsDisabled);
        auto const found = current.find(copy->GetToolID());
        if (found != current.end())
            copy->CopyState(*found->second);
    }
    KeepRecords_(copies);
    return copies;
}

// In another arrangement tools keep their records, and with these their controls.
void UI_ToolBar::KeepRecords_(ToolBarItemsInfo& items) const
{
    ToolBarItemsInfo known = mToolBarItemsInfo;
    for (auto& item : items) {
        auto const found = std::find_if(known.begin(), known.end(), [&item](auto const& other) {
            return other->GetToolID() == item->GetToolID()
                && other->GetToolbarItemType() == item->GetToolbarItemType();
        });
        if (found == known.end())
            continue;
        **found = *item;
        item = *found;
        known.erase(found);
    }
}

} // namespace zylui::controls
