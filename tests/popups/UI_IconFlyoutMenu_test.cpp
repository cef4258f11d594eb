/*
 * Tests a flyout menu from the outside: how rows are chosen, where the window opens, how long
 * menus scroll and what owners and subclasses may change. The fixture's callback writes down the
 * index with which the menu closes, -1 standing for no choice, and PopHeard hands over and clears
 * these notes. Fill gives the menu new rows and keeps them, so tests can find a row on the screen
 * by its index. Rows are 25 units high, from which most expected places follow, and a test fills
 * the menu before it calls DoFlyout.
 */
#include "zylui/popups/UI_IconFlyoutMenu.h"

#include "support/ControlTest.h"
#include "zylui/controls/BasicMenuItem.h"
#include "zylui/controls/UI_TextButton.h"
#include "zylui/popups/IconFlyoutMenuChangedMessage.h"
#include "zylui/popups/TextFlyoutMenuItem.h"
#include "zylui/themes/Theme.h"

namespace zylui::controls {

class UI_IconFlyoutMenuTest : public ControlTest {
protected:
    using Row = boost::intrusive_ptr<BasicFlyoutMenuItem>;
    using Heard = std::vector<std::string>;

    // Writes down which row it closes with.
    boost::intrusive_ptr<UI_IconFlyoutMenu> MakeMenu(bool useScrollBars = false)
    {
        // Writes into the fixture, so it works for each menu made here.
        auto const callback = Callback([this](IconFlyoutMenuChangedMessage* message) {
            heard.push_back(std::to_string(message->GetItemIndex()));
        });
        return new UI_IconFlyoutMenu(callback, manager.GetOSDrawSupplier(), content, useScrollBars);
    }

    // Rows of 25 units without a text are separators, "*" begins a selected one and "~" a disabled
    // one.
    void Fill(std::vector<UTF16String> const& texts)
    {
        // Drops the fixture's references to the former rows, so an index always means a row that
        // was given last.
        rows.clear();
        for (auto const& text : texts) {
            auto const& resources = *manager.GetResourceManager();
            auto const& images = *manager.GetDrawbotImageResourceCache();
            rows.push_back(text.empty() ? new TextFlyoutMenuItem(resources, images)
                                        : new TextFlyoutMenuItem(new BasicMenuItem(0, text, L""),
                                            text[0] == L'*', resources, images));
            rows.back()->SetItemHeight(25);
            if (text[0] == L'~')
                rows.back()->SetItemEnabled(false);
        }
        menu->AddButtons(rows);
    }
    // With selected below 0 no row is marked. Otherwise it has to be less than count, because the
    // text is replaced without a check.
    void FillWithRows(int count, int selected = -1)
    {
        std::vector<UTF16String> texts(static_cast<std::size_t>(count), L"Row");
        if (selected >= 0)
            texts[static_cast<std::size_t>(selected)] = L"*Row";
        Fill(texts);
    }

    // Where a row of the open menu lies on the screen
    RectT<Long32> GetPlace(std::size_t row) const
    {
        // Rounds the edges, not the size: at scale 1.5 a row from 162.5 to 200 becomes 163 with a
        // height of 37.
        return RectToWholePixels(rows[row]->UI_LocalToGlobalF(rows[row]->UI_GetLocalRectF(false)),
            zylcore::geom::PixelRounding::kNearest);
    }
    // A row that is cut or scrolled out of the window has a smaller intersection with it than its
    // own rectangle.
    bool IsWhole(std::size_t row) const
    {
        RectT<Long32> const place = GetPlace(row);
        return place.Intersection(menu->UI_GetGlobalStructureRect()) == place;
    }

