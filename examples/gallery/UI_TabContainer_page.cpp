/*
 * Fills a page with tab containers, which hold the pages of their tabs, and with bare tab wells,
 * which report actions to an owner. TabStrip is such an owner: its well calls a function with an
 * action, a tab index and a rectangle, and Handle turns that into a change of the well. Menu
 * actions ask the user first, with ids from 1 upwards, since 0 stands for no choice. Tabs have to
 * be added before they are selected or changed by index.
 */
#include "Gallery.h"
#include "Layouts.h"
#include "zylui/containers/UI_TabContainer.h"
#include "zylui/containers/UI_TabItem.h"
#include "zylui/containers/UI_TabWell.h"
#include "zylui/containers/UI_TablessDragger.h"
#include "zylui/containers/UI_TabsContainer.h"
#include "zylui/controls/OS_Menu.h"
#include "zylui/controls/UI_Checkbox.h"
#include "zylui/controls/UI_StaticText.h"
#include "zylui/drawbot/ColorRGBA.h"
#include "zylui/ui/NativeMenus.h"

namespace gallery {

using namespace zylui;
using namespace zylui::controls;

namespace {

// A page with its tab

UI_TabView& AddPage(UI_TabContainer& tabs, wchar_t const* name)
{
    boost::intrusive_ptr<UI_TabView> const page(new UI_TabView);
    page->SetName(name);
    tabs.AddTab(page);
    // The new tab is the last one, so its index is the count less 1. This holds only after AddTab.
    tabs.GetTabWell()->GetTabItem(tabs.GetTabCount() - 1)->SetWantsKeyboardFocus(true);
    return *page;
}

void AddChoice(UI_TabView& page, float x, float y, wchar_t const* name)
{
    auto& choice = Place<UI_Checkbox>(page, {x, y, 120, 18});
    choice.SetText(name);
    choice.SetValue(kCheckboxOn);
}

void AddTabbedPanels(Rows& rows)
{
    rows.StartRow(L"Three pages", 96);
    auto& panel = rows.Add<UI_TabContainer>({410, 96});
    UI_TabView& motion = AddPage(panel, L"Motion");
    AddChoice(motion, 12, 10, L"Position");
    AddChoice(motion, 12, 34, L"Scale to frame");
    AddChoice(motion, 150, 10, L"Rotation");
    UI_TabView& opacity = AddPage(panel, L"Opacity");
    AddChoice(opacity, 12, 10, L"Blend");
    AddChoice(opacity, 12, 34, L"Keep highlights");
    AddChoice(AddPage(panel, L"Time Remapping"), 12, 10, L"Speed");
    panel.BringTabToFront(0);

    rows.StartRow(L"More than fit", 72);
    auto& many = rows.Add<UI_TabContainer>({410, 72});
    for (wchar_t const* const name : {L"Project", L"Media Browser", L"Libraries", L"Info",
             L"Effects", L"Markers", L"History", L"Essential Sound"})
        Place<UI_StaticText>(AddPage(many, name), {12, 10, 300, 16}).SetValue(name);
    many.BringTabToFront(0);
}

// A well of its own. The owner decides what the actions do.
class TabStrip : public ui::UI_SubView {
public:
    explicit TabStrip(bool showFlyout)
    {
        auto const handle =
            Callback([this](TabItemAction action, int index, RectT<Long32> const* rect) {
                // A negative index survives this cast: -1 turns into the largest unsigned value,
                // and the cast to long long in Handle makes it -1 again.
                Handle(action, static_cast<unsigned long long>(index), rect);
            });
        mWell = &Place<UI_TabWell>(*this, {}, mFunctions.Add(handle), showFlyout);
    }

    UI_TabWell& GetWell() { return *mWell; }

