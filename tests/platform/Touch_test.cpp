#include "platform/platform.h"
#include "platform/testing/testdesk.h"

#include <gmock/gmock.h>

#include <string>
#include <vector>

using namespace platform;
using testing::ElementsAre;

namespace {

using Phase = Desktop::Event::TouchPhase;

std::vector<std::string> heard;

LRESULT Listen(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    auto const fromTouch = GetMessageExtraInfo() == 0xFF515780 ? " from touch" : "";
    TOUCHINPUT touch;
    GESTUREINFO gesture = {};
    gesture.cbSize = sizeof gesture;
    auto* const touchHandle = reinterpret_cast<HTOUCHINPUT>(lParam);
    auto* const gestureHandle = reinterpret_cast<HGESTUREINFO>(lParam);
    switch (message) {
    case WM_LBUTTONDOWN:
        heard.push_back(std::string("press") + fromTouch);
        break;
    case WM_LBUTTONUP:
        heard.push_back(std::string("release") + fromTouch);
        break;
    case WM_TOUCH:
        EXPECT_TRUE(GetTouchInputInfo(touchHandle, 1, &touch, sizeof touch));
        EXPECT_TRUE(CloseTouchInputHandle(touchHandle));
        EXPECT_FALSE(GetTouchInputInfo(touchHandle, 1, &touch, sizeof touch));
        heard.push_back(std::to_string(touch.dwID) + ": " + std::to_string(touch.dwFlags) + " at "
            + std::to_string(touch.x) + "," + std::to_string(touch.y));
        break;
    case WM_GESTURE:
        EXPECT_TRUE(GetGestureInfo(gestureHandle, &gesture));
        EXPECT_TRUE(CloseGestureInfoHandle(gestureHandle));
        heard.push_back("gesture " + std::to_string(gesture.dwID));
        break;
    }
    return DefWindowProcW(window, message, wParam, lParam);
}

class TouchTest : public testing::Test {
protected:
    TouchTest()
    {
        WNDCLASSW type = {};
        type.lpfnWndProc = Listen;
        type.lpszClassName = L"Touch";
        RegisterClassW(&type);
        window = CreateWindowExW(0, L"Touch", L"", WS_POPUP | WS_VISIBLE, 0, 0, 200, 100, nullptr,
            nullptr, nullptr, nullptr);
        desk.Run();
        heard.clear();
    }
    ~TouchTest() override { DestroyWindow(window); }

    TestDesk desk;
    HWND window;
};

TEST_F(TouchTest, AFingerIsTheLeftButtonForWindowsThatDoNotAskForMore)
{
    desk.Touch(Phase::Down, {10, 20});
    desk.Touch(Phase::Down, {50, 60}, 2);
    desk.Touch(Phase::Up, {50, 60}, 2);
    desk.Touch(Phase::Up, {10, 20});
    EXPECT_THAT(heard, ElementsAre("press from touch", "release from touch"));
}

TEST_F(TouchTest, RegisteredWindowsFollowEveryFinger)
{
    RegisterTouchWindow(window, 0);
    desk.Touch(Phase::Down, {10, 20});
    desk.Touch(Phase::Down, {50, 60}, 2);
    desk.Touch(Phase::Move, {500, 600}, 2);
    desk.Touch(Phase::Up, {10, 20});
    EXPECT_THAT(heard,
        ElementsAre("1: 26 at 1000,2000", "2: 10 at 5000,6000", "2: 9 at 50000,60000",
            "1: 20 at 1000,2000"));
}

TEST_F(TouchTest, GesturesComeAsTheTestMakesThem)
{
    GESTUREINFO zoom = {};
    zoom.dwID = GID_ZOOM;
    desk.Gesture(window, zoom);
    EXPECT_THAT(heard, ElementsAre("gesture 3"));
}

} // namespace
