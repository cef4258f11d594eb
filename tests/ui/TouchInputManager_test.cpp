#include "support/NodeTest.h"
#include "zylui/ui/TouchInputManager.h"

#include <cstdlib>

namespace zylui::ui {

using TouchInputManagerTest = NodeTest;

TEST_F(TouchInputManagerTest, RegistersWindowsOnATouchScreenOnly)
{
    TestWindow window;
    HWND const native = window.GetPlatformWindow();
    auto& touch = TouchInputManager::GetInstance();
    desk.SetTouchScreen(false);
    EXPECT_FALSE(touch.IsInterfaceAvailable(TouchInputManager::kInterfaceDefault));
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

TEST_F(TouchInputManagerTest, TouchesCanBeSimulated)
{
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
    unsetenv("SIMULATE_TOUCH");
}

} // namespace zylui::ui