    static constexpr RectT<float> kAnchor{100, 100, 80, 25};
    // A test that needs a scroll bar, another callback or another scale replaces this one.
    boost::intrusive_ptr<UI_IconFlyoutMenu> menu = MakeMenu();
    UI_IconFlyoutMenu::Rows rows;
};

// Choosing

TEST_F(UI_IconFlyoutMenuTest, IsUsedByKeys)
{
    // With A, a separator, a disabled B and C, the second Down skips 1 and 2 and lands on 3, and
    // Up from 0 goes round to 3. With a selected row the first Down stops on that row itself,
    // while Up goes to the one before it. Where no row can be chosen, Return closes the menu with
    // -1.
    struct {
        std::vector<UTF16String> rows;
        std::vector<int> keys;
        char const* closesWith;
    } const cases[] = {
        {{L"A", L"", L"~B", L"C"}, {VK_DOWN, VK_RETURN}, "0"},
        {{L"A", L"", L"~B", L"C"}, {VK_UP, VK_SPACE}, "3"},
        {{L"A", L"", L"~B", L"C"}, {VK_DOWN, VK_DOWN, VK_RETURN}, "3"},
        {{L"A", L"", L"~B", L"C"}, {VK_DOWN, VK_UP, VK_RETURN}, "3"},
        {{L"A", L"", L"~B", L"C"}, {VK_END, VK_DOWN, VK_RETURN}, "0"},
        {{L"A", L"*B", L"C"}, {VK_DOWN, VK_RETURN}, "1"},
        {{L"A", L"*B", L"C"}, {VK_UP, VK_RETURN}, "0"},
        {{L"", L"~A", L"B", L"C", L"~D"}, {VK_HOME, VK_RETURN}, "2"},
        {{L"", L"~A", L"B", L"C", L"~D"}, {VK_PRIOR, VK_RETURN}, "2"},
        {{L"", L"~A", L"B", L"C", L"~D"}, {VK_NEXT, VK_RETURN}, "3"},
        {{L"A"}, {VK_DOWN, VK_DOWN, VK_UP, VK_RETURN}, "0"},
        {{L"~A", L""}, {VK_DOWN, VK_UP, VK_HOME, VK_END, VK_RETURN}, "-1"},
        {{L"A"}, {VK_DOWN, 'X', VK_ESCAPE}, "-1"},
        {{L"A"}, {VK_DOWN, VK_TAB}, "-1"},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(&c - cases);
        Fill(c.rows);
        menu->DoFlyout(kAnchor);
        for (int const key : c.keys) {
            // Checked before each key, so a key that closes the menu too early is noticed.
            EXPECT_TRUE(menu->UI_IsShown());
            desk.Press(key);
        }
        EXPECT_EQ(PopHeard(), Heard{c.closesWith});
        EXPECT_FALSE(menu->UI_IsShown());
    }
}

TEST_F(UI_IconFlyoutMenuTest, IsUsedByTheMouse)
{
    Fill({L"A", L"", L"~B", L"C"});
    menu->EnableVerticalSeparator(true);
    menu->AddButtons(rows);
    menu->DoFlyout(kAnchor);
    // Neither the separator nor the disabled row may close the menu or tell anything; the click on
    // row 3 afterwards shows that it is still open.
    Click(*rows[1], {50, 2});
    Click(*rows[2]);
    EXPECT_EQ(PopHeard(), Heard{});
    Click(*rows[3], {20, 5}); // on the line between the columns
    EXPECT_EQ(PopHeard(), Heard{"3"});

    menu->DoFlyout(kAnchor);
    // Points at row 0, from where Down skips the separator and the disabled row and reaches 3.
    MoveTo(*rows[0], {5, 5});
    desk.Press(VK_DOWN); // goes on from there
    desk.Press(VK_RETURN);
    EXPECT_EQ(PopHeard(), Heard{"3"});
}

TEST_F(UI_IconFlyoutMenuTest, ClosesWhenTheUserTurnsElsewhere)
{
    Fill({L"A"});
    auto const button = Show(new UI_TextButton, {250, 200, 80, 24});
    button->NotifyWhenChanged(OnMessage("button"));
    menu->DoFlyout(kAnchor);
    // By default the press outside is used up by closing the menu, and the button does not hear of
    // it.
    Click(*button);
    EXPECT_EQ(PopHeard(), Heard{"-1"});

    // Now the press goes on to the button as well, after the menu has told that it closes.
    menu->ShouldIgnoreFirstOutsideClick(false);
    menu->DoFlyout(kAnchor);
    Click(*button);
    EXPECT_EQ(PopHeard(), (Heard{"-1", "button"}));

    menu->DoFlyout(kAnchor);
    desk.Wheel(1);
    EXPECT_EQ(PopHeard(), Heard{"-1"});

    menu->DoFlyout(kAnchor);
    // Closing is told once: coming back does not open the menu again, so leaving a second time has
    // nothing to close.
    desk.SwitchAway();
    desk.SwitchBack();
    desk.SwitchAway();
    EXPECT_EQ(PopHeard(), Heard{"-1"});
    desk.SwitchBack();
}

TEST_F(UI_IconFlyoutMenuTest, MayDieWhileItTells)
{
    // The callback gives up the fixture's reference while the menu is still in the middle of
    // telling, so the menu must not rely on it afterwards.
    menu = new UI_IconFlyoutMenu(Callback([this] { menu = nullptr; }), manager.GetOSDrawSupplier(),
        content, /*useScrollBars=*/false);
    Fill({L"A"});
    menu->DoFlyout(kAnchor);
    Click(*rows[0]);
    EXPECT_EQ(menu, nullptr);

    menu = MakeMenu();
    Fill({L"A"});
    menu->DoFlyout(kAnchor);
    MoveTo(*rows[0], {5, 5});
    // Dies while open and with a row highlighted. It must tell nothing, and its window must be
    // gone.
    menu = nullptr;
    EXPECT_EQ(PopHeard(), Heard{});
    // The point lies in what was row 0, which began at 125 beneath the anchor, so the panel has to
    // be found there again.
    EXPECT_EQ(WindowFromPoint({110, 130}), content->GetPlatformWindow());
}

TEST_F(UI_IconFlyoutMenuTest, MovesTheCheckMark)
{
    Fill({L"A", L"*B", L""});
    // Moves the mark from row 1 to row 0; -1 then takes it away altogether.
    menu->ReSetMenuItems(0);
    EXPECT_TRUE(rows[0]->IsSelected());
    EXPECT_FALSE(rows[1]->IsSelected());
    menu->ReSetMenuItems(-1);
    EXPECT_FALSE(rows[0]->IsSelected());
}

TEST_F(UI_IconFlyoutMenuTest, TakesOtherRows)
{
    Fill({L"A", L"B"});
    menu->DoFlyout(kAnchor);
    desk.Press(VK_END);
    PointT<Long32> const place = menu->UI_GetGlobalStructureRect().GetOrigin();
    // Given while the menu is open: the window keeps its corner and grows to 3 * 25 = 75. The
    // highlight on the former row 1 is dropped, so Return chooses nothing and tells -1.
    Fill({L"C", L"D", L"E"});
    EXPECT_EQ(menu->UI_GetGlobalStructureRect().GetOrigin(), place);
    EXPECT_EQ(menu->UI_GetGlobalStructureRect().Height(), 75);
    desk.Press(VK_RETURN);
    menu->DoFlyout(kAnchor);
    desk.Press(VK_END);
    desk.Press(VK_RETURN);
    EXPECT_EQ(PopHeard(), (Heard{"-1", "2"}));
}

// Its owner shows all again while people go through it.
TEST_F(UI_IconFlyoutMenuTest, KeysBeginAtTheTopOfRowsThatComeWhileItIsOpen)
{
    menu = MakeMenu();
    Fill({L"A", L"B", L"C", L"D"});
    menu->DoFlyout({10, 10, 50, 20});
    for (int i = 0; i < 2; ++i)
        desk.Press(VK_DOWN);
    // The highlight was on row 1. Carried over, it would make the next Down reach 2, but it has to
    // begin at 0.
    Fill({L"E", L"F", L"G"});
    desk.Press(VK_DOWN);
    desk.Press(VK_RETURN);
    EXPECT_EQ(PopHeard(), Heard{"0"});
}

// Keys must cope with having no row to go to, and Escape still tells -1.
TEST_F(UI_IconFlyoutMenuTest, OpensWithoutRows)
{
    Fill({});
    menu->DoFlyout(kAnchor);
    desk.Press(VK_DOWN);
    desk.Press(VK_ESCAPE);
    EXPECT_EQ(PopHeard(), Heard{"-1"});
}

TEST_F(UI_IconFlyoutMenuTest, HasTheThemeItIsGiven)
{
    auto const name = zylcore::utility::ImmutableString::CreateStatic("menu");
    // A copy is coloured, so the theme that other tests use stays as it is.
    auto const theme = ui::Theme::Get().Clone();
    theme->SetColor(ui::kColorFlyout, {1, 0, 0, 1});
    ui::Theme::RegisterTheme(name, theme);
    menu->SetThemeName(name, false);
    Fill({L"A", L""});
    menu->DoFlyout(kAnchor);
    auto const shot = desk.GetScreenshot(menu->GetPlatformWindow());
    // The colour is opaque red. The first row ends at 25, so the second point, at 28, lies on the
    // separator, which must have the menu's colour as well.
    EXPECT_EQ(shot.At(3, 3), 0xFFFF0000);
    EXPECT_EQ(shot.At(3, 28), 0xFFFF0000);
}

// Where it opens

TEST_F(UI_IconFlyoutMenuTest, FindsRoomOnTheScreen)
{
    // The further screens have negative coordinates, one above the main screen and one to its
    // left, and the menu must stay on the screen of its anchor.
    desk.SetScreens({{{0, 0, 1920, 1080}, {0, 0, 1920, 1080}, true, L""},
        {{0, -1000, 1920, 0}, {0, -1000, 1920, 0}, false, L""},
        {{-800, 0, 0, 600}, {-800, 0, 0, 600}, false, L""}});
    // Eight rows need 200. An anchor ending at 880 would bring the menu to exactly 1080, and that
    // already sends it above, to 660. With 60 rows the larger side is taken and the menu cut:
    // beneath 520 there are 560, against 500 above. Near the right edge 1910 - 120 gives 1790, and
    // an anchor that leaves the screen gives 1920 - 120.
    struct {
        char const* name;
        RectT<float> anchor;
        int rowCount;
        RectT<Long32> place;
    } const cases[] = {
        {"below", {100, 100, 80, 20}, 8, {100, 120, 120, 200}},
        {"above", {100, 1000, 80, 20}, 8, {100, 800, 120, 200}},
        {"touches the lower edge", {100, 860, 80, 20}, 8, {100, 660, 120, 200}},
        {"right edges aligned", {1830, 100, 80, 20}, 8, {1790, 120, 120, 200}},
        {"right edges aligned, above", {1830, 1000, 80, 20}, 8, {1790, 800, 120, 200}},
        {"the anchor leaves the screen", {1900, 1000, 80, 20}, 8, {1800, 800, 120, 200}},
        {"too long", {100, 500, 80, 20}, 60, {100, 520, 120, 560}},
        {"too long, above", {100, 600, 80, 20}, 60, {100, 0, 120, 600}},
        {"the screen above", {100, -900, 80, 20}, 60, {100, -880, 120, 880}},
        {"the screen on the left", {-700, 500, 80, 20}, 8, {-700, 300, 120, 200}},
        {"the anchor is off the screen", {100, 5000, 80, 20}, 60, {100, 0, 120, 1080}},
    };
    menu->SetFlyoutMenuMinWidth(120);
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        FillWithRows(c.rowCount);
        menu->DoFlyout(c.anchor);
        EXPECT_EQ(menu->UI_GetGlobalStructureRect(), c.place);
        desk.Press(VK_ESCAPE);
    }
}

