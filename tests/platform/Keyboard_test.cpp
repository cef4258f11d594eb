/*
 * Presses keys on a simulated desktop and checks what a window hears of them and what the key
 * state functions report. Several tests act through desk, which delivers the messages, and then
 * take the window's record with PopHeard, which also empties it for the next step. The record
 * names virtual keys and characters by their decimal codes, and the expected lists contain no
 * releases. The last test runs in a process of its own, with the result in its exit code.
 */
#include "WindowTest.h"

#include <cstdlib>

namespace {

class KeyboardTest : public WindowTest {
protected:
    HWND main = Make("main", WS_POPUP | WS_VISIBLE, {0, 0, 100, 100});

    void SetUp() override
    {
        // What the opening of the window has sent must be delivered before the record is emptied,
        // or it would turn up in a test's first check.
        desk.Run();
        PopHeard();
    }
};

TEST_F(KeyboardTest, KeysAndTheirCharacters)
{
    struct {
        char const* name;
        int key;
        // These go down first, in this order: Ctrl and Alt with X are heard as 17, 18, 88.
        std::initializer_list<int> held;
        Heard heard;
    } const cases[] = {
        {"plain", 'A', {}, {"main key 65", "main character 97"}},
        {"with Shift", 'A', {VK_SHIFT}, {"main key 16", "main key 65", "main character 65"}},
        {"with Ctrl", 'A', {VK_CONTROL}, {"main key 17", "main key 65", "main character 1"}},
        {"with Alt", 'A', {VK_MENU},
            {"main system key 18", "main system key 65", "main system character 97"}},
        {"with Ctrl and Alt, another shortcut", 'X', {VK_CONTROL, VK_MENU},
            {"main key 17", "main key 18", "main key 88"}},
        {"without a character", VK_LEFT, {}, {"main key 37"}},
        {"Return", VK_RETURN, {}, {"main key 13", "main character 13"}},
    };
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        desk.Press(c.key, c.held);
        EXPECT_EQ(PopHeard(), c.heard);
    }

    // Caps Lock turns 'a' (97) into 'A' (65) but leaves the digit at 49.
    desk.Press(VK_CAPITAL);
    desk.Press('A');
    desk.Press('1');
    EXPECT_EQ(PopHeard(),
        (Heard{"main key 20", "main key 65", "main character 65", "main key 49",
            "main character 49"}));

    desk.Type(L"\u00E9"); // no key has it
    EXPECT_EQ(PopHeard(), Heard{"main character 233"});
}

TEST_F(KeyboardTest, TheKeypadFollowsNumLock)
{
    struct {
        char const* name;
        bool numLock;
        std::initializer_list<int> held;
        WPARAM key;
        // With Num Lock on, Shift turns the digit back into the arrow, and the program then has to
        // see Shift as up.
        bool shift;
    } const cases[] = {
        {"off", false, {}, VK_LEFT, false},
        {"off, with Shift", false, {VK_SHIFT}, VK_LEFT, true},
        {"on", true, {}, VK_NUMPAD4, false},
        {"on, with Shift", true, {VK_SHIFT}, VK_LEFT, false},
    };
    WPARAM key = 0;
    LPARAM details = 0;
    bool shift = false;
    On("main", WM_KEYDOWN, [&](HWND, WPARAM wParam, LPARAM lParam) {
        key = wParam;
        details = lParam;
        shift = GetKeyState(VK_SHIFT) < 0;
        EXPECT_TRUE(key == VK_NUMLOCK || key == VK_SHIFT || GetKeyState(int(key)) < 0);
        return 0;
    });
    for (auto const& c : cases) {
        SCOPED_TRACE(c.name);
        // The low bit is the lock itself. Num Lock is pressed only where it differs, so a case
        // does not depend on the one before.
        if ((GetKeyState(VK_NUMLOCK) & 1) != c.numLock)
            desk.Press(VK_NUMLOCK);
        desk.Press(VK_NUMPAD4, c.held);
        EXPECT_EQ(key, c.key);
        EXPECT_EQ(shift, c.shift);
        // Repeat count 1 in the low word, scan code 0x4B above it, bit 24 clear.
        EXPECT_EQ(details, 0x004B0001); // not an extended key
        EXPECT_GE(GetKeyState(int(key)), 0);
    }
}

