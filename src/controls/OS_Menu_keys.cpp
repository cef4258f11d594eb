#include "MenuKeys.h"
#include "zylui/controls/OS_Menu.h"
#include "zylui/utility/StringUtils.h"

#include <algorithm>
#include <string_view>

namespace zylui::utility {

using namespace ui;

namespace {

struct KeyName {
    KeyboardCode key;
    char const* name;
};

constexpr KeyboardCode Keypad(KeyboardCodeValue key)
{
    return KeyboardCode::CreateFromControlCode(static_cast<unsigned short>(key), true);
}

constexpr KeyboardCode Keypad(wchar_t character)
{
    return KeyboardCode::CreateFromKeyboardChar(character, true);
}

constexpr KeyName kNames[] = {
    {kKeyCodeSpace, "$$$/zylui/utility/OS_Menu/Key/Spacebar=Spacebar"},
    {kKeyCodeBackspace, "$$$/zylui/utility/OS_Menu/Key/Backspace=Backspace"},
    {kKeyCodeTab, "$$$/zylui/utility/OS_Menu/Key/Tab=Tab"},
    {kKeyCodeEnter, "$$$/zylui/utility/OS_Menu/Key/Return=Return"},
    {kKeyCodeNumEnter, "$$$/zylui/utility/OS_Menu/Key/NumpadEnter=Numpad Enter"},
    {kKeyCodeEsc, "$$$/zylui/utility/OS_Menu/Key/Escape=Esc"},
    {kKeyCodePause, "$$$/zylui/utility/OS_Menu/Key/Pause=Pause"},
    {kKeyCodeIns, "$$$/zylui/utility/OS_Menu/Key/Insert=Insert"},
    {kKeyCodeDel, "$$$/zylui/utility/OS_Menu/Key/Delete=Delete"},
    {kKeyCodeHome, "$$$/zylui/utility/OS_Menu/Key/Home=Home"},
    {kKeyCodeEnd, "$$$/zylui/utility/OS_Menu/Key/End=End"},
    {kKeyCodePageUp, "$$$/zylui/utility/OS_Menu/Key/PageUp=PageUp"},
    {kKeyCodePageDown, "$$$/zylui/utility/OS_Menu/Key/PageDown=PageDown"},
    {kKeyCodeHelp, "$$$/zylui/utility/OS_Menu/Key/Help=Help"},
    {kKeyCodeLeftArrow, "$$$/zylui/utility/OS_Menu/Key/LeftArrow=Left Arrow"},
    {kKeyCodeRightArrow, "$$$/zylui/utility/OS_Menu/Key/RightArrow=Right Arrow"},
    {kKeyCodeUpArrow, "$$$/zylui/utility/OS_Menu/Key/UpArrow=Up Arrow"},
    {kKeyCodeDownArrow, "$$$/zylui/utility/OS_Menu/Key/DownArrow=Down Arrow"},
    {kKeyCodeCapsLock, "$$$/zylui/utility/OS_Menu/Key/CapsLock=CapsLock"},

    {Keypad(kKeyCodeIns), "$$$/zylui/utility/OS_Menu/Key/NumpadInsert=Numpad 0"},
    {Keypad(kKeyCodeDel), "$$$/zylui/utility/OS_Menu/Key/NumpadDelete=Numpad ."},
    {Keypad(kKeyCodeHome), "$$$/zylui/utility/OS_Menu/Key/NumpadHome=Numpad 7"},
    {Keypad(kKeyCodeEnd), "$$$/zylui/utility/OS_Menu/Key/NumpadEnd=Numpad 1"},
    {Keypad(kKeyCodePageUp), "$$$/zylui/utility/OS_Menu/Key/NumpadPageUp=Numpad 9"},
    {Keypad(kKeyCodePageDown), "$$$/zylui/utility/OS_Menu/Key/NumpadPageDown=Numpad 3"},
    {Keypad(kKeyCodeNumLock), "$$$/zylui/utility/OS_Menu/Key/PadNumLock=NumLock"},

    {Keypad(L'*'), "$$$/zylui/utility/OS_Menu/Key/NumpadMultiply=Numpad *"},
    {Keypad(L'+'), "$$$/zylui/utility/OS_Menu/Key/NumpadPlus=Numpad +"},
    {Keypad(L','), "$$$/zylui/utility/OS_Menu/Key/NumpadComma=Numpad ,"},
    {Keypad(L'-'), "$$$/zylui/utility/OS_Menu/Key/NumpadMinus=Numpad -"},
    {Keypad(L'.'), "$$$/zylui/utility/OS_Menu/Key/NumpadPeriod=Numpad ."},
    {Keypad(L'/'), "$$$/zylui/utility/OS_Menu/Key/NumpadDivide=Numpad /"},
    {Keypad(L'='), "$$$/zylui/utility/OS_Menu/Key/NumpadEqual=Numpad ="},
};

// The letters of Latin-1, but for a few that stay small, such as ø
wchar_t ToUpperLatin1(wchar_t letter)
{
    constexpr std::wstring_view kUnchanged = L"\u00E6\u00F0\u00F7\u00F8";
    bool const isLower = (letter >= L'a' && letter <= L'z')
        || (letter >= L'\u00E0' && letter <= L'\u00FC'
            && kUnchanged.find(letter) == std::wstring_view::npos);
    return isLower ? static_cast<wchar_t>(letter - 0x20) : letter;
}

} // namespace

UTF16String KeyCodeToString(KeyboardCode const& key)
{
    if (key.IsPrintable() && !key.IsExtended()) {
        wchar_t const character = ToUpperLatin1(key.GetCharacter());
        return character ? UTF16String(1, character) : UTF16String();
    }

    ULong32 const value = key.GetValue(true);
    if (value >= kKeyCodeF1 && value <= kKeyCodeF24) {
        UTF8String const name = "F" + std::to_string(value - kKeyCodeF1 + 1);
        return LocalizeString("$$$/zylui/utility/OS_Menu/Key/" + name + "=" + name);
    }
    if (key.IsPrintable() && key.GetCharacter() >= L'0' && key.GetCharacter() <= L'9') {
        UTF8String const digit(1, static_cast<char>(key.GetCharacter()));
        return LocalizeString("$$$/zylui/utility/OS_Menu/Key/Numpad" + digit + "=Numpad " + digit);
    }
    auto const found = std::find_if(
        std::begin(kNames), std::end(kNames), [&](KeyName const& each) { return each.key == key; });
    return found == std::end(kNames) ? UTF16String() : LocalizeString(found->name);
}

UTF16String ModKeyToString(Flags<unsigned char> const& modifiers)
{
    static constexpr struct {
        unsigned char modifier;
        char const* name;
    } names[] = {
        {kModKeyControl, "$$$/zylui/utility/OS_Menu/ModKey/Ctrl=Ctrl"},
        {kModKeyAlt, "$$$/zylui/utility/OS_Menu/ModKey/Alt=Alt"},
        {kModKeyShift, "$$$/zylui/utility/OS_Menu/ModKey/Shift=Shift"},
    };
    UTF16String text;
    for (auto const& [modifier, name] : names) {
        if (modifiers.IsSet(modifier))
            text += (text.empty() ? L"" : L"+") + LocalizeString(name);
    }
    return text;
}

UTF16String GetMenuShortcut(KeyboardCode const& key, Flags<unsigned char> const& modifiers)
{
    UTF16String const name = KeyCodeToString(key);
    UTF16String const held = ModKeyToString(modifiers);
    return name.empty() || held.empty() ? name : held + L'+' + name;
}

} // namespace zylui::utility
