/*
 * Works a tab well through a simulated desktop and checks which tab is in front, what the owner is
 * told, and where the tabs, the flyout and the scroll bar lie. The fixture writes each call to the
 * owner into heard and then runs onAction, with which a test plays an owner that answers, closes
 * tabs or throws. PopHeard empties the record, so tests call it after their setup. The wheel only
 * asks, and the front changes when the owner calls SetFrontmost; arrow keys change it at once.
 */
#include "zylui/containers/UI_TabWell.h"

#include "support/TabWellTest.h"
#include "zylui/containers/UI_SingleTab.h"
#include "zylui/containers/UI_TabWellFlyout.h"
#include "zylui/containers/UI_TabWellFlyoutButton.h"
#include "zylui/sliders/UI_TabSlider.h"

namespace zylui::controls {

using ::testing::Contains;
using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::IsEmpty;
using ::testing::Not;
using ui::UI_Node;

namespace {

class UI_TabWellTest : public TabWellTest {
protected:
    boost::intrusive_ptr<UI_TabItem> AddTab(
        unsigned long long index, wchar_t const* name, bool tabless = false)
    {
        return well->AddTab(index, name, /*canClose=*/true, /*showGripper=*/false, tabless);
    }

    // The labels, with the front tab in brackets
    std::wstring AsText() const
    {
        std::wstring text;
        // Goes from the last tab to the first and puts each before the text, so that the last one
        // gets no space behind it. The unsigned index is compared before it is lowered, which also
        // ends the loop at once for an empty well.
        for (auto i = well->GetTabsContainer()->ChildSize(); i-- > 0;) {
            UI_TabItem const& tab = *well->GetTabItem(i);
            // Calling AsText is a check in itself: the flag of each tab has to agree with the
            // index that the well gives, and -1 agrees with none.
            EXPECT_EQ(tab.IsFrontmost(), well->GetFrontmost() == static_cast<long long>(i));
            text = (tab.IsFrontmost() ? L'[' + tab.GetText() + L']' : tab.GetText())
                + (text.empty() ? L"" : L" ") + text;
        }
        return text;
    }

