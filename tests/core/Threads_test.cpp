/*
 * Checks how calls from other threads reach the main thread, which is whichever thread has
 * registered itself and holds the adaptor. Calls are queued and run when that thread takes and
 * dispatches its messages, so the tests post first, then run the loop and look at what ran. They
 * cover order, nested loops, errors, fairness towards input and painting, and the end of the main
 * thread while calls are still queued or another thread holds the adaptor. What runs on the main
 * thread shares plain variables with the test without locks.
 */
#include "zylcore/threads/Threads.h"

#include "support/PlainWindow.h"
#include "support/TraceRecorder.h"
#include "zylui/platform/desktop/desktop.h"
#include "zylui/platform/platform.h"

#include <gmock/gmock.h>

#include <atomic>
#include <set>
#include <thread>

namespace zylcore::threads {
namespace {

using testing::ElementsAre;

TEST(ThreadsTest, IdentifiersAreNeverGivenTwice)
{
    std::set<ULong32> identifiers{GetCurrentThreadID(), GetCurrentThreadID()};
    // Each thread is joined before the next one starts, so the set needs no lock. A system may
    // reuse the number of a thread that has ended, which would leave fewer than 4 here.
    for (int i = 0; i < 3; ++i)
        std::thread([&] { identifiers.insert(GetCurrentThreadID()); }).join();
    EXPECT_EQ(identifiers.size(), 4u);
}

class MainThreadTest : public testing::Test {
protected:
    MainThreadTest() { platform::UseHeadlessDesktop(); }

    void Post(int number)
    {
        AsyncCallFromMainThread([=] { ran.push_back(number); });
    }

    static void RunMessages()
    {
        // Returns as soon as the queue is empty, so a call that posts another keeps it going.
        MSG message;
        while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE))
            DispatchMessageW(&message);
    }

    std::vector<int> ran;
};

TEST_F(MainThreadTest, CallsRunLaterInTheOrderTheyCame)
{
    std::thread([&] { Post(1); }).join(); // waits for the main thread
    auto const adaptor = RegisterCurrentThreadAsMainThread();
    Post(2);
    // The outer call stands between 2 and 3 in the queue, but posts 4 only when it runs. By then 3
    // is already waiting, so 4 comes last.
    adaptor->Post([&] { Post(4); }, 0);
    std::thread([&] { Post(3); }).join();
    EXPECT_THAT(ran, ElementsAre());

    RunMessages();
    EXPECT_THAT(ran, ElementsAre(1, 2, 3, 4));
}

TEST_F(MainThreadTest, LoopsAndErrorsInsideACallDoNotHoldUpTheOthers)
{
    TraceRecorder trace;
    auto const adaptor = RegisterCurrentThreadAsMainThread();
    AsyncCallFromMainThread([&] {
        // Runs 1 and 2 from within the first call, before it adds its own 3. The exception after
        // that must not keep 4 from running, and ends up in the trace.
        RunMessages(); // as a dialog does
        ran.push_back(3);
        throw std::runtime_error("too late");
    });
    Post(1);
    Post(2);
    RunMessages();
    Post(4);
    RunMessages();
    EXPECT_THAT(ran, ElementsAre(1, 2, 3, 4));
    EXPECT_THAT(trace.PopText(), testing::HasSubstr("too late"));
}

TEST_F(MainThreadTest, EveryCallOfManyThreadsRunsOnTheMainThread)
{
    auto const adaptor = RegisterCurrentThreadAsMainThread();
    int onMainThread = 0;
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i) {
        threads.emplace_back([&] {
            EXPECT_FALSE(CurrentThreadIsMainThread());
            for (int call = 0; call < 1000; ++call)
                AsyncCallFromMainThread([&] { onMainThread += CurrentThreadIsMainThread(); });
        });
    }
    // Runs messages while the threads are still posting, so that queueing and running overlap. The
    // rest is run after the threads have been joined, when no more calls can come.
    while (onMainThread < 2000)
        RunMessages();
    for (auto& thread : threads)
        thread.join();
    RunMessages();
    EXPECT_EQ(onMainThread, 4000);
}

