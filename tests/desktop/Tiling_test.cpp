/*
 * Replaces the window manager by i3 and checks that presses and keys still find windows that do
 * not stand where they asked to. Answer notes where a press fell and which window got a key.
 */
#include "RealDeskTest.h"

#include <fstream>

namespace {

// A window manager that places and sizes all windows itself, and minimises none
class TilingTest : public RealDeskTest {
protected:
    TilingTest()
    {
        std::string const settings = mFolder.path / "settings";
        std::ofstream(settings) << "font pango:monospace 10\n";
        mManager.emplace(Shell("exec i3 --replace -c " + Quote(settings) + " &>/dev/null"));
        // Only once i3 answers does it surely manage the windows that a test makes.
        Run("until i3-msg -t get_version &>/dev/null; do sleep 0.1; done");
    }
    // Openbox takes over while i3 still runs, since mManager ends after this body.
    ~TilingTest() override { StartOpenbox(sManager, "--replace"); }

    LRESULT Answer(HWND window, UINT message, WPARAM wParam, LPARAM lParam) override
    {
        if (message == WM_LBUTTONDOWN)
            pressed = {GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)};
        if (message == WM_KEYDOWN)
            keysGoTo = window;
        return RealDeskTest::Answer(window, message, wParam, lParam);
    }

    POINT pressed = {-1, -1};
    HWND keysGoTo = nullptr;

private:
    TemporaryFolder mFolder;
    std::optional<Program> mManager;
};

TEST_F(TilingTest, AClickCountsWhereThePointerIs)
{
    Make(L"tile", WS_POPUP | WS_THICKFRAME, {100, 100, 500, 400});
    Run("xdotool search --sync --onlyvisible --name ^tile$ >/dev/null; sleep 0.5; xdotool "
        "mousemove 300 310"
        " click 1");
    EXPECT_TRUE(Await([&] { return pressed.x >= 0; }));
    // The tile fills the screen from 0, 0. Were it still thought to be at 100, 100 as asked, 200
    // and 210 would come.
    EXPECT_EQ(pressed.x, 300); // at 0, 0 there is nothing else
    EXPECT_EQ(pressed.y, 310);
}

TEST_F(TilingTest, AWindowThatCannotBeMinimisedLivesOn)
{
    Make(L"other", WS_POPUP | WS_THICKFRAME, {100, 100, 500, 400});
    auto* const window = Make(L"tile", WS_POPUP | WS_THICKFRAME, {100, 100, 500, 400});
    Run("xdotool search --sync --onlyvisible --name ^tile$ >/dev/null; sleep 0.5");
    ShowWindow(window, SW_SHOWMINIMIZED);
    EXPECT_TRUE(Await([&] { return !IsIconic(window); }));
    // i3 puts the two side by side, so 900 lies in tile, the second one.
    Run("xdotool mousemove 900 310 click 1; sleep 0.3; xdotool key a");
    EXPECT_TRUE(Await([&] { return keysGoTo == window; }));
}

} // namespace
