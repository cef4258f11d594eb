/*
 * Plays a person with a mouse on a simulated desk and checks how framed windows answer: what lies
 * under the pointer, how they size, move, maximise and close, and where they come back into sight.
 * Most tests open a window of 400 x 300 at 100,100 and compare its place as text. A drag runs
 * inside desk.Hold, which returns when it is over, so whatever should happen during it has to be
 * queued with desk.Later beforehand. Handlers set with On stand in for the program's own
 * behaviour.
 */
#include "WindowTest.h"

#include <sstream>

namespace {

// Without WS_THICKFRAME the border cannot be dragged, and the title has a close box only.
constexpr DWORD kFixed = WS_VISIBLE | WS_CAPTION | WS_SYSMENU;
constexpr DWORD kFull = kFixed | WS_THICKFRAME | WS_MINIMIZEBOX | WS_MAXIMIZEBOX;

class FrameTest : public WindowTest {
protected:
    HWND Open(DWORD style)
    {
        auto* const made = Make("main", style, {100, 100, 500, 400});
        // Lets the messages of opening run and then discards what was heard, so that a test sees
        // only what it causes itself.
        desk.Run();
        PopHeard();
        return made;
    }

    // Gives "left,top widthxheight" in screen coordinates. Right and bottom lie just outside the
    // window, so {100, 100, 500, 400} reads "100,100 400x300".
    static std::string GetPlace(HWND window)
    {
        RECT rect;
        GetWindowRect(window, &rect);
        std::ostringstream text;
        text << rect.left << ',' << rect.top << ' ' << rect.right - rect.left << 'x'
             << rect.bottom - rect.top;
        return text.str();
    }
};

TEST_F(FrameTest, KnowsWhatLiesWhere)
{
    struct {
        char const* name;
        DWORD style;
        int x, y; // seen from the upper left corner of a window of 400 x 300
        int code;
    } const cases[] = {
        {"client area", kFull, 8, 30, HTCLIENT},
        {"title", kFull, 200, 15, HTCAPTION},
        {"upper border", kFull, 200, 2, HTTOP},
        {"upper left corner", kFull, 2, 2, HTTOPLEFT},
        {"left border", kFull, 2, 150, HTLEFT},
        {"lower right corner", kFull, 399, 290, HTBOTTOMRIGHT},
        {"lower border", kFull, 200, 299, HTBOTTOM},
        {"close", kFull, 370, 15, HTCLOSE},
        {"maximise", kFull, 326, 15, HTMAXBUTTON},
        {"minimise", kFull, 282, 15, HTMINBUTTON},
        {"close box of a fixed window", kFixed, 370, 15, HTCLOSE},
        {"where other boxes would be", kFixed, 326, 15, HTCAPTION},
        {"fixed border", kFixed, 0, 150, HTBORDER},
        {"no frame", WS_POPUP | WS_VISIBLE, 0, 0, HTCLIENT},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        auto* const window = Open(c.style);
        // WM_NCHITTEST takes screen coordinates, hence the 100 added to both: the close box at
        // 370,15 is asked for at 470,115.
        EXPECT_EQ(SendMessageW(window, WM_NCHITTEST, 0, MAKELPARAM(100 + c.x, 100 + c.y)), c.code);
        DestroyWindow(window);
    }
}

TEST_F(FrameTest, APaletteCanBeMovedHoweverNarrowItIs)
{
    // The close box may take no more than half of a narrow title. At a width of 30 the points are
    // 13 and 17, at 59 they are 27 and 31; the left one must still be title.
    for (int const width : {30, 59}) {
        auto* const window = Make("palette", kFixed, {100, 100, 100 + width, 200});
        auto const hit = [=](int x) {
            return SendMessageW(window, WM_NCHITTEST, 0, MAKELPARAM(100 + x, 115));
        };
        EXPECT_EQ(hit(width / 2 - 2), HTCAPTION) << width;
        EXPECT_EQ(hit(width / 2 + 2), HTCLOSE) << width;
        DestroyWindow(window);
    }
}

TEST_F(FrameTest, ShowsWhichWayABorderMoves)
{
    Open(kFull);
    // These are screen positions just inside the edges: the window covers 100 to 499 across and
    // 100 to 399 down.
    struct {
        POINT position;
        LPCWSTR cursor;
    } const cases[] = {{{101, 250}, IDC_SIZEWE}, {{300, 399}, IDC_SIZENS},
        {{101, 101}, IDC_SIZENWSE}, {{499, 101}, IDC_SIZENESW}, {{300, 115}, IDC_ARROW}};
    for (auto const& c : cases) {
        desk.MoveTo(c.position);
        // Loading a system cursor again gives the same shared handle, so handles can be compared.
        EXPECT_EQ(GetCursor(), LoadCursorW(nullptr, c.cursor))
            << c.position.x << ',' << c.position.y;
    }
}

// The first four questions are whether the program corrects any size.
TEST_F(FrameTest, SizesAndPaintsAtEachStepOfADrag)
{
    auto* const window = Open(kFull);
    desk.Drag({101, 200}, {81, 200});
    // The left edge follows in two steps of 10. The frame takes 16 of the width and 38 of the
    // height, so windows 410 and 420 wide report 394x262 and 404x262. Each step has to be painted
    // before the next size is asked for.
    EXPECT_EQ(PopHeard(),
        (Heard{"main cursor", "main cursor", "main drag begins", //
            "main sizing by 1", "main sizing by 1", "main sizing by 1", "main sizing by 1", //
            "main sizing by 1", "main size 394x262", "main paint", "main erase", //
            "main sizing by 1", "main size 404x262", "main paint", "main erase", //
            "main capture to none", "main drag ends"}));
    EXPECT_EQ(GetPlace(window), "80,100 420x300");
}

TEST_F(FrameTest, SizesWindowsThatHaveSomethingNewAtEachPaint)
{
    // An upper bound, so that the test ends even if the drag were to wait for the painting to run
    // dry.
    constexpr int kMany = 1000;

    auto* const window = Open(kFull);
    int paints = 0;
    On("main", WM_PAINT, [&](HWND, WPARAM, LPARAM) {
        PAINTSTRUCT paint;
        BeginPaint(window, &paint);
        EndPaint(window, &paint);
        // Asks for the next paint during this one, so there is always something left to paint.
        if (++paints < kMany)
            InvalidateRect(window, nullptr, FALSE);
        return 0;
    });
    On("main", WM_EXITSIZEMOVE, [&](HWND, WPARAM, LPARAM) {
        EXPECT_LT(paints, 10);
        // Reaching kMany stops the handler from invalidating again; otherwise the window would go
        // on painting after the drag.
        paints = kMany;
        return 0;
    });
    desk.Later([&] {
        desk.MoveTo({81, 200});
        desk.Release(VK_LBUTTON);
    });
    desk.MoveTo({101, 200});
    desk.Hold(VK_LBUTTON);
    EXPECT_EQ(GetPlace(window), "80,100 420x300");
}

TEST_F(FrameTest, LetsTheProgramEndInTheMiddleOfADrag)
{
    Open(kFull);
    // Set after Open, since a size message during opening would otherwise quit before the drag
    // begins.
    On("main", WM_SIZE, [](HWND, WPARAM, LPARAM) {
        PostQuitMessage(7);
        return 0;
    });
    desk.Drag({101, 200}, {81, 200});
    MSG message = {};
    // The drag has a message loop of its own, which may meet WM_QUIT first. It must leave the
    // message for the program's loop, where it is looked for here.
    PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE);
    EXPECT_EQ(message.message, WM_QUIT);
}

