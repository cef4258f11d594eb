#include "support/PlainWindow.h"
#include "zylui/ui/KeyState.h"
#include "zylui/ui/MouseEvent.h"

#include <gtest/gtest.h>

namespace zylui::utility {
namespace {

using ui::KeyboardCode;

TEST(KeyStateTest, ModifiersAndButtonsAreThoseHeldDown)
{
    platform::TestDesk desk;
    desk.Press(VK_CAPITAL);
    desk.Hold(VK_CONTROL);
    Flags<unsigned char> const control(ui::kModKeyControl);
    auto const withCapsLock = Flags(control).Set(ui::kModKeyCapsLock);
    EXPECT_EQ(GetCurrentModKeys(), withCapsLock);
    EXPECT_EQ(GetRecentEventModKeys(), withCapsLock);
    EXPECT_FALSE(AreModKeysDown(control));
    EXPECT_TRUE(AreModKeysDown(withCapsLock));

    desk.Hold(VK_LBUTTON);
    EXPECT_EQ(GetCurrentMouseButtonState(), ui::kLeftButton);
    desk.settings.buttonsSwapped = true;
    EXPECT_EQ(GetCurrentMouseButtonState(), ui::kRightButton);
}

TEST(KeyStateTest, KeysHaveTheirVirtualKeys)
{
    auto const typed = [](wchar_t character, bool keypad = false) {
        return KeyboardCode::CreateFromKeyboardChar(character, keypad);
    };
    struct {
        KeyboardCode code;
        short osCode;
    } const cases[] = {
        {typed('A'), 65},
        {typed('Z'), 90},
        {typed('['), 219},
        {typed('a'), -1},
        {typed('9', true), 105},
        {typed('/', true), -111},
        {typed(',', true), -1},
        {ui::kKeyCodeEnter, 13},
        {ui::kKeyCodeNumEnter, -13},
        {ui::kKeyCodeF24, 135},
        {ui::kKeyCodeLeftArrow, -37},
        {KeyboardCode::CreateFromControlCode(ui::kKeyCodeLeftArrow, true), 37},
        {ui::kKeyCodeNumLock, -1},
        {KeyboardCode::CreateFromControlCode(ui::kKeyCodeNumLock, true), -144},
        {KeyboardCode(), -1},
    };
    for (auto const& c : cases)
        EXPECT_EQ(KeyboardCodeToOSCode(c.code), c.osCode) << std::hex << c.code.GetValue(true);

    platform::TestDesk desk;
    desk.Hold(VK_LEFT);
    EXPECT_TRUE(IsKeyPressed(ui::kKeyCodeLeftArrow));
    EXPECT_FALSE(IsKeyPressed(ui::kKeyCodeRightArrow));
    EXPECT_FALSE(IsKeyPressed(KeyboardCode()));
}

TEST(KeyStateTest, OnlyTheNextKeyMessageIsConsumed)
{
    PlainWindow const window;
    PostMessageW(window, WM_APP, 0, 0);
    for (WPARAM const key : {'A', 'B'})
        PostMessageW(window, WM_KEYDOWN, key, 0);
    ConsumeNextKeyEvent();

    MSG message;
    std::vector<WPARAM> left;
    while (PeekMessageW(&message, window, WM_KEYFIRST, WM_APP, PM_REMOVE))
        left.push_back(message.wParam);
    EXPECT_EQ(left, (std::vector<WPARAM>{0, 'B'}));

    PostQuitMessage(0);
    ConsumeNextKeyEvent();
    EXPECT_FALSE(GetMessageW(&message, nullptr, 0, 0)) << "The program does not end.";
}

} // namespace
} // namespace zylui::utility
