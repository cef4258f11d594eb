// Keys: their states, their messages and their names.

#include "platform/desktop/keymap.h"

#include "platform/base/text.h"
#include "platform/user/window_internal.h"

#include <algorithm>
#include <cwctype>
#include <locale.h>
#include <map>
#include <utility>

namespace platform {
namespace {

using Event = Desktop::Event;

// A press toggles these and a release leaves them, while the other modifiers last as long as their
// key is held.
constexpr unsigned kLocks = Event::kCapsLock | Event::kNumLock;

// What modifiers are in force when this key has gone down or come up
unsigned ChangeModifiers(unsigned modifiers, Event const& key)
{
    auto const modifier = GetModifier(key.virtualKey);
    // A held lock key repeats, and each repeat would toggle it again, so just the first press
    // counts.
    if (modifier & kLocks)
        return key.down && !key.repeat ? modifiers ^ modifier : modifiers;
    return key.down ? modifiers | modifier : modifiers & ~modifier;
}

// Two of these follow the same events at different times. NoteInput feeds keysNow as input
// arrives, and NoteTakenInput feeds keysTaken as events leave the queue, so keysNow may be ahead
// by what still waits there.
struct KeyStates {
    std::map<UINT, Event> held; // by keyId, as they went down; the buttons come first
    unsigned modifiers = 0;

    void Note(Event const& event)
    {
        using Type = Event::Type;
        if (event.type == Type::FocusLost) { // the releases of keys go to another program
            // NoteInput gives buttons their virtual key as keyId, at most VK_MBUTTON, which is 4.
            // So held buttons stay and every key goes, provided that the ids of keys lie above 4.
            held.erase(held.upper_bound(VK_MBUTTON), held.end());
            modifiers &= kLocks;
        } else if (event.type == Type::Key || event.type == Type::Button) {
            // A repeat overwrites the press before it, so FollowKey later builds the release from
            // the latest repeat.
            if (event.down)
                held[event.keyId] = event;
            else
                held.erase(event.keyId);
            modifiers = event.modifiers;
        } else if (event.type == Type::PointerMove || event.type == Type::Wheel) {
            modifiers = event.modifiers;
        }
    }

