// Keys: their states, their messages and their names.

#include "platform/desktop/keyboard.h"

#include "platform/base/text.h"
#include "platform/user/window_internal.h"

#include <array>
#include <cwctype>
#include <locale.h>
#include <map>
#include <utility>

namespace platform {
namespace {

using Event = Desktop::Event;

constexpr UINT kExtendedScanCode = 0xE0; // comes before those of extended keys
constexpr unsigned kLocks = Event::kCapsLock | Event::kNumLock;

class KeyStates {
public:
    void Note(Event const& event)
    {
        switch (event.type) {
        case Event::Type::FocusLost: // the releases go to another program
            mDown.fill(false);
            mModifiers &= kLocks;
            return;
        case Event::Type::Button:
            mDown[kButtons.at(static_cast<std::size_t>(event.button))] = event.down;
            break;
        case Event::Type::Key:
            mDown[GetPlace(event)] = event.down;
            break;
        case Event::Type::PointerMove:
        case Event::Type::Wheel:
        case Event::Type::Touch:
            break;
        default:
            return;
        }
        mModifiers = event.modifiers;
    }

    bool IsDown(int key) const
    {
        if (key == VK_SHIFT || key == VK_CONTROL || key == VK_MENU)
            return mModifiers & GetModifier(key);
        return mDown[static_cast<BYTE>(key)];
    }

    bool IsToggled(int key) const { return mModifiers & GetModifier(key) & kLocks; }

    unsigned GetModifiers() const { return mModifiers; }

private:
    static constexpr std::array<std::size_t, 3> kButtons = {VK_LBUTTON, VK_RBUTTON, VK_MBUTTON};

    static unsigned GetModifier(int key)
    {
        Event press;
        press.virtualKey = static_cast<UINT>(key);
        press.down = true;
        return ChangeModifiers(0, press);
    }

    static std::size_t GetPlace(Event const& event)
    {
        bool const isRightAlt = event.virtualKey == VK_MENU && event.extended;
        return isRightAlt ? VK_RMENU : static_cast<BYTE>(event.virtualKey);
    }

