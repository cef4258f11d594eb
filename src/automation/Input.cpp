// Input as if people gave it: the system hands it to its window like theirs.

#include "PlayNext.h"
#include "zylcore/text/Convert.h"
#include "zylcore/text/Text.h"
#include "zylui/automation/KeyboardAction.h"
#include "zylui/automation/MouseAction.h"

#include <algorithm>
#include <optional>
#include <set>
#include <vector>

namespace zylui::automateui {

namespace {

std::set<short> heldKeys;
std::set<MouseAction::Button> heldButtons;

template <class Value> void NoteHeld(std::set<Value>& held, Value value, bool isDown)
{
    if (isDown)
        held.insert(value);
    else
        held.erase(value);
}

bool Send(INPUT& input)
{
    return SendInput(1, &input, sizeof input) == 1;
}

bool SendKey(short code, bool isDown)
{
    constexpr short kNone = -1; // it would be the left mouse button's

    bool const isLetGo = !isDown && heldKeys.count(code) > 0; // also when another program came
    if (code == 0 || code == kNone || (!GetActiveWindow() && !isLetGo))
        return false;
    auto const key = static_cast<WORD>(code < 0 ? -code : code);
    INPUT input = {};
    input.type = INPUT_KEYBOARD;
    input.ki.wVk = key;
    input.ki.wScan = static_cast<WORD>(MapVirtualKeyW(key, MAPVK_VK_TO_VSC));
    input.ki.dwFlags = (isDown ? 0 : KEYEVENTF_KEYUP) | (code < 0 ? KEYEVENTF_EXTENDEDKEY : 0)
        | (input.ki.wScan ? KEYEVENTF_SCANCODE : 0);
    if (!Send(input))
        return false;
    NoteHeld(heldKeys, code, isDown);
    return true;
}

bool SendButton(MouseAction::Button button, bool isDown)
{
    struct {
        MouseAction::Button button;
        DWORD down, up;
    } const kFlags[] = {
        {MouseAction::kLeftButton, MOUSEEVENTF_LEFTDOWN, MOUSEEVENTF_LEFTUP},
        {MouseAction::kRightButton, MOUSEEVENTF_RIGHTDOWN, MOUSEEVENTF_RIGHTUP},
        {MouseAction::kMiddleButton, MOUSEEVENTF_MIDDLEDOWN, MOUSEEVENTF_MIDDLEUP},
    };
    for (auto const& flags : kFlags) {
        if (flags.button != button)
            continue;
        INPUT input = {};
        input.type = INPUT_MOUSE;
        input.mi.dwFlags = isDown ? flags.down : flags.up;
        NoteHeld(heldButtons, button, isDown);
        return Send(input);
    }
    return false;
}

bool IsLetter(wchar_t character)
{
    UTF16String lower(1, character);
    UTF16String upper = lower;
    zylcore::utility::ToLowerCase(lower);
    zylcore::utility::ToUpperCase(upper);
    return lower != upper;
}

// How people type a character, on the keyboard that they have now
struct Typing {
    short key;
    bool hasShift, hasAltGr;
};

std::optional<Typing> FindTyping(wchar_t character)
{
    SHORT const found = VkKeyScanW(character);
    if (found == -1)
        return {};
    bool const isCapsLock = (GetKeyState(VK_CAPITAL) & 1) != 0 && IsLetter(character);
    return Typing{static_cast<short>(found & 0xFF), ((found & 0x100) != 0) != isCapsLock,
        (found & 0x600) != 0}; // told as Ctrl and Alt
}

} // namespace

bool IsTypedWith(short key, wchar_t character)
{
    auto const typing = FindTyping(character);
    return typing && typing->key == key && typing->hasShift == (GetKeyState(VK_SHIFT) < 0)
        && typing->hasAltGr == (GetKeyState(VK_RMENU) < 0);
}

bool SendCharacter(wchar_t character)
{
    if (!GetActiveWindow())
        return false;
    std::vector<INPUT> inputs;
    for (char16_t const unit : zylcore::utility::ToUTF16Units(UTF16String(1, character))) {
        INPUT& input = inputs.emplace_back();
        input.type = INPUT_KEYBOARD;
        input.ki.wScan = unit;
        input.ki.dwFlags = KEYEVENTF_UNICODE;
    }
    auto const count = static_cast<UINT>(inputs.size());
    return SendInput(count, inputs.data(), sizeof(INPUT)) == count;
}

void ReleaseHeldInput()
{
    for (short const code : std::set<short>(heldKeys))
        SendKey(code, /*isDown=*/false);
    for (MouseAction::Button const button : std::set<MouseAction::Button>(heldButtons))
        SendButton(button, /*isDown=*/false);
    heldKeys.clear();
}

// Keys

bool KeyboardAction::PerformKeyDown(short code)
{
    return SendKey(code, /*isDown=*/true);
}

bool KeyboardAction::PerformKeyUp(short code)
{
    return SendKey(code, /*isDown=*/false);
}

bool KeyboardAction::TypeChar(wchar_t const& character)
{
    constexpr wchar_t kDelete = 0x7F; // a key, but no character
    if (character < L' ' || character == kDelete)
        return false;
    auto const typing = FindTyping(character);
    if (!typing)
        return SendCharacter(character);
    struct {
        short key;
        bool isHeld;
    } const modifiers[] = {{VK_SHIFT, typing->hasShift}, {-VK_MENU, typing->hasAltGr}};
    for (auto const& modifier : modifiers) {
        if (modifier.isHeld)
            PerformKeyDown(modifier.key);
    }
    bool const isTyped = PerformKeyStroke(typing->key);
    for (auto const& modifier : modifiers) {
        if (modifier.isHeld)
            PerformKeyUp(modifier.key);
    }
    return isTyped;
}

bool KeyboardAction::TypeText(UTF16String const& text)
{
    return std::all_of(text.begin(), text.end(), TypeChar);
}

// The mouse

bool MouseAction::PerformMouseMove(PointT<Long32> const& screenPoint)
{
    POINT position;
    if (!GetCursorPos(&position))
        return false;
    return (position.x == screenPoint.x && position.y == screenPoint.y)
        || SetCursorPos(screenPoint.x, screenPoint.y);
}

bool MouseAction::PerformMouseButtonDown(Button button)
{
    return SendButton(button, /*isDown=*/true);
}

bool MouseAction::PerformMouseButtonUp(Button button)
{
    return SendButton(button, /*isDown=*/false);
}

bool MouseAction::PerformMouseButtonClick(Button button, ULong32 count)
{
    constexpr ULong32 kMostClicks = 1000;

    for (ULong32 i = 0; i < std::min(count, kMostClicks); ++i) {
        if (!PerformMouseButtonDown(button) || !PerformMouseButtonUp(button))
            return false;
    }
    return true;
}

// Sideways the library counts to the left, the system to the right.
bool MouseAction::PerformMouseWheel(Long32 notches, WheelAxis axis)
{
    constexpr Long32 kMostNotches = 1000;
    constexpr Long32 kNotch = 120;

    if (std::abs(static_cast<long long>(notches)) > kMostNotches)
        return false;
    INPUT input = {};
    input.type = INPUT_MOUSE;
    input.mi.dwFlags = axis == kVerticalAxis ? MOUSEEVENTF_WHEEL : MOUSEEVENTF_HWHEEL;
    input.mi.mouseData =
        static_cast<DWORD>(axis == kVerticalAxis ? notches * kNotch : -notches * kNotch);
    return Send(input);
}

} // namespace zylui::automateui
