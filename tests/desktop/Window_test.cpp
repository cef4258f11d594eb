#include "Dock.h"
#include "platform/desktop/x11.h"

#include <X11/Xlib.h>
#include <X11/Xutil.h>

namespace {

constexpr DWORD kMain = WS_OVERLAPPEDWINDOW;
constexpr DWORD kPalette = WS_POPUP | WS_CAPTION;

class WindowManagerTest : public RealDeskTest {
protected:
    LRESULT Answer(HWND window, UINT message, WPARAM wParam, LPARAM lParam) override
    {
        if (message == WM_SIZE)
            ++resized;
        if (message == WM_KEYDOWN)
            keysGoTo = window;
        if (message == WM_GETMINMAXINFO) {
            auto& limits = *reinterpret_cast<MINMAXINFO*>(lParam);
            limits.ptMinTrackSize = {300, 200};
            limits.ptMaxTrackSize = largest;
            return 0;
        }
        if (message == WM_SIZING && correct)
            correct(*reinterpret_cast<RECT*>(lParam));
        return RealDeskTest::Answer(window, message, wParam, lParam);
    }

    bool AwaitSize(HWND window, SIZE size)
    {
        return Await([=] {
            RECT bounds;
            GetWindowRect(window, &bounds);
            return bounds.right - bounds.left == size.cx && bounds.bottom - bounds.top == size.cy;
        });
    }

    static void RunForAWhile() { Run("sleep 0.4"); }

