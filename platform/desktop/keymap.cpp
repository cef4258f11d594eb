#include "platform/desktop/keymap.h"

#include "platform/desktop/keyboard.h"

#include <X11/XKBlib.h>
#include <X11/keysym.h>
#include <xkbcommon/xkbcommon.h>

#include <algorithm>

namespace platform {
namespace {

constexpr UINT kDead = 0x80000000;

// X numbers the keys of the main block as a PC does, eight higher.
constexpr UINT kFirstKeycode = 8;
constexpr KeyCode kRightAltKeycode = 108;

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
// place.
UINT FindVirtualKey(StandardKey const& standard, UINT character)
{
    if (standard.plain >= L'0' && standard.plain <= L'9')
        return standard.virtualKey;
    for (auto const& key : kStandardKeys)
        if (IsInMainBlock(key) && static_cast<UINT>(key.plain) == character)
            return key.virtualKey;
    return standard.virtualKey;
}

} // namespace

void Keymap::Read(XDisplay* display)
{
    XkbStateRec state = {};
    XkbGetState(display, XkbUseCoreKbd, &state);

    mHasAltGr =
        XkbKeycodeToKeysym(display, kRightAltKeycode, state.group, 0) == XK_ISO_Level3_Shift;
    mKeys.clear();
    for (auto const& standard : kStandardKeys) {
        if (!IsInMainBlock(standard))
            continue;
        Key key = {standard.virtualKey, standard.scanCode, {}};
        auto const keycode = static_cast<KeyCode>(standard.scanCode + kFirstKeycode);
        for (int level = 0; level < 4; ++level)
            key.characters[level] =
                platform::GetCharacter(XkbKeycodeToKeysym(display, keycode, state.group, level));
        key.virtualKey = FindVirtualKey(standard, key.characters[0]);
        mKeys.push_back(key);
    }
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

bool Keymap::IsPrinting(UINT virtualKey) const
{
    return std::any_of(mKeys.begin(), mKeys.end(), [=](Key const& key) {
        return key.virtualKey == virtualKey && key.characters[0] && !(key.characters[0] & kDead);
    });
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
