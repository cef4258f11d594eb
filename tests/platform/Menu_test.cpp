/*
 * Opens menus, alone or from a window's bar, feeds them keys, pointer, wheel and touch, and checks
 * which command comes out and where and how they are drawn. A tracking call has its own message
 * loop and returns only when the menus have ended, so a test first queues its steps with
 * desk.Later and then makes the call; the steps run in order while the menu waits for input. For a
 * pop-up the result is the returned command, 0 for none. For the bar it is what the host window's
 * handlers store in chosen. The steps must also end the menu, by a choice, Escape or another
 * closing event, or the call would go on waiting.
 */
#include "WindowTest.h"

#include "platform/base/rects.h"
#include "platform/desktop/headless.h"
#include "support/PaintAgain.h"

namespace {

// The call returns the chosen command itself and sends the owner no messages about it. Without the
// first flag it would return only success or failure.
constexpr UINT kTrack = TPM_RETURNCMD | TPM_NONOTIFY;

class MenuTest : public WindowTest {
protected:
    // Destroying a menu also destroys the sub-menus attached to it, so more needs no call of its
    // own.
    ~MenuTest() override { DestroyMenu(menu); }

    // Appends an item, as position -1 means the end. A null text leaves out MIIM_STRING, which
    // makes the item a separator. The assertion leaves only this function when it fails, and the
    // test goes on.
    static void Add(HMENU target, UINT command, wchar_t const* text, HMENU subMenu = nullptr)
    {
        MENUITEMINFOW info = {};
        info.cbSize = sizeof info;
        info.fMask = MIIM_ID | (text ? MIIM_STRING : 0) | (subMenu ? MIIM_SUBMENU : 0);
        info.wID = command;
        info.hSubMenu = subMenu;
        info.dwTypeData = const_cast<wchar_t*>(text);
        ASSERT_TRUE(InsertMenuItemW(target, UINT(-1), TRUE, &info));
    }

    static std::wstring GetText(HMENU from, UINT item, UINT flags)
    {
        // Without a buffer the call returns the length, not counting the final null. The second
        // call then gets one more than that, for the null that std::wstring keeps behind its
        // characters.
        std::wstring text(
            static_cast<std::size_t>(GetMenuStringW(from, item, nullptr, 0, flags)), L'\0');
        GetMenuStringW(from, item, text.data(), static_cast<int>(text.size()) + 1, flags);
        return text;
    }

    static RECT GetTopBounds() // of the menu that opened last
    {
        RECT bounds = {};
        GetWindowRect(GetTopWindow(nullptr), &bounds);
        return bounds;
    }

    HWND main = Make("main", WS_POPUP | WS_VISIBLE, {0, 0, 400, 300});
    HMENU menu = CreatePopupMenu();
    HMENU more = CreatePopupMenu();