// Work in slices, of which each posts the next one, or a thread that reports faster than calls run
TEST_F(MainThreadTest, InputPaintingAndTimersGetTheirTurnBetweenCalls)
{
    PlainWindow const window;
    auto const adaptor = RegisterCurrentThreadAsMainThread();
    std::set<UINT> taken;
    int slices = 0;
    // Stops posting once the three kinds of message have arrived. The large limit only makes the
    // test end if they never do.
    std::function<void()> const slice = [&] {
        if (++slices < 10000000 && taken.size() < 3)
            AsyncCallFromMainThread(slice);
    };
    slice();
    InvalidateRect(window, nullptr, FALSE);
    SetTimer(window, 1, 10, nullptr);
    // Lets the timer become due, so that it competes with the calls from the start.
    Sleep(10);
    INPUT press = {};
    press.type = INPUT_KEYBOARD;
    press.ki.wVk = 'A';
    SendInput(1, &press, sizeof press);

    MSG message;
    while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE)) {
        if (message.hwnd == window)
            taken.insert(message.message);
        DispatchMessageW(&message);
    }
    // The set is sorted by message number, so this order says nothing about which one came first.
    EXPECT_THAT(taken, ElementsAre(WM_PAINT, WM_KEYDOWN, WM_TIMER));
}

