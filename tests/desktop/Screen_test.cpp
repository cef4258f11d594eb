#include "RealDeskTest.h"

namespace {

using ScreenTest = RealDeskTest;

TEST_F(ScreenTest, AChangedResolutionIsNoticed)
{
    EXPECT_EQ(GetSystemMetrics(SM_CXSCREEN), 1280);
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
    Run("sleep 1; xrandr --setmonitor half 640/200x1024/300+0+0 screen");
    EXPECT_TRUE(awaitWidth(640));
    Run("xrandr --delmonitor half");
    EXPECT_TRUE(awaitWidth(1280));
}

} // namespace