    bool IsDown(int key) const
    {
        // These three stand for the key on either side, and the modifiers also cover one that went
        // down without an event here.
        if (key == VK_SHIFT || key == VK_CONTROL || key == VK_MENU)
            return modifiers & GetModifier(static_cast<UINT>(key));
        return std::any_of(held.begin(), held.end(), [=](auto const& each) {
            auto const& event = each.second;
            // The right Alt may arrive as VK_MENU with the extended flag, yet callers ask for it
            // as VK_RMENU.
            bool const isRightAlt = event.virtualKey == VK_MENU && event.extended;
            return static_cast<UINT>(key) == (isRightAlt ? VK_RMENU : event.virtualKey);
        });
    }
};

KeyStates keysNow;
KeyStates keysTaken; // as of the last event taken from the queue
Event keyTaken; // the last one
std::wstring draft;

// What programs press counts with what people hold.
constexpr UINT kOfProgram = 0x100; // by keyId
unsigned modifiersOfProgram = 0; // and the locks that it has changed

constexpr LPARAM kExtended = 1 << 24;
constexpr LPARAM kAltHeld = 1 << 29;
// Shifted as LPARAM, since a negative int would, once widened to 64 bits, set the whole upper half
// as well.
constexpr LPARAM kReleased = LPARAM{1} << 31;

// As it was pressed, if it is that of the message taken last
Event GetKey(UINT virtualKey)
{
    if (virtualKey == keyTaken.virtualKey)
        return keyTaken;
    Event key;
    key.virtualKey = virtualKey;
    key.modifiers = keysTaken.modifiers;
    // Callers read text, letter and scanCode, none of which is set above, so the keymap must
    // supply them for the modifiers of the last event taken.
    Desktop::Get().GetKeymap().CompleteFromProgram(key);
    return key;
}

// What a key makes as a message, rather than on a sheet of paper
UINT GetCharacter(Event const& key)
{
    if (!(key.modifiers & Event::kControl))
        return key.text.empty() ? 0 : static_cast<UINT>(key.text.front());
    if (key.modifiers & Event::kAlt)
        return 0;
    // Ctrl with a letter gives its place in the alphabet: for C that is 0x43 - 0x41 + 1 = 3. What
    // has no character gives 0, for which TranslateMessage posts nothing.
    if (key.letter >= 'A' && key.letter <= 'Z')
        return key.letter - 'A' + 1;
    return key.virtualKey == VK_RETURN ? '\n' : key.virtualKey == VK_BACK ? 0x7F : 0;
}

Event MakeEvent(KEYBDINPUT const& input)
{
    Event event;
    event.type = Event::Type::Key;
    event.down = !(input.dwFlags & KEYEVENTF_KEYUP);
    event.extended = input.dwFlags & KEYEVENTF_EXTENDEDKEY;
    event.scanCode = input.dwFlags & KEYEVENTF_SCANCODE ? input.wScan : 0;
    event.virtualKey = input.wVk;
    // The two sides of a key need separate ids, or the release of one would end the other. Ctrl
    // (0x11) becomes 0x111, and 0x211 when extended. FollowKey recognises a program's key by an id
    // of at least kOfProgram.
    event.keyId = (kOfProgram << event.extended) + (input.wVk ? input.wVk : input.wScan);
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
    event.virtualKey = input.dwFlags & (MOUSEEVENTF_RIGHTDOWN | MOUSEEVENTF_RIGHTUP) ? VK_RBUTTON
        : input.dwFlags & (MOUSEEVENTF_MIDDLEDOWN | MOUSEEVENTF_MIDDLEUP)            ? VK_MBUTTON
                                                                                     : VK_LBUTTON;
    // The wheel replaces the button type set above. mouseData is unsigned, so the cast restores
    // the sign of a turn backwards: 0xFFFFFF88 is -120.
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
    // Made once and kept, so that results do not depend on the locale of the process. In a Turkish
    // one, i would not become I.
    static auto* const locale = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return towupper_l(character, locale);
}

UINT GetKeyLetter(LPARAM key)
{
    // AddressKey puts the scan code into bits 16 to 23. The letter is known just for the key taken
    // last, so a message of another key gets 0.
    return keyTaken.scanCode == static_cast<UINT>(key >> 16 & 0xFF) ? keyTaken.letter : 0;
}

// It comes up as what it went down as, though other modifiers may be held by then.
bool FollowKey(Event& key)
{
    auto const& held = keysNow.held;
    auto const pressed = held.find(key.keyId);
    bool const isHeld = pressed != held.end();
    if (key.down) {
        key.repeat = isHeld;
    } else if (isHeld) {
        // The stored press supplies the virtual key and text, and the release keeps its own time
        // and position. The flags need clearing because the stored event still says that the key
        // is down.
        auto const release = std::exchange(key, pressed->second);
        key.down = key.repeat = false;
        key.time = release.time;
        key.position = release.position;
        // X takes off the locks only now.
        key.modifiers = (release.modifiers & ~kLocks) | (keysNow.modifiers & kLocks);
    } else if (!key.virtualKey) {
        return false; // it went down elsewhere
    }
    // With both Shift keys held, the release of one must leave Shift in force. The key itself is
    // still in held, as NoteInput calls Note after this, so its own id is left out.
    bool const isHeldOnOtherSide =
        !key.down && std::any_of(held.begin(), held.end(), [&](auto const& each) {
            return each.first != key.keyId && each.second.virtualKey == key.virtualKey;
        });
    if (!isHeldOnOtherSide)
        key.modifiers = ChangeModifiers(key.modifiers, key);
    if (key.keyId >= kOfProgram)
        modifiersOfProgram = ChangeModifiers(modifiersOfProgram, key);
    return true;
}

bool NoteInput(Event& event)
{
    using Type = Event::Type;
    if (event.type == Type::FocusLost || event.type == Type::FocusGained)
        modifiersOfProgram = 0;
    if (event.modifiers == Event::kAsBefore) { // so a program or a test, which only names its key
        event.modifiers = keysNow.modifiers;
        if (event.type == Type::Key)
            Desktop::Get().GetKeymap().CompleteFromProgram(event);
    } else {
        // The desktop does not know what programs hold, so that is added to what it reports. Locks
        // are reversed instead: after one Caps Lock press by a program, a reported "on" means off,
        // and after a second one the report stands again.
        event.modifiers |= modifiersOfProgram & ~kLocks;
        event.modifiers ^= modifiersOfProgram & kLocks;
    }
    if (event.type == Type::Button)
        event.keyId = event.virtualKey;
    // Must come before Note, because FollowKey needs the press that Note removes. On false,
    // keysNow stays as it was.
    if (event.type == Type::Key && !FollowKey(event))
        return false;
    keysNow.Note(event);
    return true;
}

void NoteTakenInput(Event const& event)
{
    using Type = Event::Type;
    auto const before = keysTaken.modifiers;
    keysTaken.Note(event);
    if ((before ^ keysTaken.modifiers) & Event::kAlt)
        for (auto* const window : GetRoot().children)
            if (GetBarHeight(*window)) // it shows its letters while Alt is held
                InvalidateFrame(*window);
    // Releases count too. GetKey, GetKeyLetter and MapVirtualKeyW answer from this event while its
    // message is handled.
    if (event.type == Type::Key)
        keyTaken = event;
    if (event.type == Type::Draft)
        draft = event.text;
    else if (event.type == Type::DraftEnd || (event.type == Type::Button && event.down))
        CommitDraft();
}

std::wstring const& GetDraft()
{
    return draft;
}

void CommitDraft()
{
    if (draft.empty())
        return;
    // Asked for once, so that all characters reach the same window even if handling one of them
    // moves the focus.
    auto* const target = GetKeyTarget();
    // The draft is emptied before the first message goes out. SendMessageW runs the window's
    // procedure at once, and if that leads back here, nothing is sent twice.
    for (auto const character : std::exchange(draft, {}))
        SendMessageW(target, WM_IME_CHAR, static_cast<WPARAM>(character), 1);
    Desktop::Get().DiscardDraft();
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

    // When Alt itself comes up, the modifiers no longer contain it, hence the look at the key.
    bool const alt = event.virtualKey == VK_MENU || (event.modifiers & Event::kAlt);
    bool const isSystem =
        !GetFocus() || event.virtualKey == VK_F10 || (alt && !(event.modifiers & Event::kControl));
    // Each "up" message is one above its "down": WM_KEYDOWN is 0x100 and WM_KEYUP 0x101.
    message.message = (isSystem ? WM_SYSKEYDOWN : WM_KEYDOWN) + !event.down;
    message.wParam = event.virtualKey == VK_RMENU ? VK_MENU : event.virtualKey;
    message.lParam = 1 | static_cast<LPARAM>(event.scanCode) << 16;
    message.lParam |= event.extended ? kExtended : 0;
    // AltGr sets this bit too, though by itself it does not make the message a system one.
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

    // The added difference is 2, which leads from WM_KEYDOWN to WM_CHAR and equally from
    // WM_SYSKEYDOWN (0x104) to WM_SYSCHAR (0x106).
    if (auto const character = GetCharacter(GetKey(static_cast<UINT>(message->wParam))))
        PostMessageW(
            message->hwnd, message->message + (WM_CHAR - WM_KEYDOWN), character, message->lParam);
    return TRUE;
}

int ToUnicode(UINT key, UINT, BYTE const*, LPWSTR text, int capacity, UINT)
{
    auto const typed = GetKey(key).text;
    // Returns the number of characters copied, 0 for a key without text, and writes no terminator.
    return static_cast<int>(typed.copy(text, static_cast<std::size_t>(capacity)));
}

SHORT GetKeyState(int key)
{
    // The low bit tells whether a lock is on, whether or not its key is held. Caps Lock held while
    // on gives 0x8001.
    bool const isLocked = keysTaken.modifiers & GetModifier(static_cast<UINT>(key)) & kLocks;
    return static_cast<SHORT>((keysTaken.IsDown(key) ? 0x8000 : 0) | (isLocked ? 1 : 0));
}

SHORT GetAsyncKeyState(int key)
{
    FetchInput();
    return static_cast<SHORT>(keysNow.IsDown(key) ? 0x8000 : 0);
}

UINT MapVirtualKeyW(UINT code, UINT mapping)
{
    if (mapping == MAPVK_VK_TO_VSC)
        return GetKey(code).scanCode;
    if (mapping == MAPVK_VK_TO_CHAR)
        return GetKey(code).letter;
    // Callers mark extended keys with the prefix 0xE000, which scanCode lacks.
    if (keyTaken.letter && code == keyTaken.scanCode + (keyTaken.extended ? 0xE000 : 0))
        return keyTaken.virtualKey; // people may have switched the layout since
    for (auto const& key : Desktop::Get().GetKeymap().GetKeys())
        if (key.scanCode == code)
            return key.virtualKey;
    return 0;
}

SHORT VkKeyScanW(WCHAR character)
{
    FetchInput(); // people may have another keyboard by now
    auto const typing = Desktop::Get().GetKeymap().FindTyping(character);
    if (!typing)
        return -1;
    auto const shift = typing->modifiers & Event::kShift ? 0x100 : 0;
    auto const altGr = typing->modifiers & Event::kAltGr ? 0x600 : 0; // that is Ctrl and Alt
    // The low byte is the key and the bits above are what to hold: key 0x41 with Shift gives
    // 0x141.
    return static_cast<SHORT>(altGr | shift | typing->virtualKey);
}

LPWSTR CharUpperW(LPWSTR text)
{
    constexpr UINT_PTR kLastCharacter = 0x10FFFF;
    auto const value = reinterpret_cast<UINT_PTR>(text);
    // A value up to the last Unicode code point is a character itself and comes back as one, so
    // null gives null. Anything higher is a string, changed in place.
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
            // A character is complete with its press, so the release adds nothing. It may also
            // stand between two halves, which must not be lost.
            if (!event.down)
                continue;
            character += static_cast<char16_t>(input->ki.wScan);
            // U+1F600 comes as 0xD83D and 0xDE00. The first masks to 0xD800 and waits in
            // character, the second to 0xDC00 and completes it. Both must come in the same call,
            // as character ends with it.
            if ((input->ki.wScan & 0xFC00) == 0xD800)
                continue; // the other half follows
            event.type = Event::Type::Text;
            event.text = FromUtf16(std::exchange(character, {}));
        }
        event.time = Desktop::Get().Ticks();
        event.position = Desktop::Get().GetPointer();
        PushInput(event);
    }
    // Entries passed over above count as well.
    return count;
}
