/*
 * Checks which window is active and which one gets the keys while a real X desktop, its window
 * manager and other programs have their say. Commands such as xdotool and xprop play the user and
 * look at the desktop from outside, while the fixture notes the messages that the windows get. A
 * test compares both views, since the desktop's focus and the program's active window change at
 * different moments. The notes pile up during a test, so one that waits for something new has to
 * clear them first.
 */
#include "RealDeskTest.h"

#include <X11/Xatom.h>
#include <X11/Xlib.h>

#include <set>

namespace {

class ActivationTest : public RealDeskTest {
protected:
    LRESULT Answer(HWND window, UINT message, WPARAM wParam, LPARAM lParam) override
    {
        heard.insert(message);
        // Only the latest window is kept. A test that presses a key more than once sets this back
        // to null in between, or the earlier key could pass for the new one.
        if (message == WM_KEYDOWN)
            keysGoTo = window;
        // Losing the activation is left out, so the list holds just the windows that became
        // active, in their order.
        if (message == WM_ACTIVATE && wParam != WA_INACTIVE)
            activated.push_back(window);
        return RealDeskTest::Answer(window, message, wParam, lParam);
    }

    // The program hears of what happens, but is too busy to take it.
    static void RunWhileBusy(std::string const& command)
    {
        Program program(Shell(command));
        EXPECT_TRUE(WaitFor([&] {
            // The answer is dropped. The call is made for its effect on what the program has
            // heard, not for the state of the key.
            GetAsyncKeyState(VK_SHIFT);
            return program.HasEnded();
        }));
        EXPECT_TRUE(program.Succeeds()) << command;
    }

    // The desktop has given it the keys, and the program knows.
    static void AwaitActive(HWND window, std::string const& title)
    {
        AwaitFocus(title);
        // With a null window and another program's title, this checks the opposite: people are
        // elsewhere, and the program knows that none of its windows is active.
        EXPECT_TRUE(Await([=] { return GetActiveWindow() == window; })) << title;
    }

    // Returns at once if the message came at any time since the test began or since heard was last
    // cleared.
    bool AwaitMessage(UINT message)
    {
        return Await([=] { return heard.count(message) > 0; });
    }

