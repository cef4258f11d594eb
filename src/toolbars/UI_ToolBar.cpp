/*
 * Builds a tool bar from a well of tools, a chevron menu and a plus button, and links them to the
 * host. Tool records live in mToolBarItemsInfo, and changes to that list go through
 * UpdatedToolBarItems() to the well and to an open button editor. Clicks on tools and choices in
 * the chevron menu both lead to the host's click notifier or to the tool's own button. While the
 * editor is open, a second list of copies is kept for people who cancel.
 */
#include "zylui/toolbars/UI_ToolBar.h"

#include "controls/SuppliedPicture.h"
#include "ui/NameFromNodeID.h"
#include "zylcore/errors/ErrorManager.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/popups/UI_PicturePopup.h"
#include "zylui/toolbars/ToolBarCustomPopupWindow.h"
#include "zylui/toolbars/ToolBarItemWell.h"
#include "zylui/toolbars/ToolBarPopupWindow.h"
#include "zylui/ui/MouseEvent.h"
#include "zylui/utility/StringUtils.h"

#include <algorithm>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

namespace {

constexpr float kSideButtonSize = 19;

} // namespace

UI_ToolBar::UI_ToolBar(UTF16String toolBarID)
    : mToolBarID(std::move(toolBarID))
    , mChevronPopup(new ui::NamedByToolTip<UI_PicturePopup>)
    , mPlusButton(new UI_PictureButton)
    , mTimerID(ui::UI_NodeManager::Get()->GetUniqueTimerID())
{
    UI_SetNodeID("UI_ToolBar");
    UI_SetClipToSelfEnabled(true); // it may be narrower than its buttons
    auto const addSideButton = [this](auto& button, char const* icon, char const* tip) {
        button.SetImageSupplyFunction(SupplyIcon(icon));
        button.UI_SetToolTip(utility::LocalizeString(tip));
        button.UI_SetLocalRectF({0, 0, kSideButtonSize, kSideButtonSize});
        button.SetWantsKeyboardFocus(true);
        button.SetChangeFocusOnClick(false);
        button.UI_SetTabOrderWeight(1); // they stand behind the tools
        ChildPushBack(&button);
    };

    addSideButton(*mChevronPopup, "SP_Chevron_Sm_N",
        "$$$/zylui/controls/UI_ToolBar/MoreButtons=More Buttons");
    mChevronPopup->NotifyWhenChanged(
        mHeard.Add([this](UI_ControlChangedMessage* message) { OnChevronMenu(message); }));

    mItemWell = new ToolBarItemWell(mToolBarID,
        mHeard.Add([this](UI_ButtonChangedMessage* message) { ButtonClicked(message); }),
        mChevronPopup, mChevronMenuMap, mToolBarItemsInfo);
    // The callbacks hold the well weakly, so a popup that outlives it finds nothing to call.
    ui::WeakNode<ToolBarItemWell> const well = mItemWell.get();
    mChevronPopup->SetPreShowMenuCallback([well](UI_Popup&) {
        if (well)
            well->FillChevronMenu_();
    });
    mChevronPopup->SetPostShowMenuCallback([well](UI_Popup&) {
        if (well)
            well->EmptyChevronMenu_();
    });
    mItemWell->UI_Show(true);
    // A provisional place, until UI_SizeChanged() works out the real one from the bar's bounds.
    mItemWell->UI_SetLocalRectF({0, 0, 400, 200});
    ChildPushBack(mItemWell);

    addSideButton(
        *mPlusButton, "SP_Add_Sm_N", "$$$/zylui/controls/UI_ToolBar/ButtonEditor=Button Editor");
    mPlusButton->NotifyWhenChanged(
        mHeard.Add([this](auto* message) { ShowCustomizationDialog(message); }));
    mPlusButton->UI_Show(true);

    // The well sees what people do on a tool before that does.
    mItemWell->UI_SetStateFlags(mItemWell->UI_GetStateFlags().Set(kStateFiltersChildren));
    // Has to come after the last ChildPushBack(), or a child added later would miss the filter.
    for (std::size_t i = 0; i < ChildSize(); ++i)
        ChildGet(i)->UI_AddCustomMouseEventFunction(
            mHeard.Add([this](ui::UI_Node*, ui::MouseEvent const& event, bool& handled) {
                return handled = ClosesByDoubleClick_(event);
            }));
}

// Others may hold the parts for longer.
UI_ToolBar::~UI_ToolBar()
{
    // ClosePopupWindow() calls the resize notifier, so it is dropped before that can happen in the
    // middle of destruction.
    mButtonClickNotifier.reset();
    mResizeNotifier.reset();
    zylcore::config::ErrorManager::Get().Run([this] {
        if (GetPopup_())
            ClosePopupWindow();
    });
    // A run of its own, so that trouble with closing the popup does not keep the well from
    // forgetting the bar.
    zylcore::config::ErrorManager::Get().Run([this] { mItemWell->ForgetToolBar_(); });
}

