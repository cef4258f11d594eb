/*
 * Checks the simulated desk itself: clicks asked for one by one stay single, and steps put off
 * with Later take place inside a message loop that the program runs itself.
 */
#include "WindowTest.h"

namespace {

class TestDeskTest : public WindowTest {
protected:
    HWND main = Make("main", WS_POPUP | WS_VISIBLE, {0, 0, 100, 100});
};

TEST_F(TestDeskTest, TwoClicksAreNoDoubleClick)
{
    std::string presses;
    On("main", WM_LBUTTONDOWN, [&](auto...) { return presses += "one ", 0; });
    On("main", WM_LBUTTONDBLCLK, [&](auto...) { return presses += "double ", 0; });
    desk.Click({10, 20});
    desk.Click({10, 20});
    // Only clicks of one call pair up: single, double, single.
    desk.Click({10, 20}, 3);
    EXPECT_EQ(presses, "one one one double one ");
}

TEST_F(TestDeskTest, LaterStepsServeALoopOfTheProgram)
{
    std::wstring typed;
    On("main", WM_CHAR, [&](HWND, WPARAM character, LPARAM) {
        return typed += static_cast<wchar_t>(character), 0;
    });
    // Typed once the loop below runs, and before the step that ends it.
    desk.Later([&] { desk.Type(L"aB!\u00E9"); });
    desk.Later([&] { PostQuitMessage(7); });
    MSG message;
    while (GetMessageW(&message, nullptr, 0, 0)) {
        TranslateMessage(&message);
        DispatchMessageW(&message);
    }
    EXPECT_EQ(message.wParam, 7u);
    EXPECT_EQ(typed, L"aB!\u00E9");
}

} // namespace
