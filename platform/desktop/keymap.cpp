#include "platform/desktop/keymap.h"

#include "platform/base/locale.h"
#include "platform/base/text.h"
#include "zylui/platform/user/constants.h"

#include <algorithm>
#include <cstdio>
#include <iterator>

namespace platform {
namespace {

using Event = Desktop::Event;
using Key = Keymap::Key;
using Context = std::unique_ptr<xkb_context, Releaser<xkb_context_unref>>;

// By the names that keymaps give them. Which bit each of them has is up to the keymap. A key that
// changes several at once is that of the first.
constexpr struct {
    char const* name;
    UINT virtualKey;
    unsigned modifier;
    xkb_keysym_t symbol; // of its usual key
} kModifiers[] = {
    {"Control", VK_CONTROL, Event::kControl, XKB_KEY_Control_L},
    {"Shift", VK_SHIFT, Event::kShift, XKB_KEY_Shift_L},
    {"Alt", VK_MENU, Event::kAlt, XKB_KEY_Alt_L},
    {"Lock", VK_CAPITAL, Event::kCapsLock, XKB_KEY_Caps_Lock},
    {"NumLock", VK_NUMLOCK, Event::kNumLock, XKB_KEY_Num_Lock},
    {"LevelThree", VK_RMENU, Event::kAltGr, XKB_KEY_ISO_Level3_Shift},
    {"Super", VK_LWIN, Event::kSuper, XKB_KEY_Super_L},
};

constexpr unsigned kAllModifiers = 0xFF;
constexpr unsigned kLayoutShift = 13; // in the states of X

constexpr UINT kRightAlt = 0xE038;
constexpr unsigned kAmerican = ~0u; // a layout that is always there

// Several keys may share a virtual key, a sign or a place. Who asks for one of these alone means
// the usual key, else the second.
enum Rank : unsigned char {
    kUsual,
    kSecond, // on the right, or on the keypad
    kAlso, // the same key by another name, or without Num Lock
};

// The keys of a PC keyboard: virtual key, scan code, and the letter or sign of Americans or else
// the task. FindKeycode() lists those without 0xE0 that X does not number eight higher.
constexpr struct {
    Rank rank;
    Key key;
} kKeys[] = {
    {kUsual, {VK_ESCAPE, 0x01, XKB_KEY_Escape}},
    {kUsual, {'1', 0x02, '1'}},
    {kUsual, {'2', 0x03, '2'}},
    {kUsual, {'3', 0x04, '3'}},
    {kUsual, {'4', 0x05, '4'}},
    {kUsual, {'5', 0x06, '5'}},
    {kUsual, {'6', 0x07, '6'}},
    {kUsual, {'7', 0x08, '7'}},
    {kUsual, {'8', 0x09, '8'}},
    {kUsual, {'9', 0x0A, '9'}},
    {kUsual, {'0', 0x0B, '0'}},
    {kUsual, {VK_OEM_MINUS, 0x0C, '-'}},
    {kUsual, {VK_OEM_PLUS, 0x0D, '='}},
    {kUsual, {VK_BACK, 0x0E, XKB_KEY_BackSpace}},
    {kUsual, {VK_TAB, 0x0F, XKB_KEY_Tab}},
    {kUsual, {'Q', 0x10, 'Q'}},
    {kUsual, {'W', 0x11, 'W'}},
    {kUsual, {'E', 0x12, 'E'}},
    {kUsual, {'R', 0x13, 'R'}},
    {kUsual, {'T', 0x14, 'T'}},
    {kUsual, {'Y', 0x15, 'Y'}},
    {kUsual, {'U', 0x16, 'U'}},
    {kUsual, {'I', 0x17, 'I'}},
    {kUsual, {'O', 0x18, 'O'}},
    {kUsual, {'P', 0x19, 'P'}},
    {kUsual, {VK_OEM_4, 0x1A, '['}},
    {kUsual, {VK_OEM_6, 0x1B, ']'}},
    {kUsual, {VK_RETURN, 0x1C, XKB_KEY_Return}},
    {kUsual, {VK_CONTROL, 0x1D, XKB_KEY_Control_L}},
    {kUsual, {'A', 0x1E, 'A'}},
    {kUsual, {'S', 0x1F, 'S'}},
    {kUsual, {'D', 0x20, 'D'}},
    {kUsual, {'F', 0x21, 'F'}},
    {kUsual, {'G', 0x22, 'G'}},
    {kUsual, {'H', 0x23, 'H'}},
    {kUsual, {'J', 0x24, 'J'}},
    {kUsual, {'K', 0x25, 'K'}},
    {kUsual, {'L', 0x26, 'L'}},
    {kUsual, {VK_OEM_1, 0x27, ';'}},
    {kUsual, {VK_OEM_7, 0x28, '\''}},
    {kUsual, {VK_OEM_3, 0x29, '`'}},
    {kUsual, {VK_SHIFT, 0x2A, XKB_KEY_Shift_L}},
    {kUsual, {VK_OEM_5, 0x2B, '\\'}},
    {kUsual, {'Z', 0x2C, 'Z'}},
    {kUsual, {'X', 0x2D, 'X'}},
    {kUsual, {'C', 0x2E, 'C'}},
    {kUsual, {'V', 0x2F, 'V'}},
    {kUsual, {'B', 0x30, 'B'}},
    {kUsual, {'N', 0x31, 'N'}},
    {kUsual, {'M', 0x32, 'M'}},
    {kUsual, {VK_OEM_COMMA, 0x33, ','}},
    {kUsual, {VK_OEM_PERIOD, 0x34, '.'}},
    {kUsual, {VK_OEM_2, 0x35, '/'}},
    {kSecond, {VK_SHIFT, 0x36, XKB_KEY_Shift_R}},
    {kUsual, {VK_MENU, 0x38, XKB_KEY_Alt_L}},
    {kUsual, {VK_SPACE, 0x39, ' '}},
    {kUsual, {VK_CAPITAL, 0x3A, XKB_KEY_Caps_Lock}},
    {kUsual, {VK_F1, 0x3B, XKB_KEY_F1}},
    {kUsual, {VK_F2, 0x3C, XKB_KEY_F2}},
    {kUsual, {VK_F3, 0x3D, XKB_KEY_F3}},
    {kUsual, {VK_F4, 0x3E, XKB_KEY_F4}},
    {kUsual, {VK_F5, 0x3F, XKB_KEY_F5}},
    {kUsual, {VK_F6, 0x40, XKB_KEY_F6}},
    {kUsual, {VK_F7, 0x41, XKB_KEY_F7}},
    {kUsual, {VK_F8, 0x42, XKB_KEY_F8}},
    {kUsual, {VK_F9, 0x43, XKB_KEY_F9}},
    {kUsual, {VK_F10, 0x44, XKB_KEY_F10}},
    {kUsual, {VK_F11, 0x57, XKB_KEY_F11}},
    {kUsual, {VK_F12, 0x58, XKB_KEY_F12}},
    {kUsual, {VK_NUMLOCK, 0xE045, XKB_KEY_Num_Lock}},
    {kUsual, {VK_SCROLL, 0x46, XKB_KEY_Scroll_Lock}},
    {kUsual, {VK_PAUSE, 0x45, XKB_KEY_Pause}},
    {kAlso, {VK_PAUSE, 0x45, XKB_KEY_Break}},
    // Those that Americans lack: beside the left Shift, beside the right one and before Backspace
    {kUsual, {0xE2, 0x56}},
    {kUsual, {0xC1, 0x73}},
    {kUsual, {0xC2, 0x7D}},
    // The others
    {kSecond, {VK_CONTROL, 0xE01D, XKB_KEY_Control_R}},
    {kUsual, {VK_SNAPSHOT, 0xE037, XKB_KEY_Print}},
    {kAlso, {VK_SNAPSHOT, 0xE037, XKB_KEY_Sys_Req}},
    {kSecond, {VK_MENU, kRightAlt, XKB_KEY_Alt_R}},
    {kAlso, {VK_MENU, kRightAlt, XKB_KEY_Meta_R}},
    {kAlso, {VK_RMENU, kRightAlt, XKB_KEY_ISO_Level3_Shift}},
    {kUsual, {VK_HOME, 0xE047, XKB_KEY_Home}},
    {kUsual, {VK_UP, 0xE048, XKB_KEY_Up}},
    {kUsual, {VK_PRIOR, 0xE049, XKB_KEY_Prior}},
    {kUsual, {VK_LEFT, 0xE04B, XKB_KEY_Left}},
    {kUsual, {VK_RIGHT, 0xE04D, XKB_KEY_Right}},
    {kUsual, {VK_END, 0xE04F, XKB_KEY_End}},
    {kUsual, {VK_DOWN, 0xE050, XKB_KEY_Down}},
    {kUsual, {VK_NEXT, 0xE051, XKB_KEY_Next}},
    {kUsual, {VK_INSERT, 0xE052, XKB_KEY_Insert}},
    {kUsual, {VK_DELETE, 0xE053, XKB_KEY_Delete}},
    {kUsual, {VK_LWIN, 0xE05B, XKB_KEY_Super_L}},
    {kUsual, {VK_RWIN, 0xE05C, XKB_KEY_Super_R}},
    {kUsual, {VK_APPS, 0xE05D, XKB_KEY_Menu}},
    // The keypad
    {kSecond, {VK_MULTIPLY, 0x37, XKB_KEY_KP_Multiply}},
    {kSecond, {VK_NUMPAD7, 0x47, XKB_KEY_KP_7}},
    {kSecond, {VK_NUMPAD8, 0x48, XKB_KEY_KP_8}},
    {kSecond, {VK_NUMPAD9, 0x49, XKB_KEY_KP_9}},
    {kSecond, {VK_SUBTRACT, 0x4A, XKB_KEY_KP_Subtract}},
    {kSecond, {VK_NUMPAD4, 0x4B, XKB_KEY_KP_4}},
    {kSecond, {VK_NUMPAD5, 0x4C, XKB_KEY_KP_5}},
    {kSecond, {VK_NUMPAD6, 0x4D, XKB_KEY_KP_6}},
    {kSecond, {VK_ADD, 0x4E, XKB_KEY_KP_Add}},
    {kSecond, {VK_NUMPAD1, 0x4F, XKB_KEY_KP_1}},
    {kSecond, {VK_NUMPAD2, 0x50, XKB_KEY_KP_2}},
    {kSecond, {VK_NUMPAD3, 0x51, XKB_KEY_KP_3}},
    {kSecond, {VK_NUMPAD0, 0x52, XKB_KEY_KP_0}},
    {kSecond, {VK_DECIMAL, 0x53, XKB_KEY_KP_Decimal}},
    {kSecond, {VK_RETURN, 0xE01C, XKB_KEY_KP_Enter}},
    {kSecond, {VK_DIVIDE, 0xE035, XKB_KEY_KP_Divide}},
    // What its digits are without Num Lock
    {kAlso, {VK_HOME, 0x47, XKB_KEY_KP_Home}},
    {kAlso, {VK_UP, 0x48, XKB_KEY_KP_Up}},
    {kAlso, {VK_PRIOR, 0x49, XKB_KEY_KP_Prior}},
    {kAlso, {VK_LEFT, 0x4B, XKB_KEY_KP_Left}},
    {kAlso, {VK_CLEAR, 0x4C, XKB_KEY_KP_Begin}},
    {kAlso, {VK_RIGHT, 0x4D, XKB_KEY_KP_Right}},
    {kAlso, {VK_END, 0x4F, XKB_KEY_KP_End}},
    {kAlso, {VK_DOWN, 0x50, XKB_KEY_KP_Down}},
    {kAlso, {VK_NEXT, 0x51, XKB_KEY_KP_Next}},
    {kAlso, {VK_INSERT, 0x52, XKB_KEY_KP_Insert}},
    {kAlso, {VK_DELETE, 0x53, XKB_KEY_KP_Delete}},
};

// The usual key for the first of them
xkb_keysym_t GetModifierKey(unsigned modifiers)
{
    return std::find_if(std::begin(kModifiers), std::end(kModifiers), [=](auto const& each) {
        return each.modifier & modifiers;
    })->symbol;
}

bool HasSign(Key const& key) // rather than a task of its own, and not on the keypad
{
    auto const code = key.virtualKey;
    return code == VK_SPACE || (code >= '0' && code <= 'Z') || code >= VK_OEM_1;
}

bool IsLetter(xkb_keysym_t symbol)
{
    return symbol >= XKB_KEY_A && symbol <= XKB_KEY_Z;
}

bool IsDead(xkb_keysym_t symbol)
{
    return symbol >= XKB_KEY_dead_grave && symbol <= XKB_KEY_dead_greek;
}

wchar_t GetSign(xkb_keysym_t symbol)
{
    return symbol == XKB_KEY_Delete ? L'\0' : static_cast<wchar_t>(xkb_keysym_to_utf32(symbol));
}

// Rather than typing something
bool HasTask(xkb_keysym_t symbol)
{
    return GetSign(symbol) < L' ' && !IsDead(symbol) && symbol != XKB_KEY_NoSymbol;
}

// Without the letters where the machine has no files of layouts
xkb_keymap* OpenAmerican()
{
    Context const context(xkb_context_new(XKB_CONTEXT_NO_DEFAULT_INCLUDES));
    xkb_context_include_path_append_default(context.get()); // there may be none
    if (auto* const keymap =
            MakeKeymap(context.get(), "include \"evdev\"", "include \"pc+us+inet(evdev)\""))
        return keymap;
    std::fputs("Keys type nothing, since xkb-data is not installed.\n", stderr);
    return xkb_keymap_new_from_string(context.get(),
        "xkb_keymap { xkb_keycodes { <AC01> = 38; }; xkb_types {}; xkb_compat {}; xkb_symbols {}; "
        "};",
        XKB_KEYMAP_FORMAT_TEXT_V1, XKB_KEYMAP_COMPILE_NO_FLAGS);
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

// What people have begun to write stays as it is.
xkb_keysym_t GetAccent(xkb_compose_state* begun, xkb_keysym_t dead, xkb_keysym_t next)
{
    std::unique_ptr<xkb_compose_state, Releaser<xkb_compose_state_unref>> const composed(
        xkb_compose_state_new(
            xkb_compose_state_get_compose_table(begun), XKB_COMPOSE_STATE_NO_FLAGS));
    xkb_compose_state_feed(composed.get(), dead);
    xkb_compose_state_feed(composed.get(), next);
    return xkb_compose_state_get_one_sym(composed.get());
}

} // namespace

// Newer files say of the keypad that Shift doesn't matter there.
xkb_keymap* MakeKeymap(
    xkb_context* context, std::string const& keycodes, std::string const& symbols)
{
    auto const text = "xkb_keymap { xkb_keycodes { " + keycodes + R"( };
        xkb_types {
            include "complete"
            override type "KEYPAD" {
                modifiers = Shift + NumLock;
                map[NumLock] = Level2;
                preserve[Shift] = Shift;
            };
        };
        xkb_compat { include "complete" };
        xkb_symbols { )"
        + symbols + " }; };";
    return xkb_keymap_new_from_string(
        context, text.c_str(), XKB_KEYMAP_FORMAT_TEXT_V1, XKB_KEYMAP_COMPILE_NO_FLAGS);
}

unsigned GetModifier(UINT virtualKey)
{
    auto const found = std::find_if(std::begin(kModifiers), std::end(kModifiers),
        [=](auto const& each) { return each.virtualKey == virtualKey; });
    return found == std::end(kModifiers) ? 0 : found->modifier;
}

void Keymap::Use(xkb_keymap* keymap, unsigned layout)
{
    if (!keymap && mKeymap)
        return; // it stays as it was
    if (keymap && !mComposed)
        mComposed.reset(OpenComposed());
    if (!keymap)
        keymap = OpenAmerican();
    mKeymap.reset(keymap);
    mState.reset(xkb_state_new(keymap));
    mModifiers.clear();
    for (auto const& each : kModifiers) {
        auto const number = xkb_keymap_mod_get_index(keymap, each.name);
        if (number == XKB_MOD_INVALID)
            continue;
        xkb_state_update_mask(mState.get(), 1u << number, 0, 0, 0, 0, 0);
        auto const bits = xkb_state_serialize_mods(mState.get(), XKB_STATE_MODS_DEPRESSED);
        mModifiers.emplace_back(bits & kAllModifiers, each.modifier);
    }
    mKeys.clear();
    UseLayout(layout);
}

// X numbers the keys of a PC as that does, eight higher. Where it knows of no places, a key is
// where its sign is.
UINT Keymap::FindKeycode(Key const& key) const
{
    constexpr std::pair<UINT, UINT> kOthers[] = {
        {0x45, 127}, {0x73, 97}, {0x7D, 132}, {kRightAlt, 108}};
    constexpr char const* kPlaceOfA = "AC01";
    auto* const keymap = mKeymap.get();
    if (xkb_keymap_key_by_name(keymap, kPlaceOfA) != XKB_KEYCODE_INVALID) {
        for (auto const& [scanCode, keycode] : kOthers)
            if (key.scanCode == scanCode)
                return keycode;
        return HIBYTE(key.scanCode) ? 0 : key.scanCode + 8;
    }
    auto const last = xkb_keymap_max_keycode(keymap);
    for (auto keycode = xkb_keymap_min_keycode(keymap); key.symbol && keycode <= last; ++keycode)
        if (FindLetter(keycode, /*layout=*/0, key.symbol) == key.symbol)
            return keycode;
    return 0;
}

xkb_keysym_t Keymap::FindSymbol(UINT keycode, unsigned layout, unsigned level) const
{
    xkb_keysym_t const* symbols = nullptr;
    int const found =
        xkb_keymap_key_get_syms_by_level(mKeymap.get(), keycode, layout, level, &symbols);
    return found == 1 ? *symbols : xkb_keysym_t{XKB_KEY_NoSymbol};
}

// What is printed on the key. A dead one is named by the sign that it types with a blank where
// Americans have that, or by its accent alone.
xkb_keysym_t Keymap::FindLetter(UINT keycode, unsigned layout, xkb_keysym_t american) const
{
    auto const symbol = FindSymbol(keycode, layout, /*level=*/0);
    if (!IsDead(symbol) || !mComposed)
        return xkb_keysym_to_upper(symbol);
    auto const sign = GetAccent(mComposed.get(), symbol, XKB_KEY_space);
    return sign == american ? sign : GetAccent(mComposed.get(), symbol, symbol);
}

// Shortcuts go by the letters and signs of the layout. Where it has no Latin letters, they go by
// those of the first one that does, which are printed on the keys, or of Americans.
void Keymap::UseLayout(unsigned number)
{
    if (number == mLayout && !mKeys.empty())
        return;
    mLayout = number;
    mKeys.clear();
    mTypings.clear();
    for (auto const rank : {kUsual, kSecond, kAlso}) // who looks for a key finds the usual one
        for (auto const& each : kKeys)
            if (each.rank == rank)
                mKeys.push_back(each.key);
    std::vector<Key*> signs;
    for (auto& key : mKeys) {
        key.keycode = FindKeycode(key);
        if (HasSign(key))
            signs.push_back(&key);
    }

    using Letters = std::vector<xkb_keysym_t>;
    auto const read = [&](unsigned layout) {
        Letters letters;
        for (auto const* key : signs)
            letters.push_back(
                layout == kAmerican ? key->symbol : FindLetter(key->keycode, layout, key->symbol));
        return letters;
    };
    // Remote desktops put single ones on keys that a layout leaves free.
    auto const isLatin = [](Letters const& letters) {
        constexpr int kHalfOfAll = 13;
        return std::count_if(letters.begin(), letters.end(), IsLetter) > kHalfOfAll;
    };
    auto const has = [](Letters const& letters, xkb_keysym_t letter) {
        return std::find(letters.begin(), letters.end(), letter) != letters.end();
    };
    auto const own = read(number);
    auto const count = xkb_keymap_num_layouts(mKeymap.get());
    Letters latin;
    for (unsigned i = 0; !isLatin(latin); ++i)
        if (i != number)
            latin = read(i < count ? i : kAmerican);
    for (std::size_t i = 0; i < signs.size(); ++i) {
        auto const other = latin[i];
        bool const isMissing = IsLetter(other) && !IsLetter(own[i]) && !has(own, other);
        signs[i]->symbol = isMissing || (other && !isLatin(own)) ? other : own[i];
    }

    // Each has the virtual key that Americans have for its letter. The others share what is left.
    auto const find = [&](auto Key::*member, UINT value) {
        return std::find_if(
            signs.begin(), signs.end(), [=](auto const* key) { return key->*member == value; });
    };
    for (auto const& [rank, american] : kKeys) {
        auto const owner = find(&Key::symbol, american.symbol);
        auto const holder = find(&Key::virtualKey, american.virtualKey);
        if (american.symbol && owner != signs.end() && holder != signs.end())
            std::swap((*owner)->virtualKey, (*holder)->virtualKey);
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
    xkb_state_update_mask(mState.get(), 0, 0, state & kAllModifiers, 0, 0, layout);
    auto found = xkb_state_key_get_one_sym(mState.get(), keycode);
    // Caps Lock leaves alone what has no capital of its own, such as the sign for a millionth,
    // which is a Greek letter elsewhere.
    auto const own = xkb_state_key_get_layout(mState.get(), keycode); // a key may have fewer
    auto const plain =
        FindSymbol(keycode, own, xkb_state_key_get_level(mState.get(), keycode, own));
    if (xkb_keysym_to_lower(found) != xkb_keysym_to_lower(plain))
        found = plain;
    return found == XKB_KEY_ISO_Left_Tab ? xkb_keysym_t{XKB_KEY_Tab} : found;
}

void Keymap::CompletePress(Event& event, unsigned state)
{
    auto const symbol = GetSymbol(event.keyId, state);
    xkb_state_update_key(mState.get(), event.keyId, XKB_KEY_DOWN);
    auto const changed =
        GetModifiers(xkb_state_serialize_mods(mState.get(), XKB_STATE_MODS_DEPRESSED));
    xkb_state_update_key(mState.get(), event.keyId, XKB_KEY_UP);
    if ((event.modifiers & Event::kSuper) && !changed)
        return; // it is for the desktop
    // A modifier is what it changes, whatever it is called.
    auto const* const key = FindKey(symbol, event.keyId);
    auto const named = key ? GetModifier(key->virtualKey) : 0;
    bool const isOther = changed && !(changed & named) && (!key || named);
    FillIn(event, isOther ? GetModifierKey(changed) : symbol, event.keyId);
}

void Keymap::CompleteFromProgram(Event& event)
{
    auto const key = std::find_if(mKeys.begin(), mKeys.end(), [&](auto const& each) {
        bool const isExtended = HIBYTE(each.scanCode);
        return event.scanCode
            ? LOBYTE(each.scanCode) == event.scanCode && isExtended == event.extended
            : each.virtualKey == event.virtualKey && isExtended >= event.extended;
    });
    if (key == mKeys.end())
        return;
    unsigned state = mLayout << kLayoutShift;
    for (auto const& [bits, modifier] : mModifiers)
        state |= event.modifiers & modifier ? bits : 0;
    bool const isOnKeypad = key->scanCode >= 0x47 && key->scanCode <= 0x53;
    bool const isUpToLayout =
        HasSign(*key) || (event.scanCode && (isOnKeypad || key->scanCode == kRightAlt));
    auto const keycode = key->keycode;
    FillIn(event, isUpToLayout && keycode ? GetSymbol(keycode, state) : key->symbol, keycode);
}

std::optional<Keymap::Typing> Keymap::FindTyping(wchar_t character)
{
    if (mTypings.empty()) {
        for (auto const& key : mKeys)
            for (unsigned const modifiers : {0u, unsigned{Event::kShift}, unsigned{Event::kAltGr},
                     Event::kShift | Event::kAltGr}) {
                Event event;
                event.virtualKey = key.virtualKey;
                event.modifiers = modifiers;
                CompleteFromProgram(event);
                if (!event.text.empty())
                    mTypings.try_emplace(event.text[0], Typing{key.virtualKey, modifiers});
            }
    }
    auto const found = mTypings.find(character);
    return found == mTypings.end() ? std::nullopt : std::optional(found->second);
}

// By which shortcuts go, unless another key has it
xkb_keysym_t Keymap::FindOwnLetter(xkb_keysym_t symbol, UINT keycode) const
{
    return xkb_keysym_to_upper(
        HasTask(symbol) || !keycode ? symbol : FindSymbol(keycode, mLayout, 0));
}

// Keys are what they are mapped to, wherever they lie. A letter on a spare key, as remote desktops
// give it to what the layout lacks, is the key that has the letter for shortcuts.
Keymap::Key const* Keymap::FindKey(xkb_keysym_t symbol, UINT keycode) const
{
    auto const find = [&](auto const& fits) {
        auto const found = std::find_if(mKeys.begin(), mKeys.end(), fits);
        return found == mKeys.end() ? nullptr : &*found;
    };
    bool const hasTask = HasTask(symbol);
    auto const* const key = find([&](auto const& each) {
        return (!HasSign(each) && each.symbol == symbol)
            || (!hasTask && keycode && each.keycode == keycode);
    });
    if (key || !GetSign(symbol))
        return key;
    auto const letter = FindOwnLetter(symbol, keycode);
    return find([=](auto const& each) { return each.symbol == letter; });
}

void Keymap::FillIn(Event& event, xkb_keysym_t symbol, UINT keycode) const
{
    auto const sign = GetSign(symbol);
    auto letter = FindOwnLetter(symbol, keycode);
    if (auto const* const key = FindKey(symbol, keycode)) {
        event.virtualKey = key->virtualKey;
        event.scanCode = LOBYTE(key->scanCode);
        event.extended = HIBYTE(key->scanCode);
        letter = key->symbol;
    }
    auto const other = event.modifiers & Event::kAltGr ? FindSymbol(keycode, mLayout, 2) : 0;
    event.letter = static_cast<UINT>(GetSign(GetSign(other) ? xkb_keysym_to_upper(other) : letter));
    bool const isBelowDigit = symbol >= XKB_KEY_KP_Home && symbol <= XKB_KEY_KP_Delete;
    if (isBelowDigit && (event.modifiers & Event::kNumLock))
        event.modifiers &= ~unsigned{Event::kShift}; // which chose it
    event.text.assign(sign ? 1 : 0, sign);
}

Keymap::Composed Keymap::Compose(xkb_keysym_t symbol, unsigned modifiers)
{
    Composed made;
    if (modifiers & (Event::kControl | Event::kAlt)) { // a shortcut waits for no letter
        ForgetBegun();
        return made;
    }
    auto* const composed = mComposed.get();
    if (!composed || xkb_compose_state_feed(composed, symbol) != XKB_COMPOSE_FEED_ACCEPTED)
        return made;
    if (xkb_compose_state_get_status(composed) == XKB_COMPOSE_CANCELLED) {
        if (symbol == XKB_KEY_BackSpace || symbol == XKB_KEY_Escape || symbol == XKB_KEY_space
            || !IsDead(mBegun))
            made.text = L""; // it only ends what was begun
        else if (auto const accent = GetAccent(composed, mBegun, XKB_KEY_space))
            made.before = GetSign(accent);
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
