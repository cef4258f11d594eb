/*
 * Sends mouse and key events through the X server, which can delay them by itself, and checks the
 * times, places and double clicks that a window is told. The window's procedure keeps chosen
 * messages in sHeard and may sleep for sWork to play a busy program; a test that wants such work
 * sets it first, sends its events, and then compares what was heard in order. Both are static and
 * shared by the tests, so the constructor clears what was heard before. The last test feeds
 * ServerClock with numbers alone and needs no window.
 */
#include "RealDeskTest.h"
#include "platform/desktop/reports.h"

#include <X11/extensions/XTest.h>

#include <thread>

namespace {

class InputTimeTest : public RealDeskTest {
protected:
    InputTimeTest()
    {
        WNDCLASSW type = {};
        type.style = CS_DBLCLKS;
        type.lpszClassName = L"Clicked";
        // A window procedure can't capture anything, so what it shares with the tests is static.
        type.lpfnWndProc = [](HWND window, UINT message, WPARAM wParam, LPARAM lParam) {
            constexpr UINT kHeard[] = {WM_LBUTTONDOWN, WM_LBUTTONDBLCLK, WM_RBUTTONDOWN,
                WM_MBUTTONDOWN, WM_MBUTTONUP, WM_MOUSEWHEEL, WM_KEYDOWN};
            // Only the move to 199, 199 on the screen counts, which is 99, 99 in a window at 100,
            // 100; other moves would come in numbers nobody can foresee.
            bool const isMove = message == WM_MOUSEMOVE && lParam == MAKELPARAM(99, 99);
            if (isMove || std::count(std::begin(kHeard), std::end(kHeard), message)) {
                sHeard.push_back({message, static_cast<DWORD>(GetMessageTime()), lParam});
                // exchange leaves zero behind, so only the first message heard does the work.
                std::this_thread::sleep_for(std::exchange(sWork, {}));
            }
            return DefWindowProcW(window, message, wParam, lParam);
        };
        RegisterClassW(&type);
        LetStandAt({100, 100}, "clicked");
        mWindow = CreateWindowExW(0, L"Clicked", L"clicked", WS_POPUP | WS_VISIBLE, 100, 100, 200,
            200, nullptr, nullptr, nullptr, nullptr);
        Run("xdotool search --sync --onlyvisible --name ^clicked$ windowactivate --sync"
            " mousemove 150 150");
        Await([&] { return GetFocus() == mWindow; });
        sHeard.clear();
    }
    ~InputTimeTest() override
    {
        DestroyWindow(mWindow);
        XCloseDisplay(mHand);
    }

    // The X server waits by itself, whatever the program does meanwhile.
    void Click(unsigned button, unsigned long wait = 0)
    {
        XTestFakeButtonEvent(mHand, button, True, wait);
        XTestFakeButtonEvent(mHand, button, False, CurrentTime);
        XFlush(mHand);
    }
    // XSync returns when the server has dealt with what was sent, delays included.
    void StandStillUntilAllIsDone() { XSync(mHand, False); }

    static bool AwaitMessages(std::vector<UINT> const& wanted)
    {
        return Await([&] {
            return std::equal(sHeard.begin(), sHeard.end(), wanted.begin(), wanted.end(),
                [](auto const& each, UINT message) { return each.message == message; });
        });
    }

    struct Heard {
        UINT message;
        DWORD time;
        LPARAM place;
    };
    inline static std::vector<Heard> sHeard;
    inline static std::chrono::milliseconds sWork{}; // that the next message makes

