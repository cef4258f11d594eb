/*
 * Checks that fingers on a touch screen arrive as touch events, and in windows as presses of the
 * left button. TouchScreen starts its own Xorg, connects to the driver's socket, agrees on a
 * version and then sends one record for each touch. Both tests run in a child process that writes
 * what it hears to the error output, where the parent compares it.
 */
#include "support/TemporaryFolder.h"
#include "support/XServer.h"
#include "zylui/platform/desktop/desktop.h"
#include "zylui/platform/platform.h"

#include <sys/socket.h>
#include <sys/un.h>

#include <cstdint>
#include <iostream>

namespace {

using platform::Desktop;

// An X server whose driver for tests takes fingers from a socket. Its protocol has records that
// begin with their length and kind.
class TouchScreen {
public:
    enum Phase { kDown = 18, kMove, kUp }; // as X numbers them

    TouchScreen()
    {
        // Devices are not added by themselves, so the fingers are the only input named here.
        std::ofstream(mFolder.path / "screen.conf") << R"(
            Section "ServerFlags"
                Option "AutoAddDevices" "false"
            EndSection
            Section "Device"
                Identifier "card"
                Driver "dummy"
                VideoRam 16000
            EndSection
            Section "Screen"
                Identifier "screen"
                Device "card"
                DefaultDepth 24
            EndSection
            Section "InputDevice"
                Identifier "fingers"
                Driver "inputtest"
                Option "DeviceType" "Touch"
                Option "TouchCount" "5"
                Option "SocketPath" ")" << GetSocket()
                                                    << R"("
            EndSection
            Section "ServerLayout"
                Identifier "all"
                Screen "screen"
                InputDevice "fingers" "SendCoreEvents"
            EndSection)";
        mServer.emplace(std::vector<std::string>{"Xorg", "-config", mFolder.path / "screen.conf",
                            "-logfile", mFolder.path / "log", "-novtswitch", "-sharevts"},
            std::vector<std::string>());

        sockaddr_un address = {AF_UNIX, {}};
        // One byte less than there is room, so the path keeps the zero that ends it.
        GetSocket().copy(address.sun_path, sizeof address.sun_path - 1);
        // The socket appears only when the server has loaded the driver, so connecting is tried
        // again until then.
        EXPECT_TRUE(WaitFor([&] {
            return connect(mSocket, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0;
        }));
        constexpr std::uint16_t kVersion[] = {1, 0};
        Send(kMyVersion, kVersion, sizeof kVersion);
        AwaitAnswer(sizeof kVersion);
    }
    ~TouchScreen() { close(mSocket); }
    // A copy would close the same socket twice.
    TouchScreen(TouchScreen const&) = delete;
    TouchScreen& operator=(TouchScreen const&) = delete;

    // Returns only when the server has answered, so touches are dealt with in the order of the
    // calls.
    void Touch(std::uint32_t finger, Phase phase, int x, int y)
    {
        constexpr double kMost = 0xFFFF; // at the right edge and at the bottom
        struct {
            std::uint32_t finger, phase, unused = 0;
            std::uint8_t hasValues[8] = {3}; // the first two: from the left and from the top
            // Fills the 20 bytes before it up to 24, so that the doubles stand at a multiple of 8
            // without hidden padding.
            std::uint32_t gap = 0;
            double values[64] = {}, others[64] = {};
        } touch;
        touch.finger = finger;
        touch.phase = phase;
        // Scales the 1024 by 768 screen to the driver's range: 200 from the left gives 200 * 65535
        // / 1024, about 12800, and so does 150 from the top.
        touch.values[0] = x * kMost / 1024;
        touch.values[1] = y * kMost / 768;
        Send(kTouch, &touch, sizeof touch);
        Send(kWaitForSync, nullptr, 0);
        AwaitAnswer(0);
    }

private:
    enum Kind : std::uint32_t { kMyVersion = 0, kWaitForSync = 1, kTouch = 6 };

    std::string GetSocket() const { return mFolder.path / "fingers"; }

    void Send(Kind kind, void const* data, std::size_t size) const
    {
        // The length counts the head too: 8 for the bare sync, 12 with the version.
        std::uint32_t const head[2] = {static_cast<std::uint32_t>(sizeof head + size), kind};
        std::string record(reinterpret_cast<char const*>(head), sizeof head);
        record.append(static_cast<char const*>(data), size);
        EXPECT_EQ(write(mSocket, record.data(), record.size()), ssize_t(record.size()));
    }
    void AwaitAnswer(std::size_t size) const
    {
        // Room for a head of 8 and at most 8 more; the callers expect 4 and 0. Only the length of
        // the answer is checked.
        char answer[16];
        EXPECT_EQ(read(mSocket, answer, 8 + size), ssize_t(8 + size));
    }