    // In the well's coordinates
    RectT<float> GetArea(UI_Node const& node) const
    {
        RectT<float> rect = node.UI_GetLocalRectF(false);
        UI_Node::UI_GetSelfToSpecificParentMatrix(node, well.get()).Transform(rect);
        return rect;
    }
    bool IsInView(unsigned long long tab) const
    {
        RectT<float> const area = GetArea(*well->GetTabItem(tab));
        // The flyout lies over the tabs, so the visible part ends at its left edge and not at that
        // of the well.
        return area.Left() >= 0 && area.Right() <= GetArea(*well->GetFlyout()).Left();
    }
};

} // namespace

TEST_F(UI_TabWellTest, KeysCloseATabAndOpenItsMenu)
{
    auto const tab = AddTab(0, L"Effects");
    tab->SetWantsKeyboardFocus(true);
    well->SetFrontmost(0);
    tab->UI_GainKeyboardFocus(ui::kFocusAdvance);
    PopHeard();
    desk.Press(VK_DELETE);
    desk.Press(VK_APPS);
    desk.Press(VK_DOWN, {VK_MENU});
    EXPECT_THAT(PopHeard(), ElementsAre("close 0", "open menu of 0", "open menu of 0"));
    well->SetMultitab(0, true);
    desk.Press(VK_SPACE);
    EXPECT_THAT(PopHeard(), ElementsAre("choose view of 0"));

    // When the owner closes it, the keys go on with the one in front.
    AddTab(1, L"Audio")->SetWantsKeyboardFocus(true);
    // The tab is removed in the middle of its own key press. Audio moves from index 1 to 0 and has
    // to take over the focus.
    onAction = [this](TabItemAction action, int index) {
        if (action == kTabItemAction_Close)
            well->RemoveTab(index);
    };
    desk.Press(VK_DELETE);
    EXPECT_TRUE(well->GetTabItem(0)->UI_HasKeyboardFocus(false));
}

TEST_F(UI_TabWellTest, ChangesKeepOneTabInFrontAndTellTheOwner)
{
    // Goes past RemoveTab to the container itself. The owner then hears nothing, and a front tab
    // taken out in this way leaves none in front.
    auto const takeOut = [&](std::size_t index) {
        well->GetTabsContainer()->ChildRemove(well->GetTabItem(index));
    };
    struct {
        char const* name;
        long long front;
        std::function<void()> change;
        wchar_t const* after;
        // Indices are those after the change. When D is added before the others, C goes from 2 to
        // 3 and loses the front, and A, now at 1, gets it. When A is removed with C in front, the
        // owner hears "show 1" although C stays in front, as its index fell from 2 to 1.
        std::vector<std::string> heard;
    } const cases[] = {
        {"added at the end", 0, [&] { AddTab(3, L"D"); }, L"[A] B C D", {}},
        {"added before it", 2, [&] { AddTab(0, L"D"); }, L"D [A] B C", {"hide 3", "show 1"}},
        {"removed in the middle", 1, [&] { well->RemoveTab(1); }, L"A [C]", {"show 1"}},
        {"removed at the end", 2, [&] { well->RemoveTab(2); }, L"A [B]", {"show 1"}},
        {"another before it removed", 2, [&] { well->RemoveTab(0); }, L"B [C]", {"show 1"}},
        {"another behind it removed", 0, [&] { well->RemoveTab(1); }, L"[A] C", {}},
        {"taken out of the container", 1, [&] { takeOut(1); }, L"A C", {}},
        {"another before it taken out", 2, [&] { takeOut(0); }, L"B [C]", {}},
        {"moved itself", 0, [&] { well->MoveTab(0, 2); }, L"B C [A]", {}},
        {"another moved past it", 1, [&] { well->MoveTab(2, 0); }, L"C A [B]", {}},
        {"replaced", 0, [&] { well->SetFrontmost(2); }, L"A B [C]", {"show 2", "hide 0"}},
        {"cleared", 1, [&] { well->SetFrontmost(-1); }, L"A B C", {"hide 1"}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        while (well->GetTabsContainer()->ChildSize() > 0)
            well->RemoveTab(0);
        AddTabs({L"A", L"B", L"C"});
        well->SetFrontmost(c.front);
        PopHeard();
        c.change();
        EXPECT_EQ(AsText(), c.after);
        EXPECT_EQ(PopHeard(), c.heard);
    }
    // One past the last tab is refused, and the state that the last case left, with none in front,
    // has to survive the throw.
    EXPECT_ANY_THROW(well->SetFrontmost(3));
    EXPECT_EQ(AsText(), L"A B C");
}

TEST_F(UI_TabWellTest, TabsStandSideBySideAndFollowChangesOfTheOthers)
{
    // Each tab has to begin 1 after the right edge of the one before it, so a single stale frame
    // after a rename or a move fails. The frames are relative to the container, which is what
    // moves when the tabs scroll.
    auto const check = [&](float left) {
        for (unsigned long long i = 0; i < 3; ++i) {
            RectT<float> const frame = well->GetTabItem(i)->UI_GetLocalRectF(true);
            EXPECT_EQ(frame.Left(), left);
            EXPECT_EQ(frame.Height(), 21);
            left = frame.Right() + 1;
        }
    };
    AddTabs({L"Edit", L"Colour", L"Audio"});
    check(0);
    well->UpdateTabName(0, L"Edit with a much longer name");
    check(0);
    well->UpdateTabColor(1, {0.5f, 1});
    check(0);
    well->MoveTab(2, 0);
    check(0);
    well->SetTabMargin(10);
    check(10);
}

TEST_F(UI_TabWellTest, TheWheelAsksForTheTabsBesideTheFrontOne)
{
    MoveTo(*well, {200, 10});
    desk.Wheel(-1);
    EXPECT_THAT(PopHeard(), IsEmpty());
    AddTabs({L"A", L"B", L"C"});
    well->SetFrontmost(1);
    PopHeard();
    desk.Wheel(1);
    EXPECT_EQ(place, RectT<Long32>(200, 10, 0, 0));
    // A turn of five asks for no more than a neighbour: from 1 the owner hears 2 and then 0, not 6
    // or -4.
    desk.Wheel(5);
    desk.Wheel(-5);
    // With its right neighbour disabled the well asks for 1, the tab that is in front already.
    // Once the well itself is disabled it asks for nothing, so five turns leave four entries.
    well->GetTabItem(2)->SetDisabled(true);
    desk.Wheel(1);
    well->UI_SetDisabled(true);
    desk.Wheel(1);
    EXPECT_THAT(heard, ElementsAre("wheel to 2", "wheel to 2", "wheel to 0", "wheel to 1"));
    EXPECT_EQ(AsText(), L"A [B] C"); // the owner decides
}

TEST_F(UI_TabWellTest, ArrowKeysGoRoundFromTheTabWithTheFocus)
{
    AddTabs({L"A", L"B", L"C"});
    well->GetTabItem(0)->SetWantsKeyboardFocus(true);
    well->GetTabItem(0)->UI_GainKeyboardFocus(ui::kFocusRestored);
    struct {
        // The step counts from the front tab and wraps: from C, right goes to A. With none in
        // front, left takes the last tab and right the first. Up changes nothing.
        long long front;
        int key;
        wchar_t const* after;
    } const cases[] = {
        {0, VK_RIGHT, L"A [B] C"},
        {2, VK_RIGHT, L"[A] B C"},
        {0, VK_LEFT, L"A B [C]"},
        {-1, VK_LEFT, L"A B [C]"},
        {-1, VK_RIGHT, L"[A] B C"},
        {1, VK_UP, L"A [B] C"},
    };
    for (auto const& c : cases) {
        well->SetFrontmost(c.front);
        PopHeard();
        desk.Press(c.key);
        EXPECT_EQ(AsText(), c.after);
        EXPECT_THAT(PopHeard(), Not(Contains(HasSubstr("select")))) << "of no press, as for a drag";
    }

    well->GetTabItem(1)->SetDisabled(true);
    // The last row above left B in front, and B is now disabled. Right goes from it to C; left
    // then has to pass over B to reach A.
    for (auto const& [key, after] : {std::pair(VK_RIGHT, L"A B [C]"), {VK_LEFT, L"[A] B C"}}) {
        desk.Press(key);
        EXPECT_EQ(AsText(), after) << "past the one that nobody can press";
    }

    onAction = [&](TabItemAction action, int index) {
        if (action == kTabItemAction_Select)
            well->SetFrontmost(index);
    };
    well->GetTabItem(2)->SetWantsKeyboardFocus(true);
    Click(*well->GetTabItem(2));
    EXPECT_TRUE(well->GetTabItem(2)->UI_HasKeyboardFocus(/*leafOnly=*/false));
}

TEST_F(UI_TabWellTest, TabsThatDoNotFitScroll)
{
    AddTabs({L"A tab with a name", L"A tab with a name", L"A tab with a name"});
    EXPECT_FALSE(well->GetTabScrollbar()->UI_IsShown());
    // Zero is no width here, for three tabs would not fit into it and the answer would be 27. It
    // asks about the well as it is.
    EXPECT_EQ(well->GetTabWellHeight(0), 21);
    AddTabs({L"A tab with a name", L"A tab with a name", L"A tab with a name"});
    EXPECT_TRUE(well->GetTabScrollbar()->UI_IsShown());
    // A tab needs 21 and the bar above it 6, which is also why the tabs begin at y 6 further down.
    EXPECT_EQ(well->GetTabWellHeight(0), 27);
    EXPECT_EQ(well->GetTabWellHeight(2000), 21);
    EXPECT_EQ(well->GetTabWellHeight(100), 27);

    well->UI_SetLocalRectF({0, 0, 400, 27});
    EXPECT_EQ(GetArea(*well->GetTabItem(0)).GetOrigin(), PointT<float>(0, 6));

    // Whatever is in front lies free, with its close box.
    PopHeard();
    // The order jumps between the ends so that the tabs have to scroll both ways. The owner does
    // not act on the close requests, so all six tabs stay. A click 6 from the right edge would
    // meet the flyout if the tab were partly covered.
    for (int const tab : {5, 0, 3, 4, 1}) {
        SCOPED_TRACE(tab);
        well->SetFrontmost(tab);
        PopHeard();
        EXPECT_TRUE(IsInView(static_cast<unsigned long long>(tab)));
        UI_TabItem const& item = *well->GetTabItem(static_cast<unsigned long long>(tab));
        Click(item, {item.UI_GetLocalRectF(false).Right() - 6, 10});
        EXPECT_THAT(heard, ElementsAre("close " + std::to_string(tab)));
    }

    well->SetFrontmost(0);
    float const right = GetArea(*well->GetTabItem(2)).Right();
    // The flyout is 39 wide at this height. A well that ends 10 past the tab thus leaves the last
    // 29 of it covered, close box included.
    well->UI_SetLocalRectF({0, 0, right + 10, 27}); // the flyout covers a part of the third tab
    well->SetFrontmost(2);
    EXPECT_TRUE(IsInView(2));
    well->UI_SetLocalRectF({0, 0, 400, 27});

    // The bar moves the tabs.
    well->SetFrontmost(5);
    auto const& bar = *well->GetTabScrollbar();
    desk.Drag(OnScreen(bar, {390, 3}), OnScreen(bar, {0, 3}));
    EXPECT_EQ(GetArea(*well->GetTabItem(0)).Left(), 0);

    // It stays at the end of the tabs while there is more room.
    well->SetFrontmost(0);
    // Tab 5 was still in front after the drag, so the detour by 0 makes this a real change that
    // scrolls to the end again.
    well->SetFrontmost(5);
    well->UI_SetLocalRectF({0, 0, 440, 27});
    EXPECT_EQ(GetArea(*well->GetTabItem(5)).Right(), GetArea(*well->GetFlyout()).Left());
    well->UI_SetLocalRectF({0, 0, 2000, 27});
    EXPECT_EQ(GetArea(*well->GetTabItem(0)).Left(), 0);
    EXPECT_FALSE(well->GetTabScrollbar()->UI_IsShown());

    well->SetAllowScrollie(false);
    // With scrolling forbidden the bar stays hidden although the tabs do not fit, and they keep
    // their 21 instead of growing with a well of 42.
    well->UI_SetLocalRectF({0, 0, 200, 42});
    EXPECT_FALSE(well->GetTabScrollbar()->UI_IsShown());
    EXPECT_EQ(GetArea(*well->GetTabItem(0)).Height(), 21);
}

TEST_F(UI_TabWellTest, ItsScrollBarIsDraggedThoughItIsFilledAnewWhileDisabled)
{
    well->UI_SetLocalRectF({0, 0, 200, 27});
    // With auto this is an initializer_list, whose array lives as long as names does. It can
    // therefore be passed to AddTabs and still be indexed further down.
    auto const names = {L"Effects", L"Project files", L"Timeline", L"Info", L"Audio tracks"};
    AddTabs(names);
    auto const& bar = *well->GetTabScrollbar();
    MoveTo(bar, {10, 3});
    desk.Hold(VK_LBUTTON);
    well->UI_SetDisabled(true);
    // For a moment there is nothing to scroll, yet the bar has to keep the drag that began at 10,
    // so that the move to 190 scrolls the new tabs.
    while (well->GetTabsContainer()->ChildSize() > 0)
        well->RemoveTab(0);
    for (std::size_t i = 0; i < names.size(); ++i)
        AddTab(i, names.begin()[i]);
    well->UI_SetDisabled(false);
    MoveTo(bar, {190, 3});
    desk.Release(VK_LBUTTON);
    EXPECT_LT(GetArea(*well->GetTabItem(0)).Left(), 0);
}

TEST_F(UI_TabWellTest, TheFrontTabComesIntoViewWithEachOtherChange)
{
    well->UI_SetLocalRectF({0, 0, 200, 27});
    AddTabs({L"Effects", L"Project files", L"Timeline", L"Info", L"Audio tracks"});
    well->SetFrontmost(0);
    auto const& bar = *well->GetTabScrollbar();
    // Scrolling by hand leaves tab 0 in front but out of sight. The check at the end makes sure
    // that the next step really starts from there.
    auto const scrollToEnd = [&] {
        desk.Advance(100);
        desk.Drag(OnScreen(bar, {10, 3}), OnScreen(bar, {190, 3}));
        desk.Advance(100);
        EXPECT_FALSE(IsInView(0));
    };
    scrollToEnd();
    well->RemoveTab(4);
    EXPECT_TRUE(IsInView(0));

    // People close it, and open it again later.
    scrollToEnd();
    // The front passes to another tab here. Run and Advance let that settle first, so the old
    // scroll position can't be what brings the new Effects tab into view.
    well->RemoveTab(0);
    desk.Run();
    desk.Advance(100);
    AddTab(0, L"Effects");
    well->SetFrontmost(0);
    EXPECT_TRUE(IsInView(0));
}

TEST_F(UI_TabWellTest, FillsItsHeightAtAnyScale)
{
    AddTabs({L"A", L"B"});
    struct {
        RectT<float> frame;
        // The height divided by what the well needs: 42 / 21 is 2 without the bar, 42 / 27 is
        // about 1.56 with it, and 10.5 / 21 is 0.5.
        float scale;
        // In the second case scale 2 would give the flyout 78 of the 130 and leave 52, too little
        // for the tabs. The bar lowers the scale to 1.56, which leaves about 69. If the bar were
        // hidden because the tabs now fit, the scale would rise and they would no longer fit.
        bool scrolls;
    } const cases[] = {
        {{0, 0, 400, 42}, 2, false},
        {{0, 0, 130, 42}, 42.f / 27, true}, // would fit beside the bar, which then stays
        {{0, 0, 130, 21}, 1, false},
        {{0, 0, 300, 10.5f}, 0.5f, false},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.frame.Width());
        well->UI_SetLocalRectF(c.frame);
        EXPECT_EQ(well->GetTabScrollbar()->UI_IsShown(), c.scrolls);
        RectT<float> const flyout = GetArea(*well->GetFlyout());
        EXPECT_FLOAT_EQ(flyout.Width(), 39 * c.scale);
        EXPECT_NEAR(flyout.Right(), c.frame.Width(), 0.001);
        EXPECT_NEAR(flyout.Bottom(), c.frame.Height(), 0.001);
        EXPECT_NEAR(GetArea(*well->GetTabItem(0)).Bottom(), c.frame.Height(), 0.001);
    }

    well->UI_SetLocalRectF({0, 0, 400, 42});
    well->SetTabMargin(10);
    // The margin is not scaled: it stays 10 although the tabs are drawn at twice their size.
    EXPECT_EQ(GetArea(*well->GetTabItem(0)).Left(), 10);
    PopHeard();
    Click(*well, {390 - 60, 20});
    EXPECT_THAT(PopHeard(), ElementsAre("open menu of 0"));
    EXPECT_EQ(place,
        RectToWholePixels(GetArea(*well->GetFlyout()->GetTabWellFlyoutButton()),
            zylcore::geom::PixelRounding::kNearest));
}

// In a well as low as its tabs, which the bar would make smaller
TEST_F(UI_TabWellTest, AScrollBarShowsOnlyWhereThereIsSomethingToScroll)
{
    AddTabs({L"Rushes", L"Effects", L"Sound"});
    float last = 0;
    // At each width either the bar shows and has something to scroll, or it is hidden and the last
    // tab ends before the flyout. last carries the height over from the narrower well, since more
    // room must never make the tabs lower.
    for (float width = 100; width < 400; width += 10) {
        SCOPED_TRACE(width);
        well->UI_SetLocalRectF({0, 0, width, 21});
        UI_TabSlider const& bar = *well->GetTabScrollbar();
        float const end = GetArea(*well->GetTabItem(2)).Right();
        bool const fits = end <= GetArea(*well->GetFlyout()).Left() + 0.01f;
        EXPECT_TRUE(bar.UI_IsShown() ? bar.IsScrollable() : fits);
        RectT<float> const tab = GetArea(*well->GetTabItem(0));
        EXPECT_FLOAT_EQ(tab.Bottom(), 21);
        EXPECT_GE(tab.Height(), last);
        last = tab.Height();
    }
    EXPECT_EQ(last, 21);
}

TEST_F(UI_TabWellTest, ScrolledTabsStayThoughTheOwnerSetsTheMarginThatTheyHave)
{
    AddTabs({L"Effects", L"Info", L"Colour", L"Markers", L"History"});
    well->SetFrontmost(0);
    well->UI_SetLocalRectF({0, 0, 200, 27});
    well->SetTabMargin(5);
    Click(*well, {198, 1}); // the bar above the tabs
    desk.Advance(1000);
    float const left = well->GetTabsContainer()->UI_GetLocalRectF(true).Left();
    EXPECT_LT(left, 0);
    // The same margin again must not lay the tabs out from the start, which would bring the
    // container back from where it was scrolled to.
    well->SetTabMargin(5);
    desk.Run();
    EXPECT_EQ(well->GetTabsContainer()->UI_GetLocalRectF(true).Left(), left);
}

TEST_F(UI_TabWellTest, AMarginFromBeforeTheFirstSizeHolds)
{
    boost::intrusive_ptr<UI_TabWell> const fresh(new UI_TabWell(nullptr, false));
    // This well has no owner, no flyout and no size yet, so the margin has to be kept until a tab
    // is there to be placed by it.
    fresh->SetTabMargin(7);
    fresh->AddTab(0, L"A", false, false, false);
    EXPECT_EQ(fresh->GetTabItem(0)->UI_GetLocalRectF(true).Left(), 7);
}

TEST_F(UI_TabWellTest, ALoneTablessTabShowsAsAGripper)
{
    AddTab(0, L"A", /*tabless=*/true);
    EXPECT_EQ(well->GetTabWellHeight(0), 10);
    // Adding the tab changes the height that the well asks for, but the gripper takes over only
    // once the well is resized. The way back, when B is added, needs no resize.
    EXPECT_FALSE(well->GetSingleTab()->UI_IsShown());
    well->UI_SetLocalRectF({0, 0, 300, 20});
    EXPECT_EQ(GetArea(*well->GetSingleTab()), RectT<float>(0, 0, 300, 20));
    EXPECT_FALSE(well->GetTabsContainer()->UI_IsShown());
    EXPECT_FALSE(well->GetFlyout()->UI_IsShown());
    PopHeard();
    Click(*well, {150, 10});
    EXPECT_THAT(PopHeard(), ElementsAre("select 0"));

    AddTabs({L"B"}); // people can reach it at once
    Click(*well->GetTabItem(1));
    EXPECT_THAT(PopHeard(), ElementsAre("select 1"));
    EXPECT_FALSE(well->GetSingleTab()->UI_IsShown());

    boost::intrusive_ptr<UI_TabWell> const fresh(new UI_TabWell(nullptr, /*showFlyout=*/false));
    fresh->AddTab(0, L"A", false, false, /*tabless=*/true);
    Show(fresh.get(), {0, 100, 300, 20}); // twice as high as the gripper
    EXPECT_EQ(fresh->UI_GetMatrix().GetScaleX(), 2);
}

TEST_F(UI_TabWellTest, ListenersMayChangeOrRemoveWhatTheyHearOf)
{
    // SetFrontmost tells of the new front tab first and of the old one second, and each call may
    // change the well. So the second call depends on what is left: if A was removed there is
    // nobody to hide, and if A is in front again its "hide 0" is dropped. If C was removed, B
    // takes over with "show 1" before the "hide 0" of A.
    struct {
        char const* name;
        std::function<void(TabItemAction, int)> onAction;
        wchar_t const* after;
        std::vector<std::string> heard;
    } const cases[] = {
        {"the new front tab goes",
            [&](TabItemAction action, int index) {
                if (action == kTabItemAction_BecameFrontmost && index == 2)
                    well->RemoveTab(2);
            },
            L"A [B]", {"show 2", "show 1", "hide 0"}},
        {"the old one goes",
            [&](TabItemAction action, int index) {
                if (action == kTabItemAction_BecameFrontmost && index == 2)
                    well->RemoveTab(0);
            },
            L"B [C]", {"show 2", "show 1"}},
        {"back again",
            [&](TabItemAction action, int index) {
                if (action == kTabItemAction_BecameFrontmost && index == 2)
                    well->SetFrontmost(0);
            },
            L"[A] B C", {"show 2", "show 0", "hide 2"}},
        {"back later",
            [&](TabItemAction action, int index) {
                if (action == kTabItemAction_LostFrontmost && index == 0)
                    well->SetFrontmost(0);
            },
            L"[A] B C", {"show 2", "hide 0", "show 0", "hide 2"}},
        {"out of the window", [&](TabItemAction, int) { content->ChildRemove(well); }, L"A B [C]",
            {"show 2", "hide 0"}},
        {"the well dies",
            [&](TabItemAction, int) {
                // The well is still inside SetFrontmost and has "hide 0" to send after this, so it
                // has to outlast the reference that the test gives up here.
                content->ChildRemove(well);
                well = nullptr;
            },
            L"", {"show 2", "hide 0"}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        onAction = nullptr;
        content->DeleteChildren();
        // Each case gets a new well, as the one before may be detached or gone. onAction is
        // cleared first so that the last listener does not act on the tabs being added.
        well = Show(new TestWell(WriteActions(), true), {0, 0, 400, 21});
        AddTabs({L"A", L"B", L"C"});
        PopHeard();
        onAction = c.onAction;
        well->SetFrontmost(2);
        onAction = nullptr;
        EXPECT_EQ(well ? AsText() : L"", c.after);
        EXPECT_EQ(PopHeard(), c.heard);
    }

    well = Show(new TestWell(WriteActions(), true), {0, 0, 400, 21});
    AddTabs({L"A", L"B", L"C"});
    onAction = [](TabItemAction, int) { throw std::runtime_error("owner"); };
    // The front has changed before the owner is told, so the exception comes through while B stays
    // in front.
    EXPECT_THROW(well->SetFrontmost(1), std::runtime_error);
    EXPECT_EQ(AsText(), L"A [B] C");
}

// Such as those that people only looked into
TEST_F(UI_TabWellTest, TheOwnerMayCloseTabsWhileOneIsAdded)
{
    AddTabs({L"A", L"B", L"C"});
    well->SetFrontmost(2);
    onAction = [this](TabItemAction action, int) {
        // RemoveTab can call back into this lambda, so the size is read again before each removal.
        while (action == kTabItemAction_LostFrontmost && well->GetTabsContainer()->ChildSize() > 0)
            well->RemoveTab(0);
    };
    // D is meant for index 2, but the listener empties the well on the way. D still has to end up
    // in it, alone and in front.
    AddTab(2, L"D");
    EXPECT_EQ(AsText(), L"[D]");
}

TEST_F(UI_TabWellTest, AKeptTabOutlivesItsWell)
{
    AddTabs({L"A", L"B"});
    // One tab has left through RemoveTab and the other is still inside when the well goes; from
    // then on these pointers keep them alive.
    boost::intrusive_ptr<UI_TabItem> const kept = well->RemoveTab(1);
    boost::intrusive_ptr<UI_TabItem> const other = well->GetTabItem(0);
    content->ChildRemove(well);
    well = nullptr;
    for (auto const& tab : {kept, other}) {
        tab->UI_SetLocalRectF({0, 50, 60, 21});
        content->ChildPushBack(tab);
        // There is nothing to compare here: painting and clicking the tabs must simply work
        // without reaching back to their former well.
        desk.GetScreenshot(window.GetPlatformWindow());
        Click(*tab);
    }
}

TEST_F(UI_TabWellTest, ATabIsWhereItSaysAsSoonAsItIsInFront)
{
    well->UI_SetLocalRectF({0, 0, 200, 27});
    AddTabs({L"Effects", L"Rushes", L"Colour", L"Markers"});
    auto const tab = AddTab(4, L"History");
    well->SetFrontmost(4);
    // Read before anything is painted, so SetFrontmost has to be done with its scrolling when it
    // returns. If painting finished that work, the second reading would differ.
    RectT<Long32> const told = tab->GetGlobalGripperRect(); // an owner puts a field there
    GetPicture();
    EXPECT_EQ(told, tab->GetGlobalGripperRect());
}

TEST_F(UI_TabWellTest, TabsKeepTheWidthThatAHostGaveThemWhileTheWellIsResized)
{
    AddTabs({L"Edit", L"Colour"});
    // 121 is the width of 120 and the gap of 1, so these frames stand as the well would have set
    // them and only their width is the host's.
    for (int i = 0; i < 2; ++i)
        well->GetTabItem(unsigned(i))->UI_SetLocalRectF({float(i) * 121, 0, 120, 21});
    well->UI_SetLocalRectF({0, 0, 380, 21});
    EXPECT_EQ(well->GetTabItem(1)->UI_GetLocalRectF(true), RectT<float>(121, 0, 120, 21));
    well->UpdateTabName(0, L"Edit of the second day");
    EXPECT_EQ(well->GetTabItem(1)->UI_GetLocalRectF(true).Left(),
        well->GetTabItem(0)->UI_GetLocalRectF(true).Right() + UI_TabItem::GetTabSpacing());
}

TEST_F(UI_TabWellTest, AHostMayPutInAFlyoutOfItsOwn)
{
    boost::intrusive_ptr<UI_TabWellFlyout> const own(new UI_TabWellFlyout(WriteActions()));
    own->UI_Show(true);
    // The children are exchanged after the well was built, so it has to work with the flyout and
    // the bar that it has now, not with those it began with.
    well->ChildRemove(well->GetFlyout());
    well->ChildInsert(1, own);
    own->ChildRemove(own->GetTabWellFlyoutButton());
    // The button is given no callback. Its press reaches the owner through the flyout, which
    // therefore has to take on a button that is put in later.
    boost::intrusive_ptr<UI_TabWellFlyoutButton> const button(new UI_TabWellFlyoutButton);
    own->ChildInsert(0, button);
    well->UI_SetLocalRectF({0, 0, 300, 21});
    EXPECT_EQ(well->GetFlyout(), own.get());
    EXPECT_EQ(own->UI_GetLocalRectF(true), RectT<float>(261, 0, 39, 21));
    EXPECT_EQ(button->UI_GetLocalRectF(true), RectT<float>(2, 3, 23, 14));

    AddTabs({L"A tab with a name", L"A tab with a name", L"A tab with a name"});
    PopHeard();
    button->UI_Show(true);
    desk.Run();
    Click(*button);
    EXPECT_THAT(PopHeard(), ElementsAre("open menu of 0"));

    // The same goes for the bar: a drag on the new one has to move the tabs.
    well->ChildRemove(well->GetTabScrollbar());
    boost::intrusive_ptr<UI_TabSlider> const bar(new UI_TabSlider);
    well->ChildInsert(2, bar);
    well->UI_SetLocalRectF({0, 0, 200, 27});
    desk.Drag(OnScreen(*bar, {10, 3}), OnScreen(*bar, {190, 3}));
    EXPECT_LT(GetArea(*well->GetTabItem(0)).Left(), 0);
}

} // namespace zylui::controls