    POINT largest = {1300, 1100};
    std::function<void(RECT& bounds)> correct; // while people size a window
    int resized = 0;
    HWND main = nullptr;
    HWND keysGoTo = nullptr;
};

TEST_F(WindowManagerTest, MayHangWhileAWindowOpens)
{
    LetStandAt({100, 100}, "late");
    StopManager();
    main = Make(L"late", kMain, {100, 100, 500, 400});
    SignalManager(SIGCONT);
    Run("xdotool search --sync --onlyvisible --name ^late$ windowactivate --sync key a");
    EXPECT_TRUE(Await([&] { return keysGoTo == main; }));
}

TEST_F(WindowManagerTest, APaletteIsMinimisedWithItsOwner)
{
    main = Make(L"main", kMain, {100, 100, 500, 400});
    auto* const palette = Make(L"palette", kPalette, {550, 100, 700, 300}, main);
    auto* const flyout = CreateWindowExW(WS_EX_NOACTIVATE, L"RealDeskTest", L"flyout",
        WS_POPUP | WS_VISIBLE, 550, 400, 100, 100, main, nullptr, nullptr, nullptr);
    for (int i = 0; i < 3; ++i) {
        Run("xwininfo -name flyout | grep IsViewable");
        resized = 0;
        Run("xdotool search --sync --onlyvisible --name ^main$ windowminimize");
        EXPECT_TRUE(Await([&] { return IsIconic(main) && !IsWindowVisible(palette); }));
        RunForAWhile();
        EXPECT_TRUE(IsIconic(main));
        Run("xprop -name palette _NET_WM_STATE | grep HIDDEN");
        Run("xwininfo -name flyout | grep IsUnMapped"); // which no window manager does
        EXPECT_EQ(resized, 1) << "more than once is a flicker";

        Run("wmctrl -a main");
        EXPECT_TRUE(Await([&] { return !IsIconic(main) && IsWindowVisible(palette); }));
    }
    DestroyWindow(flyout);
}

TEST_F(WindowManagerTest, PeopleComeBackFromTheDesktopToTheirPalette)
{
    main = Make(L"main", kMain, {100, 100, 500, 400});
    auto* const palette = Make(L"palette", kPalette, {150, 150, 350, 300}, main);
    Activate("palette");
    Run("wmctrl -k on; sleep 0.8; wmctrl -k off; sleep 0.8; xdotool key a");
    EXPECT_TRUE(Await([&] { return keysGoTo; }));
    EXPECT_EQ(keysGoTo, palette);
}

TEST_F(WindowManagerTest, APaletteComesBackFromTheDesktopBehindTheProgramThatPeopleUse)
{
    main = Make(L"main", kMain, {100, 100, 500, 400});
    Make(L"palette", kPalette, {150, 150, 350, 300}, main);
    Program const other({GetHost("plain")});
    Run("xdotool search --sync --onlyvisible --name 'platform layer' windowactivate --sync");
    Run("wmctrl -k on; sleep 0.8; wmctrl -k off; sleep 0.8; xprop -root _NET_CLIENT_LIST_STACKING"
        " | grep -o '0x[0-9a-f]*$' | xargs -I ID xprop -id ID WM_NAME | grep 'platform layer'");
}

TEST_F(WindowManagerTest, ADialogHasTheKeysAgainAfterMinimising)
{
    main = Make(L"main", kMain, {100, 100, 500, 400});
    auto* const dialog = Make(L"dialog", kPalette, {150, 150, 350, 300}, main);
    EnableWindow(main, FALSE); // as long as the dialog is open
    SetActiveWindow(dialog);
    Run("xdotool search --sync --onlyvisible --name ^main$ windowminimize");
    EXPECT_TRUE(Await([&] { return IsIconic(main) && !IsWindowVisible(dialog); }));

    Run("wmctrl -a main");
    EXPECT_TRUE(Await([&] { return IsWindowVisible(dialog) && GetFocus() == dialog; }));
    Run("xdotool key space");
    EXPECT_TRUE(Await([&] { return keysGoTo == dialog; }));
}

TEST_F(WindowManagerTest, PeopleMayMinimiseAWindowAndChangeTheirMind)
{
    main = Make(L"main", kMain, {100, 100, 500, 400});
    AwaitFocus("main");
    for (std::string const pause : {"0", "0.1", "0.2"}) {
        SCOPED_TRACE(pause);
        keysGoTo = nullptr;
        Run("xdotool search --sync --onlyvisible --name ^main$ windowminimize; sleep " + pause
            + "; wmctrl -a main");
        AwaitFocus("main");
        RunForAWhile();
        EXPECT_FALSE(IsIconic(main));
        Run("xdotool key space");
        EXPECT_TRUE(Await([&] { return keysGoTo == main; }));
    }
}

// GNOME hides the windows and leaves one of them the focus, as the first case does anywhere.
TEST_F(WindowManagerTest, ProgramsLiveOnWhileTheDesktopShows)
{
    std::string const state = "xprop -name main -f _NET_WM_STATE 32a -set _NET_WM_STATE ";
    std::pair<std::string, std::string> const cases[] = {
        {state + "_NET_WM_STATE_HIDDEN", state + "_NET_WM_STATE_FOCUSED"},
        {"wmctrl -k on", "wmctrl -k off; sleep 0.5; wmctrl -a main"},
    };
    main = Make(L"main", kMain, {100, 100, 500, 400});
    AwaitFocus("main");
    RunForAWhile();
    for (auto const& [show, comeBack] : cases) {
        SCOPED_TRACE(show);
        Program const rescue(Shell("sleep 10; " + comeBack)); // of a program that stands still
        auto const start = GetTickCount();
        Run(show + "; sleep 1");
        EXPECT_LT(GetTickCount() - start, 8000u);
        Run(comeBack + "; sleep 1");
        keysGoTo = nullptr;
        Run("xdotool key a");
        EXPECT_TRUE(Await([&] { return keysGoTo == main; }));
        EXPECT_FALSE(IsIconic(main));
    }
}

// It has heard that people moved the window, and has yet to take that.
TEST_F(WindowManagerTest, AWindowStandsWhereABusyProgramHasPutIt)
{
    main = Make(L"main", kMain, {200, 150, 700, 550});
    RunForAWhile();
    EXPECT_EQ(std::system("wmctrl -r main -e 0,300,300,400,300; sleep 0.4"), 0);
    GetAsyncKeyState(VK_SHIFT);
    MoveWindow(main, 100, 120, 700, 500, TRUE);
    Run("sleep 1");
    RECT bounds;
    GetWindowRect(main, &bounds);
    EXPECT_EQ(bounds.left, 100);
    EXPECT_EQ(bounds.right, 800);
}

TEST_F(WindowManagerTest, TheFrameKnowsThatTheWindowIsMaximised)
{
    main = Make(L"main", kMain, {100, 100, 500, 400});
    for (bool const byFrame : {true, false}) {
        SCOPED_TRACE(byFrame);
        // In two steps, as fluxbox does it each time, and slowly on busy machines
        Run("wmctrl -r main -b add,maximized_vert; sleep " + std::string(byFrame ? "0.05" : "0.6"));
        Run("wmctrl -r main -b add,maximized_horz");
        EXPECT_TRUE(AwaitSize(main, {1280, 1024}));
        EXPECT_TRUE(IsZoomed(main));
        WINDOWPLACEMENT placement = {sizeof placement, 0, 0, {}, {}, {}};
        GetWindowPlacement(main, &placement);
        EXPECT_EQ(placement.rcNormalPosition.bottom, 400)
            << "that a program keeps for the next time";
        if (byFrame)
            SendMessageW(main, WM_SYSCOMMAND, SC_RESTORE, 0);
        else
            Run("wmctrl -r main -b remove,maximized_vert,maximized_horz");
        EXPECT_TRUE(AwaitSize(main, {400, 300}));
        RunForAWhile();
        EXPECT_TRUE(AwaitSize(main, {400, 300}));
        EXPECT_FALSE(IsZoomed(main));
    }
}

TEST_F(WindowManagerTest, AWindowMayStayAsLargeAsItWasWhenMaximised)
{
    main = Make(L"main", kMain, {100, 100, 500, 400});
    Run("wmctrl -r main -b add,maximized_vert,maximized_horz");
    EXPECT_TRUE(Await([&] { return IsZoomed(main); }));
    WINDOWPLACEMENT const placement = {
        sizeof(WINDOWPLACEMENT), 0, SW_SHOWNORMAL, {}, {}, {0, 0, 1280, 1024}};
    SetWindowPlacement(main, &placement);
    RunForAWhile();
    EXPECT_TRUE(AwaitSize(main, {1280, 1024}));
    EXPECT_FALSE(IsZoomed(main));
}

// Mutter and marco take one for a film that asks for the whole screen by itself.
TEST_F(WindowManagerTest, AMaximisedWindowIsItAgainAfterwards)
{
    struct {
        char const* name;
        char const* away;
        char const* back;
    } const cases[] = {
        {"minimised", "xdotool search --sync --onlyvisible --name ^main$ windowminimize",
            "wmctrl -a main"},
        {"on the whole screen", "wmctrl -r main -b add,fullscreen",
            "wmctrl -r main -b remove,fullscreen"},
    };
    main = Make(L"main", kMain, {100, 100, 500, 400});
    RunForAWhile();
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        SendMessageW(main, WM_SYSCOMMAND, SC_MAXIMIZE, 0);
        EXPECT_TRUE(AwaitSize(main, {1280, 1024}));
        RunForAWhile();
        Run(c.away);
        RunForAWhile();
        Run(c.back);
        RunForAWhile();
        EXPECT_TRUE(IsZoomed(main));
        SendMessageW(main, WM_SYSCOMMAND, SC_RESTORE, 0);
        RunForAWhile();
        EXPECT_TRUE(AwaitSize(main, {400, 300}));
    }
}

