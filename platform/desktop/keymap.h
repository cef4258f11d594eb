#pragma once

#include "platform/base/types.h"

#include <string>
#include <vector>

using XDisplay = struct _XDisplay;

namespace platform {

// The printing keys in the user's present layout.
class Keymap {
public:
    void Read(XDisplay* display);
    UINT GetVirtualKey(UINT scanCode, bool extended) const;
    bool HasAltGr() const { return mHasAltGr; } // in place of the right Alt
    bool IsPrinting(UINT virtualKey) const; // a key of the main block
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
    std::vector<Key> mKeys;
    bool mHasAltGr = false;
};

} // namespace platform
