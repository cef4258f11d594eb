/*
 * Tests of a panel that shows one of several pages below a strip of tabs. The fixture adds the
 * pages A, B and C, and the one added last is in front. A press or a key on a tab leads to the
 * container, which asks the owner's request function if there is one, then exchanges the pages and
 * moves the focus. Many tests let an owner, a page or a field step in during that, to move or
 * remove a page or even destroy the container, and then check that tabs, pages and focus still
 * agree.
 */
#include "zylui/containers/UI_TabContainer.h"

#include "LeavingPage.h"
#include "support/ControlTest.h"
#include "support/PaintAgain.h"
#include "zylui/containers/UI_ScrollView.h"
#include "zylui/containers/UI_TabItem.h"
#include "zylui/containers/UI_TabViewContainer.h"
#include "zylui/containers/UI_TabWell.h"
#include "zylui/containers/UI_TabsContainer.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/entry/UI_TextEdit.h"
#include "zylui/themes/Theme.h"

namespace zylui::controls {

using ::testing::ElementsAre;

namespace {

class UI_TabContainerTest : public ControlTest {
protected:
    boost::intrusive_ptr<UI_TabView> AddPage(wchar_t const* name)
    {
        boost::intrusive_ptr<UI_TabView> const page(new UI_TabView);
        // Named before it is added, so that its tab can have the label from the start.
        page->SetName(name);
        tabs->AddTab(page);
        return page;
    }
    void ClickTab(unsigned long long index) { Click(*tabs->GetTabWell()->GetTabItem(index)); }
    // Joins the names of the shown pages in the order of their tabs, so a single letter also means
    // that no second page shows.
    std::wstring GetShownPages() const
    {
        std::wstring names;
        for (std::size_t i = 0; i < tabs->GetTabCount(); ++i)
            names += tabs->GetTabView(i)->UI_IsShown() ? tabs->GetTabView(i)->GetName() : L"";
        return names;
    }
    // The answer decides whether a press or key may bring its tab to the front; false leaves page
    // and focus as they are. It is captured by value because the callback outlives this call.
    void OnRequest(std::function<bool(std::size_t)> answer)
    {
        tabs->SetRequestTabClickedNotify(
            Callback([answer](auto const&, std::size_t index) { return answer(index); }));
    }

