#include "zylui/ui/KeyState.h"

#include "PendingCharacter.h"
#include "zylui/ui/MouseEvent.h"

#include <cstdlib>

namespace zylui::utility {
namespace {

using ui::KeyboardCode;

// A key, or several that follow each other in both countings.
struct Keys {
    KeyboardCode first;
    int osCode;
    ULong32 count = 1;
};

constexpr KeyboardCode Typed(wchar_t character)
{
    return KeyboardCode::CreateFromKeyboardChar(character, false);
}

constexpr KeyboardCode TypedOnKeypad(wchar_t character)
{
    return KeyboardCode::CreateFromKeyboardChar(character, true);
}

constexpr KeyboardCode OnKeypad(ui::KeyboardCodeValue code)
{
    return KeyboardCode::CreateFromControlCode(static_cast<unsigned short>(code), true);
}

constexpr Keys kKeys[] = {
    {Typed('A'), 'A', 26},
    {Typed('0'), '0', 10},
    {Typed(';'), VK_OEM_1},
    {Typed('='), VK_OEM_PLUS},
    {Typed(','), VK_OEM_COMMA},
    {Typed('-'), VK_OEM_MINUS},
    {Typed('.'), VK_OEM_PERIOD},
    {Typed('/'), VK_OEM_2},
    {Typed('`'), VK_OEM_3},
    {Typed('['), VK_OEM_4},
    {Typed('\\'), VK_OEM_5},
    {Typed(']'), VK_OEM_6},
    {Typed('\''), VK_OEM_7},
    {TypedOnKeypad('0'), VK_NUMPAD0, 10},
    {TypedOnKeypad('*'), VK_MULTIPLY},
    {TypedOnKeypad('+'), VK_ADD},
    {TypedOnKeypad('-'), VK_SUBTRACT},
    {TypedOnKeypad('.'), VK_DECIMAL},
    {TypedOnKeypad('/'), -VK_DIVIDE},
    {ui::kKeyCodeSpace, VK_SPACE},
    {ui::kKeyCodeBackspace, VK_BACK},
    {ui::kKeyCodeTab, VK_TAB},
    {ui::kKeyCodeEnter, VK_RETURN},
    {ui::kKeyCodeNumEnter, -VK_RETURN},
    {ui::kKeyCodeEsc, VK_ESCAPE},
    {ui::kKeyCodeF1, VK_F1, 24},
    {ui::kKeyCodePrintScreen, -VK_SNAPSHOT},
    {ui::kKeyCodeScrollLock, VK_SCROLL},
    {ui::kKeyCodePause, VK_PAUSE},
    {ui::kKeyCodeIns, -VK_INSERT},
    {ui::kKeyCodeDel, -VK_DELETE},
    {ui::kKeyCodeHome, -VK_HOME},
    {ui::kKeyCodeEnd, -VK_END},
    {ui::kKeyCodePageUp, -VK_PRIOR},
    {ui::kKeyCodePageDown, -VK_NEXT},
    {ui::kKeyCodeHelp, VK_HELP},
    {ui::kKeyCodeClear, VK_CLEAR},
    {ui::kKeyCodeLeftArrow, -VK_LEFT},
    {ui::kKeyCodeRightArrow, -VK_RIGHT},
    {ui::kKeyCodeUpArrow, -VK_UP},
    {ui::kKeyCodeDownArrow, -VK_DOWN},
    {ui::kKeyCodeControl, VK_CONTROL},
    {ui::kKeyCodeAlt, VK_MENU},
    {ui::kKeyCodeShift, VK_SHIFT},
    {ui::kKeyCodeCapsLock, VK_CAPITAL},
    {ui::kKeyCodeApps, -VK_APPS},
    {OnKeypad(ui::kKeyCodeIns), VK_INSERT},
    {OnKeypad(ui::kKeyCodeDel), VK_DELETE},
    {OnKeypad(ui::kKeyCodeHome), VK_HOME},
    {OnKeypad(ui::kKeyCodeEnd), VK_END},
    {OnKeypad(ui::kKeyCodePageUp), VK_PRIOR},
    {OnKeypad(ui::kKeyCodePageDown), VK_NEXT},
    {OnKeypad(ui::kKeyCodeLeftArrow), VK_LEFT},
    {OnKeypad(ui::kKeyCodeRightArrow), VK_RIGHT},
    {OnKeypad(ui::kKeyCodeUpArrow), VK_UP},
    {OnKeypad(ui::kKeyCodeDownArrow), VK_DOWN},
    {OnKeypad(ui::kKeyCodeNumLock), -VK_NUMLOCK},
};

Flags<unsigned char> GetModKeys(bool asynchronous)
{
    Flags<unsigned char> modifiers;
    modifiers.Set(ui::kModKeyAlt, IsKeyDown(VK_MENU, asynchronous));
    modifiers.Set(ui::kModKeyShift, IsKeyDown(VK_SHIFT, asynchronous));
    modifiers.Set(ui::kModKeyControl, IsKeyDown(VK_CONTROL, asynchronous));
    modifiers.Set(ui::kModKeyCapsLock, IsKeyToggled(VK_CAPITAL));
    return modifiers;
}

Long32 GetMouseButtons(bool asynchronous)
{
    // The system tells of the buttons as they lie on the mouse.
    bool const swapped = GetSystemMetrics(SM_SWAPBUTTON) != 0;
    Flags<Long32> buttons;
    buttons.Set(ui::kLeftButton, IsKeyDown(swapped ? VK_RBUTTON : VK_LBUTTON, asynchronous));
    buttons.Set(ui::kMiddleButton, IsKeyDown(VK_MBUTTON, asynchronous));
    buttons.Set(ui::kRightButton, IsKeyDown(swapped ? VK_LBUTTON : VK_RBUTTON, asynchronous));
    return buttons.GetValue();
}

} // namespace

bool IsKeyDown(int virtualKey, bool asynchronous)
{
    return (asynchronous ? GetAsyncKeyState(virtualKey) : GetKeyState(virtualKey)) < 0;
}

bool IsKeyToggled(int virtualKey)
{
    return (GetKeyState(virtualKey) & 1) != 0;
}

Flags<unsigned char> GetCurrentModKeys()
{
    return GetModKeys(/*asynchronous=*/true);
}

Flags<unsigned char> GetRecentEventModKeys()
{
    return GetModKeys(/*asynchronous=*/false);
}

bool AreModKeysDown(Flags<unsigned char> modifiers)
{
    return GetCurrentModKeys() == modifiers;
}

Long32 GetCurrentMouseButtonState()
{
    return GetMouseButtons(/*asynchronous=*/true);
}

Long32 GetRecentEventMouseButtonState()
{
    return GetMouseButtons(/*asynchronous=*/false);
}

short KeyboardCodeToOSCode(KeyboardCode code)
{
    for (auto const& keys : kKeys) {
        auto const place = code.GetValue(true) - keys.first.GetValue(true);
        if (place < keys.count)
            return static_cast<short>(keys.osCode + static_cast<int>(place));
    }
    return -1;
}

KeyboardCode OSCodeToKeyboardCode(short osCode)
{
    for (auto const& keys : kKeys) {
        auto const place = static_cast<ULong32>(osCode - keys.osCode);
        if (place < keys.count)
            return keys.first.GetValue(true) + place;
    }
    return {};
}

bool IsKeyPressed(KeyboardCode code)
{
    auto const osCode = KeyboardCodeToOSCode(code);
    return osCode != -1 && IsKeyDown(std::abs(osCode), /*asynchronous=*/true);
}

void ConsumeNextKeyEvent()
{
    ui::DiscardNextMessage(WM_KEYFIRST, WM_KEYLAST);
}

} // namespace zylui::utility
