/*
 * Fills the message queue with posts, input, paint requests and timers, and checks what comes out,
 * in which order and for whom. Some tests take messages straight from the queue, with PopAll or
 * PeekMessageW, others let the desk run and read what the windows heard. Time moves in two ways:
 * Pass only sets the clock forward, so that due timers keep waiting, while the desk's Advance also
 * serves them.
 */
#include "WindowTest.h"

#include "platform/desktop/headless.h"

#include <thread>

namespace {

class QueueTest : public WindowTest {
protected:
    HWND main = Make("main", WS_POPUP | WS_VISIBLE, {0, 0, 100, 100});

    void SetUp() override
    {
        desk.Run();
        PopHeard();
    }

    // Unlike the desk, lets nothing happen meanwhile.
    static void Pass(int milliseconds)
    {
        // The cast to a reference throws if the desktop in use is not the headless one.
        dynamic_cast<platform::HeadlessDesktop&>(platform::Desktop::Get())
            .AdvanceClock(milliseconds);
    }

    std::vector<UINT> PopAll()
    {
        std::vector<UINT> taken;
        MSG message;
        while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) {
            taken.push_back(message.message);
            // Taking WM_PAINT does not remove it: it comes back until the window is painted.
            // Without this call the loop would not end. It paints main alone, so no other window
            // may need painting here.
            if (message.message == WM_PAINT)
                UpdateWindow(main);
        }
        return taken;
    }
};

TEST_F(QueueTest, PostsComeBeforeInputQuitPaintingAndTimers)
{
    SetTimer(main, 1, 10, nullptr);
    // The timer is now due but has not been served.
    Pass(10);
    InvalidateRect(main, nullptr, FALSE);
    PostQuitMessage(0);
    INPUT press = {};
    press.type = INPUT_KEYBOARD;
    press.ki.wVk = 'A';
    SendInput(1, &press, sizeof press);
    PostMessageW(main, WM_APP, 0, 0);
    // The steps above queued these in exactly the reverse order, so the result comes from their
    // rank and not from their age.
    EXPECT_EQ(PopAll(), (std::vector<UINT>{WM_APP, WM_KEYDOWN, WM_QUIT, WM_PAINT, WM_TIMER}));
}

TEST_F(QueueTest, AFilterLeavesTheRestInPlace)
{
    auto* const box = Make("box", WS_CHILD, {0, 0, 10, 10}, main);
    auto* const other = Make("other", WS_POPUP, {0, 0, 10, 10});
    PostMessageW(other, WM_APP, 0, 0);
    PostMessageW(main, WM_APP + 1, 0, 0);
    PostMessageW(box, WM_APP + 2, 0, 0);
    MSG message;
    // No key is waiting, and the three posts stay where they are.
    EXPECT_FALSE(PeekMessageW(&message, nullptr, WM_KEYFIRST, WM_KEYLAST, PM_REMOVE));
    // A filter for main also admits its child box, but not other, whose older post is passed over.
    // As this look removes nothing, main's post is still there at the end.
    EXPECT_TRUE(PeekMessageW(&message, main, 0, 0, PM_NOREMOVE));
    EXPECT_EQ(message.message, WM_APP + 1);
    EXPECT_TRUE(PeekMessageW(&message, box, 0, 0, PM_REMOVE));
    EXPECT_EQ(message.message, WM_APP + 2);
    EXPECT_EQ(PopAll(), (std::vector<UINT>{WM_APP, WM_APP + 1}));
}

// A busy program looks for a newer move when the hand has let go outside already.
TEST_F(QueueTest, AFilterLeavesADragToWhoTakesItsPress)
{
    On("main", WM_LBUTTONDOWN, [&](HWND, WPARAM, LPARAM) { return SetCapture(main), 0; });
    // All zero makes it a mouse event, as INPUT_MOUSE is 0.
    INPUT button = {};
    SetCursorPos(10, 10);
    button.mi.dwFlags = MOUSEEVENTF_LEFTDOWN;
    SendInput(1, &button, sizeof button);
    SetCursorPos(500, 400);
    button.mi.dwFlags = MOUSEEVENTF_LEFTUP;
    SendInput(1, &button, sizeof button);
    MSG message;
    // The release at 500,400 lies outside main, which gets it only by the capture it takes on the
    // press. This look comes before the press is served, so it must not settle yet where the
    // release belongs.
    EXPECT_FALSE(PeekMessageW(&message, main, WM_CHAR, WM_CHAR, PM_NOREMOVE));
    desk.Run();
    auto const heard = PopHeard();
    EXPECT_EQ(std::count(heard.begin(), heard.end(), "main release 500,400"), 1);
}

