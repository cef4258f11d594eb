/*
 * Puts xfwm4 in charge of the test display and checks which window gets the keys after clicks and
 * raises. The constructor swaps the window manager in and the destructor gives the display back to
 * Openbox. In between, Answer notes the window of the latest key press, and the tests compare that
 * with the window people are in.
 */
#include "RealDeskTest.h"

namespace {

// The window manager of Xfce gives the focus to whoever raises itself.
class XfceTest : public RealDeskTest {
protected:
    XfceTest()
    {
        mManager.emplace(
            Shell("exec dbus-run-session -- xfwm4 --compositor=off --replace &>/dev/null"));
        // Starting the program does not wait for it, so this polls until wmctrl names the new
        // manager; clicks sent earlier could still meet the old one.
        Run("until wmctrl -m 2>/dev/null | grep -q Xfwm4; do sleep 0.1; done");
    }
    ~XfceTest() override
    {
        // Openbox takes over and xfwm4 ends by itself; the wait keeps the next test from starting
        // between the two.
        StartOpenbox(sManager, "--replace");
        EXPECT_TRUE(WaitFor([&] { return mManager->HasEnded(); })); // with its message bus
    }

    LRESULT Answer(HWND window, UINT message, WPARAM wParam, LPARAM lParam) override
    {
        if (message == WM_KEYDOWN)
            keysGoTo = window;
        return RealDeskTest::Answer(window, message, wParam, lParam);
    }

    HWND keysGoTo = nullptr;

private:
    std::optional<Program> mManager;
};

TEST_F(XfceTest, AClickBesideAPaletteTakesTheKeysFromIt)
{
    auto* const main = Make(L"main", WS_POPUP, {100, 100, 500, 400});
    auto* const palette = Make(L"palette", WS_POPUP, {550, 100, 700, 300}, main);
    for (auto* const window : {main, palette, main}) {
        Run(window == main ? "xdotool mousemove 200 200 click 1"
                           : "xdotool mousemove 600 200 click 1");
        Run("sleep 0.6; xdotool key space");
        EXPECT_TRUE(Await([&] { return keysGoTo != nullptr; }));
        EXPECT_EQ(keysGoTo, window);
        // Left as it is, the next Await would succeed at once with the previous window.
        keysGoTo = nullptr;
    }
}

TEST_F(XfceTest, AWindowMayBeRaisedWithoutTheKeys)
{
    auto* const other = Make(L"other", WS_POPUP, {550, 100, 700, 300});
    auto* const main = Make(L"main", WS_POPUP, {100, 100, 600, 400});
    Run("xdotool mousemove 200 200 click 1; sleep 0.5");
    SetWindowPos(other, nullptr, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
    // The stacking list runs from bottom to top, so what follows the last blank is the topmost
    // window.
    Run("sleep 0.6; id=$(xprop -root _NET_CLIENT_LIST_STACKING | sed 's/.* //'); xprop -id $id"
        " WM_NAME | grep -q other; xdotool key space");
    EXPECT_TRUE(Await([&] { return keysGoTo != nullptr; }));
    EXPECT_EQ(keysGoTo, main);
}

} // namespace
