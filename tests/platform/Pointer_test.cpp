/*
 * Plays a pointer on a simulated desk and compares, line by line, what the windows heard of it. A
 * call to the desk moves, presses or turns the wheel, the windows note their messages, and
 * PopHeard hands over the lines so far and empties the list. Many tests therefore call it once to
 * drop what the preparation caused and again for the result. Positions given to the desk are on
 * the screen, those in the lines are relative to the window that heard them.
 */
#include "WindowTest.h"

namespace {

class PointerTest : public WindowTest {
protected:
    // The members are made in this order, as the children need main for a parent. On the screen
    // left covers x from 100 to 200, and right x from 200 to 300.
    HWND main = Make("main", WS_POPUP | WS_VISIBLE, {100, 100, 300, 300});
    HWND left = Make("left", WS_CHILD | WS_VISIBLE, {0, 0, 100, 200}, main);
    HWND right = Make("right", WS_CHILD | WS_VISIBLE, {100, 0, 200, 200}, main);

    void SetUp() override
    {
        // Opening the windows causes messages of its own, which are served and forgotten here so
        // that a test starts with an empty list.
        desk.Run();
        PopHeard();
    }
};

TEST_F(PointerTest, AMoveAsksForTheCursorFromTheInsideOut)
{
    // 210,105 less the corner of right at 200,100 gives 10,5. The question passes from the child
    // to its parent before the move itself arrives.
    desk.MoveTo({210, 105});
    EXPECT_EQ(PopHeard(), (Heard{"right cursor", "main cursor", "right move 10,5"}));
}

TEST_F(PointerTest, AWindowHearsOnceThatThePointerLeft)
{
    TRACKMOUSEEVENT request = {sizeof request, TME_LEAVE, left, HOVER_DEFAULT};
    desk.MoveTo({110, 110});
    // A request holds for one departure. The pointer leaves left twice below, but left asked once
    // and so hears once.
    TrackMouseEvent(&request);
    desk.MoveTo({120, 110});
    PopHeard();
    desk.MoveTo({210, 110});
    desk.MoveTo({110, 110});
    desk.MoveTo({210, 110});
    auto const heard = PopHeard();
    EXPECT_EQ(std::count(heard.begin(), heard.end(), "left pointer left"), 1);

    // The pointer rests on right, so the request is answered as soon as the desk runs, without a
    // further move.
    TrackMouseEvent(&request); // it is somewhere else already
    desk.Run();
    EXPECT_EQ(PopHeard(), Heard{"left pointer left"});
}

TEST_F(PointerTest, AWindowThatComesUnderARestingPointerHearsOfIt)
{
    auto* const popup = Make("popup", WS_POPUP, {100, 100, 200, 200}, main, WS_EX_NOACTIVATE);
    desk.MoveTo({110, 110});
    PopHeard();
    ShowWindow(popup, SW_SHOWNA);
    MSG message;
    // A look for timers alone finds nothing, and must not swallow the move that popup is still to
    // hear exactly once.
    EXPECT_FALSE(PeekMessageW(&message, nullptr, WM_TIMER, WM_TIMER, PM_REMOVE));
    desk.Run();
    auto const& heard = PopHeard();
    EXPECT_EQ(std::count(heard.begin(), heard.end(), "popup move 10,10"), 1);

    ShowWindow(popup, SW_HIDE);
    desk.Run();
    EXPECT_EQ(PopHeard(), (Heard{"left cursor", "main cursor", "left move 10,10"}));
}

TEST_F(PointerTest, TheCaptureTakesAllAndTellsWhoLosesIt)
{
    // The comma lets the handler take the capture and still answer 0.
    On("left", WM_LBUTTONDOWN, [&](HWND, WPARAM, LPARAM) { return SetCapture(left), 0; });
    On("left", WM_LBUTTONUP, [&](HWND, WPARAM, LPARAM) { return ReleaseCapture(), 0; });
    // The desk goes by way of the middle, 200,80, which is 100,-20 for left; the end at 290,50 is
    // 190,-50. While left has the capture, no window is asked for the cursor.
    desk.Drag({110, 110}, {290, 50});
    EXPECT_EQ(PopHeard(),
        (Heard{"left cursor", "main cursor", "left move 10,10", "left cursor", "main cursor",
            "left press 10,10", "left move 100,-20", "left move 190,-50", "left release 190,-50",
            "left capture to none"}));

    SetCapture(left);
    // Who has the capture already loses nothing by taking it again, so nothing is heard.
    SetCapture(left);
    EXPECT_EQ(PopHeard(), Heard{});
    SetCapture(right);
    EXPECT_EQ(PopHeard(), Heard{"left capture to right"});
    // A hidden window cannot keep the capture.
    ShowWindow(right, SW_HIDE);
    EXPECT_EQ(PopHeard(), Heard{"right capture to none"});
}

TEST_F(PointerTest, TwoPressesMakeADoubleClick)
{
    struct {
        char const* name;
        // In milliseconds: 400 is still in time for a double click, 600 is not.
        int pause;
        // Two pixels aside are near enough, three pixels down are too far.
        POINT second;
        Heard presses;
    } const cases[] = {
        {"in time and place", 400, {112, 110}, {"left press 10,10", "left second press 12,10"}},
        {"too late", 600, {110, 110}, {"left press 10,10", "left press 10,10"}},
        {"too far", 100, {110, 113}, {"left press 10,10", "left press 10,13"}},
        {"in another window", 100, {210, 110}, {"left press 10,10", "right press 10,10"}},
    };
    auto const takePresses = [&] {
        Heard presses;
        for (auto const& line : PopHeard()) {
            if (line.find("press") != std::string::npos)
                presses.push_back(line);
        }
        return presses;
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        // Long enough that the last press of one case cannot pair with the first of the next.
        desk.Advance(1000);
        desk.MoveTo({110, 110});
        desk.Press(VK_LBUTTON);
        desk.Advance(c.pause);
        desk.MoveTo(c.second);
        desk.Press(VK_LBUTTON);
        EXPECT_EQ(takePresses(), c.presses);
    }

    // A double click uses up both its presses, so the third is a single one again. The press
    // before these went to right and pairs with none of them.
    desk.Click({110, 110}, 3);
    EXPECT_EQ(
        takePresses(), (Heard{"left press 10,10", "left second press 10,10", "left press 10,10"}));
}

// People press twice out of habit, and a window opens or closes in between.
TEST_F(PointerTest, TheSecondPressOfADoubleClickIsForNoOtherWindow)
{
    for (bool const opens : {true, false}) {
        // This window covers the spot that is pressed. In the first round it is hidden until the
        // first press is done, in the second it is there at first and goes away after it.
        HWND const above =
            Make("above", opens ? WS_POPUP : WS_POPUP | WS_VISIBLE, {100, 100, 200, 200}, main);
        desk.Advance(1000);
        desk.MoveTo({110, 110});
        desk.Press(VK_LBUTTON);
        ShowWindow(above, opens ? SW_SHOWNA : SW_HIDE);
        PopHeard();
        desk.Advance(150);
        desk.Press(VK_LBUTTON);
        for (auto const& line : PopHeard())
            EXPECT_EQ(line.find("press"), std::string::npos) << line;
        // Once the time for a double click is over, a press counts again for whichever window is
        // there.
        desk.Advance(1000);
        desk.Press(VK_LBUTTON);
        auto const heard = PopHeard();
        EXPECT_TRUE(std::any_of(heard.begin(), heard.end(),
            [](auto const& line) { return line.find("press") != std::string::npos; }));
        DestroyWindow(above);
    }
}

TEST_F(PointerTest, APressActivatesItsWindowUnlessItIsToldNotTo)
{
    auto* const other = Make("other", WS_POPUP | WS_VISIBLE, {400, 100, 500, 200});
    struct {
        char const* name;
        // What main says to WM_MOUSEACTIVATE. The press is on left, whose question goes on to its
        // parent.
        LRESULT answer;
        HWND active;
        bool arrives;
    } const cases[] = {
        {"activate", MA_ACTIVATE, main, true},
        {"no opinion", 0, main, true},
        {"press only", MA_NOACTIVATE, other, true},
        {"nothing", MA_NOACTIVATEANDEAT, other, false},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        // The case before may have left main active.
        SetActiveWindow(other);
        On("main", WM_MOUSEACTIVATE, [&](HWND, WPARAM, LPARAM) { return c.answer; });
        PopHeard();
        desk.Click({110, 110});
        auto const heard = PopHeard();
        EXPECT_EQ(GetActiveWindow(), c.active);
        EXPECT_EQ(std::count(heard.begin(), heard.end(), "left press 10,10"), c.arrives);
    }
}

// Such as whether to load a file again that has changed
TEST_F(PointerTest, APressIsOverOncePeopleHaveAnsweredWhatTheyWereAskedAsTheyCame)
{
    SetActiveWindow(Make("other", WS_POPUP | WS_VISIBLE, {400, 100, 500, 200}));
    On("main", WM_ACTIVATE, [&](HWND, WPARAM activation, LPARAM) {
        // The activation comes before the press is handed out. As the button goes up inside this
        // call, no press is left to deliver afterwards.
        if (activation != WA_INACTIVE)
            desk.Release(VK_LBUTTON);
        return 0;
    });
    PopHeard();
    desk.Click({110, 110});
    for (auto const& line : PopHeard())
        EXPECT_EQ(line.find("press"), std::string::npos) << line;
}

TEST_F(PointerTest, DisabledWindowsHandOnOrSwallow)
{
    EnableWindow(left, FALSE);
    // The press on the disabled child goes to main, at the same 10,10 because both have the same
    // corner.
    desk.Click({110, 110});
    EXPECT_EQ(PopHeard().back(), "main release 10,10");

    EnableWindow(main, FALSE);
    PopHeard();
    // With the parent disabled too, a beep is all that comes of a click.
    desk.Click({110, 110});
    EXPECT_EQ(PopHeard(), Heard{});
    EXPECT_EQ(desk.GetBeeps(), 1);
    EXPECT_EQ(WindowFromPoint({110, 110}), main);
}

TEST_F(PointerTest, TheWheelTurnsWhatIsUnderThePointerWhereverTheKeysAre)
{
    SetFocus(right);
    desk.MoveTo({110, 110});
    PopHeard();
    // Two notches of 120 make 240. The message goes on from left to its parent, and the focus on
    // right plays no part.
    desk.Wheel(-2);
    EXPECT_EQ(PopHeard(), (Heard{"left wheel -240", "main wheel -240"}));

    SetCapture(right); // until a drag ends
    desk.Wheel(-1);
    EXPECT_EQ(PopHeard(), (Heard{"right wheel -120", "main wheel -120"}));
    ReleaseCapture();

    desk.SwitchAway();
    // The switch itself is heard as well and is dropped here.
    PopHeard();
    desk.Wheel(1);
    EXPECT_EQ(PopHeard(), (Heard{"left wheel 120", "main wheel 120"}));
    desk.SwitchBack();

    EnableWindow(main, FALSE); // as behind a dialog
    PopHeard();
    // Although left is enabled itself, it hears nothing inside a disabled window.
    desk.Wheel(1);
    EXPECT_EQ(PopHeard(), Heard{});
}

} // namespace