TEST_F(QueueTest, WhatAProgramSendsComesAfterWhatPeopleDid)
{
    SetCursorPos(10, 10);
    INPUT click[2] = {};
    click[0].mi.dwFlags = MOUSEEVENTF_LEFTDOWN;
    click[1].mi.dwFlags = MOUSEEVENTF_LEFTUP;
    // The move from SetCursorPos is waiting already, and the two button events line up behind it.
    SendInput(2, click, sizeof *click);
    EXPECT_EQ(PopAll(), (std::vector<UINT>{WM_MOUSEMOVE, WM_LBUTTONDOWN, WM_LBUTTONUP}));
}

TEST_F(QueueTest, WaitingMovesMeltIntoTheLast)
{
    SetCursorPos(10, 10);
    SetCursorPos(20, 20);
    MSG message;
    // One message stands for both moves and carries the later place; the second look finds nothing
    // left.
    EXPECT_TRUE(PeekMessageW(&message, main, WM_MOUSEMOVE, WM_MOUSEMOVE, PM_REMOVE));
    EXPECT_EQ(message.lParam, MAKELPARAM(20, 20));
    EXPECT_FALSE(PeekMessageW(&message, main, WM_MOUSEMOVE, WM_MOUSEMOVE, PM_NOREMOVE));
}

TEST_F(QueueTest, AnotherThreadWakesTheLoop)
{
    std::thread worker([this] {
        // The window belongs to the thread of the test, not to the worker that posts to it.
        EXPECT_NE(GetWindowThreadProcessId(main, nullptr), GetCurrentThreadId());
        PostMessageW(main, WM_APP, 0, 0);
    });
    MSG message;
    // Waits here until the post arrives, whether the worker is early or late.
    EXPECT_TRUE(GetMessageW(&message, nullptr, 0, 0));
    EXPECT_EQ(message.message, WM_APP);
    worker.join();
}

TEST_F(QueueTest, WhatWaitsForAWindowGoesWithIt)
{
    PostMessageW(main, WM_APP, 0, 0);
    SetTimer(main, 1, 10, nullptr);
    InvalidateRect(main, nullptr, FALSE);
    DestroyWindow(main);
    // The timer would have been due after 10.
    Pass(20);
    EXPECT_EQ(PopAll(), std::vector<UINT>{});
    EXPECT_FALSE(PostMessageW(main, WM_APP, 0, 0));
}

TEST_F(QueueTest, TimersTickOnceHoweverLate)
{
    SetTimer(main, 1, 50, nullptr);
    desk.Advance(49);
    EXPECT_EQ(PopHeard(), Heard{});
    desk.Advance(1);
    EXPECT_EQ(PopHeard(), Heard{"main timer 1"});

    // Ten periods of 50 go by unserved, and one tick stands for them all.
    Pass(500);
    desk.Run();
    EXPECT_EQ(PopHeard(), Heard{"main timer 1"});

    SetTimer(main, 1, 100, nullptr); // starts again
    // The new period of 100 replaces the old one of 50, which would have ticked by now.
    desk.Advance(60);
    EXPECT_EQ(PopHeard(), Heard{});
    Pass(100);
    KillTimer(main, 1); // although it is due
    desk.Run();
    EXPECT_EQ(PopHeard(), Heard{});
}

TEST(InterfaceThreadTest, IsTheOneThatMakesTheFirstWindow)
{
    platform::TestDesk const desk;
    // This thread is the first to use the queue and is gone before the window is made. That must
    // not make it the owner, since a window can be destroyed only by the thread that made it.
    std::thread([] { PostMessageW(nullptr, WM_APP, 0, 0); }).join();
    auto* const window = CreateWindowExW(
        0, L"EDIT", L"", WS_POPUP, 0, 0, 10, 10, nullptr, nullptr, nullptr, nullptr);
    EXPECT_TRUE(DestroyWindow(window));
}

} // namespace
