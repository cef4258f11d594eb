#pragma once

#include "zylui/platform/desktop/desktop.h"
#include "zylui/platform/user/constants.h"

#include <iterator>
#include <vector>

namespace platform {

// The keys of a PC keyboard with the characters of the US English layout. Where two keys share a
// virtual key, the first is the usual one.
inline constexpr Desktop::Key kStandardKeys[] = {
    {0x1B, 0x01, false, 0x1B, 0x1B}, // Escape
    {'1', 0x02, false, '1', '!'}, {'2', 0x03, false, '2', '@'}, {'3', 0x04, false, '3', '#'},
    {'4', 0x05, false, '4', '$'}, {'5', 0x06, false, '5', '%'}, {'6', 0x07, false, '6', '^'},
    {'7', 0x08, false, '7', '&'}, {'8', 0x09, false, '8', '*'}, {'9', 0x0A, false, '9', '('},
    {'0', 0x0B, false, '0', ')'}, {0xBD, 0x0C, false, '-', '_'}, {0xBB, 0x0D, false, '=', '+'},
    {0x08, 0x0E, false, '\b', '\b'}, {0x09, 0x0F, false, '\t', '\t'}, {'Q', 0x10, false, 'q', 'Q'},
    {'W', 0x11, false, 'w', 'W'}, {'E', 0x12, false, 'e', 'E'}, {'R', 0x13, false, 'r', 'R'},
    {'T', 0x14, false, 't', 'T'}, {'Y', 0x15, false, 'y', 'Y'}, {'U', 0x16, false, 'u', 'U'},
    {'I', 0x17, false, 'i', 'I'}, {'O', 0x18, false, 'o', 'O'}, {'P', 0x19, false, 'p', 'P'},
    {0xDB, 0x1A, false, '[', '{'}, {0xDD, 0x1B, false, ']', '}'},
    {0x0D, 0x1C, false, '\r', '\r'}, // Return
    {0x11, 0x1D}, // Ctrl
    {'A', 0x1E, false, 'a', 'A'}, {'S', 0x1F, false, 's', 'S'}, {'D', 0x20, false, 'd', 'D'},
    {'F', 0x21, false, 'f', 'F'}, {'G', 0x22, false, 'g', 'G'}, {'H', 0x23, false, 'h', 'H'},
    {'J', 0x24, false, 'j', 'J'}, {'K', 0x25, false, 'k', 'K'}, {'L', 0x26, false, 'l', 'L'},
    {0xBA, 0x27, false, ';', ':'}, {0xDE, 0x28, false, '\'', '"'}, {0xC0, 0x29, false, '`', '~'},
    {0x10, 0x2A}, // Shift
    {0xDC, 0x2B, false, '\\', '|'}, {'Z', 0x2C, false, 'z', 'Z'}, {'X', 0x2D, false, 'x', 'X'},
    {'C', 0x2E, false, 'c', 'C'}, {'V', 0x2F, false, 'v', 'V'}, {'B', 0x30, false, 'b', 'B'},
    {'N', 0x31, false, 'n', 'N'}, {'M', 0x32, false, 'm', 'M'}, {0xBC, 0x33, false, ',', '<'},
    {0xBE, 0x34, false, '.', '>'}, {0xBF, 0x35, false, '/', '?'}, {0x10, 0x36}, // right Shift
    {0x6A, 0x37, false, '*', '*'}, // keypad
    {0x12, 0x38}, // Alt
    {0x20, 0x39, false, ' ', ' '}, {0x14, 0x3A}, // Caps Lock
    {0x70, 0x3B}, // F1 to F10
    {0x71, 0x3C}, {0x72, 0x3D}, {0x73, 0x3E}, {0x74, 0x3F}, {0x75, 0x40}, {0x76, 0x41},
    {0x77, 0x42}, {0x78, 0x43}, {0x79, 0x44}, {0x90, 0x45, true}, // Num Lock
    {0x91, 0x46}, // Scroll Lock
    {0x67, 0x47, false, '7', '7'}, // keypad
    {0x68, 0x48, false, '8', '8'}, {0x69, 0x49, false, '9', '9'}, {0x6D, 0x4A, false, '-', '-'},
    {0x64, 0x4B, false, '4', '4'}, {0x65, 0x4C, false, '5', '5'}, {0x66, 0x4D, false, '6', '6'},
    {0x6B, 0x4E, false, '+', '+'}, {0x61, 0x4F, false, '1', '1'}, {0x62, 0x50, false, '2', '2'},
    {0x63, 0x51, false, '3', '3'}, {0x60, 0x52, false, '0', '0'}, {0x6E, 0x53, false, '.', '.'},
    {0xE2, 0x56, false, '\\', '|'}, // beside the left Shift
    {0xC1, 0x73}, // beside the right one, in Brazil and Japan
    {0xC2, 0x7D}, // before Backspace, in Japan
    {0x7A, 0x57}, // F11
    {0x7B, 0x58}, // F12
    {0x0D, 0x1C, true, '\r', '\r'}, // keypad
    {0x11, 0x1D, true}, // right Ctrl
    {0x6F, 0x35, true, '/', '/'}, // keypad
    {0x2C, 0x37, true}, // Print
    {0x12, 0x38, true}, // right Alt
    {0x13, 0x45}, // Pause
    {0x0C, 0x4C, true}, // the keypad's 5 without Num Lock
    {0x24, 0x47, true}, // Home
    {0x26, 0x48, true}, // Up
    {0x21, 0x49, true}, // Page Up
    {0x25, 0x4B, true}, // Left
    {0x27, 0x4D, true}, // Right
    {0x23, 0x4F, true}, // End
    {0x28, 0x50, true}, // Down
    {0x22, 0x51, true}, // Page Down
    {0x2D, 0x52, true}, // Insert
    {0x2E, 0x53, true}, // Delete
    {0x5B, 0x5B, true}, // Windows keys
    {0x5C, 0x5C, true}, {0x5D, 0x5D, true}, // Menu
};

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