    // Has to stay ahead of a, b and c: members are initialized in the order of their declaration,
    // and AddPage uses this one.
    boost::intrusive_ptr<UI_TabContainer> tabs = Show(new UI_TabContainer, {50, 50, 300, 200});
    boost::intrusive_ptr<UI_TabView> const a = AddPage(L"A");
    boost::intrusive_ptr<UI_TabView> const b = AddPage(L"B");
    boost::intrusive_ptr<UI_TabView> const c = AddPage(L"C");
};

} // namespace

TEST_F(UI_TabContainerTest, APressOnATabShowsItsPageAndGivesItTheFocus)
{
    EXPECT_EQ(GetShownPages(), L"C");
    ClickTab(0);
    EXPECT_EQ(GetShownPages(), L"A");
    EXPECT_EQ(tabs->GetFocusedTabView(), a);

    // A press on the tab in front must not pull the focus from a control on the page up to the
    // page itself.
    auto const button = Add<UI_TextButton>(*a, {5, 5, 60, 20});
    button->SetWantsKeyboardFocus(true);
    button->UI_GainKeyboardFocus(ui::kFocusRestored);
    ClickTab(0); // the focus is inside already
    EXPECT_TRUE(button->UI_HasKeyboardFocus(true));

    OnRequest([&](std::size_t index) {
        EXPECT_EQ(index, 2);
        return false;
    });
    ClickTab(2);
    EXPECT_EQ(GetShownPages(), L"A");
    EXPECT_TRUE(button->UI_HasKeyboardFocus(true));
}

TEST_F(UI_TabContainerTest, APageThatIsAddedAgainMovesWithItsTab)
{
    // C moves from the last place to the first and stays in front. Its old tab has to go, or there
    // would be four in the end.
    tabs->AddTab(c, 0);
    EXPECT_EQ(GetShownPages(), L"C");
    for (wchar_t const* const page : {L"C", L"A", L"B"}) {
        // The order is C, A, B now, so C has index 0, and A and B get 1 and 2 from their distance
        // to the letter A.
        ClickTab(static_cast<unsigned long long>(*page == L'C' ? 0 : *page - L'A' + 1));
        EXPECT_EQ(GetShownPages(), page);
    }
    EXPECT_EQ(tabs->GetTabWell()->GetTabsContainer()->ChildSize(), 3u);
}

TEST_F(UI_TabContainerTest, KeysGoToNothingOnAHiddenPage)
{
    tabs->BringTabToFront(0);
    auto const button = Add<UI_TextButton>(*a, {5, 5, 60, 20});
    button->SetWantsKeyboardFocus(true);
    button->UI_GainKeyboardFocus(ui::kFocusRestored);
    button->NotifyWhenChanged(OnMessage("pressed"));
    // Another place the focus could go to when page A is hidden. It has to stay in the container
    // instead.
    auto const beside = Show(new UI_TextButton, {0, 0, 40, 20});
    beside->SetWantsKeyboardFocus(true);
    tabs->BringTabToFront(1);
    desk.Press(VK_SPACE);
    EXPECT_TRUE(heard.empty());
    EXPECT_TRUE(tabs->UI_HasKeyboardFocus(false)); // and no one outside gets it
}

TEST_F(UI_TabContainerTest, PagesFillTheRoomBelowTheTabs)
{
    // One unit is left for the line on the left, on the right and at the bottom: 300 - 2 = 298 and
    // 200 - 21 - 1 = 178. The tabs touch the top. Pages behind get their size too, as A does here.
    EXPECT_EQ(tabs->GetTabWell()->UI_GetLocalRectF(true), RectT<float>(1, 0, 298, 21));
    EXPECT_EQ(tabs->GetTabViewContainer()->UI_GetLocalRectF(true), RectT<float>(1, 21, 298, 178));
    EXPECT_EQ(a->UI_GetLocalRectF(true), RectT<float>(0, 0, 298, 178));
    // Too small for borders and tabs: 1 - 2 and 10 - 22 are negative, and the size has to stop at
    // 0.
    tabs->UI_SetLocalRectF({0, 0, 1, 10});
    EXPECT_EQ(tabs->GetTabViewRect().GetSize(), PointT<float>(0, 0));
    tabs->UI_SetLocalRectF({0, 0, 120, 60});
    EXPECT_EQ(c->UI_GetLocalRectF(true), RectT<float>(0, 0, 118, 38));
}

TEST_F(UI_TabContainerTest, APageMayAskForMoreRoomWhenItHearsOfItsSize)
{
    struct Page : UI_TabView {
        void UI_SizeChanged(RectT<float> const& bounds) override
        {
            UI_TabView::UI_SizeChanged(bounds);
            // At a panel width of 100 the page gets 98 and asks for 200 while the sizes are still
            // being handed out.
            if (panel && bounds.Width() < 150)
                panel->UI_SetLocalRectF({0, 0, 200, 100});
        }
        UI_TabContainer* panel = nullptr;
    };
    boost::intrusive_ptr<Page> const page(new Page);
    tabs->AddTab(page, 1);
    // Set after the page has been added, so that no size it gets on the way in sets off the
    // request.
    page->panel = tabs.get();
    tabs->UI_SetLocalRectF({0, 0, 100, 50});
    // Pages on both sides of the one that asked must end with the larger size, 200 - 2 by 100 -
    // 22, and not with one from the outer pass.
    for (boost::intrusive_ptr<UI_TabView> const& each :
        {a, boost::intrusive_ptr<UI_TabView>(page), c})
        EXPECT_EQ(each->UI_GetLocalRectF(true), RectT<float>(0, 0, 198, 78));
}

TEST_F(UI_TabContainerTest, APageMayLeaveAsSoonAsItComes)
{
    boost::intrusive_ptr<LeavingPage> const page(new LeavingPage(content.get()));
    // Not a frame that a page gets in the container. If it is still there afterwards, no layout
    // was applied to the page that had left.
    page->UI_SetLocalRectF({5, 6, 70, 80});
    tabs->AddTab(page, 1);
    EXPECT_EQ(page->UI_GetLocalRectF(true), RectT<float>(5, 6, 70, 80));
    // Index 1 is B again, so the page has left no tab behind.
    ClickTab(1);
    EXPECT_EQ(GetShownPages(), L"B");
}

TEST_F(UI_TabContainerTest, TheTabsHaveTheHeightThatTheyNeed)
{
    UI_TabWell& well = *tabs->GetTabWell();
    auto const getHeights = [&] {
        UI_TabItem const& tab = *well.GetTabItem(0);
        RectT<float> const onScreen = tab.UI_LocalToGlobalF(tab.UI_GetLocalRectF(false));
        float const strip = well.UI_GetLocalRectF(false).Height();
        // The pages have to begin where the strip ends, whatever its height.
        EXPECT_EQ(a->UI_GetParentNode()->UI_GetLocalRectF(true).Top(), strip);
        return std::vector{strip, onScreen.Height()};
    };
    // The least width at which all the tabs fit. With one unit less the strip grows to 27 while
    // the tabs stay 21 high, and the third round checks that it shrinks again.
    float const needed = well.GetLastTabRect().Right() + 2; // with the borders
    for (float const width : {needed, needed - 1, needed}) {
        tabs->UI_SetLocalRectF({50, 50, width, 100});
        EXPECT_THAT(getHeights(), ElementsAre(width < needed ? 27 : 21, 21)) << width;
    }
    desk.Run();
    // The width is just enough for the short names, so a longer one makes the tabs overflow
    // without any resize that would set off a layout.
    well.UpdateTabName(0, L"A longer name");
    EXPECT_THAT(getHeights(), ElementsAre(27, 21));
    EXPECT_TRUE(ShowsEveryChange(desk, window.GetPlatformWindow()));
    well.UpdateTabName(0, L"A");
    EXPECT_THAT(getHeights(), ElementsAre(21, 21));
}

TEST_F(UI_TabContainerTest, AFieldMayCallItsPageBack)
{
    auto const field = Add<UI_TextEdit>(*c, {5, 5, 100, 20});
    desk.Run();
    Click(*field);
    desk.Type(L"wrong");
    // Set after the typing, so that it is the switch below that calls it, when the field is left.
    // The inner call asks for C while A is on its way, and the later wish has to win.
    field->NotifyWhenChanged(Callback([&] { tabs->BringTabToFront(2); }));
    tabs->BringTabToFront(0); // by a menu command, say
    EXPECT_EQ(GetShownPages(), L"C");
    EXPECT_EQ(tabs->GetFrontTabIndex(), 2);
}

TEST_F(UI_TabContainerTest, AFieldMaySendItsPageElsewhere)
{
    auto const field = Add<UI_TextEdit>(*c, {5, 5, 100, 20});
    desk.Run();
    Click(*field);
    desk.Type(L"apart");
    // C goes to another parent in the middle of the switch that hides it. It has to be visible
    // there, and A still comes to the front as asked.
    field->NotifyWhenChanged(Callback([&] { content->ChildPushBack(c); }));
    tabs->BringTabToFront(0);
    EXPECT_TRUE(c->UI_IsShown());
    EXPECT_EQ(GetShownPages(), L"A");
}

TEST_F(UI_TabContainerTest, AFieldMayMoveItsPageWhileAnotherOneComes)
{
    auto const field = Add<UI_TextEdit>(*c, {5, 5, 100, 20});
    desk.Run();
    Click(*field);
    desk.Type(L"A new name");
    // C moves to 0 while D is coming in at 1: A, B, C becomes C, A, B, and D then takes place 1 of
    // that. Had D gone in first, the result would be C, A, D, B.
    field->NotifyWhenChanged(Callback([&] { tabs->AddTab(c, 0); })); // in the order of names
    boost::intrusive_ptr<UI_TabView> const d(new UI_TabView);
    d->SetName(L"D");
    tabs->AddTab(d, 1);
    // Labels come from the well and names from the pages, two lists that have to keep the same
    // order.
    std::wstring names, pages;
    for (std::size_t i = 0; i < tabs->GetTabCount(); ++i) {
        names += tabs->GetTabWell()->GetTabItem(i)->GetText();
        pages += tabs->GetTabView(i)->GetName();
    }
    EXPECT_EQ(names, L"CDAB");
    EXPECT_EQ(pages, names);
    EXPECT_EQ(GetShownPages(), L"D");
}

TEST_F(UI_TabContainerTest, KeysWorkTheTabs)
{
    auto const focus = [&](unsigned long long index) {
        UI_TabItem& tab = *tabs->GetTabWell()->GetTabItem(index);
        tab.SetWantsKeyboardFocus(true);
        tab.UI_GainKeyboardFocus(ui::kFocusRestored);
        return GetPicture();
    };
    auto const first = focus(0);
    EXPECT_NE(first, focus(1)) << "people see where they are";
    // The focus is on tab 1, but the keys count from the page in front. That is C, the last one,
    // so Right goes around to A and then on to B.
    for (wchar_t const* const page : {L"A", L"B"}) {
        desk.Press(VK_RIGHT);
        EXPECT_EQ(GetShownPages(), page);
    }
    // A key has to ask the owner just as a press does, so a refusal keeps B.
    OnRequest([](std::size_t) { return false; });
    desk.Press(VK_RIGHT);
    EXPECT_EQ(GetShownPages(), L"B");
}

// Such as one that has nothing to show
TEST_F(UI_TabContainerTest, KeysStayWhereTheyAreWhenAPageSendsPeopleBack)
{
    struct Page : UI_TabView {
        void UI_Show(bool show) override
        {
            UI_TabView::UI_Show(show);
            if (show && panel)
                panel->BringTabToFront(0);
        }
        UI_TabContainer* panel = nullptr;
    };
    boost::intrusive_ptr<Page> const page(new Page);
    tabs->AddTab(page);
    ClickTab(0);
    // Set once the page has been added and hidden again, as it would otherwise send people to A
    // while it is being added.
    page->panel = tabs.get();
    // The page brings A to the front from within its own UI_Show, so the focus must not go on to
    // the page whose tab was pressed.
    ClickTab(3);
    EXPECT_EQ(GetShownPages(), L"A");
    EXPECT_NE(tabs->GetFocusedTabView(), page);
}

TEST_F(UI_TabContainerTest, TheTabKeyReachesTheTabsAlsoWhileTheFrontOneIsDisabled)
{
    UI_TabWell& well = *tabs->GetTabWell();
    for (unsigned long long i = 0; i < 3; ++i)
        well.GetTabItem(i)->SetWantsKeyboardFocus(true);
    auto const beside = Show(new UI_TextButton, {0, 0, 40, 20});
    beside->SetWantsKeyboardFocus(true);
    tabs->BringTabToFront(1);
    // The three tabs are one stop: Tab from the button reaches the front one, and the next Tab
    // leaves them. After the first round tab 1 is disabled while still selected, so tab 0 has to
    // stand in for it.
    for (unsigned long long const stop : {1, 0}) {
        beside->UI_GainKeyboardFocus(ui::kFocusRestored);
        desk.Press(VK_TAB);
        EXPECT_TRUE(well.GetTabItem(stop)->UI_HasKeyboardFocus(true));
        desk.Press(VK_TAB);
        EXPECT_TRUE(beside->UI_HasKeyboardFocus(true));
        well.GetTabItem(1)->SetDisabled(true); // what is selected now has no such page
    }
}

TEST_F(UI_TabContainerTest, TheWheelOverItsTabsScrollsTheViewAround)
{
    auto const around = Show(new UI_ScrollView, {0, 0, 400, 300});
    around->GetContentView()->ChildPushBack(tabs);
    // 1000 high in a view of 300, so there is something to scroll when the strip lets the wheel
    // pass.
    around->SetContentRectF({0, 0, 380, 1000});
    around->Update();
    MoveTo(*tabs->GetTabWell(), {20, 10});
    desk.Wheel(-1);
    EXPECT_GT(around->GetViewedContentRectF().Top(), 0);
}

TEST_F(UI_TabContainerTest, TabsFollowTheFontOfTheTheme)
{
    UI_TabWell& well = *tabs->GetTabWell();
    well.UpdateTabName(0, L"Illustration");
    float const before = well.GetLastTabRect().Right();
    UTF16String const font = ui::Theme::Get().GetFontName(0);
    // The theme is shared, so the second round puts its font back and also checks that the tabs
    // return to exactly their old width.
    for (auto const& name : {UTF16String(L"DejaVu Sans Mono"), font}) {
        ui::Theme::Get().SetFontName(0, name);
        ui::Theme::Get().NotifyThemeChanged();
        EXPECT_EQ(well.GetLastTabRect().Right() == before, name == font);
    }
}

// Also one that gets it only after the tabs
TEST_F(UI_TabContainerTest, TabsShowTheirWholeLabelsInAPanelWithAFontOfItsOwn)
{
    UI_TabWell& well = *tabs->GetTabWell();
    well.UpdateTabName(0, L"Illustration");
    float const before = well.GetLastTabRect().Right();
    auto const name = zylcore::utility::ImmutableString::CreateStatic("Panel with wide letters");
    // A clone, so that the wide font belongs to the panel with this name and the general theme
    // stays as it is.
    auto const theme = ui::Theme::Get().Clone();
    theme->SetFontName(0, L"DejaVu Sans Mono");
    ui::Theme::RegisterTheme(name, theme);
    content->SetThemeName(name, /*updateChildren=*/true);
    float const wide = well.GetLastTabRect().Right();
    EXPECT_GT(wide, before);

    // Leaving the panel and coming back changes which theme applies, so a new parent alone has to
    // make the tabs measure their labels again.
    boost::intrusive_ptr<UI_TabContainer> const kept = tabs;
    content->ChildRemove(kept);
    EXPECT_EQ(well.GetLastTabRect().Right(), before);
    content->ChildPushBack(kept);
    EXPECT_EQ(well.GetLastTabRect().Right(), wide);
}

TEST_F(UI_TabContainerTest, TabsFollowTheScaleOfTheInterface)
{
    wchar_t const name[] = L"Illustrations with little tiles";
    AddPage(name);
    manager.SetScaleMatrix({{0, 0}, {2, 2}}); // at which texts are narrower
    // Made after the scale has changed, so it measures at that scale from the start. Sizes are
    // compared and not places, as its tab is the first one here and the fourth in the container.
    boost::intrusive_ptr<UI_TabWell> const fresh(new UI_TabWell(nullptr, /*showFlyout=*/false));
    fresh->AddTab(0, name, /*canClose=*/false, /*showGripper=*/false, /*tabless=*/false);
    EXPECT_EQ(tabs->GetTabWell()->GetLastTabRect().GetSize(), fresh->GetLastTabRect().GetSize());
}

TEST_F(UI_TabContainerTest, ALineGoesAroundThePages)
{
    tabs->UI_SetLocalRectF({10, 10, 300, 200});
    auto const picture = desk.GetScreenshot(window.GetPlatformWindow());
    unsigned const line = ui::ToPixel(tabs->GetThemeColor(ui::kColorPanelEdge));
    // The panel covers 10 to 309 across and 10 to 209 down. The line takes the outermost pixel, so
    // the one next to it must have another colour.
    struct {
        char const* name;
        int x, y;
        bool isLine;
    } const cases[] = {
        {"left", 10, 100, true},
        {"beside it", 11, 100, false},
        {"right", 309, 100, true},
        {"before it", 308, 100, false},
        {"outside", 310, 100, false},
        {"bottom", 150, 209, true},
        {"above it", 150, 208, false},
        {"corner", 309, 209, true},
    };
    for (auto const& p : cases)
        EXPECT_EQ(picture.At(p.x, p.y) == line, p.isLine) << p.name;
}

TEST_F(UI_TabContainerTest, TheLineIsSharpBetweenWholeScales)
{
    SetScale(*tabs, 1.5f);
    tabs->UI_SetLocalRectF({10, 10, 200, 100});
    auto const picture = desk.GetScreenshot(window.GetPlatformWindow());
    unsigned const line = ui::ToPixel(tabs->GetThemeColor(ui::kColorPanelEdge));
    std::vector<int> lines;
    // A unit is 1.5 pixels here, and plain scaling would smear the line over two columns. What
    // differs from the background at 0 has to be the pure colour, in just one column on each side.
    for (int x = 1; x < 350; ++x) {
        if (picture.At(x, 100) != picture.At(0, 100)) {
            EXPECT_EQ(picture.At(x, 100), line) << x;
            lines.push_back(x);
        }
    }
    EXPECT_THAT(lines, ElementsAre(16, 313));
}

TEST_F(UI_TabContainerTest, TheOwnerMayCloseWhatIsPressed)
{
    auto const close = [this](std::size_t index) {
        // Page and tab share the index, so the page is looked up before its tab is taken out.
        tabs->GetTabViewContainer()->ChildRemove(tabs->GetTabView(index));
        tabs->GetTabWell()->RemoveTab(index);
    };
    OnRequest([&](std::size_t index) {
        close(index);
        return true;
    });
    ClickTab(1);
    EXPECT_EQ(GetShownPages(), L"C");
    // With B closed, the tabs are A and C, and the press is on C at 1. Closing A moves C to 0
    // before the answer is given, so the index from the press no longer fits.
    OnRequest([&](std::size_t) {
        close(0);
        return true;
    });
    ClickTab(1); // the tab moves before it comes to the front
    EXPECT_EQ(GetShownPages(), L"C");

    tabs->AddTab(a);
    OnRequest([&](std::size_t) {
        // A container that was hidden during the request must not get the focus once the answer is
        // there.
        tabs->UI_Show(false);
        return true;
    });
    ClickTab(0);
    EXPECT_EQ(tabs->GetFocusedTabView(), nullptr);
    tabs->UI_Show(true);

    // The container loses its parent and the test's reference while it waits for the answer, so
    // the rest of the press has to cope with its end.
    OnRequest([&](std::size_t) {
        content->DeleteChildren();
        tabs = nullptr;
        return true;
    });
    ClickTab(0);
    EXPECT_EQ(tabs, nullptr);
}

TEST_F(UI_TabContainerTest, TheOwnerMayCloseTheWindow)
{
    OnRequest([&](std::size_t) {
        // The window ends in the middle of the press. The nodes outlive it, and the switch to A is
        // still carried out.
        DestroyWindow(window.GetPlatformWindow());
        return true;
    });
    ClickTab(0);
    EXPECT_EQ(GetShownPages(), L"A");
}

TEST_F(UI_TabContainerTest, AKeptWellOutlivesItsContainer)
{
    boost::intrusive_ptr<UI_TabWell> const well = tabs->GetTabWell();
    content->DeleteChildren();
    tabs = nullptr;
    content->ChildPushBack(well);
    // There is nothing to compare here: the test is that a press and a switch come back although
    // the container the tabs belonged to is gone.
    Click(*well->GetTabItem(0));
    well->SetFrontmost(0);
}

TEST_F(UI_TabContainerTest, APageHearsOnceThatItIsShownOrHidden)
{
    struct Page : UI_TabView {
        explicit Page(std::vector<std::string>& itsHeard)
            : heard(itsHeard)
        {
        }
        void UI_Show(bool show) override
        {
            // A, B and C come first, so the new pages have the indexes 3, 4 and 5, and 5 is in
            // front before the switch. Page 4 is hidden before and after, so it must hear nothing.
            // The order of the other two calls is left open.
            heard.push_back(std::to_string(UI_GetIndex()) + (show ? " shown" : " hidden"));
            UI_TabView::UI_Show(show);
        }
        std::vector<std::string>& heard;
    };
    for (int i = 0; i < 3; ++i)
        tabs->AddTab(new Page(heard));
    PopHeard();
    tabs->BringTabToFront(3);
    EXPECT_THAT(PopHeard(), ::testing::UnorderedElementsAre("3 shown", "5 hidden"));
}

TEST_F(UI_TabContainerTest, TheTabsStayWhereAHostHasPutThem)
{
    RectT<float> const place(0, 0, 300, 42);
    tabs->GetTabWell()->UI_SetLocalRectF(place);
    // So many tabs do not fit into 300, which would change the height of a strip that the
    // container places itself.
    for (int i = 0; i < 10; ++i)
        AddPage(L"Illustration");
    EXPECT_EQ(tabs->GetTabWell()->UI_GetLocalRectF(true), place);
}

// Such as to hear of the close boxes
TEST_F(UI_TabContainerTest, AHostMayPutInAWellOfItsOwn)
{
    // The callback reads the tabs member when it is called, so it reaches the container made
    // further down although the well is made first.
    boost::intrusive_ptr<UI_TabWell> const own(
        new UI_TabWell(Callback([&](TabItemAction action, int index, RectT<Long32> const* rect) {
            auto const tab = static_cast<std::size_t>(index);
            // Closing is up to the host; the other actions go on to the container, which asks the
            // request function and switches.
            if (action != kTabItemAction_Close)
                return tabs->HandleTabItemAction(action, tab, rect);
            tabs->GetTabViewContainer()->ChildRemove(tabs->GetTabView(tab));
            tabs->GetTabWell()->RemoveTab(tab);
        }),
            /*showFlyout=*/false));
    tabs = Show(new UI_TabContainer, {50, 50, 300, 200});
    own->UI_Show(true);
    // The new well takes the place of the old one as the first child, and the container is then
    // told to look at its children again. Pages are added after that, so that their tabs go into
    // this well.
    tabs->ChildRemove(tabs->GetTabWell());
    tabs->ChildInsert(0, own);
    tabs->UpdateForTabContainerChanges();
    AddPage(L"D");
    auto const e = AddPage(L"E");
    EXPECT_EQ(own->GetTabsContainer()->ChildSize(), 2u);
    EXPECT_EQ(GetShownPages(), L"E");
    ClickTab(0);
    EXPECT_EQ(GetShownPages(), L"D");
    tabs->HandleTabItemAction(kTabItemAction_Select, 1, nullptr); // by a key of the program
    EXPECT_EQ(tabs->GetFocusedTabView(), e.get());

    OnRequest([](std::size_t) { return false; });
    own->GetTabItem(1)->SetWantsKeyboardFocus(true);
    own->GetTabItem(1)->UI_GainKeyboardFocus(ui::kFocusRestored);
    desk.Press(VK_LEFT);
    EXPECT_EQ(GetShownPages(), L"E") << "the owner is asked, as by a press";

    // The host has not placed this well itself, so the container still gives it the height it asks
    // for, 27 when the tabs overflow.
    own->UpdateTabName(0, L"A name that is too long for all of them to fit beside each other");
    EXPECT_EQ(own->UI_GetLocalRectF(false).Height(), own->GetTabWellHeight(0));
    EXPECT_EQ(own->GetTabWellHeight(0), 27);

    // The focus is still on the tab of E, so Delete reaches the host's callback and removes it.
    // Tab 0 is made to want the focus, which has to pass to it when its neighbour goes.
    own->SetCanClose(1, true);
    own->GetTabItem(0)->SetWantsKeyboardFocus(true);
    desk.Press(VK_DELETE);
    EXPECT_EQ(GetShownPages(), L"D");
    EXPECT_TRUE(own->GetTabItem(0)->UI_HasKeyboardFocus(true));
}

} // namespace zylui::controls
