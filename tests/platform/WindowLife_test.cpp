/*
 * Checks the life of windows from creation to destruction: who is active, who has the focus, and
 * in which order the messages tell of it. Most tests make a few named windows, drop what was heard
 * so far with PopHeard(), do one thing and compare the new list or ask for the active window. Sent
 * messages are heard at once, whereas painting, posted messages and some activation wait for
 * desk.Run(). SwitchAway() and SwitchBack() play another program taking the front and giving it
 * back.
 */
#include "WindowTest.h"

#include <gmock/gmock.h>

namespace {

constexpr DWORD kPlain = WS_POPUP; // no frame, so that sizes are those given
constexpr DWORD kShown = WS_POPUP | WS_VISIBLE;
constexpr DWORD kChild = WS_CHILD | WS_VISIBLE;

class WindowLifeTest : public WindowTest { };

TEST_F(WindowLifeTest, AWindowIsMadeShownAndPainted)
{
    auto* const main = Make("main", kPlain, {10, 20, 110, 70});
    Make("box", kChild, {5, 5, 35, 25}, main);
    // The visible child hears its size at creation, 35 - 5 by 25 - 5, but the hidden main window
    // hears its own only when it is first shown.
    EXPECT_EQ(PopHeard(), (Heard{"main created", "box created", "box size 30x20"}));

    ShowWindow(main, SW_SHOWNORMAL);
    EXPECT_EQ(
        PopHeard(), (Heard{"main active after none", "main focus from none", "main size 100x50"}));

    desk.Run();
    // Each erase follows its paint because it is sent while WM_PAINT is being handled.
    EXPECT_EQ(PopHeard(), (Heard{"main paint", "main erase", "box paint", "box erase"}));
}

TEST_F(WindowLifeTest, AWindowThatRefusesItsCreationIsNone)
{
    struct {
        char const* name;
        bool destroysItself;
    } const cases[] = {{"answers 0", false}, {"destroys itself", true}};
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        On("main", WM_NCCREATE,
            [&](HWND window, WPARAM, LPARAM) { return c.destroysItself && DestroyWindow(window); });
        EXPECT_FALSE(Make("main", kPlain, {0, 0, 10, 10}));
    }
}

TEST_F(WindowLifeTest, ActivationWandersBeforeTheFocus)
{
    auto* const first = Make("first", kShown, {0, 0, 100, 100});
    auto* const second = Make("second", kShown, {200, 0, 300, 100});
    auto* const field = Make("field", kChild, {0, 0, 50, 50}, first);
    PopHeard();

    SetFocus(field);
    // The second window was made last and so is active. Focusing a child of the first moves the
    // activation first, then gives the focus to the first window itself, and only then to the
    // field.
    EXPECT_EQ(PopHeard(),
        (Heard{"second inactive for first", "first active after second", "second focus to first",
            "first focus from second", "first focus to field", "field focus from first"}));

    // A handler that places the focus itself starts nothing new.
    On("first", WM_ACTIVATE, [&](HWND, WPARAM state, LPARAM) {
        // The state is 0 when the window is being deactivated, and then the focus must be left
        // alone.
        if (state)
            SetFocus(field);
        return 0;
    });
    SetActiveWindow(second);
    PopHeard();
    SetActiveWindow(first);
    // The focus now goes straight from second to field, without the stop at first that the default
    // handling made.
    EXPECT_EQ(PopHeard(),
        (Heard{"second inactive for first", "first active after second", "second focus to field",
            "field focus from second"}));

    // Disabling the focused window takes its focus away, and asking for it back changes nothing,
    // so just one message is heard.
    EnableWindow(field, FALSE);
    EXPECT_EQ(GetFocus(), nullptr);
    EXPECT_EQ(SetFocus(field), nullptr);
    EXPECT_EQ(PopHeard(), Heard{"field focus to none"});
}

TEST_F(WindowLifeTest, AnotherProgramTakesTheFrontAndGivesItBack)
{
    auto* const main = Make("main", kShown, {0, 0, 100, 100});
    auto* const tools = Make("tools", kPlain, {200, 0, 300, 100}, main);
    // Shown without being activated, so main is still the active window when the program loses the
    // front.
    ShowWindow(tools, SW_SHOWNA);
    SetCapture(main);
    desk.Run();
    PopHeard();

    desk.SwitchAway();
    EXPECT_EQ(GetForegroundWindow(), nullptr);
    EXPECT_EQ(PopHeard(),
        (Heard{"main capture to none", "main inactive for none", "tools program behind",
            "main program behind", "main focus to none"}));

    // What happens behind other programs shows when this one comes back.
    SetActiveWindow(tools);
    EXPECT_EQ(PopHeard(), Heard{});

    desk.SwitchBack();
    EXPECT_EQ(GetForegroundWindow(), tools);
    EXPECT_EQ(PopHeard(),
        (Heard{"tools program in front", "main program in front", "tools active after none",
            "tools focus from none"}));
}

