#include "zylui/ui/KeyboardEvent.h"

#include "PendingCharacter.h"
#include "zylcore/localization/Localizer.h"
#include "zylui/ui/KeyState.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <string_view>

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

// The layout whose letters shortcuts are told by: the user's, if it types Latin letters or has an
// input method that does, else US English.
HKL GetShortcutLayout()
{
    HKL const current = GetKeyboardLayout(0);
    char codePage[8] = {};
    GetLocaleInfoA(LOWORD(reinterpret_cast<ULONG_PTR>(current)), LOCALE_IDEFAULTANSICODEPAGE,
        codePage, sizeof codePage);

    constexpr int kSuitable[] = {932, 936, 950, 949, 1254, 1252, 1257, 1250, 1200};
    bool const suits =
        std::count(std::begin(kSuitable), std::end(kSuitable), std::atoi(codePage)) > 0;
    return suits ? current : reinterpret_cast<HKL>(ULONG_PTR{0x409});
}

wchar_t ToUpper(UINT character)
{
    // The pointer stands for the character itself.
    auto const value = reinterpret_cast<LPWSTR>(ULONG_PTR{character});
    return static_cast<wchar_t>(reinterpret_cast<ULONG_PTR>(CharUpperW(value)));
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
}

KeyboardEvent::KeyboardEvent(std::vector<wchar_t> const& characters, Flags<unsigned char> modifiers,
    bool repeat, OS_Event const& osEvent)
    : mAction(kActionChar)
    , mCharacters(WithoutControlCharacters(characters))
    , mModifiers(modifiers)
    , mRepeat(repeat)
    , mOSEvent(osEvent)
{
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

KeyboardCode KeyboardEvent::GetCode() const
{
    if (mCode == KeyboardCode()) {
        unsigned short const control = GetControlCode(mOSCode);
        bool const keypad = IsExtendedOSCode(mOSCode);
        mCode = control != kKeyCodeNone
            ? KeyboardCode::CreateFromControlCode(control, keypad)
            : KeyboardCode::CreateFromKeyboardChar(GetShortcutCharacter(), keypad);
    }
    return mCode;
}

wchar_t KeyboardEvent::GetShortcutCharacter() const
{
    if (mShortcutCharacter != 0)
        return mShortcutCharacter;

    // These keys count as what they type, the others as what they type in the shortcut layout.
    constexpr std::wstring_view kKeysAsTyped = L"ACEKNRSTUVWXY[\\";
    constexpr wchar_t kDelete = 127;
    wchar_t const character = mCharacters.empty() ? L'\0' : mCharacters.front();
    if (character == 0 || character == kDelete
        || kKeysAsTyped.find(static_cast<wchar_t>(mOSCode)) != std::wstring_view::npos)
        return mShortcutCharacter = character;

    HKL const layout = GetShortcutLayout();
    UINT key = static_cast<UINT>(mOSCode);
    if (mOSCode == 0 || mOSCode == -1) // built from characters alone
        key = LOBYTE(static_cast<WORD>(VkKeyScanExW(character, layout)));
    // The top bit tells of a dead key.
    UINT const typed = LOWORD(MapVirtualKeyExW(key, MAPVK_VK_TO_CHAR, layout));
    return mShortcutCharacter = typed != 0 ? ToUpper(typed) : character;
}

bool KeyboardEvent::CompareCode(KeyboardCode const& code) const
{
    return code != KeyboardCode() && code == GetCode();
}

bool KeyboardEvent::CompareShortcut(KeyboardCode const& code, Flags<unsigned char> modifiers) const
{
    return Flags(mModifiers).Clear(kModKeyCapsLock) == modifiers && CompareCode(code);
}

void FlushPostActionKeyEvents(KeyboardEvent const& event)
{
    UINT const message = event.GetOSEvent().GetMsg();
    if (message == WM_SYSKEYDOWN || message == WM_SYSKEYUP)
        DropNextMessage(WM_SYSCHAR, WM_SYSCHAR);
}

} // namespace zylui::ui
