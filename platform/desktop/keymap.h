#pragma once

#include "platform/base/releaser.h"
#include "zylui/platform/desktop/desktop.h"

#include <xkbcommon/xkbcommon-compose.h>
#include <xkbcommon/xkbcommon.h>

#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

namespace platform {

// With the levels that keys have on a PC: on the keypad, Shift takes Num Lock back. Null where the
// machine has no files of layouts.
xkb_keymap* MakeKeymap(
    xkb_context* context, std::string const& keycodes, std::string const& symbols);

unsigned GetModifier(UINT virtualKey); // that the key holds or locks; 0 for others

// Who holds a key looks at what it does, and lets go when that is enough. What it has repeated by
// then, and a busy program has yet to take, nobody waits for. Both times are of one clock.
inline bool IsRepeatedInVain(DWORD repeated, DWORD released)
{
    constexpr int kOnTheWay = 100;
    return static_cast<int>(released - repeated) > kOnTheWay;
}

// What the keys of the user's keyboard mean. Keys and states are told as the events of X have them.
class Keymap {
public:
    using Event = Desktop::Event;

    struct Key {
        UINT virtualKey;
        UINT scanCode; // PC set 1, behind 0xE0 for an extended key
        xkb_keysym_t symbol = 0; // by which shortcuts go, or its task
        UINT keycode = 0; // on the user's keyboard; 0: it is found by its task alone
    };

    // Keeps the keymap. Null stands for the last one, and at first for that of Americans.
    void Use(xkb_keymap* keymap, unsigned layout);

    unsigned GetModifiers(unsigned state) const; // as events have them here
    xkb_keysym_t GetSymbol(UINT keycode, unsigned state);
    // Completes the press of a key. It has no virtual key when no program has a use for it, nor
    // when it types a letter that no key of the layout has.
    void CompletePress(Event& key, unsigned state);
    // A key that a program presses, by its scan code or, without one, its virtual key, with the
    // modifiers that are in force
    void CompleteFromProgram(Event& key);

    struct Typing {
        UINT virtualKey;
        unsigned modifiers; // held with it, as events have them
    };
    std::optional<Typing> FindTyping(wchar_t character);

    std::vector<Key> const& GetKeys() const { return mKeys; } // of the layout used last

    // Keys that make one character together, such as an accent and its letter, as the user's
    // language has them.
    struct Composed {
        std::wstring before; // the accent that was begun, when it doesn't go with the key
        std::optional<std::wstring> text; // in place of the key's own, empty while more must come
    };
    Composed Compose(xkb_keysym_t symbol, unsigned modifiers); // as events have them
    void ForgetBegun();

private:
    void UseLayout(unsigned number);
    void FillIn(Event& key, xkb_keysym_t symbol, UINT keycode) const;
    Key const* FindKey(xkb_keysym_t symbol, UINT keycode) const; // null: of no use to programs
    xkb_keysym_t FindOwnLetter(xkb_keysym_t symbol, UINT keycode) const;
    UINT FindKeycode(Key const& key) const;
    xkb_keysym_t FindSymbol(UINT keycode, unsigned layout, unsigned level) const;
    xkb_keysym_t FindLetter(UINT keycode, unsigned layout, xkb_keysym_t american = 0) const;

    std::unique_ptr<xkb_keymap, Releaser<xkb_keymap_unref>> mKeymap;
    std::unique_ptr<xkb_state, Releaser<xkb_state_unref>> mState;
    std::unique_ptr<xkb_compose_state, Releaser<xkb_compose_state_unref>> mComposed;
    xkb_keysym_t mBegun = 0; // what it took last
    unsigned mLayout = 0; // of those between which the user switches
    std::vector<Key> mKeys; // as they are there, the usual ones first
    std::unordered_map<wchar_t, Typing> mTypings; // all, as soon as somebody asks for one
    std::vector<std::pair<unsigned, unsigned>> mModifiers; // bits of X, and what events call them
};

} // namespace platform
