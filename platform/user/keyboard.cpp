// Keys: their states, their messages and their names.

#include "platform/desktop/keyboard.h"

#include "platform/base/text.h"
#include "platform/user/window_internal.h"

#include <array>
#include <cwctype>
#include <iterator>
#include <locale.h>

namespace platform {
namespace {

using Event = Desktop::Event;

// The US English layout, by the number that callers know. Any other layout is the desktop's own.
constexpr UINT_PTR kStandardLayout = 0x409;
constexpr UINT_PTR kDesktopLayout = 0x400;

constexpr UINT kDeadKey = 0x80000000;
constexpr UINT kExtendedScanCode = 0xE0; // comes before those of extended keys

// Shift, Ctrl and Alt exist on both sides: VK_SHIFT stands for the keys 0xA0 and 0xA1, and so on.
constexpr int GetLeftSide(int key)
{
    return key >= VK_SHIFT && key <= VK_MENU ? 0xA0 + 2 * (key - VK_SHIFT) : 0;
}

StandardKey const* FindKey(UINT scanCode, bool extended)
{
    for (auto const& key : kStandardKeys) {
        if (key.scanCode == scanCode && key.extended == extended)
            return &key;
    }
    return nullptr;
}

UINT GetNavigationKey(UINT scanCode)
{
    auto const* const key = FindKey(scanCode, true);
    return key ? key->virtualKey : VK_CLEAR;
}

class KeyStates {
public:
    // Without Num Lock, and with Shift, a digit of the keypad is the navigation key printed below
    // it. It comes up as the key that went down.
    bool IsNavigation(Event const& event) const
    {
        auto const digit = event.virtualKey;
        if (digit != VK_DECIMAL && (digit < VK_NUMPAD0 || digit > VK_NUMPAD9))
            return false;
        bool const isBelowDown = mDown[GetNavigationKey(event.scanCode)];
        if (!event.down && mDown[digit] != isBelowDown)
            return isBelowDown;
        return !Desktop::Get().IsToggled(VK_NUMLOCK) || IsDown(VK_SHIFT);
    }

    void Note(Event const& event)
    {
        if (event.type == Event::Type::FocusLost)
            mDown.fill(false); // the releases go to another program
        else if (event.type == Event::Type::Button)
            mDown[kButtons.at(static_cast<std::size_t>(event.button))] = event.down;
        else if (event.type == Event::Type::Key)
            mDown[IsNavigation(event) ? GetNavigationKey(event.scanCode) : GetPlace(event)] =
                event.down;
    }

    bool IsDown(int key) const
    {
        if (auto const left = static_cast<std::size_t>(GetLeftSide(key)))
            return mDown[left] || mDown[left + 1];
        return mDown[static_cast<BYTE>(key)];
    }

private:
    static constexpr std::array<std::size_t, 3> kButtons = {VK_LBUTTON, VK_RBUTTON, VK_MBUTTON};
    static constexpr UINT kRightShift = 0x36; // by scan code, the others by being extended keys

    static std::size_t GetPlace(Event const& event)
    {
        auto const left = GetLeftSide(static_cast<int>(event.virtualKey));
        if (!left)
            return static_cast<BYTE>(event.virtualKey);
        bool const isRight = event.extended || event.scanCode == kRightShift;
        return static_cast<std::size_t>(left) + isRight;
    }

