#include "zylui/containers/UI_TabWell.h"

#include "TabActions.h"
#include "ui/AddShown.h"
#include "ui/TypingKeeper.h"
#include "zylcore/errors/Contract.h"
#include "zylui/containers/UI_SingleTab.h"
#include "zylui/containers/UI_TabContainer.h"
#include "zylui/containers/UI_TabItem.h"
#include "zylui/containers/UI_TabWellFlyout.h"
#include "zylui/containers/UI_TabWellFlyoutButton.h"
#include "zylui/containers/UI_TabsContainer.h"
#include "zylui/controls/ControlMessages.h"
#include "zylui/drawbot/DrawbotTypes.h"
#include "zylui/sliders/UI_TabSlider.h"
#include "zylui/themes/DefaultTheme.h"
#include "zylui/ui/OS_Dialog.h"

#include <algorithm>

namespace zylui::controls {

using zylcore::utility::HoldIfCounted;

UI_TabWell::UI_TabWell(TabItemActionFunction actionFunction, bool showFlyout)
    : mActionFunction(actionFunction)
    , mShowFlyout(showFlyout)
{
    UI_SetNodeID("UI_TabWell");
    UI_SetMatrixOnlyForChildren(true);

    ui::AddShown(*this, new UI_TabsContainer);

    boost::intrusive_ptr<UI_TabWellFlyout> const flyout(new UI_TabWellFlyout(mActionFunction));
    flyout->UI_Show(mShowFlyout);
    ChildPushBack(flyout);

    ChildPushBack(new UI_TabSlider);
    ChildPushBack(new UI_SingleTab(mActionFunction, *this));
    UpdateTabContainerSize();
    ui::InstallThemeChangedFunction(mHeard.Add([this] { UpdateTabPositions(0, -1); }));
}

UI_TabWell::~UI_TabWell() = default;

// Also one that a host puts in place of ours
void UI_TabWell::ChildAdded(boost::intrusive_ptr<ui::UI_Node> child)
{
    UI_SubView::ChildAdded(child);
    if (auto* const bar = dynamic_cast<UI_TabSlider*>(child.get()))
        bar->NotifyWhenChangedInteractively(mHeard.Add(
            [this](UI_InteractiveControlChangedMessage* message) { ScrollBarChanged(message); }));
}

UI_TabsContainer const* UI_TabWell::GetTabsContainer() const
{
    CatchUp_();
    return &GetTabs_();
}

UI_TabWellFlyout const* UI_TabWell::GetFlyout() const
{
    CatchUp_();
    return &GetPart_<UI_TabWellFlyout>(kFlyout_);
}

UI_TabSlider const* UI_TabWell::GetTabScrollbar() const
{
    CatchUp_();
    return &GetPart_<UI_TabSlider>(kScrollBar_);
}

UI_SingleTab const* UI_TabWell::GetSingleTab() const
{
    CatchUp_();
    return &GetPart_<UI_SingleTab>(kSingleTab_);
}

UI_TabItem const* UI_TabWell::GetTabItem(unsigned long long index) const
{
    CatchUp_();
    return GetTab_(index);
}

// The front tab

boost::intrusive_ptr<UI_TabItem> UI_TabWell::FindFrontTab_() const
{
    UI_TabItem* const tab = mFrontTab.Get();
    return tab && tab->UI_GetParentContainer() == &GetTabs_() ? tab : nullptr;
}

long long UI_TabWell::GetFrontmost() const
{
    auto const tab = FindFrontTab_();
    return tab ? tab->UI_GetIndex() : -1;
}

void UI_TabWell::SetFrontmostAndBroadcast(long long index, bool broadcast, long long offset)
{
    ZYL_REQUIRE(index >= -1 && index < GetTabCount());
    if (index == GetFrontmost())
        return;
    auto const keepAlive = HoldIfCounted(this);
    boost::intrusive_ptr<UI_TabItem> const old = FindFrontTab_();
    boost::intrusive_ptr<UI_TabItem> const tab =
        index < 0 ? nullptr : GetTab_(static_cast<unsigned long long>(index));
    mFrontTab = tab.get();
    if (tab)
        tab->SetFrontmost(true);
    if (old)
        old->SetFrontmost(false);
    CatchUp_(); // owners ask where it is, such as for a field there
    ScrollFrontmostToView();
    GetTabs_().LeadKeysToFrontmost_();
    if (broadcast && tab)
        SendTabItemAction(mActionFunction, kTabItemAction_BecameFrontmost, index + offset);

    // The owner may have closed the old tab meanwhile, moved it or brought it back.
    if (broadcast && old && old != FindFrontTab_() && old->UI_GetParentContainer() == &GetTabs_())
        SendTabItemAction(
            mActionFunction, kTabItemAction_LostFrontmost, old->UI_GetIndex() + offset);
}

bool UI_TabWell::IsFrontmostFocused() const
{
    auto const* const owner = UI_GetParentNode();
    return owner && owner->UI_HasKeyboardFocus(/*leafOnly=*/false);
}

void UI_TabWell::InvalidateDueToFocusChange()
{
    UI_InvalidateAll();
    if (auto const tab = FindFrontTab_()) {
        tab->UI_InvalidateAll();
        GetFlyout()->UI_InvalidateAll();
    }
}

// The tabs

boost::intrusive_ptr<UI_TabItem> UI_TabWell::AddTab(
    unsigned long long index, wchar_t const* name, bool canClose, bool showGripper, bool tabless)
{
    auto const keepAlive = HoldIfCounted(this);
    ZYL_REQUIRE(index <= GetTabs_().ChildSize());
    boost::intrusive_ptr<UI_TabItem> const tab(
        new UI_TabItem(mActionFunction, *this, name, canClose, showGripper));
    tab->SetTabless(tabless);

    bool const takesPlace = static_cast<long long>(index) <= GetFrontmost();
    if (takesPlace) // the owner has its page already
        SetFrontmostAndBroadcast(-1, /*broadcast=*/true, /*offset=*/1);
    bool const isChosen = FrontmostIsValid(); // by the owner
    GetTabs_().ChildInsert(std::min<std::size_t>(index, GetTabs_().ChildSize()), tab);
    tab->UI_Show(true);
    ReturnFromSingleTab_();
    UpdateTabPositions(static_cast<unsigned long long>(std::max(0, tab->UI_GetIndex())), -1);

    long long const next = tab->UI_GetIndex() + 1;
    if (takesPlace && !isChosen && next < GetTabCount())
        SetFrontmost(next);
    else if (GetTabCount() == 1)
        SetFrontmost(0);
    return tab;
}

boost::intrusive_ptr<UI_TabItem> UI_TabWell::RemoveTab(unsigned long long index)
{
    auto const keepAlive = HoldIfCounted(this);
    boost::intrusive_ptr<UI_TabItem> const tab = GetTab_(index);
    bool const wasFront = tab == FindFrontTab_();
    if (wasFront)
        SetFrontmostAndBroadcast(-1, /*broadcast=*/false, /*offset=*/0);
    bool const isChosen = FrontmostIsValid();
    GetTabs_().ChildRemove(tab);
    ReturnFromSingleTab_();
    UpdateTabPositions(index, -1);
    if (wasFront && !isChosen)
        SetFrontmost(std::min(static_cast<long long>(index), GetTabCount() - 1));
    else if (!wasFront && static_cast<long long>(index) <= GetFrontmost())
        SendTabItemAction(mActionFunction, kTabItemAction_BecameFrontmost, GetFrontmost());
    return tab;
}

void UI_TabWell::MoveTab(unsigned long long from, unsigned long long to)
{
    auto const keepAlive = HoldIfCounted(this);
    GetTabs_().ChildMove(from, to);
    UpdateTabPositions(std::min(from, to), static_cast<long long>(std::max(from, to)));
}

void UI_TabWell::UpdateTabName(unsigned long long index, wchar_t const* name)
{
    UTF16String const text = name ? name : L"";
    if (GetTab_(index)->GetText() == text)
        return;
    GetTab_(index)->SetText(text.c_str());
    UpdateTabPositions(index, -1);
}

template <class Value>
void UI_TabWell::ChangeTab_(unsigned long long index, Value (UI_TabItem::*get)() const,
    void (UI_TabItem::*set)(Value), Value const& value)
{
    UI_TabItem& tab = *GetTab_(index);
    if ((tab.*get)() == value)
        return;
    (tab.*set)(value);
    UpdateTabPositions(index, -1);
}

void UI_TabWell::UpdateTabColor(unsigned long long index, drawbot::ColorRGBA const& color)
{
    ChangeTab_(index, &UI_TabItem::GetTabColor, &UI_TabItem::SetTabColor, color);
}

void UI_TabWell::SetMultitab(unsigned long long index, bool multitab)
{
    ChangeTab_(index, &UI_TabItem::IsMultitab, &UI_TabItem::SetMultitab, multitab);
}

void UI_TabWell::SetLockable(unsigned long long index, bool lockable)
{
    ChangeTab_(index, &UI_TabItem::IsLockable, &UI_TabItem::SetLockable, lockable);
}

void UI_TabWell::SetCanClose(unsigned long long index, bool canClose)
{
    ChangeTab_(index, &UI_TabItem::CanClose, &UI_TabItem::SetCanClose, canClose);
}

void UI_TabWell::SetTabless(unsigned long long index, bool tabless)
{
    if (GetTab_(index)->IsTabless() == tabless)
        return;
    GetTab_(index)->SetTabless(tabless);
    UI_InvalidateAll();
}

// What people do

bool UI_TabWell::UI_DoMouseEvent(ui::UI_Node*, ui::MouseEvent const& event)
{
    Long32 const turn = event.GetMouseWheelDelta();
    if (turn == 0 || UI_IsDisabled())
        return false;
    if (!ui::TypingKeeper::Get().TellBefore(*this) || !FrontmostIsValid())
        return true;
    long long const wanted = std::clamp(GetFrontmost() + turn, 0LL, GetTabCount() - 1);
    long long const tab = FindTabToChoose_(wanted, turn > 0 ? 1 : -1);
    SendTabItemAction(mActionFunction, kTabItemAction_WheelSelect, tab < 0 ? GetFrontmost() : tab,
        GetGlobalPointer(*this, event));
    return true;
}

UI_TabContainer* UI_TabWell::FindPanel_()
{
    auto* const panel = dynamic_cast<UI_TabContainer*>(UI_GetParentNode());
    return panel && UI_GetIndex() == 0 ? panel : nullptr;
}

void UI_TabWell::ChooseTab_(long long index)
{
    if (UI_TabContainer* const panel = FindPanel_())
        panel->ChooseTab_(static_cast<std::size_t>(index));
    else
        SetFrontmost(index);
}

long long UI_TabWell::FindTabToChoose_(long long index, int step) const
{
    for (; 0 <= index && index < GetTabCount(); index += step) {
        UI_TabItem const& tab = *GetTab_(static_cast<unsigned long long>(index));
        if (tab.IsEnabled() && tab.UI_IsShown())
            return index;
    }
    return -1;
}

void UI_TabWell::DoFlyoutMenu(UI_ControlChangedMessage* message)
{
    if (FrontmostIsValid())
        SendTabItemAction(mActionFunction, kTabItemAction_FlyoutMenu, GetFrontmost(),
            GetGlobalRect(*message->GetControl()));
}

// What the painters ask

bool UI_TabWell::IsChildOfDialog() const
{
    return mShowTabsOnly || ui::FindParentNodeOfType<ui::OS_Dialog const>(this, /*allowNull=*/true);
}

drawbot::ImageInterface const* UI_TabWell::GetImage(
    drawbot::SupplierInterface const* supplier, UTF8String const& name) const
{
    return ui::UI_NodeManager::GetConst()->GetImage(supplier, name, drawbot::kImageFilePNG);
}

} // namespace zylui::controls