// Mutter refuses to minimise a palette, and tells the program, which goes back there, and that the
// keys have gone, in one breath.
TEST_F(WindowLifeTest, WhatTheDesktopToldJustBeforeTakesNoKeysFromWhereTheProgramLeads)
{
    auto* const tools = Make("tools", kShown, {200, 0, 300, 100});
    Make("main", kShown, {0, 0, 100, 100});
    desk.Run();
    desk.Later([&] {
        desk.SwitchAway();
        GetAsyncKeyState(VK_SHIFT); // which hears of it, but doesn't take it
        SetActiveWindow(tools);
        // Gives GetMessageW() below something to return, as it waits until a message is there.
        PostMessageW(tools, WM_NULL, 0, 0);
    });
    MSG message;
    GetMessageW(&message, nullptr, 0, 0);
    desk.Run();
    // The main window was made last and was active, so tools can be active only if the call to
    // SetActiveWindow() outlasted the news that came before it.
    EXPECT_EQ(GetActiveWindow(), tools);
}

// The desktop tells of the click before it tells that the program is in front.
TEST_F(WindowLifeTest, AClickBringsTheProgramBackWithTheFocusThatItGives)
{
    auto* const main = Make("main", kShown, {0, 0, 100, 100});
    auto* const field = Make("field", WS_CHILD | WS_VISIBLE, {0, 0, 50, 50}, main);
    SetFocus(main);
    On("field", WM_LBUTTONDOWN, [](HWND window, WPARAM, LPARAM) {
        SetFocus(window);
        return 0;
    });
    desk.SwitchAway();
    desk.Click({10, 10});
    // The focus was on main when the program left. Coming back must not restore that over what the
    // click's handler has chosen.
    desk.SwitchBack();
    EXPECT_EQ(GetFocus(), field);
}

TEST_F(WindowLifeTest, ADisabledWindowComesBackWithItsDialog)
{
    auto* const main = Make("main", kShown, {0, 0, 100, 100});
    auto* const palette = Make("palette", kShown, {0, 0, 10, 10}, main);
    auto* const dialog = Make("dialog", kShown, {0, 0, 10, 10}, main);
    EnableWindow(main, FALSE);
    EnableWindow(palette, FALSE);
    SetActiveWindow(dialog);
    // Enabled and newer than the dialog, but never active, so it mustn't be taken for the window
    // to return to.
    ShowWindow(Make("palette made meanwhile", kPlain, {0, 0, 10, 10}, main), SW_SHOWNA);

    ShowWindow(main, SW_SHOWMINIMIZED);
    desk.SwitchAway();
    EXPECT_EQ(GetFocus(), nullptr);
    desk.SwitchBack();
    ShowWindow(main, SW_RESTORE);
    // The main window is restored yet still disabled, so the activation belongs to the dialog that
    // was active before.
    EXPECT_EQ(GetActiveWindow(), dialog);
    EXPECT_EQ(GetFocus(), dialog);
}

TEST_F(WindowLifeTest, AMessageOverADialogComesBackWithBoth)
{
    auto* const main = Make("main", kShown, {0, 0, 100, 100});
    auto* const dialog = Make("dialog", kShown, {0, 0, 10, 10}, main);
    EnableWindow(main, FALSE);
    auto* const message = Make("message", kShown, {0, 0, 10, 10}, dialog);
    EnableWindow(dialog, FALSE);

    ShowWindow(main, SW_SHOWMINIMIZED);
    // The message is owned by the dialog and only through it by main, so hiding has to follow the
    // whole chain of owners.
    EXPECT_FALSE(IsWindowVisible(message));
    ShowWindow(main, SW_RESTORE);
    EXPECT_TRUE(IsWindowVisible(message));
    EXPECT_EQ(GetFocus(), message);
}