    std::array<bool, 256> mDown = {};
};

KeyStates keysNow;
KeyStates keysTaken; // as of the last event taken from the queue
bool shiftIsHidden = false;
bool altStandsAlone = false;
std::wstring draft;

constexpr LPARAM kExtended = 1 << 24;
constexpr LPARAM kAltHeld = 1 << 29;
constexpr LPARAM kWasDown = 1 << 30;
constexpr LPARAM kReleased = LPARAM{1} << 31;

UINT GetVirtualKey(UINT scanCode, bool extended, UINT_PTR layout)
{
    auto const* const standard = FindKey(scanCode, extended);
    bool const isMovable = !extended && layout != kStandardLayout;
    auto const key = isMovable ? Desktop::Get().GetVirtualKey(scanCode) : 0;
    return key || !standard ? key : standard->virtualKey;
}

UINT GetCharacter(UINT key, bool shift, bool altGr, UINT_PTR layout)
{
    if (layout != kStandardLayout)
        return Desktop::Get().GetCharacter(key, shift, altGr);
    for (auto const& standard : kStandardKeys) {
        if (standard.virtualKey == key && !altGr)
            return static_cast<UINT>(shift ? standard.shifted : standard.plain);
    }
    return 0;
}

// What a key types with the modifiers of the message taken last.
UINT GetTyped(UINT key)
{
    bool const ctrl = GetKeyState(VK_CONTROL) < 0;
    bool const altGr = ctrl && GetKeyState(VK_RMENU) < 0;
    if (ctrl && !altGr) {
        if (key >= 'A' && key <= 'Z')
            return key - 'A' + 1;
        return key == VK_RETURN ? '\n' : key == VK_BACK ? 0x7F : 0;
    }
    bool const shift = GetKeyState(VK_SHIFT) < 0;
    auto const plain = GetCharacter(key, false, altGr, kDesktopLayout);
    auto const shifted = GetCharacter(key, true, altGr, kDesktopLayout);
    bool const isLetter = plain != shifted && ToUpper(plain) == shifted;
    bool const capsLock = isLetter && Desktop::Get().IsToggled(VK_CAPITAL);
    return shift != capsLock ? shifted : plain;
}

Event MakeEvent(KEYBDINPUT const& input)
{
    Event event;
    event.type = Event::Type::Key;
    event.down = !(input.dwFlags & KEYEVENTF_KEYUP);
    event.extended = input.dwFlags & KEYEVENTF_EXTENDEDKEY;
    event.scanCode = input.wScan;
    event.virtualKey = input.dwFlags & KEYEVENTF_SCANCODE
        ? GetVirtualKey(input.wScan, event.extended, kDesktopLayout)
        : input.wVk;
    event.extraInfo = input.dwExtraInfo;
    return event;
}

Event MakeEvent(MOUSEINPUT const& input)
{
    constexpr DWORD kPresses =
        MOUSEEVENTF_LEFTDOWN | MOUSEEVENTF_RIGHTDOWN | MOUSEEVENTF_MIDDLEDOWN;
    Event event;
    event.type = Event::Type::Button;
    event.down = input.dwFlags & kPresses;
    if (input.dwFlags & (MOUSEEVENTF_RIGHTDOWN | MOUSEEVENTF_RIGHTUP))
        event.button = 1;
    else if (input.dwFlags & (MOUSEEVENTF_MIDDLEDOWN | MOUSEEVENTF_MIDDLEUP))
        event.button = 2;
    if (input.dwFlags & (MOUSEEVENTF_WHEEL | MOUSEEVENTF_HWHEEL)) {
        event.type = Event::Type::Wheel;
        (input.dwFlags & MOUSEEVENTF_WHEEL ? event.wheelY : event.wheelX) =
            static_cast<int>(input.mouseData);
    }
    event.extraInfo = input.dwExtraInfo;
    return event;
}

} // namespace

UINT ToUpper(UINT character)
{
    static auto* const locale = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return towupper_l(character, locale);
}

void NoteInput(Event const& event)
{
    keysNow.Note(event);
}

void NoteTakenInput(Event const& event)
{
    shiftIsHidden = keysTaken.IsNavigation(event) && Desktop::Get().IsToggled(VK_NUMLOCK);
    keysTaken.Note(event);
    if (event.type == Event::Type::Draft)
        draft = event.text;
    else if (event.type == Event::Type::DraftEnd
        || (event.type == Event::Type::Button && event.down))
        KeepDraft();
    if (event.type == Event::Type::Key && event.down)
        altStandsAlone = event.virtualKey == VK_MENU && !event.extended;
    else if (event.type == Event::Type::Button || event.type == Event::Type::Wheel
        || event.type == Event::Type::CloseWished || event.type == Event::Type::FocusLost)
        altStandsAlone = false; // the desktop keeps F4 and Tab to itself
}

std::wstring const& GetDraft()
{
    return draft;
}

void KeepDraft()
{
    if (draft.empty())
        return;
    auto* const target = GetKeyTarget();
    for (auto const character : std::exchange(draft, {}))
        SendMessageW(target, WM_IME_CHAR, static_cast<WPARAM>(character), 1);
    Desktop::Get().DropDraft();
}

bool WasAltPressedAlone()
{
    return altStandsAlone;
}

MSG AddressKey(Event const& event)
{
    MSG message = {GetKeyTarget(), WM_IME_CHAR, 0, 1, event.time, event.position};
    if (event.type == Event::Type::Text) {
        message.wParam = static_cast<WPARAM>(event.text.front());
        return message;
    }
    if (event.type == Event::Type::Draft) {
        message.message = WM_IME_COMPOSITION;
        return message;
    }

    bool const alt = event.virtualKey == VK_MENU || keysTaken.IsDown(VK_MENU);
    bool const isSystem =
        !GetFocus() || event.virtualKey == VK_F10 || (alt && !keysTaken.IsDown(VK_CONTROL));
    message.message = (isSystem ? WM_SYSKEYDOWN : WM_KEYDOWN) + !event.down;
    message.wParam =
        keysTaken.IsNavigation(event) ? GetNavigationKey(event.scanCode) : event.virtualKey;
    message.lParam = 1 | static_cast<LPARAM>(event.scanCode) << 16;
    message.lParam |= event.extended ? kExtended : 0;
    message.lParam |= alt ? kAltHeld : 0;
    message.lParam |= event.repeat || !event.down ? kWasDown : 0;
    message.lParam |= event.down ? 0 : kReleased;
    return message;
}

} // namespace platform

