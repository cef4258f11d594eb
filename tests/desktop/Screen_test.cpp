/*
 * Changes the screen and its monitors with xrandr while the program runs, and waits until system
 * metrics, window sizes, work areas and docks follow. The X server outlives a test, so each one
 * puts the resolution or the monitors back at its end.
 */
#include "Dock.h"

namespace {

using ScreenTest = RealDeskTest;

TEST_F(ScreenTest, AChangedResolutionIsNoticed)
{
    EXPECT_EQ(GetSystemMetrics(SM_CXSCREEN), 1280);
    // The mode shows 1000 by 700 out of a total of 1100 by 800, so 60 MHz give about 68 pictures a
    // second. The output has to be given the mode before it can use it.
    Run("xrandr --newmode small 60 1000 1010 1020 1100 700 710 720 800 && xrandr --addmode screen"
        " small && xrandr --output screen --mode small");
    EXPECT_TRUE(Await([] { return GetSystemMetrics(SM_CXSCREEN) == 1000; }));
    Run("xrandr --output screen --mode 1280x1024");
    EXPECT_TRUE(Await([] { return GetSystemMetrics(SM_CXSCREEN) == 1280; }));
}

// Several changes come in a row, as when a screen is switched off.
TEST_F(ScreenTest, AMaximisedWindowFillsTheScreenHoweverThatChanges)
{
    auto* const main = Make(L"main", WS_OVERLAPPEDWINDOW, {100, 100, 500, 400});
    Run("xdotool search --sync --onlyvisible --name ^main$ >/dev/null;"
        " wmctrl -r main -b add,maximized_vert,maximized_horz");
    auto const awaitWidth = [&](int width) {
        return Await([&] {
            RECT bounds;
            GetWindowRect(main, &bounds);
            return bounds.right - bounds.left == width;
        });
    };
    EXPECT_TRUE(awaitWidth(1280));
    // The monitor half takes the output over, with 640 pixels that count as 200 mm, so the
    // maximised window must shrink from 1280 to 640.
    Run("sleep 1; xrandr --setmonitor half 640/200x1024/300+0+0 screen");
    EXPECT_TRUE(awaitWidth(640));
    Run("xrandr --delmonitor half");
    EXPECT_TRUE(awaitWidth(1280));
}

TEST_F(ScreenTest, APanelTakesRoomOnItsOwnMonitorOnly)
{
    using Heights = std::vector<int>;
    auto const awaitFreeHeights = [](Heights const& wanted) {
        return Await([&] {
            Heights free;
            // One point on each of the monitors tall, upper and lower. Without named monitors all
            // three lie on the same one and give the same height.
            for (POINT const place : {POINT{100, 100}, POINT{700, 100}, POINT{700, 900}}) {
                RECT const there = {place.x, place.y, place.x + 1, place.y + 1};
                MONITORINFO info = {sizeof(MONITORINFO), {}, {}, 0};
                GetMonitorInfoW(MonitorFromRect(&there, MONITOR_DEFAULTTONEAREST), &info);
                free.push_back(info.rcWork.bottom - info.rcWork.top);
            }
            return free == wanted;
        });
    };
    Run("xrandr --setmonitor tall 640/200x1024/300+0+0 screen --setmonitor upper"
        " 640/200x600/200+640+0 none --setmonitor lower 640/200x424/200+640+600 none");
    EXPECT_TRUE(awaitFreeHeights({1024, 600, 424}));
    {
        // It reserves 464 from the bottom edge of the whole screen, 1024 - 560, and so reaches
        // over all of lower. Still only upper, where it stands, may shrink, from 600 to 560.
        Dock const above({640, 560, 1280, 600}, {0, 0, 0, 464, 0, 0, 0, 0, 0, 0, 640, 1279});
        EXPECT_TRUE(awaitFreeHeights({1024, 560, 424}));
        Dock const left({0, 0, 640, 30}, {0, 0, 30, 0, 0, 0, 0, 0, 0, 639, 0, 0});
        EXPECT_TRUE(awaitFreeHeights({994, 560, 424}));

        // GNOME tells it for each monitor.
        std::string const areas = "_GTK_WORKAREAS_D$(xdotool get_desktop) ";
        // These heights win over the docks: 1000 instead of 994 and 580 instead of 560.
        Run("xprop -root -f " + areas + "32c -set " + areas
            + "0,0,640,1000,640,20,640,580,640,600,640,424");
        EXPECT_TRUE(awaitFreeHeights({1000, 580, 424}));
        Run("xprop -root -remove " + areas);
    }
    Run("for each in tall upper lower; do xrandr --delmonitor $each; done");
    EXPECT_TRUE(awaitFreeHeights({1024, 1024, 1024}));
}

// Marco sizes it only where its limits allow that, openbox and i3 leave it on its monitor.
TEST_F(ScreenTest, AFilmCoversThePanelsOfAllMonitorsThatItFills)
{
    Run("xrandr --setmonitor left 640/200x1024/300+0+0 screen --setmonitor right"
        " 640/200x1024/300+640+0 none");
    EXPECT_TRUE(Await([] { return GetSystemMetrics(SM_CXSCREEN) == 640; }));
    Dock const left({0, 994, 640, 1024}, {0, 0, 0, 30, 0, 0, 0, 0, 0, 0, 0, 639});
    Dock const right({640, 994, 1280, 1024}, {0, 0, 0, 30, 0, 0, 0, 0, 0, 0, 640, 1279});
    auto* const film = Make(L"film", WS_POPUP, {100, 100, 500, 400});
    SetForegroundWindow(film);
    // The right monitor comes twice, first straight from the left one, then from a window that
    // covers no panel.
    struct {
        char const* name;
        RECT place;
        bool left, right;
    } const cases[] = {
        {"on the left", {0, 0, 640, 1024}, true, false},
        {"on the other one", {640, 0, 1280, 1024}, false, true},
        {"on both", {0, 0, 1280, 1024}, true, true},
        {"in a window", {100, 100, 500, 400}, false, false},
        {"on the right", {640, 0, 1280, 1024}, false, true},
    };
    for (auto const& [name, place, isLeft, isRight] : cases) {
        SCOPED_TRACE(name);
        MoveWindow(
            film, place.left, place.top, place.right - place.left, place.bottom - place.top, FALSE);
        // Named anew since a lambda cannot capture structured bindings in C++17.
        EXPECT_TRUE(Await([&, isLeft = isLeft, isRight = isRight] {
            return left.IsCovered() == isLeft && right.IsCovered() == isRight;
        }));
    }
    Run("xrandr --delmonitor left; xrandr --delmonitor right");
}

} // namespace