void UI_ToolBar::PrepareForDeletion()
{
    SetButtonClickNotifier(nullptr);
    SetGetImageFunction(nullptr);
    SetGetTooltipFunction(nullptr);
    SetGetControlHeightFunction(nullptr);
    SetResizeNotifier(nullptr);
    SetButtonEditorClosedNotifier(nullptr);
    SetCreateCustomControlFunction(nullptr);
    mItemWell->PrepareForDeletion();
}

// The tools

void UI_ToolBar::AddToolBarItems(ToolBarItemsInfo const& items, bool replace)
{
    // New tools take on the bar's present state, so those added while all tools are disabled
    // arrive suspended.
    for (auto const& item : items)
        item->SetSuspended(mAllToolsDisabled);
    ToolBarItemsInfo all = replace ? ToolBarItemsInfo() : mToolBarItemsInfo;
    all.insert(all.end(), items.begin(), items.end()); // which may be the bar's own list
    if (mButtonEditorPopup) {
        // People who cancel take back what they did, not what the host did.
        if (replace)
            mSavedToolBarItemsInfo.clear();
        // Copies, because the editor works on the live records, and changes to these must not show
        // up in what a cancel restores.
        auto const copies = CopyTools_(items);
        mSavedToolBarItemsInfo.insert(mSavedToolBarItemsInfo.end(), copies.begin(), copies.end());
    }
    SetToolBarItems_(std::move(all));
}

void UI_ToolBar::SetToolBarItems_(ToolBarItemsInfo items)
{
    mToolBarItemsInfo = std::move(items);
    UpdatedToolBarItems();
}

// Hands out a copy of the first record with this ID, so the caller's changes do not reach the bar,
// or null if there is none.
boost::intrusive_ptr<ToolBarItemInfo> UI_ToolBar::GetToolBarItem(ULong32 toolID) const
{
    for (auto const& item : mToolBarItemsInfo) {
        if (item->GetToolID() == toolID)
            return new ToolBarItemInfo(*item);
    }
    return nullptr;
}

void UI_ToolBar::DeleteToolBarItem(ULong32 toolID)
{
    auto const remove = [toolID](ToolBarItemsInfo& items) {
        auto const found = std::find_if(items.begin(), items.end(),
            [toolID](auto const& item) { return item->GetToolID() == toolID; });
        bool const isThere = found != items.end();
        if (isThere)
            items.erase(found);
        return isThere;
    };
    // Also taken from the saved list, or cancelling the editor would bring the deleted tool back.
    // Only a change to the live list needs a refresh.
    remove(mSavedToolBarItemsInfo);
    if (remove(mToolBarItemsInfo))
        UpdatedToolBarItems();
}

void UI_ToolBar::UpdatedToolBarItems()
{
    // Holds the bar until the method ends, in case something called below lets go of it.
    auto const keepAlive = HoldIfCounted(this);
    mItemWell->UpdatedToolBarItems();
    if (auto const editor = mButtonEditorPopup) {
        PointT<Long32> const before = editor->GetPreferredSize();
        editor->SetItems(mToolBarItemsInfo);
        if (editor->GetPreferredSize() != before) // else it stays where people moved it
            RepositionPopupWindow();
    }
}

void UI_ToolBar::DisableAllTools(bool disable)
{
    if (disable == mAllToolsDisabled)
        return;
    auto const keepAlive = HoldIfCounted(this);
    // Kept for tools that come later: AddToolBarItems() and CopyWithStates_() read it.
    mAllToolsDisabled = disable;
    mChevronPopup->SetDisabled(disable);
    mItemWell->SuspendTools_(disable);
}

// Clicks

// The second click of a double click would close again what the first one opened.
bool UI_ToolBar::ClosesByDoubleClick_(ui::MouseEvent const& event)
{
    if (!event.IsAction(ui::PointerEvent::kActionDown))
        return false;
    // Remembers what was open before the first click. If nothing was and that click opens a panel,
    // the second click finds a panel that differs from null and is swallowed. If the same panel
    // was open all along, the second click goes through.
    if (event.GetClickCount() == 1)
        mPopupBeforeClick = GetPopup_();
    return GetPopup_() && GetPopup_() != mPopupBeforeClick;
}

void UI_ToolBar::ButtonClicked(UI_ButtonChangedMessage* message)
{
    auto* const button = message->GetControlAs<UI_PictureButton>();
    auto const* const item = dynamic_cast<PictureToolBarItem*>(button->UI_GetParentNode());
    if (item)
        CallFunction(mButtonClickNotifier, item->GetToolID());
}

