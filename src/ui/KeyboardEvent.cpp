#include "zylui/ui/KeyboardEvent.h"

#include "PendingCharacter.h"
#include "zylcore/localization/Localizer.h"
#include "zylui/ui/KeyState.h"

#include <algorithm>
#include <cstdlib>
#include <map>

namespace zylui::ui {

using utility::OSCodeToKeyboardCode;

namespace {

using zylcore::config::Localizer;

constexpr ULong32 kNumpad = 0xC0000000; // of a character on the keypad

UTF16String Localize(char const* key)
{
    return Localizer::Get().Localize(key);
}

std::map<KeyboardCode, UTF16String> MakeKeyNames()
{
    static constexpr struct {
        ULong32 code;
        char const* key;
    } names[] = {
        {kKeyCodeScrollLock, "$$$/qan/keyboard/keycodenames/ScrollLock=Scroll Lock"},
        {kKeyCodeCapsLock, "$$$/qan/keyboard/keycodenames/CapsLock=Caps Lock"},
        {kKeyCodePrintScreen, "$$$/qan/keyboard/keycodenames/PrintScreen=Print Screen"},
        {kNumpad | '+', "$$$/qan/keyboard/keycodenames/NumPlus=Num +"},
        {kKeyCodeTab, "$$$/qan/keyboard/keycodenames/Tab=Tab"},
        {kKeyCodeSpace, "$$$/qan/keyboard/keycodenames/Space=Space"},
        {kKeyCodePageUp, "$$$/qan/keyboard/keycodenames/PageUp=Page Up"},
        {kKeyCodePageDown, "$$$/qan/keyboard/keycodenames/PageDown=Page Down"},
        {kKeyCodeEnd, "$$$/qan/keyboard/keycodenames/End=End"},
        {kKeyCodeHome, "$$$/qan/keyboard/keycodenames/Home=Home"},
        {kKeyCodeLeftArrow, "$$$/qan/keyboard/keycodenames/LeftArrow=Left Arrow"},
        {kKeyCodeRightArrow, "$$$/qan/keyboard/keycodenames/RightArrow=Right Arrow"},
        {kKeyCodeUpArrow, "$$$/qan/keyboard/keycodenames/UpArrow=Up Arrow"},
        {kKeyCodeDownArrow, "$$$/qan/keyboard/keycodenames/DownArrow=Down Arrow"},
        {kKeyCodeIns, "$$$/qan/keyboard/keycodenames/Ins=Ins"},
        {kKeyCodeDel, "$$$/qan/keyboard/keycodenames/Del=Del"},
        {kKeyCodeBackspace, "$$$/qan/keyboard/keycodenames/Backspace=Backspace"},
        {kNumpad | '.', "$$$/qan/keyboard/keycodenames/NumDot=Num ."},
        {kNumpad | '/', "$$$/qan/keyboard/keycodenames/NumSlash=Num /"},
        {kKeyCodeEnter, "$$$/qan/keyboard/keycodenames/Enter=Enter"},
        {kKeyCodeNumEnter, "$$$/qan/keyboard/keycodenames/Enter=Enter"},
        {kKeyCodeEsc, "$$$/qan/keyboard/keycodenames/Esc=Esc"},
        {kNumpad | '*', "$$$/qan/keyboard/keycodenames/NumStar=Num *"},
        {0x40000000 | kKeyCodeNumLock, "$$$/qan/keyboard/keycodenames/NumLock=Num Lock"},
        {kKeyCodePause, "$$$/qan/keyboard/keycodenames/Pause=Pause"},
        {kNumpad | '-', "$$$/qan/keyboard/keycodenames/NumMinus=Num -"},
        {kNumpad | '=', "$$$/qan/keyboard/keycodenames/NumEquals=Num ="},
    };

    std::map<KeyboardCode, UTF16String> result;
    for (auto const& name : names)
        result.emplace(name.code, Localize(name.key));

    auto const addNumbered = [&](ULong32 code, std::string const& prefix, std::string const& text,
                                 ULong32 number) {
        std::string const digits = std::to_string(number);
        result.emplace(code,
            Localize(("$$$/qan/keyboard/keycodenames/" + prefix + digits + "=" + text + digits)
                         .c_str()));
    };
    for (ULong32 digit = 0; digit <= 9; ++digit)
        addNumbered(kNumpad | ('0' + digit), "Num", "Num ", digit);
    for (ULong32 key = 1; key <= 19; ++key)
        addNumbered(kKeyCodeF1 + key - 1, "F", "F", key);
    return result;
}

std::vector<wchar_t> WithoutControlCharacters(std::vector<wchar_t> characters)
{
    std::replace_if(
        characters.begin(), characters.end(), [](wchar_t c) { return c < 32; }, L'\0');
    return characters;
}

wchar_t ToUpper(UINT character)
{
    // The pointer stands for the character itself.
    auto const value = reinterpret_cast<LPWSTR>(ULONG_PTR{character});
    return static_cast<wchar_t>(reinterpret_cast<ULONG_PTR>(CharUpperW(value)));
}

// Events that are built from characters alone have no key.
wchar_t GetLetter(short osCode, wchar_t character)
{
    bool const hasKey = osCode != 0 && osCode != -1;
    UINT const letter =
        hasKey ? LOWORD(MapVirtualKeyW(static_cast<UINT>(std::abs(osCode)), MAPVK_VK_TO_CHAR)) : 0;
    return letter ? static_cast<wchar_t>(letter) : ToUpper(character);
}

} // namespace

KeyboardEvent::KeyboardEvent(Action action, wchar_t character, short osCode,
    Flags<unsigned char> modifiers, bool repeat, OS_Event const& osEvent)
    : mAction(action)
    , mCharacters(WithoutControlCharacters({character}))
    , mOSCode(osCode)
    , mModifiers(modifiers)
    , mRepeat(repeat)
    , mOSEvent(osEvent)
{
    SetLetter_(GetLetter(osCode, mCharacters.front()));
}

KeyboardEvent::KeyboardEvent(Action action, wchar_t letter, wchar_t typed, short osCode,
    Flags<unsigned char> modifiers, bool repeat, OS_Event const& osEvent)
    : mAction(action)
    , mCharacters(WithoutControlCharacters({letter}))
    , mTyped(typed < L' ' ? L'\0' : typed)
    , mOSCode(osCode)
    , mModifiers(modifiers)
    , mRepeat(repeat)
    , mOSEvent(osEvent)
{
    SetLetter_(static_cast<wchar_t>(LOWORD(letter))); // without the mark of an accent
}

KeyboardEvent::KeyboardEvent(std::vector<wchar_t> const& characters, Flags<unsigned char> modifiers,
    bool repeat, OS_Event const& osEvent)
    : mAction(kActionChar)
    , mCharacters(WithoutControlCharacters(characters))
    , mModifiers(modifiers)
    , mRepeat(repeat)
    , mOSEvent(osEvent)
{
    SetLetter_(mCharacters.empty() ? L'\0' : ToUpper(mCharacters.front()));
}

KeyboardEvent::KeyboardEvent(OS_Event const& osEvent)
    : mCharacters{0}
    , mOSEvent(osEvent)
{
}

unsigned short KeyboardEvent::GetControlCode(short osCode)
{
    KeyboardCode const code = OSCodeToKeyboardCode(osCode);
    return code.IsPrintable() ? static_cast<unsigned short>(kKeyCodeNone) : code.GetControlCode();
}

bool KeyboardEvent::IsExtendedOSCode(short osCode)
{
    return OSCodeToKeyboardCode(osCode).IsExtended();
}

UTF16String KeyboardEvent::GetShortcutString(KeyboardCode code, Flags<unsigned char> modifiers)
{
    UTF16String name;
    if (!GetNameForKeyCode(code, name)) {
        if (!code.IsPrintable())
            return {};
        name = code.GetCharacter();
    }

    UTF16String prefix;
    if (modifiers.IsSet(kModKeyCommand | kModKeyControl))
        prefix += Localize("$$$/qan/WinControlMod=Ctrl+");
    if (modifiers.IsSet(kModKeyShift))
        prefix += Localize("$$$/qan/WinShiftMod=Shift+");
    if (modifiers.IsSet(kModKeyAlt))
        prefix += Localize("$$$/qan/WinAltMod=Alt+");
    return prefix + name;
}

bool KeyboardEvent::GetNameForKeyCode(KeyboardCode code, UTF16String& name)
{
    static auto const names = MakeKeyNames();
    auto const found = names.find(code);
    if (found == names.end())
        return false;
    name = found->second;
    return true;
}

void KeyboardEvent::SetLetter_(wchar_t letter)
{
    if (letter < L' ')
        letter = L'\0'; // of Return, say
    unsigned short const control = GetControlCode(mOSCode);
    bool const keypad = IsExtendedOSCode(mOSCode);
    mShortcutCharacter = letter;
    mCode = control != kKeyCodeNone ? KeyboardCode::CreateFromControlCode(control, keypad)
                                    : KeyboardCode::CreateFromKeyboardChar(letter, keypad);
}

bool KeyboardEvent::CompareCode(KeyboardCode const& code) const
{
    // A Russian key is also that of its own letter, and an arrow of the keypad is an arrow.
    return code != KeyboardCode()
        && (code == GetCode()
            || (!GetCode().IsPrintable() && code == GetCode().GetValue(/*withKeypadBit=*/false))
            || (mTyped >= 0x80
                && code
                    == KeyboardCode::CreateFromKeyboardChar(ToUpper(mTyped), /*keypad=*/false)));
}

bool KeyboardEvent::CompareShortcut(KeyboardCode const& code, Flags<unsigned char> modifiers) const
{
    auto held = Flags(mModifiers).Clear(kModKeyCapsLock);
    if (held == modifiers && CompareCode(code))
        return true;
    // Many keyboards have signs only with Shift, such as / in German.
    bool const hasChosenSign = held.IsSet(kModKeyShift) && mTyped && mTyped != mCharacters.front();
    return hasChosenSign && held.Clear(kModKeyShift) == modifiers
        && code == KeyboardCode::CreateFromKeyboardChar(mTyped, /*keypad=*/false);
}

void FlushPostActionKeyEvents(KeyboardEvent const& event)
{
    UINT const message = event.GetOSEvent().GetMsg();
    if (message == WM_SYSKEYDOWN || message == WM_SYSKEYUP)
        DiscardNextMessage(WM_SYSCHAR, WM_SYSCHAR);
}

} // namespace zylui::ui