// A height that was cut for a small screen must not be remembered. With the anchor ending at 40, a
// screen of 400 leaves 360, and one of 800 has room for the full 20 * 25 = 500.
TEST_F(UI_IconFlyoutMenuTest, OpensAnewInItsFullSize)
{
    FillWithRows(20);
    menu->DoFlyout({100, 700, 80, 20});
    desk.Press(VK_ESCAPE);
    desk.SetScreens({{{0, 0, 800, 400}, {0, 0, 800, 400}, true, L""}});
    menu->DoFlyout({100, 20, 80, 20});
    EXPECT_EQ(menu->UI_GetGlobalStructureRect().Height(), 360);
    desk.Press(VK_ESCAPE);
    desk.SetScreens({{{0, 0, 800, 800}, {0, 0, 800, 800}, true, L""}});
    menu->DoFlyout({100, 20, 80, 20});
    EXPECT_EQ(menu->UI_GetGlobalStructureRect().Height(), 500);
    // The list has to grow with the window, or the last row would still be cut off.
    EXPECT_TRUE(IsWhole(0) && IsWhole(19));
}

TEST_F(UI_IconFlyoutMenuTest, CountsInPixelsAtOtherScales)
{
    // Set before the menu is made, so the fixture's menu from before is replaced.
    manager.SetScaleMatrix({{0, 0}, {1.5f, 1.5f}});
    menu = MakeMenu(/*useScrollBars=*/true);
    menu->SetFlyoutMenuMinWidth(120);
    FillWithRows(40);
    // Given in units, so 300 become 450 pixels, while the anchor is in pixels already.
    menu->SetMaxFlyoutHeight(300);
    menu->DoFlyout(kAnchor);
    // Beside the rows there is a scroll bar of 13 units.
    EXPECT_EQ(menu->UI_GetGlobalStructureRect(), (RectT<Long32>(100, 125, 200, 450)));
    // The rows keep their 120 units, or 180 pixels, beside the scroll bar. Row 1 begins at 125 +
    // 37.5, rounded to 163.
    EXPECT_EQ(GetPlace(1), (RectT<Long32>(100, 163, 180, 37)));
}