    Display* const mHand = XOpenDisplay(nullptr);
    HWND mWindow;
};

// It shows a preview, say.
TEST_F(InputTimeTest, ADoubleClickIsOneThoughItsFirstClickMakesALotOfWork)
{
    // With 500 ms for a double click, the second press is read 600 ms after the first, but made
    // only 100 ms after it.
    sWork = std::chrono::milliseconds(GetDoubleClickTime() + 100);
    Click(Button1);
    Click(Button1, 100);
    EXPECT_TRUE(AwaitMessages({WM_LBUTTONDOWN, WM_LBUTTONDBLCLK}));
}

TEST_F(InputTimeTest, TwoSlowClicksAreTwoThoughTheProgramReadsThemAtOnce)
{
    Click(Button1);
    Click(Button1, GetDoubleClickTime() + 100);
    StandStillUntilAllIsDone();
    EXPECT_TRUE(AwaitMessages({WM_LBUTTONDOWN, WM_LBUTTONDOWN}));
}

TEST_F(InputTimeTest, MessagesTellWhenPeopleDidIt)
{
    constexpr unsigned kLetterA = 38;
    constexpr DWORD kPause = 200;
    XTestFakeKeyEvent(mHand, kLetterA, True, CurrentTime);
    XTestFakeKeyEvent(mHand, kLetterA, False, CurrentTime);
    Click(Button4, kPause);
    Click(Button3, kPause);
    XTestFakeMotionEvent(mHand, /*screen=*/-1, 199, 199, kPause);
    StandStillUntilAllIsDone();
    // Taken before the messages are awaited: a time of reading could be later than this.
    auto const now = GetTickCount();
    ASSERT_TRUE(AwaitMessages({WM_KEYDOWN, WM_MOUSEWHEEL, WM_RBUTTONDOWN, WM_MOUSEMOVE}));
    for (std::size_t i = 1; i < sHeard.size(); ++i)
        EXPECT_GE(sHeard[i].time - sHeard[i - 1].time, kPause) << i;
    EXPECT_LE(sHeard.back().time, now);
}

// People don't wait for a slider whose owner renders a picture for each of its values.
TEST_F(InputTimeTest, AButtonComesUpWherePeopleLetGoThoughTheProgramWasBusy)
{
    sWork = std::chrono::milliseconds(600);
    XTestFakeButtonEvent(mHand, Button2, True, CurrentTime);
    XTestFakeMotionEvent(mHand, /*screen=*/-1, 170, 160, 100);
    XTestFakeButtonEvent(mHand, Button2, False, CurrentTime);
    XTestFakeMotionEvent(mHand, /*screen=*/-1, 199, 199, 100);
    XFlush(mHand);
    ASSERT_TRUE(AwaitMessages({WM_MBUTTONDOWN, WM_MBUTTONUP, WM_MOUSEMOVE}));
    // Released at 170, 160 on the screen, less the window's corner at 100, 100; when it is read,
    // the pointer is already at 199, 199.
    EXPECT_EQ(sHeard[1].place, MAKELPARAM(70, 60));
    EXPECT_LT(sHeard[1].time - sHeard[0].time, 300u);
}

TEST_F(InputTimeTest, ADoubleClickMayTakeAsLongAsInOtherPrograms)
{
    auto const ordinary = GetDoubleClickTime();
    TemporaryFolder const folder;
    std::string const file = folder.path / "settings";
    std::ofstream(file) << "Gtk/FontName \"Cantarell 11\"\nNet/DoubleClickTime 1500\n";
    {
        Program const settings(Shell("exec xsettingsd -c " + Quote(file) + " &>/dev/null"));
        EXPECT_TRUE(Await([] { return GetDoubleClickTime() == 1500; }));
    }
    EXPECT_TRUE(Await([=] { return GetDoubleClickTime() == ordinary; }));
}

// After 49.7 days of the machine's life. The program has yet to hear that people are elsewhere.
TEST_F(InputTimeTest, WindowManagersHearWhatPeopleDidLastThoughTheServersClockHasBegunAnew)
{
    Make(L"other", WS_POPUP, {400, 100, 600, 300});
    AwaitFocus("other");
    // The clock has 32 bits, so 256 comes 552 ms after 4294967000: 296 to its end, then 256 more.
    Run("sleep 0.5; set() { xprop -name $1 -f $2 32c -set $2 $3; };"
        " set other _NET_WM_USER_TIME 4294967000; set clicked _NET_WM_USER_TIME 256");
    StopManager(); // or it may lead them back
    XSetInputFocus(mHand, PointerRoot, RevertToNone, CurrentTime);
    XSelectInput(mHand, DefaultRootWindow(mHand), SubstructureNotifyMask);
    // Drops what came earlier, so that the message found below is one that came after
    // SetForegroundWindow was called.
    XSync(mHand, /*discard=*/True);
    SetForegroundWindow(mWindow);
    XEvent event = {};
    EXPECT_TRUE(Await([&] {
        return XCheckTypedEvent(mHand, ClientMessage, &event)
            && event.xclient.message_type == XInternAtom(mHand, "_NET_ACTIVE_WINDOW", False);
    }));
    SignalManager(SIGCONT);
    EXPECT_EQ(event.xclient.data.l[1], 256);
}

TEST(ServerClockTest, TellsTheTimeOfAnotherMachineByOurs)
{
    struct {
        char const* name;
        DWORD made, rested, now, expected;
    } const cases[] = {
        {"the first event is read at once", 4'294'967'000, 100'000, 100'000, 100'000},
        {"later ones wait, while its clock begins anew", 704, 100'900, 103'000, 101'000},
        {"the next came sooner than any before", 1'700, 101'980, 101'990, 101'990},
        {"that counts from then on", 2'000, 102'000, 103'000, 102'290},
        {"its clock has stood still for an hour", 3'000, 3'700'000, 3'700'100, 3'700'000},
        {"and goes on", 3'500, 3'700'100, 3'700'600, 3'700'500},
    };
    // One clock serves the cases, so they build on each other. 704 is 1,000 ms after the first
    // event, hence 101,000; 1,700 would then be 101,996, but nothing is made after it is read, so
    // 101,990 counts and 2,000 becomes 102,290. By that, 3,000 would be 103,290, but the last rest
    // was at 3,700,000, and what was made before it would have been read by then.
    platform::ServerClock clock;
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        clock.NoteRest(c.rested);
        EXPECT_EQ(clock.ToOurs(c.made, c.now), c.expected);
    }
}

} // namespace
