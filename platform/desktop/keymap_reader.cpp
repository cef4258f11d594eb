#include "platform/desktop/keymap_reader.h"

#include <X11/XKBlib.h>
#include <xkbcommon/xkbcommon-x11.h>
#define explicit explicit_ // a name there
#include <xcb/xkb.h>
#undef explicit

#include <cstdlib>
#include <sstream>

namespace platform {
namespace {

std::string GetName(xkb_keysym_t symbol)
{
    char name[64] = "";
    xkb_keysym_get_name(symbol, name, sizeof name);
    return name;
}

} // namespace

XKeymapReader::XKeymapReader(Display* display)
    : mDisplay(display)
    , mContext(xkb_context_new(XKB_CONTEXT_NO_DEFAULT_INCLUDES))
    , mConnection(xcb_connect(DisplayString(display), /*screenp=*/nullptr))
{
    if (!xkb_x11_setup_xkb_extension(mConnection.get(), XKB_X11_MIN_MAJOR_XKB_VERSION,
            XKB_X11_MIN_MINOR_XKB_VERSION, XKB_X11_SETUP_XKB_EXTENSION_NO_FLAGS, nullptr, nullptr,
            nullptr, nullptr)) {
        mConnection.reset();
        xkb_context_include_path_append_default(mContext.get());
        return;
    }
    mKeyboard = static_cast<std::uint16_t>(xkb_x11_get_core_keyboard_device_id(mConnection.get()));
    constexpr unsigned kChanges = XkbMapNotifyMask | XkbNewKeyboardNotifyMask;
    XkbQueryExtension(display, /*opcode=*/nullptr, &mChange, nullptr, nullptr, nullptr);
    XkbSelectEvents(display, XkbUseCoreKbd, kChanges, kChanges);
}

void XKeymapReader::Read(Keymap& keymap) const
{
    auto* const connection = mConnection.get();
    if (!connection)
        return keymap.Use(ReadPlain(), /*layout=*/0);
    auto const asked = xcb_xkb_get_state(connection, mKeyboard); // its answer comes with the others
    auto* const read = xkb_x11_keymap_new_from_device(
        mContext.get(), connection, mKeyboard, XKB_KEYMAP_COMPILE_NO_FLAGS);
    std::unique_ptr<xcb_xkb_get_state_reply_t, Releaser<std::free>> const state(
        xcb_xkb_get_state_reply(connection, asked, /*error=*/nullptr));
    keymap.Use(read, state ? state->group : 0);
}

// What every server knows: two signs for each key, and which keys are modifiers
xkb_keymap* XKeymapReader::ReadPlain() const
{
    constexpr char const* kModifiers[] = {
        "Shift", "Lock", "Control", "Mod1", "Mod2", "Mod3", "Mod4", "Mod5"};
    std::ostringstream keycodes, symbols;
    int first, last;
    XDisplayKeycodes(mDisplay, &first, &last);
    int count; // of signs for each key
    std::unique_ptr<KeySym, Releaser<XFree>> const signs(
        XGetKeyboardMapping(mDisplay, static_cast<KeyCode>(first), last - first + 1, &count));
    for (int key = first; key <= last; ++key) {
        keycodes << '<' << key << "> = " << key << ";\n";
        auto const* const own = signs.get() + (key - first) * count;
        auto const plain = static_cast<xkb_keysym_t>(own[0]);
        auto const withShift = static_cast<xkb_keysym_t>(count > 1 ? own[1] : NoSymbol);
        if (withShift)
            symbols << "key <" << key << "> { [ " << GetName(plain) << ", " << GetName(withShift)
                    << " ] };\n";
        else if (plain) // a letter, which then stands for both of its kinds, or the only sign
            symbols << "key <" << key << "> { [ " << GetName(xkb_keysym_to_lower(plain)) << ", "
                    << GetName(xkb_keysym_to_upper(plain)) << " ] };\n";
    }
    std::unique_ptr<XModifierKeymap, Releaser<XFreeModifiermap>> const modifiers(
        XGetModifierMapping(mDisplay));
    auto const* key = modifiers->modifiermap;
    for (auto const* const modifier : kModifiers)
        for (int i = 0; i < modifiers->max_keypermod; ++i, ++key)
            if (*key)
                symbols << "modifier_map " << modifier << " { <" << int{*key} << "> };\n";
    return MakeKeymap(mContext.get(), keycodes.str(), symbols.str());
}

} // namespace platform
