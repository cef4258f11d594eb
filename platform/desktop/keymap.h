#pragma once

#include "platform/base/releaser.h"
#include "zylui/platform/desktop/desktop.h"

#include <xkbcommon/xkbcommon-compose.h>
#include <xkbcommon/xkbcommon.h>

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace platform {

// What the keys of the user's keyboard mean. Keys and states are told as the events of X have them.
class Keymap {
public:
    using Event = Desktop::Event;

    void Read(char const* display); // when it was set anew

    static unsigned GetModifiers(unsigned state); // as events have them here
    Event Describe(UINT keycode, unsigned state); // without a virtual key for what no program uses
    void Describe(Event& key); // as Desktop::Describe

    // Keys that make one character together, such as an accent and its letter, as the user's
    // language has them. The answer is nothing for a key that types by itself, and empty while more
    // must come.
    std::optional<std::wstring> Compose(UINT keycode, unsigned state);
    void ForgetBegun();

private:
    struct Key {
        UINT keycode, scanCode, virtualKey, letter;
    };

    void UseLayout(unsigned number);
    xkb_keysym_t GetSymbol(UINT keycode, unsigned state);
    xkb_keysym_t FindSymbol(UINT keycode, unsigned layout, unsigned level) const;
    UINT FindSign(UINT keycode, unsigned layout, unsigned level) const;

    std::unique_ptr<xkb_keymap, Releaser<xkb_keymap_unref>> mKeymap;
    std::unique_ptr<xkb_state, Releaser<xkb_state_unref>> mState;
    std::unique_ptr<xkb_compose_state, Releaser<xkb_compose_state_unref>> mComposed;
    unsigned mLayout = 0; // of those between which the user switches
    std::vector<Key> mKeys; // that type something there
    bool mHasAltGr = false; // in place of the right Alt
};

} // namespace platform