    TemporaryFolder const mFolder;
    std::optional<XServer> mServer;
    int const mSocket = socket(AF_UNIX, SOCK_STREAM, 0);
};

TEST(TouchTest, EachFingerIsToldOf)
{
    auto const touch = [] {
        // Has to stand before the desktop is asked for, which needs a running server.
        TouchScreen screen;
        auto& desktop = Desktop::Get();
        desktop.Show(
            desktop.Create({Desktop::Kind::Normal, false, {100, 100, 900, 700}, 0, L""}), true);
        std::cerr << (desktop.HasTouchScreen() ? "a screen" : "no screen");

        screen.Touch(1, TouchScreen::kDown, 200, 150);
        screen.Touch(2, TouchScreen::kDown, 800, 600);
        screen.Touch(1, TouchScreen::kMove, 300, 160);
        screen.Touch(2, TouchScreen::kUp, 800, 600);
        screen.Touch(1, TouchScreen::kUp, 300, 160);
        for (int toCome = 5; toCome > 0;) {
            Desktop::Event event;
            if (!desktop.Poll(event))
                desktop.Wait(/*milliseconds=*/-1);
            if (event.type != Desktop::Event::Type::Touch)
                continue;
            constexpr char const* kPhases[] = {"down", "move", "up"};
            // The positions are those on the screen: counted from the window's corner the first
            // would be 100 50.
            std::cerr << ", " << event.touchId << ' ' << kPhases[static_cast<int>(event.phase)]
                      << ' ' << event.position.x << ' ' << event.position.y;
            --toCome;
        }
    };
    GTEST_FLAG_SET(death_test_style, "threadsafe"); // in a program that knows no other screen
    EXPECT_EXIT((touch(), std::_Exit(0)), testing::ExitedWithCode(0),
        "a screen, 1 down 200 150, 2 down 800 600, 1 move 300 160, 2 up 800 600, 1 up 300 160");
}

TEST(TouchTest, FingersPressWhatHoldsTheMouseOrGoesMeanwhile)
{
    // Static, as a window procedure can capture nothing.
    static HWND closing;
    auto const answer = [](HWND window, UINT message, WPARAM wParam, LPARAM lParam) -> LRESULT {
        if (message == WM_LBUTTONDOWN && window == closing) {
            std::cerr << "closes, ";
            DestroyWindow(window);
        } else if (message == WM_LBUTTONDOWN) {
            std::cerr << "down ";
            SetCapture(window);
        } else if (message == WM_LBUTTONUP) {
            std::cerr << "up, ";
            ReleaseCapture();
        }
        return DefWindowProcW(window, message, wParam, lParam);
    };
    auto const touch = [&] {
        TouchScreen screen;
        WNDCLASSW type = {};
        type.lpfnWndProc = answer;
        type.lpszClassName = L"TouchTest";
        RegisterClassW(&type);
        auto const make = [](int left) {
            return CreateWindowExW(0, L"TouchTest", L"", WS_POPUP | WS_VISIBLE, left, 100, 200, 200,
                nullptr, nullptr, nullptr, nullptr);
        };
        // Handles messages for a little over 600 ms, whether or not any come.
        auto const live = [] {
            auto const start = GetTickCount();
            WaitFor([&] {
                MSG message;
                while (PeekMessageW(&message, nullptr, 0, 0, PM_REMOVE))
                    DispatchMessageW(&message);
                return GetTickCount() - start > 600;
            });
        };
        make(500);
        closing = make(100);
        // Finger 2 meets the window that closes on its press, so no up follows there. Fingers 3
        // and 4 show that later presses still reach the other window.
        for (std::uint32_t const finger : {1, 2, 3, 4}) {
            int const x = finger == 2 ? 200 : 600;
            screen.Touch(finger, TouchScreen::kDown, x, 200);
            live();
            screen.Touch(finger, TouchScreen::kUp, x, 200);
            live();
        }
        // Negative while the button is down, which it would stay if the release had got lost with
        // the window.
        std::cerr << (GetKeyState(VK_LBUTTON) < 0 ? "held" : "free");
    };
    // This style starts the test program anew instead of only forking it.
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    EXPECT_EXIT((touch(), std::_Exit(0)), testing::ExitedWithCode(0),
        "down up, closes, down up, down up, free");
}

} // namespace