    std::set<UINT> heard;
    HWND keysGoTo = nullptr;
    std::vector<HWND> activated;
};

// Turning the wheel over a window must reach it without making it active, and a click must do
// both.
TEST_F(ActivationTest, TheMouseWorksWhileAnotherProgramIsActive)
{
    auto* const window = Make(L"clicked", WS_POPUP, {900, 100, 1100, 300});
    Program const other({GetHost("plain")});
    Run("xdotool search --sync --onlyvisible --name 'platform layer' windowactivate --sync");
    ASSERT_TRUE(Await([] { return !GetActiveWindow(); }));

    // X reports the wheel as buttons, and 5 is one step down. The point 1000, 200 is the middle of
    // the window, which spans 900 to 1100 and 100 to 300.
    Run("xdotool mousemove 1000 200 click 5");
    EXPECT_TRUE(AwaitMessage(WM_MOUSEWHEEL));
    EXPECT_EQ(GetActiveWindow(), nullptr);
    Run("xdotool click 1");
    EXPECT_TRUE(AwaitMessage(WM_LBUTTONDOWN));
    EXPECT_EQ(GetActiveWindow(), window);
}

// Nobody captures the mouse here. Coming back into the window on the way ends what X does by
// itself.
TEST_F(ActivationTest, AClickCountsAfterAPressThatEndedOutside)
{
    Make(L"pressed", WS_POPUP, {900, 100, 1100, 300});
    Run("xdotool search --sync --onlyvisible --name ^pressed$ windowactivate --sync");
    // The window ends at y = 300, so the pointer goes out to 400, back in to 200 and out again,
    // and the button is let go outside.
    Run("xdotool mousemove 1000 200 mousedown 1; for y in 400 200 400; do sleep 0.1;"
        " xdotool mousemove 1000 $y; done; sleep 0.1; xdotool mouseup 1");
    // The first press has already left its WM_LBUTTONDOWN here. Without this the wait below would
    // end before the second click arrived.
    heard.clear();
    Run("xdotool mousemove 1010 210 click 1");
    EXPECT_TRUE(AwaitMessage(WM_LBUTTONDOWN));
}

// Else the desktop's own keys, such as Alt+F4, would be for the owner.
TEST_F(ActivationTest, ADialogHasTheKeysAlsoAfterAPressOnItsOwner)
{
    auto* const main = Make(L"main", WS_OVERLAPPEDWINDOW, {100, 100, 600, 500});
    auto* const dialog = Make(L"dialog", WS_POPUP | WS_CAPTION, {150, 150, 350, 300}, main);
    // A disabled owner is what makes the dialog modal, so clicks on main have to lead back to the
    // dialog.
    EnableWindow(main, FALSE);
    SetActiveWindow(dialog);
    AwaitActive(dialog, "dialog");
    // Both points lie in main but outside the dialog's rectangle: 500, 400 is to the right of it
    // and below, and 300, 115 is above its top edge at 150.
    for (std::string const place : {"500 400", "300 115"}) {
        Run("xdotool mousemove " + place + " click 1 sleep 0.5");
        AwaitActive(dialog, "dialog");
    }
}

TEST_F(ActivationTest, PeopleSwitchFromADialogToAnotherProgramAndBack)
{
    std::string const title = "zylui.on.the.platform.layer";
    Program const other({GetHost("plain")});
    Activate(title);
    auto* const main = Make(L"main", WS_OVERLAPPEDWINDOW, {100, 100, 600, 500});
    auto* const dialog = Make(L"dialog", WS_POPUP | WS_CAPTION, {150, 150, 350, 300}, main);
    EnableWindow(main, FALSE);
    SetActiveWindow(dialog);
    AwaitActive(dialog, "dialog");
    // The second round shows that the way back still works after people have been away once.
    for (int i = 0; i < 2; ++i) {
        // Alt stays down before and after Tab, so the window manager sees one complete switch to
        // the window used before.
        std::string const change = "xdotool keydown alt sleep 0.1 key Tab sleep 0.1 keyup alt";
        Run("sleep 0.5; " + change);
        AwaitActive(nullptr, title);
        Run("sleep 0.5; " + change);
        AwaitActive(dialog, "dialog");
    }
}

TEST_F(ActivationTest, PeopleComeBackToADialogRatherThanToAPalette)
{
    std::string const title = "zylui.on.the.platform.layer";
    Program const other({GetHost("plain")});
    Activate(title);
    auto* const main = Make(L"main", WS_OVERLAPPEDWINDOW, {100, 100, 600, 500});
    // The palette has the same owner as the dialog and stays enabled, so it is a real rival for
    // the keys when people return.
    Make(L"palette", WS_POPUP, {650, 100, 800, 300}, main);
    auto* const dialog = Make(L"dialog", WS_POPUP | WS_CAPTION, {150, 150, 350, 300}, main);
    EnableWindow(main, FALSE);
    SetActiveWindow(dialog);
    AwaitActive(dialog, "dialog");
    Run("sleep 0.5");
    Activate(title);
    AwaitActive(nullptr, title);
    // People pick main, which is disabled. The keys have to end up in the dialog, neither in main
    // nor in the palette.
    Run("sleep 0.5; xdotool search --onlyvisible --name ^main$ windowactivate; sleep 0.5");
    AwaitActive(dialog, "dialog");
}

TEST_F(ActivationTest, AWindowWithTheFocusGetsTheKeysOnceItIsShown)
{
    Make(L"other", WS_POPUP, {100, 100, 500, 400});
    Run("xdotool search --sync --onlyvisible --name ^other$ windowactivate --sync");
    auto* const window = CreateWindowExW(0, L"RealDeskTest", L"prepared", WS_POPUP, 600, 100, 200,
        200, nullptr, nullptr, nullptr, nullptr);
    // The window has no WS_VISIBLE yet, so the focus is set while it is hidden. SW_SHOWNA then
    // shows it without activating it, and the desktop has to be asked for the keys separately.
    SetFocus(window);
    ShowWindow(window, SW_SHOWNA);
    SetActiveWindow(window);
    AwaitFocus("prepared");
    DestroyWindow(window);
}

// As one that lives in the panel, or after a picture that shows while the program loads
TEST_F(ActivationTest, AWindowThatComesAfterAllHaveGoneGetsTheKeys)
{
    // The first round hides a window and shows the same one again. The second destroys it and
    // makes a new one, so nothing of the old window can help.
    for (bool const isSame : {true, false}) {
        SCOPED_TRACE(isSame);
        auto* window = Make(L"first", WS_OVERLAPPEDWINDOW, {100, 100, 500, 400});
        SetActiveWindow(window);
        Run("sleep 0.5");
        if (isSame)
            ShowWindow(window, SW_HIDE);
        else
            DestroyWindow(window);
        // Gives the desktop time to notice that the program has no window left on the screen
        // before the next one appears.
        Run("sleep 0.5");
        if (isSame)
            ShowWindow(window, SW_SHOWNA);
        else
            window = Make(L"second", WS_OVERLAPPEDWINDOW, {100, 100, 500, 400});
        SetActiveWindow(window);
        AwaitFocus(isSame ? "first" : "second");
        Run("xdotool key a");
        EXPECT_TRUE(Await([&] { return keysGoTo == window; }));
        EXPECT_EQ(GetActiveWindow(), window);
        // Leaves no window behind, so the next round also starts from nothing.
        DestroyWindow(window);
    }
}

TEST_F(ActivationTest, AWindowGetsTheKeysHoweverLateTheDesktopShowsIt)
{
    for (int const command : {SW_SHOWNORMAL, SW_SHOWNA}) { // it may be activated after that only
        SCOPED_TRACE(command);
        auto* const window = CreateWindowExW(0, L"RealDeskTest", L"late", WS_POPUP, 100, 100, 400,
            300, nullptr, nullptr, nullptr, nullptr);
        // Stopped before the window is shown, the manager cannot take up the request until
        // SIGCONT. SetActiveWindow is therefore called while the desktop has yet to show the
        // window.
        StopManager();
        ShowWindow(window, command);
        SetActiveWindow(window);
        // A full second passes with the request still open, so an activation that is tried only
        // for a short while would come to nothing.
        Run("sleep 1");
        SignalManager(SIGCONT);
        AwaitFocus("late");
        Run("xdotool key a");
        EXPECT_TRUE(Await([&] { return keysGoTo == window; }));
        EXPECT_EQ(GetActiveWindow(), window);
        DestroyWindow(window);
    }
}

TEST_F(ActivationTest, AWindowThatIsHiddenForAMomentGetsTheKeysWithTheFocus)
{
    auto* const window = Make(L"hidden", WS_POPUP, {100, 100, 500, 400});
    AwaitFocus("hidden");
    Run("sleep 0.5");
    // Nothing is awaited between hiding and showing, so the desktop may still be busy with the
    // first when the second arrives.
    ShowWindow(window, SW_HIDE);
    ShowWindow(window, SW_SHOWNORMAL);
    AwaitFocus("hidden");
    Run("sleep 0.5; xdotool key a");
    EXPECT_TRUE(Await([&] { return keysGoTo == window; }));
    EXPECT_EQ(GetActiveWindow(), window);
}

TEST_F(ActivationTest, AWindowThatComesBackHasTheKeysRatherThanItsPalette)
{
    auto* const other = Make(L"other", WS_POPUP, {100, 500, 500, 800});
    auto* const main = Make(L"main", WS_POPUP, {100, 100, 500, 400});
    Make(L"palette", WS_POPUP, {550, 100, 700, 300}, main);
    SetActiveWindow(main);
    AwaitFocus("main");
    ShowWindow(main, SW_SHOWMINIMIZED);
    // With main minimised its palette is no choice either, so the keys go to the unrelated window.
    AwaitActive(other, "other");
    ShowWindow(main, SW_RESTORE);
    AwaitFocus("main");
    Run("sleep 0.6; xdotool key space");
    // Waits for a key in whichever window and compares afterwards. A key that went to the palette
    // then shows up as the wrong window instead of as a wait that ran out.
    EXPECT_TRUE(Await([&] { return keysGoTo != nullptr; }));
    EXPECT_EQ(keysGoTo, main);
}

TEST_F(ActivationTest, AWindowThatOpensWhilePeopleAreElsewhereTakesNoKeysFromThem)
{
    Make(L"first", WS_POPUP, {900, 100, 1100, 300});
    AwaitFocus("first");
    Program const other({GetHost("plain")});
    Activate("zylui on the platform layer");
    ASSERT_TRUE(Await([] { return !GetActiveWindow(); }));
    Make(L"second", WS_POPUP, {900, 400, 1100, 600});
    // The helper program's window must still have the focus well after the second window appeared.
    // The status of the whole pipeline is that of grep.
    Run("sleep 0.6; xdotool getwindowfocus getwindowname | grep -q 'platform layer'");
}

// A plug-in may show its menu for a button in a window of the program's own.
TEST_F(ActivationTest, AMenuOpensBesideWindowsThatTheHostHasMadeItself)
{
    auto* const window = Make(L"ours", WS_POPUP, {900, 100, 1100, 300});
    AwaitFocus("ours");
    auto* const display = XOpenDisplay(nullptr);
    // Made with plain Xlib calls on a connection of its own, so the platform layer has no HWND for
    // this window although it belongs to the same process.
    auto const own = XCreateSimpleWindow(
        display, DefaultRootWindow(display), 100, 100, 300, 200, 0, 0, /*background=*/0);
    // Xlib takes 32-bit property data as an array of long, even where long has 64 bits, so the
    // process number has to be widened first.
    auto const process = static_cast<long>(getpid());
    XChangeProperty(display, own, XInternAtom(display, "_NET_WM_PID", False), XA_CARDINAL, 32,
        PropModeReplace, reinterpret_cast<unsigned char const*>(&process), 1);
    XStoreName(display, own, "host");
    XMapWindow(display, own);
    // Xlib keeps requests in a buffer. Without this the server might not hear of the window while
    // xdotool waits for it to appear.
    XFlush(display);
    Run("xdotool search --sync --onlyvisible --name ^host$ windowactivate --sync");
    // The focus is in this very process, yet no window that the platform layer knows is active.
    // That is the state in which the menu has to open.
    ASSERT_TRUE(Await([] { return !GetActiveWindow(); }));

    auto* const menu = CreatePopupMenu();
    MENUITEMINFOW item = {};
    item.cbSize = sizeof item;
    item.fMask = MIIM_ID | MIIM_STRING;
    item.wID = 7;
    item.dwTypeData = const_cast<wchar_t*>(L"Choose");
    InsertMenuItemW(menu, 0, TRUE, &item);
    // TrackPopupMenu does not return until the menu closes, so the click has to come from another
    // program, half a second later. It lands 20 to the right of and 15 below the corner at 500,
    // 500, in the first item.
    Program const click(Shell("sleep 0.5; xdotool mousemove 520 515 click 1"));
    // If the click gets lost, the menu ends after ten seconds and the test fails instead of
    // hanging.
    SetTimer(window, 1, 10'000, [](HWND, UINT, UINT_PTR, DWORD) { EndMenu(); });
    // TPM_RETURNCMD makes the call return the id of the chosen item, here 7, or 0 if the menu ends
    // without a choice.
    EXPECT_EQ(TrackPopupMenu(menu, TPM_RETURNCMD, 500, 500, 0, window, nullptr), 7);
    KillTimer(window, 1);
    DestroyMenu(menu);
    XCloseDisplay(display);
}

TEST_F(ActivationTest, AClickBesideAPaletteTakesTheKeysFromIt)
{
    auto* const main = Make(L"main", WS_POPUP, {100, 100, 500, 400});
    auto* const palette = Make(L"palette", WS_POPUP, {550, 100, 700, 300}, main);
    AwaitActive(palette, "palette");
    // Main comes twice, so the keys are taken from the palette, given to it and taken from it
    // again.
    for (auto* const window : {main, palette, main}) {
        bool const isMain = window == main;
        Run(isMain ? "xdotool mousemove 200 200 click 1" : "xdotool mousemove 600 200 click 1");
        AwaitActive(window, isMain ? "main" : "palette");
        Run("sleep 0.6; xdotool key space");
        EXPECT_TRUE(Await([&] { return keysGoTo != nullptr; }));
        EXPECT_EQ(keysGoTo, window);
        // Otherwise the key of this round would end the next wait at once, with the wrong window.
        keysGoTo = nullptr;
    }
}

// Before the program has heard that the desktop gave the last one the keys
TEST_F(ActivationTest, PeopleMayGoBackAsSoonAsTheyAreLedOn)
{
    auto* const main = Make(L"main", WS_POPUP, {100, 100, 500, 400});
    Make(L"led to", WS_POPUP, {550, 100, 700, 300}, main);
    // Looks every 20 milliseconds from a process of its own, so the click can follow as soon as X
    // reports the new focus, whatever the program has handled by then.
    Program people(Shell("until xdotool getwindowfocus getwindowname | grep -q '^led to$'; do"
                         " sleep 0.02; done; xdotool mousemove 200 200 click 1"));
    EXPECT_TRUE(WaitFor([&] { return people.HasEnded(); }));
    // A late answer to the first change of focus could still move the keys, so the result is
    // looked at only after things have settled.
    Run("sleep 1");
    AwaitActive(main, "main");
}

// A busy window manager gives a window the keys, and only later the press that they came by. So
// here one that nobody gets.
TEST_F(ActivationTest, KeysStayWhereTheyCameWhilePeoplePress)
{
    Make(L"main", WS_POPUP, {100, 100, 500, 400});
    Make(L"led to", WS_POPUP, {550, 100, 700, 300});
    // The press at 1000, 800 is outside both windows. windowfocus sets the X focus directly,
    // without asking the window manager as windowactivate does. After 0.8 seconds with the button
    // still down, main must not have lost the keys to the window that the program opened last.
    Run("until xdotool getwindowfocus getwindowname | grep -q '^led to$'; do sleep 0.02; done;"
        " xdotool mousemove 1000 800 mousedown 1 search --name ^main$ windowfocus sleep 0.8;"
        " xdotool getwindowfocus getwindowname mouseup 1 | grep -q ^main$");
}

// Xfwm4 gives them to whoever wants to the very top.
TEST_F(ActivationTest, AWindowMayBeRaisedWithoutTheKeys)
{
    auto* const other = Make(L"other", WS_POPUP, {550, 100, 700, 300});
    AwaitFocus("other"); // or Sway may show it last, and gives it the focus
    auto* const main = Make(L"main", WS_POPUP, {100, 100, 600, 400});
    AwaitFocus("main");
    // The click makes main the window that people used last. Raising the other one afterwards must
    // not change where the keys go.
    Run("xdotool mousemove 200 200 click 1; sleep 0.5");
    // A null second argument means the top of the order, and SWP_NOACTIVATE leaves the activation
    // out of it. Position and size stay because of the other two flags, so the zeros do not count.
    SetWindowPos(other, nullptr, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
    // The list runs from the lowest window to the topmost. sed cuts all up to the last space, so a
    // list that ends in "0x1, 0x2" leaves 0x2, the window on top.
    Run("sleep 0.6; id=$(xprop -root _NET_CLIENT_LIST_STACKING | sed 's/.* //'); xprop -id $id"
        " WM_NAME | grep -q other; xdotool key space");
    EXPECT_TRUE(Await([&] { return keysGoTo != nullptr; }));
    EXPECT_EQ(keysGoTo, main);
}

TEST_F(ActivationTest, AProgramBringsAWindowToTheTop)
{
    auto* const main = Make(L"main", WS_POPUP, {100, 100, 600, 400});
    AwaitFocus("main");
    // Opened later and overlapping main, this one starts out on top, so main has to be both raised
    // and given the keys.
    Make(L"other", WS_POPUP, {150, 150, 700, 300});
    AwaitFocus("other");
    Run("sleep 0.5");
    SetForegroundWindow(main);
    AwaitFocus("main");
    Run("sleep 0.5; id=$(xprop -root _NET_CLIENT_LIST_STACKING | sed 's/.* //'); xprop -id $id"
        " WM_NAME | grep -q main");
}

// People were busy in the other one just now, which mutter and marco have to be told.
TEST_F(ActivationTest, AProgramLeadsPeopleFromOneWindowToAnother)
{
    auto* const main = Make(L"main", WS_POPUP, {100, 100, 500, 400});
    auto* const other = Make(L"other", WS_POPUP, {550, 100, 700, 300});
    AwaitActive(other, "other");
    for (int i = 0; i < 3; ++i) {
        // Each round begins with a click in the other window, so the latest input of the user is
        // there and not in main, where the program wants to lead.
        Run("xdotool mousemove 600 200 click 1");
        AwaitActive(other, "other");
        Run("sleep 0.5");
        SetFocus(main);
        AwaitFocus("main");
        Run("sleep 0.5; xdotool key space");
        EXPECT_TRUE(Await([&] { return keysGoTo != nullptr; }));
        // Takes the window and clears the note in one step, so the next round waits for a key of
        // its own.
        EXPECT_EQ(std::exchange(keysGoTo, nullptr), main);
    }
}

// The desktop has yet to show the new window. Xfwm4 and Sway then give it the keys.
TEST_F(ActivationTest, AProgramLeadsPeopleBackFromAWindowThatItHasJustOpened)
{
    auto* const main = Make(L"main", WS_POPUP, {100, 100, 500, 400});
    AwaitFocus("main");
    // The second round stops the manager before the window is made and lets it go on after
    // SetFocus, so the new window appears only when main has already been asked for.
    for (bool const isSlow : {false, true}) {
        SCOPED_TRACE(isSlow);
        if (isSlow)
            StopManager();
        auto* const other = Make(L"other", WS_POPUP, {550, 100, 700, 300});
        SetFocus(main);
        if (isSlow)
            SignalManager(SIGCONT);
        // An immediate look could find main still focused before the new window had its turn, and
        // would prove nothing.
        Run("sleep 1");
        AwaitFocus("main");
        EXPECT_EQ(GetActiveWindow(), main);
        DestroyWindow(other);
    }
}

// As a window manager has it to itself while it works
TEST_F(ActivationTest, AProgramLeadsPeopleBackThoughTheServerStandsStillMeanwhile)
{
    auto* const other = Make(L"other", WS_POPUP, {550, 100, 700, 300});
    auto* const main = Make(L"main", WS_POPUP, {100, 100, 500, 400});
    AwaitActive(main, "main");
    Run("sleep 0.5");
    StopManager(); // has yet to answer
    auto* const display = XOpenDisplay(nullptr);
    // While this connection holds the server, requests of all others wait. Closing the connection
    // ends the grab.
    XGrabServer(display);
    // Returns only when the server has carried out the grab, so it is surely in force when
    // SetFocus is called below.
    XSync(display, False);
    // Another thread has to let go, since this one may itself be stuck in a call that waits for
    // the server.
    std::thread letGo([=] {
        std::this_thread::sleep_for(std::chrono::milliseconds(500));
        XCloseDisplay(display);
    });
    // Two changes are asked for while neither the server nor the manager can answer. The later one
    // has to win once both go on.
    SetFocus(other);
    SetFocus(main);
    letGo.join();
    SignalManager(SIGCONT);
    Run("sleep 1");
    AwaitActive(main, "main");
}

TEST_F(ActivationTest, ABusyProgramDoesNotTakePeopleBackFromWhereTheyWentMeanwhile)
{
    Make(L"busy", WS_POPUP, {900, 700, 1100, 900});
    Program const other({GetHost("plain")});
    // Goes to the helper program's window. The pause after it leaves time for a wrong return to
    // the busy program to show.
    std::string const leave = "xdotool search --sync --onlyvisible --name 'platform layer'"
                              " windowactivate --sync; sleep 0.6";
    Run(leave);
    ASSERT_TRUE(Await([] { return !GetActiveWindow(); }));
    // People come either through the window manager or by a click in the window, which spans 900
    // to 1100 and 700 to 900.
    for (std::string const come :
        {"search --name ^busy$ windowactivate --sync", "mousemove 1000 800 click 1"}) {
        SCOPED_TRACE(come);
        // Coming and leaving both happen before the program handles either, so it works through
        // old news and must not act on it by taking the focus back.
        RunWhileBusy("xdotool " + come + "; sleep 0.6; " + leave);
        Run("sleep 0.6; xdotool getwindowfocus getwindowname | grep -q 'platform layer'");
        EXPECT_EQ(GetActiveWindow(), nullptr);
    }
}

TEST_F(ActivationTest, AClickCountsThoughABusyProgramTakesItLate)
{
    auto* const busy = Make(L"busy", WS_POPUP, {900, 700, 1100, 900});
    Program const other({GetHost("plain")});
    Activate("zylui on the platform layer");
    ASSERT_TRUE(Await([] { return !GetActiveWindow(); }));
    // Unlike the test above, people stay after this click, so handling it late must still make the
    // window active.
    RunWhileBusy("xdotool mousemove 1000 800 click 1; sleep 0.6");
    Run("sleep 0.6; xdotool key a");
    EXPECT_TRUE(Await([&] { return keysGoTo == busy; }));
    EXPECT_EQ(GetActiveWindow(), busy);
}

TEST_F(ActivationTest, KeysThatWaitForABusyProgramAreForTheWindowThatPeopleCameTo)
{
    auto* const first = Make(L"first", WS_POPUP, {100, 100, 300, 300});
    auto* const second = Make(L"second", WS_POPUP, {400, 100, 600, 300});
    Program const other({GetHost("plain")});
    for (auto const& [title, window] : {std::pair("first", first), {"second", second}}) {
        SCOPED_TRACE(title);
        // Only the first window is reached from another program. The second is then reached from
        // the first, so both kinds of arrival are covered.
        if (window == first) {
            Run("xdotool search --sync --onlyvisible --name 'platform layer' windowactivate");
            ASSERT_TRUE(Await([] { return !GetActiveWindow(); }));
        }
        // The key follows the activation within one command, so it may be waiting before the
        // program has handled the new focus.
        Program user(Shell(std::string("xdotool search --name ^") + title
            + "$ windowactivate --sync key a; sleep 0.3"));
        EXPECT_TRUE(WaitFor([&] { return user.HasEnded(); }));
        EXPECT_TRUE(Await([&] { return keysGoTo != nullptr; }));
        EXPECT_EQ(std::exchange(keysGoTo, nullptr), window);
    }
}

TEST_F(ActivationTest, WhereTheProgramLeadsPeopleCountsMoreThanWhereTheyWereBefore)
{
    Make(L"first", WS_POPUP, {100, 100, 300, 300});
    Make(L"second", WS_POPUP, {400, 100, 600, 300});
    auto* const third = Make(L"third", WS_POPUP, {700, 100, 900, 300});
    Activate("first");
    Run("sleep 0.6");
    RunWhileBusy("xdotool search --name ^second$ windowactivate --sync; sleep 0.6");
    // Drops the activations so far, so the list shows only what SetForegroundWindow brings about.
    activated.clear();
    SetForegroundWindow(third);
    Run("sleep 1; xdotool getwindowfocus getwindowname | grep -q third");
    // The second window must not turn up here even for a moment, though the news of it was still
    // waiting when the third was asked for.
    EXPECT_EQ(activated, std::vector{third});
}

// A busy machine lets the program hear of it only when it comes to lead them on.
TEST_F(ActivationTest, KeysGoWhereTheProgramLeadsPeopleThoughItHearsLateWhereTheyWere)
{
    Make(L"first", WS_POPUP, {100, 100, 300, 300});
    Make(L"second", WS_POPUP, {400, 100, 600, 300});
    auto* const third = Make(L"third", WS_POPUP, {700, 100, 900, 300});
    for (int i = 0; i < 3; ++i) {
        Activate("first");
        Run("sleep 0.6");
        // This call blocks the program altogether, where RunWhileBusy keeps asking for a key. So
        // the change to the second window is first heard of on the next line.
        EXPECT_EQ(
            std::system("xdotool search --name ^second$ windowactivate --sync; sleep 0.6"), 0);
        GetAsyncKeyState(VK_SHIFT);
        SetForegroundWindow(third);
        Run("sleep 1; xdotool key a");
        EXPECT_TRUE(Await([&] { return keysGoTo != nullptr; }));
        EXPECT_EQ(std::exchange(keysGoTo, nullptr), third);
        EXPECT_EQ(GetActiveWindow(), third);
    }
}

// The focus may follow the mouse, while the windows stay in their order.
TEST_F(ActivationTest, AWindowThatGetsTheFocusDoesNotRaiseItself)
{
    Make(L"below", WS_POPUP, {100, 100, 500, 400});
    Program const other({GetHost("plain")});
    Run("xdotool search --sync --onlyvisible --name 'platform layer' windowactivate --sync");
    ASSERT_TRUE(Await([] { return !GetActiveWindow(); }));
    // Gives the focus without raising the window, which is what a desktop does where the focus
    // follows the mouse.
    Run("xdotool search --name ^below$ windowfocus");
    EXPECT_TRUE(Await([] { return GetActiveWindow() != nullptr; }));
    Run("sleep 0.4; id=$(xprop -root _NET_CLIENT_LIST_STACKING | sed 's/.* //'); xprop -id $id"
        " WM_NAME | grep -q 'platform layer'");
}

TEST_F(ActivationTest, AWindowThatIsShownCanBeKeptAboveOtherPrograms)
{
    auto* const window = Make(L"kept", WS_POPUP, {100, 100, 500, 400});
    Run("xdotool search --sync --onlyvisible --name ^kept$ >/dev/null");
    for (bool const above : {true, false}) {
        SetWindowPos(window, above ? HWND_TOPMOST : HWND_NOTOPMOST, 0, 0, 0, 0,
            SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
        // The exclamation mark turns the status of the pipeline round, so the loop waits for ABOVE
        // to appear in the first round and to vanish in the second.
        Run(std::string("until ") + (above ? "" : "! ")
            + "xprop -name kept _NET_WM_STATE | grep -q ABOVE; do sleep 0.1; done");
    }
}

// Or those that tile would give it half the screen.
TEST_F(ActivationTest, WindowManagersKnowADialog)
{
    auto* const main = Make(L"main", WS_OVERLAPPEDWINDOW, {100, 100, 500, 400});
    Make(L"palette", WS_POPUP, {550, 100, 700, 300}, main); // which people may use meanwhile
    Make(L"dialog", WS_POPUP | WS_CAPTION | WS_THICKFRAME, {150, 150, 450, 350}, main);
    Run("xprop -name dialog _NET_WM_WINDOW_TYPE | grep -q DIALOG");
    Run("xprop -name main _NET_WM_WINDOW_TYPE | grep -q NORMAL");
    for (bool const isModal : {true, false}) { // so that people come back to it
        EnableWindow(main, !isModal);
        // With v added, grep succeeds on a line without MODAL. The state has to come and go as the
        // owner is disabled and enabled again.
        Run(std::string("until xprop -name dialog _NET_WM_STATE | grep -q") + (isModal ? "" : "v")
            + " MODAL; do sleep 0.1; done");
        Run("xprop -name palette _NET_WM_STATE | grep -qv MODAL");
    }
}

// Until then people see that it is on its way.
TEST_F(ActivationTest, TheDesktopHearsThatAProgramIsThere)
{
    auto* const desktop = XOpenDisplay(nullptr);
    // Startup messages are sent to the root window for those who listen there for property
    // changes, so this mask is what lets them through.
    XSelectInput(desktop, DefaultRootWindow(desktop), PropertyChangeMask);
    // Makes sure the server knows of the wish to listen before the program starts, or its message
    // could be missed.
    XSync(desktop, /*discard=*/False);
    setenv("DESKTOP_STARTUP_ID", "a \"plain\" program_TIME1", /*overwrite=*/true);
    Program const program({GetHost("plain")});
    // The program has its copy of the environment by now. Ones started later must not announce the
    // same start again.
    unsetenv("DESKTOP_STARTUP_ID");
    std::string words;
    EXPECT_TRUE(Await([&] {
        // The text comes in messages of 20 bytes each, and a zero byte marks its end, so the
        // pieces are joined until one turns up.
        for (XEvent event; XCheckTypedEvent(desktop, ClientMessage, &event);)
            words.append(event.xclient.data.b, sizeof event.xclient.data.b);
        return words.find('\0') != std::string::npos;
    }));
    // The quotes inside the ID have to arrive with a backslash before them. Comparing as a C
    // string leaves out what fills the last message after the zero.
    EXPECT_STREQ(words.c_str(), R"(remove: ID="a \"plain\" program_TIME1")");
    XCloseDisplay(desktop);
}

TEST_F(ActivationTest, WindowManagersHearThatAPaletteGoesToAnotherWindow)
{
    auto* const first = Make(L"first", WS_POPUP, {100, 100, 500, 400});
    auto* const second = Make(L"second", WS_POPUP, {100, 500, 500, 800});
    auto* const palette = Make(L"palette", WS_POPUP, {550, 100, 700, 300}, first);
    // For a window that is not a child, this index sets the owner, which X calls the window that
    // it is transient for.
    SetWindowLongPtrW(palette, GWLP_HWNDPARENT, reinterpret_cast<LONG_PTR>(second));
    // sed picks the hexadecimal id out of what xwininfo prints, and the final dollar sign lets
    // grep accept it only at the end of the line.
    Run("id=$(xwininfo -name second | sed -n 's/.*id: \\(0x[0-9a-f]*\\).*/\\1/p');"
        " xprop -name palette WM_TRANSIENT_FOR | grep -q \"$id$\"");
    // Without an owner the property has to be gone, not just left at its old value.
    SetWindowLongPtrW(palette, GWLP_HWNDPARENT, 0);
    Run("xprop -name palette WM_TRANSIENT_FOR | grep -q 'not found'");
}

// The desktop itself leaves the focus to the window below.
TEST_F(ActivationTest, AMenuInAWindowOfItsOwnStaysActive)
{
    HWND const main = Make(L"Main", WS_POPUP, {900, 100, 1100, 300});
    Run("xdotool search --sync --onlyvisible --name Main windowactivate --sync");
    ASSERT_TRUE(Await([&] { return GetActiveWindow() == main; }));

    HWND const menu = CreateWindowExW(WS_EX_NOACTIVATE | WS_EX_TOPMOST, L"RealDeskTest", L"Menu",
        WS_POPUP | WS_VISIBLE, 950, 150, 100, 100, main, nullptr, nullptr, nullptr);
    SetForegroundWindow(menu);
    DWORD const opened = GetTickCount();
    // Lets a second pass while the program goes on working. The unsigned difference also holds
    // when the counter wraps: from 0xFFFFFF00 to 0x300 it is 0x400, or 1024.
    EXPECT_TRUE(Await([&] { return GetTickCount() - opened > 1000; }));
    EXPECT_EQ(GetActiveWindow(), menu);
    DestroyWindow(menu);
    // When the menu goes, the activation falls back to its owner.
    EXPECT_EQ(GetActiveWindow(), main);
}

// As on a screen that shows one program only
class LonelyTest : public ActivationTest {
protected:
    // Ends the shared window manager before the test body runs, so nobody but the program itself
    // hands out the focus.
    LonelyTest() { sManager.reset(); }
};

TEST_F(LonelyTest, AMinimisedWindowComesBackWhenItsWindowManagerEnds)
{
    StartOpenbox(sManager);
    auto* const window = Make(L"main", WS_POPUP, {100, 100, 500, 400});
    AwaitFocus("main");
    ShowWindow(window, SW_SHOWMINIMIZED);
    // HIDDEN shows that the manager has taken up the minimising. Ended any earlier, it might have
    // left nothing to undo.
    Run("until xprop -name main _NET_WM_STATE | grep -q HIDDEN; do sleep 0.1; done; sleep 0.5");
    ASSERT_TRUE(IsIconic(window));
    // Without a manager nobody could bring the window back for the user, so it has to restore
    // itself.
    sManager.reset();
    EXPECT_TRUE(Await([&] { return !IsIconic(window); }));
}

TEST_F(LonelyTest, KeysGoWhereTheProgramAndClicksLead)
{
    // Presses a key, checks who got it and clears the note, so each call judges only its own key.
    auto const expectKeys = [&](HWND window) {
        Run("sleep 0.5; xdotool key a");
        EXPECT_TRUE(Await([&] { return keysGoTo != nullptr; }));
        EXPECT_EQ(std::exchange(keysGoTo, nullptr), window);
    };
    auto* const main = Make(L"main", WS_POPUP, {100, 100, 500, 400});
    auto* const dialog = Make(L"dialog", WS_POPUP, {550, 100, 700, 300}, main);
    expectKeys(dialog);
    Run("xdotool mousemove 200 200 click 1");
    expectKeys(main);
    SetFocus(dialog);
    expectKeys(dialog);
    DestroyWindow(dialog);
    expectKeys(main);
    // WS_EX_NOACTIVATE keeps the keys in main both when the menu appears and when it goes.
    auto* const menu = CreateWindowExW(WS_EX_NOACTIVATE, L"RealDeskTest", L"menu",
        WS_POPUP | WS_VISIBLE, 200, 200, 100, 100, main, nullptr, nullptr, nullptr);
    expectKeys(main);
    DestroyWindow(menu);
    expectKeys(main);
}

} // namespace