// Whether or not the menu is cut, the top of the selected row must meet the top of the anchor. Row
// 3 over an anchor at 400 puts the start of the rows at 325. Row 15 over 300 would need 375 above
// it, so the menu is cut there and has to scroll to match.
TEST_F(UI_IconFlyoutMenuTest, OpensWithTheSelectedRowOverTheAnchor)
{
    struct {
        char const* name;
        RectT<float> anchor;
        int selected;
        short maxHeight;
    } const cases[] = {
        {"all rows have room", {100, 400, 80, 25}, 3, 0},
        {"cut above", {100, 300, 80, 25}, 15, 0},
        {"cut below", {100, 800, 80, 25}, 3, 0},
        {"limited", {100, 400, 80, 25}, 10, 200},
    };
    for (float const scale : {1.f, 2.f}) {
        manager.SetScaleMatrix({{0, 0}, {scale, scale}});
        menu = MakeMenu();
        menu->SetAdjustPositionOfSelectedItem(true);
        for (auto const& c : cases) {
            SCOPED_TRACE(c.name);
            FillWithRows(20, c.selected);
            menu->SetMaxFlyoutHeight(c.maxHeight);
            RectT<float> anchor = c.anchor;
            // Makes the anchor as high as one row in pixels at this scale.
            anchor.SetHeight(25 * scale);
            menu->DoFlyout(anchor);
            EXPECT_EQ(GetPlace(static_cast<std::size_t>(c.selected)).Top(), Long32(anchor.Top()));
            desk.Press(VK_ESCAPE);
        }
    }
}

