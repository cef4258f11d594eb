#include "platform/desktop/keymap.h"

#include "platform/base/locale.h"
#include "platform/base/text.h"
#include "platform/desktop/keyboard.h"

#include <X11/X.h>
#include <xkbcommon/xkbcommon-x11.h>

#include <algorithm>
#include <cstdlib>
#include <iterator>

namespace platform {
namespace {

using Event = Desktop::Event;
using Context = std::unique_ptr<xkb_context, Releaser<xkb_context_unref>>;

constexpr struct {
    unsigned state, modifier;
} kModifiers[] = {{ShiftMask, Event::kShift}, {ControlMask, Event::kControl},
    {Mod1Mask, Event::kAlt}, {Mod5Mask, Event::kAltGr}, {LockMask, Event::kCapsLock},
    {Mod2Mask, Event::kNumLock}};

constexpr unsigned kAllModifiers = 0xFF;
constexpr unsigned kLayoutShift = 13; // in the states of X

constexpr UINT kRightAlt = 108;

// X numbers the keys of the main block as a PC does, eight higher.
UINT GetKeycode(UINT scanCode)
{
    return scanCode == 0x73 ? 97 : scanCode == 0x7D ? 132 : scanCode + 8;
}

bool IsInMainBlock(StandardKey const& key)
{
    bool const isOfKeypad = key.scanCode == 0x37 || (key.scanCode >= 0x47 && key.scanCode <= 0x53);
    return !key.extended && !isOfKeypad && (key.plain >= L' ' || key.scanCode >= 0x73);
}

bool IsLetter(UINT sign)
{
    return sign >= 'a' && sign <= 'z';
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
    {XKB_KEY_KP_Divide, 0x35, true}, {XKB_KEY_KP_Multiply, 0x37}, {XKB_KEY_KP_Subtract, 0x4A},
    {XKB_KEY_KP_Add, 0x4E}, {XKB_KEY_KP_7, 0x47}, {XKB_KEY_KP_8, 0x48}, {XKB_KEY_KP_9, 0x49},
    {XKB_KEY_KP_4, 0x4B}, {XKB_KEY_KP_5, 0x4C}, {XKB_KEY_KP_6, 0x4D}, {XKB_KEY_KP_1, 0x4F},
    {XKB_KEY_KP_2, 0x50}, {XKB_KEY_KP_3, 0x51}, {XKB_KEY_KP_0, 0x52}, {XKB_KEY_KP_Decimal, 0x53},
    {XKB_KEY_KP_Separator, 0x53}};

bool IsOfKeypad(xkb_keysym_t navigation)
{
    return navigation >= XKB_KEY_KP_Home && navigation <= XKB_KEY_KP_Delete;
}

bool IsDead(xkb_keysym_t symbol)
{
    return symbol >= XKB_KEY_dead_grave && symbol <= XKB_KEY_dead_greek;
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

// What is printed on a dead key: the sign that it types with a blank where Americans have that, or
// its accent alone.
UINT GetAccent(xkb_compose_state* composed, xkb_keysym_t dead, UINT american)
{
    UINT accent = 0;
    for (auto const next : {xkb_keysym_t{XKB_KEY_space}, dead}) {
        xkb_compose_state_reset(composed);
        xkb_compose_state_feed(composed, dead);
        xkb_compose_state_feed(composed, next);
        accent = xkb_keysym_to_utf32(xkb_compose_state_get_one_sym(composed));
        if (accent == american)
            break;
    }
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
    auto* const keymap = xkb_x11_keymap_new_from_device(context.get(), connection.get(),
        xkb_x11_get_core_keyboard_device_id(connection.get()), XKB_KEYMAP_COMPILE_NO_FLAGS);
    if (!keymap)
        return; // it stays as it was
    mKeymap.reset(keymap);
    mState.reset(xkb_x11_state_new_from_device(
        keymap, connection.get(), xkb_x11_get_core_keyboard_device_id(connection.get())));
    if (!mComposed)
        mComposed.reset(OpenComposed());
    mKeys.clear();
    UseLayout(xkb_state_serialize_layout(mState.get(), XKB_STATE_LAYOUT_EFFECTIVE));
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

UINT Keymap::FindSign(UINT keycode, unsigned layout, unsigned level) const
{
    auto const symbol = FindSymbol(keycode, layout, level);
    if (!IsDead(symbol) || !mComposed)
        return xkb_keysym_to_utf32(symbol);
    auto const* const standard = FindStandardKey(keycode - 8, /*extended=*/false);
    return GetAccent(mComposed.get(), symbol, standard ? standard->plain : 0);
}

// Shortcuts go by the letters and signs that the layout has. Those that it lacks are where the next
// one with Latin letters has them, or Americans.
void Keymap::UseLayout(unsigned number)
{
    if (number == mLayout && !mKeys.empty())
        return;
    mLayout = number;
    mKeys.clear();
    mHasAltGr = FindSymbol(kRightAlt, number, /*level=*/0) == XKB_KEY_ISO_Level3_Shift;

    std::vector<StandardKey> places;
    std::copy_if(std::begin(kStandardKeys), std::end(kStandardKeys), std::back_inserter(places),
        IsInMainBlock);
    using Signs = std::vector<UINT>; // on these places, and then the same with Shift
    auto const read = [&](unsigned layout) {
        Signs signs;
        for (unsigned const level : {0u, 1u})
            for (auto const& place : places)
                signs.push_back(FindSign(GetKeycode(place.scanCode), layout, level));
        return signs;
    };
    auto const has = [](Signs const& signs, UINT sign) {
        return std::find(signs.begin(), signs.end(), sign) != signs.end();
    };
    Signs latin;
    auto const count = xkb_keymap_num_layouts(mKeymap.get());
    for (unsigned i = 1; i < count && !has(latin, 'a'); ++i)
        latin = read((number + i) % count);
    if (!has(latin, 'a')) {
        latin.clear();
        for (auto const member : {&StandardKey::plain, &StandardKey::shifted})
            for (auto const& place : places)
                latin.push_back(static_cast<UINT>(place.*member));
    }

    auto const own = read(number);
    bool const isLatin = has(own, 'a');
    auto signs = own;
    for (bool hasChanged = true; hasChanged;) {
        hasChanged = false;
        for (std::size_t i = 0; i < signs.size(); ++i) {
            // A sign whose key has become that of a letter goes to its Latin place, too.
            bool const isWanted = IsLetter(latin[i])
                ? !IsLetter(own[i])
                : !isLatin && (own[i] >= 0x80 || has(own, latin[i]));
            if (!isWanted || has(signs, latin[i]))
                continue;
            signs[i] = latin[i];
            hasChanged = true;
        }
    }
    for (std::size_t i = 0; i < places.size(); ++i)
        mKeys.push_back({GetKeycode(places[i].scanCode), places[i].scanCode, 0, signs[i],
            signs[i + places.size()]});

    // They have the virtual key that Americans have for the sign. The others have that of their
    // place, or one whose own place has another.
    auto const give = [&](auto const& suits) {
        for (auto& key : mKeys)
            for (auto const& place : places)
                if (!key.virtualKey && suits(key, place)
                    && std::none_of(mKeys.begin(), mKeys.end(),
                        [&](auto const& each) { return each.virtualKey == place.virtualKey; }))
                    key.virtualKey = place.virtualKey;
    };
    give([](auto const& key, auto const& place) {
        return key.letter && key.letter == static_cast<UINT>(place.plain);
    });
    give([](auto const& key, auto const& place) { return key.scanCode == place.scanCode; });
    give([](auto const&, auto const&) { return true; });
    for (auto& key : mKeys)
        key.letter = xkb_keysym_to_utf32(xkb_keysym_to_upper(xkb_utf32_to_keysym(key.letter)));
}

unsigned Keymap::GetModifiers(unsigned state)
{
    unsigned modifiers = 0;
    for (auto const& each : kModifiers)
        modifiers |= state & each.state ? each.modifier : 0;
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
    Event key;
    key.type = Event::Type::Key;
    key.modifiers = GetModifiers(state);
    auto const symbol = GetSymbol(keycode, state);
    bool const isOnKeypad = IsOfKeypad(symbol);
    auto const named = std::find_if(std::begin(kNamedKeys), std::end(kNamedKeys),
        [=](auto const& each) { return each.symbol == symbol; });
    if (named != std::end(kNamedKeys)) {
        auto const& standard = *FindStandardKey(named->scanCode, named->extended);
        key.virtualKey = symbol == XKB_KEY_ISO_Level3_Shift ? VK_RMENU : standard.virtualKey;
        key.scanCode = standard.scanCode;
        key.extended = standard.extended && !isOnKeypad;
        key.letter = static_cast<UINT>(standard.plain);
        if (isOnKeypad && (key.modifiers & Event::kNumLock))
            key.modifiers &= ~unsigned{Event::kShift}; // which made it of a digit
    }
    auto sign = xkb_keysym_to_utf32(symbol);
    bool const isControl = sign < ' ' || sign == 0x7F;
    auto const typing = std::find_if(
        mKeys.begin(), mKeys.end(), [=](auto const& each) { return each.keycode == keycode; });
    if (!key.virtualKey && typing != mKeys.end()
        && (sign || IsDead(symbol) || symbol == XKB_KEY_NoSymbol)) {
        key.virtualKey = typing->virtualKey;
        key.scanCode = typing->scanCode;
        key.letter = typing->letter;
        bool const isCommand = key.modifiers & (Event::kControl | Event::kAlt);
        if (isCommand && sign >= 0x80 && (key.modifiers & Event::kShift))
            sign = typing->shifted;
    } else if (auto const* const standard = FindStandardKey(keycode - 8, /*extended=*/false);
               !key.virtualKey && standard && !isControl) {
        key.virtualKey = standard->virtualKey; // a sign on the keypad
        key.scanCode = standard->scanCode;
        key.letter = static_cast<UINT>(standard->plain);
    }
    bool const isSuper = state & Mod4Mask;
    if (auto const typed = isControl && named != std::end(kNamedKeys) ? key.letter : sign;
        typed && !isSuper)
        key.text = static_cast<wchar_t>(typed);
    return key;
}

void Keymap::Describe(Event& key)
{
    auto const found = std::find_if(mKeys.begin(), mKeys.end(), [&](auto const& each) {
        return key.scanCode ? !key.extended && each.scanCode == key.scanCode
                            : each.virtualKey == key.virtualKey;
    });
    if (found == mKeys.end()) {
        DescribeStandardKey(key);
        if (key.virtualKey == VK_MENU && key.extended && mHasAltGr)
            key.virtualKey = VK_RMENU;
        return;
    }
    unsigned state = mLayout << kLayoutShift;
    for (auto const& each : kModifiers)
        state |= key.modifiers & each.modifier ? each.state : 0;
    auto const made = Describe(found->keycode, state);
    key.virtualKey = found->virtualKey;
    key.scanCode = found->scanCode;
    key.letter = found->letter;
    key.text = made.text;
}

std::optional<std::wstring> Keymap::Compose(UINT keycode, unsigned state)
{
    auto const symbol = GetSymbol(keycode, state);
    if (!mComposed || xkb_compose_state_feed(mComposed.get(), symbol) != XKB_COMPOSE_FEED_ACCEPTED
        || xkb_compose_state_get_status(mComposed.get()) == XKB_COMPOSE_NOTHING)
        return std::nullopt;
    char text[64]; // empty also when the two make nothing together
    xkb_compose_state_get_utf8(mComposed.get(), text, sizeof text);
    return FromUtf8(text);
}

void Keymap::ForgetBegun()
{
    if (mComposed)
        xkb_compose_state_reset(mComposed.get());
}

} // namespace platform