    unsigned long long AddTab(wchar_t const* name, bool canClose)
    {
        // The count before adding is the index of the new tab, so it lands at the end: with two
        // tabs there, the new one gets 2. Callers use the returned index to set the tab up.
        auto const index = mWell->GetTabsContainer()->ChildSize();
        mWell->AddTab(index, name, canClose, /*showGripper=*/true, /*tabless=*/false);
        mWell->GetTabItem(index)->SetWantsKeyboardFocus(true); // the arrows go to the others
        return index;
    }

private:
    // kFirstColor has to stay last: the colours take the ids from 4 upwards, so a command after it
    // would share its id with a colour.
    enum Command : ULong32 { kMoveLeft = 1, kMoveRight, kNoColor, kFirstColor };

    // Another entry here shows up in the menu and works without further changes, as both the ids
    // and the lookup go by position.
    static constexpr std::pair<wchar_t const*, drawbot::ColorRGBA> kColors[] = {
        {L"Violet", {0.6f, 0.45f, 0.85f, 1}},
        {L"Mango", {0.9f, 0.6f, 0.2f, 1}},
    };

    // The well is placed with an empty frame, so this is where it gets its size, that of the whole
    // strip.
    void UI_SizeChanged(RectT<float> const& bounds) override { mWell->UI_SetLocalRectF(bounds); }
    // The line under the tabs shows it.
    bool UI_InvalidateOnKeyboardFocusChange(bool) const override { return true; }

    void Handle(TabItemAction action, unsigned long long tab, RectT<Long32> const* rect)
    {
        boost::intrusive_ptr<TabStrip> const keepAlive(this); // while a menu is open
        switch (action) {
        case kTabItemAction_Select:
        case kTabItemAction_WheelSelect:
        case kTabItemAction_DragHover:
            return mWell->SetFrontmost(static_cast<long long>(tab));
        case kTabItemAction_Close:
            mWell->RemoveTab(tab);
            return;
        case kTabItemAction_ToggleLock:
            return mWell->SetLocked(tab, !mWell->GetLocked(tab));
        case kTabItemAction_FlyoutMenu:
            // The three menu actions read rect, so it must not be null for them; the other cases
            // leave it alone.
            return ChooseTab(*rect);
        case kTabItemAction_MultitabMenu:
            return ChooseView(tab, *rect);
        case kTabItemAction_ContextMenu:
            return ChangeTab(tab, *rect);
        default:
            return;
        }
    }

    // 0 when nothing was chosen
    ULong32 Ask(utility::OS_Menu& menu, RectT<Long32> const& globalRect)
    {
        // The rectangle comes in global coordinates and is turned into those of the well, which is
        // the view passed along with it.
        return ui::UI_DoPopupMenu(
            menu, *mWell, mWell->UI_GlobalToLocalF(RectT<float>(globalRect)), /*beside=*/false);
    }

    void ChooseTab(RectT<Long32> const& rect)
    {
        auto const menu = utility::CreateOSMenu();
        // Ids are one more than the index: the tab at 2 has id 3, and the 1 is taken off again
        // below.
        for (ULong32 i = 0; i < mWell->GetTabsContainer()->ChildSize(); ++i)
            menu->AppendItem(mWell->GetTabItem(i)->GetText(), i + 1, nullptr);
        if (ULong32 const chosen = Ask(*menu, rect))
            mWell->SetFrontmost(chosen - 1);
    }

    void ChooseView(unsigned long long tab, RectT<Long32> const& rect)
    {
        constexpr wchar_t const* kViews[] = {L"Sequence 01", L"Sequence 02"};

        auto const menu = utility::CreateOSMenu();
        menu->AppendItem(kViews[0], 1, nullptr);
        menu->AppendItem(kViews[1], 2, nullptr);
        if (ULong32 const chosen = Ask(*menu, rect))
            mWell->UpdateTabName(tab, kViews[chosen - 1]);
    }

