#include "platform/platform.h"
#include "platform/testing/testdesk.h"

#include <gmock/gmock.h>

#include <string>
#include <vector>

using namespace platform;
using testing::ElementsAre;

namespace {

constexpr DWORD kWithAll =
    WS_CAPTION | WS_SYSMENU | WS_THICKFRAME | WS_MINIMIZEBOX | WS_MAXIMIZEBOX;

std::vector<std::string> heard;
int widest = 1000;

std::string AsText(RECT const& rect)
{
    return std::to_string(rect.left) + "," + std::to_string(rect.top) + " "
        + std::to_string(rect.right - rect.left) + "x" + std::to_string(rect.bottom - rect.top);
}

LRESULT Listen(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_GETMINMAXINFO:
        reinterpret_cast<MINMAXINFO*>(lParam)->ptMaxTrackSize.x = widest;
        break;
    case WM_ENTERSIZEMOVE:
        heard.push_back("enter");
        break;
    case WM_SIZING:
        heard.push_back(
            "sizing " + std::to_string(wParam) + " to " + AsText(*reinterpret_cast<RECT*>(lParam)));
        break;
    case WM_SIZE:
        heard.push_back(
            "size " + std::to_string(LOWORD(lParam)) + "x" + std::to_string(HIWORD(lParam)));
        break;
    case WM_PAINT:
        heard.push_back("paint");
        break;
    case WM_EXITSIZEMOVE:
        heard.push_back("exit");
        break;
    case WM_CLOSE:
        heard.push_back("close");
        return 0;
    }
    return DefWindowProcW(window, message, wParam, lParam);
}

class FrameTest : public testing::Test {
protected:
    FrameTest()
    {
        WNDCLASSW type = {};
        type.lpfnWndProc = Listen;
        type.lpszClassName = L"Frame";
        RegisterClassW(&type);
    }
    ~FrameTest() override { DestroyWindow(window); }

    void Open(DWORD style)
    {
        DestroyWindow(window);
        window = CreateWindowExW(0, L"Frame", L"Frame", style | WS_VISIBLE, 100, 100, 400, 300,
            nullptr, nullptr, nullptr, nullptr);
        desk.Run();
        heard.clear();
    }

    std::string GetPlace() const
    {
        RECT rect;
        GetWindowRect(window, &rect);
        return AsText(rect);
    }

    TestDesk desk;
    HWND window = nullptr;
};

TEST_F(FrameTest, KnowsWhatLiesWhere)
{
    constexpr DWORD kPlain = WS_CAPTION | WS_SYSMENU;
    struct {
        char const* name;
        DWORD style;
        int x, y; // seen from the upper left corner of a window of 400 x 300
        int code;
    } const cases[] = {
        {"client area", kWithAll, 8, 30, HTCLIENT},
        {"title", kWithAll, 200, 15, HTCAPTION},
        {"upper border", kWithAll, 200, 2, HTTOP},
        {"upper left corner", kWithAll, 2, 2, HTTOPLEFT},
        {"left border", kWithAll, 2, 150, HTLEFT},
        {"lower right corner", kWithAll, 399, 290, HTBOTTOMRIGHT},
        {"lower border", kWithAll, 200, 299, HTBOTTOM},
        {"close", kWithAll, 370, 15, HTCLOSE},
        {"maximise", kWithAll, 326, 15, HTMAXBUTTON},
        {"minimise", kWithAll, 282, 15, HTMINBUTTON},
        {"close box of a fixed window", kPlain, 370, 15, HTCLOSE},
        {"where other boxes would be", kPlain, 326, 15, HTCAPTION},
        {"fixed border", kPlain, 2, 150, HTBORDER},
        {"no frame", WS_POPUP, 0, 0, HTCLIENT},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        Open(c.style);
        EXPECT_EQ(SendMessageW(window, WM_NCHITTEST, 0, MAKELPARAM(100 + c.x, 100 + c.y)), c.code);
    }
}

TEST_F(FrameTest, SizesWhileABorderIsDragged)
{
    Open(kWithAll);
    desk.Drag({101, 200}, {81, 200});
    EXPECT_THAT(heard,
        ElementsAre("enter", "sizing 1 to 90,100 410x300", "size 394x262", "paint",
            "sizing 1 to 80,100 420x300", "size 404x262", "paint", "exit"));
}

TEST_F(FrameTest, KeepsTheOtherEdgeAtTheLimits)
{
    Open(kWithAll);
    desk.Drag({101, 200}, {1800, 200});
    EXPECT_EQ(GetPlace(), "352,100 148x300");
    desk.Drag({352, 200}, {-1000, 200});
    EXPECT_EQ(GetPlace(), "-500,100 1000x300");
}

TEST_F(FrameTest, MovesByTheTitleUntilEscape)
{
    Open(kWithAll);
    desk.Drag({200, 115}, {250, 165});
    EXPECT_EQ(GetPlace(), "150,150 400x300");

    heard.clear();
    desk.Click({250, 165});
    EXPECT_THAT(heard, ElementsAre()) << "a mere click moves nothing";

    desk.Advance(1000);
    desk.Later([&] { desk.MoveTo({900, 900}); });
    desk.Later([&] { desk.Press(VK_ESCAPE); });
    desk.Hold(VK_LBUTTON);
    EXPECT_EQ(GetPlace(), "150,150 400x300");
    desk.Release(VK_LBUTTON);
}

TEST_F(FrameTest, BoxesActWhenReleasedOverThem)
{
    Open(kWithAll);
    desk.Click({100 + 326, 115});
    EXPECT_TRUE(IsZoomed(window));
    EXPECT_EQ(GetPlace(), "0,0 1920x1040");

    desk.Drag({960, 15}, {960, 115});
    EXPECT_FALSE(IsZoomed(window)) << "it comes loose from the top";
    EXPECT_EQ(GetPlace(), "760,100 400x300");

    desk.Click({960, 115}, 2);
    EXPECT_TRUE(IsZoomed(window));
    desk.Click({960, 15}, 2);
    EXPECT_EQ(GetPlace(), "760,100 400x300");

    heard.clear();
    desk.Drag({760 + 370, 115}, {900, 300});
    EXPECT_THAT(heard, ElementsAre()) << "pressed, but let go elsewhere";
    desk.Click({760 + 370, 115});
    EXPECT_THAT(heard, ElementsAre("close"));

    desk.Click({760 + 282, 115});
    EXPECT_TRUE(IsIconic(window));
}

} // namespace
