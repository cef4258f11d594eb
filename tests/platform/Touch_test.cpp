/*
 * Plays fingers and gestures on a desk without hardware and checks which messages one 100x100
 * window gets. A window that hasn't registered for touch hears the first finger as the left mouse
 * button; a registered one gets WM_TOUCH for every finger. The handlers write into locals of the
 * test, which are compared after the input has been played.
 */
#include "WindowTest.h"

namespace {

using Phase = platform::Desktop::Event::TouchPhase;

class TouchTest : public WindowTest {
protected:
    HWND main = Make("main", WS_POPUP | WS_VISIBLE, {0, 0, 100, 100});
};

TEST_F(TouchTest, AFingerIsTheLeftButtonWhereNobodyAskedForMore)
{
    int presses = 0;
    On("main", WM_LBUTTONDOWN, [&](HWND, WPARAM, LPARAM position) {
        ++presses;
        EXPECT_EQ(position, MAKELPARAM(10, 20));
        EXPECT_EQ(GetMessageExtraInfo(), 0xFF515780);
        return 0;
    });
    desk.Touch(Phase::Down, {10, 20});
    // The second finger goes down while the first still holds, and must add no press: it would
    // make presses 2 and also miss the expected position.
    desk.Touch(Phase::Down, {50, 60}, 2);
    desk.Touch(Phase::Up, {50, 60}, 2);
    desk.Touch(Phase::Up, {10, 20});
    EXPECT_EQ(presses, 1);
}

TEST_F(TouchTest, AFingerTapsTwiceThoughItIsNeverQuiteStill)
{
    struct {
        char const* name;
        // The second tap starts at second; tremble is how far each finger slides before it lifts.
        // "Trembling" goes down at (50, 50) and up at (53, 51), which still counts as a tap.
        POINT second, tremble;
        int doubles;
    } const cases[] = {
        {"at the same place", {50, 50}, {0, 0}, 1},
        {"a millimetre apart", {54, 50}, {0, 0}, 1},
        {"trembling", {50, 50}, {3, 1}, 1},
        {"elsewhere", {50, 60}, {0, 0}, 0},
        {"after a stroke", {50, 50}, {0, 30}, 0},
    };
    int doubles = 0;
    On("main", WM_LBUTTONDBLCLK, [&](HWND, WPARAM, LPARAM) { return ++doubles; });
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        doubles = 0;
        // Long enough that the first tap of a case doesn't pair with the last tap of the case
        // before.
        desk.Advance(1000);
        for (POINT const at : {POINT{50, 50}, c.second}) {
            POINT const moved = {at.x + c.tremble.x, at.y + c.tremble.y};
            desk.Touch(Phase::Down, at);
            desk.Touch(Phase::Move, moved);
            desk.Touch(Phase::Up, moved);
            desk.Advance(100);
        }
        EXPECT_EQ(doubles, c.doubles);
    }
}

TEST_F(TouchTest, ARegisteredWindowFollowsEveryFinger)
{
    std::vector<std::string> touches;
    On("main", WM_TOUCH, [&](HWND, WPARAM, LPARAM handle) {
        auto* const touch = reinterpret_cast<HTOUCHINPUT>(handle);
        TOUCHINPUT input;
        EXPECT_TRUE(GetTouchInputInfo(touch, 1, &input, sizeof input));
        // Closing ends the handle's life, so the same question asked again has to fail.
        EXPECT_TRUE(CloseTouchInputHandle(touch));
        EXPECT_FALSE(GetTouchInputInfo(touch, 1, &input, sizeof input));
        touches.push_back(std::to_string(input.dwID) + " flags " + std::to_string(input.dwFlags)
            + " at " + std::to_string(input.x) + "," + std::to_string(input.y));
        return 0;
    });
    RegisterTouchWindow(main, 0);
    desk.Touch(Phase::Down, {10, 20});
    desk.Touch(Phase::Down, {50, 60}, 2);
    desk.Touch(Phase::Move, {500, 600}, 2); // outside, and still this window's
    desk.Touch(Phase::Up, {10, 20});
    desk.Touch(Phase::Up, {500, 600}, 2);
    // Flags add up: 26 is down 2, in range 8 and primary 16, while a lifted second finger has just
    // up, 4. Positions are hundredths of a pixel, so 10 becomes 1000.
    EXPECT_EQ(touches,
        (std::vector<std::string>{"1 flags 26 at 1000,2000", "2 flags 10 at 5000,6000",
            "2 flags 9 at 50000,60000", "1 flags 20 at 1000,2000", "2 flags 4 at 50000,60000"}));
}

TEST_F(TouchTest, GesturesComeAsTheTestMakesThem)
{
    GESTUREINFO seen = {};
    On("main", WM_GESTURE, [&](HWND, WPARAM, LPARAM handle) {
        // GetGestureInfo() wants the size filled in before the call.
        seen.cbSize = sizeof seen;
        EXPECT_TRUE(GetGestureInfo(reinterpret_cast<HGESTUREINFO>(handle), &seen));
        return CloseGestureInfoHandle(reinterpret_cast<HGESTUREINFO>(handle));
    });
    GESTUREINFO zoom = {};
    zoom.dwID = GID_ZOOM;
    zoom.ullArguments = 120;
    desk.Gesture(main, zoom);
    EXPECT_EQ(seen.dwID, GID_ZOOM);
    EXPECT_EQ(seen.ullArguments, 120u);
}

} // namespace