TEST_F(WindowLifeTest, APaletteComesBackWithItsOwnerAsItsProgramWantsItByThen)
{
    auto* const main = Make("main", kShown, {0, 0, 100, 100});
    auto* const palette = Make("palette", kShown, {0, 0, 10, 10}, main);
    auto* const closed = Make("closed", kShown, {0, 0, 10, 10}, main);
    // Gets the first paints out of the way, so that a paint heard at the end comes from the
    // InvalidateRect() call made while the palette was hidden.
    desk.Run();
    ShowWindow(main, SW_SHOWMINIMIZED);
    InvalidateRect(palette, nullptr, TRUE);
    // Already out of sight with its owner, but now hidden by the program too, so restoring the
    // owner must not show it.
    ShowWindow(closed, SW_HIDE);
    PopHeard();
    ShowWindow(main, SW_RESTORE);
    EXPECT_FALSE(IsWindowVisible(closed));
    desk.Run();
    EXPECT_THAT(PopHeard(), ::testing::Contains("palette paint"));
}

TEST_F(WindowLifeTest, AMenuThatOpenedWhilePeopleWereAwayHasTheKeysWhenTheyComeBack)
{
    auto* const main = Make("main", kShown, {0, 0, 100, 100});
    auto* const menu = Make("menu", kPlain, {0, 0, 10, 10}, main, WS_EX_NOACTIVATE);
    desk.SwitchAway();
    ShowWindow(menu, SW_SHOWNA);
    // Nobody has the focus while the program is behind; the wish is kept and fulfilled on the way
    // back.
    SetFocus(menu);
    desk.SwitchBack();
    EXPECT_EQ(GetFocus(), menu);
}

TEST_F(WindowLifeTest, HidingTheActiveWindowActivatesItsOwnerElseTheNext)
{
    auto* const other = Make("other", kShown, {0, 0, 10, 10});
    auto* const owner = Make("owner", kShown, {0, 0, 10, 10});
    Make("flyout", kShown, {0, 0, 10, 10}, nullptr, WS_EX_NOACTIVATE);
    // Makes other the latest active window before the dialog opens, so that going back to owner
    // afterwards shows that ownership counts for more than recent use.
    SetActiveWindow(other);
    auto* const dialog = Make("dialog", kShown, {0, 0, 10, 10}, owner);
    EXPECT_EQ(GetActiveWindow(), dialog);

    ShowWindow(dialog, SW_HIDE);
    EXPECT_EQ(GetActiveWindow(), owner);
    ShowWindow(owner, SW_HIDE);
    EXPECT_EQ(GetActiveWindow(), other);
    PopHeard();
    ShowWindow(other, SW_HIDE); // a flyout never takes over
    EXPECT_EQ(PopHeard(), (Heard{"other inactive for none", "other focus to none"}));
}

TEST_F(WindowLifeTest, PeopleGoOnElsewhereWhenTheOwnerStaysDisabled)
{
    auto* const other = Make("other", kShown, {0, 0, 10, 10});
    auto* const owner = Make("owner", kShown, {0, 0, 10, 10});
    for (bool const isGivenBack : {true, false}) {
        auto* const dialog = Make("dialog", kShown, {0, 0, 10, 10}, owner);
        EnableWindow(owner, FALSE);
        DestroyWindow(dialog);
        // The owner is disabled and can't take over, and no other window jumps in at once, since
        // that would flicker when the caller enables the owner a moment later.
        EXPECT_EQ(GetActiveWindow(), nullptr); // mostly its caller gives it back now
        if (isGivenBack) {
            EnableWindow(owner, TRUE);
            SetActiveWindow(owner);
        }
        desk.Run();
        // Without that help the next usable window becomes active, but only after the messages
        // have run.
        EXPECT_EQ(GetActiveWindow(), isGivenBack ? owner : other);
    }

    // The last round left owner disabled, so from here on other is the only one of the two that
    // can be activated.
    auto* const dialog = Make("dialog", kShown, {0, 0, 10, 10}, owner);
    desk.SwitchAway();
    DestroyWindow(dialog);
    desk.Run();
    desk.SwitchBack();
    EXPECT_EQ(GetActiveWindow(), other);

    auto* const last = Make("last", kShown, {0, 0, 10, 10});
    desk.SwitchAway();
    desk.SwitchBack();
    Make("its dialog", kShown, {0, 0, 10, 10}, last);
    EnableWindow(last, FALSE);
    // Minimising hides the dialog along with its disabled owner, which leaves other as the window
    // to go on with.
    ShowWindow(last, SW_SHOWMINIMIZED);
    desk.Run();
    EXPECT_EQ(GetActiveWindow(), other);
}