TEST_F(UI_IconFlyoutMenuTest, TheClickThatOpenedItOverTheMouseChoosesNothing)
{
    menu->SetAdjustPositionOfSelectedItem(true);
    FillWithRows(5, 2);
    for (int i = 0; i < 2; ++i) {
        // Within the anchor, where the selected row 2 will open right under the mouse.
        desk.MoveTo({110, 110});
        desk.Hold(VK_LBUTTON);
        // Opens between press and release, so the release arrives over a row whose press the menu
        // never saw.
        menu->DoFlyout(kAnchor);
        desk.Release(VK_LBUTTON);
        EXPECT_EQ(PopHeard(), Heard{});
        desk.Hold(VK_LBUTTON);
        // The menu closes while the button is held, and the second pass shows that nothing of this
        // unfinished press is left at the next opening.
        desk.Press(VK_ESCAPE); // which leaves the press without its release
        EXPECT_EQ(PopHeard(), Heard{"-1"});
        desk.Release(VK_LBUTTON);
    }
    menu->DoFlyout(kAnchor);
    Click(*rows[3]);
    EXPECT_EQ(PopHeard(), Heard{"3"});
}

// Long menus

TEST_F(UI_IconFlyoutMenuTest, ScrollsWhileTheMouseRestsOnAnArrow)
{
    FillWithRows(60);
    menu->DoFlyout(kAnchor);
    Long32 const top = GetPlace(0).Top();
    RectT<Long32> const place = menu->UI_GetGlobalStructureRect();
    // The rows need 1500 and the window is shorter, so an arrow lies at its lower end.
    POINT const lowerArrow = {place.Left() + 20, place.Bottom() - 5};
    desk.MoveTo(lowerArrow);
    // Scrolls by 15 as soon as the mouse arrives and by 30 more in the next 100 of the desk's
    // clock. Once the mouse is off the arrow, time alone must move nothing.
    EXPECT_EQ(GetPlace(0).Top(), top - 15);
    desk.Advance(100);
    EXPECT_EQ(GetPlace(0).Top(), top - 45);
    desk.MoveTo({place.Left() + 20, place.Top() + 100});
    desk.Advance(1000);
    EXPECT_EQ(GetPlace(0).Top(), top - 45);

    desk.MoveTo(lowerArrow);
    // An assistive program may press it meanwhile.
    ui::UI_Node::UI_GetMouseOverLeafNode()->Acc_DoDefaultAction();
    desk.MoveTo({place.Left() + 20, place.Top() + 100});
    // Read after the mouse has left, as it does not matter how far the action scrolled, just that
    // the scrolling has stopped.
    Long32 const pressed = GetPlace(0).Top();
    desk.Advance(1000);
    EXPECT_EQ(GetPlace(0).Top(), pressed);

    desk.MoveTo(lowerArrow);
    desk.Advance(10000);
    EXPECT_TRUE(IsWhole(59));
    desk.MoveTo({place.Left() + 20, place.Top() + 5});
    desk.Advance(100);
    Long32 const last = GetPlace(59).Top();
    // Closes the menu while it scrolls upwards; the rows must then stay where they are, though the
    // mouse was not moved off the arrow.
    desk.Press(VK_ESCAPE);
    desk.Advance(1000);
    EXPECT_EQ(GetPlace(59).Top(), last);
}

