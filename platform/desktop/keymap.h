#pragma once

#include "zylui/platform/base/types.h"

#include <array>
#include <string>
#include <vector>

using XDisplay = struct _XDisplay;

namespace platform {

// The keys of the user's keyboard, and what the printing ones give in the layout in use.
class Keymap {
public:
    void Read(XDisplay* display); // when they were set anew
    void UseLayout(XDisplay* display, int number); // of those between which the user switches

    struct Place {
        UINT scanCode = 0; // PC set 1; 0: no PC has such a key
        bool extended = false;
    };
    Place GetPlace(UINT keycode) const { return mPlaces.at(keycode); }
    UINT GetVirtualKey(UINT scanCode, bool extended) const;
    bool HasAltGr() const { return mHasAltGr; } // in place of the right Alt
    bool Gives(
        UINT virtualKey, bool altGr, std::wstring const& text) const; // with or without Shift
    // As Desktop::GetCharacter.
    UINT GetCharacter(UINT virtualKey, bool shift, bool altGr) const;

private:
    struct Key {
        UINT virtualKey;
        UINT scanCode;
        UINT characters[4]; // plain, with Shift, with AltGr, with both
    };
    std::array<Place, 256> mPlaces;
    std::vector<Key> mKeys;
    int mLayout = 0;
    bool mHasAltGr = false;
};

} // namespace platform
