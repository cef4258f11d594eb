#include "zylui/platform/testing/testdesk.h"
#include "zylui/ui/KeyboardEvent.h"

#include <gtest/gtest.h>

namespace zylui::ui {

namespace {

constexpr ULong32 kPrintable = 0x80000000;
constexpr ULong32 kKeypad = 0x40000000;

KeyboardEvent MakeEvent(short osCode, wchar_t character = 0, unsigned char modifiers = 0)
{
    return {KeyboardEvent::kActionKeyDown, character, osCode, Flags<unsigned char>(modifiers),
        false, {}};
}

} // namespace

TEST(KeyboardEventTest, ReducesEventsToTheirKey)
{
    platform::TestDesk const desk;
    struct {
        short osCode;
        wchar_t character;
        ULong32 code;
    } const cases[] = {
        {'A', 'A', kPrintable | 'A'},
        {'Q', 'q', kPrintable | 'Q'},
        {'5', '%', kPrintable | '5'}, // with Shift
        {VK_NUMPAD5, '5', kPrintable | kKeypad | '5'},
        {VK_F4, 0, kKeyCodeF4},
        {VK_LEFT, 0, kKeypad | kKeyCodeLeftArrow},
        {-VK_LEFT, 0, kKeyCodeLeftArrow},
        {VK_RETURN, 0, kKeyCodeEnter},
        {-VK_RETURN, 0, kKeyCodeNumEnter},
        {-VK_NUMLOCK, 0, kKeypad | kKeyCodeNumLock},
        {-1, 0, kKeyCodeNone},
    };
    for (auto const& c : cases)
        EXPECT_EQ(MakeEvent(c.osCode, c.character).GetCode(), c.code) << "key " << c.osCode;

    // Characters that came without a key
    KeyboardEvent const typed({L'b', L'\t'}, Flags<unsigned char>(), false, {});
    EXPECT_EQ(typed.GetCode(), kPrintable | 'B');
    EXPECT_EQ(typed.GetCharacter(1), 0);
}

// People may switch their layout meanwhile, as in a dialog that a shortcut has opened.
TEST(KeyboardEventTest, KeepsTheLetterThatItsKeyHad)
{
    platform::TestDesk const desk; // with an American keyboard
    KeyboardEvent const event(KeyboardEvent::kActionKeyDown, L'\u00DC', L'\u00FC', VK_OEM_1,
        Flags<unsigned char>(), /*repeat=*/false, {});
    EXPECT_EQ(event.GetCode(), kPrintable | 0xDC);
}

TEST(KeyboardEventTest, MatchesShortcutsWithExactlyTheirModifiers)
{
    platform::TestDesk const desk;
    KeyboardCode const a = KeyboardCode::CreateFromKeyboardChar(L'A', false);
    KeyboardEvent const event = MakeEvent('A', 'A', kModKeyControl | kModKeyCapsLock);
    EXPECT_TRUE(event.CompareShortcut(a, Flags<unsigned char>(kModKeyControl)));
    EXPECT_FALSE(event.CompareShortcut(a, Flags<unsigned char>(kModKeyControl | kModKeyShift)));
    EXPECT_FALSE(event.CompareShortcut(a, Flags<unsigned char>(kModKeyControl | kModKeyCapsLock)));
    EXPECT_FALSE(MakeEvent(-1).CompareCode(KeyboardCode()));
}

TEST(KeyboardEventTest, ShowsShortcutsAsText)
{
    struct {
        ULong32 code;
        int modifiers;
        wchar_t const* text;
    } const cases[] = {
        {kKeyCodeEnter, kModKeyControl | kModKeyShift | kModKeyAlt, L"Ctrl+Shift+Alt+Enter"},
        {kKeyCodeF5, kModKeyCommand, L"Ctrl+F5"},
        {kPrintable | 'S', kModKeyControl, L"Ctrl+S"},
        {kPrintable | kKeypad | '5', 0, L"Num 5"},
        {kPrintable | kKeypad | '=', 0, L"Num ="},
        {kKeypad | kKeyCodePageUp, kModKeyControl, L""},
    };
    for (auto const& c : cases)
        EXPECT_EQ(KeyboardEvent::GetShortcutString(
                      c.code, Flags<unsigned char>(static_cast<unsigned char>(c.modifiers))),
            c.text);
}

TEST(KeyboardEventTest, CodesAreOrderedByFallingValue)
{
    EXPECT_LT(KeyboardCode(5), KeyboardCode(3));
    EXPECT_GE(KeyboardCode(3), KeyboardCode(5));
    EXPECT_EQ(KeyboardCode::CreateFromKeyboardChar(0, true), KeyboardCode());
}

} // namespace zylui::ui