TEST_F(FrameTest, KeepsTheOtherEdgeAtTheLimits)
{
    On("main", WM_GETMINMAXINFO, [](HWND, WPARAM, LPARAM limits) {
        reinterpret_cast<MINMAXINFO*>(limits)->ptMinTrackSize.x = 200;
        reinterpret_cast<MINMAXINFO*>(limits)->ptMaxTrackSize.x = 1000;
        return 0;
    });
    auto* const window = Open(kFull);
    // The right edge stays at 500 while the left one stops: at 500 - 200 = 300 for the least
    // width, and below at 500 - 1000 = -500 for the greatest.
    desk.Drag({101, 200}, {1800, 200});
    EXPECT_EQ(GetPlace(window), "300,100 200x300");
    desk.Drag({300, 200}, {-1000, 200});
    EXPECT_EQ(GetPlace(window), "-500,100 1000x300");
}

// Or nobody could take hold of it again.
TEST_F(FrameTest, KeepsItsTitleWhateverTheProgramAllows)
{
    On("main", WM_GETMINMAXINFO, [](HWND, WPARAM, LPARAM limits) {
        reinterpret_cast<MINMAXINFO*>(limits)->ptMinTrackSize = {0, 0};
        return 0;
    });
    auto* const window = Open(kFull);
    // Pulls the lower right corner almost onto the upper left one. A size remains although the
    // program allows 0 x 0.
    desk.Drag({499, 399}, {101, 101});
    EXPECT_EQ(GetPlace(window), "100,100 148x39");
}