    void SetUp() override
    {
        Add(menu, 1, L"&Open\tCtrl+O");
        Add(menu, 2, nullptr);
        Add(menu, 3, L"Sa&ve");
        // Command 4 belongs to the item that opens the sub-menu, so this item can be found by
        // command as well as by position 3.
        Add(menu, 4, L"More", more);
        Add(more, 5, L"Send");
        Add(more, 6, L"Shred");
    }
};

TEST_F(MenuTest, ItemsAreFoundByPositionOrByCommandAlsoInSubMenus)
{
    EXPECT_EQ(GetMenuItemCount(menu), 4);
    EXPECT_EQ(GetText(menu, 0, MF_BYPOSITION), L"&Open\tCtrl+O");
    // Command 6 is in more, yet the search begins at menu and goes down into its sub-menus.
    EXPECT_EQ(GetText(menu, 6, 0), L"Shred");
    EXPECT_EQ(GetMenuState(menu, 1, MF_BYPOSITION), MFT_SEPARATOR);
    EXPECT_EQ(GetMenuState(menu, 9, 0), UINT(-1));

    EnableMenuItem(menu, 5, MF_GRAYED | MF_DISABLED);
    CheckMenuItem(menu, 3, MF_CHECKED);
    // Of the commands 5 to 6, the sixth gets the mark, shown as a radio dot instead of a tick.
    CheckMenuRadioItem(menu, 5, 6, 6, 0);
    EXPECT_EQ(GetMenuState(more, 0, MF_BYPOSITION), MF_GRAYED | MF_DISABLED);
    EXPECT_EQ(GetMenuState(menu, 3, 0), MF_CHECKED);
    EXPECT_EQ(GetMenuState(menu, 6, 0), MF_CHECKED | MFT_RADIOCHECK);

    // RemoveMenu only detaches the sub-menu, which keeps its two items and can be added again.
    // DeleteMenu destroys it with the item, so its count is then -1.
    RemoveMenu(menu, 3, MF_BYPOSITION);
    EXPECT_EQ(GetMenuItemCount(more), 2);
    Add(menu, 4, L"More", more);
    DeleteMenu(menu, 4, 0);
    EXPECT_EQ(GetMenuItemCount(more), -1);
}

TEST_F(MenuTest, AChoiceIsMadeWithKeysOrThePointer)
{
    // Return on this item must do nothing. In the third case two steps down pass the separator and
    // stop here, Return is ignored, and Escape ends the menu with 0.
    EnableMenuItem(menu, 3, MF_GRAYED | MF_DISABLED);
    struct {
        char const* name;
        // A letter that fits one item acts at once: O chooses without Return, M opens the
        // sub-menu. There both items begin with S, so S moves from Send, marked on opening, to
        // Shred, and Return chooses 6.
        std::vector<int> keys;
        int chosen;
    } const cases[] = {
        {"first item", {VK_DOWN, VK_RETURN}, 1},
        {"around the end, into the sub-menu", {VK_UP, VK_RIGHT, VK_RETURN}, 5},
        {"past the separator, on a disabled item", {VK_DOWN, VK_DOWN, VK_RETURN, VK_ESCAPE}, 0},
        {"by a marked letter", {'O'}, 1},
        {"by first letters", {'M', 'S', VK_RETURN}, 6},
        {"to both ends", {VK_END, VK_HOME, VK_RETURN}, 1},
        {"to both ends by pages", {VK_PRIOR, VK_NEXT, VK_RIGHT, VK_RETURN}, 5},
        {"out of the sub-menu and of the menu", {'M', VK_ESCAPE, VK_ESCAPE}, 0},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        for (int const key : c.keys)
            desk.Later([=] { desk.Press(key); });
        EXPECT_EQ(TrackPopupMenu(menu, kTrack, 50, 50, 0, main, nullptr), c.chosen);
    }

    desk.Later([&] { desk.Press(VK_LBUTTON); }); // outside
    EXPECT_EQ(TrackPopupMenu(menu, kTrack, 50, 50, 0, main, nullptr), 0);

    // With the menu's corner at 50,50 this is 20 to the right and 15 down, which is on the first
    // item.
    desk.Later([&] { desk.MoveTo({70, 65}); });
    desk.Later([&] { desk.Press(VK_LBUTTON); });
    EXPECT_EQ(TrackPopupMenu(menu, kTrack, 50, 50, 0, main, nullptr), 1);
    EXPECT_EQ(GetCapture(), nullptr);
}

// The way leads over the items below. Whoever turns or rests there means those.
TEST_F(MenuTest, ASubMenuStaysOpenOnTheStraightWayToIt)
{
    // kRow is the height of an item in pixels, by which rows become distances. Each part of a way
    // is walked in kSteps moves.
    constexpr int kRow = 22, kSteps = 50;
    HMENU const outer = CreatePopupMenu(), inner = CreatePopupMenu();
    Add(outer, 0, L"Arrange", inner);
    for (UINT i = 1; i < 8; ++i) {
        Add(outer, i, L"Command");
        Add(inner, 10 + i, L"Bring to the front");
    }
    struct Part {
        // Where this part ends, not how far it goes: 0 is the middle of the outer menu, 1 a point
        // 20 pixels inside the near edge of the sub-menu.
        double across; // 1 is in the sub-menu
        // Rows count from the item that opens the sub-menu. Row 4 is command 4 in the outer menu
        // but 15 in the inner one, whose row 0 is 11, so the result tells which menu the pointer
        // was taken to mean.
        int row, milliseconds;
    };
    struct {
        char const* name;
        std::vector<Part> way;
        int chosen;
    } const cases[] = {
        {"straight", {{1, 4, 200}}, 15},
        {"by a slow hand", {{1, 4, 1000}}, 15},
        {"to its end", {{1, 6, 200}}, 17},
        {"along its item first", {{0.5, 0, 100}, {1, 6, 100}}, 17},
        {"turning down", {{0.4, 2, 50}, {0.4, 5, 50}}, 5},
        {"turning back", {{0.4, 3, 50}, {0.2, 4, 50}}, 4},
        {"resting", {{0.4, 2, 50}, {0.4, 2, 2000}}, 2},
    };
    for (int const left : {50, 1800}) { // there the sub-menu opens on the other side
        for (auto const& c : cases) {
            SCOPED_TRACE(testing::Message() << c.name << " from " << left);
            // Filled in by the first two steps, once the menus are there to be measured. The steps
            // hold them by reference, so the later ones see the values.
            POINT from = {}, to = {};
            desk.Later([&] {
                auto const bounds = GetTopBounds();
                from = {(bounds.left + bounds.right) / 2, bounds.top + kRow / 2};
                desk.MoveTo(from);
            });
            desk.Later([&] {
                // By now the sub-menu is the top window. If its left edge is past the starting
                // point it opened on the right, otherwise on the left, and the goal is inside the
                // edge that faces the pointer.
                auto const bounds = GetTopBounds();
                to = {bounds.left > from.x ? bounds.left + 20 : bounds.right - 20, from.y};
            });
            // Goes into each step by value, together with i, because both have changed by the time
            // the steps run.
            Part before = {0, 0, 0};
            for (auto const& part : c.way) {
                for (int i = 1; i <= kSteps; ++i)
                    desk.Later([&, i, before] {
                        double const done = double(i) / kSteps;
                        double const x = before.across + (part.across - before.across) * done;
                        double const y = before.row + (part.row - before.row) * done;
                        // Yields 0, 1, -1 over and over (i = 1, 2, 3), so the pointer is never
                        // quite on the line and now and then slips back a pixel, as with a real
                        // hand.
                        int const tremble = i * 7 % 3 - 1;
                        desk.MoveTo({from.x + LONG(x * (to.x - from.x)) + tremble,
                            from.y + LONG(y * kRow)});
                        // The division is between integers: 200 milliseconds make 4 for each of
                        // the 50 steps. A part shorter than kSteps milliseconds would take no time
                        // at all.
                        desk.Advance(part.milliseconds / kSteps);
                    });
                before = part;
            }
            // Chooses whatever item is marked at the end of the way, in whichever menu that is.
            desk.Later([&] { desk.Press(VK_RETURN); });
            EXPECT_EQ(TrackPopupMenu(outer, kTrack, left, 50, 0, main, nullptr), c.chosen);
        }
    }
    DestroyMenu(outer);
}

TEST_F(MenuTest, TheProgramGoesOnMeanwhile)
{
    SetTimer(main, 1, 10, nullptr);
    // The menu's own loop has to deliver the timer message for this to happen. Losing its owner
    // then ends the menu with 0.
    On("main", WM_TIMER, [&](HWND, WPARAM, LPARAM) { return DestroyWindow(main); });
    EXPECT_EQ(TrackPopupMenu(menu, kTrack, 50, 50, 0, main, nullptr), 0);

    main = Make("main", WS_POPUP | WS_VISIBLE, {0, 0, 400, 300});
    PostQuitMessage(7);
    EXPECT_EQ(TrackPopupMenu(menu, kTrack, 50, 50, 0, main, nullptr), 0);
    MSG message;
    // The menu ends on the quit message but must leave it for the program's own loop, which would
    // otherwise never learn that it should stop. GetMessageW returns 0 for it, with the exit code
    // in wParam.
    EXPECT_FALSE(GetMessageW(&message, nullptr, 0, 0));
    EXPECT_EQ(message.wParam, 7u);
}

TEST_F(MenuTest, TheProgramCanCloseIt)
{
    EXPECT_FALSE(EndMenu());
    desk.Later([&] {
        // Marks an item first, so that the 0 below shows that EndMenu does not choose the marked
        // one.
        desk.Press(VK_DOWN);
        EXPECT_TRUE(EndMenu());
    });
    EXPECT_EQ(TrackPopupMenu(menu, kTrack, 50, 50, 0, main, nullptr), 0);
    EXPECT_EQ(GetCapture(), nullptr);
}

TEST_F(MenuTest, EndsAtOnceWhenPeopleGoToAnotherProgram)
{
    bool isOpen = false;
    desk.Later([&] { desk.SwitchAway(); });
    desk.Later([&] { // only if the menu still waits
        isOpen = true;
        desk.SwitchBack();
    });
    EXPECT_EQ(TrackPopupMenu(menu, kTrack, 50, 50, 0, main, nullptr), 0);
    EXPECT_FALSE(isOpen);
}

TEST_F(MenuTest, EndsBeforeTheProgramIsAskedToClose)
{
    bool wasOpen = true;
    // An open menu holds the capture, so a capture window at this moment means that it is still
    // there. As wasOpen starts as true, the test also fails if the close message never comes.
    On("main", WM_CLOSE, [&](HWND, WPARAM, LPARAM) { return wasOpen = GetCapture(); });
    desk.Later([&] {
        platform::Desktop::Event event;
        event.type = platform::Desktop::Event::Type::CloseWished;
        event.surface =
            static_cast<platform::HeadlessDesktop&>(platform::Desktop::Get()).sheets.begin()->first;
        desk.Push(event);
    });
    EXPECT_EQ(TrackPopupMenu(menu, kTrack, 50, 50, 0, main, nullptr), 0);
    // The close message may still be waiting when the menu has ended, so the program gets a chance
    // to handle it before the check.
    desk.Run();
    EXPECT_FALSE(wasOpen);
}

TEST_F(MenuTest, ALongTextEndsAtTheEdgeOfTheScreen)
{
    Add(menu, 7, std::wstring(10'000, L'w').c_str());
    desk.Later([&] {
        // Although opened at 100, the menu uses the whole width from 0 to 1920 and goes no
        // further.
        RECT bounds;
        bounds = GetTopBounds();
        EXPECT_EQ(bounds.left, 0);
        EXPECT_EQ(bounds.right, 1920);
        desk.Press(VK_ESCAPE);
    });
    EXPECT_EQ(TrackPopupMenu(menu, kTrack, 100, 100, 0, main, nullptr), 0);
}

TEST_F(MenuTest, ThePointerReachesAllOfAMenuThatIsLongerThanTheScreen)
{
    HMENU const fonts = CreatePopupMenu();
    for (UINT i = 1; i <= 200; ++i)
        Add(fonts, i, L"Font");
    CheckMenuItem(fonts, 100, MF_CHECKED);
    RECT bounds;
    // Queues a move to a height counted from an edge of the menu: 5 is five pixels above its
    // bottom, -5 five below its top. The number is captured by value because the step runs after
    // this function has returned.
    auto const rest = [&](int fromBottom) {
        desk.Later([&, fromBottom] {
            bounds = GetTopBounds();
            int const y = fromBottom < 0 ? bounds.top - fromBottom : bounds.bottom - fromBottom;
            desk.MoveTo({bounds.left + 20, y});
        });
    };
    auto const choose = [&](std::initializer_list<int> places) {
        for (int const place : places) {
            rest(place);
            // Long enough for the arrow under the pointer to scroll to its end. In the third call
            // below, 5 leads to the last items, -5 back to the first ones, and -20 rests on item
            // 1.
            desk.Later([&] { desk.Advance(10'000); });
        }
        desk.Later([&] { desk.Press(VK_LBUTTON); });
        return TrackPopupMenu(fonts, kTrack, 100, 0, 0, main, nullptr);
    };
    EXPECT_EQ(choose({510}), 100) << "it opens with the current item in the middle";
    EXPECT_EQ(choose({5, 20}), 200);
    EXPECT_EQ(choose({5, -5, -20}), 1);

    // Opened by itself, the menu starts at its checked item, 100, so one step down gives 101.
    for (int const key : {VK_DOWN, VK_RETURN})
        desk.Later([=] { desk.Press(key); });
    EXPECT_EQ(TrackPopupMenu(fonts, kTrack, 100, 0, 0, main, nullptr), 101);

    // From the menu before it, keys lead to the first item, as in short ones.
    HMENU const text = CreatePopupMenu();
    Add(text, 0, L"Fonts", fonts);
    for (int const key : {VK_DOWN, VK_RIGHT, VK_RETURN})
        desk.Later([=] { desk.Press(key); });
    EXPECT_EQ(TrackPopupMenu(text, kTrack, 100, 0, 0, main, nullptr), 1);
    // Detaches fonts first, as destroying text would otherwise destroy it too, and it is used
    // again below.
    RemoveMenu(text, 0, MF_BYPOSITION);
    DestroyMenu(text);

    // Keys work although the pointer rests on an arrow.
    rest(5);
    for (int const key : {VK_HOME, VK_DOWN, VK_RETURN})
        desk.Later([=] { desk.Press(key); });
    EXPECT_EQ(TrackPopupMenu(fonts, kTrack, 100, 0, 0, main, nullptr), 2);
    DestroyMenu(fonts);
}

// Also while a sub-menu is open beside it
TEST_F(MenuTest, TheWheelScrollsTheMenuUnderThePointerByItems)
{
    for (double const scale : {1.0, 2.0}) {
        SCOPED_TRACE(scale);
        // The row heights grow with the scale, so the same number of wheel steps has to move the
        // menu by the same number of items, not of pixels.
        desk.settings.interfaceScale = scale;
        HMENU const fonts = CreatePopupMenu(), styles = CreatePopupMenu();
        Add(styles, 1000, L"Bold");
        for (UINT i = 1; i <= 200; ++i)
            Add(fonts, i, L"Font", i == 10 ? styles : nullptr);
        desk.Later([&] {
            auto const bounds = GetTopBounds();
            // 13 pixels lie above the first row, and 9.5 rows of 22 lead to the middle of the
            // tenth: 222 pixels at scale 1, 444 at scale 2. That item has the sub-menu.
            desk.MoveTo({bounds.left + 20, LONG(bounds.top + (13 + 9.5 * 22) * scale)});
        });
        // Three notches move the list by three items, so the pointer, which has not moved, is now
        // over item 13.
        desk.Later([&] { desk.Wheel(-3); });
        desk.Later([&] { desk.Press(VK_LBUTTON); });
        EXPECT_EQ(TrackPopupMenu(fonts, kTrack, 100, 0, 0, main, nullptr), 13);
        DestroyMenu(fonts);
    }
}

TEST_F(MenuTest, TakesKeysOverADisabledWindow)
{
    // Hidden and shown again without activation, the window leaves the program with no active
    // window. The menu has to get its keys nevertheless.
    EnableWindow(main, FALSE);
    ShowWindow(main, SW_HIDE);
    ShowWindow(main, SW_SHOWNA);
    EXPECT_EQ(GetActiveWindow(), nullptr);
    for (int const key : {VK_DOWN, VK_RETURN})
        desk.Later([=] { desk.Press(key); });
    EXPECT_EQ(TrackPopupMenu(menu, kTrack, 50, 50, 0, main, nullptr), 1);
}

TEST_F(MenuTest, EndsWithoutAChoiceWhenItsOwnerCanNoLongerBeUsed)
{
    // The plus turns each lambda into a plain function pointer, as the list needs elements of one
    // type.
    for (void (*const change)(HWND) : {+[](HWND owner) { ShowWindow(owner, SW_HIDE); },
             +[](HWND owner) { EnableWindow(owner, FALSE); }}) {
        HWND const owner = Make("field", WS_CHILD | WS_VISIBLE, {0, 0, 100, 20}, main);
        desk.Later([&] {
            // All three happen in one step, so the menu gets no turn between the change and
            // Return. An item is already marked, and Return would choose it if the menu were still
            // in use.
            desk.Press(VK_DOWN);
            change(owner);
            desk.Press(VK_RETURN);
        });
        EXPECT_EQ(TrackPopupMenu(menu, kTrack, 50, 50, 0, owner, nullptr), 0);
    }
}

TEST_F(MenuTest, OfAnOwnerThatIsGoneDoesNotOpen)
{
    DestroyWindow(main);
    // No step is queued that would close a menu, so this call has to return by itself.
    EXPECT_EQ(TrackPopupMenu(menu, kTrack, 100, 100, 0, main, nullptr), 0);
}

TEST_F(MenuTest, ADoubledAmpersandShowsAsOneAlsoInAShortcut)
{
    // Gives the picture of a menu with this one item. Texts that are drawn alike give equal
    // pixels, so the check needs no knowledge of fonts or places.
    auto const getPixels = [&](wchar_t const* text) {
        HMENU const single = CreatePopupMenu();
        Add(single, 1, text);
        std::vector<std::uint32_t> pixels;
        desk.Later([&] {
            pixels = desk.GetScreenshot(GetTopWindow(nullptr)).pixels;
            desk.Press(VK_ESCAPE);
        });
        TrackPopupMenu(single, kTrack, 50, 50, 0, main, nullptr);
        DestroyMenu(single);
        return pixels;
    };
    EXPECT_EQ(getPixels(L"Save && Go\tCtrl+&&"), getPixels(L"Save && Go\tCtrl+&"));
}

TEST_F(MenuTest, AMenuNeverCoversWhatItBelongsTo)
{
    struct {
        char const* side;
        RECT button;
        UINT flags;
    } const cases[] = {
        {"below", {100, 100, 180, 120}, TPM_VERTICAL},
        {"above", {100, 1000, 180, 1020}, TPM_VERTICAL}, // no room at the bottom of the screen
        {"on the right", {100, 100, 180, 120}, 0},
        {"on the left", {1800, 100, 1900, 120}, 0},
    };
    for (auto const& c : cases) {
        RECT place = {};
        desk.Later([&] {
            place = GetTopBounds();
            desk.Press(VK_ESCAPE);
        });
        // The button is the area to keep free. With TPM_VERTICAL the menu is to give way upwards
        // or downwards, without it to the sides.
        TPMPARAMS parameters = {sizeof parameters, c.button};
        bool const isVertical = c.flags & TPM_VERTICAL;
        // The menu is asked for at the button's lower left corner when vertical, else at its upper
        // right one. Where it fits there, it does not have to give way.
        TrackPopupMenuEx(menu, kTrack | c.flags, isVertical ? c.button.left : c.button.right,
            isVertical ? c.button.bottom : c.button.top, main, &parameters);
        EXPECT_STREQ(place.top >= c.button.bottom ? "below"
                : place.bottom <= c.button.top    ? "above"
                : place.left >= c.button.right    ? "on the right"
                : place.right <= c.button.left    ? "on the left"
                                                  : "over it",
            c.side);
    }
}

TEST_F(MenuTest, LeavesTheMenusInSightThatLedToIt)
{
    HMENU deepest = more;
    for (int i = 0; i < 3; ++i) {
        // Each new menu hangs at the end of the one before: menu, more and three others, of which
        // the last has only command 7.
        HMENU const next = CreatePopupMenu();
        Add(next, 7, L"Send");
        Add(deepest, 0, L"Deeper", next);
        deepest = next;
    }
    for (int const x : {50, 1900}) {
        SCOPED_TRACE(x);
        std::vector<RECT> places;
        for (int i = 0; i < 4; ++i)
            desk.Later([&] {
                // Notes the newest menu and then opens the one under its last item. Four rounds
                // note the first four menus and open the fifth, where Return chooses 7.
                places.push_back(GetTopBounds());
                desk.Press(VK_END);
                desk.Press(VK_RIGHT);
            });
        desk.Later([&] { desk.Press(VK_RETURN); });
        EXPECT_EQ(TrackPopupMenu(menu, kTrack, x, 50, 0, main, nullptr), 7);
        for (std::size_t i = 1; i < places.size(); ++i) {
            // Near the left edge each menu opens to the right of the one before, near the right
            // edge to its left. Touching edges are allowed.
            if (x == 50)
                EXPECT_GE(places[i].left, places[i - 1].right);
            else
                EXPECT_LE(places[i].right, places[i - 1].left);
        }
    }
}

TEST_F(MenuTest, StaysOnItsScreenWhereThereIsRoomOnlyOverItsItem)
{
    // The second screen continues where the first ends, so a menu that went past 800 would still
    // be visible, but on the wrong one.
    desk.SetScreens({{{0, 0, 800, 600}, {0, 0, 800, 600}, true, L"LEFT"},
        {{800, 0, 1600, 600}, {800, 0, 1600, 600}, false, L"RIGHT"}});
    HMENU const recent = CreatePopupMenu();
    // A hundred items fill the height, and every other one has 80 letters, which is too wide to
    // fit beside the first menu.
    for (UINT i = 100; i < 200; ++i)
        Add(recent, i, std::wstring(i % 2 ? 80 : 1, L'w').c_str());
    Add(menu, 0, L"Recent", recent);
    for (int const left : {50, 400, 799}) {
        SCOPED_TRACE(left);
        // Up goes round to the last item, which is the one just added, and Right opens it.
        for (int const key : {VK_UP, VK_RIGHT})
            desk.Later([=] { desk.Press(key); });
        desk.Later([&] {
            auto const bounds = GetTopBounds();
            EXPECT_GE(bounds.left, 0);
            EXPECT_LE(bounds.right, 800);
            EXPECT_EQ(bounds.bottom, 600);
            // The first Escape closes the sub-menu, the second the menu.
            desk.Press(VK_ESCAPE);
            desk.Press(VK_ESCAPE);
        });
        EXPECT_EQ(TrackPopupMenu(menu, kTrack, left, 300, 0, main, nullptr), 0);
    }

    // The end of the press that has opened it chooses nothing.
    int chosen = -1;
    // The menu opens while the button is still down, so the release comes to the menu and not to
    // the window. Starting at -1, chosen also shows that this ran.
    On("main", WM_LBUTTONDOWN, [&](HWND, WPARAM, LPARAM) {
        return chosen = TrackPopupMenu(recent, kTrack, 300, 200, 0, main, nullptr);
    });
    desk.MoveTo({300, 200});
    desk.Later([&] { desk.Release(VK_LBUTTON); });
    desk.Later([&] { desk.Press(VK_ESCAPE); });
    // Has to come after the steps are queued, because the press leads straight into the menu's
    // loop.
    desk.Hold(VK_LBUTTON);
    EXPECT_EQ(chosen, 0);
}

// Adds a window with a bar: File opens the menu of MenuTest, View has commands 7 and 8, and Help
// is command 9 without a menu. The host window's handlers keep the outcome in chosen, so a test
// that goes through several cases resets it where an old value could mislead.
class MenuBarTest : public MenuTest {
protected:
    void SetUp() override
    {
        MenuTest::SetUp();
        Add(bar, 0, L"&File", menu);
        Add(bar, 0, L"&View", view);
        Add(bar, 9, L"Help");
        Add(view, 7, L"Large");
        Add(view, 8, L"Small");
        // The client area begins at 0 and shrinks by the height of the bar, so the difference of
        // the two lower edges is that height.
        RECT before;
        GetClientRect(window, &before);
        ASSERT_TRUE(SetMenu(window, bar));
        RECT after;
        GetClientRect(window, &after);
        height = before.bottom - after.bottom;
        On("host", WM_COMMAND, [&](HWND, WPARAM command, LPARAM) { return chosen = command; });
        // Stands for closing without doing it, so the window remains for the next case.
        On("host", WM_CLOSE, [&](HWND, WPARAM, LPARAM) { return chosen = SC_CLOSE; });
    }

    // On the bar, or below it
    POINT At(int x, int below = 0) const
    {
        // Client coordinates start under the bar, so half its height above 0 is its middle. The
        // second argument counts down from there: 28 reaches the first item of an open menu.
        POINT origin = {x, below - height / 2};
        ClientToScreen(window, &origin);
        return origin;
    }

    HWND window = Make("host", WS_CAPTION | WS_SYSMENU | WS_VISIBLE, {500, 100, 900, 400});
    HMENU bar = CreatePopupMenu();
    HMENU view = CreatePopupMenu();
    int height = 0;
    WPARAM chosen = 0;
};

TEST_F(MenuBarTest, IsUsedWithKeys)
{
    struct {
        char const* name;
        // The first key opens the bar or a menu and the others follow while it is open. With F,
        // Up, Right, Right, Return, Up goes round to More, Right enters it, the next Right finds
        // nothing deeper and moves on to View, and Return takes its first item, 7.
        std::vector<int> keys, held;
        WPARAM chosen;
    } const cases[] = {
        {"F10, then down", {VK_F10, VK_DOWN, VK_RETURN}, {}, 1},
        {"F10, then the letter", {VK_F10, 'V', VK_DOWN, VK_RETURN}, {}, 8},
        {"Alt and the letter", {'V', VK_RETURN}, {VK_MENU}, 7},
        {"to the next open menu", {'F', VK_RIGHT, VK_DOWN, VK_RETURN}, {VK_MENU}, 8},
        {"a command on the bar itself", {VK_F10, VK_RIGHT, VK_RIGHT, VK_RETURN}, {}, 9},
        {"by its letter", {'H'}, {VK_MENU}, 9},
        {"no menu below it", {VK_F10, VK_RIGHT, VK_RIGHT, VK_DOWN, VK_UP, VK_ESCAPE}, {}, 0},
        {"into a sub-menu, out on its right", {'F', VK_UP, VK_RIGHT, VK_RIGHT, VK_RETURN},
            {VK_MENU}, 7},
        {"the window's own menu", {VK_SPACE, 'C'}, {VK_MENU}, SC_CLOSE},
        {"from there to the bar", {VK_SPACE, VK_RIGHT, VK_RIGHT, VK_DOWN, VK_RETURN}, {VK_MENU}, 8},
        {"closed again", {VK_F10, VK_DOWN, VK_ESCAPE, VK_ESCAPE, VK_RETURN}, {}, 0},
        {"left with Alt", {VK_F10, VK_MENU, VK_DOWN, VK_RETURN}, {}, 0},
        {"no such letter", {'X', VK_RETURN}, {VK_MENU}, 0},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        chosen = 0;
        // Queued before the first key, which does not return until the bar is left again.
        for (std::size_t i = 1; i < c.keys.size(); ++i)
            desk.Later([&, i] { desk.Press(c.keys[i]); });
        if (c.held.empty())
            desk.Press(c.keys[0]);
        else
            desk.Press(c.keys[0], {VK_MENU});
        EXPECT_EQ(chosen, c.chosen);
        EXPECT_EQ(GetCapture(), nullptr);
    }
}

TEST_F(MenuBarTest, IsUsedWithThePointer)
{
    // With a menu open, merely moving to another title opens that one's menu. The press then lands
    // on its first item, 7.
    desk.Later([&] { desk.MoveTo(At(60)); }); // over the next title
    desk.Later([&] { desk.MoveTo(At(70, 28)); });
    desk.Later([&] { desk.Press(VK_LBUTTON); });
    desk.Click(At(20));
    EXPECT_EQ(chosen, 7u);

    chosen = 0;
    desk.Later([&] { desk.Click(At(20)); }); // closes it
    desk.Click(At(20));
    EXPECT_EQ(GetCapture(), nullptr);
    EXPECT_EQ(chosen, 0u);
}

TEST_F(MenuBarTest, ATapOnTheNextTitleOpensItsMenu)
{
    using Phase = platform::Desktop::Event::TouchPhase;

    struct {
        char const* name;
        std::vector<POINT> taps; // while the menu of the first title is open
        WPARAM chosen;
    } const cases[] = {
        {"on the next title", {At(60), At(70, 28)}, 7},
        {"on the same title", {At(20), At(20, 28)}, 0},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        chosen = 0;
        // The finger that opened the menu is lifted first, and only then do the taps of the case
        // begin.
        desk.Later([&] { desk.Touch(Phase::Up, At(20)); });
        for (POINT const place : c.taps)
            for (auto const phase : {Phase::Down, Phase::Up})
                desk.Later([=] { desk.Touch(phase, place); });
        desk.Touch(Phase::Down, At(20));
        EXPECT_EQ(chosen, c.chosen);
        // Time passes so that the first tap of the next case is well apart from the last one here.
        desk.Advance(1000);
    }
}

// It would close a menu that had opened as soon as the pointer came.
TEST_F(MenuBarTest, AClickOpensTheNextMenuAfterEscape)
{
    // Closes the menu but stays on the bar. The pointer that comes to the next title therefore
    // opens nothing, and the click there is the one that opens.
    desk.Later([&] { desk.Press(VK_ESCAPE); });
    desk.Later([&] { desk.MoveTo(At(60)); });
    desk.Later([&] { desk.Click(At(60)); });
    desk.Later([&] { desk.Click(At(70, 28)); });
    desk.Click(At(20));
    EXPECT_EQ(chosen, 7u);
}

TEST_F(MenuBarTest, LeavesThePressBesideItToOthersOnceItsMenusAreClosed)
{
    On("main", WM_LBUTTONDOWN, [&](HWND, WPARAM, LPARAM) { return chosen = 100; });
    // The press at 200,200 falls on main. While a menu is open it only closes that. After Escape
    // it also reaches main, which sets 100. The order matters, since chosen is not reset between
    // the two.
    for (bool const closesMenu : {false, true}) {
        if (closesMenu)
            desk.Later([&] { desk.Press(VK_ESCAPE); });
        desk.Later([&] { desk.Click({200, 200}); });
        desk.Click(At(20));
        EXPECT_EQ(GetCapture(), nullptr);
        EXPECT_EQ(chosen, closesMenu ? 100u : 0u);
    }
}

// The window with the bar has the press before that ends its menus.
TEST_F(MenuBarTest, APressThatLeavesTheBarIsNoDoubleClick)
{
    int presses = 0, doubleClicks = 0;
    On("host", WM_LBUTTONDOWN, [&](HWND, WPARAM, LPARAM) { return ++presses; });
    On("host", WM_LBUTTONDBLCLK, [&](HWND, WPARAM, LPARAM) { return ++doubleClicks; });
    desk.Later([&] { desk.Press(VK_ESCAPE); });
    desk.Later([&] { desk.Click(At(200, 100)); });
    desk.Click(At(20));
    EXPECT_EQ(presses, 1);
    EXPECT_EQ(doubleClicks, 0);
}

TEST_F(MenuBarTest, GrowsWithTheInterfaceAndIsAsDarkAsItsFrame)
{
    // Opens File by keys and returns the height of the frame with the bar, the height of the menu,
    // and whether the menu is light, judged by the blue part of a pixel near its corner.
    auto const look = [&] {
        RECT client, whole, menuPlace;
        GetClientRect(window, &client);
        GetWindowRect(window, &whole);
        unsigned corner = 0;
        desk.Later([&] {
            menuPlace = GetTopBounds();
            corner = desk.GetScreenshot(GetTopWindow(nullptr)).At(2, 2) & 0xFF;
            desk.Press(VK_ESCAPE);
        });
        // The first Escape has closed the menu, and this one leaves the bar, so that the key press
        // below can return.
        desk.Later([&] { desk.Press(VK_ESCAPE); });
        desk.Press('F', {VK_MENU});
        return std::make_tuple(whole.bottom - whole.top - client.bottom,
            menuPlace.bottom - menuPlace.top, corner > 0x80);
    };
    auto const [frame, menuHeight, isLight] = look();
    EXPECT_TRUE(isLight);

    BOOL const dark = TRUE;
    DwmSetWindowAttribute(window, DWMWA_USE_IMMERSIVE_DARK_MODE, &dark, sizeof dark);
    platform::SetInterfaceScale(2);
    // Everything outside the client area doubles with the scale, as does the menu, and the dark
    // setting of the window reaches its menu.
    EXPECT_EQ(look(), std::make_tuple(2 * frame, 2 * menuHeight, false));
}

TEST_F(MenuBarTest, UnderlinesItsLettersForThoseWhoUseKeys)
{
    std::vector<std::uint32_t> pixels;
    // A menu opened by a click has no marked item, while one opened by keys has its first marked.
    // This evens them out, so only the underlines can make the pictures differ.
    desk.Later([&] { desk.Press(VK_DOWN); }); // to the item that keys begin with
    auto const look = [&] {
        pixels = desk.GetScreenshot(GetTopWindow(nullptr)).pixels;
        desk.Press(VK_ESCAPE);
    };
    desk.Later(look);
    desk.Later([&] { desk.Press(VK_ESCAPE); });
    desk.Click(At(20));
    // A copy, because the second look overwrites pixels.
    auto const withPointer = pixels;
    desk.Later(look);
    desk.Later([&] { desk.Press(VK_ESCAPE); });
    desk.Press('F', {VK_MENU});
    EXPECT_EQ(pixels.size(), withPointer.size());
    EXPECT_NE(pixels, withPointer);
}

// A viewer of remote desktops that people leave by Alt+Tab sends no more of that.
TEST_F(MenuBarTest, ATapOfAltTakesNoKeyFromWherePeopleType)
{
    std::vector<std::vector<std::uint32_t>> bars;
    std::wstring typed;
    On("host", WM_CHAR, [&](HWND, WPARAM character, LPARAM) {
        typed += static_cast<wchar_t>(character);
        return 0;
    });
    auto const look = [&] { bars.push_back(desk.GetScreenshot(window).pixels); };
    look();
    desk.Hold(VK_MENU);
    look();
    desk.Release(VK_MENU);
    look();
    // F is the letter of the File menu. If the tap had left the bar active, it would open that
    // menu instead of arriving as text.
    desk.Type(L"fs");
    EXPECT_EQ(typed, L"fs");
    EXPECT_EQ(chosen, 0u);
    EXPECT_NE(bars[1], bars[0]) << "it shows its letters";
    EXPECT_EQ(bars[2], bars[0]);
}

// Else F10 would close it at once, and Return would choose the first command.
TEST_F(MenuBarTest, StaysOpenWhileTheKeyThatOpenedItIsHeld)
{
    bool isOpen = false;
    // F10 is already down when this F10 comes, so it is a repeat and must not close the bar. The
    // first Return opens the File menu, and the second is a repeat that must not choose Open.
    for (int const key : {VK_F10, VK_RETURN, VK_RETURN})
        desk.Later([=] { desk.Hold(key); });
    desk.Later([&] {
        isOpen = GetCapture();
        desk.Press(VK_ESCAPE);
    });
    desk.Later([&] { desk.Press(VK_ESCAPE); });
    desk.Hold(VK_F10);
    EXPECT_TRUE(isOpen);
    EXPECT_EQ(chosen, 0u);
    EXPECT_EQ(GetCapture(), nullptr);
    // Lets go of what the steps held down, so no key stays pressed after the test.
    for (int const key : {VK_F10, VK_RETURN})
        desk.Release(key);
}

TEST_F(MenuTest, IsDrawnAnewWhenTheScaleChanges)
{
    platform::Screenshot shown, whole;
    desk.Later([] { platform::SetInterfaceScale(2); });
    desk.Later([&] {
        // Takes what the scale change alone has redrawn, then asks for a complete redraw. If the
        // two pictures differ, something had been left as it was.
        shown = desk.GetScreenshot(GetTopWindow(nullptr));
        InvalidateWithChildren(GetTopWindow(nullptr));
    });
    desk.Later([&] {
        whole = desk.GetScreenshot(GetTopWindow(nullptr));
        desk.Press(VK_ESCAPE);
    });
    TrackPopupMenu(menu, kTrack, 10, 10, 0, main, nullptr);
    // Two empty pictures would also look alike.
    EXPECT_FALSE(whole.pixels.empty());
    EXPECT_TRUE(LookAlike(shown, whole));
}

// The right button may come up only after people have left.
TEST_F(MenuTest, OpensNothingBehindAnotherProgram)
{
    SetForegroundWindow(main);
    desk.Hold(VK_RBUTTON);
    desk.SwitchAway();
    // If a menu does open, this step sees its capture and ends it, so that the test fails instead
    // of waiting for ever.
    desk.Later([] {
        EXPECT_EQ(GetCapture(), nullptr);
        EndMenu();
    });
    TrackPopupMenu(menu, kTrack, 50, 50, 0, main, nullptr);
    // Runs the step above even if no menu has opened and the call returned at once.
    desk.Run();
    desk.Release(VK_RBUTTON);
}

// Where they use a palette that leaves the other program in front
TEST_F(MenuTest, OpensBesideAnotherProgramForAPress)
{
    BOOL chosen = 0;
    // This style keeps a click from activating the palette, so the other program stays in front
    // while the menu is open and still has to get the O.
    Make("palette", WS_POPUP | WS_VISIBLE, {0, 500, 100, 600}, nullptr, WS_EX_NOACTIVATE);
    On("palette", WM_RBUTTONUP, [&](HWND palette, WPARAM, LPARAM) {
        chosen = TrackPopupMenu(menu, kTrack, 50, 550, 0, palette, nullptr);
        return 0;
    });
    desk.SwitchAway();
    desk.Later([&] { desk.Press('O'); });
    desk.Click({50, 550}, 1, VK_RBUTTON);
    EXPECT_EQ(chosen, 1);
}

TEST_F(MenuBarTest, GoesWithItsWindow)
{
    // The bar belongs to the window it is set on, and its sub-menus belong to the bar, so all of
    // them go and their counts become -1.
    DestroyWindow(window);
    EXPECT_EQ(GetMenuItemCount(bar), -1);
    EXPECT_EQ(GetMenuItemCount(menu), -1);
}

} // namespace