// Where people put it, maximise it by its title and go back. Mutter, KWin and marco know its old
// place.
TEST_F(WindowManagerTest, AWindowOnHalfOfTheScreenGetsItsOldSizeBack)
{
    main = Make(L"main", kMain, {300, 200, 800, 600});
    Activate("main");
    auto const getTitle = [&]() -> POINT {
        RECT bounds;
        GetWindowRect(main, &bounds);
        return {std::max(bounds.left, 0) + 100, bounds.top + 12};
    };
    auto const dragTitle = [&](POINT to) {
        auto const from = getTitle();
        std::string steps;
        for (int i = 0; i <= 20; ++i)
            steps += " mousemove " + std::to_string(from.x + (to.x - from.x) * i / 20) + " "
                + std::to_string(from.y + (to.y - from.y) * i / 20)
                + (i ? " sleep 0.03" : " mousedown 1 sleep 0.1");
        Run("xdotool" + steps + " sleep 0.4 mouseup 1 sleep 0.8");
    };
    dragTitle({0, 500});
    for (bool const isMaximised : {true, false}) {
        auto const [x, y] = getTitle();
        Run("xdotool mousemove " + std::to_string(x) + " " + std::to_string(y)
            + " click 1 click 1");
        EXPECT_TRUE(Await([&] { return IsZoomed(main) == isMaximised; }));
        Run("sleep 1");
    }
    dragTitle({700, 400});
    EXPECT_TRUE(AwaitSize(main, {500, 400}));
}