TEST_F(FrameTest, MovesByTheTitleUnlessEscapeIsPressed)
{
    auto* const window = Open(kFull);
    desk.Drag({200, 115}, {250, 165});
    EXPECT_EQ(GetPlace(window), "150,150 400x300");

    // The pointer still rests on the title, at 250,165, so this Hold starts a second move. Escape
    // takes back that move only, not the first.
    desk.Later([&] { desk.MoveTo({900, 900}); });
    desk.Later([&] { desk.Press(VK_ESCAPE); });
    desk.Hold(VK_LBUTTON);
    EXPECT_EQ(GetPlace(window), "150,150 400x300");
}

TEST_F(FrameTest, MovesAndSizesOnWhenAnotherProgramTakesTheKeys)
{
    auto* const window = Open(kFull);
    // At 200 the press meets the title and the window moves by 50. It then starts at 150, so 151
    // is its left border: that edge goes to 200, the right one stays at 550, and 350 remain.
    for (auto const& [x, place] :
        {std::pair(200, "150,100 400x300"), std::pair(151, "200,100 350x300")}) {
        desk.MoveTo({x, 115});
        // The copy named start is needed because x is a structured binding, which a lambda cannot
        // capture by reference before C++20.
        desk.Later([&, start = x] { desk.MoveTo({start + 10, 115}); });
        desk.Later([&] { desk.SwitchAway(); });
        desk.Later([&, start = x] { desk.MoveTo({start + 50, 115}); });
        desk.Later([&] { desk.Release(VK_LBUTTON); });
        desk.Hold(VK_LBUTTON);
        EXPECT_EQ(GetPlace(window), place);
    }
}

// That has a loop of its own, and the one that follows the pointer waits for it.
TEST_F(FrameTest, LeavesThePointerToAMessageWhenPeopleLetGoOrPressThere)
{
    constexpr UINT kShow = WM_APP + 1;
    auto* const window = Open(kFull);
    auto* const message = Make("message", WS_POPUP | WS_VISIBLE, {600, 100, 700, 200});
    bool isOpen = true;
    // The assignment also yields the 0 that the handler returns.
    On("message", WM_LBUTTONUP, [&](HWND, WPARAM, LPARAM) { return isOpen = false; });
    On("main", kShow, [&](HWND, WPARAM, LPARAM) {
        // Tests isOpen before waiting, so the loop ends right after the message that closed it and
        // does not wait for another.
        for (MSG next; isOpen && GetMessageW(&next, nullptr, 0, 0);)
            DispatchMessageW(&next);
        return 0;
    });
    for (bool const letsGo : {true, false}) { // else the button came up over another program
        SCOPED_TRACE(letsGo);
        isOpen = true;
        // Undoes the move of the first round, so that both start from 100,100.
        SetWindowPos(window, nullptr, 100, 100, 400, 300, 0);
        desk.MoveTo({200, 115});
        desk.Later([&] { desk.MoveTo({210, 115}); });
        desk.Later([&] { PostMessageW(window, kShow, 0, 0); });
        if (letsGo)
            desk.Later([&] { desk.Release(VK_LBUTTON); });
        // Pressing and releasing here ends the inner loop. Without the release queued above, this
        // new press is the only sign that the drag is over.
        desk.Later([&] { desk.Click({650, 150}); });
        desk.Hold(VK_LBUTTON);
        // A window still held would follow to 200,100. It has to stay at 110,100, where the step
        // before the message took it.
        desk.MoveTo({300, 115});
        EXPECT_EQ(GetPlace(window), "110,100 400x300");
        EXPECT_EQ(GetActiveWindow(), message);
    }
}

