#include "Hand.h"
#include "RealDeskTest.h"

namespace {

class RealPointerTest : public RealDeskTest {
protected:
    LRESULT Answer(HWND window, UINT message, WPARAM wParam, LPARAM lParam) override
    {
        if (message == WM_LBUTTONDOWN)
            SetCapture(window);
        else if (message == WM_LBUTTONUP)
            ReleaseCapture();
        else if (message == WM_MOUSEMOVE)
            ++moves;
        return RealDeskTest::Answer(window, message, wParam, lParam);
    }

    static bool AwaitPointerAt(int x)
    {
        return Await([=] {
            POINT place = {};
            GetCursorPos(&place);
            return place.x == x;
        });
    }

    Hand hand;
    int moves = 0;
};

TEST_F(RealPointerTest, IsFollowedAfterADragThatEndedBesideAllWindows)
{
    Make(L"main", WS_POPUP, {100, 100, 300, 300});
    hand.MoveTo(200, 200);
    EXPECT_TRUE(Await([&] { return moves > 0; }));
    hand.PressButton(true);
    EXPECT_TRUE(Await([] { return GetCapture(); }));
    hand.MoveTo(600, 400);
    hand.PressButton(false);
    EXPECT_TRUE(Await([] { return !GetCapture(); }));
    hand.MoveTo(700, 500);
    EXPECT_TRUE(AwaitPointerAt(700));
    moves = 0;
    hand.MoveTo(200, 200); // where it was pressed
    EXPECT_TRUE(Await([&] { return moves > 0; }));
}

} // namespace