TEST_F(UI_IconFlyoutMenuTest, TheWheelLeavesTheHighlightUnderTheMouse)
{
    FillWithRows(60);
    menu->DoFlyout(kAnchor);
    MoveTo(*rows[3], {5, 5});
    // Taken before the wheel turns, since row 3 will have moved away from this point afterwards.
    POINT const mouse = OnScreen(*rows[3], {5, 5});
    desk.Wheel(-1);
    desk.Press(VK_RETURN);
    ASSERT_EQ(heard.size(), 1u);
    EXPECT_NE(heard[0], "3");
    // The row chosen by Return is the one that now lies under the resting mouse. The half-open
    // test gives a point on the border between two rows to one of them.
    EXPECT_TRUE(GetPlace(std::stoul(heard[0])).ContainsHalfOpen({mouse.x, mouse.y}));
}

TEST_F(UI_IconFlyoutMenuTest, ScrollsWithTheWheelAndTheHighlight)
{
    for (bool const useScrollBars : {false, true}) {
        SCOPED_TRACE(useScrollBars);
        menu = MakeMenu(useScrollBars);
        // Row 45 begins 1125 below the first, out of sight unless the menu scrolls to its selected
        // row on opening.
        FillWithRows(60, 45);
        menu->DoFlyout(kAnchor);
        EXPECT_TRUE(IsWhole(45));
        desk.Press(VK_HOME);
        EXPECT_TRUE(IsWhole(0));
        desk.Press(VK_END);
        EXPECT_TRUE(IsWhole(59));
        // The mouse has to be over the menu, or the wheel would close it. The 100 steps are more
        // than enough to reach the top.
        MoveTo(*rows[59], {5, 5});
        desk.Wheel(100);
        EXPECT_TRUE(IsWhole(0));
        desk.Press(VK_ESCAPE);
        EXPECT_EQ(PopHeard(), Heard{"-1"});
    }
}