// As one that remembers how it was left. It also remembers what it goes back to.
TEST_F(WindowManagerTest, AWindowMayComeMaximised)
{
    main = CreateWindowExW(
        0, L"RealDeskTest", L"main", kMain, 100, 100, 400, 300, nullptr, nullptr, nullptr, nullptr);
    for (char const* const time : {"first", "again"}) {
        SCOPED_TRACE(time);
        ShowWindow(main, SW_SHOWMAXIMIZED);
        RunForAWhile();
        EXPECT_TRUE(AwaitSize(main, {1280, 1024}));
        EXPECT_TRUE(IsZoomed(main));
        Run("xprop -name main _NET_WM_STATE | grep MAXIMIZED");
        ShowWindow(main, SW_HIDE);
    }
    ShowWindow(main, SW_SHOWMAXIMIZED);
    RunForAWhile();
    Run("wmctrl -r main -b remove,maximized_vert,maximized_horz");
    EXPECT_TRUE(AwaitSize(main, {400, 300}));
    DestroyWindow(main);
}

TEST_F(WindowManagerTest, TheUserSizesWindowsWithinTheirLimits)
{
    largest = {1200, 1000};
    main = Make(L"main", kMain, {100, 100, 500, 400});
    auto* const palette = Make(L"palette", kPalette, {550, 100, 700, 300}, main);
    Run("wmctrl -r main -e 0,-1,-1,100,100");
    EXPECT_TRUE(AwaitSize(main, {300, 200}));
    Run("wmctrl -r main -e 0,-1,-1,1500,1500");
    EXPECT_TRUE(AwaitSize(main, {1200, 1000}));
    largest = {1100, 900};
    MoveWindow(main, 100, 100, 500, 400, FALSE);
    Run("wmctrl -r main -e 0,-1,-1,1500,1500");
    EXPECT_TRUE(AwaitSize(main, {1100, 900})) << "they change";
    Run("wmctrl -r palette -e 0,-1,-1,100,100");
    RunForAWhile();
    EXPECT_TRUE(AwaitSize(palette, {150, 200}));
    MoveWindow(palette, 550, 100, 100, 250, FALSE);
    RunForAWhile();
    EXPECT_TRUE(AwaitSize(palette, {100, 250})) << "the program may size it";
}

// While a program places a window it may allow that size alone.
TEST_F(WindowManagerTest, AWindowThatItsProgramHasPlacedMayStillGrow)
{
    main = Make(L"main", kMain, {100, 100, 500, 400});
    auto const usual = std::exchange(largest, {500, 350});
    MoveWindow(main, 300, 200, 500, 350, FALSE);
    largest = usual;
    RunForAWhile();
    Run("wmctrl -r main -e 0,-1,-1,800,700");
    EXPECT_TRUE(AwaitSize(main, {800, 700}));
}