// Does what a click on the tool would do.
void UI_ToolBar::OnChevronMenu(UI_ControlChangedMessage* message)
{
    auto const keepAlive = HoldIfCounted(this);
    auto* const popup = message->GetControlAs<UI_PicturePopup>();
    auto const chosen = mChevronMenuMap.find(static_cast<Long32>(popup->GetValue()));
    // Clears the choice once it has been looked up, so the same entry can be chosen again.
    popup->SetValue(-1);
    if (chosen == mChevronMenuMap.end() || mButtonEditorPopup)
        return;
    ULong32 const toolID = chosen->second;
    // The menu gives only an ID, so the tool is looked up afresh and may be gone or disabled by
    // now.
    auto const item = mItemWell->FindToolByID(toolID);
    if (!item || !item->IsEnabled())
        return;
    if (item->GetToolInfo()->GetToolbarItemType() == ToolBarItemInfo::kPictureButton) {
        // The type check above is what permits this static cast.
        auto const button = static_cast<PictureToolBarItem&>(*item).GetPictureButton();
        // Asks for the opposite of the present state, so a button that is down goes up. Other
        // kinds of tools have no such button, and the host is told directly.
        button->PerformAction(
            !button->GetDownState(), Flags<unsigned char>(), /*interactive=*/false);
    } else {
        CallFunction(mButtonClickNotifier, toolID);
    }
}

// The layout

void UI_ToolBar::AllowPlusButton(bool allow)
{
    // UI_SizeChanged() reads this flag to reserve room for the button, so the well keeps its old
    // width until the next layout.
    mAllowPlusButton = allow;
    mPlusButton->UI_Show(allow);
}

void UI_ToolBar::EnableToolbarCustomization(bool enable)
{
    mPlusButton->UI_SetEnabled(enable);
    mPlusButton->UI_Show(enable);
}

float UI_ToolBar::GetMinNeededWidth() const
{
    // The widest row decides, and without rows the result is 0.
    float width = 0;
    for (ULong32 row = 0; row < GetNumRows(); ++row)
        width = std::max(width, GetRowNeededWidth(row));
    return width;
}

void UI_ToolBar::UI_SizeChanged(RectT<float> const& bounds)
{
    // Measured from the right, the chevron spans 48 to 29 and the plus button 27 to 8, which
    // leaves 2 between them.
    constexpr PointT<float> kChevronPlace{48, 30}; // from the lower right corner
    constexpr PointT<float> kPlusPlace{27, 22};

    bool const hasChevron = mItemWell->mAllowChevronButton;
    // Each flag counts as 0 or 1. With a side gap of 5 and both buttons the inset is 5 + 2 * 19 =
    // 43, and as it is taken off both sides, a bar 300 wide leaves 214 for a centred well.
    float const inset =
        mSideGap + kSideButtonSize * static_cast<float>(hasChevron + mAllowPlusButton);
    mItemWell->UI_SetLocalRectF({bounds.Left() + inset, bounds.Top(),
        std::max(bounds.Width() - 2 * inset, 0.f), bounds.Height()});
    auto const place = [&bounds](ui::UI_Node& button, PointT<float> const& distance) {
        // In a bar 20 high the chevron would start 10 above the top edge, so it is held at the top
        // instead.
        float const top = std::max(bounds.Bottom() - distance.y, bounds.Top()); // in a low bar, too
        button.UI_SetLocalRectF(
            {bounds.Right() - distance.x, top, kSideButtonSize, kSideButtonSize});
    };
    if (hasChevron)
        place(*mChevronPopup, kChevronPlace);
    if (mAllowPlusButton)
        place(*mPlusButton, kPlusPlace);
    // Both calls measure from the well, so they have to follow its new placement.
    UpdateInactiveEdges_();
    RepositionPopupWindow();
    UI_SubView::UI_SizeChanged(bounds);
}

void UI_ToolBar::SetInactiveEdges(float top, float bottom, float left, float right)
{
    // Stored relative to the bar, since the well's share has to be worked out again after each
    // change of size.
    mInactiveEdges = {top, bottom, left, right};
    UpdateInactiveEdges_();
}

// What the edges leave free beside the well does not reach into it.
void UI_ToolBar::UpdateInactiveEdges_()
{
    RectT<float> const bar = UI_GetLocalRectF(false);
    RectT<float> const well = mItemWell->UI_GetLocalRectF(true);
    // Takes off the distance between bar and well on each side. If the left edge is 50 and the
    // well starts 43 in, 7 remain for it; an edge of 10 gives -33, which means it ends before the
    // well.
    mItemWell->SetInactiveEdges(mInactiveEdges.top - (well.Top() - bar.Top()),
        mInactiveEdges.bottom - (bar.Bottom() - well.Bottom()),
        mInactiveEdges.left - (well.Left() - bar.Left()),
        mInactiveEdges.right - (bar.Right() - well.Right()));
}

} // namespace zylui::controls