// What its owner and subclasses make of it

TEST_F(UI_IconFlyoutMenuTest, RowsStayWhereTheirOwnerPutsThemAndAreChosenThere)
{
    menu->SetFlyoutMenuMinWidth(120);
    FillWithRows(60);
    // Placed after AddButtons and before opening, so DoFlyout must not stack them again. Row 31
    // lies at 60, 25, at the head of the second column but one.
    for (int i = 0; i < 60; ++i) // in columns
        rows[std::size_t(i)]->UI_SetLocalRectF({i / 30 * 60.f, i % 30 * 25.f, 60, 25});
    // Opening must not show a row that its owner has hidden.
    rows[59]->UI_Show(false);
    menu->DoFlyout(kAnchor);
    EXPECT_FALSE(rows[59]->UI_IsShown());
    Click(*rows[31]);
    EXPECT_EQ(PopHeard(), Heard{"31"});
}

// Its owner says how large the window is. People reach the other rows by scrolling.
TEST_F(UI_IconFlyoutMenuTest, MayBeShorterThanItsRows)
{
    menu->SetFlyoutMenuMinWidth(120);
    // Two ways in which an owner sets a size, both used after the rows are given, so they must win
    // over the 250 that ten rows need. The rest is reached by scrolling, which End checks with row
    // 9.
    void (*const resize[])(UI_IconFlyoutMenu&) = {
        [](auto& resized) {
            resized.SetContentSize({120, 100});
        },
        [](auto& resized) {
            resized.UI_SetLocalRect({0, 0, 120, 100});
        },
    };
    for (auto const& change : resize) {
        FillWithRows(10);
        change(*menu);
        for (int i = 0; i < 2; ++i) { // each time that it opens
            menu->DoFlyout(kAnchor);
            EXPECT_EQ(menu->UI_GetGlobalStructureRect(), (RectT<Long32>(100, 125, 120, 100)));
            desk.Press(VK_END);
            EXPECT_TRUE(IsWhole(9));
            desk.Press(VK_ESCAPE);
        }
    }
}