TEST_F(WindowLifeTest, ClosingAWindowLeadsBackToTheLastOneRatherThanToAPaletteAboveIt)
{
    auto* const main = Make("main", kShown, {0, 0, 100, 100});
    // Lies above main and could be activated, yet it never was.
    ShowWindow(Make("palette", kPlain, {50, 0, 100, 50}, main), SW_SHOWNA);
    DestroyWindow(Make("second", kShown, {200, 0, 300, 100}));
    EXPECT_EQ(GetActiveWindow(), main);
}

TEST_F(WindowLifeTest, ClosingTakesOwnedWindowsAndChildrenAlong)
{
    auto* const main = Make("main", kShown, {0, 0, 100, 100});
    auto* const box = Make("box", kChild, {0, 0, 50, 50}, main);
    Make("label", kChild, {0, 0, 20, 20}, box);
    Make("palette", kPlain, {0, 0, 10, 10}, main);
    SetFocus(box);
    PopHeard();

    PostMessageW(main, WM_CLOSE, 0, 0);
    desk.Run();
    // Owned windows end before their owner hears its own destroy. Children hear destroy after
    // their parent but are gone before it, so a parent can still reach them while it cleans up.
    EXPECT_EQ(PopHeard(),
        (Heard{"main close", "main inactive for none", "box focus to none", "palette destroy",
            "palette gone", "main destroy", "box destroy", "label destroy", "label gone",
            "box gone", "main gone"}));
    EXPECT_FALSE(IsWindow(main));
    EXPECT_FALSE(PostMessageW(box, WM_APP, 0, 0));
}

TEST_F(WindowLifeTest, AWindowMayEndInsideItsOwnMessage)
{
    auto* const main = Make("main", kShown, {0, 0, 100, 100});
    auto* const box = Make("box", kChild, {0, 0, 50, 50}, main);
    SetTimer(box, 1, 10, nullptr);
    // Both timers fall due together. The first one's handler ends the window, so neither the
    // second timer nor the message posted to the box may arrive.
    SetTimer(box, 2, 10, nullptr);
    On("box", WM_TIMER, [&](HWND, WPARAM, LPARAM) {
        PostMessageW(box, WM_APP, 0, 0);
        DestroyWindow(main);
        return DefWindowProcW(box, WM_APP, 0, 0); // the handle is harmless by now
    });
    desk.Run();
    PopHeard();

    desk.Advance(100);
    EXPECT_EQ(PopHeard(),
        (Heard{"box timer 1", "main inactive for none", "main focus to none", "main destroy",
            "box destroy", "box gone", "main gone"}));
}

TEST_F(WindowLifeTest, AWindowMayEndWhileItAnswersAQuestion)
{
    auto* const main = Make("main", kShown, {0, 0, 100, 100});
    Make("box", kChild, {0, 0, 50, 50}, main);
    On("box", WM_NCHITTEST, [&](HWND, WPARAM, LPARAM) { return DestroyWindow(main); });
    desk.MoveTo({10, 10});
    EXPECT_FALSE(IsWindow(main));

    // Answers belong to names, so this one can wait for a window that doesn't exist yet.
    On("erased", WM_ERASEBKGND, [](HWND window, WPARAM, LPARAM) { return DestroyWindow(window); });
    auto* const erased = Make("erased", kShown, {0, 0, 100, 100});
    desk.Run();
    EXPECT_FALSE(IsWindow(erased));
}

TEST_F(WindowLifeTest, NoTopLevelWindowIsLargerThanADesktopAllows)
{
    constexpr int kHuge = 0x7FFFFFFF;
    auto* const main = Make("main", kShown, {0, 0, 100, 100});
    auto* const box = Make("box", kChild, {0, 0, 50, 50}, main);
    auto const getSize = [](HWND window) {
        RECT bounds;
        GetWindowRect(window, &bounds);
        return std::pair(bounds.right - bounds.left, bounds.bottom - bounds.top);
    };
    // With the left edge at 10 this width would carry the right edge past the largest int, so it
    // has to be cut to 16384 before the two are added.
    MoveWindow(main, 10, 10, kHuge, 10, TRUE);
    EXPECT_EQ(getSize(main), std::pair(16384, 10));
    // A negative width counts as 0, and 40000 is cut to the same limit as the width above.
    MoveWindow(main, 10, 10, -5, 40000, TRUE);
    EXPECT_EQ(getSize(main), std::pair(0, 16384));
    MoveWindow(box, 0, 0, 10, 100000, TRUE); // of which a part shows
    EXPECT_EQ(getSize(box), std::pair(10, 100000));
}

} // namespace
