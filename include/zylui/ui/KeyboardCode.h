#pragma once

#include "zylui/Types.h"

#include <type_traits>

namespace zylui::ui {

// The modifier keys that events carry as Flags<unsigned char>.
enum ModKey : unsigned char {
    kModKeyCommand = 1, // shown as Ctrl; no key of this platform sets it
    kModKeyShift = 2,
    kModKeyControl = 4,
    kModKeyCapsLock = 8, // toggled on, held or not
    kModKeyAlt = 16,
};

// Keys that type no character.
enum KeyboardCodeValue : ULong32 {
    kKeyCodeSpace = 1,
    kKeyCodeBackspace = 2,
    kKeyCodeTab = 3,
    kKeyCodeEnter = 4,
    kKeyCodeNumEnter = 5,
    kKeyCodeEsc = 6,
    kKeyCodeF1 = 7,
    kKeyCodeF2 = 8,
    kKeyCodeF3 = 9,
    kKeyCodeF4 = 10,
    kKeyCodeF5 = 11,
    kKeyCodeF6 = 12,
    kKeyCodeF7 = 13,
    kKeyCodeF8 = 14,
    kKeyCodeF9 = 15,
    kKeyCodeF10 = 16,
    kKeyCodeF11 = 17,
    kKeyCodeF12 = 18,
    kKeyCodeF13 = 19,
    kKeyCodeF14 = 20,
    kKeyCodeF15 = 21,
    kKeyCodeF16 = 22,
    kKeyCodeF17 = 23,
    kKeyCodeF18 = 24,
    kKeyCodeF19 = 25,
    kKeyCodeF20 = 26,
    kKeyCodeF21 = 27,
    kKeyCodeF22 = 28,
    kKeyCodeF23 = 29,
    kKeyCodeF24 = 30,
    kKeyCodePrintScreen = 31,
    kKeyCodeScrollLock = 32,
    kKeyCodePause = 33,
    kKeyCodeIns = 34,
    kKeyCodeDel = 35,
    kKeyCodeHome = 36,
    kKeyCodeEnd = 37,
    kKeyCodePageUp = 38,
    kKeyCodePageDown = 39,
    kKeyCodeHelp = 40,
    kKeyCodeClear = 41,
    kKeyCodeLeftArrow = 42,
    kKeyCodeRightArrow = 43,
    kKeyCodeUpArrow = 44,
    kKeyCodeDownArrow = 45,
    kKeyCodeNumLock = 46,
    kKeyCodeControl = 47,
    kKeyCodeAlt = 48,
    kKeyCodeShift = 50,
    kKeyCodeCapsLock = 51,
    kKeyCodeApps = 52, // the context-menu key
    kKeyCodeNone = 0xFFFF,
};

// One key: the character that it types or a KeyboardCodeValue, and whether it lies on the keypad.
class KeyboardCode {
public:
    constexpr KeyboardCode() = default; // no key
    constexpr KeyboardCode(ULong32 value)
        : mValue(value)
    {
    }
    // Letters are made by CreateFromKeyboardChar().
    template <class Character,
        std::enable_if_t<std::is_same_v<Character, char> || std::is_same_v<Character, wchar_t>,
            int> = 0>
    KeyboardCode(Character) = delete;

    static constexpr KeyboardCode CreateFromKeyboardChar(wchar_t character, bool keypad)
    {
        if (character == 0)
            return {};
        return kPrintable_ | (keypad ? kKeypad_ : 0) | static_cast<ULong32>(character);
    }
    static constexpr KeyboardCode CreateFromControlCode(unsigned short code, bool keypad)
    {
        return (keypad ? kKeypad_ : 0) | code;
    }

    constexpr bool IsPrintable() const { return (mValue & kPrintable_) != 0; }
    constexpr bool IsExtended() const { return (mValue & kKeypad_) != 0; }
    constexpr wchar_t GetCharacter() const { return static_cast<wchar_t>(mValue & 0xFFFF); }
    constexpr unsigned short GetControlCode(bool = false) const
    {
        return static_cast<unsigned short>(mValue & 0xFFFF);
    }
    constexpr ULong32 GetValue(bool withKeypadBit) const
    {
        return withKeypadBit ? mValue : mValue & ~kKeypad_;
    }

    friend constexpr bool operator==(KeyboardCode a, KeyboardCode b)
    {
        return a.mValue == b.mValue;
    }
    friend constexpr bool operator!=(KeyboardCode a, KeyboardCode b)
    {
        return a.mValue != b.mValue;
    }

    // Ordered by falling value.
    friend constexpr bool operator<(KeyboardCode a, KeyboardCode b) { return b.mValue < a.mValue; }
    friend constexpr bool operator>(KeyboardCode a, KeyboardCode b) { return b.mValue > a.mValue; }
    friend constexpr bool operator<=(KeyboardCode a, KeyboardCode b)
    {
        return b.mValue <= a.mValue;
    }
    friend constexpr bool operator>=(KeyboardCode a, KeyboardCode b)
    {
        return b.mValue >= a.mValue;
    }

private:
    static constexpr ULong32 kPrintable_ = 0x80000000;
    static constexpr ULong32 kKeypad_ = 0x40000000;

    ULong32 mValue = kKeyCodeNone;
};

} // namespace zylui::ui
