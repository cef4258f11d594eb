#include "platform/desktop/keymap.h"

#include "platform/base/locale.h"
#include "platform/base/text.h"
#include "platform/desktop/keyboard.h"

#include <xkbcommon/xkbcommon-x11.h>

#include <algorithm>
#include <cstdlib>
#include <iterator>

namespace platform {
namespace {

using Event = Desktop::Event;
using Key = Desktop::Key;
using Context = std::unique_ptr<xkb_context, Releaser<xkb_context_unref>>;

// By the names that keymaps give them. Which bit each of them has is up to the keymap.
constexpr struct {
    char const* name;
    unsigned modifier;
} kModifiers[] = {{"Shift", Event::kShift}, {"Control", Event::kControl}, {"Alt", Event::kAlt},
    {"LevelThree", Event::kAltGr}, {"Lock", Event::kCapsLock}, {"NumLock", Event::kNumLock},
    {"Super", Event::kSuper}};

constexpr unsigned kAllModifiers = 0xFF;
constexpr unsigned kLayoutShift = 13; // in the states of X

constexpr UINT kRightAlt = 108;

// X numbers the keys of the main block as a PC does, eight higher.
UINT GetKeycode(UINT scanCode)
{
    return scanCode == 0x73 ? 97 : scanCode == 0x7D ? 132 : scanCode + 8;
}

bool HasSign(Key const& key) // rather than a task of its own, and not on the keypad
{
    auto const code = key.virtualKey;
    return code == VK_SPACE || (code >= '0' && code <= 'Z') || code >= VK_OEM_1;
}

bool IsLetter(wchar_t sign)
{
    return sign >= L'A' && sign <= L'Z';
}

// Keys are what they are mapped to, wherever they lie. The navigation keys of the keypad have the
// codes of the others, but are not extended.
constexpr struct {
    xkb_keysym_t symbol;
    UINT scanCode;
    bool extended = false;
} kNamedKeys[] = {{XKB_KEY_Escape, 0x01}, {XKB_KEY_BackSpace, 0x0E}, {XKB_KEY_Tab, 0x0F},
    {XKB_KEY_ISO_Left_Tab, 0x0F}, {XKB_KEY_Return, 0x1C}, {XKB_KEY_Control_L, 0x1D},
    {XKB_KEY_Shift_L, 0x2A}, {XKB_KEY_Shift_R, 0x36}, {XKB_KEY_Alt_L, 0x38}, {XKB_KEY_Meta_L, 0x38},
    {XKB_KEY_Caps_Lock, 0x3A}, {XKB_KEY_F1, 0x3B}, {XKB_KEY_F2, 0x3C}, {XKB_KEY_F3, 0x3D},
    {XKB_KEY_F4, 0x3E}, {XKB_KEY_F5, 0x3F}, {XKB_KEY_F6, 0x40}, {XKB_KEY_F7, 0x41},
    {XKB_KEY_F8, 0x42}, {XKB_KEY_F9, 0x43}, {XKB_KEY_F10, 0x44}, {XKB_KEY_F11, 0x57},
    {XKB_KEY_F12, 0x58}, {XKB_KEY_Scroll_Lock, 0x46}, {XKB_KEY_Pause, 0x45}, {XKB_KEY_Break, 0x45},
    {XKB_KEY_Num_Lock, 0x45, true}, {XKB_KEY_Control_R, 0x1D, true}, {XKB_KEY_Print, 0x37, true},
    {XKB_KEY_Sys_Req, 0x37, true}, {XKB_KEY_Alt_R, 0x38, true}, {XKB_KEY_Meta_R, 0x38, true},
    {XKB_KEY_ISO_Level3_Shift, 0x38, true}, {XKB_KEY_Home, 0x47, true}, {XKB_KEY_Up, 0x48, true},
    {XKB_KEY_Prior, 0x49, true}, {XKB_KEY_Left, 0x4B, true}, {XKB_KEY_Right, 0x4D, true},
    {XKB_KEY_End, 0x4F, true}, {XKB_KEY_Down, 0x50, true}, {XKB_KEY_Next, 0x51, true},
    {XKB_KEY_Insert, 0x52, true}, {XKB_KEY_Delete, 0x53, true}, {XKB_KEY_Super_L, 0x5B, true},
    {XKB_KEY_Super_R, 0x5C, true}, {XKB_KEY_Menu, 0x5D, true}, {XKB_KEY_KP_Home, 0x47, true},
    {XKB_KEY_KP_Up, 0x48, true}, {XKB_KEY_KP_Prior, 0x49, true}, {XKB_KEY_KP_Left, 0x4B, true},
    {XKB_KEY_KP_Begin, 0x4C, true}, {XKB_KEY_KP_Right, 0x4D, true}, {XKB_KEY_KP_End, 0x4F, true},
    {XKB_KEY_KP_Down, 0x50, true}, {XKB_KEY_KP_Next, 0x51, true}, {XKB_KEY_KP_Insert, 0x52, true},
    {XKB_KEY_KP_Delete, 0x53, true}, {XKB_KEY_KP_Enter, 0x1C, true},
    {XKB_KEY_KP_Divide, 0x35, true}};

bool IsOfKeypad(xkb_keysym_t navigation)
{
    return navigation >= XKB_KEY_KP_Home && navigation <= XKB_KEY_KP_Delete;
}

bool IsDead(xkb_keysym_t symbol)
{
    return symbol >= XKB_KEY_dead_grave && symbol <= XKB_KEY_dead_greek;
}

wchar_t GetSign(xkb_keysym_t symbol)
{
    return static_cast<wchar_t>(xkb_keysym_to_utf32(symbol));
}

xkb_compose_state* OpenComposed()
{
    using Table = std::unique_ptr<xkb_compose_table, Releaser<xkb_compose_table_unref>>;
    Context const context(xkb_context_new(XKB_CONTEXT_NO_DEFAULT_INCLUDES));
    auto const read = [&](char const* locale) {
        return Table(
            xkb_compose_table_new_from_locale(context.get(), locale, XKB_COMPOSE_COMPILE_NO_FLAGS));
    };
    Table table;
    if (auto const* const locale = GetLocaleName("LC_CTYPE"))
        table = read(locale);
    if (!table)
        table = read("en_US.UTF-8");
    return table ? xkb_compose_state_new(table.get(), XKB_COMPOSE_STATE_NO_FLAGS) : nullptr;
}

wchar_t ToUpper(wchar_t sign)
{
    return GetSign(xkb_keysym_to_upper(xkb_utf32_to_keysym(static_cast<std::uint32_t>(sign))));
}

wchar_t GetAccent(xkb_compose_state* composed, xkb_keysym_t dead, xkb_keysym_t next)
{
    xkb_compose_state_reset(composed);
    xkb_compose_state_feed(composed, dead);
    xkb_compose_state_feed(composed, next);
    auto const accent = GetSign(xkb_compose_state_get_one_sym(composed));
    xkb_compose_state_reset(composed);
    return accent;
}

} // namespace

void Keymap::Read(char const* display)
{
    std::unique_ptr<xcb_connection_t, Releaser<xcb_disconnect>> const connection(
        xcb_connect(display, /*screenp=*/nullptr));
    xkb_x11_setup_xkb_extension(connection.get(), XKB_X11_MIN_MAJOR_XKB_VERSION,
        XKB_X11_MIN_MINOR_XKB_VERSION, XKB_X11_SETUP_XKB_EXTENSION_NO_FLAGS, nullptr, nullptr,
        nullptr, nullptr);
    Context const context(xkb_context_new(XKB_CONTEXT_NO_DEFAULT_INCLUDES));
    auto const device = xkb_x11_get_core_keyboard_device_id(connection.get());
    auto* keymap = xkb_x11_keymap_new_from_device(
        context.get(), connection.get(), device, XKB_KEYMAP_COMPILE_NO_FLAGS);
    if (!keymap && mKeymap)
        return; // it stays as it was
    if (!keymap) { // some servers have none: then the usual one of the machine
        Context const files(xkb_context_new(XKB_CONTEXT_NO_FLAGS));
        keymap =
            xkb_keymap_new_from_names(files.get(), /*names=*/nullptr, XKB_KEYMAP_COMPILE_NO_FLAGS);
    }
    mKeymap.reset(keymap);
    mState.reset(xkb_state_new(keymap));
    if (!mComposed)
        mComposed.reset(OpenComposed());
    mModifiers.clear();
    for (auto const& [name, modifier] : kModifiers) {
        auto const number = xkb_keymap_mod_get_index(keymap, name);
        if (number == XKB_MOD_INVALID)
            continue;
        xkb_state_update_mask(mState.get(), 1u << number, 0, 0, 0, 0, 0);
        auto const bits = xkb_state_serialize_mods(mState.get(), XKB_STATE_MODS_DEPRESSED);
        mModifiers.emplace_back(bits & kAllModifiers, modifier);
    }
    mKeys.clear();
    std::unique_ptr<xkb_state, Releaser<xkb_state_unref>> const now(
        xkb_x11_state_new_from_device(keymap, connection.get(), device));
    UseLayout(now ? xkb_state_serialize_layout(now.get(), XKB_STATE_LAYOUT_EFFECTIVE) : 0);
}

// Keys that are the same in all layouts may have only the first.
xkb_keysym_t Keymap::FindSymbol(UINT keycode, unsigned layout, unsigned level) const
{
    auto const count = xkb_keymap_num_layouts_for_key(mKeymap.get(), keycode);
    xkb_keysym_t const* symbols = nullptr;
    int const found = xkb_keymap_key_get_syms_by_level(
        mKeymap.get(), keycode, layout < count ? layout : 0, level, &symbols);
    return found == 1 ? *symbols : xkb_keysym_t{XKB_KEY_NoSymbol};
}

// What is printed on the key. A dead one is named by the sign that it types with a blank where
// Americans have that, or by its accent alone.
wchar_t Keymap::FindLetter(Key const& key, unsigned layout) const
{
    auto const symbol = FindSymbol(GetKeycode(key.scanCode), layout, /*level=*/0);
    if (!IsDead(symbol) || !mComposed)
        return GetSign(xkb_keysym_to_upper(symbol));
    auto const sign = GetAccent(mComposed.get(), symbol, XKB_KEY_space);
    return sign == key.letter ? sign : GetAccent(mComposed.get(), symbol, symbol);
}

// Shortcuts go by the letters and signs of the layout. Where it has no Latin letters, they go by
// those of the next one that does, or of Americans.
void Keymap::UseLayout(unsigned number)
{
    if (number == mLayout && !mKeys.empty())
        return;
    mLayout = number;
    auto const american = GetStandardKeys();
    mKeys = american;
    std::vector<Key*> signs;
    for (auto& key : mKeys) {
        if (HasSign(key))
            signs.push_back(&key);
        else if (key.virtualKey == VK_MENU && key.extended
            && FindSymbol(kRightAlt, number, /*level=*/0) == XKB_KEY_ISO_Level3_Shift)
            key.virtualKey = VK_RMENU;
    }

    using Letters = std::vector<wchar_t>;
    auto const read = [&](unsigned layout) {
        Letters letters;
        for (auto const* key : signs)
            letters.push_back(FindLetter(*key, layout));
        return letters;
    };
    auto const has = [](Letters const& letters, wchar_t letter) {
        return std::find(letters.begin(), letters.end(), letter) != letters.end();
    };
    auto const own = read(number);
    auto const count = xkb_keymap_num_layouts(mKeymap.get());
    Letters latin;
    for (unsigned i = 1; i < count && !has(latin, L'A'); ++i)
        latin = read((number + i) % count);
    if (!has(latin, L'A')) {
        latin.clear();
        for (auto const* key : signs) // the key beside the left Shift is a second one for its sign
            latin.push_back(has(latin, key->letter) ? L'\0' : key->letter);
    }
    for (std::size_t i = 0; i < signs.size(); ++i) {
        auto& key = *signs[i];
        auto const other = latin[i];
        bool const isMissing = IsLetter(other) && !IsLetter(own[i]) && !has(own, other);
        key.letter = isMissing || (other && !has(own, L'A')) ? other : own[i];
        for (unsigned level = 0; level < std::size(key.texts); ++level)
            key.texts[level] = GetSign(FindSymbol(GetKeycode(key.scanCode), number, level));
    }

    // Each has the virtual key that Americans have for its letter. The others share what is left.
    for (auto* key : signs) {
        auto const usual = std::find_if(american.begin(), american.end(),
            [&](auto const& each) { return each.letter == key->letter; });
        auto const holder = std::find_if(signs.begin(), signs.end(), [&](auto const* each) {
            return usual != american.end() && each->virtualKey == usual->virtualKey;
        });
        if (holder != signs.end() && (*holder)->letter != key->letter)
            std::swap((*holder)->virtualKey, key->virtualKey);
    }
}

unsigned Keymap::GetModifiers(unsigned state) const
{
    unsigned modifiers = 0;
    for (auto const& [bits, modifier] : mModifiers)
        modifiers |= state & bits ? modifier : 0;
    return modifiers;
}

xkb_keysym_t Keymap::GetSymbol(UINT keycode, unsigned state)
{
    auto const layout = state >> kLayoutShift & 3;
    UseLayout(layout);
    xkb_state_update_mask(mState.get(), state & kAllModifiers, 0, 0, 0, 0, layout);
    auto const symbol = xkb_state_key_get_one_sym(mState.get(), keycode);
    xkb_keysym_t const* plain = nullptr;
    bool const hasNoCapital = !xkb_keysym_to_utf32(symbol) // such as the sign for a millionth
        && xkb_state_key_get_syms(mState.get(), keycode, &plain) == 1;
    return hasNoCapital ? *plain : symbol;
}

Event Keymap::Describe(UINT keycode, unsigned state)
{
    auto const symbol = GetSymbol(keycode, state);
    auto const sign = GetSign(symbol);
    bool const isControl = sign < L' ' || sign == 0x7F;
    auto const named = std::find_if(std::begin(kNamedKeys), std::end(kNamedKeys),
        [=](auto const& each) { return each.symbol == symbol; });
    bool const isNamed = named != std::end(kNamedKeys);
    bool const isOther = isControl && !IsDead(symbol) && symbol != XKB_KEY_NoSymbol;
    auto const found = std::find_if(mKeys.begin(), mKeys.end(), [&](auto const& key) {
        return isNamed ? key.scanCode == named->scanCode && key.extended == named->extended
                       : !isOther && !key.extended && GetKeycode(key.scanCode) == keycode;
    });

    Event event;
    event.modifiers = GetModifiers(state);
    if (found != mKeys.end()) {
        if ((event.modifiers & Event::kSuper) && !GetModifier(found->virtualKey))
            return event; // it is for the desktop
        event.virtualKey = symbol == XKB_KEY_ISO_Level3_Shift ? VK_RMENU : found->virtualKey;
        event.scanCode = found->scanCode;
        event.extended = found->extended && !IsOfKeypad(symbol);
        bool const hasOther = (event.modifiers & Event::kAltGr) && found->texts[2];
        event.letter = static_cast<UINT>(hasOther ? ToUpper(found->texts[2]) : found->letter);
    }
    if (IsOfKeypad(symbol) && (event.modifiers & Event::kNumLock))
        event.modifiers &= ~unsigned{Event::kShift}; // which made it of a digit
    if (auto const typed = isNamed && isControl ? found->texts[0] : sign)
        event.text = typed;
    return event;
}

Keymap::Composed Keymap::Compose(UINT keycode, unsigned state)
{
    Composed made;
    auto const symbol = GetSymbol(keycode, state);
    auto* const composed = mComposed.get();
    if (!composed || xkb_compose_state_feed(composed, symbol) != XKB_COMPOSE_FEED_ACCEPTED)
        return made;
    if (xkb_compose_state_get_status(composed) == XKB_COMPOSE_CANCELLED) {
        auto const accent = IsDead(mBegun) ? GetAccent(composed, mBegun, XKB_KEY_space) : L'\0';
        if (symbol == XKB_KEY_BackSpace || symbol == XKB_KEY_space)
            made.text = L""; // they only end what was begun
        else if (accent)
            made.before = accent;
        xkb_compose_state_feed(composed, symbol);
    }
    mBegun = symbol;
    if (xkb_compose_state_get_status(composed) != XKB_COMPOSE_NOTHING) {
        char text[64];
        xkb_compose_state_get_utf8(composed, text, sizeof text);
        made.text = FromUtf8(text);
    }
    return made;
}

void Keymap::ForgetBegun()
{
    if (mComposed)
        xkb_compose_state_reset(mComposed.get());
}

} // namespace platform
