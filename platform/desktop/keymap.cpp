#include "platform/desktop/keymap.h"

#include "platform/desktop/keyboard.h"

#include <X11/XKBlib.h>
#include <X11/keysym.h>
#include <xkbcommon/xkbcommon.h>

#include <algorithm>
#include <cstring>
#include <memory>
#include <string_view>

namespace platform {
namespace {

constexpr UINT kDead = 0x80000000;

// X numbers the keys of the main block as a PC does, eight higher.
constexpr UINT kFirstKeycode = 8;
constexpr KeyCode kRightAltKeycode = 108;
constexpr KeyCode kDecimalKeycode = 91; // of the keypad
constexpr UINT kLastOfMainBlock = 0x58;

// The others have names there.
struct NamedKey {
    std::string_view name;
    Keymap::Place place;
};
constexpr NamedKey kNamedKeys[] = {{"KPEN", {0x1C, true}}, {"RCTL", {0x1D, true}},
    {"KPDV", {0x35, true}}, {"PRSC", {0x37, true}}, {"RALT", {0x38, true}}, {"NMLK", {0x45, true}},
    {"PAUS", {0x45, false}}, {"HOME", {0x47, true}}, {"UP", {0x48, true}}, {"PGUP", {0x49, true}},
    {"LEFT", {0x4B, true}}, {"RGHT", {0x4D, true}}, {"END", {0x4F, true}}, {"DOWN", {0x50, true}},
    {"PGDN", {0x51, true}}, {"INS", {0x52, true}}, {"DELE", {0x53, true}}, {"LWIN", {0x5B, true}},
    {"RWIN", {0x5C, true}}, {"COMP", {0x5D, true}}, {"MENU", {0x5D, true}}};

bool IsInMainBlock(StandardKey const& key)
{
    bool const keypad = key.scanCode == 0x37 || (key.scanCode >= 0x47 && key.scanCode <= 0x53);
    return key.plain >= L' ' && !key.extended && !keypad;
}

UINT GetAccent(KeySym symbol)
{
    switch (symbol) {
    case XK_dead_grave:
        return '`';
    case XK_dead_acute:
        return 0xB4;
    case XK_dead_circumflex:
        return '^';
    case XK_dead_tilde:
        return '~';
    case XK_dead_diaeresis:
        return 0xA8;
    case XK_dead_cedilla:
        return 0xB8;
    case XK_dead_abovering:
        return 0xB0;
    case XK_dead_caron:
        return 0x2C7;
    default:
        return 0;
    }
}

UINT GetCharacter(KeySym symbol)
{
    if (UINT const accent = GetAccent(symbol))
        return kDead | accent;
    return xkb_keysym_to_utf32(static_cast<xkb_keysym_t>(symbol));
}

// Letters and signs have the virtual key of the character that they give, digits that of their
// place. 0 for characters that have none.
UINT FindVirtualKey(StandardKey const& standard, UINT character)
{
    if (standard.plain >= L'0' && standard.plain <= L'9')
        return standard.virtualKey;
    for (auto const& key : kStandardKeys)
        if (IsInMainBlock(key) && static_cast<UINT>(key.plain) == character)
            return key.virtualKey;
    return 0;
}

} // namespace

void Keymap::Read(XDisplay* display)
{
    std::unique_ptr<XkbDescRec, void (*)(XkbDescPtr)> const keyboard(
        XkbGetMap(display, 0, XkbUseCoreKbd),
        [](XkbDescPtr each) { XkbFreeKeyboard(each, 0, /*freeDesc=*/True); });
    bool const hasNames =
        keyboard && XkbGetNames(display, XkbKeyNamesMask, keyboard.get()) == Success;
    for (UINT keycode = kFirstKeycode; keycode < mPlaces.size(); ++keycode) {
        auto const number = keycode - kFirstKeycode;
        mPlaces[keycode] = {number <= kLastOfMainBlock ? number : 0, false};
        if (!hasNames || keycode < keyboard->min_key_code || keycode > keyboard->max_key_code)
            continue;
        auto const* const name = keyboard->names->keys[keycode].name;
        std::string_view const wanted(name, strnlen(name, XkbKeyNameLength));
        for (auto const& key : kNamedKeys)
            if (key.name == wanted)
                mPlaces[keycode] = key.place;
    }

    XkbStateRec state = {};
    XkbGetState(display, XkbUseCoreKbd, &state);
    mKeys.clear();
    UseLayout(display, state.group);
}

void Keymap::UseLayout(XDisplay* display, int number)
{
    if (number == mLayout && !mKeys.empty())
        return;
    mLayout = number;
    // Keys that are the same in all layouts may have only the first.
    auto const getSymbol = [&](KeyCode keycode, int level) {
        bool const hasLayout = XkbKeycodeToKeysym(display, keycode, number, 0) != NoSymbol;
        return XkbKeycodeToKeysym(display, keycode, hasLayout ? number : 0, level);
    };
    mHasAltGr = getSymbol(kRightAltKeycode, 0) == XK_ISO_Level3_Shift;
    mKeys.clear();
    auto const isFree = [this](UINT virtualKey) {
        return std::none_of(mKeys.begin(), mKeys.end(),
            [virtualKey](Key const& key) { return key.virtualKey == virtualKey; });
    };
    for (auto const& standard : kStandardKeys) {
        if (!IsInMainBlock(standard))
            continue;
        Key key = {0, standard.scanCode, {}};
        auto const keycode = static_cast<KeyCode>(standard.scanCode + kFirstKeycode);
        for (int level = 0; level < 4; ++level)
            key.characters[level] = platform::GetCharacter(getSymbol(keycode, level));
        UINT const virtualKey = FindVirtualKey(standard, key.characters[0]);
        key.virtualKey = isFree(virtualKey) ? virtualKey : 0;
        mKeys.push_back(key);
    }
    // The others have that of their place, or one whose own place has another.
    for (bool const anywhere : {false, true})
        for (auto const& standard : kStandardKeys)
            for (Key& key : mKeys)
                if (key.virtualKey == 0 && (anywhere || key.scanCode == standard.scanCode)
                    && IsInMainBlock(standard) && isFree(standard.virtualKey))
                    key.virtualKey = standard.virtualKey;
    // Without Num Lock it is another key.
    auto const decimal = platform::GetCharacter(getSymbol(kDecimalKeycode, 1));
    mKeys.push_back({0x6E, kDecimalKeycode - kFirstKeycode, {decimal, decimal, 0, 0}});
}

UINT Keymap::GetVirtualKey(UINT scanCode, bool extended) const
{
    if (!extended)
        for (auto const& key : mKeys)
            if (key.scanCode == scanCode)
                return key.virtualKey;
    for (auto const& key : kStandardKeys)
        if (key.scanCode == scanCode && key.extended == extended)
            return key.virtualKey;
    return 0;
}

bool Keymap::Gives(UINT virtualKey, bool altGr, std::wstring const& text) const
{
    auto const isText = [&](bool shift) {
        return text
            == std::wstring(1, static_cast<wchar_t>(GetCharacter(virtualKey, shift, altGr)));
    };
    return isText(false) || isText(true);
}

UINT Keymap::GetCharacter(UINT virtualKey, bool shift, bool altGr) const
{
    for (auto const& key : mKeys)
        if (key.virtualKey == virtualKey)
            return key.characters[(altGr ? 2 : 0) + (shift ? 1 : 0)];
    return altGr ? 0 : GetStandardCharacter(virtualKey, shift);
}

} // namespace platform