// Xfwm4 goes by what it has heard of the pointer.
TEST_F(WindowManagerTest, PeopleMoveAndSizeWindowsByTheirFrames)
{
    main = Make(L"main", kMain, {100, 100, 500, 400});
    Run("xdotool search --sync --onlyvisible --name ^main$ >/dev/null");
    RunForAWhile();
    struct {
        char const* name;
        POINT inside;
        SIZE moved, grown;
    } const cases[] = {
        {"title", {200, 15}, {100, 60}, {0, 0}},
        {"lower right corner", {398, 298}, {0, 0}, {100, 60}},
        {"left edge", {2, 150}, {100, 0}, {-100, 0}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        RECT before, after;
        GetWindowRect(main, &before);
        auto const getPlace = [&](POINT inside) {
            return std::to_string(before.left + inside.x) + " "
                + std::to_string(before.top + inside.y);
        };
        // Sway tells only who is under the pointer that the button came up.
        Run("xdotool mousemove " + getPlace(c.inside)
            + " sleep 0.1 mousedown 1; for i in {1..10}; do"
              " xdotool mousemove_relative 10 6 sleep 0.05; done; xdotool mouseup 1 sleep 0.1"
              " mousemove "
            + getPlace({250, 180}));
        EXPECT_TRUE(Await([&] { return GetAsyncKeyState(VK_LBUTTON) >= 0; }));
        RunForAWhile();
        GetWindowRect(main, &after);
        EXPECT_NEAR(after.left - before.left, c.moved.cx, 10);
        EXPECT_NEAR(after.top - before.top, c.moved.cy, 6);
        EXPECT_NEAR(after.right - before.right, c.moved.cx + c.grown.cx, 10);
        EXPECT_NEAR(after.bottom - before.bottom, c.moved.cy + c.grown.cy, 6);

        // The pointer goes on as before.
        auto const isAt = [](POINT place) {
            POINT pointer;
            GetCursorPos(&pointer);
            return pointer.x == place.x && pointer.y == place.y;
        };
        POINT const centre = {(after.left + after.right) / 2, (after.top + after.bottom) / 2};
        Run("xdotool mousemove " + std::to_string(centre.x) + " " + std::to_string(centre.y));
        EXPECT_TRUE(Await([&] { return isAt(centre); }));
    }
}

// Long after the drag has begun
TEST_F(WindowManagerTest, TheProgramCorrectsTheSizeThatPeopleWant)
{
    struct {
        char const* name;
        std::function<void(RECT& bounds)> correct;
        SIZE size;
    } const cases[] = {
        {"at least 450",
            [](RECT& bounds) { bounds.right = std::max(bounds.right, bounds.left + 450); },
            {450, 300}},
        {"even", [](RECT& bounds) { bounds.right -= (bounds.right - bounds.left) % 2; },
            {438, 300}},
    };
    main = Make(L"main", kMain, {100, 100, 600, 400});
    Run("xdotool search --sync --onlyvisible --name ^main$ >/dev/null");
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        correct = nullptr;
        MoveWindow(main, 100, 100, 500, 300, FALSE);
        RunForAWhile();
        correct = c.correct;
        Run("xdotool mousemove 598 250 sleep 0.1 mousedown 1 mousemove_relative -- -10 0 sleep 0.1;"
            " for i in {1..3}; do xdotool mousemove_relative -- -17 0 sleep 0.05; done;"
            " xdotool mouseup 1");
        EXPECT_TRUE(AwaitSize(main, c.size));
        RunForAWhile();
        EXPECT_TRUE(AwaitSize(main, c.size));
    }
}

// For xfwm4 and KWin it is not enough to be as large.
TEST_F(WindowManagerTest, AFilmCoversThePanelForAsLongAsItFillsTheScreen)
{
    Dock const panel({0, 1000, 1280, 1024}, {0, 0, 0, 24, 0, 0, 0, 0, 0, 0, 0, 1279});
    EXPECT_TRUE(Await([&] { return !panel.IsCovered(); }));
    main = Make(L"film", WS_POPUP, {0, 0, 1280, 1024});
    SetForegroundWindow(main);
    EXPECT_TRUE(Await([&] { return panel.IsCovered(); }));
    MoveWindow(main, 100, 100, 400, 300, FALSE);
    EXPECT_TRUE(Await([&] { return !panel.IsCovered(); }));
    RunForAWhile();
    EXPECT_TRUE(AwaitSize(main, {400, 300}));
}

// In the two ways in which programs fill the screen
TEST_F(WindowManagerTest, AWindowIsAfterAFilmWhatItWasBefore)
{
    constexpr int kTop = 984; // of the panel
    Dock const panel({0, kTop, 1280, 1024}, {0, 0, 0, 40, 0, 0, 0, 0, 0, 0, 0, 1279});
    main = Make(L"main", kMain, {100, 100, 500, 400});
    AwaitFocus("main");
    auto const setFrame = [&](bool has) {
        auto const style = GetWindowLongW(main, GWL_STYLE);
        SetWindowLongW(main, GWL_STYLE, has ? style | LONG(kMain) : style & ~LONG(kMain));
    };
    for (bool const isMaximised : {false, true}) {
        SCOPED_TRACE(isMaximised);
        SIZE const before = isMaximised ? SIZE{1280, kTop} : SIZE{400, 300};
        if (isMaximised)
            ShowWindow(main, SW_SHOWMAXIMIZED);
        EXPECT_TRUE(AwaitSize(main, before));
        for (bool const byPlacement : {true, false}) {
            SCOPED_TRACE(byPlacement);
            RunForAWhile();
            if (!byPlacement)
                ShowWindow(main, SW_RESTORE);
            WINDOWPLACEMENT placement = {sizeof placement, 0, 0, {}, {}, {}};
            GetWindowPlacement(main, &placement);
            setFrame(false);
            SetWindowPos(main, nullptr, 0, 0, 1280, 1024, SWP_NOZORDER | SWP_FRAMECHANGED);
            EXPECT_TRUE(Await([&] { return panel.IsCovered(); }));
            RunForAWhile();

            setFrame(true);
            SetWindowPlacement(main, &placement);
            if (!byPlacement && isMaximised)
                ShowWindow(main, SW_SHOWMAXIMIZED);
            RunForAWhile();
            EXPECT_TRUE(AwaitSize(main, before));
            EXPECT_EQ(IsZoomed(main), isMaximised);
            EXPECT_FALSE(panel.IsCovered());
        }
    }
    ShowWindow(main, SW_RESTORE);
    RunForAWhile();
    EXPECT_TRUE(AwaitSize(main, {400, 300}));
}

