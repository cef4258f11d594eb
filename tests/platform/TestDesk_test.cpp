#include "platform/testing/testdesk.h"

#include "platform/platform.h"

#include <gmock/gmock.h>

#include <string>
#include <vector>

using namespace platform;
using testing::ElementsAre;

namespace {

std::vector<std::string> heard;

LRESULT Listen(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    auto const point =
        " " + std::to_string(GET_X_LPARAM(lParam)) + "," + std::to_string(GET_Y_LPARAM(lParam));
    switch (message) {
    case WM_LBUTTONDOWN:
        heard.push_back("press" + point);
        break;
    case WM_LBUTTONDBLCLK:
        heard.push_back("double" + point);
        break;
    case WM_LBUTTONUP:
        heard.push_back("release" + point);
        break;
    case WM_CHAR:
        heard.push_back(std::string("char ") + static_cast<char>(wParam));
        break;
    case WM_TIMER:
        heard.push_back("tick");
        break;
    }
    return DefWindowProcW(window, message, wParam, lParam);
}

class TestDeskTest : public testing::Test {
protected:
    TestDeskTest()
    {
        WNDCLASSW type = {};
        type.style = CS_DBLCLKS;
        type.lpfnWndProc = Listen;
        type.lpszClassName = L"TestDesk";
        RegisterClassW(&type);
        window = CreateWindowExW(0, L"TestDesk", L"", WS_POPUP | WS_VISIBLE, 100, 100, 200, 100,
            nullptr, nullptr, nullptr, nullptr);
        desk.Run();
        heard.clear();
    }
    ~TestDeskTest() override { DestroyWindow(window); }

    TestDesk desk;
    HWND window;
};

TEST_F(TestDeskTest, ClicksAndTypesAsAUserDoes)
{
    desk.Click({110, 120});
    desk.Click({110, 120});
    EXPECT_THAT(heard, ElementsAre("press 10,20", "release 10,20", "press 10,20", "release 10,20"));

    heard.clear();
    desk.Click({110, 120}, 2);
    EXPECT_THAT(
        heard, ElementsAre("press 10,20", "release 10,20", "double 10,20", "release 10,20"));

    heard.clear();
    desk.Type(L"aB!");
    EXPECT_THAT(heard, ElementsAre("char a", "char B", "char !"));
}

TEST_F(TestDeskTest, LetsEveryTimerRunOnTheWay)
{
    SetTimer(window, 1, 100, nullptr);
    desk.Advance(350);
    EXPECT_THAT(heard, ElementsAre("tick", "tick", "tick"));
}

TEST_F(TestDeskTest, TakesStepsWhileALoopOfTheProgramWaits)
{
    desk.Later([&] { desk.Type(L"x"); });
    desk.Later([&] { PostQuitMessage(7); });
    MSG message;
    while (GetMessageW(&message, nullptr, 0, 0)) {
        TranslateMessage(&message);
        DispatchMessageW(&message);
    }
    EXPECT_EQ(message.wParam, 7u);
    EXPECT_THAT(heard, ElementsAre("char x"));
}

} // namespace