    void ChangeTab(unsigned long long tab, RectT<Long32> const& rect)
    {
        auto const menu = utility::CreateOSMenu();
        menu->AppendItem(L"Move Left", kMoveLeft, nullptr);
        // SetItemEnabled is given the position in the menu, not the id. The first tab cannot move
        // left, which also keeps the unsigned tab - 1 from wrapping around.
        menu->SetItemEnabled(0, tab > 0);
        menu->AppendItem(L"Move Right", kMoveRight, nullptr);
        menu->SetItemEnabled(1, tab + 1 < mWell->GetTabsContainer()->ChildSize());
        menu->AppendSeparator(0);
        menu->AppendItem(L"No Colour", kNoColor, nullptr);
        ULong32 id = kFirstColor;
        for (auto const& color : kColors)
            menu->AppendItem(color.first, id++, nullptr);

        // A result of 0 matches none of the branches and changes nothing. 5 is the second colour,
        // as 5 - 4 is 1.
        ULong32 const chosen = Ask(*menu, rect);
        if (chosen == kMoveLeft)
            mWell->MoveTab(tab, tab - 1);
        else if (chosen == kMoveRight)
            mWell->MoveTab(tab, tab + 1);
        else if (chosen == kNoColor)
            mWell->UpdateTabColor(tab, {0, 0});
        else if (chosen >= kFirstColor)
            mWell->UpdateTabColor(tab, kColors[chosen - kFirstColor].second);
    }

    UI_TabWell* mWell;
    zylcore::utility::SharedFunctions<TabItemActionFunction> mFunctions{true};
};

void AddWells(Rows& rows)
{
    constexpr PointT<float> kSize(410, 21);

    rows.StartRow(L"Of all kinds", kSize.y);
    auto& strip = rows.Add<TabStrip>(kSize, /*showFlyout=*/true);
    UI_TabWell& well = strip.GetWell();
    // AddTab runs first and returns the index that the colour is set for. The tabs get 0, 1 and 2,
    // so the one put in front below is Source.
    well.UpdateTabColor(strip.AddTab(L"Timeline", true), {0.3f, 0.65f, 0.35f, 1});
    well.SetLockable(strip.AddTab(L"Source", true), true);
    strip.AddTab(L"Program", true);
    well.SetFrontmost(1);

    rows.StartRow(L"With a menu", kSize.y);
    auto& views = rows.Add<TabStrip>(kSize, /*showFlyout=*/true);
    views.GetWell().SetMultitab(views.AddTab(L"Sequence 01", false), true);
    views.AddTab(L"Markers", false);

    rows.StartRow(L"In a dialog", kSize.y);
    auto& dialog = rows.Add<TabStrip>(kSize, /*showFlyout=*/false);
    dialog.GetWell().SetShowTabsOnly(true);
    for (wchar_t const* const name : {L"General", L"Audio", L"Memory"})
        dialog.AddTab(name, false);

    rows.StartRow(L"Without tabs", 40);
    auto& single = rows.Add<TabStrip>({200, 21}, /*showFlyout=*/false);
    // Goes to the well directly, since AddTab of the strip asks for a normal tab with a gripper.
    single.GetWell().AddTab(0, L"", false, false, /*tabless=*/true);
    // Read after the tab is added, as the height is asked for that tab. The new frame reaches the
    // well through UI_SizeChanged.
    float const height = static_cast<float>(single.GetWell().GetTabWellHeight(0));
    single.UI_SetLocalRectF(single.UI_GetLocalRectF(true).SetHeight(height));
    auto& panel = rows.Add<Panel>({198, 40});
    Place<UI_TablessDragger>(panel, {1, 1, 14, 38}, TabItemActionFunction());
    Place<UI_StaticText>(panel, {24, 12, 160, 16}).SetValue(L"A panel with a handle");
}

} // namespace

void FillTabPage(ui::UI_SubView& page)
{
    Rows rows(page);
    rows.StartGroup(L"Panels with tabs");
    AddTabbedPanels(rows);
    rows.StartGroup(L"Tabs of their own");
    AddWells(rows);
}

} // namespace gallery
