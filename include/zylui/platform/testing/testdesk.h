#pragma once

#include "zylui/platform/desktop/desktop.h"
#include "zylui/platform/desktop/settings.h"
#include "zylui/platform/user/user.h"

#include <chrono>
#include <cstdint>
#include <deque>
#include <functional>
#include <initializer_list>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace platform {

class HeadlessDesktop;

// What a window shows, frame included.
struct Screenshot {
    int width = 0, height = 0;
    std::vector<std::uint32_t> pixels; // 0xAARRGGBB, colours multiplied by alpha

    std::uint32_t At(int x, int y) const
    {
        return pixels.at(std::size_t(y) * std::size_t(width) + std::size_t(x));
    }
    bool SavePng(std::string const& path) const;
};

// A pretended desk for tests: screens, a clock, a pair of hands and a pair of eyes. What the hands
// do takes the whole way through the message queue, and all that follows has happened when the call
// returns. Time stands still unless it is pushed ahead. Positions are those of the screen.
//
//     TestDesk desk;
//     desk.Click({10, 20});
//     desk.Type(L"abc");
//     desk.Press(VK_TAB, {VK_SHIFT});
//
// A dialog, menu or drag runs a loop of its own, so the click that opens it returns only when it is
// closed. What the user does meanwhile is laid down before:
//
//     desk.Later([&] { desk.Press(VK_DOWN); });
//     desk.Later([&] { desk.Press('\r'); });
//     desk.Click({10, 20}); // opens the menu
class TestDesk {
public:
    TestDesk(); // one screen of 1920 x 1080 with a task bar of 40 at the bottom
    ~TestDesk();
    TestDesk(TestDesk const&) = delete;
    TestDesk& operator=(TestDesk const&) = delete;

    SystemSettings& settings = GetSystemSettings(); // as on a fresh machine for each desk
    void SetScreens(std::vector<Desktop::Screen> screens);
    void SetTouchScreen(bool touchScreen);

    void Advance(int milliseconds); // runs every timer that comes due on the way
    void Run(); // dispatches until nothing waits; any call below does so by itself
    void Later(std::function<void()> step); // each runs when a loop of the program waits

    void MoveTo(POINT position);
    void Click(POINT position, int times = 1, int button = VK_LBUTTON);
    void Drag(POINT from, POINT to);
    void Wheel(int up, int right = 0); // in steps of the wheel
    void Touch(Desktop::Event::TouchPhase phase, POINT position, DWORD finger = 1);
    void Gesture(HWND window, GESTUREINFO const& gesture);

    // Keys and buttons by virtual key. A key that is held already repeats.
    void Hold(int key);
    void Release(int key);
    void Press(int key, std::initializer_list<int> heldKeys = {});
    void Type(std::wstring const& text);

    void SwitchAway(); // another program comes to the front
    void SwitchBack();
    // As another program copies and pastes. Without a text it copied something else, a picture say.
    void SetClipboardText(std::optional<std::wstring> const& text);
    std::wstring GetClipboardText() const;
    void Push(Desktop::Event event); // anything else that a desktop reports

    Screenshot GetScreenshot(HWND window);
    int GetBeeps() const;
    std::vector<std::wstring> const& GetSounds() const; // paths of the files played

private:
    void Turn(int key, bool down);
    bool RunStep();
    void Perform(std::vector<std::function<void()>> steps);

    HeadlessDesktop& mDesktop;
    std::deque<std::function<void()>> mSteps;
    std::chrono::steady_clock::time_point mLastRun;
    bool mInStep = false;
    std::set<int> mHeldKeys;
    DWORD mLastClick = 0;
};

} // namespace platform