// Such as "Volume 40 %" over a film
TEST_F(WindowManagerTest, AClickThroughAWindowLeavesTheKeysBelow)
{
    main = Make(L"main", kMain, {100, 100, 500, 400});
    auto* const over = Make(L"over", WS_POPUP, {150, 150, 450, 350}, main);
    for (bool const isThrough : {true, false, true}) {
        SCOPED_TRACE(isThrough);
        SetWindowLongW(over, GWL_EXSTYLE, isThrough ? WS_EX_LAYERED | WS_EX_TRANSPARENT : 0);
        SetForegroundWindow(main);
        AwaitFocus("main");
        keysGoTo = nullptr;
        Run("xdotool mousemove 300 250 click 1 sleep 0.4 key a");
        EXPECT_TRUE(Await([&] { return keysGoTo; }));
        EXPECT_EQ(keysGoTo, isThrough ? main : over);
    }
}

// As who watches the session's bus sees it
TEST_F(WindowManagerTest, TheScreenStaysBrightForAsLongAsAFilmFillsIt)
{
    TemporaryFolder const folder;
    std::string const heard = folder.path / "heard";
    auto const address = "unix:abstract=zylui-film-" + std::to_string(getpid());
    Program const bus(Shell(
        "exec dbus-daemon --session --nofork --nopidfile --address=" + address + " 2>/dev/null"));
    Program const watch(Shell("export DBUS_SESSION_BUS_ADDRESS=" + address
        + "; until dbus-send --session / a.b.C; do sleep 0.1; done 2>/dev/null;"
          " exec stdbuf -oL dbus-monitor >"
        + Quote(heard)));
    Run("until grep -qs NameLost " + Quote(heard) + "; do sleep 0.1; done"); // it watches
    auto const* const variable = "DBUS_SESSION_BUS_ADDRESS";
    auto const* const before = std::getenv(variable);
    std::string const usual = before ? before : "";
    setenv(variable, address.c_str(), /*overwrite=*/true);

    main = Make(L"main", kMain, {100, 100, 500, 400});
    auto* const film = Make(L"film", WS_POPUP, {0, 0, 1280, 1024});
    Run("until grep -q member=Inhibit " + Quote(heard) + "; do sleep 0.1; done");
    std::string const hasLeft = "sed '1,/member=Inhibit/d' " + Quote(heard)
        + " | grep -A3 NameOwnerChanged | grep -q 'string \"\"'";
    RunForAWhile();
    Run("! " + hasLeft);
    ShowWindow(film, SW_HIDE);
    Run("until " + hasLeft + "; do sleep 0.1; done");
    before ? setenv(variable, usual.c_str(), /*overwrite=*/true) : unsetenv(variable);
}

// A window of another program, at 700, 100
class Panel {
public:
    Panel()
    {
        XSetWindowAttributes attributes = {};
        attributes.override_redirect = True;
        attributes.event_mask = ButtonPressMask;
        XMapRaised(mDisplay,
            XCreateWindow(mDisplay, DefaultRootWindow(mDisplay), 700, 100, 200, 200, 0,
                CopyFromParent, InputOutput, CopyFromParent, CWOverrideRedirect | CWEventMask,
                &attributes));
        XSync(mDisplay, False);
    }
    ~Panel() { XCloseDisplay(mDisplay); }

    bool IsPressed()
    {
        XSync(mDisplay, False);
        XEvent event;
        return XCheckTypedEvent(mDisplay, ButtonPress, &event);
    }

private:
    Display* mDisplay = XOpenDisplay(nullptr);
};

