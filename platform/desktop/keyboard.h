#pragma once

#include "zylui/platform/desktop/desktop.h"
#include "zylui/platform/user/constants.h"

#include <iterator>
#include <vector>

namespace platform {

// The keys of a PC keyboard with the characters of the US English layout. Where two keys share a
// virtual key, the first is the usual one.
inline constexpr Desktop::Key kStandardKeys[] = {{VK_ESCAPE, 0x01, false, 0x1B, 0x1B},
    {'1', 0x02, false, '1', '!'}, {'2', 0x03, false, '2', '@'}, {'3', 0x04, false, '3', '#'},
    {'4', 0x05, false, '4', '$'}, {'5', 0x06, false, '5', '%'}, {'6', 0x07, false, '6', '^'},
    {'7', 0x08, false, '7', '&'}, {'8', 0x09, false, '8', '*'}, {'9', 0x0A, false, '9', '('},
    {'0', 0x0B, false, '0', ')'}, {VK_OEM_MINUS, 0x0C, false, '-', '_'},
    {VK_OEM_PLUS, 0x0D, false, '=', '+'}, {VK_BACK, 0x0E, false, '\b', '\b'},
    {VK_TAB, 0x0F, false, '\t', '\t'}, {'Q', 0x10, false, 'q', 'Q'}, {'W', 0x11, false, 'w', 'W'},
    {'E', 0x12, false, 'e', 'E'}, {'R', 0x13, false, 'r', 'R'}, {'T', 0x14, false, 't', 'T'},
    {'Y', 0x15, false, 'y', 'Y'}, {'U', 0x16, false, 'u', 'U'}, {'I', 0x17, false, 'i', 'I'},
    {'O', 0x18, false, 'o', 'O'}, {'P', 0x19, false, 'p', 'P'}, {VK_OEM_4, 0x1A, false, '[', '{'},
    {VK_OEM_6, 0x1B, false, ']', '}'}, {VK_RETURN, 0x1C, false, '\r', '\r'}, {VK_CONTROL, 0x1D},
    {'A', 0x1E, false, 'a', 'A'}, {'S', 0x1F, false, 's', 'S'}, {'D', 0x20, false, 'd', 'D'},
    {'F', 0x21, false, 'f', 'F'}, {'G', 0x22, false, 'g', 'G'}, {'H', 0x23, false, 'h', 'H'},
    {'J', 0x24, false, 'j', 'J'}, {'K', 0x25, false, 'k', 'K'}, {'L', 0x26, false, 'l', 'L'},
    {VK_OEM_1, 0x27, false, ';', ':'}, {VK_OEM_7, 0x28, false, '\'', '"'},
    {VK_OEM_3, 0x29, false, '`', '~'}, {VK_SHIFT, 0x2A}, {VK_OEM_5, 0x2B, false, '\\', '|'},
    {'Z', 0x2C, false, 'z', 'Z'}, {'X', 0x2D, false, 'x', 'X'}, {'C', 0x2E, false, 'c', 'C'},
    {'V', 0x2F, false, 'v', 'V'}, {'B', 0x30, false, 'b', 'B'}, {'N', 0x31, false, 'n', 'N'},
    {'M', 0x32, false, 'm', 'M'}, {VK_OEM_COMMA, 0x33, false, ',', '<'},
    {VK_OEM_PERIOD, 0x34, false, '.', '>'}, {VK_OEM_2, 0x35, false, '/', '?'}, {VK_SHIFT, 0x36},
    {VK_MENU, 0x38}, {VK_SPACE, 0x39, false, ' ', ' '}, {VK_CAPITAL, 0x3A}, {VK_F1, 0x3B},
    {VK_F2, 0x3C}, {VK_F3, 0x3D}, {VK_F4, 0x3E}, {VK_F5, 0x3F}, {VK_F6, 0x40}, {VK_F7, 0x41},
    {VK_F8, 0x42}, {VK_F9, 0x43}, {VK_F10, 0x44}, {VK_F11, 0x57}, {VK_F12, 0x58},
    {VK_NUMLOCK, 0x45, true}, {VK_SCROLL, 0x46}, {VK_PAUSE, 0x45},
    // The keypad
    {VK_MULTIPLY, 0x37, false, '*', '*'}, {VK_NUMPAD7, 0x47, false, '7', '7'},
    {VK_NUMPAD8, 0x48, false, '8', '8'}, {VK_NUMPAD9, 0x49, false, '9', '9'},
    {VK_SUBTRACT, 0x4A, false, '-', '-'}, {VK_NUMPAD4, 0x4B, false, '4', '4'},
    {VK_NUMPAD5, 0x4C, false, '5', '5'}, {VK_NUMPAD6, 0x4D, false, '6', '6'},
    {VK_ADD, 0x4E, false, '+', '+'}, {VK_NUMPAD1, 0x4F, false, '1', '1'},
    {VK_NUMPAD2, 0x50, false, '2', '2'}, {VK_NUMPAD3, 0x51, false, '3', '3'},
    {VK_NUMPAD0, 0x52, false, '0', '0'}, {VK_DECIMAL, 0x53, false, '.', '.'},
    {VK_RETURN, 0x1C, true, '\r', '\r'}, {VK_DIVIDE, 0x35, true, '/', '/'},
    {VK_CLEAR, 0x4C, true}, // 5 without Num Lock
    // Those that Americans lack: beside the left Shift, beside the right one and before Backspace
    {0xE2, 0x56, false, '\\', '|'}, {0xC1, 0x73}, {0xC2, 0x7D},
    // The others
    {VK_CONTROL, 0x1D, true}, {VK_SNAPSHOT, 0x37, true}, {VK_MENU, 0x38, true},
    {VK_HOME, 0x47, true}, {VK_UP, 0x48, true}, {VK_PRIOR, 0x49, true}, {VK_LEFT, 0x4B, true},
    {VK_RIGHT, 0x4D, true}, {VK_END, 0x4F, true}, {VK_DOWN, 0x50, true}, {VK_NEXT, 0x51, true},
    {VK_INSERT, 0x52, true}, {VK_DELETE, 0x53, true}, {VK_LWIN, 0x5B, true}, {VK_RWIN, 0x5C, true},
    {VK_APPS, 0x5D, true}};

inline std::vector<Desktop::Key> GetStandardKeys()
{
    std::vector<Desktop::Key> keys(std::begin(kStandardKeys), std::end(kStandardKeys));
    for (auto& key : keys) {
        bool const isLetter = key.texts[0] >= L'a' && key.texts[0] <= L'z';
        key.letter = key.texts[isLetter];
    }
    return keys;
}

constexpr unsigned kLocks = Desktop::Event::kCapsLock | Desktop::Event::kNumLock;

constexpr unsigned GetModifier(UINT virtualKey)
{
    switch (virtualKey) {
    case VK_SHIFT:
        return Desktop::Event::kShift;
    case VK_CONTROL:
        return Desktop::Event::kControl;
    case VK_MENU:
        return Desktop::Event::kAlt;
    case VK_RMENU:
        return Desktop::Event::kAltGr;
    case VK_CAPITAL:
        return Desktop::Event::kCapsLock;
    case VK_NUMLOCK:
        return Desktop::Event::kNumLock;
    default:
        return 0;
    }
}

// What modifiers are in force when this key has gone down or come up
inline unsigned ChangeModifiers(unsigned modifiers, Desktop::Event const& key)
{
    auto const modifier = GetModifier(key.virtualKey);
    if (modifier & kLocks)
        return key.down && !key.repeat ? modifiers ^ modifier : modifiers;
    return key.down ? modifiers | modifier : modifiers & ~modifier;
}

} // namespace platform