TEST_F(KeyboardTest, KeysWithoutAFocusWindowAreSystemKeysOfTheActiveOne)
{
    SetFocus(nullptr);
    PopHeard();
    desk.Press('A');
    EXPECT_EQ(PopHeard(), (Heard{"main system key 65", "main system character 97"}));
}

TEST_F(KeyboardTest, AltF4Closes)
{
    desk.Press(VK_F4, {VK_MENU});
    EXPECT_FALSE(IsWindow(main));
}

TEST_F(KeyboardTest, StatesAreThoseOfTheMessageOrOfNow)
{
    INPUT press = {};
    press.type = INPUT_KEYBOARD;
    press.ki.wVk = VK_CONTROL;
    EXPECT_EQ(SendInput(1, &press, sizeof press), 1u);
    // GetKeyState follows the messages already taken, so Ctrl is down there only after Run.
    // GetAsyncKeyState knows it at once.
    EXPECT_GE(GetKeyState(VK_CONTROL), 0);
    EXPECT_LT(GetAsyncKeyState(VK_CONTROL), 0);
    desk.Run();
    EXPECT_LT(GetKeyState(VK_CONTROL), 0);

    desk.SwitchAway(); // the key is let go where nobody here hears it
    desk.SwitchBack();
    EXPECT_GE(GetKeyState(VK_CONTROL), 0);
}

// The pointer then moves into it, though nobody moves the mouse.
TEST_F(KeyboardTest, ModifiersStayWhenAWindowComesUnderThePointer)
{
    desk.MoveTo({50, 50});
    desk.Press(VK_CAPITAL);
    desk.Hold(VK_CONTROL);
    Make("other", WS_POPUP | WS_VISIBLE, {0, 0, 100, 100});
    desk.Run();
    EXPECT_LT(GetKeyState(VK_CONTROL), 0);
    EXPECT_EQ(GetKeyState(VK_CAPITAL) & 1, 1);
}

TEST_F(KeyboardTest, KeysScanCodesAndCharactersMatch)
{
    EXPECT_EQ(MapVirtualKeyW('Q', MAPVK_VK_TO_VSC), 0x10u);
    EXPECT_EQ(MapVirtualKeyW(0x10, MAPVK_VSC_TO_VK), UINT('Q'));
    EXPECT_EQ(MapVirtualKeyW(0xE035, MAPVK_VSC_TO_VK), UINT(VK_DIVIDE)); // 0x35 is another slash
    EXPECT_EQ(MapVirtualKeyW('Q', MAPVK_VK_TO_CHAR), UINT('Q'));
    // 0x100 stands for Shift, 0xBF is the key.
    EXPECT_EQ(VkKeyScanW(L'?'), 0x1BF); // Shift and the key beside it
    EXPECT_EQ(VkKeyScanW(L'\u00E9'), -1);
    wchar_t text[] = L"stra\u00E9";
    EXPECT_STREQ(CharUpperW(text), L"STRA\u00C9");
}

TEST_F(KeyboardTest, CommandsNeedNoFilesOfLayouts)
{
    auto const copy = [&] {
        setenv("XKB_CONFIG_ROOT", "/", /*overwrite=*/true); // there, but without them
        desk.Press('C', {VK_CONTROL});
        bool const isRight = PopHeard() == Heard{"main key 17", "main key 67", "main character 3"};
        // The exit code carries the result, since a failed expectation in the child process would
        // not count in the parent.
        std::_Exit(isRight ? 0 : 1);
    };
    GTEST_FLAG_SET(death_test_style, "threadsafe"); // in a program that has seen no key yet
    EXPECT_EXIT(copy(), testing::ExitedWithCode(0), "xkb-data is not installed");
}

} // namespace