// A press on the title activates the window, whose program says then that a text is refused.
TEST_F(FrameTest, FollowsNobodyWhoHasLetGoOverAMessageBefore)
{
    auto* const window = Open(kFull);
    auto* const other = Make("other", WS_POPUP | WS_VISIBLE, {600, 100, 700, 200});
    // Another window must be active first, or the press on the title would not activate this one
    // and WM_ACTIVATE would not come.
    SetActiveWindow(other);
    bool isOpen = true;
    On("other", WM_MOUSEMOVE, [&](HWND, WPARAM, LPARAM) { return isOpen = false; });
    On("main", WM_ACTIVATE, [&](HWND, WPARAM activation, LPARAM) {
        // Only activation by a click opens the inner loop; other changes pass through.
        if (LOWORD(activation) != WA_CLICKACTIVE)
            return 0;
        for (MSG next; isOpen && GetMessageW(&next, nullptr, 0, 0);)
            DispatchMessageW(&next);
        return 0;
    });
    // Both steps run in the inner loop, before any move can begin: the button comes up first, then
    // the pointer reaches the other window and ends the loop.
    desk.Later([&] { desk.Release(VK_LBUTTON); });
    desk.Later([&] { desk.MoveTo({650, 150}); });
    auto const place = GetPlace(window);
    desk.MoveTo({200, 115});
    desk.Hold(VK_LBUTTON);
    desk.MoveTo({300, 115});
    desk.Run();
    EXPECT_EQ(GetPlace(window), place);
}

TEST_F(FrameTest, ActsWhenABoxIsReleasedAndTheTitleClickedTwice)
{
    auto* const window = Open(kFull);
    // 426,115 lies at 326,15 in the window, on the maximise box.
    desk.Click({426, 115});
    EXPECT_TRUE(IsZoomed(window));
    EXPECT_EQ(GetPlace(window), "0,0 1920x1040");

    // The window takes its old size back under the pointer: 960 - 200 = 760 across, and 115 - 15 =
    // 100 down.
    desk.Drag({960, 15}, {960, 115});
    EXPECT_FALSE(IsZoomed(window)) << "it comes loose from the top";
    EXPECT_EQ(GetPlace(window), "760,100 400x300");

    desk.Click({960, 115}, 2);
    EXPECT_TRUE(IsZoomed(window));
    desk.Click({960, 15}, 2);
    EXPECT_EQ(GetPlace(window), "760,100 400x300");

    // Starts on the close box, at 760 + 370 = 1130. The minimise box below is at 760 + 282 = 1042.
    desk.Drag({1130, 115}, {900, 300});
    EXPECT_TRUE(IsWindow(window)) << "pressed, but let go elsewhere";

    desk.Click({1042, 115});
    EXPECT_TRUE(IsIconic(window));
    // The close box can only be clicked at its place once the window is no longer an icon.
    ShowWindow(window, SW_RESTORE);
    desk.Click({1130, 115});
    EXPECT_FALSE(IsWindow(window));
}

// A program puts its window where that stood at its last end.
TEST_F(FrameTest, ComesIntoSightFromAScreenThatIsGone)
{
    auto* const window = Open(kFull);
    // The work area is 1920 x 1040. A window out of reach moves just far enough to fit: 1920 - 400
    // = 1520 and 1040 - 300 = 740. One visible column is too little to hold it by, 20 are enough.
    struct {
        char const* name;
        POINT place;
        char const* found;
    } const cases[] = {
        {"nothing shows", {2500, 900}, "1520,740 400x300"},
        {"hardly anything", {1919, 900}, "1520,740 400x300"},
        {"all but its title", {100, -30}, "100,0 400x300"},
        {"enough to take it by", {1900, 900}, "1900,900 400x300"},
    };
    for (auto const& c : cases) {
        WINDOWPLACEMENT placement = {sizeof placement, 0, SW_SHOWNORMAL, {}, {}, {}};
        placement.rcNormalPosition = {c.place.x, c.place.y, c.place.x + 400, c.place.y + 300};
        SetWindowPlacement(window, &placement);
        EXPECT_EQ(GetPlace(window), c.found) << c.name;
    }

    ShowWindow(window, SW_SHOWMAXIMIZED);
    // The screen shrinks while the window is maximised, so its remembered place, 1900,900, is out
    // of sight when it is restored. It lands at 1280 - 400 = 880 and 1000 - 300 = 700.
    desk.SetScreens({{{0, 0, 1280, 1024}, {0, 0, 1280, 1000}, /*primary=*/true, L"DISPLAY1"}});
    ShowWindow(window, SW_RESTORE);
    EXPECT_EQ(GetPlace(window), "880,700 400x300");
}

