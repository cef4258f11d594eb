/*
 * Follows touches from registering a window to the view that gets them. The simulated desk sends
 * finger phases; a view that accepts the touch event keeps it, and a finger that is refused goes
 * on as mouse input. A mouse capture begun by such a finger must hold across windows until the
 * finger lifts. Whether touch is available depends on the desk or on an environment variable.
 */
#include "support/NodeTest.h"
#include "zylui/ui/InputCapture.h"
#include "zylui/ui/MultiTouchEvent.h"
#include "zylui/ui/TouchInputManager.h"

#include <gmock/gmock.h>

#include <cstdlib>

namespace zylui::ui {

using ::testing::ElementsAre;

using TouchInputManagerTest = NodeTest;

TEST_F(TouchInputManagerTest, RegistersWindowsOnATouchScreenOnly)
{
    TestWindow window;
    HWND const native = window.GetPlatformWindow();
    auto& touch = TouchInputManager::GetInstance();
    desk.SetTouchScreen(false);
    EXPECT_FALSE(touch.IsInterfaceAvailable(TouchInputManager::kInterfaceDefault));
    // Without a touch screen the request comes back as it was; with one, the result names the
    // interface that was really chosen.
    EXPECT_EQ(touch.RegisterTouch(native, TouchInputManager::kInterfaceDefault),
        TouchInputManager::kInterfaceDefault);

    desk.SetTouchScreen(true);
    EXPECT_TRUE(touch.IsInterfaceAvailable(TouchInputManager::kInterfaceDefault));
    EXPECT_EQ(touch.RegisterTouch(native, TouchInputManager::kInterfaceDefault),
        TouchInputManager::kInterfaceWindows);
    EXPECT_TRUE(IsTouchWindow(native, nullptr));
    EXPECT_TRUE(touch.DeRegisterTouch(native));
    EXPECT_FALSE(IsTouchWindow(native, nullptr));
}

TEST_F(TouchInputManagerTest, EachWindowComesAndGoesByItself)
{
    desk.SetTouchScreen(true);
    auto& touch = TouchInputManager::GetInstance();
    // Both windows are registered before the first one is removed, so the manager has to keep them
    // apart.
    TestWindow windows[2];
    for (TestWindow const& window : windows) {
        touch.RegisterTouch(window.GetPlatformWindow(), TouchInputManager::kInterfaceWindows);
        EXPECT_TRUE(IsTouchWindow(window.GetPlatformWindow(), nullptr));
    }
    for (TestWindow const& window : windows) {
        EXPECT_TRUE(touch.DeRegisterTouch(window.GetPlatformWindow()));
        EXPECT_FALSE(IsTouchWindow(window.GetPlatformWindow(), nullptr));
    }
}

// Such as a fader that follows fingers, or the button beside it, which knows the mouse alone
class TouchedView : public HeardView {
public:
    TouchedView(char const* name, std::vector<std::string>& heard, bool takesTouches)
        : HeardView(name, heard)
        , mTakesTouches(takesTouches)
    {
    }
    bool UI_DoPointerEvent(UI_Node* target, PointerEvent const& event) override
    {
        // Touches arrive here as multi-touch events, and other pointer events take the usual way.
        // Returning false is what turns the finger into the mouse.
        if (!dynamic_cast<MultiTouchEvent const*>(&event))
            return HeardView::UI_DoPointerEvent(target, event);
        if (mTakesTouches)
            Write("touch " + std::to_string(event.GetAction()));
        return mTakesTouches;
    }
    bool UI_DoMouseEvent(UI_Node*, MouseEvent const& event) override
    {
        // Moves are left out of the record, so the strokes below list a press and a release for
        // the mouse.
        if (event.IsAction(PointerEvent::kActionDown) || event.IsAction(PointerEvent::kActionUp))
            Write("mouse " + std::to_string(event.GetAction()));
        return true;
    }

private:
    bool const mTakesTouches;
};

TEST_F(TouchInputManagerTest, AFingerThatNoNodeTakesIsTheMouse)
{
    using Phase = platform::Desktop::Event::TouchPhase;
    desk.SetTouchScreen(true);
    TestWindow window;
    Add<TouchedView>(window, {0, 0, 100, 100}, "fader", heard, true);
    Add<TouchedView>(window, {100, 0, 100, 100}, "button", heard, false);
    window.UI_Show(true);
    TouchInputManager::GetInstance().RegisterTouch(
        window.GetPlatformWindow(), TouchInputManager::kInterfaceDefault);
    // Points are on the desk, not in the window: x 150 meets the fader and x 250 the button. The
    // result is what was heard during this stroke alone.
    auto const stroke = [&](POINT from, POINT to) {
        desk.Touch(Phase::Down, from);
        desk.Touch(Phase::Move, to);
        desk.Touch(Phase::Up, to);
        return PopHeard();
    };
    // The numbers are the action values: 1 is down, 3 is move and 2 is up.
    EXPECT_THAT(stroke({150, 150}, {160, 150}), ElementsAre("touch 1", "touch 3", "touch 2"));
    EXPECT_THAT(stroke({250, 150}, {260, 150}), ElementsAre("mouse 1", "mouse 2"));
    // A finger that began as the mouse must end as the mouse, even over a view that takes touches.
    // Otherwise the left button would stay down, which GetKeyState shows with a negative value.
    stroke({250, 150}, {150, 150}); // ends over the fader
    EXPECT_GE(GetKeyState(VK_LBUTTON), 0);
}

// Such as a slider that people drag over the panel beside it, and back
TEST_F(TouchInputManagerTest, AFingerThatDragsGoesOnOverOtherWindows)
{
    // Keeps the x of the latest move, so the test can tell whether a move reached the capture.
    struct Drag : InputCapture {
        using InputCapture::InputCapture;
        bool DoMouseEvent(MouseEvent const& event) override
        {
            if (event.IsAction(PointerEvent::kActionMove))
                x = event.GetPosition().x;
            return false;
        }
        float x = 0;
    };
    using Phase = platform::Desktop::Event::TouchPhase;
    desk.SetTouchScreen(true);
    TestWindow window({0, 0, 100, 100});
    TestWindow panel({100, 0, 100, 100});
    Add<TouchedView>(panel, {0, 0, 100, 100}, "fader", heard, true);
    auto const slider = Add(window, {0, 0, 100, 100});
    boost::intrusive_ptr<Drag> drag;
    slider->UI_AddCustomMouseEventFunction(
        Callback([&](UI_Node*, MouseEvent const& event, bool& stop) {
            stop = event.IsLeftButtonSingleDown();
            // The capture starts from within the press, before the first move, and the press is
            // marked as handled.
            if (stop)
                manager.BeginInputCapture(drag = new Drag(slider, event));
            return stop;
        }));
    for (TestWindow* const each : {&window, &panel}) {
        each->UI_Show(true);
        TouchInputManager::GetInstance().RegisterTouch(
            each->GetPlatformWindow(), TouchInputManager::kInterfaceDefault);
    }
    desk.Touch(Phase::Down, {50, 50});
    ASSERT_TRUE(drag);
    // At 150 the finger is over the fader, which would take touches, but the capture must still
    // get the move. At 60 it is back over its own window.
    for (int const x : {150, 60}) {
        desk.Touch(Phase::Move, {x, 50});
        EXPECT_EQ(drag->x, static_cast<float>(x));
    }
    desk.Touch(Phase::Up, {60, 50});
    EXPECT_FALSE(manager.HasCapture());
}

TEST_F(TouchInputManagerTest, TouchesCanBeSimulated)
{
    // Of these values, just "1" switches touch on; other numbers and words count as off.
    struct {
        char const* value;
        bool available;
    } const cases[] = {{"1", true}, {"0", false}, {"-1", false}, {"yes", false}};
    for (auto const& c : cases) {
        setenv("SIMULATE_TOUCH", c.value, 1);
        EXPECT_EQ(TouchInputManager::GetInstance().IsInterfaceAvailable(
                      TouchInputManager::kInterfaceDefault),
            c.available)
            << c.value;
    }
    // The environment belongs to the whole process and would affect tests that run later.
    unsetenv("SIMULATE_TOUCH");
}

} // namespace zylui::ui
