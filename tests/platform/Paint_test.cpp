#include "WindowTest.h"

#include "platform/base/rects.h"

namespace {

using platform::AreSame;

class PaintTest : public WindowTest {
protected:
    HWND Make(std::string const& name, DWORD style, RECT const& bounds, HWND parent = nullptr)
    {
        auto* const window = WindowTest::Make(name, style | WS_VISIBLE, bounds, parent);
        On(name, WM_PAINT, [=](HWND, WPARAM, LPARAM) {
            PAINTSTRUCT paint;
            BeginPaint(window, &paint);
            EndPaint(window, &paint);
            auto const& area = paint.rcPaint;
            mPainted.push_back(name + " " + std::to_string(area.left) + ","
                + std::to_string(area.top) + " " + std::to_string(platform::GetWidth(area)) + "x"
                + std::to_string(platform::GetHeight(area)));
            return 0;
        });
        return window;
    }

    Heard TakePainted()
    {
        desk.Run();
        return std::exchange(mPainted, {});
    }

private:
    Heard mPainted;
};

TEST_F(PaintTest, OnlyWhatIsInvalidIsPainted)
{
    auto* const main = Make("main", WS_POPUP | WS_CLIPCHILDREN, {0, 0, 200, 100});
    auto* const box = Make("box", WS_CHILD, {50, 50, 100, 100}, main);
    EXPECT_EQ(TakePainted(), (Heard{"main 0,0 200x100", "box 0,0 50x50"}));

    RECT const small = {40, 40, 60, 60};
    InvalidateRect(main, &small, FALSE);
    EXPECT_EQ(TakePainted(), Heard{"main 40,40 20x20"}); // the child is cut out

    SetWindowLongW(main, GWL_STYLE, GetWindowLongW(main, GWL_STYLE) & ~WS_CLIPCHILDREN);
    InvalidateRect(main, &small, FALSE);
    EXPECT_EQ(TakePainted(), (Heard{"main 40,40 20x20", "box 0,0 10x10"})); // painted over

    RECT const outside = {300, 0, 400, 100};
    InvalidateRect(main, &outside, FALSE);
    ShowWindow(box, SW_HIDE);
    TakePainted();
    InvalidateRect(box, nullptr, FALSE);
    EXPECT_EQ(TakePainted(), Heard{});
}

} // namespace
