#include "RealDeskTest.h"

#include <set>

namespace {

std::set<UINT> heard;

LRESULT CALLBACK Hear(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    heard.insert(message);
    return DefWindowProcW(window, message, wParam, lParam);
}

bool Hears(UINT message)
{
    return heard.count(message) > 0;
}

using ActivationTest = RealDeskTest;

TEST_F(ActivationTest, TheMouseWorksWhileAnotherProgramIsActive)
{
    WNDCLASSW type = {};
    type.lpfnWndProc = Hear;
    type.lpszClassName = L"ActivationTest";
    RegisterClassW(&type);
    auto* const window = CreateWindowExW(0, type.lpszClassName, L"", WS_POPUP | WS_VISIBLE, 900,
        100, 200, 200, nullptr, nullptr, nullptr, nullptr);
    Program const other({GetHost("plain")});
    Run("xdotool search --sync --onlyvisible --name 'platform layer' windowactivate --sync");
    ASSERT_TRUE(Await([] { return !GetActiveWindow(); }));

    Run("xdotool mousemove 1000 200 click 5");
    EXPECT_TRUE(Await([] { return Hears(WM_MOUSEWHEEL); }));
    EXPECT_EQ(GetActiveWindow(), nullptr);
    Run("xdotool click 1");
    EXPECT_TRUE(Await([] { return Hears(WM_LBUTTONDOWN); }));
    EXPECT_EQ(GetActiveWindow(), window);
    DestroyWindow(window);
}

// The desktop itself leaves the focus to the window below.
TEST_F(ActivationTest, AMenuInAWindowOfItsOwnStaysActive)
{
    HWND const main = Make(L"Main", WS_POPUP, {900, 100, 1100, 300});
    Run("xdotool search --sync --onlyvisible --name Main windowactivate --sync");
    ASSERT_TRUE(Await([&] { return GetActiveWindow() == main; }));

    HWND const menu = CreateWindowExW(WS_EX_NOACTIVATE | WS_EX_TOPMOST, L"RealDeskTest", L"Menu",
        WS_POPUP | WS_VISIBLE, 950, 150, 100, 100, main, nullptr, nullptr, nullptr);
    SetForegroundWindow(menu);
    DWORD const opened = GetTickCount();
    EXPECT_TRUE(Await([&] { return GetTickCount() - opened > 1000; }));
    EXPECT_EQ(GetActiveWindow(), menu);
    DestroyWindow(menu);
    EXPECT_EQ(GetActiveWindow(), main);
}

} // namespace