// As an animation may
class RestlessWindowTest : public RealDeskTest {
protected:
    LRESULT Answer(HWND window, UINT message, WPARAM wParam, LPARAM lParam) override
    {
        if (message != WM_PAINT)
            return RealDeskTest::Answer(window, message, wParam, lParam);
        PAINTSTRUCT paint;
        PatBlt(BeginPaint(window, &paint), 0, 0, 100, 100, WHITENESS);
        EndPaint(window, &paint);
        InvalidateRect(window, nullptr, FALSE);
        return 0;
    }

    // Paints until the screen has the colour there.
    bool AwaitColor(POINT place, unsigned long color)
    {
        auto const isSeen = [&] {
            auto* const image = XGetImage(mDisplay.get(), DefaultRootWindow(mDisplay.get()),
                place.x, place.y, 1, 1, AllPlanes, ZPixmap);
            bool const isThere = XGetPixel(image, 0, 0) == color;
            XDestroyImage(image);
            return isThere;
        };
        MSG message;
        DWORD const start = GetTickCount();
        while (!isSeen() && GetTickCount() - start < 5000 && GetMessageW(&message, nullptr, 0, 0))
            DispatchMessageW(&message);
        return isSeen();
    }

    void PretendCompositor()
    {
        auto const name = XInternAtom(mDisplay.get(), "_NET_WM_CM_S0", False);
        if (XGetSelectionOwner(mDisplay.get(), name))
            return; // there is one
        auto const root = DefaultRootWindow(mDisplay.get());
        XSetSelectionOwner(mDisplay.get(), name,
            XCreateSimpleWindow(mDisplay.get(), root, 0, 0, 1, 1, 0, 0, 0), CurrentTime);
        XSync(mDisplay.get(), False);
    }

private:
    std::unique_ptr<Display, int (*)(Display*)> const mDisplay{
        XOpenDisplay(nullptr), XCloseDisplay};
};

TEST_F(RestlessWindowTest, IsSeenThoughItPaintsItselfAllTheTime)
{
    auto* const window = Make(L"restless", WS_POPUP, {100, 100, 200, 200});
    EXPECT_TRUE(AwaitColor({150, 150}, 0xFFFFFF));
    ShowWindow(window, SW_HIDE);
}

// The desktop has no compositor until then.
TEST_F(RestlessWindowTest, IsSeenThroughAPictureThatIsClearThere)
{
    using platform::Desktop;

    auto* const window = Make(L"restless", WS_POPUP, {100, 100, 200, 200});
    EXPECT_TRUE(AwaitColor({105, 105}, 0xFFFFFF));
    Desktop::SurfaceOptions options;
    options.kind = Desktop::Kind::Tip;
    options.perPixelAlpha = true;
    options.bounds = {140, 140, 142, 141};
    auto const picture = Desktop::Get().Create(options);
    Desktop::Get().Show(picture, /*activate=*/false);
    std::uint32_t pixels[] = {0xFFFF0000, 0};
    RECT const whole = {0, 0, 2, 1};
    Desktop::Get().Present(picture, {pixels, 2, 1, 8}, &whole, 1);
    EXPECT_TRUE(AwaitColor({140, 140}, 0xFF0000));
    EXPECT_TRUE(AwaitColor({141, 140}, 0xFFFFFF));

    PretendCompositor(); // nobody cuts out any more what is clear
    pixels[1] = pixels[0];
    Desktop::Get().Present(picture, {pixels, 2, 1, 8}, &whole, 1);
    EXPECT_TRUE(AwaitColor({141, 140}, 0xFF0000));
    Desktop::Get().Destroy(picture);
    ShowWindow(window, SW_HIDE);
}

// To show what lies below all windows. Marco and mutter then have them minimised.
TEST_F(WindowManagerTest, AProgramBringsBackAWindowThatTheDesktopHides)
{
    main = Make(L"main", kMain, {100, 100, 500, 400});
    AwaitFocus("main");
    Run("wmctrl -k on; sleep 1");
    ShowWindow(main, SW_RESTORE);
    RunForAWhile();
    EXPECT_FALSE(IsIconic(main));
    Run("! xprop -name main _NET_WM_STATE | grep HIDDEN");
    Run("wmctrl -k off");
}