// In the two ways in which programs fill the screen
TEST_F(FrameTest, StandsAfterAFilmWhereItStoodBefore)
{
    constexpr DWORD kFrame = WS_OVERLAPPEDWINDOW;
    auto* const window = Open(kFull);
    auto const fill = [&](bool fills) {
        auto const style = GetWindowLongW(window, GWL_STYLE);
        SetWindowLongW(window, GWL_STYLE, fills ? style & ~LONG(kFrame) : style | LONG(kFrame));
        // SWP_FRAMECHANGED makes the window work out its frame anew, which a change of style alone
        // does not do. On the way back the size is left to SetWindowPlacement.
        if (fills)
            SetWindowPos(window, nullptr, 0, 0, 1920, 1080, SWP_NOZORDER | SWP_FRAMECHANGED);
    };
    for (bool const isMaximised : {false, true}) {
        SCOPED_TRACE(isMaximised);
        if (isMaximised)
            ShowWindow(window, SW_SHOWMAXIMIZED);
        std::string const before = isMaximised ? "0,0 1920x1040" : "100,100 400x300";
        for (bool const byPlacement : {true, false}) {
            SCOPED_TRACE(byPlacement);
            WINDOWPLACEMENT placement = {sizeof placement, 0, 0, {}, {}, {}};
            // The second way leaves the maximised state before it saves the placement, and so has
            // to maximise again afterwards. The first saves that state along with the placement.
            if (!byPlacement)
                ShowWindow(window, SW_RESTORE);
            GetWindowPlacement(window, &placement);
            fill(true);
            EXPECT_EQ(GetPlace(window), "0,0 1920x1080");
            fill(false);
            SetWindowPlacement(window, &placement);
            if (!byPlacement && isMaximised)
                ShowWindow(window, SW_SHOWMAXIMIZED);
            EXPECT_EQ(GetPlace(window), before);
            EXPECT_EQ(IsZoomed(window), isMaximised);
        }
    }
    // The ordinary place must have outlasted the rounds that were maximised.
    ShowWindow(window, SW_RESTORE);
    EXPECT_EQ(GetPlace(window), "100,100 400x300");
}

TEST_F(FrameTest, StaysHighlightedWhileAMenuIsOpen)
{
    auto* const window = Open(kFull);
    // Runs the desk first, so that pending paints are in the picture.
    auto const getPicture = [&] {
        desk.Run();
        return desk.GetScreenshot(window).pixels;
    };
    auto const active = getPicture();
    // Both this window and the later one lie beside the first, so a difference in its picture
    // comes from its own frame and not from being covered.
    auto* const menu =
        Make("menu", WS_POPUP | WS_VISIBLE, {600, 100, 700, 200}, nullptr, WS_EX_NOACTIVATE);
    SetForegroundWindow(menu);
    EXPECT_EQ(GetActiveWindow(), menu);
    // The menu is the active window now, yet the title has to look as it did before.
    EXPECT_TRUE(getPicture() == active);

    // An ordinary window, in contrast, must take the highlight away.
    auto* const other = Make("other", kFull, {600, 300, 800, 500});
    EXPECT_EQ(GetActiveWindow(), other);
    EXPECT_FALSE(getPicture() == active);
    SetForegroundWindow(window);
    EXPECT_TRUE(getPicture() == active);
}

} // namespace