// As in a program that shows a film, of which each picture takes longer than it has
TEST_F(MainThreadTest, CallsDoNotWaitForAPictureEach)
{
    constexpr int kCalls = 100;
    PlainWindow const window;
    auto const adaptor = RegisterCurrentThreadAsMainThread();
    int done = 0, pictures = 0;
    for (int i = 0; i < kCalls; ++i)
        AsyncCallFromMainThread([&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            ++done;
        });
    // The window is invalidated before each message, so there is always a picture to paint.
    // Painting after each call would make about 100 pictures; fewer than 50 are allowed.
    while (done < kCalls) {
        InvalidateRect(window, nullptr, FALSE);
        MSG message;
        GetMessageW(&message, nullptr, 0, 0);
        if (message.message == WM_PAINT) {
            ++pictures;
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        DispatchMessageW(&message);
    }
    EXPECT_LT(pictures, kCalls / 2);
}

// Such as to its close box
TEST_F(MainThreadTest, PeopleGetToTheFrameOfAWindowBetweenCalls)
{
    PlainWindow const window;
    SetWindowLongPtrW(window, GWL_STYLE, WS_OVERLAPPEDWINDOW | WS_VISIBLE);
    SetWindowPos(window, nullptr, 0, 0, 300, 200, SWP_FRAMECHANGED);
    // Takes the messages that showing and resizing the window caused, so that only the calls and
    // the mouse compete below.
    RunMessages();
    auto const adaptor = RegisterCurrentThreadAsMainThread();
    int slices = 0;
    std::function<void()> const slice = [&] {
        // The key state turns negative when the press is taken from the queue, not when it is
        // sent, so the slices end only if the mouse gets its turn.
        if (++slices < 1000000 && GetKeyState(VK_RBUTTON) >= 0)
            AsyncCallFromMainThread(slice);
    };
    slice();
    // A point in the title bar of the window, which belongs to its frame and not to its contents.
    SetCursorPos(100, 10);
    // The type is left at zero, which is INPUT_MOUSE.
    INPUT press = {};
    press.mi.dwFlags = MOUSEEVENTF_RIGHTDOWN;
    SendInput(1, &press, sizeof press);
    RunMessages();
    EXPECT_LT(slices, 1000000);
}

TEST_F(MainThreadTest, CallsThatAreLeftDieOnItWhoeverLetsGoLast)
{
    std::thread::id diedOn;
    auto adaptor = RegisterCurrentThreadAsMainThread();
    // A shared pointer runs its deleter even when it holds null, so this one notes the thread on
    // which the queued call is destroyed.
    adaptor->Post([bound = std::shared_ptr<void>(
                       nullptr, [&](auto) { diedOn = std::this_thread::get_id(); })] {},
        0);
    // The exchange leaves null here, so the thread is the last owner and ends the main thread from
    // outside. The queued call must still wait for its own thread to destroy it, at the latest
    // while that runs its messages.
    std::thread([held = std::exchange(adaptor, nullptr)]() mutable { held.reset(); }).join();
    RunMessages();
    EXPECT_EQ(diedOn, std::this_thread::get_id());
    EXPECT_FALSE(CurrentThreadIsMainThread());
}

// As the functions of a job, when a plug-in has taken it out and closes
TEST_F(MainThreadTest, WhatItHandsToItselfDiesWithItAtTheLatest)
{
    auto const held = std::make_shared<int>();
    // Passes a copy of the pointer on, so a count above 1 means that this copy is still waiting
    // somewhere.
    auto const destroy = [&](void*) { DestroyOnMainThread(held); };
    auto adaptor = RegisterCurrentThreadAsMainThread();
    adaptor->Post([job = std::shared_ptr<void>(nullptr, destroy)] {}, 0);
    // Dropping the queued call runs its deleter, which hands over something new while the main
    // thread is ending. That has to be destroyed as well, and so does what is handed over
    // afterwards, when there is no main thread.
    adaptor.reset();
    EXPECT_EQ(held.use_count(), 1);
    destroy(nullptr);
    EXPECT_EQ(held.use_count(), 1);
}

// As of a plug-in whose host opens its interface on a new thread each time
TEST_F(MainThreadTest, EachMayBeAnotherThread)
{
    for (int opening : {1, 2}) {
        std::thread([&] {
            MSG message;
            // Nothing may be waiting on a new thread, not even the quit message that the previous
            // one left behind.
            EXPECT_FALSE(PeekMessageW(&message, nullptr, 0, 0, PM_NOREMOVE));
            auto const adaptor = RegisterCurrentThreadAsMainThread();
            Post(opening);
            RunMessages();
            PostQuitMessage(0); // its loop has ended, and the next one shall not
        }).join();
    }
    EXPECT_THAT(ran, ElementsAre(1, 2));
}

TEST_F(MainThreadTest, LastOwnerOfTheAdaptorEndsTheMainThread)
{
    auto first = RegisterCurrentThreadAsMainThread();
    auto second = RegisterCurrentThreadAsMainThread();
    first.reset();
    EXPECT_TRUE(CurrentThreadIsMainThread());

    // The count shows who holds the number: 2 while the call is queued, and 1 again when the call
    // has been dropped without running.
    auto const bound = std::make_shared<int>();
    AsyncCallFromMainThread([this, bound] { ran.push_back(*bound); });
    EXPECT_EQ(bound.use_count(), 2);
    second.reset();
    EXPECT_FALSE(CurrentThreadIsMainThread());
    EXPECT_EQ(bound.use_count(), 1);

    // Registering again must not bring back the call that was dropped.
    second = RegisterCurrentThreadAsMainThread();
    RunMessages();
    EXPECT_THAT(ran, ElementsAre());
}

// As when a plug-in opens its interface again, while a thread still holds the last one's adaptor
TEST_F(MainThreadTest, TheNextOneWorksWhileTheLastIsLetGo)
{
    constexpr int kRounds = 40000;
    // These two take turns in guarding the pointer: the worker touches it only after round has
    // reached i, and the main thread writes it again only after done has.
    std::atomic<int> round{0}, done{0};
    boost::shared_ptr<AsyncEventLoopAdaptor> lent;
    auto const pause = [](int length) { // so that the two meet at each moment once
        for (volatile int left = length; left > 0; left = left - 1) { }
    };
    std::thread worker([&] {
        for (int i = 1; i <= kRounds; ++i) {
            while (round < i)
                std::this_thread::yield();
            pause(i % 64);
            lent.reset();
            done = i;
        }
    });
    for (int i = 1; i <= kRounds; ++i) {
        lent = RegisterCurrentThreadAsMainThread();
        round = i;
        // Together with the worker's pause this goes through 64 times 64 pairs of lengths, so the
        // release falls before, during and after the registration below.
        pause(i / 64 % 64);
        auto const next = RegisterCurrentThreadAsMainThread();
        // Only when the old adaptor is gone does the post show that its release did not take the
        // new one down with it. Each round must add one number, or the final count falls short.
        while (done < i)
            std::this_thread::yield();
        Post(i);
        RunMessages();
    }
    worker.join();
    EXPECT_EQ(ran.size(), std::size_t(kRounds));
}

} // namespace
} // namespace zylcore::threads