// The window manager forgets all of a window that is hidden.
TEST_F(WindowManagerTest, AWindowThatIsShownAgainIsWhatItWasBefore)
{
    main = Make(L"main", kMain, {100, 100, 500, 400});
    auto* const palette = Make(L"palette", kPalette, {550, 100, 700, 300}, main);
    SetWindowPos(palette, HWND_TOPMOST, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
    for (char const* const time : {"first", "again"}) {
        SCOPED_TRACE(time);
        RunForAWhile();
        Run("xprop -name palette _NET_WM_STATE | grep SKIP_TASKBAR | grep ABOVE");
        ShowWindow(palette, SW_HIDE);
        RunForAWhile();
        ShowWindow(palette, SW_SHOWNA);
    }
}

// The X server keeps its colours, for one.
TEST_F(WindowManagerTest, NothingOfAWindowIsLeftAtItsEnd)
{
    static bool failed;
    TemporaryFolder const folder;
    std::string const file = folder.path / "map";
    auto* const display = XOpenDisplay(nullptr);
    main = Make(L"main", WS_POPUP, {100, 100, 500, 400});
    Run("xwininfo -name main | sed -n 's/.*Colormap: \\([0-9a-fx]*\\).*/\\1/p' >" + Quote(file));
    unsigned long map = 0;
    std::ifstream(file) >> std::hex >> map;
    auto* const handler =
        XSetErrorHandler([](Display*, XErrorEvent*) { return int(failed = true); });
    auto const exists = [&] {
        XColor color = {};
        failed = false;
        XQueryColor(display, map, &color);
        return !failed;
    };
    EXPECT_TRUE(exists());
    DestroyWindow(main);
    EXPECT_TRUE(Await([&] { return !exists(); }));
    XSetErrorHandler(handler);
    XCloseDisplay(display);
}

TEST_F(WindowManagerTest, AWindowThatAnotherProgramDestroysIsClosed)
{
    main = Make(L"main", WS_POPUP, {100, 100, 500, 400});
    Run("xdotool search --name '^main$' windowclose");
    EXPECT_TRUE(Await([&] { return !IsWindow(main); }));
}

TEST_F(WindowManagerTest, WhatAHostAsksOfAWindowThatHasGoneEndsNothing)
{
    constexpr ::Window kGone = 1;
    main = Make(L"main", kMain, {100, 100, 500, 400});
    auto* const display = XOpenDisplay(nullptr);
    XMapWindow(display, kGone);
    XSync(display, False);
    XCloseDisplay(display);
}

class RealMenuTest : public WindowManagerTest {
protected:
    LRESULT Answer(HWND window, UINT message, WPARAM wParam, LPARAM lParam) override
    {
        if (message == WM_RBUTTONUP) {
            auto* const menu = CreatePopupMenu();
            wchar_t text[] = L"Item";
            MENUITEMINFOW item = {};
            item.cbSize = sizeof item;
            item.fMask = MIIM_TYPE;
            item.dwTypeData = text;
            InsertMenuItemW(menu, 0, TRUE, &item);
            SetTimer(window, 1, 100, nullptr);
            TrackPopupMenu(menu, TPM_RETURNCMD, 200, 200, 0, window, nullptr);
            KillTimer(window, 1);
            DestroyMenu(menu);
            hasClosed = true;
        } else if (message == WM_TIMER && !hand) { // the menu is open
            hand.emplace(Shell("xdotool mousemove 750 150 click 1"));
        } else if (message == WM_TIMER && (isPanelPressed = panel.IsPressed())) {
            ReleaseCapture(); // or the menu would stay for ever
        }
        return WindowManagerTest::Answer(window, message, wParam, lParam);
    }

    Panel panel;
    bool isPanelPressed = false;
    bool hasClosed = false;
    std::optional<Program> hand;
};

TEST_F(RealMenuTest, AClickElsewhereOnlyClosesTheMenu)
{
    main = Make(L"main", kMain, {100, 100, 500, 400});
    Run("xdotool search --sync --onlyvisible --name ^main$ mousemove 300 300 click 1 click 3");
    EXPECT_TRUE(Await([&] { return hasClosed && hand->HasEnded(); })); // with the button up
    EXPECT_FALSE(isPanelPressed || panel.IsPressed());
}

} // namespace