    std::array<bool, 256> mDown = {};
    unsigned mModifiers = 0;
};

KeyStates keysNow;
KeyStates keysTaken; // as of the last event taken from the queue
Event keyTaken; // the last one
bool altStandsAlone = false;
std::wstring draft;

// What programs press counts with what people hold.
std::map<std::pair<UINT, bool>, Event> heldByProgram; // by scan code, extended or not
unsigned toggledByProgram = 0;

constexpr LPARAM kExtended = 1 << 24;
constexpr LPARAM kAltHeld = 1 << 29;
constexpr LPARAM kWasDown = 1 << 30;
constexpr LPARAM kReleased = LPARAM{1} << 31;

// As it was pressed, if it is that of the message taken last
Event DescribeKey(UINT virtualKey)
{
    if (virtualKey == keyTaken.virtualKey)
        return keyTaken;
    Event key;
    key.virtualKey = virtualKey;
    key.modifiers = keysTaken.GetModifiers();
    Desktop::Get().Describe(key);
    return key;
}

// What a key makes as a message, rather than on a sheet of paper
UINT GetCharacter(Event const& key)
{
    if (!(key.modifiers & Event::kControl))
        return key.text.empty() ? 0 : static_cast<UINT>(key.text.front());
    if (key.modifiers & Event::kAlt)
        return 0;
    if (key.letter >= 'A' && key.letter <= 'Z')
        return key.letter - 'A' + 1;
    return key.virtualKey == VK_RETURN ? '\n' : key.virtualKey == VK_BACK ? 0x7F : 0;
}

// It comes up as what it went down as.
Event MakeEvent(KEYBDINPUT const& input)
{
    Event event;
    event.type = Event::Type::Key;
    event.down = !(input.dwFlags & KEYEVENTF_KEYUP);
    event.extended = input.dwFlags & KEYEVENTF_EXTENDEDKEY;
    event.scanCode = input.dwFlags & KEYEVENTF_SCANCODE ? input.wScan : 0;
    event.virtualKey = input.wVk;
    event.modifiers = keysNow.GetModifiers();
    if (input.dwFlags & KEYEVENTF_UNICODE)
        return event;
    Desktop::Get().Describe(event);
    auto const place = std::pair(event.scanCode, event.extended);
    auto const held = heldByProgram.find(place);
    event.repeat = event.down && held != heldByProgram.end();
    if (!event.down && held != heldByProgram.end()) {
        event.virtualKey = held->second.virtualKey;
        heldByProgram.erase(held);
    }
    auto const changed = ChangeModifiers(event.modifiers, event);
    toggledByProgram ^= (changed ^ event.modifiers) & kLocks;
    event.modifiers = changed;
    if (event.down)
        heldByProgram[place] = event;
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
    event.modifiers = keysNow.GetModifiers();
    event.extraInfo = input.dwExtraInfo;
    return event;
}

} // namespace

UINT ToUpper(UINT character)
{
    static auto* const locale = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return towupper_l(character, locale);
}

UINT GetKeyLetter(LPARAM key)
{
    Event event;
    event.scanCode = static_cast<UINT>(key >> 16 & 0xFF);
    event.extended = key & kExtended;
    event.modifiers = Event::kNumLock;
    Desktop::Get().Describe(event);
    return event.letter;
}

void NoteInput(Event const& event)
{
    if (event.type == Event::Type::FocusLost || event.type == Event::Type::FocusGained) {
        heldByProgram.clear();
        toggledByProgram = 0;
    }
    keysNow.Note(event);
}

void AddInputOfProgram(Event& event)
{
    for (auto const& [place, key] : heldByProgram)
        event.modifiers |= ChangeModifiers(0, key) & ~kLocks;
    event.modifiers ^= toggledByProgram;
}

void NoteTakenInput(Event const& event)
{
    keysTaken.Note(event);
    if (event.type == Event::Type::Key)
        keyTaken = event;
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

    bool const alt = event.virtualKey == VK_MENU || (event.modifiers & Event::kAlt);
    bool const isSystem =
        !GetFocus() || event.virtualKey == VK_F10 || (alt && !(event.modifiers & Event::kControl));
    message.message = (isSystem ? WM_SYSKEYDOWN : WM_KEYDOWN) + !event.down;
    message.wParam = event.virtualKey == VK_RMENU ? VK_MENU : event.virtualKey;
    message.lParam = 1 | static_cast<LPARAM>(event.scanCode) << 16;
    message.lParam |= event.extended ? kExtended : 0;
    message.lParam |= alt || (event.modifiers & Event::kAltGr) ? kAltHeld : 0;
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

    if (auto const character = GetCharacter(DescribeKey(static_cast<UINT>(message->wParam))))
        PostMessageW(
            message->hwnd, message->message + (WM_CHAR - WM_KEYDOWN), character, message->lParam);
    return TRUE;
}

int ToUnicode(UINT key, UINT, BYTE const*, LPWSTR text, int capacity, UINT)
{
    auto const typed = DescribeKey(key).text;
    return static_cast<int>(typed.copy(text, static_cast<std::size_t>(capacity)));
}

SHORT GetKeyState(int key)
{
    return static_cast<SHORT>(
        (keysTaken.IsDown(key) ? 0x8000 : 0) | (keysTaken.IsToggled(key) ? 1 : 0));
}

SHORT GetAsyncKeyState(int key)
{
    FetchInput();
    return static_cast<SHORT>(keysNow.IsDown(key) ? 0x8000 : 0);
}

UINT MapVirtualKeyW(UINT code, UINT mapping)
{
    if (mapping != MAPVK_VSC_TO_VK) {
        auto const key = DescribeKey(code);
        return mapping == MAPVK_VK_TO_VSC ? key.scanCode : key.letter;
    }
    Event key;
    key.scanCode = LOBYTE(code);
    key.extended = HIBYTE(code) == kExtendedScanCode;
    key.modifiers = Event::kNumLock;
    Desktop::Get().Describe(key);
    return key.virtualKey;
}

SHORT VkKeyScanW(WCHAR character)
{
    struct {
        unsigned modifiers;
        int result;
    } const kModifiers[] = {{0, 0}, {Event::kShift, 0x100}, {Event::kAltGr, 0x600}};
    for (auto const& standard : kStandardKeys) {
        for (auto const& held : kModifiers) {
            Event key;
            key.virtualKey = standard.virtualKey;
            key.modifiers = held.modifiers;
            Desktop::Get().Describe(key);
            if (key.text == std::wstring_view(&character, 1))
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
        event.time = Desktop::Get().Ticks();
        event.position = Desktop::Get().GetPointer();
        PushInput(event);
    }
    return count;
}