using namespace platform;

BOOL TranslateMessage(MSG const* message)
{
    if (message->message != WM_KEYDOWN && message->message != WM_SYSKEYDOWN)
        return FALSE;

    auto const typed = GetTyped(static_cast<UINT>(message->wParam));
    if (!typed)
        return TRUE;
    auto const offset = (typed & kDeadKey ? WM_DEADCHAR : WM_CHAR) - WM_KEYDOWN;
    PostMessageW(message->hwnd, message->message + offset, typed & ~kDeadKey, message->lParam);
    return TRUE;
}

SHORT GetKeyState(int key)
{
    bool const isDown = keysTaken.IsDown(key) && !(key == VK_SHIFT && shiftIsHidden);
    return static_cast<SHORT>(
        (isDown ? 0x8000 : 0) | Desktop::Get().IsToggled(static_cast<UINT>(key)));
}

SHORT GetAsyncKeyState(int key)
{
    FetchInput();
    return static_cast<SHORT>(keysNow.IsDown(key) ? 0x8000 : 0);
}

HKL GetKeyboardLayout(DWORD)
{
    return reinterpret_cast<HKL>(kDesktopLayout);
}

UINT MapVirtualKeyW(UINT code, UINT mapping)
{
    return MapVirtualKeyExW(code, mapping, GetKeyboardLayout(0));
}

UINT MapVirtualKeyExW(UINT code, UINT mapping, HKL layoutHandle)
{
    auto const layout = reinterpret_cast<UINT_PTR>(layoutHandle);
    if (mapping == MAPVK_VK_TO_CHAR) {
        auto const character = GetCharacter(code, false, false, layout);
        return ToUpper(character & ~kDeadKey) | (character & kDeadKey);
    }
    if (mapping == MAPVK_VSC_TO_VK)
        return GetVirtualKey(LOBYTE(code), HIBYTE(code) == kExtendedScanCode, layout);
    for (auto const& key : kStandardKeys) {
        if (mapping == MAPVK_VK_TO_VSC && GetVirtualKey(key.scanCode, key.extended, layout) == code)
            return key.scanCode;
    }
    return 0;
}

SHORT VkKeyScanExW(WCHAR character, HKL layout)
{
    struct {
        bool shift, altGr;
        int result;
    } const kModifiers[] = {{false, false, 0}, {true, false, 0x100}, {false, true, 0x600}};
    for (auto const& key : kStandardKeys) {
        for (auto const& held : kModifiers) {
            auto const typed = GetCharacter(
                key.virtualKey, held.shift, held.altGr, reinterpret_cast<UINT_PTR>(layout));
            if (typed == static_cast<UINT>(character))
                return static_cast<SHORT>(held.result | static_cast<int>(key.virtualKey));
        }
    }
    return -1;
}

LPWSTR CharUpperW(LPWSTR text)
{
    constexpr UINT_PTR kLastCharacter = 0x10FFFF;
    auto const value = reinterpret_cast<UINT_PTR>(text);
    if (value <= kLastCharacter)
        return reinterpret_cast<LPWSTR>(UINT_PTR{ToUpper(static_cast<UINT>(value))});
    for (auto* character = text; *character; ++character)
        *character = static_cast<WCHAR>(ToUpper(static_cast<UINT>(*character)));
    return text;
}

UINT SendInput(UINT count, INPUT* inputs, int size)
{
    if (size != sizeof(INPUT))
        return 0;
    FetchInput(); // what people did before comes first
    std::u16string character; // that no key gives, in one half or two
    for (auto const* input = inputs; input != inputs + count; ++input) {
        if (input->type == INPUT_MOUSE && !input->mi.dwFlags)
            continue; // it says nothing
        auto event = input->type == INPUT_KEYBOARD ? MakeEvent(input->ki) : MakeEvent(input->mi);
        if (input->type == INPUT_KEYBOARD && input->ki.dwFlags & KEYEVENTF_UNICODE) {
            if (!event.down)
                continue;
            character += static_cast<char16_t>(input->ki.wScan);
            if ((input->ki.wScan & 0xFC00) == 0xD800)
                continue; // the other half follows
            event.type = Event::Type::Text;
            event.text = FromUtf16(std::exchange(character, {}));
        }
        if (event.type == Event::Type::Key && event.down)
            Desktop::Get().Toggle(event.virtualKey);
        event.time = Desktop::Get().Ticks();
        event.position = Desktop::Get().GetPointer();
        PushInput(event);
    }
    return count;
}