// The overrides together give a window 200 wide and 4 * 25 + 30 = 130 high, moved from 100 to 110,
// with the first row at 125 + 30 = 155. The second pass checks that new rows and another opening
// do not add these up twice.
TEST_F(UI_IconFlyoutMenuTest, ASubclassLaysItOutAndSaysWhereItGoes)
{
    struct Menu : UI_IconFlyoutMenu {
        using UI_IconFlyoutMenu::GetIconFlyoutMenuItemContainer;
        using UI_IconFlyoutMenu::UI_IconFlyoutMenu;
        void SetContentSize(PointT<float> const& size) override
        {
            UI_IconFlyoutMenu::SetContentSize({200, size.y + 30});
        }
        void UI_SizeChanged(RectT<float> const& bounds) override // with a heading
        {
            // Comes first, because the base class lays out its parts here and would otherwise undo
            // the place given to the list below.
            UI_IconFlyoutMenu::UI_SizeChanged(bounds);
            ui::UI_Container& parts = *GetViewContainer();
            parts
                .ChildGet(parts.ChildSize() - 1) // the list
                ->UI_SetLocalRectF({0, 30, bounds.Width(), bounds.Height() - 30});
        }
        void UI_Move(PointT<Long32> const& position) override
        {
            UI_IconFlyoutMenu::UI_Move({position.x + 10, position.y});
        }
    };
    boost::intrusive_ptr<Menu> const own(new Menu(
        OnMessage("closed"), manager.GetOSDrawSupplier(), content, /*useScrollBars=*/false));
    boost::intrusive_ptr<ui::UI_SubView> const behind(new ui::UI_SubView);
    // Not one of the rows, so it must remain in the container when Fill replaces them.
    own->GetIconFlyoutMenuItemContainer()->ChildPushBack(behind);
    menu = own;
    for (int i = 0; i < 2; ++i) {
        FillWithRows(4);
        menu->DoFlyout(kAnchor);
        EXPECT_EQ(menu->UI_GetGlobalStructureRect(), (RectT<Long32>(110, 125, 200, 130)));
        EXPECT_EQ(GetPlace(0), (RectT<Long32>(110, 155, 200, 25)));
        EXPECT_TRUE(behind->UI_GetParentNode()) << "with what it has put into the list";
        Click(*rows[3]);
        EXPECT_EQ(PopHeard(), Heard{"closed"});
    }
}

// Neither override calls its base class, so the wheel and the activation of another window leave
// the menu open. This holds just within the program: switching away still closes it.
TEST_F(UI_IconFlyoutMenuTest, ASubclassDecidesWhatClosesIt)
{
    struct Menu : UI_IconFlyoutMenu {
        using UI_IconFlyoutMenu::UI_IconFlyoutMenu;
        bool UI_DoPreMouseEvent(ui::UI_Node*, ui::MouseEvent const&) override
        {
            ++seen;
            return false;
        }
        void UI_ActivationChanged(WindowActivation) override { }
        int seen = 0;
    };
    boost::intrusive_ptr<Menu> const own(new Menu(
        OnMessage("closed"), manager.GetOSDrawSupplier(), content, /*useScrollBars=*/false));
    menu = own;
    FillWithRows(2);
    // The menu is told of mouse events even while it is closed, which a subclass may rely on.
    desk.MoveTo({300, 250});
    EXPECT_GT(own->seen, 0) << "before it opens";
    menu->DoFlyout(kAnchor);
    desk.Wheel(1);
    window.UI_Activate();
    EXPECT_EQ(PopHeard(), Heard{});
    desk.SwitchAway(); // Nothing of the program lies over another one.
    EXPECT_EQ(PopHeard(), Heard{"closed"});
    desk.SwitchBack();
}

// Without SetOwner the menu belongs to the window of the content it was made for. The owner is
// asked again after DoFlyout, since opening must not set it back.
TEST_F(UI_IconFlyoutMenuTest, BelongsToTheWindowThatItsHostGives)
{
    EXPECT_EQ(menu->GetOwner(), &window);
    ui::TestWindow panel{{500, 0, 400, 300}};
    menu->SetOwner(&panel);
    FillWithRows(2);
    menu->DoFlyout(kAnchor);
    EXPECT_EQ(menu->GetOwner(), &panel);
}

} // namespace zylui::controls
